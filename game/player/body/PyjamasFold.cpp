#include "engine/rendering/Renderer.h"
#include "engine/rendering/draw/Skin.h"
#include "game/Game.h"

namespace game {

/// An arm that reaches past his ear turns the cloth on his shoulder inside out, which looked torn. Where
/// bones do that, his pyjamas lie in a smooth fold.
class PyjamasFold : public Component
{
public:
    Ref<SkinnedMeshRenderer> skin;

    void OnEnable() override { Skin::Bent.Add(this, &PyjamasFold::Ease); }
    void OnDisable() override { Skin::Bent.Remove(this, &PyjamasFold::Ease); }

private:
    void Ease(const SkinnedMeshRenderer* bent, std::vector<SkinVertex>* vertices)
    {
        if (bent != skin)
            return;
        const std::pair cloth{bent->mesh->Id(), bent->mesh->Version()};
        if (std::exchange(known, cloth) != cloth)
            LearnCloth(*bent->mesh);
        FindWhatIsInsideOut(*bent->mesh, *vertices);
        constexpr int rounds = 20;
        for (int round = 0; round < rounds; ++round)
            for (const int i : loose) {
                Vec3 sum;
                for (const int other : neighbours[i])
                    sum += (*vertices)[other].position;
                Vec3& place = (*vertices)[i].position;
                place = Lerp(place, sum / static_cast<float>(neighbours[i].size()), slack[i]);
            }
    }

    void LearnCloth(const Mesh& mesh)
    {
        neighbours.assign(mesh.Vertices().size(), {});
        const std::vector<int>& corners = mesh.Triangles(0);
        for (size_t i = 0; i < corners.size(); ++i)
            neighbours[corners[i]].push_back(corners[i % 3 == 2 ? i - 2 : i + 1]);
    }

    /// Where faces no longer look the way that their bones turned them, and a bit around that.
    void FindWhatIsInsideOut(const Mesh& mesh, const std::vector<SkinVertex>& vertices)
    {
        constexpr float alike = 0.5f, softness = 0.3f;
        constexpr int around = 4;
        faces.assign(vertices.size(), {});
        const std::vector<int>& corners = mesh.Triangles(0);
        for (size_t i = 0; i < corners.size(); i += 3) {
            const Vec3 a = vertices[corners[i]].position;
            const Vec3 face =
                Cross(vertices[corners[i + 1]].position - a, vertices[corners[i + 2]].position - a);
            for (size_t corner = i; corner < i + 3; ++corner)
                faces[corners[corner]] += face;
        }
        slack.assign(vertices.size(), 0);
        for (size_t i = 0; i < vertices.size(); ++i)
            if (!neighbours[i].empty())
                slack[i] =
                    Clamp01((alike - Dot(faces[i].Normalized(), vertices[i].normal.Normalized())) / softness);
        for (int ring = 0; ring < around; ++ring) {
            before = slack;
            for (size_t i = 0; i < vertices.size(); ++i) {
                float sum = 0;
                for (const int other : neighbours[i])
                    sum += before[other];
                slack[i] =
                    std::max(slack[i], sum / static_cast<float>(std::max<size_t>(neighbours[i].size(), 1)));
            }
        }
        loose.clear();
        for (size_t i = 0; i < vertices.size(); ++i)
            if (slack[i] > 0)
                loose.push_back(static_cast<int>(i));
    }

    std::pair<uint32_t, uint32_t> known;      ///< The mesh, and its version.
    std::vector<std::vector<int>> neighbours; ///< Of each vertex, along the edges of the cloth.
    std::vector<Vec3> faces;
    std::vector<float> slack, before; ///< By how much a vertex goes where its neighbours are.
    std::vector<int> loose;

    DESCRIBE(PyjamasFold, Component, (skin))
};

}
