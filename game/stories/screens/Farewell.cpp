#include "engine/rendering/Texture.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/common/ui/TextureSlideShow.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/StoryStorage.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/records/StoryPlayRecord.h"
#include "game/stories/records/StoryPlayRecordStorage.h"

namespace game {

/// Fills the slide show beside it with the photographs of all stories, in their order: of each card what was
/// taken meanwhile, and then its own. The more there are, the faster they go by.
class AllPhotosSlideShow : public Component
{
public:
    using Requires = Classes<TextureSlideShow>;

    ClampRangeFloat interval{{0.4f, 2.4f}};
    float longest = 32;         ///< Seconds for all intervals.
    BoundEvent<bool> onFetched; ///< Whether there are any.

    void OnEnable() override { StartRoutine("Fetch", Fetch()); }
    void OnDisable() override { photos.clear(); }

private:
    /// Reading them all at once would be felt.
    Routine Fetch()
    {
        for (Story* story : StoryStorage::Stories())
            for (const auto& play : StoryPlayRecordStorage::List(story->PlayRecordStorage().Records()))
                if (const auto card = play->MissionPlayRecord()) {
                    for (const auto* taken : {&card->TreasurePhotos(), &card->FreePhotos()})
                        for (const auto& photo : *taken)
                            Add(photo->Texture());
                    Add(card->PhotoTexture());
                    co_await NextFrame();
                }
        const Ref<TextureSlideShow> show = Get<TextureSlideShow>();
        show->interval = interval.Clamp(longest / static_cast<float>(std::max<size_t>(photos.size(), 1)));
        std::vector<Ref<Texture>> textures;
        for (const auto& photo : photos)
            textures.push_back(photo.get());
        show->Textures(std::move(textures));
        onFetched.Raise(!photos.empty());
    }
    void Add(std::shared_ptr<Texture2D> photo)
    {
        if (photo)
            photos.push_back(std::move(photo));
    }

    std::vector<std::shared_ptr<Texture2D>> photos;

    DESCRIBE(AllPhotosSlideShow, Component, (interval, longest, onFetched))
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
