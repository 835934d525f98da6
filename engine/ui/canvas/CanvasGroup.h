#pragma once
#include "engine/core/RectTransform.h"

namespace engine {

/// Fades, locks or lets through a whole part of the user interface. One no in the chain of groups counts.
class CanvasGroup : public Component
{
public:
    float alpha = 1;
    bool interactable = true;
    bool blocksRaycasts = true;

    float Alpha() const { return alpha; }
    void Alpha(float value);
    bool Interactable() const { return interactable; }
    void Interactable(bool value);
    bool BlocksRaycasts() const { return blocksRaycasts; }
    void BlocksRaycasts(bool value);

    /// Whether every group from an object upward lets its widgets be used.
    static bool AllowsUse(const SceneObject& object);
    /// Grows whenever the answer may have changed for somebody.
    static inline uint32_t useVersion = 0;

    void OnEnable() override { Changed(); }
    void OnDisable() override { Changed(); }

private:
    void Changed();

    DESCRIBE(CanvasGroup, Component, (alpha, interactable, blocksRaycasts),
        ((void(float))Alpha, (void(bool))Interactable, (void(bool))BlocksRaycasts))
};

}
