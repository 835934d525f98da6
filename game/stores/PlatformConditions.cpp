// Which store the game was built for, so that scenes show only that one's buttons. The answers never change.
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/Game.h"

namespace game {

/// Toolbox.
class SwitchConditionHaoYouEnabled : public SwitchCondition
{
public:
    // Fixed at compile time: nothing is asked of an SDK, so the condition holds whether or not a
    // service has started.
    bool HasMetCondition() const override { return true; }
    std::string ConditionDescription() const override { return "已激活“好游快爆”程序功能"; }

    DESCRIBE(SwitchConditionHaoYouEnabled, SwitchCondition, ())
};

/// Toolbox: Asks for a platform that this build is not for.
class SwitchConditionAbsentPlatform : public SwitchCondition
{
public:
    // The derived conditions add only their description; all of them answer false through this.
    bool HasMetCondition() const override { return false; }

    DESCRIBE(SwitchConditionAbsentPlatform, SwitchCondition, ())
};

/// Toolbox: The same, or its opposite.
class SwitchConditionNegatablePlatform : public SwitchCondition
{
public:
    bool negateResult = false;

    // The platform is absent, so the plain question gets false and the negated one true:
    // negateResult is itself the answer.
    bool HasMetCondition() const override { return negateResult; }

protected:
    // Keeps the text in step with negateResult: the prefix says "already" when it is off and "not"
    // when it is on.
    std::string Already() const { return negateResult ? "【未】" : "已"; }

    DESCRIBE(SwitchConditionNegatablePlatform, SwitchCondition, (negateResult))
};

/// Toolbox.
class SwitchConditionHuaWei : public SwitchConditionNegatablePlatform
{
public:
    std::string ConditionDescription() const override { return Already() + "激活华为SDK"; }

    DESCRIBE(SwitchConditionHuaWei, SwitchConditionNegatablePlatform, ())
};

/// Toolbox.
class SwitchConditionTaptapEnabled : public SwitchConditionNegatablePlatform
{
public:
    // Only the description depends on the module; the answer comes from negateResult alone,
    // whichever module is chosen.
    enum class ModuleType
    {
        Core = 0,
        Achievement = 10,
        CloudSave = 11
    };
    ModuleType moduleType = ModuleType::Core;

    std::string ConditionDescription() const override
    {
        // With CloudSave and negateResult set this gives “【未】激活TapTap云存档功能”.
        return Already() + "激活TapTap" + ModuleName() + "功能";
    }

private:
    const char* ModuleName() const
    {
        switch (moduleType) {
        case ModuleType::Core:
            return "核心";
        case ModuleType::Achievement:
            return "成就";
        case ModuleType::CloudSave:
            return "云存档";
        }
        // Reached for a number that is none of the enumerators; the description then reads as if
        // no module were named.
        return "";
    }

    DESCRIBE(SwitchConditionTaptapEnabled, SwitchConditionNegatablePlatform, (moduleType))
};
DESCRIBE_ENUM(SwitchConditionTaptapEnabled::ModuleType, Core, Achievement, CloudSave)

/// Toolbox.
class SwitchConditionTaptapPc : public SwitchConditionNegatablePlatform
{
public:
    std::string ConditionDescription() const override
    {
        // Asks what the build is, not whether something is active, so Already() doesn't fit. The
        // std::string is needed, since two character pointers can't be added.
        return std::string(negateResult ? "不是" : "是") + "TapTap PC版";
    }

    DESCRIBE(SwitchConditionTaptapPc, SwitchConditionNegatablePlatform, ())
};

/// Toolbox.
class SwitchConditionAppleSignInEnabled : public SwitchConditionAbsentPlatform
{
public:
    // The text names what is asked, not the outcome: it speaks of the feature as active while the
    // answer is false.
    std::string ConditionDescription() const override { return "已激活Sign in with Apple功能"; }

    DESCRIBE(SwitchConditionAppleSignInEnabled, SwitchConditionAbsentPlatform, ())
};

/// Toolbox.
class SwitchConditionStove : public SwitchConditionAbsentPlatform
{
public:
    std::string ConditionDescription() const override { return "激活了STOVE SDK"; }

    DESCRIBE(SwitchConditionStove, SwitchConditionAbsentPlatform, ())
};

/// Toolbox.
class SwitchConditionSteamworks : public SwitchConditionAbsentPlatform
{
public:
    std::string ConditionDescription() const override { return "激活了Steamworks插件"; }

    DESCRIBE(SwitchConditionSteamworks, SwitchConditionAbsentPlatform, ())
};

/// Toolbox.
class SwitchConditionWeGame : public SwitchConditionAbsentPlatform
{
public:
    std::string ConditionDescription() const override { return "激活了WeGame SDK"; }

    DESCRIBE(SwitchConditionWeGame, SwitchConditionAbsentPlatform, ())
};

/// Toolbox.
class SwitchConditionMobileServicesKit : public SwitchConditionAbsentPlatform
{
public:
    // Has no negateResult, unlike the Huawei and TapTap conditions, so no setting in a scene makes
    // this one true.
    std::string ConditionDescription() const override { return "已激活移动服务套件"; }

    DESCRIBE(SwitchConditionMobileServicesKit, SwitchConditionAbsentPlatform, ())
};

}
