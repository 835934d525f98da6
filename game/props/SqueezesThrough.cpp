/*
 * Watches in each frame whether the player tries to leave by this object's exit and is stuck, and
 * if so finishes the room change for him. An attempt shows in the mouse target, in the place where
 * his walk stopped or in the direction he is steered. A clock runs for as long as he tries and his
 * head stays near one spot. The change comes when the clock exceeds the patience, or at once if
 * his walk stopped inside the exit.
 */
#include "engine/physics/Collider.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/locomotion/walker/StickyWalkerScreenDirTurner.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/input/PlayerInputDriveCar.h"
#include "game/props/ChangeRoomTrigger.h"

namespace game {

/// Whatever stands in a doorway: whoever wants out there and no longer gets ahead is let through.
class SqueezesThrough : public Component
{
public:
    using Requires = Classes<ChangeRoomTrigger>;

    float reach = 1.3f;    ///< From his head to the way out.
    float patience = 1.5f; ///< So long he lies there and tries.

    void OnEnable() override { held = 0; }
    void OnFrame() override
    {
        constexpr float headway = 0.12f;
        const Player* man = Player::Instance();
        const RoomStorage* house = RoomStorage::Instance();
        const Rigidbody* head = man && man->Body() ? man->Body()->headRigidbody.Get() : nullptr;
        // The clock stands still during a room change; it isn't set back.
        if (!head || !house || house->IsChangingRoom() || !Get<ChangeRoomTrigger>()->IsWorking())
            return;
        const Vec3 here = head->WorldCentreOfMass();
        const Bounds exit = Get<Collider>()->Bounds();
        // Squares are compared, which saves a root: a reach of 1.3 becomes 1.69.
        const bool isTrying = exit.DistanceSquared(here) < reach * reach && !man->IsExhausted() &&
            (IsSentInto(exit, *man) || HasGivenUp(exit, *man) || IsSteeredTo(exit.center - here, *man));
        // The spot moves only when he is more than 0.12 away from it, so small steps add up: at
        // 0.05 a frame in one direction the third step, at 0.15, starts the clock again. Trembling
        // to and fro does not.
        if (!isTrying || Distance(here, place) > headway) {
            place = here;
            held = 0;
        }
        held += Time::Delta();
        if (held > patience || HasGivenUp(exit, *man)) {
            // Cleared first, so that a later wait begins from nothing.
            held = 0;
            Get<ChangeRoomTrigger>()->Finish();
        }
    }

private:
    static bool IsSentInto(const Bounds& exit, const Player& man)
    {
        const auto input = man.GetBelow<PlayerInputDriveCar>();
        return input && input->MouseTargetPositionEnabled() && exit.Contains(input->MouseTargetPosition());
    }
    /// What stands there may have pushed him about meanwhile.
    static bool HasGivenUp(const Bounds& exit, const Player& man)
    {
        const auto input = man.GetBelow<PlayerInputDriveCar>();
        const std::optional<Vec3> end = input ? input->StoppedAt() : std::nullopt;
        return end && exit.Contains(*end);
    }
    /// As he would be on the floor.
    static bool IsSteeredTo(Vec3 way, const Player& man)
    {
        // A cosine: 0.7 allows about 45 degrees to either side.
        constexpr float straight = 0.7f;
        const auto turner = man.Walker() ? man.Walker()->Get<StickyWalkerScreenDirTurner>() : nullptr;
        const Camera* camera = Camera::Main();
        if (!turner || !camera)
            return false;
        const Quat view = camera->transform->Rotation();
        const Vec2 push = turner->ScreenDirInput();
        // Tilts the view until the screen faces up, which lays the screen's input flat on the
        // floor. The way is flattened too, so the height of his head doesn't count.
        const Vec3 meant = Quat::FromTo(view * Vec3::Back, Vec3::Up) * view * Vec3{push.x, push.y, 0};
        return Dot(meant.Normalized(), ProjectOnPlane(way, Vec3::Up).Normalized()) > straight;
    }

    Vec3 place; ///< Where he began to get nowhere.
    float held = 0;

    DESCRIBE(SqueezesThrough, Component, (reach, patience))
};

}
