/*
 * Shows a colour on one component of the object, or passes it on to several displayers. The
 * generic displayer looks for its target on first use, keeps it in a variant, and both writes and
 * reads the colour by visiting that variant. The multiple displayer hands the colour to its whole
 * list but reads it back from one entry.
 */
#include "framework/values/ColorDisplayer.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/LensFlare.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/SpriteRenderer.h"
#include "engine/rendering/TextMesh.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "engine/system/App.h"
#include "engine/ui/graphics/Graphic.h"
#include "framework/wiring/Materials.h"

namespace framework {

// Text that can't be parsed is only logged, and the colour shown stays as it was.
void ColorDisplayer::DisplayHtmlColor(const std::string& text)
{
    engine::Color color;
    if (ParseWebColor(text, color))
        Display(color);
    else
        Log::Info(this, "DisplayHtmlColor failed to parse: {0}", text);
}

// Stores the component as target if it is there. A renderer counts only if it has a material, and
// one with the named property if a name is given; otherwise the search goes on, for example to the
// vertices of a mesh.
template<class T>
bool GenericColorDisplayer::Choose() const
{
    Ref<T> found = Get<T>();
    if constexpr (std::is_same_v<T, Renderer>) {
        const class Material* material = found ? found->SharedMaterial() : nullptr;
        if (!material || (!materialPropertyName.empty() && !material->HasProperty(materialPropertyName)))
            return false;
    }
    if (found)
        target = found;
    return bool(found);
}

// The unnamed parameter only serves to deduce the types from Target. The fold stops at the first
// success, so the order in Target is the order of preference.
template<class... T>
void GenericColorDisplayer::ChooseFirst(std::variant<std::monostate, Ref<T>...>&) const
{
    (Choose<T>() || ...);
}

const GenericColorDisplayer::Target& GenericColorDisplayer::Chosen() const
{
    // Index 0 means nothing was found yet, so the search is repeated on each call until it
    // succeeds. After that the choice is final, even if the component goes away.
    if (target.index() == 0)
        ChooseFirst(target);
    return target;
}

// Reading the colour comes through here too, so in play that also asks for the renderer's own
// material unless the shared one is tinted.
Material* GenericColorDisplayer::Material(Renderer& renderer) const
{
    return tintSharedMaterial || !App::IsPlaying() ? renderer.SharedMaterial() : renderer.OwnMaterial();
}

void GenericColorDisplayer::Display(engine::Color color)
{
    std::visit(
        [&]<class T>(const T& thing) {
            // Tested first, as an empty variant has no reference that the next branch could check.
            if constexpr (std::is_same_v<T, std::monostate>)
                Log::Warning(this, "Cannot find valid DisplayColor method on {0}!", *object);
            else if (!thing)
                return;
            else if constexpr (std::is_same_v<T, Ref<Renderer>>)
                SetColorFallbackToMain(Material(*thing), materialPropertyName, color);
            else if constexpr (std::is_same_v<T, Ref<MeshHolder>>)
                PaintVertices(thing->OwnMesh(), color);
            else if constexpr (std::is_same_v<T, Ref<ParticleSystem>>)
                thing->StartColor(color);
            else if constexpr (std::is_same_v<T, Ref<Camera>>)
                thing->Background(color);
            else
                thing->Color(color);
        },
        Chosen());
}

void GenericColorDisplayer::PaintVertices(Mesh* mesh, engine::Color color)
{
    if (mesh)
        mesh->Colors(std::vector<Color32>(mesh->VertexCount(), color));
    // Kept for GetDisplayingColor, which reads the first vertex and answers black before anything
    // was painted.
    paintedMesh = mesh;
}

engine::Color GenericColorDisplayer::GetDisplayingColor() const
{
    return std::visit(
        [&]<class T>(const T& thing) {
            if constexpr (std::is_same_v<T, std::monostate>)
                return engine::Color::Clear;
            else if (!thing)
                return engine::Color::Clear;
            else if constexpr (std::is_same_v<T, Ref<Renderer>>)
                return GetColorFallbackToMain(Material(*thing), materialPropertyName);
            else if constexpr (std::is_same_v<T, Ref<MeshHolder>>)
                return paintedMesh && !paintedMesh->Colors().empty()
                    ? engine::Color(paintedMesh->Colors().front())
                    : engine::Color::Black;
            else if constexpr (std::is_same_v<T, Ref<ParticleSystem>>)
                return thing->StartColor();
            else if constexpr (std::is_same_v<T, Ref<Camera>>)
                return thing->Background();
            else
                return thing->Color();
        },
        Chosen());
}

// The list may hold this displayer or one that leads back to it, hence the guard.
void MultiColorDisplayer::Display(engine::Color color)
{
    loopGuard.Run(*this, [&] {
        for (const Ref<ColorDisplayer>& displayer : colorDisplayers)
            if (displayer)
                displayer->Display(color);
    });
}

// The first displayer present answers for all, even if the others show something else; without one
// it is white.
engine::Color MultiColorDisplayer::GetDisplayingColor() const
{
    return loopGuard.Run(*this, [this] {
        for (const Ref<ColorDisplayer>& displayer : colorDisplayers)
            if (displayer)
                return displayer->GetDisplayingColor();
        return engine::Color::White;
    });
}

}
