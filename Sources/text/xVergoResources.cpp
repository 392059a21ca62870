/*
 * Fetches the plug-in's texts and shows its alerts and questions from its resource file. Each
 * function adds the distance of a list to the base, which is looked up anew on every call.
 */
#include "text/xVergoResources.h"

#include "host/VEngine.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"

using namespace oldpack;

int16_t GetResourceBase() { return gPlugInResFile->GetIDByIndex("QBNX"_code, 1); }

void GetPlugInText(int16_t inList, int32_t inItem, VString& outText) {
    gPlugInResFile->GetString(outText, int16_t(GetResourceBase() + inList), inItem);
}

void ShowPlugInAlert(xVergoAlert inAlert) {
    gSystem->AlertFromResource(*gPlugInResFile, int16_t(GetResourceBase() + kAlertTexts), inAlert);
}

// Error codes count from 1000 but entries from 1, so 1004 shows entry 5.
void ShowPlugInError(int32_t inCode) {
    constexpr int32_t firstCode = 1000;
    gSystem->AlertFromResource(*gPlugInResFile, int16_t(GetResourceBase() + kErrorTexts), inCode - firstCode + 1);
}

bool AskPlugInQuestion(xVergoAlert inQuestion) {
    return gEngine->AskQuestionFromResource(*gPlugInResFile, int16_t(GetResourceBase() + kAlertTexts), inQuestion);
}
