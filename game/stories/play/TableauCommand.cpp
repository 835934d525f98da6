#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Renderer.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/Bodies.h"
#include "framework/wiring/Transforms.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/camera/rigs/SimpleCameraRig.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/TempGameData.h"
#include "game/hashtags/audio/AudioHashtagFunc.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Player.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/Players.h"
#include "game/player/body/PlayerBodyPartRig.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"

namespace game {

/// Sets the last picture of a story once it is saved: he and what it was about side by side, the lamps on,
/// and nothing before them. Does nothing if the story has ended otherwise.
class TableauCommand : public RoutineCommandBehavior
{
public:
    struct Figure
    {
        Ref<StoryMissionDesign> card; ///< What was cast in it, if it was played,
        Ref<Merchandise> merchandise; ///< or else the first of this,
        Ref<SceneObject> substitute;  ///< or else this is shown.
        Ref<Transform> place;         ///< Where its foot stands, or none for where it is.
        bool isPinned = false;        ///< To the front of the figure before it.
        float side = 0;               ///< What stands there: its middle, its left end (-1) or its right (1).
        ClampRangeFloat width{{0, Unlimited}}; ///< What the story calls large or small is so there.

        GameEntity* Find() const
        {
            const auto play = card ? card->PlayHistoryOfCurrentStory()->LastRecord() : nullptr;
            const std::vector<Ref<GameEntity>> cast =
                play ? play->achievers.Entities() : std::vector<Ref<GameEntity>>();
            return !cast.empty() && cast.front() ? cast.front().Get()
                                                 : GameEntityStorage::FindByMerchandise(merchandise, true);
        }

        DESCRIBE(Figure, void, (card, merchandise, substitute, place, isPinned, side, width))
    };

    Ref<StoryMissionDesign> ending;
    std::string roomName;
    Ref<Transform> man;       ///< Where the top of his head touches the ground.
    Ref<SceneObject> scenery; ///< What is only there for the picture, such as a table.
    Ref<Transform> sleeper;   ///< A figure that lies as he does then, if he is asleep.
    std::vector<Figure> figures;
    Ref<SimpleCameraRig> rig;
    Ref<TransitionManager> shot; ///< Brings the rig into play.

protected:
    Routine RoutineCommand() override
    {
        const auto reached = TempGameData::CurrentStory()->EndingAchieved();
        RoomStorage* rooms = RoomStorage::Instance();
        Room* room = rooms ? rooms->FindRoom(roomName) : nullptr;
        if (!room || !reached || reached->missionDesign != ending)
            co_return;
        if (room != rooms->CurrentRoom())
            rooms->StartRoom(room);
        co_await While([] { return RoomStorage::Instance() && RoomStorage::Instance()->IsChangingRoom(); });

        if (scenery)
            scenery->Active(true);
        GameEntityStorage::All();
        std::vector<Ref<GameEntity>> cast;
        for (const Figure& figure : figures)
            if (GameEntity* prop = figure.Find()) {
                if (figure.isPinned && !cast.empty())
                    Pin(*prop, *cast.back(), *room);
                else if (figure.place)
                    Put(*prop, figure, *room);
                cast.push_back(prop);
            } else if (figure.substitute) {
                figure.substitute->Active(true);
            }
        co_await NextFrame();
        TurnOnLamps();
        ClearStage(cast);
        Players::WakeUp(); // Asleep, he would fall from a ceiling.
        if (PlayerTeleporter* way =
                Player::Instance() ? Player::Instance()->Get<PlayerTeleporter>().Get() : nullptr)
            way->TeleportTo(man);
        if (sleeper)
            co_await FallAsleep();
        if (shot)
            shot->TransitionIn(true);
        // What stood on a thing that is gone comes down, maybe into the picture.
        for (float end = Time::Now() + settlingTime; Time::Now() < end; co_await NextFrame())
            if (ClearStage(cast))
                end = Time::Now() + settlingTime;
    }

private:
    static constexpr float settlingTime = 1, elbowRoom = 0.5f;

    Routine FallAsleep()
    {
        const Ref<Player> player = Player::Instance();
        if (const Ref<PlayerEnergy> breath = player ? player->GetBelow<PlayerEnergy>() : nullptr)
            breath->ChangeEnergyBy(-breath->energy->MaxValue(), true);
        co_await Seconds(0.3f); // Until all of him is there.
        if (!player || !sleeper)
            co_return;
        for (const PlayerBodyPartRig* part : player->GetAllBelow<PlayerBodyPartRig>())
            if (const Transform* bone = FindChildDeep(sleeper, part->rigBoneName)) {
                Rigidbody* body = part->Get<Rigidbody>();
                const Vec3 offset = bone->Rotation() * part->offset;
                TeleportPositionAndRotation(body, bone->Position() - offset,
                    bone->Rotation() * Quat::Euler(part->bonusRotation).Inverse());
                body->Kinematic(!body->UseGravity()); // The tip of his cap hangs as it likes.
            }
    }
    static void Put(GameEntity& prop, const Figure& figure, Room& room)
    {
        Fix(prop, figure.place->Rotation(), room);
        const float width = prop.GetBoundsSafely().Size().x;
        prop.Scaler().SetUniformScale(prop.Scaler().GetUniformScale() * figure.width.Clamp(width) / width);
        const Bounds box = prop.GetBoundsSafely();
        const Vec3 foot = box.center - Vec3::Up * box.extents.y + Vec3::Right * (figure.side * box.extents.x);
        MoveBy(prop, figure.place->Position() - foot);
    }
    static void Pin(GameEntity& prop, GameEntity& ground, Room& room)
    {
        Fix(prop, Quat::Euler(0, 180, 0), room);
        const Bounds box = prop.GetBoundsSafely(), behind = ground.GetBoundsSafely();
        MoveBy(prop, behind.center - Vec3::Forward * (behind.extents.z + box.extents.z) - box.center);
    }
    /// It stays, whatever else it used to do.
    static void Fix(GameEntity& prop, Quat rotation, Room& room)
    {
        prop.MoveToRoom(&room);
        for (Rigidbody* body : prop.GetAllBelow<Rigidbody>()) {
            body->Kinematic(true);
            body->Rotation(rotation);
        }
        prop.transform->Rotation(rotation);
    }
    static void MoveBy(GameEntity& prop, Vec3 way)
    {
        prop.transform->Position(prop.transform->Position() + way);
        for (Rigidbody* body : prop.GetAllBelow<Rigidbody>())
            body->Position(body->transform->Position());
    }

    static void TurnOnLamps()
    {
        for (GameEntity* thing : GameEntityStorage::ActiveAll())
            if (auto* button = thing ? thing->TryGetHashtagFunction<ButtonHashtagFunc>() : nullptr;
                button && !thing->TryGetHashtagFunction<AudioHashtagFunc>())
                button->TurnOn();
    }
    /// Whether there was anything to clear away.
    bool ClearStage(const std::vector<Ref<GameEntity>>& cast) const
    {
        const auto isInTheWay = [&](const Ref<GameEntity>& thing) {
            return thing && thing->object->ActiveInHierarchy() && thing->IsPlaceable() &&
                !thing->GetAbove<Player>() && std::ranges::count(cast, thing) == 0 && IsInTheWay(*thing);
        };
        std::vector<Ref<GameEntity>> inTheWay;
        std::ranges::copy_if(GameEntityStorage::ActiveAll(), std::back_inserter(inTheWay), isInTheWay);
        for (GameEntity* thing : inTheWay)
            thing->object->Active(false);
        return !inTheWay.empty();
    }
    bool IsInTheWay(GameEntity& thing) const
    {
        const Bounds box = thing.GetBoundsSafely();
        const auto hides = [&](const Transform* place) {
            if (!place || !rig)
                return false;
            const Vec3 lens = rig->CameraPosition(), way = place->Position() - lens;
            const float along = Clamp01(Dot(box.center - lens, way) / way.LengthSquared());
            return Distance(box.ClosestPoint(lens + way * along), lens + way * along) < elbowRoom;
        };
        return hides(man) || IsWhereHeLies(box) || IsInScenery(box) ||
            std::ranges::any_of(figures, [&](const Figure& figure) { return hides(figure.place); });
    }

    /// It would push him aside.
    bool IsWhereHeLies(const Bounds& box) const
    {
        constexpr float toHisBelly = 0.5f, girth = 0.5f;
        const Vec3 belly = man ? man->Position() - man->Forward() * toHisBelly : box.center;
        return man && Distance(box.ClosestPoint(belly), belly) < girth;
    }

    /// It would stick out of the table. A rug may lie below.
    bool IsInScenery(const Bounds& box) const
    {
        constexpr float rug = 0.1f;
        bool isIn = false;
        if (scenery)
            scenery->EachBelow<MeshRenderer>([&](const MeshRenderer& piece) {
                Bounds place = piece.Bounds();
                place.Grow(-2 * rug);
                isIn |= place.Overlaps(box);
            });
        return isIn;
    }

    DESCRIBE(
        TableauCommand, RoutineCommandBehavior, (ending, roomName, man, sleeper, scenery, figures, rig, shot))
};

}
