#pragma once
#include "game/player/limbs/RigidbodyAttractToDir.h"
#include "game/player/limbs/TopFinder.h"

namespace game {

class GameEntity;
class Player;
class PointerWatch;

/// Brings what a hand holds where the player means it to be: along the ground, or onto the top of a thing,
/// over its edge and down from above.
class HandCarry
{
public:
    struct Place
    {
        Vec3 point, up;      ///< The way off its ground.
        Ref<GameEntity> top; ///< Of which it is the top, if it isn't the room's own ground.
    };
    /// A full one.
    struct Hand
    {
        Player& man;
        RigidbodyAttractToDir& pull;
        GameEntity& held;
        LayerMask mask;           ///< Of what the player may mean as its place.
        bool isButtonDown = true; ///< The player holds it.
    };

    /// Lying on the floor, he doesn't lift it with one hand.
    static bool IsHeavy(GameEntity& thing);

    /// For a while, or until told otherwise.
    void PutAt(Vec3 point, Vec3 up);
    /// The same, however far he has to go for that.
    void PutOnto(const TopFinder::Top& top);
    bool IsPutting() const { return Time::Now() < putEnd; }
    /// It has taken something, or let go.
    void Begin(const RigidbodyAttractToDir& pull);
    /// What is heavy he only drags, unless he takes both hands.
    void FeelWeight(const Hand& hand);
    /// Who steers it before what the card wants him to hit with it, as he sees it, means to hit that. A hand
    /// lifts what it is steered with, and it would pass above.
    static void ComeDown(const Hand& hand);
    // Whether it goes there by itself now.
    /// Pushed toward a seat or a table, the thing is to come to stand on it, and to stay until he crawls on.
    bool FollowStick(const Hand& hand, Vec2 direction, bool isSteeredOn);
    /// For as long as the pointer stays there.
    bool FollowPointer(const Hand& hand, PointerWatch& pointer);
    /// Goes on to its place, however far that is.
    void PutDown(const Hand& hand);
    /// But it goes on with what it was told to put somewhere.
    void Rest();

    bool HasPlace() const { return place.has_value(); }
    GameEntity* Top() const { return place ? place->top.Get() : nullptr; }
    /// Where he must go first, as the arm is too short.
    std::optional<Vec3> PlaceOutOfReach() const;
    /// He is on his way there. Once steered to a table he goes on to it, though the player has let go of the
    /// button.
    bool TakesHimAlong() const;
    /// The player goes on pushing, though the arm is stretched by now: he crawls that way with what he holds.
    bool FollowsPush() const { return followsPush; }
    /// It is under way to a top, and would fall down beside it.
    bool IsUnderWay(const RigidbodyAttractToDir& pull, GameEntity& held) const;

    /// He is sent elsewhere.
    void Forget();

private:
    void FeelPush(const Hand& hand, Vec2 direction);
    void GoTo(const std::optional<TopFinder::Top>& top);
    /// Onto the top that lies that way, and on over it. One push means one top until it turns elsewhere.
    void SteerBy(const TopFinder& tops, const TopFinder::Push& push, const Hand& hand);
    /// The push has ended: it comes to stand where it is by now.
    void Settle(const TopFinder& tops, GameEntity& held);
    void ChoosePlaceUnderPointer(const Hand& hand);
    /// He may have pushed the stool.
    void FollowTop();
    bool GoOn(const Hand& hand);
    void MeasureReach(const Hand& hand);
    /// The card is content with where he has put it: he comes no nearer, though his arm be too short.
    bool IsLeftAsItIs(GameEntity& held) const;
    void StepBack(Vec3 shoulder);
    void Lead(const Hand& hand) const;
    void LeadOntoTop(const Hand& hand) const;
    void TurnTowardPlace(const Hand& hand) const;
    /// So that it stays there when the hand lets go; but what was turned over stays so.
    void SetUpright(GameEntity& held) const;
    /// For its lowest point.
    Vec3 WayDown(const RigidbodyAttractToDir& pull, GameEntity& held) const;

    static constexpr float longest = 0.9f, longestToTop = 0.75f, turnedOver = 100;

    std::optional<Place> place;
    std::optional<Vec3> runUp; ///< Where he goes first, to come to it anew.
    Ray sight;                 ///< Along which the pointer was last moved: the view may move on without it.
    Hit pointedAt;
    float leastOff = Unlimited, nearerTime = 0; ///< How near that the thing has come, and when.
    Vec3 placeOnTop;                            ///< As the top sees it.
    float putStart = -Unlimited, putEnd = -Unlimited;
    bool isOutOfReach = false;
    float armsLength = longest, reachTime = 0;
    float graspHeight = 0, beginTime = 0;
    bool isStillLedThere = false;
    float buttonTime = -Unlimited, onHisWayTime = -Unlimited; ///< When it was last so.
    Vec2 pushedTo;                                            ///< No way once the push has ended.
    float pushTime = 0; ///< When the player last pushed there, or not at all.
    bool followsPush = false;
    Vec2 steadyPush;
    float steadySince = 0, lastPushTime = -Unlimited, topSince = -Unlimited;
    Ref<GameEntity> passedTop; ///< The thing stood there already, and the player pushed on.
};

}
