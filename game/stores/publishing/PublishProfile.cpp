/*
 * Keeps one publish profile active and tells listeners when it changes. Apply hands the profile to
 * the shared ActivePublishProfileInfo, whose setter stores it and raises ActiveProfileChanged. The
 * switch condition listens to that event only while enabled and supplies the active profile as its
 * current value.
 */
#include "game/stores/publishing/PublishProfile.h"
#include "framework/wiring/Loaders.h"
#include "framework/wiring/switches/SwitchConditionBases.h"

namespace game {

void PublishProfileRoot::Apply()
{
    ActivePublishProfileInfo& info = ActivePublishProfileInfo::Instance();
    // Taken before the setter overwrites it, for the log.
    const Ref<PublishProfileRoot> previous = info.ActiveProfile();
    if (previous == this)
        return;
    info.ActiveProfile(this);
    Log::Info(this, "<color=green>{0}.{1} changed from {2} to {3}</color>", info.Name(), "ActiveProfile",
        previous, *this);
}

ActivePublishProfileInfo& ActivePublishProfileInfo::Instance()
{
    // Static, so that setters and listeners all meet the same object and its one event.
    static DataAssetResourcesLoader<ActivePublishProfileInfo> loader{"active_publish_profile_info"};
    return *loader.Object();
}

void ActivePublishProfileInfo::ActiveProfile(PublishProfileRoot* value)
{
    if (activeProfile == value)
        return;
    // Stored before the event is raised, so a listener that asks for the active profile gets the
    // new one.
    activeProfile = value;
    ActiveProfileChanged.Raise();
}

/// Toolbox: Whether this is one of some builds.
class SwitchConditionActivePublishProfile : public SwitchConditionValueInList<Ref<PublishProfileRoot>>
{
public:
    void OnEnable() override
    {
        ActivePublishProfileInfo::Instance().ActiveProfileChanged.Add(
            this, &SwitchConditionActivePublishProfile::OnConditionChanged);
    }
    void OnDisable() override
    {
        ActivePublishProfileInfo::Instance().ActiveProfileChanged.Remove(
            this, &SwitchConditionActivePublishProfile::OnConditionChanged);
    }

private:
    Ref<PublishProfileRoot> CurrentValue() const override
    {
        return ActivePublishProfileInfo::Instance().ActiveProfile();
    }
    std::string ValueTypeName() const override { return "当前Publish Profile"; }

    DESCRIBE(SwitchConditionActivePublishProfile, SwitchConditionValueInList<Ref<PublishProfileRoot>>, ())
};

}
