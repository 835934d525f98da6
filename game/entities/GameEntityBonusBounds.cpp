/*
 * Gathers one box around whatever is drawn on and below a list of transforms. Agents enter their
 * own transform while they are enabled, and take it out again when they are disabled or get
 * another prop. The box is worked out at the first question of a frame and then kept, so a source
 * that is added after that question counts from the next frame on.
 */
#include "game/entities/GameEntityBonusBounds.h"
#include "engine/rendering/Renderer.h"
#include "engine/ui/graphics/Graphic.h"
#include "framework/wiring/maths/BoundsUtility.h"

namespace game {

void GameEntityBonusBounds::Add(Transform* source)
{
    if (source &&
        std::find(sourceTransforms.begin(), sourceTransforms.end(), source) == sourceTransforms.end())
        sourceTransforms.push_back(source);
}

void GameEntityBonusBounds::Remove(const Transform* source) { std::erase(sourceTransforms, source); }

bool GameEntityBonusBounds::HasBounds()
{
    UpdateIfDue();
    return hasBounds;
}

Bounds GameEntityBonusBounds::Total()
{
    UpdateIfDue();
    return totalBounds;
}

void GameEntityBonusBounds::UpdateIfDue()
{
    if (std::exchange(lastUpdateFrameCount, Time::FrameCount()) == Time::FrameCount())
        return;
    // Takes out sources that have become none, as the loop below follows every reference without
    // asking.
    Remove(nullptr);
    // The total is not cleared, so it means something only while this flag is true.
    hasBounds = false;
    for (const Ref<Transform>& source : sourceTransforms) {
        source->object->EachBelow<Renderer>([&](const Renderer& renderer) {
            if (const Bounds box = renderer.Bounds(); renderer.EnabledAndActive() && box.Size() != Vec3::Zero)
                Include(box);
        });
        source->object->EachBelow<Graphic>([&](const Graphic& graphic) {
            const auto* rect = graphic.transform->As<RectTransform>();
            if (!rect || !graphic.EnabledAndActive())
                return;
            // The corners serve only to find the centre: a graphic 3 wide still adds a box of 0.1.
            if (const Bounds box = BoundsUtility::CreateBoundsByPoints(rect->WorldCorners());
                box.Size() != Vec3::Zero)
                Include(Bounds::FromSize(box.center, UiGraphicBoundsWorldSize));
        });
    }
}

void GameEntityBonusBounds::Include(const Bounds& box)
{
    // The first box replaces the total of an earlier frame, and only the later ones are united
    // with it.
    if (std::exchange(hasBounds, true))
        totalBounds.Unite(box);
    else
        totalBounds = box;
}

void AddToGameEntityBonusBounds::OnEnable()
{
    if (actor)
        actor->BonusBounds().Add(transform);
}

void AddToGameEntityBonusBounds::OnDisable()
{
    if (actor)
        actor->BonusBounds().Remove(transform);
}

void AddToGameEntityBonusBounds::OnActorChanged(Ref<GameEntity> previous)
{
    AgentBehaviour::OnActorChanged(previous);
    if (previous)
        previous->BonusBounds().Remove(transform);
    if (EnabledAndActive())
        OnEnable();
}

}
