#include "engine/rendering/Renderer.h"
#include "engine/rendering/draw/Skin.h"
#include "game/player/Player.h"
#include "game/player/body/PressesCloth.h"

namespace game {

/// His belly, sleeves and trousers are wider than the body that bears them, and would sink into what he lies
/// on, so that he looked cut off there. They are pressed instead, and stay round at the edge. Only what is
/// seen of him is.
class PyjamasGiveWay : public Component
{
public:
    Ref<SkinnedMeshRenderer> skin;

    void OnEnable() override { Skin::Bent.Add(this, &PyjamasGiveWay::Press); }
    void OnDisable() override { Skin::Bent.Remove(this, &PyjamasGiveWay::Press); }

private:
    void Press(const SkinnedMeshRenderer* bent, std::vector<SkinVertex>* vertices)
    {
        const Ref<Player> man = GetAbove<Player>();
        if (bent != skin || !man)
            return;
        const std::pair mesh{bent->mesh->Id(), bent->mesh->Version()};
        if (std::exchange(known, mesh) != mesh)
            FindCloth(*bent);
        const Bounds all = bent->Bounds();
        for (const Shape& shape : PressesCloth(*man, Shape::Box(all.center, all.Size())))
            PressBy(shape, *vertices);
    }

    void PressBy(const Shape& shape, std::vector<SkinVertex>& vertices) const
    {
        constexpr float soft = 0.012f, begins = 4 * soft;
        constexpr float deep = 0.09f, deepest = 0.15f; // A whole arm in there couldn't be pressed.
        Bounds near = shape.Bounds();
        near.Grow(2 * begins);
        for (const int i : cloth) {
            Vec3& place = vertices[i].position;
            if (!near.Contains(place))
                continue;
            const ShapeGap gap = Shape::Sphere(place, 0).Gap(shape, begins);
            const float share = Clamp01((deepest + gap.distance) / (deepest - deep));
            if (gap.distance < begins && share > 0)
                place += gap.normal * (soft * std::log1p(std::exp(-gap.distance / soft)) * share);
        }
    }

    /// All but what is on his head, as his nightcap gives way by itself.
    void FindCloth(const SkinnedMeshRenderer& bent)
    {
        const Mesh& mesh = *bent.mesh;
        cloth = mesh.VerticesOf(0);
        std::erase_if(cloth, [&](int i) {
            const BoneWeights& weights = mesh.Weights()[i];
            for (int k = 0; k < 4; ++k)
                if (const std::string& bone = bent.bones[weights.bones[k]]->Name();
                    weights.weights[k] > 0 && (bone == "Head" || bone == "Neck" || bone == "CapTip"))
                    return true;
            return false;
        });
    }

    std::pair<uint32_t, uint32_t> known; ///< The mesh, and its version.
    std::vector<int> cloth;              ///< Vertices.

    DESCRIBE(PyjamasGiveWay, Component, (skin))
};

}
