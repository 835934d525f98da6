/*
 * Turns the pitch of the main camera into a visibility from 0 to 1 each frame, then fades, hides
 * or shows the prop by it and switches its colliders. Visibility is settled before the colliders,
 * which read it along with the game phase and a delay. Both switches act only on a change, and
 * destruction puts both back on.
 */
#include "engine/rendering/Camera.h"
#include "framework/wiring/maths/MathAddons.h"
#include "game/common/effects/DitherTransitionWidget.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/hashtags/HashtagFunction.h"

namespace game {

/// Gets what hangs from the ceiling out of the way when the camera looks down through it.
class CeilingHashtagFunc : public HashtagFuncForSingle
{
public:
    float visibleCameraPitchAngle = 20;
    float invisbileCameraPitchAngle = 25;
    Ref<DitherTransitionWidget> ditherTransitionWidget;
    std::vector<GameDirectorStateType> enableCollidersDirectorStates{GameDirectorStateType::DoMission};
    float enableCollidersDelay = 1; ///< After such a phase has begun.
    bool disableColliderIfInvisible = true;

    bool Visible() const { return visible; }
    void Visible(bool value)
    {
        // The new value is stored and compared with the old one at once, so the renderers are
        // gathered only when visibility really changes.
        if (std::exchange(visible, value) == value)
            return;
        // This must come before the switching off, as only enabled renderers are gathered. Showing
        // again uses the same list, so what was already off before stays off.
        if (!value)
            FindShownRenderers();
        // A gathered renderer may be gone by the time the prop is shown again.
        for (Renderer* renderer : childRenderers)
            if (renderer)
                renderer->Enabled(value);
    }

    bool CollidersEnabled() const { return collidersEnabled; }
    void CollidersEnabled(bool value)
    {
        if (std::exchange(collidersEnabled, value) == value || !MyEntity())
            return;
        for (Collider* collider : MyEntity()->PhysicsInfo().CollidersExcludingTriggers())
            if (collider)
                collider->Enabled(value);
    }

    void OnStart() override
    {
        HashtagFuncForSingle::OnStart();
        if (ditherTransitionWidget && MyEntity())
            ditherTransitionWidget->RenderPartsInfo(MyEntity()->RenderPartsInfo());
    }
    void OnFrame() override
    {
        UpdateVisibility();
        UpdateColliders();
    }
    void OnDestroy() override
    {
        Visible(true);
        CollidersEnabled(true);
    }

private:
    /// Anew each time, as the prop may have grown eyes meanwhile.
    void FindShownRenderers()
    {
        childRenderers.clear();
        (MyEntity() ? MyEntity()->object : object)->EachBelow<Renderer>([this](Renderer& renderer) {
            if (renderer.Enabled())
                childRenderers.push_back(&renderer);
        });
    }

    void UpdateVisibility()
    {
        // Without a camera, or while this is being destroyed, the prop counts as fully visible.
        float progress = 1;
        if (const Camera* camera = Camera::Main(); camera && !IsDestroying()) {
            const float pitch = MathAddons::GetPitchAngleFromRotation(camera->transform->Rotation());
            // The limits run from hidden to visible: with 25 and 20, a pitch of 25 gives 0, 22.5
            // gives 0.5 and 20 gives 1.
            progress = InverseLerp(invisbileCameraPitchAngle, visibleCameraPitchAngle, pitch);
            if (logInfo)
                Log::Info(this, "camPitch = {0:f1}, visibility = {1:p1}", pitch, progress);
        }
        if (ditherTransitionWidget) {
            // The widget runs only strictly between the limits, so at 0 and 1 it is off.
            ditherTransitionWidget->Enabled(0 < progress && progress < 1);
            if (ditherTransitionWidget->Enabled())
                ditherTransitionWidget->UpdateWidgetProgress(progress, true);
        }
        // While it fades, the renderers must stay on, so only 0 hides them.
        Visible(progress > 0);
    }

    void UpdateColliders()
    {
        const bool isAllowed = !GameDirector::Instance() ||
            std::ranges::count(enableCollidersDirectorStates, GameDirector::InstanceCurrentStateType());
        // A phase that isn't listed starts the delay again, so going from one listed phase
        // straight to another doesn't.
        if (!isAllowed)
            enableCollidersTimeElapsed = 0;
        else if (enableCollidersTimeElapsed < enableCollidersDelay)
            enableCollidersTimeElapsed += Time::Delta();
        CollidersEnabled(isAllowed && enableCollidersTimeElapsed >= enableCollidersDelay &&
            (visible || !disableColliderIfInvisible));
        if (logInfo)
            Log::Info(this, "shouldEnableColliders = {0}, enableCollidersTimeElapsed = {1}", isAllowed,
                enableCollidersTimeElapsed);
    }

    std::vector<Ref<Renderer>> childRenderers;
    // Starts as already elapsed, so a prop that appears during a listed phase has its colliders
    // without waiting.
    float enableCollidersTimeElapsed = Unlimited;
    bool visible = true;
    bool collidersEnabled = true;

    DESCRIBE(CeilingHashtagFunc, HashtagFuncForSingle,
        (visibleCameraPitchAngle, invisbileCameraPitchAngle, ditherTransitionWidget,
            enableCollidersDirectorStates, enableCollidersDelay, disableColliderIfInvisible),
        ((void(bool))Visible, (void(bool))CollidersEnabled))
};

}
