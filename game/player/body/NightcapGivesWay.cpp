#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/draw/Skin.h"
#include "game/player/Player.h"

namespace game {

/// His nightcap is cloth: what it would go into presses it flat, and its tail slips aside. Only what is seen
/// of it does; his head lies as it lay.
class NightcapGivesWay : public Component
{
public:
    Ref<Transform> headBone, capTip; ///< Their Y leads up through his crown, and to the pompom.
    std::vector<Ref<SkinnedMeshRenderer>> skins;

    void OnEnable() override { Skin::Bent.Add(this, &NightcapGivesWay::Press); }
    void OnDisable() override { Skin::Bent.Remove(this, &NightcapGivesWay::Press); }

private:
    /// A vertex of the cap, and how far it swings with the tail.
    struct Stitch
    {
        size_t vertex;
        float tail;
    };
    struct Swing
    {
        Vec3 from, to;
        Quat turn;

        Vec3 After(Vec3 point) const { return to + turn * (point - from); }
    };

    void Press(const SkinnedMeshRenderer* skin, std::vector<SkinVertex>* vertices)
    {
        const auto which = std::ranges::find(skins, skin, [](const auto& each) { return each.Get(); });
        if (which == skins.end() || !headBone || !capTip)
            return;
        const std::vector<Stitch>& cap = StitchesOf(*skin);
        constexpr float height = 0.17f;
        middle = headBone->Position() + headBone->Up() * height;
        FindWhatIsNear();
        if (near.empty())
            return;
        const Swing tail = TailAside();
        for (const Stitch& stitch : cap) {
            SkinVertex& vertex = (*vertices)[stitch.vertex];
            vertex.position = Lerp(vertex.position, tail.After(vertex.position), stitch.tail);
            vertex.normal = Lerp(vertex.normal, tail.turn * vertex.normal, stitch.tail);
            constexpr float thick = 0.004f, spread = 0.3f;
            const Vec3 free = Before(Lerp(middle, tail.to, stitch.tail), vertex.position, thick);
            const Vec3 way = free - vertex.position;
            const Vec3 out = ProjectOnPlane(free - middle, way.Normalized()).Normalized();
            vertex.position = free + out * (way.Length() * spread * (1 - stitch.tail));
        }
    }

    /// All cloth that hangs on his head or on the cap's fold: the hem and the pompom are part of his pyjamas.
    const std::vector<Stitch>& StitchesOf(const SkinnedMeshRenderer& skin)
    {
        const Mesh& mesh = *skin.mesh;
        auto& [version, stitches] = known[mesh.Id()];
        if (std::exchange(version, mesh.Version()) == mesh.Version())
            return stitches;
        stitches.clear();
        std::vector<int> cloth = mesh.Triangles(0);
        std::ranges::sort(cloth);
        const auto rest = std::ranges::unique(cloth);
        cloth.erase(rest.begin(), rest.end());
        for (const int i : cloth) {
            float onHead = 0, onTail = 0;
            for (int k = 0; k < 4; ++k) {
                const Transform* bone = skin.bones[mesh.Weights()[i].bones[k]];
                onHead += bone == headBone ? mesh.Weights()[i].weights[k] : 0;
                onTail += bone == capTip ? mesh.Weights()[i].weights[k] : 0;
            }
            constexpr float nearlyAll = 0.9f;
            if (onHead + onTail > nearlyAll)
                stitches.push_back({static_cast<size_t>(i), onTail});
        }
        return stitches;
    }

    void FindWhatIsNear()
    {
        constexpr float reach = 0.62f;
        near.clear();
        const int count = Physics::OverlapInto(found, Shape::Sphere(middle, reach));
        for (const Collider* each : std::span(found).first(count))
            if (!each->GetAbove<Player>() && !(each->object->HasTag("Unclimbable") && !each->Body()))
                near.push_back(each->WorldShape());
    }

    /// Where something comes to lie that was to get from one place to another.
    Vec3 Before(Vec3 from, Vec3 to, float thick) const
    {
        for (int corner = 0; corner < 2; ++corner) {
            const Vec3 way = (to - from).Normalized();
            const float length = Distance(from, to) + thick;
            ShapeHit first;
            first.distance = length;
            for (const Shape& shape : near)
                if (ShapeHit hit; shape.Raycast(from, way, first.distance, hit))
                    first = hit;
            if (first.distance >= length)
                break;
            to += first.normal * std::max(Dot(first.point - to, first.normal) + thick, 0.0f);
        }
        return to;
    }

    Swing TailAside() const
    {
        constexpr float length = 0.3f, thick = 0.055f;
        const Vec3 fold = capTip->Position(), hangs = capTip->Up();
        const Vec3 to = Before(middle, fold, thick);
        const Vec3 tip = Before(to, to + hangs * length, thick);
        // What hung straight into it lies down toward the back of his head.
        const Vec3 lies = tip - to, back = headBone->Rotation() * Vec3::Back;
        return {fold, to,
            Quat::FromTo(hangs, (lies + back * std::max(length / 2 - lies.Length(), 0.0f)).Normalized())};
    }

    std::unordered_map<uint32_t, std::pair<uint32_t, std::vector<Stitch>>> known;
    Vec3 middle; ///< Of his head.
    std::vector<Shape> near;
    std::array<Collider*, 64> found;

    DESCRIBE(NightcapGivesWay, Component, (headBone, capTip, skins))
};

}
