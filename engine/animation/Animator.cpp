/*
 * Plays a controller's plan for one animator: keeps the parameters and the state of each layer,
 * and writes the resulting pose to the things it moves. Plan() rebuilds parameters and layers when
 * the controller has changed, so the other methods go through it, mostly by way of the two Find
 * methods, before they use an index. Advance() moves the time of each layer that has states, tells
 * behaviours and events, finishes or chooses transitions and ends in WritePose(), which lays the
 * layers over one another in order. Working memory comes from a stack of desks shared by all
 * animators.
 */
#include "engine/animation/Animator.h"
#include "engine/animation/Animators.h"
#include "engine/animation/ClipMix.h"
#include "engine/animation/MovedThings.h"
#include "engine/core/Copy.h"
#include "engine/system/Clock.h"

namespace engine {

namespace {

// The getters of names return references, so they need a string that outlives the call when there
// is no name to give.
const std::string nothing;

/// What working out a pose needs. Writing one may reach code that poses another animator, so each has its
/// own.
struct Desk
{
    // The vectors keep what the last borrower left in them, so each has to be set or cleared
    // before it is read.
    Pose result, state, next, start;
    ClipMix mix;
    std::vector<const Argument*> steps;
};
// Held by pointer, so that a desk already borrowed stays where it is when the list grows.
std::vector<std::unique_ptr<Desk>> desks;
size_t desksInUse = 0;

// Desks are handed out as a stack: the first desksInUse of them are taken. This works only while
// borrowers end in the reverse order of their beginning, so keep one as a local variable and do
// not copy it.
struct BorrowedDesk
{
    BorrowedDesk()
    {
        if (desksInUse == desks.size())
            desks.push_back(std::make_unique<Desk>());
        desk = desks[desksInUse++].get();
    }
    ~BorrowedDesk() { --desksInUse; }
    Desk* operator->() const { return desk; }
    Desk* desk;
};

}

void Animator::Controller(AnimationController* value) { controller = value; }

const AnimationPlan* Animator::Plan() const
{
    // An identity of 0 stands for no controller, so taking the controller away is noticed here in
    // the same way as exchanging it.
    if (taken != (controller ? controller.Identity() : 0))
        TakeController();
    return plan.get();
}

// Carries over what still fits the new plan: parameters of the same name and kind, weights by
// layer index, and playing states by name within the layer of that index. A transition under way
// is dropped, and the behaviours' copies go without being told of an exit.
void Animator::TakeController() const
{
    const std::shared_ptr<const AnimationPlan> before = plan;
    const std::vector<float> oldParameters = std::move(parameters);
    const std::vector<Layer> oldLayers = std::move(layers);
    // Has to come before plan is replaced, as the lanes of what was found belong to the old plan.
    if (before && things)
        things->StoreFirst(*before);
    parameters.clear();
    layers.clear();
    behaviours.clear();
    // Noted even if the controller yields no plan, so that Plan() does not ask it again at each
    // call.
    taken = controller ? controller.Identity() : 0;
    plan = controller ? controller->Plan() : nullptr;
    if (!plan)
        return;

    for (const auto& [name, kind, value] : plan->parameters) {
        const int old = before ? before->ParameterIndex(name) : -1;
        // A parameter that kept its name but changed its kind starts from the plan's value, as its
        // old number would mean something else.
        parameters.push_back(old >= 0 && before->parameters[old].kind == kind ? oldParameters[old] : value);
    }
    for (size_t i = 0; i < plan->layers.size(); ++i) {
        Layer& layer = layers.emplace_back();
        layer.weight = plan->layers[i].weight;
        if (i >= oldLayers.size())
            continue;
        layer.weight = oldLayers[i].weight;
        const Playing& old = oldLayers[i].current;
        const auto& states = plan->layers[i].states;
        for (size_t state = 0; state < states.size(); ++state)
            if (states[state].name == before->layers[i].states[old.state].name)
                layer.current = {static_cast<int>(state), old.time, old.isFresh};
    }
}

// All kinds are stored as floats, so the kind has to match or the parameter counts as missing. The
// pointer leads into parameters and holds only until the next controller is taken.
float* Animator::Find(AnimationName name, ParameterKind kind) const
{
    const AnimationPlan* known = Plan();
    const int index = known ? known->ParameterIndex(name) : -1;
    if (index >= 0 && known->parameters[index].kind == kind)
        return &parameters[index];
    WarnOfMissing(*this, "parameter", name.Text());
    return nullptr;
}

float Animator::Float(AnimationName name) const
{
    const float* parameter = Find(name, ParameterKind::Float);
    return parameter ? *parameter : 0;
}
void Animator::Float(AnimationName name, float value)
{
    float* parameter = Find(name, ParameterKind::Float);
    // One NaN in a parameter could spread through blends and weights to the whole pose, so the old
    // value stays.
    if (parameter && std::isfinite(value))
        *parameter = value;
    else if (parameter)
        Log::Warning(this, "was given a {0} that is not finite", name.Text());
}
int Animator::Int(AnimationName name) const
{
    const float* parameter = Find(name, ParameterKind::Int);
    return parameter ? static_cast<int>(*parameter) : 0;
}
void Animator::Int(AnimationName name, int value)
{
    // A float holds each whole number exactly only up to 16777216; 16777217 would be read back as
    // 16777216.
    if (float* parameter = Find(name, ParameterKind::Int))
        *parameter = static_cast<float>(value);
}
bool Animator::Bool(AnimationName name) const
{
    const float* parameter = Find(name, ParameterKind::Bool);
    return parameter && *parameter != 0;
}
void Animator::Bool(AnimationName name, bool value)
{
    if (float* parameter = Find(name, ParameterKind::Bool))
        *parameter = value;
}
void Animator::SetTrigger(AnimationName name)
{
    if (float* parameter = Find(name, ParameterKind::Trigger))
        *parameter = 1;
}
void Animator::ClearTrigger(AnimationName name)
{
    if (float* parameter = Find(name, ParameterKind::Trigger))
        *parameter = 0;
}

const Animator::Layer* Animator::Find(int layer) const
{
    const AnimationPlan* known = Plan();
    // A layer without states counts as missing too, which lets callers index states with
    // current.state without asking again.
    if (known && layer >= 0 && layer < LayerCount() && !known->layers[layer].states.empty())
        return &layers[layer];
    WarnOfMissing(*this, "layer", std::to_string(layer));
    return nullptr;
}

int Animator::LayerCount() const { return Plan() ? static_cast<int>(layers.size()) : 0; }

int Animator::LayerIndex(std::string_view name) const
{
    for (int i = 0; i < LayerCount(); ++i)
        if (plan->layers[i].name == name)
            return i;
    return -1;
}

float Animator::LayerWeight(int layer) const
{
    const Layer* found = Find(layer);
    if (!found)
        return 0;
    const int parameter = plan->layers[layer].weightParameter;
    // A weight parameter takes the place of the stored weight, so setting the weight of such a
    // layer has no effect while it has one. Clamping happens on reading: a stored 1.5 is read as
    // 1.
    return Clamp01(parameter < 0 ? found->weight : parameters[parameter]);
}

void Animator::LayerWeight(int layer, float value)
{
    if (Find(layer))
        layers[layer].weight = value;
}

void Animator::Play(AnimationName state, int layer, float normalizedTime)
{
    if (!Find(layer))
        return;
    const auto& states = plan->layers[layer].states;
    const auto wanted = std::find_if(states.begin(), states.end(),
        [&](const AnimationPlan::State& known) { return known.name == state || known.fullName == state; });
    if (wanted == states.end() || !std::isfinite(normalizedTime)) {
        WarnOfMissing(*this, "state", state.Text());
        return;
    }
    Layer& playing = layers[layer];
    // One that is still fresh has not been told of its start, so it is not told of an exit either.
    // This keeps enter and exit in pairs.
    for (const Playing* old : {&playing.current, playing.next ? &*playing.next : nullptr})
        if (old && !old->isFresh)
            Tell(layer, *old, &StateBehaviour::OnStateExit);
    // Being fresh, the state gets its OnStateEnter at the next Advance(), not here.
    playing.current = {static_cast<int>(wanted - states.begin()), std::max(normalizedTime, 0.0f), true};
    playing.next.reset();
    if (EnabledAndActive())
        Animators::PoseLate(*this);
}

bool Animator::IsInState(AnimationName state, int layer) const
{
    const Layer* found = Find(layer);
    if (!found)
        return false;
    const AnimationPlan::State& current = plan->layers[layer].states[found->current.state];
    return current.name == state || current.fullName == state;
}

const std::string& Animator::StateName(int layer) const
{
    const Layer* found = Find(layer);
    return found ? plan->layers[layer].states[found->current.state].name.Text() : nothing;
}

float Animator::NormalizedTime(int layer) const
{
    const Layer* found = Find(layer);
    return found ? static_cast<float>(found->current.time) : 0;
}

bool Animator::IsInTransition(int layer) const
{
    const Layer* found = Find(layer);
    return found && found->next;
}

const std::string& Animator::TransitionName(int layer) const
{
    // The transition index is kept after a transition has ended, so it means something only while
    // next is set.
    return IsInTransition(layer) ? plan->layers[layer].transitions[layers[layer].transition].userName
                                 : nothing;
}

float Animator::TransitionProgress(int layer) const
{
    return IsInTransition(layer) ? layers[layer].progress : 0;
}

void Animator::OnCreate() { FindThings(); }

void Animator::OnEnable()
{
    Animators::Add(*this);
    Animators::PoseLate(*this);
}

void Animator::OnDisable() { Animators::Remove(*this); }

// All begins again at the next activation but parameters and layer weights, also if it was switched off
// itself.
void Animator::OnDeactivated()
{
    for (size_t i = 0; i < parameters.size(); ++i)
        if (plan->parameters[i].kind == ParameterKind::Trigger)
            parameters[i] = 0;
    // Behaviours are not told of an exit here, and their copies stay for the next activation.
    for (Layer& layer : layers) {
        layer.current = {};
        layer.next.reset();
    }
}

void Animator::FindThings()
{
    const AnimationPlan* known = Plan();
    if (!things)
        things = std::make_shared<MovedThings>();
    if (known && !things->AreFound())
        things->Find(*object, *known);
}

void Animator::Advance()
{
    if (!Plan())
        return;
    const float seconds = (unscaledTime ? Time::UnscaledDelta() : Time::Delta()) * speed;
    for (int i = 0; i < LayerCount(); ++i) {
        Layer& layer = layers[i];
        if (plan->layers[i].states.empty())
            continue;
        Advance(i, layer.current, seconds);
        if (layer.next) {
            Advance(i, *layer.next, seconds);
            // Never divides by zero, as ChooseTransition() finishes transitions of no length at
            // once. With 0.5 seconds and steps of 0.125, progress grows by 0.25 and the fourth
            // step ends it.
            layer.progress += seconds / plan->layers[i].transitions[layer.transition].seconds;
            if (layer.progress >= 1) {
                Tell(i, layer.current, &StateBehaviour::OnStateExit);
                layer.current = *layer.next;
                layer.next.reset();
            }
        }
        // A transition under way is not interrupted by another. One that ended just above may be
        // followed by the next in the same call.
        if (!layer.next)
            ChooseTransition(i);
    }
    WritePose();
}

void Animator::Advance(int layer, Playing& playing, float seconds)
{
    const AnimationPlan::State& state = plan->layers[layer].states[playing.state];
    // The mix is still needed while behaviours and events run, and these may pose other animators,
    // which then borrow desks of their own.
    BorrowedDesk desk;
    desk->mix.Set(state.motion, parameters);
    const double before = playing.time;
    // Time counts in lengths of the mix, not in seconds: 0.5 seconds at speed 2 over a length of 4
    // add 0.25. It is not wrapped here, so it passes 1 when a state goes on.
    playing.time += seconds * state.speed / desk->mix.Length(*plan);
    Tell(layer, playing, playing.isFresh ? &StateBehaviour::OnStateEnter : &StateBehaviour::OnStateUpdate);
    // Behaviours are told even at weight 0, but clip events are held back from a layer that does
    // not show.
    if (LayerWeight(layer) > 0)
        for (const auto& [clip, weight] : desk->mix.Shares())
            if (clip >= 0)
                Animators::CallEvents(*this, plan->clips[clip], before, playing.time, playing.isFresh);
    // Cleared last, as both the behaviours and the events above need to know whether this is the
    // first step.
    playing.isFresh = false;
}

// The first one whose conditions hold is taken. One that leads from any state to this one is not, but its
// triggers are used up, as code sets them again and again.
void Animator::ChooseTransition(int index)
{
    Layer& layer = layers[index];
    const auto& transitions = plan->layers[index].transitions;
    auto holds = [this](const AnimationPlan::Condition& condition) { return condition.Holds(parameters); };
    int chosen = -1;
    uint64_t used = 0; // Triggers count until all transitions have been looked at.
    for (size_t i = 0; i < transitions.size(); ++i) {
        const AnimationPlan::Transition& transition = transitions[i];
        const bool staysHere = transition.from < 0 && transition.to == layer.current.state;
        // Once one is chosen, the loop goes on only for transitions that stay here, to collect
        // their triggers. Exit time is in the state's normalised time, and a transition without
        // conditions holds as soon as that is reached.
        if ((transition.from >= 0 && transition.from != layer.current.state) || (chosen >= 0 && !staysHere) ||
            layer.current.time < transition.exitTime ||
            !std::all_of(transition.conditions.begin(), transition.conditions.end(), holds))
            continue;
        if (!staysHere)
            chosen = static_cast<int>(i);
        for (const AnimationPlan::Condition& condition : transition.conditions)
            if (condition.parameter >= 0 && condition.parameter < 64)
                used |= uint64_t(1) << condition.parameter;
    }
    // Bit i stands for parameter i, so shifting once per round keeps the lowest bit in step with
    // i. Conditions on other kinds set bits as well, hence the check of the kind.
    for (size_t i = 0; used != 0 && i < parameters.size(); ++i, used >>= 1)
        if (used & 1 && plan->parameters[i].kind == ParameterKind::Trigger)
            parameters[i] = 0;
    if (chosen < 0)
        return;
    layer.transition = chosen;
    layer.progress = 0;
    layer.next = Playing{transitions[chosen].to, 0, true};
    // The new state takes over now, so the pose of this same frame already shows it at time 0. Its
    // OnStateEnter follows at the next Advance().
    if (transitions[chosen].seconds <= 0) {
        Tell(index, layer.current, &StateBehaviour::OnStateExit);
        layer.current = *layer.next;
        layer.next.reset();
    }
}

void Animator::WritePose()
{
    FindThings();
    // What is written may reach code that exchanges the controller.
    const std::shared_ptr<const AnimationPlan> playing = plan;
    const std::shared_ptr<MovedThings> moved = things;
    if (!playing)
        return;
    BorrowedDesk desk;
    Pose& result = desk->result;
    // Each pose begins from the first values and not from the last pose, otherwise additive layers
    // would pile up from frame to frame.
    result = moved->First();
    desk->steps.clear();
    for (const Argument& step : moved->FirstSteps())
        desk->steps.push_back(&step);

    // Leaves the sampled state's motion set in the desk's mix, and the calls of Choose below rely
    // on that.
    auto sample = [&](const Playing& what, int layer, double time, Pose& pose) {
        desk->mix.Set(playing->layers[layer].states[what.state].motion, parameters);
        desk->mix.Sample(*playing, time, result, pose);
    };
    for (int i = 0; i < static_cast<int>(layers.size()); ++i) {
        const Layer& layer = layers[i];
        const float weight = playing->layers[i].states.empty() ? 0 : LayerWeight(i);
        if (weight <= 0)
            continue;
        sample(layer.current, i, layer.current.time, desk->state);
        // Steps cannot be blended, so one side of a transition gives them: the current state below
        // a progress of 0.5, the next one from there on. This has to come before the next state is
        // sampled, which replaces the mix.
        if (weight > 0.5f && (!layer.next || layer.progress < 0.5f))
            desk->mix.Choose(*playing, layer.current.time, desk->steps);
        if (layer.next) {
            sample(*layer.next, i, layer.next->time, desk->next);
            if (weight > 0.5f && layer.progress >= 0.5f)
                desk->mix.Choose(*playing, layer.next->time, desk->steps);
            Mix(desk->state, desk->next, layer.progress, playing->rotations);
        }
        // An additive layer counts by its move since time 0. The start is blended with the same
        // progress as the state, so a number at 10 at the start and 12 now has moved by 2,
        // whatever lies below.
        if (playing->layers[i].additive) {
            sample(layer.current, i, 0, desk->start);
            if (layer.next) {
                sample(*layer.next, i, 0, desk->next);
                Mix(desk->start, desk->next, layer.progress, playing->rotations);
            }
            AddMove(result, desk->start, desk->state, weight, playing->rotations);
        } else if (weight >= 1) {
            // At full weight the layer's pose replaces the result. Swapping spares a copy, and
            // what lands in state is overwritten by the next sample.
            result.swap(desk->state);
        } else {
            Mix(result, desk->state, weight, playing->rotations);
        }
    }

    moved->Write(*playing, result, desk->steps);
}

// Authored behaviours belong to the plan, which others may share, so the calls go to copies of
// this animator's own. They are made at the first call for a layer and state, and last until a
// controller is taken.
void Animator::Tell(int layer, const Playing& playing, void (StateBehaviour::*call)(Animator&, int))
{
    const auto& authored = plan->layers[layer].states[playing.state].behaviours;
    if (authored.empty())
        return;
    auto& own = behaviours[{layer, playing.state}];
    if (own.empty())
        for (const std::shared_ptr<StateBehaviour>& source : authored)
            if (source) {
                // The exact type is needed, as a copy made as a plain StateBehaviour would lose
                // the fields and overrides of the derived class.
                const TypeInfo& type = TypeOf<StateBehaviour>().Exact(source.get());
                own.push_back(std::static_pointer_cast<StateBehaviour>(type.createShared()));
                CopyFields(type, own.back().get(), source.get());
            }
    for (const std::shared_ptr<StateBehaviour>& behaviour : own)
        Animators::CallBehaviour(*this, behaviour, call, layer);
}

}
