#include "engine/rendering/Texture.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/common/ui/TextureSlideShow.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/StoryStorage.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/records/StoryPlayRecord.h"
#include "game/stories/records/StoryPlayRecordStorage.h"

namespace game {

/// Fills the slide show beside it with the photographs of all stories, in their order.
class AllPhotosSlideShow : public Component
{
public:
    using Requires = Classes<TextureSlideShow>;

    void OnEnable() override
    {
        photos.clear();
        std::vector<Ref<Texture>> textures;
        for (Story* story : StoryStorage::Stories())
            for (const auto& play : story->PlayRecordStorage().Records())
                if (auto photo =
                        play->MissionPlayRecord() ? play->MissionPlayRecord()->PhotoTexture() : nullptr) {
                    textures.push_back(photo.get());
                    photos.push_back(std::move(photo));
                }
        Get<TextureSlideShow>()->Textures(std::move(textures));
    }
    void OnDisable() override { photos.clear(); }

private:
    std::vector<std::shared_ptr<Texture2D>> photos;

    DESCRIBE(AllPhotosSlideShow, Component, ())
};

/// After it there is no other to untie.
class SwitchConditionLastStory : public SwitchCondition
{
public:
    bool HasMetCondition() const override
    {
        const std::vector<Ref<Story>>& stories = StoryStorage::Stories();
        return !stories.empty() && stories.back() == TempGameData::CurrentStory();
    }

    DESCRIBE(SwitchConditionLastStory, SwitchCondition, ())
};

}
