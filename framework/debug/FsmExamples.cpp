// Two small machines that show how `Fsm` and `TypedFsm` are used.
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Screen.h"
#include "engine/ui/Gui.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/states/Fsm.h"
#include "framework/wiring/states/TypedFsm.h"

namespace framework {

// Colours the example's own material and not the shared one, which other renderers may use too.
// Without a renderer or a material it does nothing.
static void PaintExample(const Component& example, Color color)
{
    if (const Ref<Renderer> renderer = example.Get<Renderer>(); renderer && renderer->SharedMaterial())
        renderer->OwnMaterial()->Color(color);
}

// Declared ahead because the two classes need each other: the machine's owner returns its state,
// and the state is built on the owner's StateTypes.
class FsmExampleState;

/// Toolbox: Idles until it is clicked, and then attacks for a while. Its states are components beside it.
class FsmExample : public Component
{
public:
    enum class StateTypes
    {
        // OnStart adds no state for this value.
        Invalid,
        Idle,
        Attack
    };

    // The states change over through this, by way of their owner.
    Fsm<FsmExample, StateTypes>& StateMachine() { return stateMachine; }
    FsmExampleState* CurrentState() const;

    void OnStart() override;
    void OnFrame() override;

private:
    Fsm<FsmExample, StateTypes> stateMachine{this};

    DESCRIBE(FsmExample, Component, ())
};
DESCRIBE_ENUM(FsmExample::StateTypes, Invalid, Idle, Attack)

/// Toolbox: Tints the example and says its name while it is the current state.
class FsmExampleState : public SimpleFsmStateBehavior<FsmExample, FsmExample::StateTypes>
{
public:
    // Applied when the state begins, so a later change shows only the next time it is entered.
    Color tintColor{0, 1, 0, 1};

    // Called by the example when space is pressed, on the current state alone.
    virtual void Jump() = 0;

    void BeginState(FsmExample::StateTypes previousState) override
    {
        PaintExample(*Owner(), tintColor);
        SimpleFsmStateBehavior::BeginState(previousState);
    }
    void OnGui() override
    {
        if (!Owner() || !Camera::Main())
            return;
        // The screen place counts y from the bottom and the Gui from the top. On a screen 1080
        // high, an object at (500, 300) gets a box from (400, 730), whose middle is (500, 780),
        // the same point seen from the top.
        const Vec3 place = Camera::Main()->WorldToScreen(Owner()->transform->Position());
        Gui::Box({place.x - 100, static_cast<float>(Screen::Height()) - place.y - 50, 200, 100},
            Strings::Format("State: {0}\nPress space bar.", StateId()));
    }

    DESCRIBE(FsmExampleState, SimpleFsmStateBehavior, (tintColor), (Jump))
};

/// Toolbox.
class FsmExampleIdleState : public FsmExampleState
{
public:
    FsmExample::StateTypes StateId() const override { return FsmExample::StateTypes::Idle; }
    // The x scale sets all three axes, so (2, 1, 1) becomes 2.2 on each.
    void Jump() override { transform->LocalScale(Vec3::One * (transform->LocalScale().x * 1.1f)); }

    void OnFrame() override
    {
        if (!Owner() || !Input::MouseDown(0) || !Camera::Main())
            return;
        const Ray ray = Camera::Main()->ScreenRay(Input::MousePosition());
        // Only a hit on a collider of this very object counts, not one on an object below it.
        if (const auto hit = Physics::Raycast(ray.origin, ray.direction);
            hit && hit.collider->object == object)
            Owner()->StateMachine().GotoState(FsmExample::StateTypes::Attack);
    }

    DESCRIBE(FsmExampleIdleState, FsmExampleState, ())
};

/// Toolbox.
class FsmExampleAttackState : public FsmExampleState
{
public:
    float rotateSpeed = 30;
    RandomRangeFloat durationRange{{3, 5}};

    FsmExample::StateTypes StateId() const override { return FsmExample::StateTypes::Attack; }
    void Jump() override { transform->Position(transform->Position() + transform->Forward() * 0.3f); }

    void BeginState(FsmExample::StateTypes previousState) override
    {
        FsmExampleState::BeginState(previousState);
        // Started under a name so that EndState can find it again.
        StartRoutine("DelayAndGotoIdle", DelayAndGotoIdle());
    }
    void EndState(FsmExample::StateTypes newState) override
    {
        FsmExampleState::EndState(newState);
        // If something else ends the attack early, the wait must not go on, or it would later send
        // the machine to Idle out of turn.
        StopRoutine("DelayAndGotoIdle");
    }
    void OnFrame() override { transform->Rotate(Vec3::Up, rotateSpeed * Time::Delta()); }

private:
    Routine DelayAndGotoIdle()
    {
        // Drawn anew for each attack: between 3 and 5 seconds by default.
        co_await Seconds(durationRange.RandomValue());
        Owner()->StateMachine().GotoState(FsmExample::StateTypes::Idle);
    }

    DESCRIBE(FsmExampleAttackState, FsmExampleState, (rotateSpeed, durationRange))
};

FsmExampleState* FsmExample::CurrentState() const
{
    // The cast holds because OnStart adds only kinds of FsmExampleState; whatever is added through
    // StateMachine() must be one as well. Before the first state it gives null.
    return static_cast<FsmExampleState*>(stateMachine.CurrentState());
}

void FsmExample::OnStart()
{
    // States already placed on the object are kept along with their settings; missing ones are
    // added with the defaults.
    FsmExampleState* attack = object->GetOrAdd<FsmExampleAttackState>();
    // Off until its turn comes, as its OnFrame would otherwise turn the object while it idles.
    attack->Enabled(false);
    stateMachine.AddState(object->GetOrAdd<FsmExampleIdleState>());
    stateMachine.AddState(attack);
    stateMachine.GotoState(StateTypes::Idle);
}

void FsmExample::OnFrame()
{
    // There may be no state yet, hence the check.
    if (CurrentState() && Input::Down(KeyCode::Space))
        CurrentState()->Jump();
}

/// Toolbox: Idles in grey and attacks in red, by turns. Its states are classes that all such examples share.
class TypedFsmExample : public Component, public ITypedFsmClient<TypedFsmExample>
{
public:
    using State = TypedFsmState<TypedFsmExample>;

    // Has no fields, since all examples share it: whatever differs between them is read from the
    // owner handed in.
    struct IdleState : State
    {
        void BeginStateOf(TypedFsmExample& owner, State*) override
        {
            PaintExample(owner, {0.5f, 0.5f, 0.5f, 1});
            // AttackState is declared further down, which works because bodies inside a class are
            // compiled once the whole outer class is known.
            owner.StartRoutine(
                "DelayAndGotoAttackState", owner.DelayAndGoto<AttackState>(owner.idleTimeRange));
        }
        void EndStateOf(TypedFsmExample& owner, State*) override
        {
            // The name must match the one used at the start, or a wait left over could change the
            // state later.
            owner.StopRoutine("DelayAndGotoAttackState");
        }
        // Idling has no work per frame; the routine alone brings it to an end.
        void ExecuteStateLogicOf(TypedFsmExample&) override {}
    };
    struct AttackState : State
    {
        void BeginStateOf(TypedFsmExample& owner, State*) override
        {
            PaintExample(owner, {1, 0, 0, 1});
            owner.StartRoutine("DelayAndGotoIdleState", owner.DelayAndGoto<IdleState>(owner.attackTimeRange));
        }
        void EndStateOf(TypedFsmExample& owner, State*) override
        {
            owner.StopRoutine("DelayAndGotoIdleState");
        }
        void ExecuteStateLogicOf(TypedFsmExample& owner) override
        {
            // Scaled by the frame's time, so the turning doesn't depend on the frame rate.
            owner.transform->Rotate(Vec3::Up, owner.speed * Time::Delta());
        }
    };

    float speed = 3;
    RandomRangeFloat idleTimeRange{{1, 2}}, attackTimeRange{{1, 2}};

    // The current state is kept in the example, as the shared states can't know who is in them.
    State* CurrentState() const override { return currentState; }
    void CurrentState(State* value) override { currentState = value; }

    void OnStart() override { TypedFsm<TypedFsmExample>::GotoState<IdleState>(*this); }
    // Relies on OnStart having entered a state, for the pointer is null until then.
    void OnFrame() override { currentState->ExecuteStateLogicOf(*this); }

private:
    template<class Next>
    Routine DelayAndGoto(RandomRangeFloat seconds)
    {
        // The length is drawn once, before the wait, so changing the range meanwhile affects only
        // later turns.
        co_await Seconds(seconds.RandomValue());
        TypedFsm<TypedFsmExample>::GotoState<Next>(*this);
    }

    State* currentState = nullptr;

    DESCRIBE(TypedFsmExample, Component, (speed, idleTimeRange, attackTimeRange))
};

}
