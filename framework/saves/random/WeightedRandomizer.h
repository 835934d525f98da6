/*
 * Draws from a list of entries, each with a plain weight and one lowered by past choices. Adding
 * an element sets up both; a draw takes a random number up to the total and walks the entries
 * until their running sum reaches it. With a memory, `BeginDraw` first starts a new round if the
 * old one is over, and `Remember` then notes the choice and lowers its weight. Questions about
 * weights and chances use the plain ones.
 */
#pragma once
#include "framework/saves/random/WeightedRandomizerMemory.h"

namespace framework {

/// Something to draw, as designers write it.
template<class T>
struct WeightedElement
{
    T element{};
    float weight = 1;
    std::string identifier; ///< For the memory; empty for one made of the element.

    // Two elements with the same identifier share their past: drawing one also counts against the
    // other when weights are worked out anew.
    std::string Identifier() const
    {
        return identifier.empty() ? WeightedRandomizerMemory::AutoMemoryIdentifier(element) : identifier;
    }
    std::string ToString() const
    {
        if (identifier.empty())
            return Strings::Format("[{0}] {1}", element, weight);
        return Strings::Format("[{0}] {1}, identifier = {2}", element, weight, identifier);
    }

    DESCRIBE(WeightedElement, void, (element, weight, identifier))
};

/// Draws elements at random, the heavier the more often. With a memory, whatever was drawn is unlikely to
/// come again before all others have had their turn.
template<class T>
class WeightedRandomizer
{
    using Settings = WeightedRandomizerMemorySettings;

public:
    explicit WeightedRandomizer(Settings memorySettings = {}) : settings(std::move(memorySettings)) {}
    template<class Elements>
    explicit WeightedRandomizer(const Elements& elements, Settings memorySettings = {})
        : WeightedRandomizer(std::move(memorySettings))
    {
        AddRange(elements);
    }

    /// A list of weighted elements, or of plain ones that weigh the same.
    template<class Elements>
    void AddRange(const Elements& added, float weightPerElement = 1)
    {
        // Elements with an `Identifier()` bring their own weight, and `weightPerElement` is
        // ignored for them.
        for (const auto& one : added)
            if constexpr (requires { one.Identifier(); })
                Add(one);
            else
                Add(one, weightPerElement);
    }
    void Add(const WeightedElement<T>& added) { Add(added.element, added.weight, added.Identifier()); }
    /// An element that is there already becomes heavier.
    void Add(const T& element, float weight, std::string identifier = {})
    {
        float memoryWeight = weight;
        if (settings.UseMemory()) {
            if (identifier.empty())
                identifier = WeightedRandomizerMemory::AutoMemoryIdentifier(element);
            // The memory may hold choices from before this element was added, and each of them
            // counts. With weight 10, a scale of 0.5 and two past choices, the memory weight goes
            // from 10 to 5 to 2.5.
            for (const std::string& past : Memory().pastChoiceIdentifiers)
                if (past == identifier)
                    memoryWeight *= settings.pastChoiceWeightScale;
        }
        Entry* entry = Find(element);
        // A new entry starts at zero, so the sums below serve new and known elements alike: adding
        // 3 and later 2 gives 5. The pointer is good only until the list next grows or shrinks.
        if (!entry)
            entry = &entries.emplace_back(Entry{element, 0, 0, {}});
        entry->weight += weight;
        entry->memoryWeight += memoryWeight;
        // The last identifier given wins. Without a memory it may be empty, as nothing reads it
        // then.
        entry->identifier = std::move(identifier);
    }
    void SetWeightOf(const T& element, float weight)
    {
        Entry* entry = Find(element);
        if (!entry) {
            Log::Warning({}, "Element {0} is not added yet!", element);
            return;
        }
        // Both weights are cleared because `Add` sums up. The entry stays in its place, and with a
        // memory its past choices are applied to the new weight.
        entry->weight = entry->memoryWeight = 0;
        Add(element, weight, settings.UseMemory() ? entry->identifier : "");
    }
    void Remove(const T& element)
    {
        // The distance from the start of the storage turns the pointer into an index. The others
        // keep their order.
        if (Entry* entry = Find(element))
            entries.erase(entries.begin() + (entry - entries.data()));
        else
            Log::Warning({}, "Cannot find element to remove: {0}", element);
    }

    /// None if there are no elements.
    T GetRandomElement()
    {
        if (entries.empty())
            return {};
        // `BeginDraw` has to run before the total is taken, since it may reset the memory weights.
        // It also relies on the list not being empty, which was tested above.
        const bool useMemory = settings.UseMemory();
        if (useMemory)
            BeginDraw();
        const auto weight = useMemory ? &Entry::memoryWeight : &Entry::weight;
        const float drawn = Random::Range(0.0f, Total(weight));
        float sum = 0;
        // With weights 1 and 3 the total is 4. A drawn 2.5 is above the first sum, 1, but not
        // above the second, 4, so the second entry is chosen. A number equal to the total still
        // falls to an entry because of `<=`.
        for (Entry& entry : entries) {
            sum += entry.*weight;
            if (drawn <= sum) {
                if (useMemory)
                    Remember(entry);
                return entry.element;
            }
        }
        return {};
    }

    float GetWeightOf(const T& element) const
    {
        const Entry* entry = Find(element);
        return entry ? entry->weight : 0;
    }
    /// How likely it is drawn, without regard to the memory.
    float GetPossibilityOf(const T& element) const
    {
        // Guards against dividing by zero when the list is empty or all weights are zero.
        const float total = TotalWeight();
        return total > 0 ? GetWeightOf(element) / total : 0;
    }
    std::pair<T, float> GetKeyValuePairAt(int index) const
    {
        if (index < 0 || index >= Count())
            return {};
        return {entries[index].element, entries[index].weight};
    }
    float TotalWeight() const { return Total(&Entry::weight); }
    // Of several equally heavy elements, the one added first. An empty list gives a default value.
    T MaxWeightElement() const
    {
        const auto most = std::max_element(entries.begin(), entries.end(),
            [](const Entry& a, const Entry& b) { return a.weight < b.weight; });
        return most == entries.end() ? T() : most->element;
    }
    int Count() const { return static_cast<int>(entries.size()); }
    // Fetched at the first need and then held, so a randomizer that uses no memory never asks the
    // storage for one.
    WeightedRandomizerMemory& Memory()
    {
        if (!memory)
            memory = WeightedRandomizerMemoryStorage::GetMemory(settings);
        return *memory;
    }

    std::string ToString() const
    {
        // The percentages come from the plain weights: 1 and 3 show as 25 and 75, whatever was
        // drawn lately.
        std::string text = "[Randomizer]";
        for (const Entry& entry : entries)
            text += Strings::Format("\n{0:0.0} %\t{1:0.00}\t{2}", GetPossibilityOf(entry.element) * 100,
                entry.weight, WeightedRandomizerMemory::AutoMemoryIdentifier(entry.element));
        return text;
    }

private:
    struct Entry
    {
        T element;
        float weight = 0;
        // What draws use when there is a memory. It equals `weight` until a past choice scales it.
        float memoryWeight = 0;
        std::string identifier;
    };

    const Entry* Find(const T& element) const
    {
        for (const Entry& entry : entries)
            if (entry.element == element)
                return &entry;
        return nullptr;
    }
    // Casts to const to reach the overload above, which would otherwise be this one again; the
    // result may be changed because this object isn't const.
    Entry* Find(const T& element)
    {
        return const_cast<Entry*>(const_cast<const WeightedRandomizer*>(this)->Find(element));
    }
    float Total(float Entry::*weight) const
    {
        float total = 0;
        for (const Entry& entry : entries)
            total += entry.*weight;
        return total;
    }

    /// Once all had their turn, only the last choice is still avoided.
    void BeginDraw()
    {
        std::vector<std::string>& past = Memory().pastChoiceIdentifiers;
        if (settings.logInfo)
            Log::Info({}, "WRND Memory ({0}) past choice count = {1}, Identifiers = {2}", settings.memoryKey,
                past.size(), past);
        // With three entries, the fourth draw finds three past choices and keeps only the last. If
        // that was an entry of weight 6 and the scale is 0.5, it enters the new round with 3 and
        // the others with their full weight. As there is at least one entry, `past` has at least
        // one item here, and `back()` is valid.
        if (past.size() >= entries.size()) {
            const size_t count = past.size();
            past.erase(past.begin(), past.end() - 1);
            // Set afresh from `weight` and not multiplied, which undoes all reductions of the past
            // round.
            for (Entry& entry : entries)
                entry.memoryWeight =
                    entry.weight * (entry.identifier == past.back() ? settings.pastChoiceWeightScale : 1);
            if (settings.logInfo)
                Log::Info({},
                    "WRND Memory ({0}) past choices count ({1}) >= elements count ({2}). Keep the last "
                    "choice [{3}] and remove the others. Reset weights.",
                    settings.memoryKey, count, entries.size(), past.back());
        }
        if (!settings.logInfo)
            return;
        std::string weights;
        for (const Entry& entry : entries)
            weights += Strings::Format("[{0}] {1}, ", entry.element, entry.memoryWeight);
        Log::Info({}, "WRND Memory ({0}) modified element-weights: {1}", settings.memoryKey, weights);
    }
    void Remember(Entry& entry)
    {
        if (settings.logInfo)
            Log::Info({}, "Choose {0} with memory-mod-weight {1}. Add identifier {2} to memory.",
                entry.element, entry.memoryWeight, entry.identifier);
        // Both steps are needed: the list serves later additions and the end of the round, the
        // scaled weight the very next draw. Chosen twice in a round, an entry is scaled twice.
        Memory().pastChoiceIdentifiers.push_back(entry.identifier);
        entry.memoryWeight *= settings.pastChoiceWeightScale;
    }
    Settings settings;
    std::vector<Entry> entries;
    // Shared with the storage it came from.
    std::shared_ptr<WeightedRandomizerMemory> memory;
};

}
