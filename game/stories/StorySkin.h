// How a story looks, sounds and begins.
#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/Game.h"

namespace engine {
class Texture2D;
}
namespace framework {
class AudioClipSettingAsset;
}

namespace game {

class StoryPlot;

struct StoryVisualSkin
{
    // Mid grey and fully opaque until another colour is set.
    Color mainColor{0.5f, 0.5f, 0.5f, 1};
    Ref<Texture2D> boxArt;
    Ref<Texture2D> goalIcon;
    Ref<Texture2D> pattern;
    std::vector<Ref<Texture2D>> defaultScreenshots; ///< The first stands in until one is saved.

    DESCRIBE(StoryVisualSkin, void, (mainColor, boxArt, goalIcon, pattern, defaultScreenshots))
};

struct StoryCharacterSkin
{
    enum class VoiceType
    {
        None = 0,
        MissionCompleteGood = 1,
        MissionCompleteBad = 2
    };
    // A type of its own rather than an alias, so that it can carry its own DESCRIBE.
    struct VoiceDict : SerializableDictionary<VoiceType, Ref<AudioClipSettingAsset>>
    {
        DESCRIBE(VoiceDict, SerializableDictionary, ())
    };

    VoiceDict voiceDict;
    LocalizedText defaultName;

    // Resolves the name to a string at the time of the call, while LocalizedDefaultName hands out
    // the localized text itself.
    std::string DefaultName() const { return defaultName.ToString(); }
    const LocalizedText& LocalizedDefaultName() const { return defaultName; }
    AudioClipSettingAsset* GetVoice(VoiceType type) const { return voiceDict.Get(type); }

    DESCRIBE(StoryCharacterSkin, void, (voiceDict, defaultName))
};
DESCRIBE_ENUM(StoryCharacterSkin::VoiceType, None, MissionCompleteGood, MissionCompleteBad)

struct StoryPlotSkin
{
    // PlotTexts lists the default name first, then this line, the opening plots and the call for
    // action.
    LocalizedText oneLiner;
    // Entries may be null: PlotTexts skips such plots, and other loops over the list need the same
    // check.
    std::vector<std::shared_ptr<StoryPlot>> openingPlots;
    LocalizedText callForAction;

    DESCRIBE(StoryPlotSkin, void, (oneLiner, openingPlots, callForAction))
};

struct StorySkin
{
    StoryVisualSkin visual;
    StoryCharacterSkin character;
    StoryPlotSkin plot;

    DESCRIBE(StorySkin, void, (visual, character, plot))
};

}
