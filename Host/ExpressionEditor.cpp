/*
 * Offers the service that lets a user edit the expression in the call block's textValue. The
 * dialog starts with that text, shows a preview that is renewed on each reported change, and read
 * puts the text back.
 */
#include "Host/ExpressionEditor.h"

#include "Platform/text/Unicode.h"

namespace host {

void OfferExpressionEditor(Services& services, Values& values, Language& language, Dialogs& dialogs) {
    services.Offer(kQoEditExpression, [&](QoCallBlock& block) {
        const auto preview = [&](FormWindow& dialog) {
            const std::string expression = platform::ToUTF8(dialog.At("expression").GetText());
            dialog.At("value").SetText(platform::ToUTF16(expression.empty() ? "" : language.Preview(expression)));
        };
        const auto fill = [&](FormWindow& dialog) {
            dialog.At("expression").SetText(View(block.textValue));
            for (const std::string& name : language.ListVariables())
                dialog.At("variables").GetItems()->push_back({platform::ToUTF16(name)});
            preview(dialog);
        };
        const auto follow = [&](FormWindow& dialog, const std::string& object) {
            FormObject& expression = dialog.At("expression");
            // The name goes to the end of the text: "1 + " and a chosen "Total" give "1 + Total".
            if (object == "variables") expression.SetText(expression.GetText() + dialog.At(object).GetText());
            preview(dialog);
        };
        const auto read = [&](FormWindow& dialog) {
            values.Refill(block.textValue, dialog.At("expression").GetText());
        };
        // The callbacks refer to the block and to locals, so none may be kept beyond this call.
        block.param1 = dialogs.Ask("Expression", {fill, read, follow}) == Dialogs::kAccepted;
    });
}

} // namespace host
