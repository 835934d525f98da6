#include "engine/rendering/Renderer.h"
#include "engine/rendering/draw/Skin.h"
#include "game/Game.h"
#include <numeric>

namespace game {

/// Between bones that are turned far apart skin shrinks to the joint, and where his hips were bent he had no
/// seat. His pyjamas roll round his joints instead. Where an arm that reaches past his ear still turns them
/// inside out, which looked torn, they lie in a smooth fold.
class PyjamasFold : public Component
{
public:
    Ref<SkinnedMeshRenderer> skin;

    void OnEnable() override { Skin::Bent.Add(this, &PyjamasFold::Lay); }
    void OnDisable() override { Skin::Bent.Remove(this, &PyjamasFold::Lay); }

private:
    /// What a bone did since the cloth was laid round it.
    struct Pose
    {
        Quat turn, move;               ///< A dual quaternion.
        std::optional<Affine> stretch; ///< How much farther it takes a point, such as when his belly swells.
        float sureness; ///< Half a turn from the bone above it, cloth could roll either way, and would hop.
    };
    /// A vertex at the lower end of his trousers.
    struct Hem
    {
        int vertex, shin;
        float share; ///< Of the tilt of the cuff.
    };
    /// What else a triangle has.
    struct Corner
    {
        int next, last;
    };

    void Lay(const SkinnedMeshRenderer* bent, std::vector<SkinVertex>* vertices)
    {
        if (bent != skin)
            return;
        const std::pair cloth{bent->mesh->Id(), bent->mesh->Version()};
        if (std::exchange(known, cloth) != cloth)
            LearnCloth(*bent);
        FindPoses(*bent);
        Roll(*bent->mesh, *vertices);
        TiltHems(*bent, *vertices);
        FindWhatIsInsideOut(*vertices);
        Smooth(*vertices);
    }

    void LearnCloth(const SkinnedMeshRenderer& bent)
    {
        const Mesh& mesh = *bent.mesh;
        const std::vector<int>& triangles = mesh.Triangles(0);
        firstCorner.assign(mesh.Vertices().size() + 1, 0);
        for (const int i : triangles)
            ++firstCorner[i + 1];
        std::partial_sum(firstCorner.begin(), firstCorner.end(), firstCorner.begin());
        corners.resize(triangles.size());
        std::vector<int> end = firstCorner;
        for (size_t i = 0; i < triangles.size(); i += 3)
            for (size_t k = 0; k < 3; ++k)
                corners[end[triangles[i + k]]++] = {triangles[i + (k + 1) % 3], triangles[i + (k + 2) % 3]};

        FindHems(bent);
        slack.assign(mesh.Vertices().size(), 0);
        between.clear();
        shoulders.clear();
        for (int i = 0; i < mesh.VertexCount(); ++i) {
            const BoneWeights& weights = mesh.Weights()[i];
            if (Around(i).empty() || std::ranges::max(weights.weights) > 0.999f)
                continue;
            bool isAtLimb = false, isAtShoulder = false;
            for (int k = 0; k < 4; ++k)
                if (weights.weights[k] > 0) {
                    const std::string& bone = bent.bones[weights.bones[k]]->Name();
                    isAtLimb |=
                        bone.find("Arm") != std::string::npos || bone.find("Leg") != std::string::npos;
                    isAtShoulder |= bone.starts_with("UpperArm");
                }
            if (isAtLimb) // His collar goes with the skin of his neck.
                between.push_back(i);
            if (isAtShoulder)
                shoulders.push_back(i);
        }
    }

    void FindHems(const SkinnedMeshRenderer& bent)
    {
        constexpr float begins = 0.06f, whole = 0.13f; // Below his knee.
        const Mesh& mesh = *bent.mesh;
        hems.clear();
        for (int i = 0; i < mesh.VertexCount(); ++i) {
            const BoneWeights& weights = mesh.Weights()[i];
            const auto most = std::ranges::max_element(weights.weights) - weights.weights.begin();
            const int shin = weights.bones[most];
            if (Around(i).empty() || !bent.bones[shin]->Name().starts_with("LowerLeg"))
                continue;
            const float share =
                InverseLerp(begins, whole, mesh.BindPoses()[shin].Point(mesh.Vertices()[i]).y);
            if (share > 0)
                hems.push_back({i, shin, share});
        }
    }

    /// With his toes drawn up his instep would come through the cuff, and leave a lump of it at his heel.
    void TiltHems(const SkinnedMeshRenderer& bent, std::vector<SkinVertex>& vertices) const
    {
        constexpr float free = 75, aboveAnkle = 0.022f; // Degrees and metres.
        const Transform* shin = nullptr;
        Quat tilt;
        Vec3 middle;
        for (const Hem& hem : hems) {
            if (const Transform* own = bent.bones[hem.shin]; std::exchange(shin, own) != own) {
                const Transform& foot = *shin->object->Child(0)->transform;
                const Quat bend = Quat::FromTo(shin->Up(), foot.Up());
                tilt = RotateToward(bend, Quat::Identity, free);
                middle = foot.Position() - shin->Up() * aboveAnkle;
            }
            if (tilt == Quat::Identity)
                continue;
            const Quat turn = Lerp(Quat::Identity, tilt, hem.share);
            auto& [place, normal] = vertices[hem.vertex];
            place = middle + turn * (place - middle);
            normal = turn * normal;
        }
    }

    std::span<const Corner> Around(int i) const
    {
        return {corners.data() + firstCorner[i], corners.data() + firstCorner[i + 1]};
    }

    void FindPoses(const SkinnedMeshRenderer& bent)
    {
        constexpr float sure = 0.15f, noticed = 0.001f;
        poses.clear();
        for (size_t i = 0; i < bent.bones.size(); ++i) {
            const BindPose& bind = bent.mesh->BindPoses()[i];
            const Transform& bone = *bent.bones[i];
            Quat turn = bone.Rotation() * Quat::FromAxes(bind.x, bind.y, bind.z);
            float sureness = 1;
            const auto above = std::ranges::find(bent.bones.begin(), bent.bones.begin() + i, bone.Parent(),
                [](const Ref<Transform>& other) { return other.Get(); });
            if (above != bent.bones.begin() + i) {
                const float match = Dot(poses[above - bent.bones.begin()].turn, turn);
                sureness = std::min(std::abs(match) / sure, 1.0f);
                if (match < 0)
                    turn = -turn;
            }
            const Affine stiff = Affine::From(bone.Position() + bone.Rotation() * bind.origin, turn),
                         whole = bone.ToWorld() * bind;
            const Vec3 half = stiff.origin / 2;
            poses.push_back({turn, Quat{half.x, half.y, half.z, 0} * turn, {}, sureness});
            const Affine stretch{
                whole.x - stiff.x, whole.y - stiff.y, whole.z - stiff.z, whole.origin - stiff.origin};
            if (stretch.x.Length() + stretch.y.Length() + stretch.z.Length() > noticed)
                poses.back().stretch = stretch;
        }
    }

    void Roll(const Mesh& mesh, std::vector<SkinVertex>& vertices) const
    {
        const auto add = [](Quat& sum, Quat part, float weight) {
            sum = {sum.x + part.x * weight, sum.y + part.y * weight, sum.z + part.z * weight,
                sum.w + part.w * weight};
        };
        constexpr float least =
            0.5f; // Less is left only where bones are turned more than a whole turn apart.
        for (const int i : between) {
            const Vec3 still = mesh.Vertices()[i];
            Quat turn{0, 0, 0, 0}, move = turn;
            Vec3 stretch;
            float sureness = 1;
            for (int k = 0; k < 4; ++k)
                if (const float weight = mesh.Weights()[i].weights[k]; weight > 0) {
                    const Pose& pose = poses[mesh.Weights()[i].bones[k]];
                    add(turn, pose.turn, weight);
                    add(move, pose.move, weight);
                    if (pose.stretch)
                        stretch += pose.stretch->Point(still) * weight;
                    sureness = std::min(sureness, pose.sureness);
                }
            const float length = std::sqrt(Dot(turn, turn));
            if (length < least)
                continue;
            turn = turn.Normalized();
            move = move * turn.Inverse();
            const Vec3 place = turn * still + Vec3{move.x, move.y, move.z} * (2 / length) + stretch;
            vertices[i] = {Lerp(vertices[i].position, place, sureness),
                Lerp(vertices[i].normal, turn * mesh.Normals()[i], sureness)};
        }
    }

    /// Where faces no longer look the way that their bones turned them, and a bit around that.
    void FindWhatIsInsideOut(const std::vector<SkinVertex>& vertices)
    {
        constexpr float alike = 0.5f, softness = 0.3f;
        constexpr int around = 4;
        loose.clear();
        bool isAny = false;
        for (const int i : shoulders) {
            const auto& [place, normal] = vertices[i];
            Vec3 face;
            for (const auto& [next, last] : Around(i))
                face += Cross(vertices[next].position - place, vertices[last].position - place);
            slack[i] = Clamp01((alike - Dot(face.Normalized(), normal.Normalized())) / softness);
            isAny |= slack[i] > 0;
        }
        if (!isAny)
            return;
        for (int ring = 0; ring < around; ++ring) {
            before = slack;
            for (const int i : shoulders) {
                float sum = 0;
                for (const Corner& corner : Around(i))
                    sum += before[corner.next];
                slack[i] = std::max(slack[i], sum / static_cast<float>(Around(i).size()));
            }
        }
        std::ranges::copy_if(shoulders, std::back_inserter(loose), [&](int i) { return slack[i] > 0; });
    }

    void Smooth(std::vector<SkinVertex>& vertices) const
    {
        constexpr int rounds = 20;
        for (int round = 0; round < rounds; ++round)
            for (const int i : loose) {
                Vec3 sum;
                for (const Corner& corner : Around(i))
                    sum += vertices[corner.next].position;
                Vec3& place = vertices[i].position;
                place = Lerp(place, sum / static_cast<float>(Around(i).size()), slack[i]);
            }
    }

    std::pair<uint32_t, uint32_t> known; ///< The mesh, and its version.
    std::vector<Corner> corners;         ///< Of all triangles, sorted by the vertex that they lie around.
    std::vector<int> firstCorner;        ///< Of each vertex.
    std::vector<int> between, shoulders, loose; ///< Vertices at the joints of limbs, those of them that an
                                                ///< upper arm does, and those that are inside out.
    std::vector<Hem> hems;
    std::vector<Pose> poses;          ///< Of the bones.
    std::vector<float> slack, before; ///< By how much a vertex goes where its neighbours are.

    DESCRIBE(PyjamasFold, Component, (skin))
};

}
