#pragma once
#include "engine/physics/collision/BoxTree.h"
#include "engine/physics/shapes/Shape.h"

namespace engine {

class Collider;
class Rigidbody;
class SceneObject;

/// All active colliders, triggers too, by where they are; every query and trigger looks here.
class ColliderTree
{
public:
    /// When a collider becomes active.
    static void Add(Collider& collider);
    /// When it ceases to be; does no harm if it isn't in the tree.
    static void Remove(Collider& collider);
    /// When its pose, form, scale, body, trigger flag or ignored pairs changed. Asks it for its
    /// `WorldShape()`.
    static void Update(Collider& collider);

    struct Entry
    {
        Shape shape;
        Collider* collider = nullptr; ///< None in an empty place.
        SceneObject* object = nullptr;
        Rigidbody* body = nullptr;
        std::uint32_t id = 0;
        std::uint32_t stay = 0; ///< Another number each time it comes, or becomes another thing for triggers.
        int layer = 0;          ///< As triggers last saw it.
        bool isTrigger = false;
        bool isChanged = false; ///< Since triggers last looked.
        bool isPlaced = false;  ///< Its shape has a place and a size that are finite.
    };
    static const Entry& At(int place) { return entries[place]; }
    static int Places() { return static_cast<int>(entries.size()); }
    /// None if the collider isn't in the tree.
    static const Entry* Find(const Collider& collider);

    enum class Among
    {
        Solid,
        Triggers,
        All
    };
    /// Calls `visit(place)` for each collider whose box may meet the given one, until it gives false.
    template<class Visit>
    static void EachIn(Among among, const Bounds& box, const Visit& visit)
    {
        if (among == Among::Triggers || solid.EachIn(box, visit))
            if (among != Among::Solid)
                triggers.EachIn(box, visit);
    }
    /// Likewise, but only among these.
    template<class Visit>
    static void EachIn(std::span<const int> places, const Bounds& box, const Visit& visit)
    {
        for (const int place : places)
            if (TreeOf(entries[place]).MayMeet(place, box) && !visit(place))
                return;
    }
    /// Calls `visit(place)` for those near the way of a box of half the size `margin`, roughly the nearest
    /// first. `visit` may shorten `length` meanwhile.
    template<class Visit>
    static void EachAlong(
        Among among, Vec3 origin, Vec3 direction, const float& length, Vec3 margin, const Visit& visit)
    {
        if (among != Among::Triggers)
            solid.EachAlong(origin, direction, length, margin, visit);
        if (among != Among::Solid)
            triggers.EachAlong(origin, direction, length, margin, visit);
    }

    // For triggers: the places that changed since they last looked, also to another layer.
    static const std::vector<int>& Changed();
    static void ClearChanged();

private:
    static BoxTree& TreeOf(const Entry& entry) { return entry.isTrigger ? triggers : solid; }

    static inline std::vector<Entry> entries;
    static inline std::vector<int> free, changed;
    static inline std::uint32_t lastStay = 0;
    static inline BoxTree solid, triggers; ///< By place.
};

}
