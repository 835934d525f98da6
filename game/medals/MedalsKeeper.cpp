#include "framework/saves/engines/HybridSaveEngine.h"
#include "game/medals/MedalsAgent.h"

namespace game {

/// Sees to it that the medals of the agent beside it outlast a day that is left half done, and so is never
/// saved. It adds them to the last save: at once when one is won, and their progress when the scene or the
/// game is left.
class MedalsKeeper : public Component
{
public:
    using Requires = Classes<MedalsAgent>;

    void Keep()
    {
        if (changed.empty() || HybridSaveEngine::Instance().State() != SaveEngine::StateTypes::Installed)
            return;
        SaveFileStorage::Active().Amend(
            [medals = std::exchange(changed, {})](const std::shared_ptr<SaveData>& saved) {
                ForEachMedal(medals, &Medal::CopyProgressTo, saved);
            });
    }

    void OnEnable() override
    {
        ForEachMedal(Get<MedalsAgent>()->medals,
            [this](Medal& medal) { medal.ProgressChanged.Add(this, &MedalsKeeper::OnProgressChanged); });
    }
    void OnDisable() override
    {
        Keep();
        if (const Ref<MedalsAgent> agent = Get<MedalsAgent>())
            ForEachMedal(agent->medals, [this](Medal& medal) {
                medal.ProgressChanged.Remove(this, &MedalsKeeper::OnProgressChanged);
            });
    }
    void OnAppPause(bool) override { Keep(); }
    void OnAppQuit() override { Keep(); }

private:
    void OnProgressChanged(Medal* medal, float)
    {
        if (std::find(changed.begin(), changed.end(), medal) == changed.end())
            changed.push_back(medal);
        if (medal->IsUnlocked())
            Keep();
    }

    std::vector<Ref<Medal>> changed;

    DESCRIBE(MedalsKeeper, Component, (), (Keep))
};

}
