/*
 * Turns controllers and clips, which speak in names and paths, into plans that work with indices.
 * A pose is a flat list of numbers, and each moved thing gets its lanes in it. Building goes in
 * two rounds: Collect notes what any clip moves, GiveLanes hands out the places, and Connect ties
 * each clip's curves and keys to them. Afterwards Sample writes a clip's numbers into a pose,
 * Choose picks the values that can't be blended, and Mix and AddMove join poses. These two rely on
 * all rotations lying at the front.
 */
#include "engine/animation/AnimationPlan.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Transform.h"
#include "engine/system/Log.h"
#include <unordered_set>

namespace engine {

using Kind = ValueType::Kind;

// Equal texts lead to the same stored string, which is why comparing the pointers is enough to
// compare names. The set is never emptied, so a name stays valid once made. The transparent hash
// lets a known text be found without making a string of it.
AnimationName::AnimationName(std::string_view text)
{
    struct Hash : std::hash<std::string_view>
    {
        using is_transparent = void;
    };
    static std::unordered_set<std::string, Hash, std::equal_to<>> known; // Its texts never move.
    const auto found = known.find(text);
    this->text = found != known.end() ? &*found : &*known.emplace(text).first;
}

// Made when first asked for and then kept, so changes to the controller after that have no effect
// on the plan.
const std::shared_ptr<const AnimationPlan>& AnimationController::Plan() const
{
    if (!plan)
        plan = std::make_shared<AnimationPlan>(*this);
    return plan;
}

namespace {

// Blends can hold blends, and through shared pointers even themselves. At depth 9 only the clip is
// taken and the entries are left out, which ends the descent.
constexpr int deepestBlend = 8;

/// How a value of a component is read and written by name.
struct Access
{
    const ValueType* type = nullptr;
    const Field* field = nullptr;
    const Property* property = nullptr;
    // Null if no operation fits; then there is a field, as Find returns nothing when both are
    // missing.
    const Operation* write = nullptr;
};

// "intensity" is the field in memory, and `Intensity(value)`, where there is one, the way to write it.
Access Find(const TypeInfo& component, const std::string& name)
{
    if (name.empty())
        return {};
    std::string operation = name;
    // The detour over unsigned char is needed because toupper is undefined for negative values.
    operation[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
    Access access{nullptr, component.FindField(name), component.FindProperty(operation), nullptr};
    if (access.field)
        access.type = access.field->value;
    else if (access.property)
        access.type = access.property->value;
    // The first operation with that name counts whose argument has the very type of the value. The
    // test for an argument matters: without it, an operation that takes none would match a value
    // of unknown type.
    for (const Operation& candidate : component.operations)
        if (!access.write && candidate.name == operation && candidate.argument &&
            candidate.argument == access.type)
            access.write = &candidate;
    // A property that has neither a field nor an operation to write it is as good as unknown.
    return access.field || access.write ? access : Access{};
}

const TypeInfo* FindComponent(const std::string& name)
{
    const TypeInfo* type = Types::Find(name);
    // Types that aren't components count as unknown too.
    return type && type->Is(TypeOf<Component>()) ? type : nullptr;
}

/// "color.r" is number 0 of color; without a point the number is -1.
struct Part
{
    explicit Part(const std::string& text)
    {
        // The last point divides, so "a.b.x" is part 0 of "a.b".
        const size_t point = text.rfind('.');
        name = text.substr(0, point);
        // Just one letter may follow the point. The name is cut off in any case, but the number
        // stays -1.
        if (point == std::string::npos || point + 2 != text.size())
            return;
        // The two sets share no letter, so at most one of them sets the number: "g" is 1, "z" is
        // 2.
        for (std::string_view letters : {"xyzw", "rgba"})
            if (const size_t place = letters.find(text.back()); place != std::string_view::npos)
                index = static_cast<int>(place);
        isColor = std::string_view("rgba").find(text.back()) != std::string_view::npos;
    }
    std::string name;
    int index = -1;
    bool isColor = false;
};

int WidthOf(const ValueType& type)
{
    // The number of lanes that a value takes in a pose. 0 means that no curve can drive it, as
    // with flags and texts.
    switch (type.kind) {
    case Kind::Float:
    case Kind::Int:
        return 1;
    case Kind::Vec2:
        return 2;
    case Kind::Vec3:
        return 3;
    case Kind::Vec4:
    case Kind::Color:
    case Kind::Rect:
        return 4;
    default:
        return 0;
    }
}

/// Which lane of a mover a curve writes; none if it moves something other than a transform.
int AnimationPlan::Mover::*LaneOf(const CurveTrack& track, const Part& part)
{
    const std::string& component = track.component;
    const bool isTransform = component.empty() || component == "Transform" || component == "RectTransform";
    // A fourth part, "w" or "a", is refused: rotations are given in degrees about three axes, not
    // as a quaternion.
    if (!isTransform || part.index < 0 || part.index > 2)
        return nullptr;
    // Collect marks the lane through this pointer to a member and Connect reads it the same way,
    // so the two can't disagree about what a track moves.
    return part.name == "position" ? &AnimationPlan::Mover::position
        : part.name == "rotation"  ? &AnimationPlan::Mover::rotation
        : part.name == "scale"     ? &AnimationPlan::Mover::scale
                                   : nullptr;
}

auto FindValue(std::vector<AnimationPlan::Value>& values, const CurveTrack& track, const Part& part)
{
    // A value without a component belongs to the material, since Collect lets no other such value
    // in.
    return std::find_if(values.begin(), values.end(), [&](const AnimationPlan::Value& value) {
        return value.path == track.path && value.name == part.name &&
            (value.component ? value.component == FindComponent(track.component)
                             : track.component == "Material");
    });
}

auto FindStep(std::vector<AnimationPlan::Step>& steps, const StepTrack& track)
{
    // Null for the object's own "active", which is stored without a component and so is found
    // again.
    const TypeInfo* component = FindComponent(track.component);
    return std::find_if(steps.begin(), steps.end(), [&](const AnimationPlan::Step& step) {
        return step.path == track.path && step.component == component && step.name == track.field;
    });
}

// Null means that the key holds another type; the place then stays as it was and the answer is
// false.
template<class T>
bool Put(const T* value, Argument& place)
{
    if (value)
        *static_cast<T*>(place.Value()) = *value;
    return value;
}

// False if the field can't hold the key's value.
bool Store(const StepTrack::Key& key, Argument& place)
{
    const AnyValue& value = key.value;
    const int* whole = value.If<int>();
    switch (place.Type()->kind) {
    case Kind::Bool:
        return Put(value.If<bool>(), place);
    case Kind::Int:
    case Kind::Unsigned:
        return Put(whole, place);
    case Kind::Float: {
        // A whole number fits a float field, so 2 is stored as 2.0. The other way round it doesn't
        // fit: an int field takes only whole numbers.
        const float number = whole ? static_cast<float>(*whole) : 0;
        return Put(whole ? &number : value.If<float>(), place);
    }
    case Kind::String:
        *static_cast<std::string*>(place.Value()) = value.ToString();
        return true;
    case Kind::Enumeration: {
        // The name goes first; a number is taken only if no value is called so.
        const EnumInfo::Value* named = place.Type()->enumeration().Find(value.ToString());
        if (!named && !whole)
            return false;
        *static_cast<int*>(place.Value()) = named ? named->value : *whole;
        return true;
    }
    case Kind::Reference: {
        EngineObject* thing = key.reference.Object();
        // The cast may give another address than the object's own, so its result is what gets
        // stored.
        void* cast = thing ? place.Type()->Type().cast(thing) : nullptr;
        if (cast)
            *static_cast<RefBase*>(place.Value()) = {cast, thing->Place(), thing->Key()};
        // A key that refers to nothing fits, and leaves the place as it was made. An object of the
        // wrong type doesn't fit.
        return cast || !thing;
    }
    default:
        return false;
    }
}

}

AnimationPlan::AnimationPlan(const AnimationController& controller)
{
    // Parameters come before the layers, which look up their indices while they are added.
    for (const auto& [name, kind, value] : controller.parameters)
        parameters.push_back({name, kind, value});
    for (const AnimationLayer& layer : controller.layers)
        Add(layer, controller);
    Finish();
}

// A plan without layers and parameters, in which the clip is number 0.
AnimationPlan::AnimationPlan(AnimationClip& clip)
{
    Add(&clip);
    Finish();
}

void AnimationPlan::Finish()
{
    // All clips must be collected before lanes are given, and lanes given before any clip is
    // connected: a later clip may move something new, and rotations of every clip go before the
    // rest.
    for (const Clip& clip : clips)
        Collect(*clip.clip);
    GiveLanes();
    for (Clip& clip : clips)
        Connect(clip);
}

// -1 if there is none. The search compares pointers, not texts.
int AnimationPlan::ParameterIndex(AnimationName name) const
{
    for (size_t i = 0; i < parameters.size(); ++i)
        if (parameters[i].name == name)
            return static_cast<int>(i);
    return -1;
}

int AnimationPlan::Add(AnimationClip* clip)
{
    if (!clip)
        return -1;
    // A clip used by several states or blends is kept once, and all of them share its index.
    for (size_t i = 0; i < clips.size(); ++i)
        if (clips[i].clip == clip)
            return static_cast<int>(i);
    clips.emplace_back().clip = clip;
    return static_cast<int>(clips.size()) - 1;
}

AnimationPlan::Motion AnimationPlan::MotionOf(AnimationClip* clip, const ClipBlend* blend, int depth)
{
    Motion motion;
    motion.clip = Add(clip);
    // With no blend the motion is the clip alone, or index -1 if there is no clip either.
    if (!blend || depth > deepestBlend)
        return motion;
    motion.parameter = ParameterIndex(blend->parameter);
    for (const ClipBlendEntry& entry : blend->entries)
        motion.entries.push_back({entry.at, MotionOf(entry.clip, entry.blend.get(), depth + 1)});
    // Entries may be written in any order. Those at the same value keep the order of the file.
    std::stable_sort(motion.entries.begin(), motion.entries.end(),
        [](const Motion::Entry& a, const Motion::Entry& b) { return a.at < b.at; });
    return motion;
}

void AnimationPlan::Add(const AnimationLayer& from, const AnimationController& controller)
{
    // A weight parameter of -1 stands for the fixed weight.
    Layer layer{from.name, from.weight, -1, from.additive, {}, {}};
    if (!from.weightParameter.empty())
        layer.weightParameter = ParameterIndex(from.weightParameter);
    // The states keep their order, so the indices that the search below finds in the source are
    // good for the layer too. Beside its short name each state has a full one, such as
    // "Base.Walk".
    for (const AnimationState& state : from.states)
        layer.states.push_back({state.name, from.name + "." + state.name,
            MotionOf(state.clip, state.blend.get()), state.speed, state.behaviours});
    auto find = [&](const std::string& name) {
        for (size_t i = 0; i < from.states.size(); ++i)
            if (from.states[i].name == name)
                return static_cast<int>(i);
        return -1;
    };
    for (const AnimationTransition& transition : from.transitions) {
        const int start = find(transition.from), end = find(transition.to);
        // An empty start means any state and is kept as -1. A start that is named but not found
        // would also give -1, so it has to be refused here, or it would lead away from every
        // state.
        if (end < 0 || (start < 0 && !transition.from.empty())) {
            Log::Error(&controller,
                "a transition in layer {0} goes from \"{1}\" to \"{2}\", which aren't both states", from.name,
                transition.from, transition.to);
            continue;
        }
        Transition& made = layer.transitions.emplace_back();
        made = {start, end, transition.userName, transition.seconds, transition.exitTime, {}};
        for (const TransitionCondition& condition : transition.conditions) {
            const int parameter = ParameterIndex(condition.parameter);
            if (parameter < 0)
                Log::Error(
                    &controller, "a transition asks for {0}, which is no parameter", condition.parameter);
            made.conditions.push_back({parameter, condition.test, condition.value});
        }
    }
    layers.push_back(std::move(layer));
}

// Collect has asked for every path that Connect asks for later, so no mover is added once the
// lanes are given.
AnimationPlan::Mover& AnimationPlan::MoverOf(const std::string& path)
{
    for (Mover& mover : movers)
        if (mover.path == path)
            return mover;
    movers.emplace_back().path = path;
    return movers.back();
}

// Finds out what is moved; where it lies in the pose is known only when all clips have been seen.
void AnimationPlan::Collect(const AnimationClip& clip)
{
    for (const BoneTrack& track : clip.bones) {
        Mover& mover = MoverOf(track.path);
        // Only a mark for now; GiveLanes puts the true place there.
        if (!track.rotations.empty())
            mover.rotation = wanted;
        if (!track.positions.empty()) {
            mover.position = wanted;
            // Axes 0 to 2 are those of the position, 3 to 5 those of the scale. Bones bring whole
            // vectors, so all three are set.
            std::fill_n(mover.axes.begin(), 3, true);
        }
        if (!track.scales.empty()) {
            mover.scale = wanted;
            std::fill_n(mover.axes.begin() + 3, 3, true);
        }
    }
    for (const CurveTrack& track : clip.curves)
        Collect(clip, track);
    for (const StepTrack& track : clip.steps)
        Collect(clip, track);
}

void AnimationPlan::Collect(const AnimationClip& clip, const CurveTrack& track)
{
    const Part part(track.field);
    if (const auto lane = LaneOf(track, part)) {
        Mover& mover = MoverOf(track.path);
        mover.*lane = wanted;
        // "scale.y" sets axis 3 + 1 = 4. Rotations have no such flags, as they are kept as whole
        // quaternions.
        if (lane != &Mover::rotation)
            mover.axes[(lane == &Mover::scale ? 3 : 0) + part.index] = true;
        return;
    }
    auto known = FindValue(values, track, part);
    if (known == values.end()) {
        Value value{track.path, nullptr, part.name, nullptr, nullptr, nullptr, nullptr, wanted, 0};
        if (track.component == "Material") {
            // No type is known by name for a material, so the track's spelling tells: no part is a
            // number, "r" a colour, "x" a vector.
            value.type = part.index < 0 ? &valueType<float>
                : part.isColor          ? &valueType<Color>
                                        : &valueType<Vec4>;
        } else if ((value.component = FindComponent(track.component))) {
            const Access access = Find(*value.component, part.name);
            value.type = access.type;
            value.field = access.field;
            value.property = access.property;
            value.write = access.write;
        }
        value.width = value.type ? WidthOf(*value.type) : 0;
        // Refuses a part beyond the width, such as "z" of a Vec2, where 2 <= 2. The second test
        // refuses a whole colour without a part, and a plain number with one. An unknown field has
        // width 0 and fails the first test.
        if (value.width <= std::max(part.index, 0) || (value.width > 1) != (part.index >= 0)) {
            Log::Error(&clip, "has a curve for {0} {1}, which is no number", track.component, track.field);
            return;
        }
        known = values.insert(values.end(), value);
    }
    // Parts that no curve drives stay unmarked, although the whole value has lanes.
    known->parts[std::max(part.index, 0)] = true;
}

void AnimationPlan::Collect(const AnimationClip& clip, const StepTrack& track)
{
    // Several clips may switch the same field; they share the step that the first of them made.
    if (FindStep(steps, track) != steps.end())
        return;
    const bool isActive = track.component.empty() && track.field == "active";
    const TypeInfo* component = FindComponent(track.component);
    const Access access = component ? Find(*component, track.field) : Access{&valueType<bool>};
    // Steps need a field in memory. A property alone, which is enough for a curve if it can be
    // written, isn't enough here.
    if (!isActive && (!component || !access.field)) {
        Log::Error(&clip, "has steps for {0} {1}, which doesn't exist", track.component, track.field);
        return;
    }
    steps.push_back({track.path, component, track.field, access.type, access.field, access.write});
}

// Rotations come first, side by side.
void AnimationPlan::GiveLanes()
{
    // Four lanes each. With two turning movers and one that only shifts, the rotations take 0 to 3
    // and 4 to 7, and the position 8 to 10.
    for (Mover& mover : movers)
        if (mover.rotation == wanted) {
            mover.rotation = lanes;
            lanes += 4;
            ++rotations;
        }
    auto give = [this](int& lane, int width) {
        // What no clip moves was never marked and gets no room.
        if (lane != wanted)
            return;
        lane = lanes;
        lanes += width;
    };
    for (Mover& mover : movers) {
        give(mover.position, 3);
        give(mover.scale, 3);
    }
    for (Value& value : values)
        give(value.lane, value.width);
}

void AnimationPlan::Connect(Clip& clip)
{
    const AnimationClip& from = *clip.clip;
    for (const ClipEvent& event : from.events)
        clip.events.push_back(&event);
    // Events at the same time keep the order of the file. The list points into the clip, whose
    // events must therefore stay as they are.
    std::stable_sort(clip.events.begin(), clip.events.end(),
        [](const ClipEvent* a, const ClipEvent* b) { return a->time < b->time; });
    for (const BoneTrack& track : from.bones) {
        const Mover& mover = MoverOf(track.path);
        // The mover may have a lane because of another clip, so an empty list is marked with -1
        // here, or Sample would read from it.
        clip.bones.push_back({&track, track.positions.empty() ? -1 : mover.position,
            track.rotations.empty() ? -1 : mover.rotation, track.scales.empty() ? -1 : mover.scale});
    }
    for (const CurveTrack& track : from.curves)
        Connect(clip, track);
    for (const StepTrack& track : from.steps)
        Connect(clip, track);
}

void AnimationPlan::Connect(Clip& clip, const CurveTrack& track)
{
    const Part part(track.field);
    const int index = std::max(part.index, 0);
    const auto moved = LaneOf(track, part);
    if (!moved) {
        // Values that Collect refused aren't found, and their curves are passed over; the error
        // was logged there. If a colour begins at lane 11, its "g" writes to 12.
        if (const auto value = FindValue(values, track, part); value != values.end())
            clip.numbers.push_back({&track.curve, value->lane + index});
        return;
    }
    const int lane = MoverOf(track.path).*moved;
    if (moved != &Mover::rotation) {
        clip.numbers.push_back({&track.curve, lane + index});
        return;
    }
    // The curves about x, y and z of one thing meet in one turn, since they can be made into a
    // quaternion only together.
    auto turn = std::find_if(
        clip.turns.begin(), clip.turns.end(), [lane](const Clip::Turn& known) { return known.lane == lane; });
    if (turn == clip.turns.end())
        turn = clip.turns.insert(turn, {{}, lane});
    turn->axes[index] = &track.curve;
}

void AnimationPlan::Connect(Clip& clip, const StepTrack& track)
{
    const auto step = FindStep(steps, track);
    if (step == steps.end())
        return;
    Clip::Switch made{static_cast<int>(step - steps.begin()), {}, {}};
    for (const StepTrack::Key& key : track.keys) {
        Argument value(*step->type);
        // A key that doesn't fit is left out, and the others still count.
        if (!Store(key, value)) {
            Log::Error(clip.clip.Get(), "has a step of {0} with a value that doesn't fit", track.field);
            continue;
        }
        // Taken in the order of the file. Choose searches by halving, so the keys must be sorted
        // by time there.
        made.times.push_back(key.time);
        made.values.push_back(std::move(value));
    }
    // A switch without keys is dropped, so Choose can count on at least one value.
    if (!made.times.empty())
        clip.switches.push_back(std::move(made));
}

bool AnimationPlan::Condition::Holds(const std::vector<float>& parameters) const
{
    // A condition on an unknown parameter sees 0.
    const float now = parameter < 0 ? 0 : parameters[parameter];
    switch (test) {
    case ConditionTest::True:
    case ConditionTest::Set:
        return now != 0;
    case ConditionTest::False:
        return now == 0;
    case ConditionTest::Above:
        return now > value;
    case ConditionTest::Below:
        return now < value;
    case ConditionTest::Equal:
        return now == value;
    case ConditionTest::NotEqual:
        return now != value;
    }
    return false;
}

float AnimationPlan::Clip::Seconds(double time) const
{
    // Time counts in runs of the clip. At 2.25 a looping clip of 2 seconds is at 0.5 seconds,
    // while one that doesn't loop stays at its end, at 2.
    const double share = clip->loop ? time - std::floor(time) : std::clamp(time, 0.0, 1.0);
    return static_cast<float>(share * clip->length);
}

// Writes only the lanes that this clip moves, so the pose must already hold values for the others.
void AnimationPlan::Clip::Sample(double time, Pose& pose) const
{
    if (!clip)
        return;
    const float seconds = Seconds(time);
    for (const auto& [curve, lane] : numbers)
        pose[lane] = curve->Evaluate(seconds);
    for (const auto& [axes, lane] : turns) {
        // If curves drive only some axes, the others keep the angles that the pose has now. With
        // all three there is no need to work those out.
        Vec3 degrees = axes[0] && axes[1] && axes[2] ? Vec3() : RotationAt(pose, lane).Eulers();
        for (int axis = 0; axis < 3; ++axis)
            if (axes[axis])
                degrees[axis] = axes[axis]->Evaluate(seconds);
        RotationAt(pose, lane, Quat::Euler(degrees));
    }

    // All bones have the same frames, so which two are mixed is worked out once.
    const float place = clip->length > 0 ? seconds / clip->length * static_cast<float>(clip->boneFrames) : 0;
    // With 60 frames in 2 seconds, 0.51 seconds is place 15.3: frame 15, share 0.3. At the very
    // end the frame is held at 59 and the share becomes 1, which gives the last entry, number 60.
    const int frame = std::clamp(static_cast<int>(place), 0, std::max(clip->boneFrames - 1, 0));
    const float share = place - static_cast<float>(frame);
    auto vector = [&](const std::vector<Vec3>& frames, int lane) {
        const size_t last = frames.size() - 1;
        // A single value holds throughout. In a list shorter than the others both indices stop at
        // its last entry.
        const Vec3 value = last == 0 ? frames[0]
                                     : LerpUnclamped(frames[std::min<size_t>(frame, last)],
                                           frames[std::min<size_t>(frame + 1, last)], share);
        pose[lane] = value.x;
        pose[lane + 1] = value.y;
        pose[lane + 2] = value.z;
    };
    // Bones come after the curves, so they win where both write the same lane.
    for (const auto& [track, position, rotation, scale] : bones) {
        if (position >= 0)
            vector(track->positions, position);
        if (scale >= 0)
            vector(track->scales, scale);
        if (rotation >= 0) {
            const size_t last = track->rotations.size() - 1;
            const Quat value = last == 0 ? track->rotations[0]
                                         : Lerp(track->rotations[std::min<size_t>(frame, last)],
                                               track->rotations[std::min<size_t>(frame + 1, last)], share);
            RotationAt(pose, rotation, value);
        }
    }
}

void AnimationPlan::Clip::Choose(double time, std::vector<const Argument*>& steps) const
{
    if (!clip)
        return;
    const float seconds = Seconds(time);
    for (const auto& [step, times, values] : switches) {
        // A key counts from its own moment on: with keys at 0, 1 and 2, second 1 finds next = 2
        // and takes the value at index 1. Before the first key its value holds already.
        const size_t next = std::upper_bound(times.begin(), times.end(), seconds) - times.begin();
        // Points into this clip, which must outlive the use of the steps.
        steps[step] = &values[next ? next - 1 : 0];
    }
}

// Both poses must come from the same plan, as lanes are matched by number. Share 0 leaves the
// pose, 1 makes it the other. Quaternions are blended as wholes and the rest number by number: 2
// towards 6 by 0.25 is 3.
void Mix(Pose& pose, const Pose& other, float share, int rotations)
{
    for (int i = 0; i < rotations * 4; i += 4)
        RotationAt(pose, i, Lerp(RotationAt(pose, i), RotationAt(other, i), share));
    for (size_t i = rotations * 4; i < pose.size(); ++i)
        pose[i] += (other[i] - pose[i]) * share;
}

void AddMove(Pose& pose, const Pose& start, const Pose& now, float share, int rotations)
{
    for (int i = 0; i < rotations * 4; i += 4) {
        // The turn that leads from the start to now, seen from the start. It is put on the right
        // of the pose's rotation, so it acts in the pose's own axes.
        const Quat move = RotationAt(start, i).Inverse() * RotationAt(now, i);
        RotationAt(pose, i, RotationAt(pose, i) * Lerp(Quat::Identity, move, share));
    }
    for (size_t i = rotations * 4; i < pose.size(); ++i)
        pose[i] += (now[i] - start[i]) * share;
}

}
