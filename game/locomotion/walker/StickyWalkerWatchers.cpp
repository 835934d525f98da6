// What lets scenes react to a walker.
#include "framework/values/NumberSync.h"
#include "game/locomotion/walker/StickyWalker.h"

namespace game {

/// Toolbox: Tells when a walker begins and ceases to go sideward.
class StickyWalkerEventTrigger : public Component
{
public:
    // May be empty; OnFrame then counts as no sideward motion.
    Ref<StickyWalker> walker;
    BoundEvent<> onSidewardStart, onSidewardEnd;

    bool SidewardStarted() const { return sidewardStarted; }
    void SidewardStarted(bool value)
    {
        // The new value is stored before the event is raised, so listeners already read the new
        // state. Setting the same value again raises nothing.
        if (std::exchange(sidewardStarted, value) != value)
            (value ? onSidewardStart : onSidewardEnd).Raise();
    }

    void OnFrame() override
    {
        constexpr float leastStrength = 0.7f;
        // Checked each frame, but an event comes only at a crossing: -0.8 counts as 0.8 and starts
        // it, exactly 0.7 does not. Losing the walker midway gives false and so still raises the
        // end.
        SidewardStarted(walker && std::abs(walker->SidewardStrength()) > leastStrength);
    }

private:
    bool sidewardStarted = false;

    DESCRIBE(StickyWalkerEventTrigger, Component, (walker, onSidewardStart, onSidewardEnd),
        ((void(bool))SidewardStarted))
};

/// Toolbox: One of a walker's three wishes, from -1 to 1.
class StickyWalkerNumberSync : public AgentNumberSyncBase<StickyWalker>
{
public:
    enum class NumberType
    {
        ForwardStrength = 0,
        TurnStrength = 1,
        SidewardStrength = 2
    };
    NumberType numberType = NumberType::ForwardStrength;

    float MinValueAsFloat() const override { return -1; }

    void OnAuthored() override
    {
        // Looks below first and above only if that finds nothing, so a walker beneath wins over
        // one higher up.
        actor = GetBelow<StickyWalker>(true);
        if (!actor)
            actor = GetAbove<StickyWalker>();
    }

private:
    float SyncValue() const override
    {
        if (!actor)
            return 0;
        // Whatever is neither forward nor turn reads as sideward, so a further NumberType would
        // need its own case here.
        return numberType == NumberType::ForwardStrength ? actor->ForwardStrength()
            : numberType == NumberType::TurnStrength     ? actor->TurnStrength()
                                                         : actor->SidewardStrength();
    }

    DESCRIBE(StickyWalkerNumberSync, AgentNumberSyncBase<StickyWalker>, (numberType))
};
DESCRIBE_ENUM(StickyWalkerNumberSync::NumberType, ForwardStrength, TurnStrength, SidewardStrength)

/// Toolbox: Marks a ground for those who watch walkers cross its edges.
class StickyWalkerGroundProperties : public Component
{
public:
    bool triggerEdgeEvents = true;

    DESCRIBE(StickyWalkerGroundProperties, Component, (triggerEdgeEvents))
};

}
