/*
 * Keeps lists of event handlers and carries out bound calls, converting an argument where the
 * receiver wants another type. Fit scores how well a type suits a wanted one, and Convert does the
 * conversion for pairs that Fit accepts. RaiseCalls goes through the calls of an event and sends
 * each living target through Call, which passes the value on or converts it in a buffer of its
 * own. Values travel as untyped pointers, so each must come with the ValueType that describes it.
 */
#include "engine/types/BoundEvent.h"
#include "engine/types/RingGuard.h"

namespace engine {

using Kind = ValueType::Kind;

void EventHandlers::Add(EventHandler handler)
{
    // A list that others hold too is copied before it changes, so they go on seeing it as it was.
    if (!list)
        list = std::make_shared<List>();
    else if (list.use_count() > 1)
        list = std::make_shared<List>(*list);
    // Dead handlers are dropped only here, so a list that gets no additions keeps them.
    std::erase_if(*list, [](const EventHandler& other) { return !other.IsAlive(); });
    list->push_back(std::move(handler));
}

void EventHandlers::Remove(const EventHandler& handler)
{
    if (!list)
        return;
    // Searches from the back, so of equal handlers the one added last goes, and only that one.
    auto place = std::find(list->rbegin(), list->rend(), handler);
    if (place == list->rend())
        return;
    // An index outlives the copy below, where an iterator would still point into the old list.
    // With three handlers and a match at the very back it is 3 - 0 - 1 = 2.
    const auto index = list->rend() - place - 1;
    if (list.use_count() > 1)
        list = std::make_shared<List>(*list);
    list->erase(list->begin() + index);
}

bool EventHandlers::HasLiving() const
{
    return list && std::any_of(list->begin(), list->end(), [](const EventHandler& handler) {
        return handler.IsAlive();
    });
}

// The deleter keeps a reference to the type, so the type must outlive the value. It has to destroy
// the value before freeing the memory, which came raw from operator new.
Argument::Argument(const ValueType& type)
    : type(&type), value(::operator new(type.size), [&type](void* place) {
          type.destruct(place);
          ::operator delete(place);
      })
{
    type.construct(value.get());
}

// An interface is further away than any base class.
constexpr int same = 100, asInterface = 2, asAny = 1, asNumber = 3;

// Zero means that the value doesn't fit; otherwise a higher score is a closer fit. For classes
// each further ancestor costs one: a class with five ancestors given where one with three is
// wanted scores 98.
int Fit(const ValueType& from, const void* value, const ValueType& to)
{
    if (&from == &to)
        return same;
    if (to.kind == Kind::AnyValue)
        return asAny;
    if (from.kind == Kind::AnyValue && to.kind == Kind::AnyReference)
        return asAny;
    if (from.kind == Kind::Int && to.kind == Kind::Float)
        return asNumber;
    if (from.kind != Kind::Reference)
        return 0;
    if (to.kind == Kind::AnyReference)
        return asAny;
    if (to.kind != Kind::Reference)
        return 0;
    // What the object really is counts, or without one what the reference may hold.
    const auto* reference = static_cast<const RefBase*>(value);
    const TypeInfo& wanted = to.Type();
    // An empty or dead reference fits every reference type, but scores only as an interface where
    // its declared type isn't the wanted one.
    if (!reference || !reference->IsAlive())
        return from.Type().Is(wanted)
            ? same - static_cast<int>(from.Type().ancestors.size() - wanted.ancestors.size())
            : asInterface;
    EngineObject* thing = ObjectOf(*reference, from.Type());
    // An interface can't be judged by ancestors, so the cast itself is tried on the object.
    if (!wanted.isObject)
        return wanted.cast && wanted.cast(thing) ? asInterface : 0;
    const TypeInfo& is = thing->Type();
    return is.Is(wanted) ? same - static_cast<int>(is.ancestors.size() - wanted.ancestors.size()) : 0;
}

EngineObject* ObjectOf(const RefBase& reference, const TypeInfo& type)
{
    if (!reference.IsAlive())
        return nullptr;
    // A reference to an object type holds the EngineObject pointer itself; for an interface,
    // `back` finds the object from the interface pointer.
    return type.isObject ? static_cast<EngineObject*>(reference.thing) : type.back(reference.thing);
}

// `place` must already hold a constructed value of the wanted type, and Fit must have accepted the
// pair: the float branch reads an int without looking at the source kind. Where nothing can be
// converted, the place keeps what it held.
void Convert(const ValueType& from, const void* value, const ValueType& to, void* place)
{
    if (&from == &to) {
        to.assign(place, value);
    } else if (to.kind == Kind::Float) {
        *static_cast<float*>(place) = static_cast<float>(*static_cast<const int*>(value));
    } else if (from.kind == Kind::AnyValue) {
        // An AnyValue that holds no AnyRef leaves the place as it is.
        if (const AnyRef* thing = static_cast<const AnyValue*>(value)->If<AnyRef>())
            *static_cast<AnyRef*>(place) = *thing;
    } else if (from.kind == Kind::Reference) {
        // A dead reference gives null here, which becomes an AnyRef to nothing or leaves a typed
        // reference unchanged.
        EngineObject* thing = ObjectOf(*static_cast<const RefBase*>(value), from.Type());
        if (to.kind == Kind::AnyValue)
            *static_cast<AnyValue*>(place) = AnyRef(thing);
        else if (to.kind == Kind::AnyReference)
            *static_cast<AnyRef*>(place) = AnyRef(thing);
        else if (void* cast = thing ? to.Type().cast(thing) : nullptr)
            *static_cast<RefBase*>(place) = {cast, thing->Place(), thing->Key()};
    } else if (to.kind == Kind::AnyValue) {
        auto& any = *static_cast<AnyValue*>(place);
        switch (from.kind) {
        case Kind::Bool:
            any = *static_cast<const bool*>(value);
            break;
        case Kind::Int:
        // An enumeration is read as an int and arrives as a plain number.
        case Kind::Enumeration:
            any = *static_cast<const int*>(value);
            break;
        case Kind::Float:
            any = *static_cast<const float*>(value);
            break;
        case Kind::String:
            any = *static_cast<const std::string*>(value);
            break;
        case Kind::Vec3:
            any = *static_cast<const Vec3*>(value);
            break;
        case Kind::Color:
            any = *static_cast<const Color*>(value);
            break;
        case Kind::AnyReference:
            any = *static_cast<const AnyRef*>(value);
            break;
        default:
            break;
        }
    }
}

void Call(EngineObject& target, const Operation& operation, const ValueType* type, const void* value)
{
    // An operation that takes an argument also gets null when no type came with the call.
    if (!operation.argument || !type) {
        operation.call(&target, nullptr);
        return;
    }
    // The same type needs no copy: the operation gets the caller's own value.
    if (type == operation.argument) {
        operation.call(&target, const_cast<void*>(value));
        return;
    }
    alignas(std::max_align_t) std::byte place[128];
    const ValueType& wanted = *operation.argument;
    // Checked before anything is constructed, so the throw leaves nothing to destroy.
    if (wanted.size > sizeof(place))
        throw std::logic_error("an argument is too large to be converted");
    wanted.construct(place);
    // Set up only after the construction, it destroys the converted value even if the conversion
    // or the call throws. The operation mustn't keep a pointer to that value.
    struct Guard
    {
        const ValueType& type;
        void* place;
        ~Guard() { type.destruct(place); }
    } guard{wanted, place};
    Convert(*type, value, wanted, place);
    operation.call(&target, place);
}

// Only reports; the stopping is done by whoever asks IsCut.
void RingGuard::Tell(const EngineObject* owner)
{
    Log::Error(owner, "This sets itself off again and again, and was stopped.");
}

// What is called may change the list, so each call is held while it runs.
void BoundEventBase::RaiseCalls(const ValueType* type, const void* argument) const
{
    // The size is read anew each round, so calls appended meanwhile run too.
    for (size_t i = 0; i < calls.size(); ++i) {
        const BoundCall call = calls[i];
        EngineObject* target = call.target;
        if (!target || !call.operation)
            continue;
        const RingGuard ring(target);
        // Ends the whole raise, not just this one call.
        if (ring.IsCut())
            return;
        // Caught for each call on its own, so one that fails doesn't keep the later ones from
        // running.
        try {
            if (call.passesArgument)
                Call(*target, *call.operation, type, argument);
            else
                Call(*target, *call.operation, call.constant.Type(), call.constant.Value());
        } catch (...) {
            Log::CaughtException(target);
        }
    }
}

}
