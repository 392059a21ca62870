#include "document/xVergoDocInfos.h"

using namespace oldpack;

void xVergoDocInfos::Reset() {
    creationDate.FromToday();
    creationTime.FromNow();
    modificationDate = creationDate;
    modificationTime = creationTime;
    for (VString* text : std::initializer_list<VString*>{&title, &subject, &author, &company, &notes})
        text->ClearText(true);
    locked = false;
}
