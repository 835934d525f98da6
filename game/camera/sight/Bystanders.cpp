#include "game/camera/sight/Bystanders.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Screen.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/locomotion/crawlers/RoundCrawler.h"
#include "game/player/Player.h"
#include "game/player/PlayerDummy.h"

namespace game {

/// By a panel, by him or by something else.
static bool IsHalfHidden(const MustSee& face)
{
    constexpr float half = 0.4f;
    const std::optional<Rect> place = ScreenRects::Of(face.box);
    if (!place || !Screen::SafeArea().Overlaps(*place))
        return false;
    const Vec3 lens = Camera::Main()->transform->Position(), way = face.box.center - lens;
    return !ScreenSpace::IsFree(*place) || Scenery::IsBehindHim({lens, way.Normalized()}, way.Length()) ||
        Scenery::ShareOfFaceCovered(*face.whose, lens) > half;
}

void Bystanders::Search(const Subjects& subjects, bool isNewView)
{
    if (isNewView)
        hidden.clear();
    if (subjects.IsPlayersOwnView() || !Subjects::IsResult())
        return;
    const auto isBystander = [&](GameEntity* toy) {
        return toy && !std::ranges::count(subjects.shown, toy) && !Subjects::IsWanted(*toy) &&
            !toy->PlayerInteractions().HasPicked() && OutOfPicture::MayHold(*toy) &&
            !std::ranges::count(hidden, toy->object, &Ref<SceneObject>::Get);
    };
    for (const MustSee& face : MustSee::Of(MustSee::Face))
        if (isBystander(face.whose) && IsHalfHidden(face))
            hidden.push_back(face.whose->object);
}

void Bystanders::LeaveOut(const Subjects& subjects, OutOfPicture& gone) const
{
    if (!subjects.IsPlayersOwnView() && Subjects::IsResult()) {
        for (const PlayerDummy* copy : Scenes::FindAll<PlayerDummy>())
            gone.Add(*copy->object); // Nobody wonders which of the two is him.
        for (const RoundCrawler* toy : Scenes::FindAll<RoundCrawler>())
            if (!toy->GetAbove<Player>())
                gone.Add(*toy->object); // It would look out from under a panel.
    }
    for (const Ref<SceneObject>& toy : hidden)
        if (toy)
            gone.Add(*toy);
}

}
