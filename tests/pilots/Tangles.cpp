/*
 * Finds which outer parts of a man are drawn inside another part of him. The skin is bent as for
 * drawing and split by the bone that weighs most at each vertex; then some vertices of the hands,
 * forearms, feet, shins and cap are tested against the triangles of the other parts by their
 * winding number. Parts that hang on each other are passed over, since their skins meet. The
 * result is one text, empty if nothing is worth telling.
 */
#include "tests/pilots/Tangles.h"
#include "engine/meshes/Mesh.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/draw/Skin.h"
#include "game/player/Player.h"

namespace game {

namespace {

/// Of his skin, as it is drawn.
struct Part
{
    std::vector<Vec3> vertices;
    std::vector<std::array<Vec3, 3>> triangles;
};

/// Which part a bone moves: a piece of a limb, his trunk or his head.
std::string_view WholeOf(std::string_view bone)
{
    // Limbs keep their side, so Hand.L and Hand.R are two parts, while the bones of the trunk
    // become one. Whatever is on neither list falls to the head.
    for (const char* limb : {"UpperArm", "ForeArm", "Hand", "UpperLeg", "LowerLeg", "Foot", "CapTip"})
        if (bone.starts_with(limb))
            return bone;
    for (const char* trunk : {"Hips", "Spine", "Chest", "Belly"})
        if (bone == trunk)
            return "Trunk";
    return "Head";
}

std::map<std::string, Part> PartsOf(const Player& man)
{
    std::map<std::string, Part> parts;
    std::vector<SkinVertex> bent;
    man.object->EachBelow<SkinnedMeshRenderer>([&](const SkinnedMeshRenderer& skin) {
        const Mesh& mesh = *skin.mesh;
        Skin::Bend(skin, bent);
        // Goes by the same index as bent. The pointers hold while more parts are added, as a
        // std::map doesn't move its elements.
        std::vector<Part*> whose;
        for (size_t i = 0; i < bent.size(); ++i) {
            const BoneWeights& weights = mesh.Weights()[i];
            const auto most = std::ranges::max_element(weights.weights) - weights.weights.begin();
            const Transform* bone = skin.bones[weights.bones[most]];
            whose.push_back(&parts[std::string(WholeOf(bone->Name()))]);
            whose.back()->vertices.push_back(bent[i].position);
        }
        for (int sub = 0; sub < mesh.SubMeshCount(); ++sub)
            for (size_t i = 0; i + 2 < mesh.Triangles(sub).size(); i += 3) {
                const int* t = &mesh.Triangles(sub)[i];
                // A triangle across a seam goes whole to the part of its first corner. So a part
                // is open where the next one begins, and its winding number can lie between 0 and
                // 1.
                whose[t[0]]->triangles.push_back(
                    {bent[t[0]].position, bent[t[1]].position, bent[t[2]].position});
            }
    });
    return parts;
}

/// Of what may be in him, what it hangs on.
const std::map<std::string, std::vector<const char*>> neighbours{{"Hand", {"ForeArm"}},
    {"ForeArm", {"Hand", "UpperArm"}}, {"Foot", {"LowerLeg"}}, {"LowerLeg", {"Foot", "UpperLeg"}},
    {"CapTip", {"Head"}}};

/// Shrunk to a point, as nothing of it is to be seen.
bool IsLeftOut(const Part& part)
{
    constexpr float size = 0.03f;
    // Three samples stand for the whole part. PartsOf adds a part only together with a vertex, so
    // there is a front and a back.
    return Distance(part.vertices.front(), part.vertices[part.vertices.size() / 2]) < size &&
        Distance(part.vertices.front(), part.vertices.back()) < size;
}

/// 1 inside of a closed skin, 0 outside.
float Winding(const Part& part, Vec3 point)
{
    float sum = 0;
    for (const auto& triangle : part.triangles) {
        const Vec3 a = triangle[0] - point, b = triangle[1] - point, c = triangle[2] - point;
        const float x = a.Length(), y = b.Length(), z = c.Length();
        // The arctangent gives half the solid angle under which the point sees the triangle.
        // Around a point inside a closed skin these add up to 2 pi, outside they cancel out. The
        // sign depends on which way the triangles turn, hence the abs below.
        sum += std::atan2(Dot(a, Cross(b, c)), x * y * z + Dot(a, b) * z + Dot(b, c) * x + Dot(c, a) * y);
    }
    return std::abs(sum) / (2 * std::numbers::pi_v<float>);
}

}

std::string Tangles(const Player& man)
{
    constexpr int every = 5; // Of the vertices.
    constexpr float inside = 0.6f, noticed = 0.04f;
    std::string told;
    const auto parts = PartsOf(man);
    for (const auto& [name, part] : parts) {
        const auto next = neighbours.find(name.substr(0, name.find('.')));
        if (next == neighbours.end() || IsLeftOut(part))
            continue;
        // The last two letters, such as .L, so that Hand.L passes over ForeArm.L but is still
        // tested against ForeArm.R.
        const std::string side = name == "CapTip" ? "" : name.substr(name.size() - 2);
        int all = 0, sunk = 0;
        std::vector<std::string> where;
        for (size_t i = 0; i < part.vertices.size(); i += every) {
            float sum = 0;
            std::pair<float, std::string> most;
            for (const auto& [otherName, other] : parts)
                if (otherName != name && std::ranges::none_of(next->second, [&](const char* own) {
                        return own + side == otherName;
                    }))
                {
                    const float winding = Winding(other, part.vertices[i]);
                    // Added up over all the other parts, as a point near a seam may be 0.35 in one
                    // and 0.35 in the next: together 0.7, which is inside, though neither alone
                    // reaches 0.6.
                    sum += winding;
                    most = std::max(most, {winding, otherName});
                }
            ++all;
            if (sum > inside) {
                ++sunk;
                if (!std::ranges::count(where, most.second))
                    where.push_back(most.second);
            }
        }
        // Of 200 vertices 40 are tested: two sunk ones make 0.05 and are told, one makes 0.025 and
        // isn't.
        const float share = static_cast<float>(sunk) / static_cast<float>(std::max(all, 1));
        if (share > noticed)
            told += Strings::Format(", {0} {1:p0} IN {2}", name, share, Strings::Join(where, " "));
    }
    return told;
}

}
