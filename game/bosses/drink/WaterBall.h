/*
 * Declares a ball that can be touched, tinted, drunk and made to vanish, with its settings, its
 * events and its latched states. Life, drinkability and tint live in separate value components
 * that are referred to here, while touching, drunk, auto-consuming and dead are private flags
 * behind setters. The usual path runs from a touch through the drain to death; Vanish is a second
 * way in, which starts the drain without the player.
 */
#pragma once
#include "engine/core/Component.h"
#include "framework/wiring/time/Tweener.h"
#include "game/Game.h"

namespace engine {
class Collider;
class Material;
class ParticleSystem;
class Renderer;
class Rigidbody;
}

namespace framework {
class BoolBehaviour;
class NumberBehaviour;
class ObjectRenderPartsInfo;
}

namespace game {

class Player;
class PlayerTrigger;
class WaterBallManager;

/// One drop of the drink boss: touched while it is drinkable, it drains away. What becomes of it when it is
/// empty is up to its events.
class WaterBall : public Component
{
public:
    // For a drinkable ball, onDrinked comes before onTouchStart. In a vanishing,
    // onAutoConsumeStart comes before onVanishStart, and is left out if the ball was
    // auto-consuming already.
    BoundEvent<> onTouchStart, onTouchStop, onDrinked, onVanishStart, onAutoConsumeStart, onDie;
    Ref<PlayerTrigger> playerTrigger;
    // Without it OnFrame neither drains the ball nor lets it die.
    Ref<NumberBehaviour> lifeProgress;
    Ref<BoolBehaviour> drinkable;
    // These count in the life's value, whatever its range is.
    float lifeReduceSpeedWhenDrinking = 30;
    float lifeReduceSpeedWhenAutoConsuming = 50;
    bool isAutoConsumeWhenLifeLow = true;
    // Compared with the life's plain value, not with a share of its maximum. The value must be
    // below it: at exactly 0.3 the ball isn't yet auto-consuming.
    float autoConsumeUnderLifeProgress = 0.3f;
    Ref<Collider> myCollider;
    Ref<BoolBehaviour> hasTinted;
    Ref<ObjectRenderPartsInfo> renderPartsInfo;
    std::vector<Ref<Renderer>> otherRenderersUsingBaseMaterial;
    // The emission is the base colour times this: a channel of 0.8 glows with 0.12.
    float emissionStrength = 0.15f;
    Ref<Material> tintRimMaterial;
    // The rim's brightness as the V of HSV, in place of the tinter's own.
    float tintRimBrightness = 0.6f;
    Ref<ParticleSystem> tintParticle;
    // Tint sets its ends to 0 and 1 and its elapsed time to zero, so other ends given here have no
    // effect.
    Tweener tintProgressTweener{0, 1, 0.5f, EaseType::easeOutCubic};
    bool isDrinkableByTint = false;
    // Set by WaterBallManager::WaterBallRegist. Without it a ball still dies, but nobody counts
    // it.
    Ref<WaterBallManager> manager;
    // The base colour is also the running colour: while the tint plays, it moves towards
    // TintTargetColor.
    Color baseColor = Color::Gray, tinterColor;
    Color TintTargetColor; ///< What the body turns to when it is tinted.

    Rigidbody* MyRigidbody() const;
    bool Drinkable() const;
    void Drinkable(bool value);
    bool IsTouching() const { return isTouching; }
    void IsTouching(bool value);
    bool HasDrinked() const { return hasDrinked; }
    // Switching it off raises nothing; a later switch to on raises onDrinked again. The setters
    // for auto-consuming and dead work the same way.
    void HasDrinked(bool value);
    /// It hangs where it is, touches nothing and drains faster.
    bool IsAutoConsuming() const { return isAutoConsuming; }
    void IsAutoConsuming(bool value);
    bool IsDead() const { return isDead; }
    void IsDead(bool value);
    // Both calls share one routine name, so a new call takes the place of a delay that is still
    // running.
    void Vanish(float delay) { RestartRoutine("DelayToVanish", DelayToVanish(delay)); }
    /// Sticks where it is until the next touch.
    void BeStinky();

    Color BaseColor() const { return baseColor; }
    void BaseColor(Color value);
    Color TinterColor() const { return tinterColor; }
    void TinterColor(Color value);
    bool HasTinted() const;
    void HasTinted(bool value);

    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    Routine DelayToVanish(float delay);
    Routine Tint();
    // Serves both entering and leaving, as it asks the trigger for its present state.
    void HandleTrigger(PlayerTrigger* trigger, Player*);

    bool isTouching = false, hasDrinked = false, isDead = false, isAutoConsuming = false;

    DESCRIBE(WaterBall, Component,
        (onTouchStart, onTouchStop, onDrinked, onVanishStart, onAutoConsumeStart, onDie, playerTrigger,
            lifeProgress, drinkable, lifeReduceSpeedWhenDrinking, lifeReduceSpeedWhenAutoConsuming,
            isAutoConsumeWhenLifeLow, autoConsumeUnderLifeProgress, myCollider, hasTinted, renderPartsInfo,
            otherRenderersUsingBaseMaterial, emissionStrength, tintRimMaterial, tintRimBrightness,
            tintParticle, tintProgressTweener, isDrinkableByTint, manager, baseColor, tinterColor,
            TintTargetColor),
        ((void(bool))Drinkable, (void(bool))HasDrinked, (void(bool))IsAutoConsuming, (void(bool))IsDead,
            Vanish, BeStinky, (void(Color))BaseColor, (void(Color))TinterColor, (void(bool))HasTinted,
            (bool() const)IsTouching))
};

}
