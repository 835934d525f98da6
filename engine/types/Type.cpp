/*
 * Keeps the table of described classes and answers lookups in it by name, by exact C++ type and by
 * member. Builders wait in a queue until a lookup needs them. Each class that begins copies what
 * its base has gathered, then enters itself under its names and appends its own members.
 * Operations are not copied, so the search for them walks up the bases instead.
 */
#include "engine/system/Log.h"
#include "engine/types/AnyValue.h"
#include "engine/types/BoundEvent.h"
#include <typeindex>

namespace engine {

namespace {

struct Registry
{
    std::vector<void (*)()> waiting;
    std::vector<const TypeInfo*> all;
    std::unordered_map<std::string, const TypeInfo*> byName;
    std::unordered_map<std::type_index, const TypeInfo*> exact;
};

Registry& Known()
{
    // Made at the first call, so builders can be queued from static initializers of other files,
    // whatever order those run in.
    static Registry registry;
    return registry;
}

// "game::Door::State" was spelled "Door::State": namespaces are written small and joined by points, nested
// types by "+".
std::string FullName(std::string_view compilerName)
{
    std::string name;
    size_t depth = 0;
    for (size_t i = 0; i < compilerName.size(); ++i) {
        char letter = compilerName[i];
        depth += letter == '<';
        depth -= letter == '>';
        if (letter != ':') {
            name += letter;
            continue;
        }
        // The part before the colons decides the joint: "game" starts small and gets a point,
        // "Door" gets a plus, so game::Door::State becomes game.Door+State. The extra step of i
        // skips the second colon.
        size_t begin = name.find_last_of(".+<, ") + 1;
        name += begin < name.size() && std::islower(static_cast<unsigned char>(name[begin])) ? '.' : '+';
        ++i;
    }
    return name;
}

// Every name a class goes by in files: "State", "Door.State", "game.Door.State".
template<class Visit>
void EachName(const TypeInfo& type, const Visit& visit)
{
    std::string name = type.fullName;
    std::replace(name.begin(), name.end(), '+', '.');
    size_t templated = name.find('<');
    // The search starts at '<', so points inside template arguments don't cut the name.
    for (size_t point = name.rfind('.', templated); point != std::string::npos && point > 0;
         point = name.rfind('.', point - 1))
        visit(name.substr(point + 1));
    visit(name);
}

}

void TypeSlot::Build()
{
    // A slot without its own builder relies on a waiting one to fill info.
    if (build)
        build();
    else
        Types::BuildAll();
    if (!info)
        throw std::logic_error("a class without a description is asked for, or one of the program's start");
}

void Types::Add(void (*build)()) { Known().waiting.push_back(build); }

void Types::BuildAll()
{
    Registry& known = Known();
    // The queue is emptied before its builders run, so one that queues more doesn't disturb the
    // loop, and one that looks something up doesn't start the same batch again. The outer loop
    // picks up what was added meanwhile.
    while (!known.waiting.empty())
        for (auto build : std::exchange(known.waiting, {}))
            build();
}

const TypeInfo* Types::Find(std::string_view name)
{
    BuildAll();
    auto found = Known().byName.find(std::string(name));
    // An ambiguous name is in the map with null, so it reads like an unknown one.
    return found == Known().byName.end() ? nullptr : found->second;
}

const std::vector<const TypeInfo*>& Types::All()
{
    BuildAll();
    return Known().all;
}

const TypeInfo* Types::Exact(const std::type_info& type)
{
    BuildAll();
    auto found = Known().exact.find(type);
    return found == Known().exact.end() ? nullptr : found->second;
}

void ExactType(TypeInfo& info, const std::type_info& type) { Known().exact[type] = &info; }

// The base must be fully described by now, since its lists are copied as they stand and later
// additions to it would not arrive here.
void BeginType(
    TypeInfo& info, std::string_view compilerName, std::string_view name, const TypeInfo* base, size_t size)
{
    info.name = name;
    info.fullName = FullName(compilerName);
    // The written class name lacks its template arguments: Range with the full name
    // engine.Range<float> becomes Range<float>.
    if (size_t templated = info.fullName.find('<'); templated != std::string::npos)
        info.name += info.fullName.substr(templated);
    info.size = static_cast<uint32_t>(size);
    info.base = base;
    if (base) {
        info.ancestors = base->ancestors;
        info.fields = base->fields;
        info.properties = base->properties;
        info.formerNames = base->formerNames;
        info.required = base->required;
        info.isObject = base->isObject;
    }
    info.ancestors.push_back(&info);

    Registry& known = Known();
    known.all.push_back(&info);
    EachName(info, [&](const std::string& spelled) {
        auto [place, isNew] = known.byName.try_emplace(spelled, &info);
        // The null entry stays in the map, so a third class of that name can't claim it either.
        if (!isNew)
            place->second = nullptr; // Ambiguous: only a longer name finds either.
    });
}

void AddField(TypeInfo& info, const Field& field)
{
    info.fields.push_back(field);
    // `template_` and the like: files needn't care which words C++ keeps for itself.
    if (field.name.ends_with('_'))
        info.fields.back().name.remove_suffix(1);
}
void AddOperation(TypeInfo& info, const Operation& operation) { info.operations.push_back(operation); }
void AddProperty(TypeInfo& info, const Property& property) { info.properties.push_back(property); }

const TypeInfo& TypeInfo::Exact(const void* record) const
{
    // A type without an exact function is taken as it is declared.
    const TypeInfo* found = exact ? Types::Exact(exact(record)) : this;
    if (!found)
        throw std::logic_error(
            "a record of a class that has no description stands where a " + name + " should");
    return *found;
}

const Field* TypeInfo::FindField(std::string_view name) const
{
    // Renames chain in list order: with a to b before b to c, asking for a ends at c; the other
    // way round it stops at b.
    for (const FormerName& former : formerNames)
        if (former.old == name)
            name = former.now;
    for (const Field& field : fields)
        if (field.name == name)
            return &field;
    return nullptr;
}

const Property* TypeInfo::FindProperty(std::string_view name) const
{
    // Inherited properties come first in the list, so going backwards lets a class's own one win
    // over its base's.
    for (size_t i = properties.size(); i-- > 0;)
        if (properties[i].name == name)
            return &properties[i];
    return nullptr;
}

// Without an argument the nearest operation that takes none wins at once. With one, the best fit
// among all bases wins, and a tie stays with the class nearest to this one, as a later candidate
// must be strictly better. A fit of 0 is not chosen, so the result may be null.
const Operation* TypeInfo::FindOperation(
    std::string_view name, const ValueType* argument, const void* value) const
{
    const Operation* best = nullptr;
    int bestFit = 0;
    for (const TypeInfo* type = this; type; type = type->base) {
        for (const Operation& operation : type->operations) {
            if (operation.name != name)
                continue;
            if (!argument) {
                if (!operation.argument)
                    return &operation;
                continue;
            }
            int fit = operation.argument ? Fit(*argument, value, *operation.argument) : 0;
            if (fit > bestFit) {
                best = &operation;
                bestFit = fit;
            }
        }
    }
    return best;
}

EnumInfo::EnumInfo(
    std::string_view compilerName, std::string_view spelling, std::initializer_list<Value> values)
    : compilerName(compilerName), spelling(spelling), values(values)
{
    // Compared as unsigned, negative values go last: -1, 0, 1 becomes 0, 1, -1. The stable sort
    // keeps names of equal value in declared order, so NameOf gives the first declared.
    std::stable_sort(this->values.begin(), this->values.end(), [](const Value& a, const Value& b) {
        return static_cast<unsigned>(a.value) < static_cast<unsigned>(b.value);
    });
}

std::string_view EnumInfo::NameOf(int value) const
{
    for (const Value& known : values)
        if (known.value == value)
            return known.name;
    // A value without a name, such as a combination of flags, gives an empty text.
    return {};
}

const EnumInfo::Value* EnumInfo::Find(std::string_view name) const
{
    for (const Value& known : values)
        if (known.name == name)
            return &known;
    return nullptr;
}

std::string EnumInfo::FullName() const { return engine::FullName(compilerName); }

void ThrowNone(std::string_view compilerName)
{
    throw NoneError("a reference to " + FullName(compilerName) + " is none");
}

}
