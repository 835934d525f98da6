// Conditions on the machine, the build and the player's settings.
#include "engine/rendering/Quality.h"
#include "engine/system/App.h"
#include "framework/wiring/CrossPlatformSystemLanguage.h"
#include "framework/wiring/MachineNames.h"
#include "framework/wiring/switches/SwitchConditionBases.h"

namespace framework {

/// Toolbox.
class SwitchConditionDevelopmentBuild : public SwitchCondition
{
public:
    // Nothing to configure and nothing kept: the build is asked on each call.
    bool HasMetCondition() const override { return App::IsDevelopmentBuild(); }
    std::string ConditionDescription() const override { return "当前版本为Development Build"; }

    DESCRIBE(SwitchConditionDevelopmentBuild, SwitchCondition, ())
};

/// Toolbox.
class SwitchConditionIsEditor : public SwitchCondition
{
public:
    bool isEditor = true;

    // Comparing with the flag lets one condition ask either question. With `isEditor` false and
    // the program running outside the editor, false equals false and the condition is met.
    bool HasMetCondition() const override { return App::IsEditor() == isEditor; }
    std::string ConditionDescription() const override
    {
        return isEditor ? "处于编辑器模式" : "未处于编辑器模式";
    }

    DESCRIBE(SwitchConditionIsEditor, SwitchCondition, (isEditor))
};

// Supplies just the current value and its label; the list and the test against it are left to the
// base class.
class SwitchConditionDeviceType : public SwitchConditionValueInList<DeviceKind>
{
    DeviceKind CurrentValue() const override { return Device::Kind(); }
    std::string ValueTypeName() const override { return "设备类型"; }

    DESCRIBE(SwitchConditionDeviceType, SwitchConditionValueInList<DeviceKind>, ())
};

/// Toolbox.
class SwitchConditionSystemLanguage : public SwitchConditionValueInList<SystemLanguage>
{
public:
    // Chooses where the language comes from, and `ValueTypeName` follows it, so that the label
    // fits the value being compared.
    bool useCrossPlatformSystemLanguage = true;

private:
    SystemLanguage CurrentValue() const override
    {
        return useCrossPlatformSystemLanguage ? CrossPlatformSystemLanguage::Current() : Device::Language();
    }
    std::string ValueTypeName() const override
    {
        return useCrossPlatformSystemLanguage ? "系统语言（跨平台）" : "系统语言";
    }

    DESCRIBE(SwitchConditionSystemLanguage, SwitchConditionValueInList<SystemLanguage>,
        (useCrossPlatformSystemLanguage))
};

/// Toolbox.
class SwitchConditionPlatform : public SwitchCondition
{
public:
    // Empty until filled in, and an empty list matches no platform.
    std::vector<Platform> activePlatforms;

    bool HasMetCondition() const override
    {
        // One match is enough, so order and duplicates in the list make no difference.
        return std::find(activePlatforms.begin(), activePlatforms.end(), Device::RunningPlatform()) !=
            activePlatforms.end();
    }
    std::string ConditionDescription() const override
    {
        // Says outright that an empty list can't be met, instead of ending in an empty list of
        // platforms.
        return activePlatforms.empty() ? "未指定任何平台！永远为false！"
                                       : "运行在以下平台: " + ToText(activePlatforms);
    }

    DESCRIBE(SwitchConditionPlatform, SwitchCondition, (activePlatforms))
};

/// Toolbox.
class SwitchConditionQualityLevel : public SwitchCondition
{
public:
    // Starts with level 0, so a condition left as it is holds at that level alone.
    std::vector<int> qualityLevels{0};

    bool HasMetCondition() const override
    {
        // Compares level numbers, not names, so the entries depend on the order of the quality
        // levels.
        return std::find(qualityLevels.begin(), qualityLevels.end(), Quality::Level()) != qualityLevels.end();
    }
    std::string ConditionDescription() const override
    {
        if (qualityLevels.empty())
            return "<color=red>未指定任何画质！永远为false！</color>";
        std::vector<std::string> names;
        // The range is checked before the name is looked up. With three levels, 2 gives its number
        // and name, while 3 or -1 gives the fixed text and no access outside the names.
        for (int level : qualityLevels)
            names.push_back(level >= 0 && level < Quality::Count()
                    ? Strings::Format("({0}){1}", level, Quality::Names()[level])
                    : "无效画质");
        return "在以下画质: " + Strings::Join(names, ", ");
    }

    void OnEnable() override
    {
        // The level may have changed while this was disabled and not listening, so the condition
        // reports once before it subscribes.
        OnConditionChanged();
        Quality::Changed.Add(this, &SwitchConditionQualityLevel::OnQualityChanged);
    }
    void OnDisable() override
    {
        // The event belongs to `Quality` and not to this component, so the subscription has to be
        // taken back here, or a disabled condition would go on reporting.
        Quality::Changed.Remove(this, &SwitchConditionQualityLevel::OnQualityChanged);
    }

private:
    // Both arguments are dropped, because `HasMetCondition` reads the level itself.
    void OnQualityChanged(int, int) { OnConditionChanged(); }

    DESCRIBE(SwitchConditionQualityLevel, SwitchCondition, (qualityLevels))
};

}
