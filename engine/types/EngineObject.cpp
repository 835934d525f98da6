/*
 * Gives each engine thing its identity: a place in the table of the living, reused after
 * destruction, and a key that keeps rising for the whole process. ObjectMaker sets the type right
 * before construction and the constructor takes it. The destructor empties the entry and hands the
 * place back.
 */
#include "engine/types/EngineObject.h"
#include "engine/system/Log.h"
#include "engine/system/Reset.h"
#include "engine/types/AnyValue.h"

namespace engine {

namespace {

struct Places
{
    uint32_t lastKey = 0;
    uint32_t used = 0;
    std::vector<uint32_t> free;
};
Places places;

// Ids count from 1 again, so that a run repeats itself.
ResetAtStart resetIds{[] { ObjectMaker::BeginRun(places.lastKey); }, ResetAtStart::Late};

const bool describes = [] {
    Log::describeContext = [](const EngineObject& object) { return object.ToString(); };
    return true;
}();

}

EngineObject::EngineObject() : type(std::exchange(ObjectMaker::making, nullptr))
{
    if (!type)
        throw std::logic_error("engine things are made by Add, Create, Make or Instantiate, not by new");
    // Places count from 1, so used + 1 reaching Living::most means that the last index, most - 1,
    // is taken.
    if (places.free.empty() && places.used + 1 == Living::most)
        throw std::runtime_error("there are too many objects");
    if (places.free.empty()) {
        place = ++places.used;
    } else {
        place = places.free.back();
        places.free.pop_back();
    }
    key = ++places.lastKey;
    Living::ids[place] = key;
}

// Does nothing the second time. The place returns to the free list in the destructor, so a thing
// ended early still keeps others out of it.
void EngineObject::EndLife()
{
    if (IsAlive())
        Living::ids[place] = 0;
}

EngineObject::~EngineObject()
{
    EndLife();
    places.free.push_back(place);
}

std::string EngineObject::ToString() const { return Name() + " (" + type->name + ")"; }

EngineObject* ObjectMaker::Make(const TypeInfo& type)
{
    if (!type.create || !type.isObject)
        throw std::logic_error(type.name + " can't be made");
    making = &type;
    return static_cast<EngineObject*>(type.create());
}

std::string AnyRef::ToString() const
{
    if (const EngineObject* thing = object)
        return thing->ToString();
    // A record without a text function shows its type's name, an empty handle nothing.
    return record ? type->text ? type->text(record.get()) : type->name : std::string();
}

std::string AnyValue::ToString() const
{
    return std::visit(
        [](const auto& held) -> std::string {
            if constexpr (std::is_same_v<std::decay_t<decltype(held)>, std::monostate>)
                return {};
            else
                return ToText(held);
        },
        value);
}

}
