// A field or variable of the host, as texts and pages show it.
//     const xVergoHostReference reference(table, field, true);
//     InsertObject(text, MakeExpression(reference));
#pragma once

#include "host/VEngineObject.h"
#include "text/xVergoTextOwner.h"

class xVergoHostReference : public xVergoExpression {
public:
    template <typename... Arguments>
    explicit xVergoHostReference(const Arguments&... inArguments) : object(inArguments...) {}

    std::unique_ptr<oldpack::VValue> GetValue() const override { return object.GetValue(); }
    std::u16string GetLabel() const override;
    std::vector<uint8_t> Save() const override;

    oldpack::VEngineObject object;
};
