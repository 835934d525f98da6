/*
 * Forecasts on a gauge how the active mission card would change the story's time, energy or goal.
 * In each frame UpdatePreview takes the live value from statsNumberSync, and ForecastFor adds the
 * card's effect and supplies the scale. The front bar then reaches to the smaller of the two
 * values and the back bar to the larger, so what sticks out is the difference. With no card or no
 * change, HidePreview switches the bars off and shows the live number again.
 */
#include "engine/ui/graphics/UiImage.h"
#include "framework/values/ColorPalette.h"
#include "framework/values/Ranges.h"
#include "game/stories/cards/MissionElement.h"
#include "game/stories/cards/MissionWishList.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/screens/StoryNumberSync.h"

namespace game {

/// Shows on a gauge what the card that the player is looking at would do to it.
class StoryStatsPreviewerForMissionSelect : public Component
{
public:
    Ref<StoryNumberSync> statsNumberSync; ///< Of time, energy or goal.
    Ref<NumberBehaviour> statsDisplayNumber;
    Ref<UiImage> progressFrontImage, progressBackImage; ///< Filled ones: what stays, and what comes or goes.
    Ref<ColorPaletteColor> progressColor, progressIncreaseColor, progressDecreaseColor;

    void OnEnable() override { UpdatePreview(); }
    void OnFrame() override { UpdatePreview(); }
    void OnDisable() override { HidePreview(); }

private:
    // A value equal to the current one means that there is nothing to preview.
    struct Forecast
    {
        int value;
        ClampRangeInt range;
    };

    void UpdatePreview();
    Forecast ForecastFor(const StoryMissionDesign& design, int current) const;
    void HidePreview() const;
    static void ShowBar(UiImage& bar, float fraction, const ColorPaletteColor& color)
    {
        bar.object->Active(true);
        bar.Color(color);
        bar.FillAmount(fraction);
    }

    DESCRIBE(StoryStatsPreviewerForMissionSelect, Component,
        (statsNumberSync, statsDisplayNumber, progressFrontImage, progressBackImage, progressColor,
            progressIncreaseColor, progressDecreaseColor))
};

void StoryStatsPreviewerForMissionSelect::UpdatePreview()
{
    const MissionWishList* hand = MissionWishList::Instance();
    // With one of these missing the gauge is left as it stands.
    if (!statsNumberSync || !progressFrontImage || !progressBackImage || !hand)
        return;
    const MissionElement* card = hand->ActiveMissionElement();
    if (!card || !card->StoryMissionDesign())
        return HidePreview();
    // The sync delivers a float, while forecasts are made and compared in whole points.
    const int current = RoundToInt(statsNumberSync->ValueAsFloat());
    const auto [after, range] = ForecastFor(*card->StoryMissionDesign(), current);
    if (after == current)
        return HidePreview();
    // On a scale of 0 to 100, going from 40 to 60 fills the front to 0.4 and the back to 0.6 in
    // the increase colour; going from 40 to 30 gives 0.3 and 0.4 in the decrease colour.
    ShowBar(*progressFrontImage, range.InverseLerp(std::min(current, after)), *progressColor);
    ShowBar(*progressBackImage, range.InverseLerp(std::max(current, after)),
        after > current ? *progressIncreaseColor : *progressDecreaseColor);
    NumberBehaviour::Set(statsDisplayNumber.Get(), after);
}

StoryStatsPreviewerForMissionSelect::Forecast StoryStatsPreviewerForMissionSelect::ForecastFor(
    const StoryMissionDesign& design, int current) const
{
    Story& story = *TempGameData::CurrentStory();
    const StoryGlobalSettings& limits = *StoryGlobalSettings::Instance();
    switch (statsNumberSync->numberType) {
    case StoryNumberSync::NumberType::TimePoints:
        // A card's difficulty is also the time it takes. The sum isn't clamped here, so the number
        // shown may exceed the scale.
        return {current + design.difficulty, {{0, story.Settings().MaxTimePoints()}}};
    case StoryNumberSync::NumberType::EnergyPoints: {
        // The ceiling is taken at the time after the card, as playing it moves the clock. If it is
        // 80 by then, 70 energy and a gain of 20 forecast 80, not 90.
        const int ceiling = limits.GetMaxEnergyPoints(
            story.Clock().TimePointsToProgress(story.Points().Time() + design.difficulty));
        return {Clamp(current + design.energyPoints, limits.defaultMinEnergyPoints, ceiling),
            {{limits.defaultMinEnergyPoints, limits.defaultMaxEnergyPoints}}};
    }
    case StoryNumberSync::NumberType::GoalPoints:
        return {current + design.FinalGoalPoints(), {{0, story.Settings().maxGoalPoints}}};
    default:
        Log::Warning(this, "{0} doesn't support stats numberType {1}!", *this, statsNumberSync->numberType);
        // Returning the current value makes UpdatePreview hide the bars, so the empty range is
        // never used.
        return {current, {}};
    }
}

// Tests each reference, since OnDisable calls this without the checks that UpdatePreview makes.
void StoryStatsPreviewerForMissionSelect::HidePreview() const
{
    for (const UiImage* bar : {progressFrontImage.Get(), progressBackImage.Get()})
        if (bar)
            bar->object->Active(false);
    if (statsDisplayNumber && statsNumberSync)
        statsDisplayNumber->ValueAsFloat(statsNumberSync->ValueAsFloat());
}

}
