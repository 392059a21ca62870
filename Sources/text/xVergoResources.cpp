#include "text/xVergoResources.h"

#include "system/VResourceFile.h"
#include "system/VSystem.h"

using namespace oldpack;

int16_t GetResourceBase() { return gPlugInResFile->GetIDByIndex("QBNX"_code, 1); }

void GetPlugInText(int16_t inList, int32_t inItem, VString& outText) {
    gPlugInResFile->GetString(outText, int16_t(GetResourceBase() + inList), inItem);
}

void ShowPlugInAlert(int32_t inItem) {
    gSystem->AlertFromResource(*gPlugInResFile, int16_t(GetResourceBase() + kAlertTexts), inItem);
}
