#pragma once
#include "engine/rendering/Renderers.h"
#include "game/Game.h"

namespace game {

/// Marks what a dream is about, such as its giant. Of several he is photographed with the nearest.
class DreamFigure : public Component
{
public:
    float pitch = 20; ///< It is seen best from so much above.

    /// Of what is seen of it; none while that is nothing.
    std::optional<Bounds> Box() const
    {
        std::optional<Bounds> box;
        for (const Renderer* renderer : Renderers::All())
            if (renderer->As<MeshRenderer>() && renderer->object->IsBelow(object))
                Unite(box, renderer->Bounds());
        return box;
    }
    static const std::vector<DreamFigure*>& All() { return all; }

    void OnEnable() override { all.push_back(this); }
    void OnDisable() override { std::erase(all, this); }

private:
    static inline std::vector<DreamFigure*> all;

    DESCRIBE(DreamFigure, Component, (pitch))
};

}
