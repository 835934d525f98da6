#pragma once
#include "game/entities/life/Life.h"

namespace game {

/// Base of what watches a life: the one it is told, or else the nearest from its object upward.
template<class Base = Component>
class LifeWatcher : public Base
{
public:
    Ref<Life> life;

    /// None, with a warning, where there is none.
    Life* TargetLife() const
    {
        if (!life)
            const_cast<LifeWatcher*>(this)->life = this->template GetAbove<Life>();
        if (!life)
            Log::Warning(this->object, MissingLifeWarning(), *this);
        return life;
    }

protected:
    virtual std::string_view MissingLifeWarning() const { return "{0} cannot find Life."; }

    DESCRIBE(LifeWatcher, Base, (life))
};

}
