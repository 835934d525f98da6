#pragma once
#include "engine/physics/shapes/Shape.h"
#include <BulletCollision/BroadphaseCollision/btDbvt.h>

namespace engine {

class Collider;
class Rigidbody;
class SceneObject;

/// A dynamic bounding volume hierarchy of all active colliders, triggers too; every query and trigger looks
/// here.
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
        btDbvtNode* leaf = nullptr;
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
        const btDbvtVolume volume = VolumeOf(box);
        if (among == Among::Triggers || WalkIn(solid.m_root, volume, visit))
            if (among != Among::Solid)
                WalkIn(triggers.m_root, volume, visit);
    }
    /// Likewise, but only among these.
    template<class Visit>
    static void EachIn(std::span<const int> places, const Bounds& box, const Visit& visit)
    {
        const btDbvtVolume volume = VolumeOf(box);
        for (const int place : places)
            if (Intersect(entries[place].leaf->volume, volume) && !visit(place))
                return;
    }
    /// Calls `visit(place)` for those near the way of a box of half the size `margin`, roughly the nearest
    /// first. `visit` may shorten `length` meanwhile.
    template<class Visit>
    static void EachAlong(
        Among among, Vec3 origin, Vec3 direction, const float& length, Vec3 margin, const Visit& visit)
    {
        const Seeker seeker(origin, direction, margin);
        if (among != Among::Triggers)
            WalkAlong(solid.m_root, seeker, length, visit);
        if (among != Among::Solid)
            WalkAlong(triggers.m_root, seeker, length, visit);
    }

    // For triggers: the places that changed since they last looked, also to another layer.
    static const std::vector<int>& Changed();
    static void ClearChanged();

private:
    static constexpr int stackSize = 64;

    static btDbvtVolume VolumeOf(const Bounds& box)
    {
        const Vec3 min = box.Min(), max = box.Max();
        return btDbvtVolume::FromMM({min.x, min.y, min.z}, {max.x, max.y, max.z});
    }

    // A tree may be deeper than the stack when many things stand in one place; then it starts another one.
    template<class Visit>
    static bool WalkIn(const btDbvtNode* root, const btDbvtVolume& volume, const Visit& visit)
    {
        if (!root)
            return true;
        const btDbvtNode* waiting[stackSize] = {root};
        int count = 1;
        while (count > 0) {
            const btDbvtNode* node = waiting[--count];
            if (!Intersect(node->volume, volume))
                continue;
            if (node->isleaf()) {
                if (!visit(node->dataAsInt))
                    return false;
            } else if (count + 2 > stackSize) {
                if (!WalkIn(node->childs[0], volume, visit) || !WalkIn(node->childs[1], volume, visit))
                    return false;
            } else {
                waiting[count++] = node->childs[1];
                waiting[count++] = node->childs[0];
            }
        }
        return true;
    }

    /// A `BoxSeeker` whose slab test takes all axes at once (SIMD), as queries spend most of their time here.
    struct Seeker
    {
        typedef float Four __attribute__((vector_size(16)));
        Four toMin, toMax, inverse;

        Seeker(Vec3 origin, Vec3 direction, Vec3 margin)
        {
            const BoxSeeker plain(origin, direction);
            const Vec3 a = origin + margin, b = origin - margin;
            toMin = Four{a.x, a.y, a.z, 0};
            toMax = Four{b.x, b.y, b.z, 0};
            inverse = Four{plain.inverse.x, plain.inverse.y, plain.inverse.z, 0};
        }
        float Enter(const btDbvtNode* node, float length) const
        {
            const Four a = (*reinterpret_cast<const Four*>(&node->volume.Mins()) - toMin) * inverse;
            const Four b = (*reinterpret_cast<const Four*>(&node->volume.Maxs()) - toMax) * inverse;
            // The fourth number is the way itself, from 0 to its length.
            Four in = a < b ? a : b, out = a < b ? b : a;
            out[3] = length;
            Four other = __builtin_shufflevector(in, in, 2, 3, 0, 1);
            in = in > other ? in : other;
            other = __builtin_shufflevector(out, out, 2, 3, 0, 1);
            out = out < other ? out : other;
            const float first = std::max(in[0], in[1]), last = std::min(out[0], out[1]);
            return first <= last ? first : std::numeric_limits<float>::infinity();
        }
    };

    template<class Visit>
    static void WalkAlong(
        const btDbvtNode* root, const Seeker& seeker, const float& length, const Visit& visit)
    {
        if (!root)
            return;
        const auto enter = [&](const btDbvtNode* node) { return seeker.Enter(node, length); };
        struct Branch
        {
            const btDbvtNode* node;
            float enter;
        } waiting[stackSize];
        waiting[0] = {root, enter(root)};
        int count = 1;
        while (count > 0) {
            const Branch branch = waiting[--count];
            if (!(branch.enter <= length))
                continue;
            if (branch.node->isleaf()) {
                visit(branch.node->dataAsInt);
            } else if (count + 2 > stackSize) {
                WalkAlong(branch.node->childs[0], seeker, length, visit);
                WalkAlong(branch.node->childs[1], seeker, length, visit);
            } else {
                Branch near{branch.node->childs[0], enter(branch.node->childs[0])};
                Branch far{branch.node->childs[1], enter(branch.node->childs[1])};
                if (far.enter < near.enter)
                    std::swap(near, far);
                if (far.enter <= length)
                    waiting[count++] = far;
                if (near.enter <= length)
                    waiting[count++] = near;
            }
        }
    }

    static inline std::vector<Entry> entries;
    static inline std::vector<int> free, changed;
    static inline std::uint32_t lastStay = 0;
    static inline btDbvt solid, triggers;
};

}
