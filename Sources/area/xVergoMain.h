// The plug-in's package. It makes Vergo's areas, runs the commands of the host's language, and keeps what holds for all
// documents: the options that new ones begin with, and the host's methods.
#pragma once

#include "area/xVergoArea.h"
#include "dialogs/xVergoPreferences.h"
#include "document/xVergoOwner.h"
#include "host/VPackage.h"
#include "text/xVergoResources.h"

#include <functional>

class xVergoMain : public oldpack::VPackage, public xVergoPreferences {
public:
    using VPackage::VPackage;

    static xVergoMain& Current() { return static_cast<xVergoMain&>(*oldpack::gPackage); }

    // Options that new documents begin with. Both answer 0, or kBadOption for a number that is none of them.
    static constexpr int32_t kLastOption = 18;
    int32_t GetOption(int32_t inOption, int16_t& outValue, oldpack::VString& outText) const;
    int32_t SetOption(int32_t inOption, int32_t inValue, const oldpack::VString& inText);
    int32_t GetOptionValue(int32_t inOption) const { return fOptions[size_t(inOption)]; }
    void GiveOptions(xVergoDocument& ioDocument, oldpack::VAreaKind inKind) const; // to a new one
    bool AsksBeforeConverting() override;
    void StopAskingBeforeConverting() override;
    void SaveSpellPreference(bool inSpellAsTyped) override;

    // The area and document of the command that is running, or of the last one. A reference that names no area with a
    // document is reported, and answers null.
    xVergoDocument* ResolveArea(QoAreaRef inArea);
    // Runs a command on an area's document and records the code that it answers.
    void DoAreaCommand(QoAreaRef inArea, const std::function<int32_t(xVergoDocument&)>& inCommand);
    void ForgetArea() { fCurrentArea = 0; }
    void SetError(int32_t inCode); // how it ended; 0 is success
    void GetErrorText(int32_t inCode, oldpack::VString& outText) const;

    // The host's methods for all areas.
    xVergoMethod& GetErrorMethod() { return fErrorMethod; }
    xVergoMethods& GetMethods() { return fMethods; }

    // Tells the area's method of an event, or else the one for all areas. Answers what it answered.
    bool CallEventMethod(QoAreaRef inArea, xVergoHostEvent inEvent, int16_t inExtra);

    // Lets the area's method, or else the one for all areas, do what the user chose. False when there is none. Action
    // methods hear of the commands that are actions, and by those numbers.
    bool CallActionMethod(QoAreaRef inArea, int32_t inCommand);
    bool CallCommandMethod(QoAreaRef inArea, int32_t inCommand);

    // Whether the host has the stack left that a method needs; tells the user when it has not.
    bool HasStackForMethod() const;

protected:
    bool Init() override;
    std::unique_ptr<oldpack::VArea> CreatePlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) override;
    std::unique_ptr<oldpack::VArea> CreateDesignPlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) override;
    std::unique_ptr<oldpack::VArea> CreateOutputPlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) override;
    std::unique_ptr<oldpack::VArea> CreatePrintingPlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) override;
    void DoCommand(int32_t inNumber, void* const* inParams, void* outResult) override; // stands with the commands
    int32_t QueryAreaRoutine(int32_t inRoutine, QoAreaBlock& ioBlock) override;
    void AreasClosed(int32_t inCount) override;
    bool SwapResource(int32_t inDirection, oldpack::VCode inType, uint32_t inSize, void* ioData) override;

private:
    void InitOptions();
    void LoadSpellPreference();
    void ShowAlert(xVergoAlert inAlert) const;
    xVergoDocument* GetCurrentDocument();

    std::array<int32_t, kLastOption + 1> fOptions{};
    oldpack::VStr<255> fOptionTexts[2]; // of options 6 and 7
    xVergoMethod fErrorMethod;
    xVergoMethods fMethods;
    QoAreaRef fCurrentArea = 0;
};
