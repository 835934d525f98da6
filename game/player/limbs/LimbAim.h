#pragma once
#include "engine/physics/Rigidbody.h"
#include "game/props/sensing/SenseGameEntity.h"

namespace game {

class GameEntityScreenPointDetector;
class LimbDetour;
class PointerWatch;

/// Says what the player means with an empty hand, or with a foot, whatever he plays with. He looks at the
/// picture and pushes toward the thing, or points at it; until he does, he means what lies before the man. Of
/// what is near the limb the nearest is meant, and all that speaks against a thing counts as if it lay so
/// much farther off.
class LimbAim : public Component
{
public:
    /// How he tells it, in this frame.
    struct Pointing
    {
        Vec2 push; ///< By stick or keys; none: he doesn't push.
        Vec3 limb, groundUp, facing;
        /// By mouse, whose pointer may be on its way; none: he doesn't use it.
        const PointerWatch* pointer = nullptr;
        GameEntityScreenPointDetector* detector = nullptr;
        bool isPointerMoving = false;
        bool isTap = false;            ///< Nobody tears furniture loose by that.
        GameEntity* sentFor = nullptr; ///< He has clicked on it.
        const LimbDetour& detour;
    };
    /// In metres.
    struct Fit
    {
        Ref<GameEntity> thing;
        float away = 0;   ///< What the card needs counts as at hand, wherever it lies.
        float aside = 0;  ///< Off the way in which he pushes, off the pointer, or off the way he faces.
        float burden = 0; ///< For furniture, what bears another thing, and what he hardly means.
        SenseGameEntity::DistanceInfo where{};

        float Sum() const { return away + aside + burden; }

        DESCRIBE(Fit, void, (thing, away, aside, burden), (Sum))
    };

    Ref<SenseGameEntity> senseGameEntity;
    Ref<Transform> chest;
    Ref<Rigidbody> head;
    // So many degrees off a push count as a metre. Keys know eight directions only.
    float stickMetreAngle = 22, keysMetreAngle = 30;
    float furniture = 0.55f; ///< Counts as so much farther away.
    /// Where another thing may be meant as well, the hand grabs only after so long, in which the player sees
    /// what is marked and can correct his push.
    float doubtTime = 0.45f;

    void Update(const Pointing& how);
    GameEntity* Meant() const { return meant; }
    /// It may grab.
    bool IsSure() const;
    /// What the pointer lies on.
    GameEntity* PointedAt() const { return pointedAt; }
    /// He drags the limb to a place where no thing is.
    bool PointsBeside() const { return pointsBeside; }
    /// For some seconds who steers away from there doesn't mean it, unless the card is about it. What he has
    /// let go of at once he didn't mean in any case.
    void LetGo(GameEntity& thing, bool isAtOnce);
    void Forget();
    /// The things that it weighed last, the best first, each with its reasons.
    const std::vector<Fit>& Weighs() const { return fits; }

    void OnDrawGuides(bool isPicked) override;

private:
    /// One way in which he has pushed, and where he was as he began to.
    struct Push
    {
        Vec2 way;
        Vec3 hand, chest, head;
        Ref<GameEntity> refused; ///< It was marked, and he turned away from it.
    };
    struct LettingGo
    {
        Ref<GameEntity> thing;
        bool isAtOnce;
        float end;
    };
    enum class By
    {
        Push,
        Pointer,
        Itself
    };

    /// Whether he now pushes another way than before.
    bool HearPush(Vec2 way);
    GameEntity* FindUnderPointer(const Pointing& how) const;
    GameEntity* FindNeededUnderPointer() const;
    void Mean(GameEntity* thing);
    bool MayStillTake(GameEntity* thing, const Pointing& how) const;
    GameEntity* FindBest(By by, const Pointing& how);
    Fit FitOf(const SenseGameEntity::DistanceInfo& info, By by) const;
    float Aside(const Bounds& box, By by) const;
    float MetreAngle() const;
    float AngleOff(const Push& push, const Bounds& box) const;
    bool IsRefused(const GameEntity& thing) const;
    bool WasLetGo(const GameEntity& thing, const Bounds& box, By by) const;
    /// Who reaches for the stool with an apple on it wants the apple.
    bool BearsAnother(GameEntity& thing) const;

    Vec3 limb, up = Vec3::Up, facing = Vec3::Forward;
    std::vector<Push> pushes;
    std::optional<Push> nextPush; ///< Two keys hardly ever go down or come up at once.
    float pushTime = 0, nextPushTime = 0, chooseTime = 0, markTime = 0;
    std::vector<LettingGo> letGo;
    std::vector<Fit> fits;
    bool isClear = true, pointsBeside = false;
    Ref<GameEntity> meant, pointedAt;
    bool isSharedWithOtherHand = false; ///< The meant thing was in that already.

    DESCRIBE(LimbAim, Component,
        (senseGameEntity, chest, head, stickMetreAngle, keysMetreAngle, furniture, doubtTime),
        (Meant, Weighs, IsSure))
};

}
