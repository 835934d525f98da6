/*
 * Finds a mission template by its exact class and instantiates missions from it. Lookups go
 * through the shared factory, which builds its table from the template list on first use and keeps
 * it.
 */
#include "game/missions/designs/MissionFactory.h"
#include "game/flow/GameResources.h"
#include "game/missions/Mission.h"

namespace game {

MissionFactory* MissionFactory::Instance() { return GameResources::Shared(&GameResources::missionFactory); }

const Table<const TypeInfo*, Ref<Mission>>& MissionFactory::MissionByTypes() const
{
    // Templates added to the list after the first lookup are not seen, because the table is not
    // built again.
    if (!missionTemplateByTypes) {
        missionTemplateByTypes.emplace();
        for (Mission* missionTemplate : missionTemplates)
            if (missionTemplate)
                missionTemplateByTypes->Set(&missionTemplate->Type(), missionTemplate);
    }
    return *missionTemplateByTypes;
}

Mission* MissionFactory::TemplateOf(const TypeInfo& missionType)
{
    const MissionFactory* factory = Instance();
    // The key is the address of the type's description, so a base class does not find the template
    // of a derived one.
    return factory ? factory->MissionByTypes().Get(&missionType).Get() : nullptr;
}

Mission* MissionFactory::InstantiateMission(const TypeInfo& missionType)
{
    return Instantiate(TemplateOf(missionType));
}

EnumIdTemplateMissionDesignDict* EnumIdTemplateMissionDesignDict::Instance()
{
    return GameResources::Shared(&GameResources::idTemplateMissionDesign);
}

}
