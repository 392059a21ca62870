#include "document/xVergoReading.h"

xVergoRemains GetRemains(int32_t inResult) {
    switch (inResult) {
    case kDone:
    case kRepaired:
    case kContentLeft: return xVergoRemains::kWhatWasRead;
    case kStopped:
    case kNotOpened:
    case kWrongKind:
    case kFromWord: return xVergoRemains::kDocumentBefore;
    default: return xVergoRemains::kStandIn;
    }
}

int32_t ReadContents(xVergoDocument& ioDocument, const std::function<int32_t()>& inRead, xVergoRemains inOfDamaged) {
    const bool wasModified = ioDocument.GetFiling().IsModified();
    std::unique_ptr<xVergoContents> before = ioDocument.RenewContents();
    const int32_t result = inRead();
    const xVergoRemains usual = GetRemains(result);
    // inOfDamaged counts just for results that GetRemains doesn't name. kStopped brings the former
    // document back whatever the caller passed.
    const xVergoRemains remains = usual == xVergoRemains::kStandIn ? inOfDamaged : usual;
    if (remains == xVergoRemains::kDocumentBefore) {
        ioDocument.PutBack(std::move(before));
        return result;
    }
    xVergoContents::Retire(std::move(before));
    if (remains == xVergoRemains::kStandIn)
        ioDocument.MakeStandIn();
    else if (!wasModified)
        ioDocument.GetFiling().SetModified(false);
    return result;
}
