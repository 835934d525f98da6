/*
 * Keeps active colliders in numbered places and their boxes in one of two trees, for solids and
 * for triggers. A collider carries its place in `known.treePlace`, with a negative number while it
 * has none. Add() claims a place and leaves shape, body and tree to Update(); Remove() frees it
 * for the next owner. All of it is static state, and Changed() gathers places until ClearChanged()
 * empties the list.
 */
#include "engine/physics/collision/ColliderTree.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/dynamics/Body.h"
#include "engine/system/Log.h"
#include <cassert>

namespace engine {

void ColliderTree::Add(Collider& collider)
{
    if (collider.known.treePlace >= 0)
        return Update(collider);
    if (free.empty()) {
        free.push_back(static_cast<int>(entries.size()));
        entries.emplace_back();
    }
    const int place = free.back();
    free.pop_back();
    collider.known.treePlace = place;
    Entry& entry = entries[place];
    entry.collider = &collider;
    entry.object = collider.object;
    entry.id = collider.Id();
    entry.stay = ++lastStay;
    entry.layer = collider.object->Layer();
    Update(collider);
}

void ColliderTree::Remove(Collider& collider)
{
    if (collider.known.treePlace < 0)
        return;
    Entry& entry = entries[collider.known.treePlace];
    assert(entry.collider == &collider);
    // This must come before the entry is emptied, as TreeOf() chooses the tree by its `isTrigger`.
    if (entry.isPlaced)
        TreeOf(entry).Remove(collider.known.treePlace);
    // Its place may stay in the list of changed ones, where the next owner then finds itself.
    const bool isChanged = entry.isChanged;
    entry = {};
    entry.isChanged = isChanged;
    free.push_back(collider.known.treePlace);
    collider.known.treePlace = -1;
}

void ColliderTree::Update(Collider& collider)
{
    if (collider.known.treePlace < 0)
        return;
    const int place = collider.known.treePlace;
    Entry& entry = entries[place];
    assert(entry.collider == &collider);
    // The flag keeps a place from being listed twice.
    if (!entry.isChanged) {
        entry.isChanged = true;
        changed.push_back(place);
    }
    entry.body = collider.known.body ? &collider.known.body->owner : nullptr;
    const Shape shape = collider.WorldShape();
    const Bounds box = shape.Bounds();
    // The old shape, box and trigger flag stay together, so the entry still fits the tree that
    // holds it.
    if (!IsFinite(box.center) || !IsFinite(box.extents)) {
        Log::Warning(
            collider.object, "a collider stays where it was, as its new place or size is not finite");
        return;
    }
    entry.shape = shape;

    if (entry.isPlaced && entry.isTrigger == collider.IsTrigger())
        return TreeOf(entry).Update(place, box);
    // `isTrigger` still has its old value here, so the box leaves the tree it was in; the new
    // `stay` makes it another thing for triggers.
    if (entry.isPlaced) {
        TreeOf(entry).Remove(place);
        entry.stay = ++lastStay;
    }
    entry.isTrigger = collider.IsTrigger();
    entry.isPlaced = true;
    TreeOf(entry).Insert(place, box);
}

const ColliderTree::Entry* ColliderTree::Find(const Collider& collider)
{
    return collider.known.treePlace < 0 ? nullptr : &entries[collider.known.treePlace];
}

const std::vector<int>& ColliderTree::Changed()
{
    // Update() doesn't look at layers, so every taken place is compared with its object's layer
    // here.
    for (std::size_t place = 0; place < entries.size(); ++place) {
        Entry& entry = entries[place];
        if (!entry.collider || entry.layer == entry.object->Layer())
            continue;
        entry.layer = entry.object->Layer();
        entry.stay = ++lastStay;
        if (!entry.isChanged)
            changed.push_back(static_cast<int>(place));
        entry.isChanged = true;
    }
    return changed;
}

void ColliderTree::ClearChanged()
{
    solid.Improve(4);
    triggers.Improve(1);
    for (int place : changed)
        entries[place].isChanged = false;
    changed.clear();
}

Bounds Collider::Bounds() const
{
    Physics::SyncTransforms();
    // A collider outside the tree has no entry and works its shape out anew.
    const ColliderTree::Entry* entry = ColliderTree::Find(*this);
    return entry ? entry->shape.Bounds() : WorldShape().Bounds();
}

Vec3 Collider::ClosestPoint(Vec3 point) const
{
    Physics::SyncTransforms();
    const ColliderTree::Entry* entry = ColliderTree::Find(*this);
    return entry ? entry->shape.ClosestPoint(point) : WorldShape().ClosestPoint(point);
}

}
