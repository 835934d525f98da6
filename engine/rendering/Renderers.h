#pragma once
#include "engine/rendering/Renderer.h"

namespace engine {

/// All renderers that are on, for whoever draws them.
class Renderers
{
public:
    static const std::vector<Renderer*>& All() { return all; }
    static void Add(Renderer& renderer);
    static void Remove(Renderer& renderer);
    static void MarkSeen(Renderer& renderer);
    static void Hide(Renderer& renderer, bool value) { renderer.isHiddenByDetail = value; }
    static bool IsHidden(const Renderer& renderer) { return renderer.isHiddenByDetail; }
    /// Remembers a renderer's own copy, to free it when nobody shows it any more.
    static void Own(Material& material);

private:
    static inline std::vector<Renderer*> all;
};

/// Logs a number that is none, naming the object, and gives false.
bool IsGood(float value, const EngineObject* whose, std::string_view what);

}
