// What dresses a screen in the look of a story. None of them follows later changes of it.
#include "engine/core/RectTransform.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/ui/displays/TextureDisplayer.h"
#include "framework/values/ColorDisplayer.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/Getters.h"
#include "game/common/graphics/ColorVariant.h"
#include "game/common/ui/TextureSlideShow.h"
#include "game/entities/GameEntity.h"
#include "game/player/Players.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/play/EndingShowPlayer.h"
#include "game/stories/screens/StoryAgent.h"

namespace game {

using StoryLook = AgentOfStory<AgentInfoSyncBase<Story>>;

/// Toolbox: Tints its object with the story's main colour.
class StorySkinColorDisplayer : public StoryLook
{
public:
    Ref<ColorVariant> colorVariant;

    void DisplayColor()
    {
        if (ColorDisplayer* displayer = colorDisplayerGetter.GetComponent<GenericColorDisplayer>(this))
            displayer->Color(ColorVariant::GetVariant(Actor()->Skin().visual.mainColor, colorVariant));
    }
    void SyncInfo() override { DisplayColor(); }

private:
    RequiredComponentGetter<ColorDisplayer> colorDisplayerGetter;

    DESCRIBE(StorySkinColorDisplayer, StoryLook, (colorVariant), (DisplayColor))
};

/// Shows one of the story's pictures.
class StoryTextureDisplayer : public StoryLook
{
public:
    using Requires = Classes<TextureDisplayer>;
    enum class TextureType
    {
        BoxArt = 0,
        ContentPreview = 2,
        GoalIcon = 3,
        Pattern = 4,
        Screenshot = 5
    };

    TextureType textureType = TextureType::GoalIcon;
    TextureEvent onDisplay; ///< With none where the story has no such picture.

    void UpdateDisplay()
    {
        Texture2D* texture = TextureOf(*Actor());
        Get<TextureDisplayer>()->Texture(texture);
        onDisplay.Raise(texture);
    }
    void SyncInfo() override { UpdateDisplay(); }

private:
    Texture2D* TextureOf(Story& story) const
    {
        switch (textureType) {
        case TextureType::BoxArt:
            return story.Skin().visual.boxArt;
        case TextureType::ContentPreview:
            return story.contentPreview;
        case TextureType::GoalIcon:
            return story.Skin().visual.goalIcon;
        case TextureType::Pattern:
            return story.Skin().visual.pattern;
        case TextureType::Screenshot:
            return story.Screenshot();
        }
        return nullptr;
    }

    DESCRIBE(StoryTextureDisplayer, StoryLook, (textureType, onDisplay), (UpdateDisplay))
};
DESCRIBE_ENUM(StoryTextureDisplayer::TextureType, BoxArt, ContentPreview, GoalIcon, Pattern, Screenshot)

/// Toolbox: Gives the slide show beside it the story's pictures.
class StoryTextureSlideShow : public StoryLook
{
public:
    using Requires = Classes<TextureSlideShow>;
    enum class TexturesSource
    {
        DefaultScreenshots = 0
    };

    TexturesSource texturesSource = TexturesSource::DefaultScreenshots;

    void UpdateDisplay()
    {
        const auto& pictures = Actor()->Skin().visual.defaultScreenshots;
        Get<TextureSlideShow>()->Textures({pictures.begin(), pictures.end()});
    }
    void SyncInfo() override { UpdateDisplay(); }

    DESCRIBE(StoryTextureSlideShow, StoryLook, (texturesSource), (UpdateDisplay))
};
DESCRIBE_ENUM(StoryTextureSlideShow::TexturesSource, DefaultScreenshots)

/// Lays out the zones of the time bar that show when his energy's ceiling falls.
class StoryTimeBarBackground : public StoryLook
{
public:
    /// Reaches from the start to the first time at which the penalty is this one.
    struct BackgroundSetting
    {
        Ref<UiImage> bgImage;
        int maxEnergyPenalty = 0;
        Vec2 rectTransformOffsetMax; ///< For an image that is not a filled one.
        bool hideOnFullLength = true;

        void Update(Story& story) const
        {
            if (!bgImage)
                return;
            const float fill = Reach(story);
            if (bgImage->Kind() == ImageKind::Filled) {
                bgImage->FillAmount(fill);
            } else {
                bgImage->Get<RectTransform>()->AnchorMax({fill, 1});
                bgImage->Get<RectTransform>()->OffsetMax(rectTransformOffsetMax);
            }
            bgImage->object->Active(fill < 1 || !hideOnFullLength);
        }
        float Reach(Story& story) const
        {
            const int end = story.Settings().MaxTimePoints();
            for (int time = 0; time < end; ++time)
                if (StoryGlobalSettings::Instance()->GetMaxEnergyPenalty(
                        story.Clock().TimePointsToProgress(time)) == maxEnergyPenalty)
                    return InverseLerp(0, end, time);
            return 1;
        }

        DESCRIBE(
            BackgroundSetting, void, (bgImage, maxEnergyPenalty, rectTransformOffsetMax, hideOnFullLength))
    };

    std::vector<BackgroundSetting> bgSettings;

    void SyncInfo() override
    {
        for (const BackgroundSetting& zone : bgSettings)
            zone.Update(*Actor());
    }

    DESCRIBE(StoryTimeBarBackground, StoryLook, (bgSettings))
};

/// Gives the player of shows beside it that of the ending which the story reached.
class StoryEndingShowPlayer : public StoryLook
{
public:
    EndingShowPlayer* MyEndingShowPlayer() const { return Get<EndingShowPlayer>(); }

    void SyncInfo() override
    {
        EndingShowPlayer* showPlayer = MyEndingShowPlayer();
        if (!showPlayer)
            return;
        const auto ending = Actor()->EndingAchieved();
        showPlayer->ActiveEndingShow(ending ? ending->endingShow : nullptr);
        std::vector<Ref<GameEntity>> heads;
        for (const Player* player : Players::Instances())
            heads.push_back(player ? player->Entities().Head() : nullptr);
        showPlayer->FxEntities(std::move(heads));
    }

    DESCRIBE(StoryEndingShowPlayer, StoryLook, ())
};

}
