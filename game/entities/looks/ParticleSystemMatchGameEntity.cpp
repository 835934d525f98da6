/*
 * Passes the cached bounds of the watched prop to the base class and has it fit the particle
 * system to them. In the first mode this happens at the start and at each later enabling, in the
 * second each frame; a new prop triggers it in every mode.
 */
#include "framework/wiring/agents/Agent.h"
#include "game/common/effects/ParticleSystemMatchBounds.h"
#include "game/entities/GameEntity.h"

namespace game {

/// Toolbox: Fits a particle system to a prop.
class ParticleSystemMatchGameEntity : public AgentBehaviour<GameEntity, ParticleSystemMatchBounds>
{
public:
    /// Each also fits it whenever it gets another prop.
    enum class SyncMode
    {
        OnAwake = 0,
        EveryFrame = 1,
        ViaScripting = 2
    };

    SyncMode syncMode = SyncMode::OnAwake;

    void SyncWithEntity()
    {
        // Without a prop the target bounds stay as they were last set, and the sync still runs
        // with them.
        if (actor)
            TargetBounds(actor->GetCachedBoundsSafely());
        Sync();
    }

    void OnEnable() override
    {
        // Before OnStart this does nothing. OnStart sets the flag and repeats the call, so the
        // first fit waits until then.
        if (hasStarted && syncMode == SyncMode::OnAwake)
            SyncWithEntity();
    }
    void OnStart() override
    {
        hasStarted = true;
        OnEnable();
    }
    void OnFrame() override
    {
        if (syncMode == SyncMode::EveryFrame)
            SyncWithEntity();
    }

private:
    void OnActorChanged(Ref<GameEntity> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        SyncWithEntity();
    }

    bool hasStarted = false;

    DESCRIBE(ParticleSystemMatchGameEntity, AgentBehaviour, (syncMode), (SyncWithEntity))
};
DESCRIBE_ENUM(ParticleSystemMatchGameEntity::SyncMode, OnAwake, EveryFrame, ViaScripting)

}
