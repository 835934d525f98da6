/*
 * Places a transform at the average of the players' focus points and turns it by the average of
 * their grounds. The component first matches its records to the players present, then updates each
 * record and sums the results. A record blends chest, hands and feet by weights that rise while a
 * limb is busy and sink while it rests. Its update has to come before its average is read, which
 * uses the points and weights stored there.
 */
#include "engine/physics/Rigidbody.h"
#include "framework/RunOrder.h"
#include "framework/input/InputMethodDetector.h"
#include "framework/values/SmoothValues.h"
#include "framework/wiring/maths/MathAddons.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Players.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/body/PlayerWaypointStorage.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/limbs/PlayerFeetController.h"

namespace game {

/// A point of a player's body that the camera minds more or less.
struct GameCameraFocusPoint
{
    // Keeps the last known place while the waypoint is missing, so that the weight can sink from
    // there.
    Vec3 point;
    float minWeight;
    SmoothFloat smoothWeight;

    GameCameraFocusPoint(float minWeight, float weightFollowTime, float weightInertiaTime)
        : minWeight(minWeight), smoothWeight(weightFollowTime, weightInertiaTime, 0, 999, 0)
    {}

    float Weight() const { return smoothWeight.Value(); }
    // Rises toward 1 and sinks toward `minWeight` by two different motions, each with its own
    // time.
    void Update(bool focus, float deltaTime)
    {
        focus ? smoothWeight.FollowToTargetValue(1, deltaTime)
              : smoothWeight.InertiaToValue(minWeight, deltaTime);
    }
};

/// The chest of one player, and those of his hands and feet that are busy.
class GameCameraFocusPointsOfPlayer
{
public:
    struct Settings
    {
        float handMinWeight = 0; ///< At rest.
        std::vector<InputMethod> disableHandFocusInputMethods;
        float footMinWeight = 0;
        std::vector<InputMethod> disableFootFocusInputMethods;
        float bodyPartWeightFollowTime = 0.3f;
        float bodyPartWeightInertiaTime = 0.5f;

        // Read only when a player's record is made: later changes to the weights and times reach
        // new records alone, while the lists of input methods are read at every update.
        GameCameraFocusPoint LimbPoint(float minWeight) const
        {
            return {minWeight, bodyPartWeightFollowTime, bodyPartWeightInertiaTime};
        }

        DESCRIBE(Settings, void,
            (handMinWeight, disableHandFocusInputMethods, footMinWeight, disableFootFocusInputMethods,
                bodyPartWeightFollowTime, bodyPartWeightInertiaTime))
    };

    // Becomes null when the player is gone; such a record is dropped before anything reads it.
    Ref<Player> player;

    GameCameraFocusPointsOfPlayer(Player* player, const Settings& settings)
        : player(player),
          handLeftPoint(settings.LimbPoint(settings.handMinWeight)),
          handRightPoint(handLeftPoint),
          footLeftPoint(settings.LimbPoint(settings.footMinWeight)),
          footRightPoint(footLeftPoint)
    {}

    void Update(const Settings& settings, float deltaTime)
    {
        using enum PlayerWaypointType;
        const auto update = [&](GameCameraFocusPoint& point, const Transform* waypoint, bool isBusy) {
            if (waypoint)
                point.point = waypoint->Position();
            // A limb without a waypoint counts as idle, even if it has an action.
            point.Update(waypoint && isBusy, deltaTime);
        };
        const auto &noHands = settings.disableHandFocusInputMethods,
                   &noFeet = settings.disableFootFocusInputMethods;
        const PlayerObjectsPicker* hands = player->ObjectsPicker();
        const PlayerFeetController* feet = player->FeetController();
        // The empty list means that no input method turns the chest off, so it stays the anchor
        // for the limbs.
        update(chestPoint, Waypoint(Chest, {}), true);
        update(handLeftPoint, Waypoint(HandLeft, noHands), hands && IsBusy(hands->handLeftPicker));
        update(handRightPoint, Waypoint(HandRight, noHands), hands && IsBusy(hands->handRightPicker));
        update(footLeftPoint, Waypoint(FootLeft, noFeet), feet && IsBusy(feet->footLeftController));
        update(footRightPoint, Waypoint(FootRight, noFeet), feet && IsBusy(feet->footRightController));
    }

    /// Where nothing has any weight, his head.
    Vec3 AveragePoint() const
    {
        Vec3 sum;
        float total = 0;
        // With the chest and one hand at weight 1 and the rest at 0, the result is midway between
        // the two; a second busy hand makes it a third each.
        for (const GameCameraFocusPoint* point :
            {&chestPoint, &handLeftPoint, &handRightPoint, &footLeftPoint, &footRightPoint})
        {
            sum += point->point * point->Weight();
            total += point->Weight();
        }
        // Guards the division while all weights are still about 0.
        if (total > 1e-5f)
            return sum / total;
        const Rigidbody* head = player->Body() ? player->Body()->headRigidbody.Get() : nullptr;
        return (head ? head->transform : player->transform)->Position();
    }

private:
    template<class Limb>
    static bool IsBusy(const Ref<Limb>& limb)
    {
        return limb && limb->HasAction();
    }
    const Transform* Waypoint(PlayerWaypointType type, const std::vector<InputMethod>& disablingMethods) const
    {
        const PlayerWaypointStorage* storage = player->WaypointStorage();
        const bool isDisabled = std::ranges::count(disablingMethods, InputMethodDetector::CurrentInput()) > 0;
        // Null both without a storage and under a disabling input method, which the caller treats
        // alike.
        return storage && !isDisabled ? storage->transformByWaypoint.Get(type).Get() : nullptr;
    }

    GameCameraFocusPoint chestPoint{0, 0, 0};
    // The order matters: the constructor copies each right point from the left one, which must be
    // initialised before it.
    GameCameraFocusPoint handLeftPoint, handRightPoint, footLeftPoint, footRightPoint;
};

/// Stands amid the players, leaning toward the limbs that they use, and faces away from their ground.
class GameCameraFocusMultiPlayers : public Component
{
public:
    static constexpr int runOrder = RunOrder::cameraFocus - 1;

    GameCameraFocusPointsOfPlayer::Settings pointsOfPlayerSettings;

    void OnFrame() override
    {
        // Comes first, since the loop below dereferences the player of every record.
        KeepPointsOfPresentPlayers();
        Vec3 sum;
        groundRotations.clear();
        for (GameCameraFocusPointsOfPlayer& points : focusPointsOfPlayers) {
            points.Update(pointsOfPlayerSettings, Time::Delta());
            sum += points.AveragePoint();
            // A player without a walker, or off the ground, still counts for the position but has
            // no say in the rotation.
            const StickyWalker* walker = points.player->Walker();
            if (const Crawler* crawler = walker ? walker->Crawler() : nullptr;
                crawler && crawler->IsGrounded())
                groundRotations.push_back(Quat::Look(crawler->GroundNormal()));
        }
        // Each player counts once, however many limbs are busy: averages at x = 0 and x = 4 give
        // 2. Without players the transform stays where it was.
        if (!focusPointsOfPlayers.empty())
            transform->Position(sum / static_cast<float>(focusPointsOfPlayers.size()));
        // While nobody is grounded the last rotation holds.
        if (!groundRotations.empty())
            transform->Rotation(MathAddons::AverageQuaternions(groundRotations));
    }

private:
    // Records of players who stay are left alone, because their smoothed weights must carry over
    // from frame to frame.
    void KeepPointsOfPresentPlayers()
    {
        const std::vector<Ref<Player>>& players = Players::Instances();
        std::erase_if(focusPointsOfPlayers, [&players](const GameCameraFocusPointsOfPlayer& points) {
            return !points.player || std::ranges::count(players, points.player.Get(), &Ref<Player>::Get) == 0;
        });
        // Checks the records already added too, so a player listed twice still gets one.
        for (Player* player : players)
            if (player && std::ranges::none_of(focusPointsOfPlayers, [player](const auto& points) {
                    return points.player == player;
                }))
                focusPointsOfPlayers.emplace_back(player, pointsOfPlayerSettings);
    }

    std::vector<GameCameraFocusPointsOfPlayer> focusPointsOfPlayers;
    // A member rather than a local, so that its memory is reused each frame.
    std::vector<Quat> groundRotations;

    DESCRIBE(GameCameraFocusMultiPlayers, Component, (pointsOfPlayerSettings))
};

}
