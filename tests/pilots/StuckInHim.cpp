/*
 * Looks for things that pass through a man's limbs or trunk as his bones stand at the moment. It
 * gathers the entities with colliders around his head, then treats the stretch from a bone's
 * parent to the bone as a tube, and asks whether a thing crosses lines along the wall of that
 * tube. The finds come back as one text, which is empty if nothing is in him.
 */
#include "tests/pilots/StuckInHim.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/text/Format.h"
#include "framework/wiring/Transforms.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/stories/photos/ArmsAside.h"

namespace game {

std::string StuckInHim(const Player& man)
{
    constexpr float reach = 1.5f, fingers = 0.15f;
    constexpr float sleeve = 0.055f, trunk = 0.095f, palm = 0.03f; // A bit below his skin.
    constexpr int ways = 8;
    std::string told;
    std::vector<const GameEntity*> near;
    const Vec3 head = man.Entities().Head()->GetCachedBoundsSafely().center;
    for (const Collider* other : Physics::OverlapSphere(head, reach))
        if (const GameEntity* thing = GameEntity::GetFrom(other); thing && !thing->GetAbove<Player>() &&
            !OutOfPicture::Holds(*thing) && !std::ranges::count(near, thing))
            near.push_back(thing);
    const auto look = [&](std::string_view name, Vec3 from, Vec3 to, float depth) {
        for (const GameEntity* thing : near) {
            if (name.starts_with("Hand") && ArmsAside::HandOn(man, *thing))
                continue;
            int crossed = 0;
            for (int i = 0; i < ways; ++i) {
                // The lines stand 45 degrees apart around the stretch (360 / 8), each moved aside
                // by depth.
                const Vec3 side = Quat::Look(to - from) * Quat::Euler(0, 0, 360.0f * i / ways) * Vec3::Right;
                crossed += Scenery::Crosses(*thing, from + side * depth, to + side * depth);
            }
            // One line of the eight may be a graze, so it takes two.
            if (crossed > 1)
                told += Strings::Format(", {0} THROUGH HIM at {1}", thing->Name(), name);
        }
    };
    const Ref<Transform> skin = FindChildDeep(man.transform, "Hips"); // His body has parts of the same names.
    for (const char* name : {"ForeArm.L", "ForeArm.R", "Hand.L", "Hand.R", "LowerLeg.L", "LowerLeg.R",
             "Foot.L", "Foot.R", "Spine", "Chest", "Neck"})
    {
        const Transform &bone = *FindChildDeep(skin, name), &root = *bone.Parent();
        const bool isTrunk = bone.Name() == "Spine" || bone.Name() == "Chest";
        // The stretch that ends at a bone is told under the name of its parent.
        look(root.Name(), root.Position(), bone.Position(), isTrunk ? trunk : sleeve);
        // No bone further out is listed for hands and feet, so their length is taken as 0.15 along
        // the bone's own up axis.
        if (bone.Name().starts_with("Hand") || bone.Name().starts_with("Foot"))
            look(name, bone.Position(), bone.PointToWorld(Vec3::Up * fingers), palm);
    }
    return told;
}

}
