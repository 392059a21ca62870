/*
 * Builds a reference's label from the object's name and its formats, each behind a colon and left
 * out when empty, as in "Name:Format", and saves the object as the bytes it writes to a stream.
 */
#include "document/xVergoHostReference.h"

#include "text/xVergoChunks.h"

using namespace oldpack;

std::u16string xVergoHostReference::GetLabel() const {
    std::u16string label = object.GetName().CreateCFString();
    const auto append = [&](const VString& format) {
        if (!format.IsEmpty()) label += u':' + format.CreateCFString();
    };
    VStr<255> name;
    append(object.GetFormatString());
    object.GetDateFormatName(name);
    append(name);
    object.GetTimeFormatName(name);
    append(name);
    return label;
}

std::vector<uint8_t> xVergoHostReference::Save() const {
    return WriteToMemory([&](VStream& stream) { object.WriteToStream(stream); });
}
