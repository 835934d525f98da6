/*
 * Finds the pairs of touching colliders with a trigger among them and calls the trigger hooks of
 * both sides. FindPairs keeps the last step's pairs whose sides are unchanged, searches around
 * each changed entry and merges the two sorted lists. Compare then walks the old and new pairs
 * together and sorts them into ended, began and lasting, which Step tells in that order. The lists
 * are shared by these functions, so Compare must follow each FindPairs before the hooks are
 * called.
 */
#include "engine/physics/collision/Triggers.h"
#include "engine/frame/Watchdog.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/collision/ColliderTree.h"
#include "engine/system/Log.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

using Entry = ColliderTree::Entry;

/// One of the two colliders of a pair, and who hears of the other.
struct Side
{
    int place;
    // Compared later with the entry at the same place: another value means that the pair cannot be
    // kept as it is.
    std::uint32_t stay;
    Ref<Collider> collider;
    // Held here because the exit hooks still need them when the place in the tree has changed.
    Ref<SceneObject> object, bodyObject;

    explicit Side(int place)
        : place(place),
          stay(ColliderTree::At(place).stay),
          collider(ColliderTree::At(place).collider),
          object(ColliderTree::At(place).object)
    {
        // Left empty where the body sits on the collider's own object, which would otherwise be
        // told twice.
        if (const Rigidbody* body = ColliderTree::At(place).body; body && body->object != object)
            bodyObject = body->object;
    }
    bool IsSame(const Side& later) const { return stay == later.stay && Same(collider, later.collider); }
};

struct Pair
{
    Side older, younger;

    std::uint64_t Key() const
    {
        return std::uint64_t(older.collider.Identity()) << 32 | younger.collider.Identity();
    }
    bool operator<(const Pair& other) const { return Key() < other.Key(); }
    bool IsSame(const Pair& later) const
    {
        return older.IsSame(later.older) && younger.IsSame(later.younger);
    }
};

// Sorted by the ids of both colliders. The memory of all is kept.
std::vector<Pair> pairs, before, kept, found, ended, began, lasting;
ResetAtStart forgetPairs{[] { pairs.clear(); }};

bool CanMeet(const Entry& a, const Entry& b)
{
    // Colliders of one body never meet, and two without any body do so only if both are triggers.
    if (a.body ? a.body == b.body : !b.body && !(a.isTrigger && b.isTrigger))
        return false;
    return Physics::Touch(a.layer, b.layer) && !Physics::IsIgnored(a.collider, b.collider);
}

/// For steps in which much has moved: all that the colliders of one layer and kind can meet. Where these are
/// few, as for triggers that wait only for the player, a look at each is faster than a walk through the crowd
/// in the tree.
class FewPartners
{
public:
    static constexpr size_t most = 64;

    /// None if they are many.
    const std::vector<int>* Of(const Entry& entry)
    {
        // Triggers and solids of a layer have lists of their own: layer 3 uses 6 for solids and 7
        // for triggers.
        const size_t kind = 2 * entry.layer + entry.isTrigger;
        std::vector<int>& places = lists[kind];
        if (!std::exchange(isKnown[kind], true)) {
            places.clear();
            // The scan stops at 64 places, and a list that long counts as many, so one that was
            // cut short is not used.
            for (int place = 0; place < ColliderTree::Places() && places.size() < most; ++place) {
                const Entry& other = ColliderTree::At(place);
                if (other.isPlaced && (entry.isTrigger || other.isTrigger) &&
                    Physics::Touch(entry.layer, other.layer))
                    places.push_back(place);
            }
        }
        return places.size() < most ? &places : nullptr;
    }
    void Invalidate() { isKnown = {}; }

private:
    std::array<std::vector<int>, 2 * 32> lists;
    std::array<bool, 2 * 32> isKnown{};
} fewPartners;

void FindPairsOf(int place, bool isInCrowd)
{
    const Entry& entry = ColliderTree::At(place);
    const std::vector<int>* few = isInCrowd ? fewPartners.Of(entry) : nullptr;
    if (few && few->empty())
        return;
    // Of two changed triggers at places 4 and 9, the search from 4 finds the pair and the one from
    // 9 skips it. Of a changed trigger and a changed solid, the trigger's search does.
    const auto examine = [&](int otherPlace) {
        const Entry& other = ColliderTree::At(otherPlace);
        // Where both changed and would find each other, the first one does.
        const bool isFound =
            other.isChanged && (entry.isTrigger == other.isTrigger ? otherPlace < place : !entry.isTrigger);
        if (otherPlace != place && !isFound && CanMeet(entry, other) &&
            entry.shape.IsWithin(other.shape, Shape::touch))
            found.push_back(entry.id < other.id ? Pair{Side(place), Side(otherPlace)}
                                                : Pair{Side(otherPlace), Side(place)});
        return true;
    };
    // Shapes a little apart still count as touching, so the box must reach beyond the shape or the
    // walk could miss them.
    Bounds box = entry.shape.Bounds();
    box.Grow(2 * Shape::touch);
    if (few)
        ColliderTree::EachIn(*few, box, examine);
    else
        ColliderTree::EachIn(
            entry.isTrigger ? ColliderTree::Among::All : ColliderTree::Among::Triggers, box, examine);
}

/// Looks for pairs only where something changed; all others keep their answer.
void FindPairs()
{
    const std::vector<int>& changed = ColliderTree::Changed();
    pairs.swap(before);
    kept.clear();
    found.clear();
    // What is kept stays in key order, which the merge below needs. A pair with a changed side is
    // dropped, and lasts only if the search finds it again.
    for (const Pair& pair : before) {
        const auto isUntouched = [](const Side& side) {
            const Entry& entry = ColliderTree::At(side.place);
            return entry.stay == side.stay && !entry.isChanged;
        };
        if (isUntouched(pair.older) && isUntouched(pair.younger))
            kept.push_back(pair);
    }
    fewPartners.Invalidate();
    for (int place : changed)
        if (ColliderTree::At(place).isPlaced)
            FindPairsOf(place, changed.size() > FewPartners::most);
    // Not earlier, as both the keeping and the search read the marks.
    ColliderTree::ClearChanged();
    std::sort(found.begin(), found.end());
    pairs.clear();
    std::merge(kept.begin(), kept.end(), found.begin(), found.end(), std::back_inserter(pairs));
}

void Compare()
{
    ended.clear();
    began.clear();
    lasting.clear();
    auto old = before.begin(), now = pairs.begin();
    // With pairs A and B before and B and C now, A ended, B lasts and C began.
    while (old != before.end() || now != pairs.end()) {
        if (now == pairs.end() || (old != before.end() && *old < *now)) {
            ended.push_back(*old++);
        } else if (old == before.end() || *now < *old) {
            began.push_back(*now++);
        } else if (old->IsSame(*now)) {
            lasting.push_back(*now++);
            ++old;
        } else {
            // Off and on again, or now something else: who listens begins anew.
            ended.push_back(*old++);
            began.push_back(*now++);
        }
    }
}

bool IsActive(const Ref<Collider>& collider) { return collider && collider->EnabledAndActive(); }

using TriggerHook = void (Component::*)(Collider*);

} // namespace

void Triggers::Step()
{
    FindPairs();
    Compare();

    const auto tellObject = [](const Ref<SceneObject>& object, TriggerHook hook, const auto& isMeant) {
        // A hook may add or remove components or switch the object off, so all of this is asked
        // again before each one.
        for (std::size_t i = 0; object && object->ActiveInHierarchy() && i < object->Components().size(); ++i)
        {
            Component* component = object->Components()[i];
            if (!component->Type().Has(Hook::Trigger) || !component->IsAlive())
                continue;
            if (!isMeant())
                return;
            Watchdog::Scope scope(component);
            try {
                (component->*hook)(other);
            } catch (...) {
                Log::CaughtException(component);
            }
        }
    };
    const auto tellSide = [&](const Side& own, const Side& about, TriggerHook hook, const auto& isMeant) {
        other = about.collider;
        tellObject(own.object, hook, isMeant);
        tellObject(own.bodyObject, hook, isMeant);
    };
    const auto tell = [&](const std::vector<Pair>& list, TriggerHook hook, bool isEnd) {
        for (const Pair& pair : list) {
            // Hooks may have switched off or destroyed either meanwhile.
            const auto isMeant = [&] {
                // An exit is told in any case, since being switched off or destroyed is one way
                // for a pair to end.
                return isEnd || (IsActive(pair.older.collider) && IsActive(pair.younger.collider));
            };
            tellSide(pair.older, pair.younger, hook, isMeant);
            tellSide(pair.younger, pair.older, hook, isMeant);
        }
    };
    // Exits come first, so a pair that is in both lists hears that it left before it enters anew.
    tell(ended, &Component::OnTriggerExit, true);
    tell(began, &Component::OnTriggerEnter, false);
    tell(lasting, &Component::OnTriggerStay, false);
    other = nullptr;
}

}
