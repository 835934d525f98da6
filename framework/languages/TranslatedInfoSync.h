#pragma once
#include "framework/languages/Localization.h"
#include "framework/wiring/agents/Agent.h"

namespace framework {

/// Base of info syncs that hand out texts: they do so anew at every change of the language, too.
template<class T>
class TranslatedInfoSync : public AgentInfoSyncBase<T>
{
public:
    void OnEnable() override
    {
        this->SyncInfo();
        languageChanges = Localization::LanguageChanged.Add([this](auto...) { SyncTexts(); });
    }
    void OnDisable() override { languageChanges.reset(); }

protected:
    /// What the language changes.
    virtual void SyncTexts() { this->SyncInfo(); }

private:
    EventToken languageChanges;

    DESCRIBE(TranslatedInfoSync, AgentInfoSyncBase<T>, ())
};

}
