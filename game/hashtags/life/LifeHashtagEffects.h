// What follows from a prop's hit points. The actor of each is the life function beside it.
#pragma once
#include "engine/maths/Curve.h"
#include "framework/wiring/agents/Agent.h"
#include "game/hashtags/life/LifeHashtagFunc.h"

namespace game {

class ResizeHashtag;

/// Gives hit points back one by one, while nothing hurts the prop.
class LifeHashtagRestorer : public AgentBehaviour<LifeHashtagFunc>
{
public:
    bool CanRestore() const { return canRestore; }
    void CanRestore(bool value);

    void OnFrame() override;
    void OnDisable() override { CanRestore(false); }

private:
    /// The main hashtag's own, whatever was imposed on the function.
    const LifeHashtagDeathSettings* DeathSettings() const;
    Routine Restore();

    bool canRestore = false;

    DESCRIBE(LifeHashtagRestorer, AgentBehaviour<LifeHashtagFunc>, (), ((bool() const)CanRestore))
};

/// Shrinks a prop as it loses life, by a resize hashtag of its own.
class LifeHashtagResizeFx : public AgentBehaviour<LifeHashtagFunc>
{
public:
    Curve scaleByLifeProgress{{0, 0}, {0.01f, 0.5f}, {1, 1}};

    class ResizeHashtag* ResizeHashtag();
    float SizePercentage() const { return sizePercentage; }
    void SizePercentage(float value);

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    Ref<class ResizeHashtag> resizeHashtag;
    Ref<HashtagContainer> container;
    float sizePercentage = 1;

    DESCRIBE(LifeHashtagResizeFx, AgentBehaviour<LifeHashtagFunc>, (scaleByLifeProgress),
        ((float() const)SizePercentage))
};

}
