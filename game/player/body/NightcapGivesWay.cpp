#include "engine/rendering/Renderer.h"
#include "engine/rendering/draw/Skin.h"
#include "game/player/Player.h"
#include "game/player/body/PressesCloth.h"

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
    /// A vertex of the cap, how far it swings with the tail, and how loosely it lies on his head: the hem is
    /// tight.
    struct Stitch
    {
        size_t vertex;
        float tail, slack;
    };
    struct Swing
    {
        Vec3 from, to;
        Quat turn;

        Vec3 After(Vec3 point) const { return to + turn * (point - from); }
    };

    /// Something that lies against his crown, and how deep the cap would go into it.
    struct Squeeze
    {
        Vec3 place, normal;
        float depth = 0;
    };

    void Press(const SkinnedMeshRenderer* skin, std::vector<SkinVertex>* vertices)
    {
        if (!std::ranges::count(skins, skin, &Ref<SkinnedMeshRenderer>::Get) || !headBone || !capTip)
            return;
        const std::vector<Stitch>& cap = StitchesOf(*skin);
        constexpr float height = 0.17f, reach = 0.62f;
        middle = headBone->Position() + headBone->Up() * height;
        const Ref<Player> man = GetAbove<Player>();
        near = man ? PressesCloth(*man, Shape::Sphere(middle, reach)) : std::vector<Shape>();
        if (near.empty())
            return;
        FindWhatSqueezes();
        const Swing tail = TailAside();
        for (const Stitch& stitch : cap) {
            SkinVertex& vertex = (*vertices)[stitch.vertex];
            const float offSkull = Distance(middle, vertex.position) - skull;
            vertex.position =
                Lerp(Bulged(vertex.position, stitch.slack), tail.After(vertex.position), stitch.tail);
            vertex.normal = Lerp(vertex.normal, tail.turn * vertex.normal, stitch.tail);
            vertex.position = Before(Lerp(middle, tail.to, stitch.tail), vertex.position, Thick(offSkull));
            vertex.position = OffSkull(vertex.position, offSkull);
        }
    }

    /// The hem lies over the cap's edge, also where both are pressed against a wall.
    static float Thick(float offSkull)
    {
        constexpr float least = 0.004f, hem = 0.05f, layers = 0.25f;
        return least + std::clamp(hem - offSkull, 0.0f, hem) * layers;
    }

    /// Pressed flat, it still covers his crown, the upper layers over the lower ones.
    Vec3 OffSkull(Vec3 point, float wasOff) const
    {
        constexpr float flat = 0.3f, thickest = 0.014f;
        const Vec3 out = point - middle;
        const float least = skull + std::min({wasOff, wasOff * flat, thickest});
        return out.Length() < least ? middle + out.Normalized() * least : point;
    }

    void FindWhatSqueezes()
    {
        squeezes.clear();
        for (const Shape& shape : near) {
            Squeeze all;
            float sum = 0;
            for (const Vec3 spot : {Vec3{0, 0.29f, 0}, {0.12f, 0.23f, 0}, {-0.12f, 0.23f, 0},
                     {0, 0.23f, 0.12f}, {0, 0.23f, -0.12f}})
            {
                const Vec3 way = headBone->Rotation() * spot, to = middle + way;
                ShapeHit hit;
                if (!shape.Raycast(middle, way.Normalized(), way.Length(), hit))
                    continue;
                const float depth = Dot(hit.point - to, hit.normal);
                all.place += hit.point * depth;
                all.normal += hit.normal * depth;
                all.depth = std::max(all.depth, depth);
                sum += depth;
            }
            if (sum > 0)
                squeezes.push_back({all.place / sum, all.normal.Normalized(), all.depth});
        }
    }

    /// Cloth that is pressed flat goes out to all sides, in a crumpled roll. It is narrower where it touches
    /// the wall, or it would look sawn off from aside.
    Vec3 Bulged(Vec3 point, float slack) const
    {
        for (const auto& [place, normal, depth] : squeezes) {
            constexpr float roll = 0.05f, top = 0.16f, inside = 0.08f;
            const float bulge = std::min(depth * 1.5f, 0.1f), soft = bulge / 4;
            const float height = Dot(point - place, normal);
            const float lift =
                soft * std::log1p(std::exp(-std::abs(height) / soft)) + std::max(-height, 0.0f);
            const Vec3 out = ProjectOnPlane(point - (middle + headBone->Up() * top), normal);
            const Vec3 side = headBone->DirectionToLocal(out);
            const float crumple = 1 + 0.2f * std::sin(3 * std::atan2(side.x, side.z) + 1);
            const float off = (height + lift) / roll;
            const float share = std::pow(off * std::exp(1 - off), 2.0f);
            point += normal * lift + out * (bulge * share * slack * crumple / std::max(out.Length(), inside));
        }
        return point;
    }

    /// All cloth that hangs on his head or on the cap's fold: the hem and the pompom are part of his pyjamas.
    const std::vector<Stitch>& StitchesOf(const SkinnedMeshRenderer& skin)
    {
        const Mesh& mesh = *skin.mesh;
        auto& [version, stitches] = known[mesh.Id()];
        if (std::exchange(version, mesh.Version()) == mesh.Version())
            return stitches;
        stitches.clear();
        const auto head = std::ranges::find(skin.bones, headBone.Get(), &Ref<Transform>::Get);
        if (head == skin.bones.end())
            return stitches;
        const BindPose& bind = mesh.BindPoses()[head - skin.bones.begin()];
        for (const int i : mesh.VerticesOf(0)) {
            float onHead = 0, onTail = 0;
            for (int k = 0; k < 4; ++k) {
                const Transform* bone = skin.bones[mesh.Weights()[i].bones[k]];
                onHead += bone == headBone ? mesh.Weights()[i].weights[k] : 0;
                onTail += bone == capTip ? mesh.Weights()[i].weights[k] : 0;
            }
            constexpr float nearlyAll = 0.9f, tight = 0.28f, loose = 0.36f;
            if (onHead + onTail > nearlyAll)
                stitches.push_back({static_cast<size_t>(i), onTail,
                    InverseLerp(tight, loose, bind.Point(mesh.Vertices()[i]).y)});
        }
        return stitches;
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

    /// Where his crown is pressed flat, the tail lies there beside his head, away from his trunk and his
    /// face.
    Swing TailAside() const
    {
        constexpr float length = 0.3f, thick = 0.055f, flat = 0.1f, beside = 0.12f;
        const Vec3 fold = capTip->Position(), hangs = capTip->Up();
        const Quat head = headBone->Rotation();
        const Vec3 trunk = headBone->Parent()->Parent()->Parent()->Position();
        Vec3 aside = (middle - trunk).Normalized() + head * Vec3{0.6f, 0, 0.1f};
        float share = 0;
        for (const auto& [place, normal, depth] : squeezes) {
            const float part = std::min(depth / flat, 1.0f);
            aside -= normal * (std::min(Dot(aside, normal), 0.0f) * part);
            share = std::max(share, part);
        }
        aside = aside.Normalized();
        const Vec3 to = Before(middle, fold + aside * (beside * share), thick);
        const Vec3 tip = Before(to, to + Lerp(hangs, aside, share).Normalized() * length, thick);
        // What hung straight into it lies down toward the back of his head.
        const Vec3 lies = tip - to, back = head * Vec3::Back;
        return {fold, to,
            Quat::FromTo(hangs, (lies + back * std::max(length / 2 - lies.Length(), 0.0f)).Normalized())};
    }

    std::unordered_map<uint32_t, std::pair<uint32_t, std::vector<Stitch>>> known;
    static constexpr float skull = 0.188f; ///< From the middle of his head, where the cap covers it.
    Vec3 middle;                           ///< Of his head.
    std::vector<Shape> near;
    std::vector<Squeeze> squeezes;

    DESCRIBE(NightcapGivesWay, Component, (headBone, capTip, skins))
};

}
