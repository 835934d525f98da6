/*
 * Runs a boss whose progress is read from the water manager's number. Setup copies the first two
 * props into the cup and the water giant and gives the third to the spawner as its template. The
 * same number fills in the description, and the hint for the third prop is pointed at what the
 * spawner holds.
 */
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/values/NumberBehaviour.h"
#include "game/bosses/Boss.h"
#include "game/bosses/drink/WaterBallManager.h"
#include "game/entities/GameEntity.h"
#include "game/entities/copies/GameEntityGiant.h"
#include "game/missions/objectives/GameEntityObjective.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// The dream of a heap of drops to drink. Its props are the cup, what is poured from, and what tints.
class BossDrink : public Boss
{
public:
    Ref<WaterBallManager> waterManager;
    Ref<GameEntityGiant> cupGiant, waterGiant;
    Ref<TemplateSpawner> tinterSpawner;
    Ref<Merchandise> defaultCup, defaultWater;
    Ref<GameEntity> defaultTinter;

    /// What he stirs with is a copy.
    Objectives GetObjectivesForHintMission(Objectives objectives) override
    {
        // Place 2 belongs to the tinter, as in the setup below. The objective is replaced by one
        // for the entity below the spawner, while its hint text is kept.
        if (objectives.size() > 2 && objectives[2] && tinterSpawner)
            objectives[2] = std::make_shared<GameEntityObjective>(
                tinterSpawner->GetBelow<GameEntity>().Get(), objectives[2]->LocalizedHint());
        return objectives;
    }
    float GetProgress() const override { return Sips() ? Sips()->Progress() : 0; }
    std::string FormatDescription(const std::string& descriptionFormat) override
    {
        return Sips() ? Fill(descriptionFormat, Sips()->ValueAsFloat(), Sips()->MaxValueAsFloat())
                      : Fill(descriptionFormat, unknownNumber, unknownNumber);
    }

protected:
    void OnSetupCompleted() override
    {
        if (const MerchandiseOrGameEntity cup = GetCustomizeProp(0, defaultCup); cupGiant && !cup.IsEmpty())
            cupGiant->CopyFrom(cup);
        if (waterGiant)
            waterGiant->CopyFrom(GetCustomizeProp(1, defaultWater));
        // Only an entity will do here: merchandise in this place counts as none, and the default
        // tinter steps in. If that is missing too, the spawner keeps its own template.
        GameEntity* tinter = GetCustomizeProp(2, nullptr).GameEntity();
        if (tinterSpawner && (tinter || defaultTinter))
            tinterSpawner->TemplateAsObject(tinter ? tinter : defaultTinter.Get());
    }

private:
    // Null until a manager with a number is set; callers then show 0 progress and unknown numbers.
    const NumberBehaviour* Sips() const
    {
        return waterManager ? waterManager->consumeProgressSync.Get() : nullptr;
    }

    DESCRIBE(BossDrink, Boss,
        (waterManager, cupGiant, waterGiant, tinterSpawner, defaultCup, defaultWater, defaultTinter))
};

}
