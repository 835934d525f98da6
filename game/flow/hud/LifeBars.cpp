// What is shown over a thing that is hurt or healed: a bar, and a number.
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/ui/canvas/ScreenMapping.h"
#include "framework/ui/displays/NumberDisplayer.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/Transforms.h"
#include "framework/wiring/commands/TransitionCommandBase.h"
#include "game/entities/life/LifeSync.h"

namespace game {

/// Gives each life that is hurt or healed one bar, which follows it over the screen.
class LifeBarSpawner : public Component
{
public:
    Ref<LifeSync> lifeBarTemplate;
    std::string waypointName = "wp life bar"; ///< Of the part of the thing over which the bar stands.
    /// Of the part of the bar that hides it after a while.
    std::string delayOutCommandName = "cmd delay out";
    // Leaves out lives that have no body beside them.
    bool ignoreLifeWithoutRigidbody = true;

    // Also used by LifeDamageDisplayer to find the centre of what was hit. A null life gives null.
    static Rigidbody* GetRigidbodyForLife(const Life* life)
    {
        return life ? life->Get<Rigidbody>().Get() : nullptr;
    }

    // Makes a bar, ties it to the life and to a place to follow, and sets how long it stays.
    // Returns null if there is no life or no bar could be made.
    LifeSync* SpawnLifeBarFor(Life* life)
    {
        LifeSync* bar = life ? Instantiate(lifeBarTemplate, object) : nullptr;
        if (!bar)
            return nullptr;
        bar->Life(life);
        auto* follower = bar->object->Add<MapPositionToRectTransform>();
        follower->SourceCamera(Camera::Main());
        Transform* waypoint = FindChildDeep(life->transform, waypointName);
        // Without a waypoint of that name the bar stands over the life's own transform.
        follower->Waypoint(waypoint ? waypoint : life->transform);

        const Transform* delay = FindChildDeep(bar->transform, delayOutCommandName);
        TransitionCommandBase* command = delay ? delay->Get<TransitionCommandBase>().Get() : nullptr;
        // A missing command costs just the custom delay; the bar is still shown. A delay of zero
        // or less on the life leaves the template's own time in force.
        if (!command)
            Log::Warning(this, "the life-bar delay out time can not set,as the command not be found");
        else if (life->lifeBarDelayOutTime > 0)
            command->InAndOutWaitTime(life->lifeBarDelayOutTime);
        // Switched on last, when the life, the waypoint and the delay are set, which allows for a
        // template that is kept inactive.
        bar->object->Active(true);
        return bar;
    }

    void OnStart() override
    {
        Messenger::AddListener(Life::MessageDamageApplied, {this, &LifeBarSpawner::OnDamage});
        Messenger::AddListener(Life::MessageHealApplied, {this, &LifeBarSpawner::OnHeal});
    }

private:
    void OnDamage(const AnyValue& data)
    {
        // Failed hits bring up no bar. Heals are taken without such a test.
        if (const auto damage = data.As<Life::ApplyDamageInfo>(); damage && damage->success)
            OnChanged(damage->targetLife, damage->amount);
    }
    void OnHeal(const AnyValue& data)
    {
        if (const auto heal = data.As<Life::ApplyHealInfo>())
            OnChanged(heal->targetLife, heal->amount);
    }
    void OnChanged(Life* life, float amount)
    {
        // Empty entries must go first: the search below reads the life of each bar. This also lets
        // a life whose bar has gone get a new one with its next change.
        std::erase(lifeBarInstances, nullptr);
        if (amount == 0 || !life || life->Immortal() ||
            (ignoreLifeWithoutRigidbody && !GetRigidbodyForLife(life)))
            return;
        // One bar for each life: further hits while it exists add none, and showing the new value
        // is left to the bar.
        if (std::ranges::none_of(lifeBarInstances, [life](LifeSync* bar) { return bar->Life() == life; }))
            lifeBarInstances.push_back(SpawnLifeBarFor(life));
    }

    std::vector<Ref<LifeSync>> lifeBarInstances;

    DESCRIBE(LifeBarSpawner, Component,
        (lifeBarTemplate, waypointName, delayOutCommandName, ignoreLifeWithoutRigidbody), (SpawnLifeBarFor))
};

/// Toolbox: Shows how much a thing was hurt, where it is seen. Going away again is up to its template.
class LifeDamageDisplayer : public Component
{
public:
    Ref<NumberTextDisplayer> numberDisplayer;

    // Sets the number and puts it where the target is seen. The main camera gives the screen
    // point, and the canvas mode decides how that point becomes a position.
    void Display(const Life::ApplyDamageInfo& damage)
    {
        // Negated, so a hit of 3 reads as -3.
        if (numberDisplayer)
            numberDisplayer->Value(-damage.amount);
        const Camera* eye = Camera::Main();
        const Canvas* canvas = Canvas::Above(*object);
        if (!eye || !canvas)
            return;
        Vec3 seen = eye->WorldToScreen(PlaceOf(damage.targetLife));
        // An overlay canvas is laid out in screen coordinates, so the point can be used directly,
        // with its depth dropped.
        if (canvas->DrawnMode() == CanvasMode::Overlay)
            return transform->Position({seen.x, seen.y, 0});
        const Camera* viewer = canvas->Camera();
        if (!viewer)
            return;
        // The depth so far is the target's distance from the main camera. It is exchanged for the
        // number's own depth before the canvas camera, so that the number stays in the plane of
        // its canvas instead of moving out to the target.
        if (seen.z > 0)
            seen.z = viewer->transform->PointToLocal(transform->Position()).z;
        transform->Position(viewer->ScreenToWorld(seen));
    }

private:
    // Prefers the centre of mass, then the life's position, and falls back to the origin without a
    // life.
    static Vec3 PlaceOf(const Life* life)
    {
        const Rigidbody* body = LifeBarSpawner::GetRigidbodyForLife(life);
        return body ? body->WorldCentreOfMass() : life ? life->transform->Position() : Vec3();
    }

    DESCRIBE(LifeDamageDisplayer, Component, (numberDisplayer))
};

/// Toolbox: Makes such a number for each hit that is worth it.
class LifeDamageDisplayerSpawner : public Component
{
public:
    Ref<LifeDamageDisplayer> damageDisplayerTemplate;
    bool ignoreFailed = true;
    float minDamageToDisplay = 0.21f;

    void OnStart() override
    {
        Messenger::AddListener(Life::MessageDamageApplied, {this, &LifeDamageDisplayerSpawner::OnDamage});
    }

private:
    void OnDamage(const AnyValue& data)
    {
        const auto damage = data.As<Life::ApplyDamageInfo>();
        // With the default limit a hit of 0.2 is not shown and one of 0.21 is. The separate test
        // for zero still counts when the limit is set to 0.
        if (!damage || (ignoreFailed && !damage->success) || damage->amount == 0 ||
            damage->amount < minDamageToDisplay)
            return;
        if (LifeDamageDisplayer* displayer = Instantiate(damageDisplayerTemplate, object)) {
            displayer->object->Active(true);
            displayer->Display(*damage);
        }
    }

    DESCRIBE(
        LifeDamageDisplayerSpawner, Component, (damageDisplayerTemplate, ignoreFailed, minDamageToDisplay))
};

}
