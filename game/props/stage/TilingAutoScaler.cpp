/*
 * Multiplies the texture tiling of the materials below some roots by a ratio taken from an
 * object's world scale. SetTiling finds the ratio and visits the mesh renderers; Tile looks up the
 * settings by shader and changes either the main texture scale or a named vector. The changes
 * build on the current values, so a second call with a ratio of 3 makes 9 times the first tiling.
 */
#include "engine/rendering/Material.h"
#include "engine/rendering/Renderer.h"
#include "game/Game.h"

namespace game {

/// Repeats the textures of a scaled object more often, so that their pattern keeps its size.
class TilingAutoScaler : public Component
{
public:
    struct TilingSettings
    {
        Ref<Shader> shader;
        // Leaves materials with this shader untouched.
        bool ignored = false;
        std::string tilingPropertyName; ///< A vector; empty: the scale of the main texture.

        DESCRIBE(TilingSettings, void, (shader, ignored, tilingPropertyName))
    };

    std::vector<TilingSettings> customTilingSettings;
    std::vector<Ref<Transform>> materialsGetRoots; ///< None: its own.
    Ref<Transform> objectRoot;                     ///< Whose largest scale counts.
    bool autoSetOnStart = false;
    Curve TilingScaleByObjectRatio; ///< For named properties only.
    float currentObjectLossyScaleRatio = 0;

    Transform* ObjectRoot() const { return objectRoot; }
    void ObjectRoot(Transform* value) { objectRoot = value; }

    /// Multiplies, with each call again.
    void SetTiling()
    {
        if (objectRoot) {
            const Vec3 scale = objectRoot->WorldScale();
            // A world scale of (2, 3, 1) gives 3; without a root the stored ratio stays in use.
            currentObjectLossyScaleRatio = std::max({scale.x, scale.y, scale.z});
        }
        // A root listed twice has its materials multiplied twice.
        for (const Transform* root : materialsGetRoots)
            if (root)
                root->object->EachBelow<MeshRenderer>([this](MeshRenderer& renderer) {
                    for (Material* material : renderer.OwnMaterials())
                        if (material)
                            Tile(*material);
                });
    }

    void OnCreate() override
    {
        // Filled before OnStart, which may already tile.
        if (materialsGetRoots.empty())
            materialsGetRoots.push_back(transform);
    }
    void OnStart() override
    {
        if (autoSetOnStart)
            SetTiling();
    }

private:
    TilingSettings SettingsFor(const Material& material) const
    {
        // The first match wins, so a second entry for the same shader has no effect.
        for (const TilingSettings& settings : customTilingSettings)
            if (settings.shader.Get() == material.Shader())
                return settings;
        // The defaults lead to the main texture, not ignored.
        return {};
    }
    void Tile(Material& material) const
    {
        const TilingSettings settings = SettingsFor(material);
        if (settings.ignored)
            return;
        const std::string& property = settings.tilingPropertyName;
        if (property.empty())
            return material.MainTextureScale(material.MainTextureScale() * currentObjectLossyScaleRatio);
        const float ratio = TilingScaleByObjectRatio.Evaluate(currentObjectLossyScaleRatio);
        // Only x and y change: (2, 2, 0.5, 0) with a ratio of 3 becomes (6, 6, 0.5, 0).
        material.Vector(property, Scale(material.Vector(property), Vec4{ratio, ratio, 1, 1}));
    }

    DESCRIBE(TilingAutoScaler, Component,
        (customTilingSettings, materialsGetRoots, objectRoot, autoSetOnStart, TilingScaleByObjectRatio,
            currentObjectLossyScaleRatio),
        ((void(Transform*))ObjectRoot, SetTiling))
};

}
