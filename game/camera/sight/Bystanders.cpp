/*
 * Finds the toys in the background of a result whose faces are partly hidden and keeps them out of
 * the picture. Search adds them to a list together with their piles, and LeaveOut passes that list
 * on, so Search has to come first. Within one view the list only grows, which keeps a toy from
 * coming and going.
 */
#include "game/camera/sight/Bystanders.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Screen.h"
#include "game/camera/sight/HisSkin.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/locomotion/crawlers/RoundCrawler.h"
#include "game/player/Player.h"
#include "game/player/PlayerDummy.h"

namespace game {

/// By a panel, by him or by something else. His skin is only bent if need be, and once for all of them.
static bool IsHalfHidden(const MustSee& face, std::optional<HisSkin>& skin)
{
    constexpr float half = 0.4f;
    // A face without a place on the screen, or outside the safe area, isn't seen anyway and
    // doesn't count.
    const std::optional<Rect> place = ScreenRects::Of(face.box);
    if (!place || !Screen::SafeArea().Overlaps(*place))
        return false;
    const Vec3 lens = Camera::Main()->transform->Position();
    if (!ScreenSpace::IsFree(*place) || Scenery::ShareOfFaceCovered(*face.whose, lens) > half)
        return true;
    // Comes last because bending the skin is costly; the caller keeps it for the next faces.
    const Player* man = Player::Instance();
    if (man && !skin)
        skin.emplace(*man, lens);
    return man && skin->HidesAnyOfHeadOf(*face.whose);
}

void Bystanders::Search(const Subjects& subjects, bool isNewView)
{
    // Happens before the early return, so a new view forgets the old toys even if it is the
    // player's own.
    if (isNewView)
        hidden.clear();
    if (subjects.IsPlayersOwnView() || !Subjects::IsResult())
        return;
    // One such member is enough to keep its whole pile in the picture.
    const auto isMeant = [&](GameEntity* one) {
        return subjects.IsShown(*one) || Subjects::IsWanted(*one) || one->PlayerInteractions().HasPicked();
    };
    std::optional<HisSkin> skin;
    for (const MustSee& face : MustSee::Of(MustSee::Face)) {
        if (!face.whose || std::ranges::count(hidden, face.whose->object, &Ref<SceneObject>::Get))
            continue;
        const std::vector<GameEntity*> pile = OutOfPicture::PileOf(*face.whose);
        // The pile goes as a whole, so nothing is left without what it belongs to.
        if (!pile.empty() && std::ranges::none_of(pile, isMeant) && IsHalfHidden(face, skin))
            for (const GameEntity* one : pile)
                hidden.emplace_back(one->object);
    }
}

void Bystanders::LeaveOut(const Subjects& subjects, OutOfPicture& gone) const
{
    if (!subjects.IsPlayersOwnView() && Subjects::IsResult()) {
        for (const PlayerDummy* copy : Scenes::FindAll<PlayerDummy>())
            gone.Add(*copy->object); // Nobody wonders which of the two is him.
        // A crawler that he has on him stays.
        for (const RoundCrawler* toy : Scenes::FindAll<RoundCrawler>())
            if (!toy->GetAbove<Player>())
                gone.Add(*toy->object); // It would look out from under a panel.
    }
    // Holds in whichever view is drawn; toys that have been destroyed since are passed over.
    for (const Ref<SceneObject>& toy : hidden)
        if (toy)
            gone.Add(*toy);
}

}
