/*
 * Turns the touching pairs of a physics step into the hooks for contacts that begin, last and end.
 * Step() gathers them through Note(), sorts and merges them by key, and Compare() sets them
 * against `pairs`, the list of the step before, which it then replaces. Only `pairs` lasts from
 * step to step; the other lists are cleared and filled anew. Hooks run last, when the lists are
 * settled, since they may destroy or switch off what the pairs refer to.
 */
#include "engine/physics/collision/Contacts.h"
#include "engine/frame/Activation.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/collision/ColliderTree.h"
#include "engine/physics/collision/Pairs.h"
#include "engine/physics/dynamics/Body.h"
#include "engine/physics/dynamics/World.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

// Two bounds keep a contact from flickering: a gap of 0.003 is too wide to begin one but keeps an
// old one.
constexpr float beginsAt = 0.001f, endsAbove = 0.005f;

/// One of two touching colliders, and where its news go.
struct Side
{
    Ref<Collider> collider;
    Ref<SceneObject> object, listener;
    Ref<Rigidbody> body;
    uint32_t stay = 0; ///< Changes when it is switched off and on, or gets another layer.
};

struct Pair
{
    Side a, b;
    Vec3 velocity, impulse; ///< As a feels them.
    std::array<Contact::Point, 4> onA, onB;
    int count = 0;

    // Note() puts the lower id into `a`, so two colliders give the same key whichever way they
    // arrive.
    uint64_t Key() const { return uint64_t(a.collider.Identity()) << 32 | b.collider.Identity(); }
    bool operator<(const Pair& other) const { return Key() < other.Key(); }
};

// Sorted by the ids of both colliders. Only pairs of which somebody hears are kept.
std::vector<Pair> pairs, now, found, ended, began, lasting;
ResetAtStart reset{[] { pairs.clear(); }};

// The body's object hears for every collider of the body.
SceneObject* ListenerOf(const Collider& collider)
{
    return collider.known.body ? collider.known.body->owner.object : collider.object;
}

bool Listens(const Collider& collider)
{
    const auto& components = ListenerOf(collider)->Components();
    return std::any_of(components.begin(), components.end(),
        [](const Component* component) { return component->Type().Has(Hook::Contact); });
}

Side SideOf(Collider& collider)
{
    Side side{&collider, collider.object, ListenerOf(collider), nullptr, 0};
    if (collider.known.body)
        side.body = &collider.known.body->owner;
    // Without an entry `stay` remains 0, while the tree's numbers start at 1.
    if (const ColliderTree::Entry* entry = ColliderTree::Find(collider))
        side.stay = entry->stay;
    return side;
}

void Note(const World::Pair& touching)
{
    Collider *a = touching.a->collider, *b = touching.b->collider;
    if (!a || !b || (!Listens(*a) && !Listens(*b)))
        return;
    const bool isSwapped = a->Id() > b->Id();
    Pair pair;
    float pushed = 0;
    for (const ManifoldPoint& point : touching.points) {
        pushed += point.total;
        pair.impulse += point.normal * (point.total * touching.lightness);
        if (pair.count == 4)
            continue;
        pair.onA[pair.count] = {touching.solverBodyA.position + point.armA, -point.normal};
        pair.onB[pair.count++] = {touching.solverBodyB.position + point.armB, point.normal};
    }
    const float gap = touching.Gap();
    pair.velocity = touching.velocity;
    // The lower id goes first, and all that has a direction turns round with it.
    if (isSwapped) {
        std::swap(a, b);
        std::swap(pair.onA, pair.onB);
        pair.velocity = -pair.velocity;
        pair.impulse = -pair.impulse;
    }
    pair.a = SideOf(*a);
    pair.b = SideOf(*b);
    const auto old = std::lower_bound(pairs.begin(), pairs.end(), pair);
    const bool isOld = old != pairs.end() && old->Key() == pair.Key();
    // A push counts whatever the gap; otherwise the gap decides, with more leeway for a pair known
    // from the step before.
    if (pushed > 0 || gap <= (isOld ? endsAbove : beginsAt))
        found.push_back(pair);
}

// A hollow mesh may be touched on several sides, which are still one contact.
void MergeSides()
{
    size_t kept = 0;
    for (size_t i = 0; i < found.size(); ++i) {
        if (kept == 0 || found[kept - 1].Key() != found[i].Key()) {
            found[kept++] = found[i];
            continue;
        }
        Pair& all = found[kept - 1];
        // Equal keys are neighbours after sorting. Impulses add up, free places among the four
        // points are filled, and the velocity stays that of the first.
        all.impulse += found[i].impulse;
        for (int p = 0; p < found[i].count && all.count < 4; ++p, ++all.count) {
            all.onA[all.count] = found[i].onA[p];
            all.onB[all.count] = found[i].onB[p];
        }
    }
    found.resize(kept);
}

bool Moves(const Side& side) { return side.body && !side.body->Kinematic(); }

// A pair without a manifold may sleep, or be a little apart.
bool IsStillTogether(const Pair& pair)
{
    Collider *a = pair.a.collider, *b = pair.b.collider;
    if (!a || !b || !a->known.solid || !b->known.solid || (!Moves(pair.a) && !Moves(pair.b)) ||
        !Pairs::MayTouch(*a->known.solid, *b->known.solid))
        return false;
    const auto isAwake = [](const Collider& collider) {
        return collider.known.body && collider.known.body->isAwake;
    };
    // Two sleepers keep their contact unmeasured. A collider without a body counts as asleep, so a
    // box sleeping on a static floor stays in touch.
    return (!isAwake(*a) && !isAwake(*b)) ||
        a->WorldShape().Gap(b->WorldShape(), endsAbove).distance <= endsAbove;
}

void Compare()
{
    ended.clear();
    began.clear();
    lasting.clear();
    now.clear();
    auto old = pairs.begin();
    auto next = found.begin();
    while (old != pairs.end() || next != found.end()) {
        // Both lists are in order of their keys, so the lower key is missing from the other list.
        if (next == found.end() || (old != pairs.end() && *old < *next)) {
            const bool isSame = old->a.collider && old->b.collider &&
                SideOf(*old->a.collider).stay == old->a.stay && SideOf(*old->b.collider).stay == old->b.stay;
            if (isSame && IsStillTogether(*old)) {
                now.push_back(*old);
                lasting.push_back(*old);
            } else {
                ended.push_back(*old);
            }
            ++old;
            continue;
        }
        if (old == pairs.end() || *next < *old) {
            began.push_back(*next);
        } else if (old->a.stay == next->a.stay && old->b.stay == next->b.stay) {
            lasting.push_back(*next);
            ++old;
        } else {
            // The same colliders, but at least one has another `stay`: the old contact ends and a
            // new one begins.
            ended.push_back(*old++);
            began.push_back(*next);
        }
        // Keys are taken in rising order, so `now` comes out sorted, as the next Note() and
        // Compare() need.
        now.push_back(*next++);
    }
    pairs.swap(now);
}

using ContactHook = void (Component::*)(const Contact&);

void Tell(const Side& own, const Contact& contact, ContactHook hook)
{
    const auto isActive = [](const Ref<Collider>& collider) {
        return collider && collider->EnabledAndActive();
    };
    // An end is told even if a collider is gone or switched off.
    const bool isEnd = hook == &Component::OnContactExit;
    for (size_t i = 0; own.listener && own.listener->ActiveInHierarchy(); ++i) {
        // Fetched anew each time round and walked by index, as a hook may change the list.
        const auto& components = own.listener->Components();
        if (i >= components.size())
            return;
        // Hooks before this one may have switched off or destroyed either.
        if (!isEnd && (!isActive(contact.own) || !isActive(contact.other)))
            return;
        if (components[i]->Type().Has(Hook::Contact))
            Guarded(*components[i], [&](Component& listener) { (listener.*hook)(contact); });
    }
}

void Tell(const Pair& pair, ContactHook hook)
{
    const size_t count = pair.count;
    // Side a gets `onB`, whose normals go the way of the impulse it feels; for b both are turned.
    Tell(pair.a,
        {pair.a.collider, pair.b.collider, pair.b.object, pair.b.body, -pair.velocity, pair.impulse,
            {pair.onB.data(), count}},
        hook);
    Tell(pair.b,
        {pair.b.collider, pair.a.collider, pair.a.object, pair.a.body, pair.velocity, -pair.impulse,
            {pair.onA.data(), count}},
        hook);
}

// Two objects of several colliders part only once.
bool AreStillTouching(const Pair& gone)
{
    return std::any_of(pairs.begin(), pairs.end(), [&](const Pair& pair) {
        const auto is = [](const Ref<SceneObject>& a, const Ref<SceneObject>& b) { return Same(a, b); };
        // `pairs` is already the new list, so a pair that ended and began again is in it and must
        // not silence its own end. Both orders are tried, as a and b follow the ids of colliders,
        // not of listeners.
        return pair.Key() != gone.Key() &&
            ((is(pair.a.listener, gone.a.listener) && is(pair.b.listener, gone.b.listener)) ||
                (is(pair.a.listener, gone.b.listener) && is(pair.b.listener, gone.a.listener)));
    });
}

}

void Contacts::Step()
{
    found.clear();
    // Must run while `pairs` still holds the last step, as Note() looks there for old contacts.
    World::EachPair(Note);
    std::sort(found.begin(), found.end());
    MergeSides();
    Compare();
    // Ends come first, so a pair that ended and began again hears of both in that order.
    for (const Pair& pair : ended)
        if (!AreStillTouching(pair))
            Tell(pair, &Component::OnContactExit);
    for (const Pair& pair : began)
        Tell(pair, &Component::OnContactEnter);
    for (const Pair& pair : lasting)
        Tell(pair, &Component::OnContactStay);
}

}
