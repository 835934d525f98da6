#include "engine/meshes/Mesh.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/draw/Skin.h"
#include "game/Game.h"

namespace game {

/// Where his head lies upside down beside his collar, his neck would draw the skin below his jaw into it, so
/// that he looked sawn off there.
class JawStaysRound : public Component
{
public:
    Ref<SkinnedMeshRenderer> skin;
    Ref<Transform> headBone;

    void OnEnable() override { Skin::Bent.Add(this, &JawStaysRound::Fill); }
    void OnDisable() override { Skin::Bent.Remove(this, &JawStaysRound::Fill); }

private:
    /// A vertex below his jaw.
    struct Spot
    {
        int vertex;
        Vec3 still;  ///< Where it is on his head while his neck is straight.
        float share; ///< By which it can follow his head alone: his neck has to reach his collar.
    };

    void Fill(const SkinnedMeshRenderer* bent, std::vector<SkinVertex>* vertices)
    {
        if (bent != skin || !headBone)
            return;
        const std::pair mesh{bent->mesh->Id(), bent->mesh->Version()};
        if (std::exchange(known, mesh) != mesh)
            FindJaw(*bent);
        constexpr Vec3 middle{0, 0.17f, 0};
        constexpr float usual = 0.105f, far = 0.12f; // He gets so far while he crawls.
        const Quat turn = headBone->Rotation();
        const Vec3 place = headBone->Position();
        float sunk = 0;
        for (const auto& [i, still, share] : jaw)
            sunk = std::max(sunk,
                (Distance(still, middle) - Distance((*vertices)[i].position, place + turn * middle)) * share);
        if (const float part = InverseLerp(usual, far, sunk); part > 0)
            for (const auto& [i, still, share] : jaw)
                (*vertices)[i].position = Lerp((*vertices)[i].position, place + turn * still, share * part);
    }

    void FindJaw(const SkinnedMeshRenderer& bent)
    {
        constexpr float neck = -0.06f, chin = -0.03f;
        const Mesh& mesh = *bent.mesh;
        const auto head = std::ranges::find(bent.bones, headBone.Get(), &Ref<Transform>::Get);
        jaw.clear();
        if (head == bent.bones.end())
            return;
        for (const int i : mesh.VerticesOf(1)) {
            const BoneWeights& weights = mesh.Weights()[i];
            const Vec3 still = mesh.BindPoses()[head - bent.bones.begin()].Point(mesh.Vertices()[i]);
            for (int k = 0; k < 4; ++k)
                if (still.y > neck && weights.weights[k] > 0 &&
                    bent.bones[weights.bones[k]]->Name() == "Neck")
                    jaw.push_back({i, still, InverseLerp(neck, chin, still.y)});
        }
    }

    std::pair<uint32_t, uint32_t> known; ///< The mesh, and its version.
    std::vector<Spot> jaw;

    DESCRIBE(JawStaysRound, Component, (skin, headBone))
};

}
