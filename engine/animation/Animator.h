#pragma once
#include "engine/animation/AnimationController.h"
#include "engine/animation/AnimationName.h"
#include "engine/core/Component.h"

namespace engine {

/// Plays a controller: moves what lies below its object, sets values, and calls operations. After the
/// animation of the frame, code may write over what it wrote.
class Animator : public Component
{
public:
    static constexpr bool isBehaviour = false;

    AnimationController* Controller() const { return controller; }
    /// Parameters of the same name and kind, layer weights, and states of the same name go on.
    void Controller(AnimationController* value);
    float Speed() const { return speed; }
    void Speed(float value) { speed = std::max(value, 0.0f); }
    /// Goes on while the game is paused or slowed down.
    bool UnscaledTime() const { return unscaledTime; }
    void UnscaledTime(bool value) { unscaledTime = value; }

    // What the controller doesn't have reads as 0; writing it does nothing, with one warning for each name.
    float Float(AnimationName parameter) const;
    void Float(AnimationName parameter, float value);
    int Int(AnimationName parameter) const;
    void Int(AnimationName parameter, int value);
    bool Bool(AnimationName parameter) const;
    void Bool(AnimationName parameter, bool value);
    /// Stays set until a transition uses it.
    void SetTrigger(AnimationName parameter);
    void ClearTrigger(AnimationName parameter);

    int LayerCount() const;
    int LayerIndex(std::string_view name) const; ///< Or -1.
    float LayerWeight(int layer) const;
    void LayerWeight(int layer, float value);

    /// At once: what is read next is the new state, at that time.
    void Play(AnimationName state, int layer, float normalizedTime = 0);
    void Play(AnimationName state) { Play(state, 0, 0); }

    /// By its name, alone or behind that of its layer: "In", "Base.In". The old one until a transition ends.
    bool IsInState(AnimationName state, int layer = 0) const;
    const std::string& StateName(int layer = 0) const;
    /// 1 for each run of the state; grows on past the end.
    float NormalizedTime(int layer = 0) const;
    bool IsInTransition(int layer = 0) const;
    /// Its user name, and how far it is, 0 to 1; empty and 0 without one.
    const std::string& TransitionName(int layer = 0) const;
    float TransitionProgress(int layer = 0) const;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDeactivated() override;

private:
    friend class Animators;
    /// What a layer plays: a state, and during a transition the one that it leads to.
    struct Playing
    {
        int state = 0;
        double time = 0;     ///< Normalised.
        bool isFresh = true; ///< It hasn't moved on yet, so events at its very start are to come.
    };
    struct Layer
    {
        Playing current;
        std::optional<Playing> next;
        int transition = -1;
        float progress = 0;
        float weight = 1;
    };

    const AnimationPlan* Plan() const;
    void TakeController() const;
    float* Find(AnimationName name, ParameterKind kind) const;
    const Layer* Find(int layer) const;
    void FindThings();
    void Advance();
    void Advance(int layer, Playing& playing, float seconds);
    void ChooseTransition(int layer);
    void WritePose();
    void Tell(int layer, const Playing& playing, void (StateBehaviour::*call)(Animator&, int));

    Ref<AnimationController> controller;
    float speed = 1;
    bool unscaledTime = false;

    // Made when they are first asked for, as files and copies set the controller silently.
    mutable uint32_t taken = 0; ///< The controller to which they belong.
    mutable std::shared_ptr<const AnimationPlan> plan;
    mutable std::vector<float> parameters; ///< Flags are 0 or 1.
    mutable std::vector<Layer> layers;
    mutable std::shared_ptr<class MovedThings> things; ///< Found when it is first active.
    /// By layer and state.
    mutable std::map<std::pair<int, int>, std::vector<std::shared_ptr<StateBehaviour>>> behaviours;

    DESCRIBE(Animator, Component, (controller, speed, unscaledTime),
        ((void(AnimationController*))Controller, (void(float))Speed, (void(bool))UnscaledTime, SetTrigger,
            ClearTrigger, (void(AnimationName))Play))
};

}
