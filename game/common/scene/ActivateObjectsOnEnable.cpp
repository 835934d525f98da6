/*
 * Passes its own OnEnable and OnDisable on to a list of objects, which scenes can also switch by
 * hand through the same method.
 */
#include "game/Game.h"

namespace game {

/// Toolbox: Switches other objects on and off together with itself.
class ActivateObjectsOnEnable : public Component
{
public:
    std::vector<Ref<SceneObject>> activeSceneObjects;

    void ActivateSceneObjects() { SetSceneObjectsActive(true); }
    void DeactivateSceneObjects() { SetSceneObjectsActive(false); }
    void SetSceneObjectsActive(bool value)
    {
        // The former state is not kept, so OnDisable also switches off objects that were on
        // before.
        for (SceneObject* other : activeSceneObjects)
            if (other)
                other->Active(value);
    }

    void OnEnable() override { ActivateSceneObjects(); }
    void OnDisable() override { DeactivateSceneObjects(); }

    DESCRIBE(ActivateObjectsOnEnable, Component, (activeSceneObjects),
        (ActivateSceneObjects, DeactivateSceneObjects, SetSceneObjectsActive))
};

}
