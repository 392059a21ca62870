// The services for the objects of forms.
#include "Host/Dialogs.h"
#include "Host/dialogs/FormFields.h"
#include "Host/dialogs/FormPictures.h"
#include "Platform/Memory.h"
#include "Platform/files/Resources.h"
#include "Platform/text/Unicode.h"

namespace host {

// Gives a service the object as the class it needs. For another kind it throws the object's name
// and kind, so that the service changes nothing.
template <typename Kind>
static Kind& As(FormObject& object) {
    if (auto* as = dynamic_cast<Kind*>(&object)) return *as;
    throw std::runtime_error(object.GetName() + " is a " + object.GetKind());
}

// Wraps a service so that it gets the object itself. The object is looked up anew at each call, so
// no reference to it outlives a form. The wrapper keeps this, which must therefore live as long as
// the services can be called. As service is a plain function pointer, lambdas that capture
// something can't come this way and are offered directly.
void Dialogs::Offer(Services& services, QoFormSelector selector, void (*service)(FormObject&, QoCallExBlock&)) {
    services.Offer(selector,
                   [this, service](QoCallExBlock& block) { service(Find(block.param1, block.objectName), block); });
}

void Dialogs::OfferValues(Services& services) {
    // Serves both selectors by filling both results. The clamp comes before the conversion, which
    // is undefined for a double out of range: 3000000000 stays whole in real and becomes
    // 2147483647 in param2, while 2.7 becomes 2 there.
    const auto getNumber = [](FormObject& object, QoCallExBlock& block) {
        block.real = object.GetNumber();
        block.param2 = int32_t(std::clamp<double>(block.real, INT32_MIN, INT32_MAX));
    };
    Offer(services, kQoGetObjectLong, getNumber);
    Offer(services, kQoGetObjectReal, getNumber);
    Offer(services, kQoSetObjectLong, [](FormObject& object, QoCallExBlock& block) { object.SetNumber(block.param2); });
    Offer(services, kQoSetObjectReal, [](FormObject& object, QoCallExBlock& block) { object.SetNumber(block.real); });
    Offer(services, kQoSetObjectMinimum,
          [](FormObject& object, QoCallExBlock& block) { As<FormField>(object).minimum = block.real; });
    Offer(services, kQoSetObjectMaximum,
          [](FormObject& object, QoCallExBlock& block) { As<FormField>(object).maximum = block.real; });
    // The counterpart of Offer for the blocks that carry texts, where the object's name is in
    // name2. It takes a lambda of any type, not a function pointer, because getting a text needs
    // fValues and so captures this.
    const auto offerText = [&, this](QoFormTextSelector selector, auto service) {
        services.Offer(selector,
                       [this, service](QoCallBlock& block) { service(Find(block.param1, block.name2), block); });
    };
    offerText(kQoGetObjectText,
              [this](FormObject& object, QoCallBlock& block) { block.textValue = fValues.NewText(object.GetText()); });
    offerText(kQoSetObjectText, [](FormObject& object, QoCallBlock& block) { object.SetText(View(block.textValue)); });
    offerText(kQoSetObjectTitle,
              [](FormObject& object, QoCallBlock& block) { object.SetTitle(View(block.textValue)); });
}

void Dialogs::OfferAppearance(Services& services) {
    Offer(services, kQoSetObjectEnabled,
          [](FormObject& object, QoCallExBlock& block) { object.enabled = block.flag1; });
    Offer(services, kQoSetObjectVisible,
          [](FormObject& object, QoCallExBlock& block) { object.visible = block.flag1; });
    Offer(services, kQoSetObjectMixed,
          [](FormObject& object, QoCallExBlock& block) { object.canBeMixed = block.flag1; });
    // Unlike the services that use As, this one passes over objects that are no fields without an
    // error.
    Offer(services, kQoSetObjectEnterable, [](FormObject& object, QoCallExBlock& block) {
        if (auto* field = dynamic_cast<FormField*>(&object)) field->SetEnterable(block.flag1);
    });
    Offer(services, kQoSetObjectFormat, [](FormObject& object, QoCallExBlock& block) { object.SetFormat(block.name); });
    // The caller provides the QoRect that pointer leads to; it is written in place.
    Offer(services, kQoGetObjectRect, [](FormObject& object, QoCallExBlock& block) {
        const platform::Rect& bounds = object.GetBounds();
        *static_cast<QoRect*>(block.pointer) = {bounds.left, bounds.top, bounds.right, bounds.bottom};
    });
    Offer(services, kQoSetObjectPicture, [](FormObject& object, QoCallExBlock& block) {
        const uint8_t* data = platform::HandleData(block.handle);
        As<FormPicture>(object).SetPicture({data, data + platform::HandleSize(block.handle)});
    });
    Offer(services, kQoRedrawObject, [](FormObject&, QoCallExBlock&) {}); // the end of the access draws all
    services.Offer(kQoInstallUserObject, [this](QoCallExBlock& block) {
        // Copied, because the handler below runs long after this call, when the caller's record
        // may be gone.
        const QoUserObject user = *static_cast<QoUserObject*>(block.pointer);
        const QoForm form = block.param1;
        // The lookup comes first, so that the handler is stored under the name of an object of
        // this form. Installing another one for the same object replaces the first.
        const FormObject& object = Find(form, block.objectName);
        Find(form).areas[object.GetName()] = [user, form](QoAreaBlock& area) { user.handle(form, area); };
    });
}

// ---- Lists ----

std::vector<FormItem>& Dialogs::ItemsOf(QoForm form, std::u16string_view name) {
    if (std::vector<FormItem>* items = Find(form, name).GetItems()) return *items;
    throw std::runtime_error(platform::ToUTF8(name) + " is no list");
}

static void SetItem(std::vector<FormItem>& items, int32_t item, std::u16string_view text) {
    // Items count from 1, and anything below is ignored. A number past the end appends just one
    // item and leaves no gap: in a list of 3, setting item 10 makes a 4th.
    if (item < 1) return;
    if (size_t(item) <= items.size())
        items[size_t(item) - 1].text = text;
    else
        items.push_back({std::u16string(text)});
}

// A list of strings of the plug-in or of the host.
static std::vector<FormItem> ReadStrings(int32_t type, int32_t number) {
    std::vector<FormItem> items;
    // Goes through the files from the current one on. The first that has the resource wins, so its
    // strings hide those with the same type and number further along. If none has it, the list
    // comes back empty.
    for (const platform::ResourceFileRef file : platform::ResourceChain(platform::CurrentResourceFile())) {
        const platform::Resource* resource = platform::ResourcesOf(file)->Find(uint32_t(type), int16_t(number));
        if (!resource) continue;
        for (const std::string& text : ReadTexts(resource->data)) items.push_back({platform::FromMacRoman(text)});
        break;
    }
    return items;
}

// Positions in these services count from 1. Deleting and inserting bring them into range, while
// colouring ignores an item that isn't there.
void Dialogs::OfferLists(Services& services) {
    services.Offer(kQoCountListItems, [this](QoCallExBlock& block) {
        block.param2 = int32_t(ItemsOf(block.param1, block.objectName).size());
    });
    services.Offer(kQoDeleteListItems, [this](QoCallExBlock& block) {
        std::vector<FormItem>& items = ItemsOf(block.param1, block.objectName);
        // Reckons in 64 bits, so that neither the subtraction nor the sum can overflow. With 5
        // items, param2 = 4 and param3 = 9, first is 3 and end is 12 cut to 5, which deletes the
        // last two. A negative count makes end equal to first and deletes nothing.
        const int64_t size = int64_t(items.size()), first = std::clamp<int64_t>(int64_t(block.param2) - 1, 0, size);
        const int64_t end = std::clamp<int64_t>(first + block.param3, first, size);
        items.erase(items.begin() + first, items.begin() + end);
        FormObject& object = Find(block.param1, block.objectName);
        // Erasing items leaves the object's number as it was, so it is set once more, now with the
        // shorter list in place.
        object.SetNumber(object.GetNumber());
    });
    services.Offer(kQoInsertListReal, [this](QoCallExBlock& block) {
        std::vector<FormItem>& items = ItemsOf(block.param1, block.objectName);
        // The new item goes before the one given: 1 or less puts it at the front, and 10 in a list
        // of 3 puts it at the end. Its text is the number as the object itself writes it.
        const int64_t before = std::clamp<int64_t>(int64_t(block.param2) - 1, 0, int64_t(items.size()));
        items.insert(items.begin() + before, {Find(block.param1, block.objectName).WriteNumber(block.real)});
    });
    services.Offer(kQoSetListItemColor, [this](QoCallExBlock& block) {
        std::vector<FormItem>& items = ItemsOf(block.param1, block.objectName);
        if (block.param2 >= 1 && size_t(block.param2) <= items.size())
            items[size_t(block.param2) - 1].color = platform::Color(block.param3);
    });
    services.Offer(kQoFillListFromResource, [this](QoCallExBlock& block) {
        // Replaces the whole list, so a resource that isn't found leaves it empty.
        ItemsOf(block.param1, block.objectName) = ReadStrings(block.param2, block.param3);
    });
}

// These take the block with texts, which names the object in name2. Item 0 stands for the object's
// own text, 1 and up for the items of its list.
void Dialogs::OfferListTexts(Services& services) {
    services.Offer(kQoClearList, [this](QoCallBlock& block) {
        // Throws for an object without a list before its number is touched; 0 then means that no
        // item is chosen.
        ItemsOf(block.param1, block.name2).clear();
        Find(block.param1, block.name2).SetNumber(0);
    });
    services.Offer(kQoSetListItem, [this](QoCallBlock& block) {
        if (block.param2 == 0)
            Find(block.param1, block.name2).SetText(View(block.textValue));
        else
            SetItem(ItemsOf(block.param1, block.name2), block.param2, View(block.textValue));
    });
    services.Offer(kQoGetListItem, [this](QoCallBlock& block) {
        const std::vector<FormItem>& items = ItemsOf(block.param1, block.name2);
        // A negative number turns into a huge one here, so the single comparison below covers both
        // ends and answers an empty text instead of an error.
        const auto item = size_t(block.param2);
        const std::u16string text = !item                  ? Find(block.param1, block.name2).GetText()
                                    : item <= items.size() ? items[item - 1].text
                                                           : std::u16string();
        block.textValue = fValues.NewText(text);
    });
}

} // namespace host
