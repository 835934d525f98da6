/*
 * Gives access to the shared settings through one static loader, and picks a card's colour from
 * them.
 */
#include "game/stories/designs/StoryMissionDesignSettings.h"
#include "framework/values/ColorPalette.h"
#include "framework/wiring/Loaders.h"
#include "game/stories/designs/StoryMissionDesign.h"

namespace game {

StoryMissionDesignSettings& StoryMissionDesignSettings::Instance()
{
    static DataAssetResourcesLoader<StoryMissionDesignSettings> loader{"story_missions_settings"};
    return *loader.Object();
}

Color StoryMissionDesignSettings::GetColor(const StoryMissionDesign& design) const
{
    // A trigger type without a colour falls through to the event type, and an event type without
    // one to defaultColor.
    if (const ColorPaletteColor* ofTrigger = colorByTriggerDict.Get(design.TriggerType()))
        return ofTrigger->color;
    const ColorPaletteColor* ofEvent = colorByEventDict.Get(design.EventType());
    return ofEvent ? ofEvent->color : defaultColor;
}

}
