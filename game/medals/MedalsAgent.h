#pragma once
#include "game/medals/Medal.h"

namespace game {

/// Lets scenes report, clear or award several medals at once.
class MedalsAgent : public Component
{
public:
    std::vector<Ref<Medal>> medals;

    void ReportProgress() { ForEachMedal(medals, &Medal::ReportProgress); }
    void Clear() { ForEachMedal(medals, &Medal::Clear); }
    void Unlock()
    {
        ForEachMedal(medals, [](Medal& medal) { medal.IsUnlocked(true); });
    }

    DESCRIBE(MedalsAgent, Component, (medals), (ReportProgress, Clear, Unlock))
};

}
