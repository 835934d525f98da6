/*
 * Tries a small grid of yaw and pitch angles when a mission begins or a room is entered, and
 * leaves the cheapest as the axes' defaults. Each candidate is really taken up by the transforms,
 * so that the costs can be measured through the rig's own sight; afterwards the shown view is put
 * back. On entering a room the view then jumps to the choice, at a mission's start only the
 * defaults change. While the player stays idle, the loss is measured again at intervals, and a new
 * view has to win clearly. CostOf uses the same visibility test to rate a place for something new.
 */
#include "game/camera/GameCameraClearStart.h"
#include "engine/system/Screen.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/GameCameraMovement.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/hashtags/walk/WalkHashtagFunc.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"

namespace game {

namespace {

// Before he is steered, what walks may come to lie behind him.
constexpr float restBetweenLooks = 0.5f, mayBeLost = 0.2f, reluctance = 0.15f;
// A picture filled by what lies outside the room costs 1.5, as much as one and a half things
// wholly lost from sight.
constexpr float worthOfRoom = 1.5f;

// Turns the transform at once and leaves the axis's smoothed angle alone, so that a candidate can
// be measured and undone within one frame.
void Turn(const GameCameraMovement::RotationAxisSetting& axis, float angle)
{
    axis.axisTransform->LocalEulers(axis.eulerAngleAxis * angle);
}

/// What the card asks for, but for parts of him.
void EachWanted(const auto& visit)
{
    // Takes for granted that each wanted thing has an owner.
    for (const MustSee& thing : MustSee::Of(MustSee::Wanted))
        if (!thing.whose->GetAbove<Player>())
            visit(thing);
}

}

GameCameraClearStart* GameCameraClearStart::Instance()
{
    const GameCameraMovement* movement = GameCameraMovement::Instance();
    return movement ? movement->Get<GameCameraClearStart>().Get() : nullptr;
}

void GameCameraClearStart::OnCreate()
{
    // Candidates are added to these and not to the last choice, or the offsets would pile up from
    // look to look.
    usualYaw = Movement().yawAxisSetting.defaultAngle;
    usualPitch = Movement().pitchAxisSetting.defaultAngle;
}

void GameCameraClearStart::OnEnable()
{
    Messenger::AddListener(RoomStorage::MessageRoomIn, {this, &GameCameraClearStart::OnRoomIn});
}

void GameCameraClearStart::OnDisable()
{
    Messenger::RemoveListener(RoomStorage::MessageRoomIn, {this, &GameCameraClearStart::OnRoomIn});
}

void GameCameraClearStart::OnFrame()
{
    const bool isPlaying = GameDirector::InstanceCurrentStateType() == GameDirectorStateType::DoMission;
    // Only the step into the mission counts, so this runs once until the state has been another
    // one.
    if (isPlaying && !wasPlaying) {
        LookPastFurniture();
        isBeginning = true;
        knownLoss = mayBeLost;
        nextLook = Time::Now() + restBetweenLooks;
    }
    wasPlaying = isPlaying;
    // Once false, this stays false until the next mission begins, even if he stands idle again.
    isBeginning = isBeginning && isPlaying && IsUntouched();
    if (!isBeginning || Time::Now() < nextLook || !CanLook())
        return;
    nextLook = Time::Now() + restBetweenLooks;
    // If another view wins, the bar falls back to 0.2. If none does, the present loss becomes the
    // bar: after a vain try at 0.6 the grid isn't searched again until the loss passes 0.6.
    if (const float loss = LossOfThings(); loss > knownLoss)
        knownLoss = LookPastFurniture(reluctance) ? mayBeLost : loss;
}

/// Whether the player has neither steered him nor turned the view.
bool GameCameraClearStart::IsUntouched() const
{
    const Player* man = Player::Instance();
    return man && man->IsIdle() && Movement().yawAxisSetting.angleOffseter.Value() == 0 &&
        Movement().pitchAxisSetting.angleOffseter.Value() == 0;
}

// Entering again while the routine still waits starts the wait anew.
void GameCameraClearStart::OnRoomIn() { RestartRoutine("Enter", Enter()); }

/// He has to arrive first, and the view after him.
Routine GameCameraClearStart::Enter()
{
    for (int i = 0; i < 4; ++i)
        co_await NextFrame();
    if (!LookPastFurniture())
        co_return;
    // The search has put the shown angles back, so the jump to the new defaults has to be made
    // here.
    Movement().yawAxisSetting.InstantFollow();
    Movement().pitchAxisSetting.InstantFollow();
}

// Has to hold before any measuring: the cost functions use the view unchecked, and LossOfThings
// takes the first of his faces.
bool GameCameraClearStart::CanLook() const
{
    return view && !MustSee::Of(MustSee::HisFace).empty() && RoomStorage::CurrentRoomInScene() &&
        Movement().yawAxisSetting.hasAngleRange;
}

/// Whether that takes another view than before, which has to be better by so much.
bool GameCameraClearStart::LookPastFurniture(float gain)
{
    auto &yaw = Movement().yawAxisSetting, &pitch = Movement().pitchAxisSetting;
    if (!CanLook())
        return false;
    const Vec2 before{yaw.defaultAngle, pitch.defaultAngle};
    // What is on the screen now; the search moves all three and has to put them back.
    const float shownYaw = yaw.smoothAngle.Value(), shownPitch = pitch.smoothAngle.Value();
    const Vec3 shownFocus = Movement().transform->Position();
    Vec2 best;
    float least = Unlimited;
    for (const float up : pitches)
        for (const float aside : yaws) {
            // The defaults must be set before the target angles are read, and both axes turned
            // before the focus settles, or a candidate would be measured in the pose of the one
            // before.
            yaw.defaultAngle = usualYaw + aside;
            pitch.defaultAngle = usualPitch + up;
            Turn(yaw, yaw.TargetAngle());
            Turn(pitch, pitch.TargetAngle());
            Movement().SettleFocus(); // It goes along with the view, lest that shows what is beyond the room.
            // The same sum gives the same float, so the present view is known by exact comparison
            // and is spared the extra gain.
            const bool isNew = yaw.defaultAngle != before.x || pitch.defaultAngle != before.y;
            // Each degree costs 0.004: 20 aside and 7 up add 0.108, so among equally clear views
            // the one nearest the usual wins.
            float cost = ShareOutside() * worthOfRoom + (std::abs(aside) + up) * 0.004f + (isNew ? gain : 0);
            if (cost < least) // What can't win any more isn't looked at closely.
                cost += std::max(ShareOfHimHidden() - mayBeHidden, 0.0f);
            // Comes last because it is the dearest: nine points for each thing, and eighteen for
            // one that walks.
            if (cost < least)
                cost += LossOfThings();
            // At equal cost the earlier candidate stays, so the order of the lists matters.
            if (cost < least) {
                least = cost;
                best = {aside, up};
            }
        }
    yaw.defaultAngle = usualYaw + best.x;
    pitch.defaultAngle = usualPitch + best.y;
    // Only the defaults keep the choice; no frame shows the search.
    Turn(yaw, shownYaw);
    Turn(pitch, shownPitch);
    Movement().transform->Position(shownFocus);
    return before.x != yaw.defaultAngle || before.y != pitch.defaultAngle;
}

/// How much of the picture's width a door post and what lies beyond the room take.
float GameCameraClearStart::ShareOutside() const
{
    const std::optional<Bounds> room = CameraFocusBoundsStorage::WholeBounds();
    if (!room)
        return 0;
    constexpr int spots = 24;
    const Eye eye = view->Sight();
    const Vec3 lens = eye.position;
    int outside = 0;
    for (int i = 0; i < spots; ++i) {
        // Looks through the middle of 24 columns at half the picture's height.
        const Vec3 way = eye.WayTo({(static_cast<float>(i) + 0.5f) / spots, 0.5f});
        // Where this line of sight crosses the plane of the room's near side. The divisor is held
        // at 0.01 or more, so a line running sideways lands far out instead of dividing by zero.
        const float x = lens.x + way.x * (room->Min().z - lens.z) / std::max(way.z, 0.01f);
        // From within the room nothing counts as outside.
        outside += lens.z < room->Min().z && (x < room->Min().x || x > room->Max().x);
    }
    // With 6 of 24 columns outside this is 0.25, which adds 0.375 to the cost.
    return static_cast<float>(outside) / spots;
}

float GameCameraClearStart::ShareOfHimHidden() const
{
    constexpr float skin = 0.15f; // What he lies on doesn't hide him.
    const Vec3 lens = view->CameraPosition();
    float hidden = 0, all = 0;
    for (const MustSee::Kind kind : {MustSee::HisFace, MustSee::Limb})
        for (const MustSee& part : MustSee::Of(kind)) {
            const Vec3 way = (part.box.center - lens).Normalized();
            const float worth = MustSee::WorthOf(kind);
            hidden +=
                Scenery::IsSeen(part.box.center - way * skin, PlayerEntities::HisHead(), lens) ? 0 : worth;
            all += worth;
        }
    // The hidden part of the summed worth, from 0 to 1; without any parts nothing counts as
    // hidden.
    return all > 0 ? hidden / all : 0;
}

float GameCameraClearStart::LossOfThings() const
{
    constexpr float onItsWay = 0.35f; // Whatever walks may come nearer to him.
    const Vec3 him = MustSee::Of(MustSee::HisFace).front().box.center;
    float loss = 0;
    EachWanted([&](const MustSee& thing) {
        loss += 1 - ShareSeen(thing.box, thing.whose);
        if (!thing.whose->GetBelow<WalkHashtagFunc>(true))
            return;
        const Vec3 middle = thing.box.center, nearer = (middle + him) / 2;
        // Looks again halfway towards him, at the thing's own height. A walker in plain sight now
        // but half hidden there adds 0.175; one lost in both places adds 1.35.
        loss += onItsWay * (1 - ShareSeen({{nearer.x, middle.y, nearer.z}, thing.box.extents}, thing.whose));
    });
    return loss;
}

float GameCameraClearStart::ShareSeen(const Bounds& box, const GameEntity* thing) const
{
    constexpr float inner = 0.7f; ///< Few things fill their boxes.
    constexpr Rect picture{0.02f, 0.02f, 0.96f, 0.96f};
    constexpr float sinks = 0.9f; ///< The view does, once he lies still, and what is behind him may wander.
    const Eye eye = view->Sight();
    const Vec3 lens = eye.position, lower = lens + Vec3::Down * sinks;
    const auto isBehindHim = [](Vec3 point, Vec3 eye) {
        return Scenery::IsBehindHim({eye, (point - eye).Normalized()}, Distance(eye, point));
    };
    const auto isBehindButton = [&](Vec3 point) {
        const Vec2 at = Scale(*eye.SpotAlong(point - lens), Vec2(Screen::Width(), Screen::Height()));
        return !ScreenSpace::IsFree({at.x, at.y, 0, 0});
    };
    const auto isSeen = [&](Vec3 point) {
        // The picture test stays first, for the button test takes the spot on the screen without
        // checking that there is one. Buttons matter only during the beginning.
        return eye.Shows(point - lens, picture) && !(isBeginning && isBehindButton(point)) &&
            Scenery::IsSeen(point, thing, lens) && !isBehindHim(point, lens) && !isBehindHim(point, lower);
    };
    const auto corners = BoundsUtility::GetCornerPoints({box.center, box.extents * inner});
    // The middle and eight corners count alike: with two corners hidden the share is 7/9, about
    // 0.78.
    return static_cast<float>(isSeen(box.center) + std::ranges::count_if(corners, isSeen)) / 9;
}

float GameCameraClearStart::CostOf(const Bounds& gift, float most) const
{
    // Here 0 means that nothing could be measured, not that the place is good.
    if (!view || MustSee::Of(MustSee::HisFace).empty())
        return 0;
    constexpr float margin = 0.1f, cap = 0.4f;
    Bounds him = MustSee::Of(MustSee::HisFace).front().box;
    him.Unite(him.center + Vec3::Up * cap);
    for (const MustSee& limb : MustSee::Of(MustSee::Limb))
        him.Unite(limb.box);
    him.Grow(2 * margin);
    const Eye eye = view->Sight();
    const Rect place = eye.AreaOf(gift);
    const auto shared = [&](const Bounds& other) {
        const Rect seen = eye.AreaOf(other);
        // Measured against the smaller of the two, so a small thing wholly before a large one
        // counts as 1, whichever of them is the gift.
        const float smaller = std::min(ScreenRects::Area(place), ScreenRects::Area(seen));
        return smaller > 0 ? ScreenRects::SharedArea(place, seen) / smaller : 0; // 0 behind the lens.
    };
    // The worst overlap counts, not the sum.
    float crowded = shared(him);
    EachWanted([&](const MustSee& other) { crowded = std::max(crowded, shared(other.box)); });
    // The view goes along with him, and a face deeper in the room then comes behind the gift.
    constexpr float turn = 0.25f;
    for (const MustSee& face : MustSee::Of(MustSee::Face)) {
        // A face 2 deeper or nearer than the gift is also tried 0.5 to either side.
        const float aside = turn * std::abs(face.box.center.z - gift.center.z);
        for (const float way : {-aside, 0.0f, aside})
            crowded = std::max(crowded, shared({face.box.center + Vec3::Right * way, face.box.extents}));
    }
    // How far the gift's middle lies outside the open area, axis by axis; inside it is zero. The
    // area ends at 0.72 on the right, so a middle at 0.82 is 0.1 away and costs 0.2.
    const Vec2 away = Max(Max(openArea.Min() - place.Center(), place.Center() - openArea.Max()), Vec2());
    const float ill = 2 * away.Length() + 1.5f * crowded;
    // The points are tested only while the place can still come in under the limit; one wholly
    // unseen costs 2 more.
    return ill < most ? ill + 2 * (1 - ShareSeen(gift)) : ill;
}

}
