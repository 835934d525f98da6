#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/entities/GameEntity.h"

namespace game {

/// The box around what a prop shows outside its colliders, such as a speech bubble, for the camera to keep in
/// view.
class GameEntityBonusBounds
{
public:
    /// What one graphic of the user interface counts as, however large it is.
    static constexpr Vec3 UiGraphicBoundsWorldSize{0.1f, 0.1f, 0.1f};

    void Add(Transform* source);
    void Remove(const Transform* source);

    // Both as they were at the first question of the frame.
    bool HasBounds();
    Bounds Total();

private:
    void UpdateIfDue();
    void Include(const Bounds& box);

    std::vector<Ref<Transform>> sourceTransforms;
    int lastUpdateFrameCount = -1;
    bool hasBounds = false;
    Bounds totalBounds;
};

/// Toolbox: Has all that is drawn on and below its object count among its prop's bonus bounds.
class AddToGameEntityBonusBounds : public AgentBehaviour<GameEntity>
{
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnActorChanged(Ref<GameEntity> previous) override;

    DESCRIBE(AddToGameEntityBonusBounds, AgentBehaviour<GameEntity>, ())
};

}
