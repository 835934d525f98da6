#pragma once
#include "framework/Framework.h"

namespace framework {

/// Decides how fast the game's time runs: the product of what everybody asks for, worked out once a frame.
/// Nobody else writes the scale of time. Physics steps shrink with it, so that slow motion stays smooth.
class TimeScaler
{
public:
    /// What one owner asks for.
    struct NumberWithSource
    {
        float value = 1;
        Ref<EngineObject> source;

        std::string ToString() const { return Strings::Format("{0} from: {1}", value, source); }
    };
    using Scale = std::shared_ptr<NumberWithSource>;

    /// Length of a physics step at scale 1.
    static float DefaultFixedDeltaTime();

    /// Counts until it is removed, also when its owner has been destroyed.
    static Scale AddScale(float value, EngineObject* source);
    /// Does nothing for one that is none, has no owner or counts already.
    static void AddScale(const Scale& numberWithSource);
    static void RemoveScale(const Scale& numberWithSource);
    /// The source may have been destroyed.
    static void RemoveScaleFrom(const RefBase& source);
    template<class Source>
    static void RemoveScaleFrom(Source* source)
    {
        RemoveScaleFrom(Ref<Source>(source));
    }
};

}
