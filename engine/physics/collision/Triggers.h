#pragma once
#include "engine/types/Ref.h"

namespace engine {

class Collider;

/// Tells components what came into triggers, stays there and left: pairs of colliders of which at least one
/// is a trigger, and which touch.
class Triggers
{
public:
    /// After the contact hooks of each physics step.
    static void Step();

    /// Whom the running hook is about. When that collider was destroyed, the hook gets none, but this still
    /// knows the identity, to look it up in a table.
    static const Ref<Collider>& Other() { return other; }

private:
    static inline Ref<Collider> other;
};

}
