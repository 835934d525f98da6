// Conditions on what is in the scene.
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderer.h"
#include "framework/wiring/Getters.h"
#include "framework/wiring/switches/SwitchConditionBases.h"

namespace framework {

/// Whether the active scene is one of those named.
class SwitchConditionActiveScene : public SwitchConditionValueInList<std::string>
{
public:
    // Governs the announcement alone: with it off, `HasMetCondition` still compares the scene that
    // is active when it is asked.
    bool switchOnActiveSceneChange = true;

    void OnEnable() override
    {
        Scenes::ActiveSceneChanged.Add(this, &SwitchConditionActiveScene::OnSceneChanged);
    }
    // Removes the same pair of object and method that `OnEnable` added, so a disabled condition no
    // longer announces scene changes.
    void OnDisable() override
    {
        Scenes::ActiveSceneChanged.Remove(this, &SwitchConditionActiveScene::OnSceneChanged);
    }

private:
    std::string CurrentValue() const override { return Scenes::Active().Name(); }
    std::string ValueTypeName() const override { return "当前激活场景名"; }
    // The scene handed over is not used, since `CurrentValue` reads the active one when the
    // condition is asked.
    void OnSceneChanged(Scene)
    {
        if (switchOnActiveSceneChange)
            OnConditionChanged();
    }

    DESCRIBE(SwitchConditionActiveScene, SwitchConditionValueInList<std::string>, (switchOnActiveSceneChange))
};

/// Toolbox: Whether some camera sees anything on the object or below it.
class SwitchConditionChildrenVisible : public SwitchCondition
{
public:
    // When off, `OnFrame` announces nothing, though the condition can still be asked.
    bool updateEachFrame = true;

    bool HasMetCondition() const override
    {
        const auto& renderers = childRenderers.GetComponentsInChildren(this, true);
        // An empty list gives false, and empty references are passed over.
        return std::any_of(renderers.begin(), renderers.end(),
            [](const Ref<Renderer>& renderer) { return renderer && renderer->IsVisible(); });
    }
    std::string ConditionDescription() const override { return "子物体可见"; }

    void OnFrame() override
    {
        if (!updateEachFrame)
            return;
        const bool isMet = HasMetCondition();
        // `std::exchange` stores the new answer and yields the former one, so a change is
        // announced once and not on each frame it lasts. From the initial false, the answers
        // false, true, true raise the event on the second frame alone.
        if (std::exchange(hasMetConditionLastFrame, isMet) != isMet)
            OnConditionChanged();
    }

private:
    mutable ComponentsGetter<Renderer> childRenderers;
    bool hasMetConditionLastFrame = false;

    DESCRIBE(SwitchConditionChildrenVisible, SwitchCondition, (updateEachFrame))
};

/// Whether so many active objects carry one of the tags.
class SwitchConditionHasTagObject : public SwitchCondition
{
public:
    std::vector<std::string> tagsToFind{"Enemy"};
    int targetCount = 1;
    float findInterval = 0.5f;

    int TargetCount() const { return targetCount; }
    void TargetCount(int value) { targetCount = value; }

    // Adds up the finds tag by tag and stops as soon as the sum is enough. With `targetCount` 3,
    // two objects under the first tag and one under the second give 2, then 3, and so true. Empty
    // tags are skipped before the lookup, and a tag listed twice counts twice.
    bool HasMetCondition() const override
    {
        int count = 0;
        for (const std::string& tag : tagsToFind)
            if (!tag.empty() && (count += static_cast<int>(Scenes::WithTag(tag).size())) >= targetCount)
                return true;
        return false;
    }
    std::string ConditionDescription() const override
    {
        if (tagsToFind.empty())
            return "未指定任何Tag！永远为false！";
        return Strings::Format(
            "有至少{0}个物体标记了这些Tag: {1}", targetCount, Strings::Join(tagsToFind, ", "));
    }

    // Starts the interval anew, so the first search after enabling waits until it has passed.
    void OnEnable() override { lastFindTime = Time::Now(); }
    void OnFrame() override
    {
        // Spares a search on each frame, at the price that listeners learn of a change late. With
        // 0.5, enabled at time 10, a frame at 10.5 still waits and one at 10.6 searches.
        if (Time::Now() - lastFindTime <= findInterval)
            return;
        lastFindTime = Time::Now();
        const bool isMet = HasMetCondition();
        if (std::exchange(lastFindResult, isMet) != isMet)
            OnConditionChanged();
    }

private:
    float lastFindTime = -100;
    bool lastFindResult = false;

    DESCRIBE(SwitchConditionHasTagObject, SwitchCondition, (tagsToFind, targetCount, findInterval),
        ((void(int))TargetCount))
};

/// Toolbox.
class SwitchConditionLightRenderMode : public SwitchCondition
{
public:
    Ref<Light> targetLight;
    std::vector<LightMode> renderModes{LightMode::PerVertex};
    bool switchOnRenderModeChanged = true;

    bool HasMetCondition() const override
    {
        // The light is tested first because its mode is read through it. An empty list of modes
        // gives false.
        return targetLight &&
            std::find(renderModes.begin(), renderModes.end(), targetLight->Mode()) != renderModes.end();
    }
    std::string ConditionDescription() const override
    {
        if (!targetLight)
            return "未指定targetLight！永远为false！";
        return Strings::Format("光源 {0} ", targetLight->Name()) +
            (renderModes.empty() ? "未指定任何渲染模式！永远为false！"
                                 : "渲染模式为: " + ToText(renderModes));
    }

    void OnFrame() override
    {
        if (!switchOnRenderModeChanged || !targetLight)
            return;
        const LightMode mode = targetLight->Mode();
        // Compares modes and not answers: a change between two listed modes is announced too,
        // though the answer stays true.
        if (std::exchange(renderModeLastFrame, mode) != mode)
            OnConditionChanged();
    }

private:
    // A light in another mode than this one is announced on the first frame that looks at it.
    LightMode renderModeLastFrame = LightMode::Auto;

    DESCRIBE(SwitchConditionLightRenderMode, SwitchCondition,
        (targetLight, renderModes, switchOnRenderModeChanged))
};

}
