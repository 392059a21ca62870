#include "formats/xVergoFormatData.h"

std::optional<std::string> ReadRest(oldpack::VStream& ioStream) {
    if (ioStream.GetLastError()) return {};
    std::string data(ioStream.GetRemaining(), '\0');
    auto size = uint32_t(data.size());
    if (size > 0 && ioStream.GetData(data.data(), size)) return {};
    data.resize(size);
    return data;
}
