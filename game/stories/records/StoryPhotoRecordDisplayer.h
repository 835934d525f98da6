#pragma once
#include "framework/languages/LocalizedText.h"
#include "framework/wiring/agents/Agent.h"
#include "game/stories/records/StoryPhotoRecord.h"

namespace framework {
class GenericTextDisplayer;
class TextureDisplayer;
}

namespace game {

/// Shows a photo, and names the props that are in it.
class StoryPhotoRecordDisplayer : public AgentInfoSyncBase<std::shared_ptr<StoryPhotoRecord>>
{
public:
    Ref<TextureDisplayer> textureDisplayer;
    Ref<GenericTextDisplayer> entityTextDisplayer;
    LocalizedText entityTextFormat; ///< Its places take the props.
    LocalizedText nullEntityTitle;  ///< For one that is gone.

    void UpdateDisplay();
    void SyncInfo() override { UpdateDisplay(); }

    void OnEnable() override;
    void OnDisable() override { languageChanges.reset(); }

private:
    EventToken languageChanges;

    DESCRIBE(StoryPhotoRecordDisplayer, AgentInfoSyncBase,
        (textureDisplayer, entityTextDisplayer, entityTextFormat, nullEntityTitle), (UpdateDisplay))
};

}
