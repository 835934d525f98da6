// How the other things of a boss's scene reach the boss, and the props that it was handed.
#include "framework/wiring/agents/Agent.h"
#include "game/bosses/Boss.h"
#include "game/entities/GameEntity.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// Toolbox: Lets scenes end the boss.
class BossAgent : public AgentBehaviour<Boss>
{
public:
    void ForceComplete()
    {
        if (Boss* boss = Actor())
            boss->ForceComplete();
    }

private:
    Ref<Boss> DefaultActor() const override { return Boss::Instance(); }

    DESCRIBE(BossAgent, AgentBehaviour<Boss>, (), (ForceComplete))
};

/// Toolbox: Tells scenes of one of the boss's props.
class BossCustomizePropSync : public AgentBehaviour<Boss>
{
public:
    int index = 0;
    GameEntityEvent gameEntity;
    MerchandiseEvent merchandise;

    int Index() const { return index; }
    void Index(int value) { index = value; }
    float IndexAsFloat() const { return static_cast<float>(index); }
    void IndexAsFloat(float value) { index = TruncateToInt(value); }

    void Sync()
    {
        const Boss* boss = Actor();
        if (!boss)
            return;
        const MerchandiseOrGameEntity prop = boss->GetCustomizeProp(index, nullptr);
        if (prop.GameEntity())
            gameEntity.Raise(prop.GameEntity());
        if (prop.Merchandise())
            merchandise.Raise(prop.Merchandise());
    }

    void OnStart() override { Sync(); }

private:
    Ref<Boss> DefaultActor() const override { return Boss::Instance(); }

    DESCRIBE(BossCustomizePropSync, AgentBehaviour<Boss>, (index, gameEntity, merchandise),
        ((void(int))Index, (void(float))IndexAsFloat, Sync))
};

}
