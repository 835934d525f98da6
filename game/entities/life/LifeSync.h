#pragma once
#include "game/entities/life/Life.h"

namespace game {

/// Copies the hit points of a life into the number of its bar, and takes the bar away with the life.
class LifeSync : public Component
{
public:
    Ref<class Life> life;
    Ref<NumberBehaviour> hitPoints;
    bool autoDestruct = true;

    class Life* Life() const { return life; }
    void Life(class Life* value) { life = value; }

    void OnFrame() override
    {
        if (life && hitPoints) {
            const FloatBehaviour* source = life->HitPoints();
            NumberBehaviour* shown = hitPoints;
            shown->MinValueAsFloat(source->MinValue());
            shown->MaxValueAsFloat(source->MaxValue());
            shown->ValueAsFloat(source->Value());
        }
        if (autoDestruct && (!life || life->Dead()))
            Destroy(object);
    }

    DESCRIBE(LifeSync, Component, (life, hitPoints, autoDestruct), ((void(class Life*))Life))
};

}
