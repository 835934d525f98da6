/*
 * Carries out tint fades and ends short presses. Widgets hand them in through Fade and Watch;
 * Advance, tied to the layout moment of the frame, refreshes states first and steps fades last, so
 * a fade begun by its refreshes moves in the same call.
 */
#include "engine/ui/widgets/SelectableLooks.h"
#include "engine/frame/Frame.h"
#include "engine/system/Clock.h"
#include "engine/ui/canvas/CanvasGroup.h"

namespace engine {

namespace {

const FrameWork work{Moment::Layout, SelectableLooks::Advance, -10};

}

void SelectableLooks::Fade(const Selectable& owner, Graphic& graphic, Color tint, float seconds)
{
    // Keeps one fade per graphic. The new one starts from the present tint, so cutting a fade
    // short causes no jump.
    std::erase_if(fades, [&](const Fading& fade) { return fade.graphic.Get() == &graphic; });
    if (seconds <= 0)
        graphic.Tint(tint);
    else
        fades.push_back({&owner, &graphic, graphic.Tint(), tint, 0, seconds});
}

void SelectableLooks::StopFades(const Selectable& owner)
{
    std::erase_if(fades, [&](const Fading& fade) { return fade.owner == &owner; });
}

void SelectableLooks::Advance()
{
    if (seenUseVersion != CanvasGroup::useVersion) {
        seenUseVersion = CanvasGroup::useVersion;
        for (size_t i = 0; i < Selectable::all.size(); ++i)
            Selectable::all[i]->Refresh();
    }
    std::erase_if(pressed, [](const Ref<Selectable>& selectable) {
        if (selectable && selectable->pressedUntil > Time::UnscaledNow())
            return false;
        // This may add to fades but must not add to pressed, which is being walked here.
        if (selectable)
            selectable->Refresh();
        return true;
    });
    std::erase_if(fades, [](Fading& fade) {
        fade.elapsed += Time::UnscaledDelta();
        if (fade.graphic)
            fade.graphic->Tint(Lerp(fade.from, fade.to, fade.elapsed / fade.seconds));
        return !fade.graphic || fade.elapsed >= fade.seconds;
    });
}

}
