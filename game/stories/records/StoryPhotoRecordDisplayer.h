#pragma once
#include "framework/languages/LocalizedText.h"
#include "framework/languages/TranslatedInfoSync.h"
#include "game/stories/records/StoryPhotoRecord.h"

namespace framework {
class GenericTextDisplayer;
class TextureDisplayer;
}

namespace game {

/// Shows a photo, and names the props that are in it.
class StoryPhotoRecordDisplayer : public TranslatedInfoSync<std::shared_ptr<StoryPhotoRecord>>
{
public:
    Ref<TextureDisplayer> textureDisplayer;
    Ref<GenericTextDisplayer> entityTextDisplayer;
    LocalizedText entityTextFormat; ///< Its places take the props.
    LocalizedText nullEntityTitle;  ///< For one that is gone.

    void UpdateDisplay();
    void SyncInfo() override { UpdateDisplay(); }

    DESCRIBE(StoryPhotoRecordDisplayer, TranslatedInfoSync,
        (textureDisplayer, entityTextDisplayer, entityTextFormat, nullEntityTitle), (UpdateDisplay))
};

}
