// Sliders of the options that take effect only when the player lets go of them, as a change takes a moment.
#pragma once
#include "engine/system/Screen.h"
#include "engine/ui/widgets/Slider.h"
#include "framework/languages/LocalizedText.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/ui/menus/WidgetStates.h"
#include "framework/values/Ranges.h"
#include "framework/wiring/Events.h"

namespace framework {

class SettingSlider : public Component
{
public:
    Ref<Slider> slider;
    bool logInfo = false;

    void OnCreate() override;

protected:
    bool IsDragging() const { return isDraggingNumberSync && isDraggingNumberSync->ValueAsFloat() > 0; }
    virtual void OnDragEnded() = 0;

    bool hasInitialized = false; ///< Before that, changes of the slider are not the player's.

private:
    void HandleDragEnded(const Pointer&) { OnDragEnded(); }

    Ref<UiIsDraggingNumberSync> isDraggingNumberSync;

    DESCRIBE(SettingSlider, Component, (slider, logInfo))
};

/// Chooses the quality of the picture.
class QualityLevelSlider : public SettingSlider
{
public:
    int levelRangeMin = 0, levelRangeMax = 999;
    Ref<TextDisplayer> levelNameDisplayer;
    std::vector<LocalizedText> levelNames; ///< By level.
    IntEvent qualityLevelChangedBySet;

    int QualityLevel() const;
    void QualityLevel(int value);
    int LevelRangeMin() const { return levelRangeMin; }
    void LevelRangeMin(int value) { SetRange(levelRangeMin, value); }
    int LevelRangeMax() const { return levelRangeMax; }
    void LevelRangeMax(int value) { SetRange(levelRangeMax, value); }
    /// What the slider calls with its value.
    void SetQualityLevel(float floatQualityLevel);
    void SetQualityLevel(NumberBehaviour* qualityLevel);

    void OnEnable() override;
    void OnDisable() override;

protected:
    void OnDragEnded() override;

private:
    void SetRange(int& end, int value);
    void UpdateDisplay();
    std::string LevelName(int level) const;
    void ShowLevelName();
    void OnLanguageChanged(LocalizationLanguageTypes, LocalizationLanguageTypes) { ShowLevelName(); }

    DESCRIBE(QualityLevelSlider, SettingSlider,
        (levelRangeMin, levelRangeMax, levelNameDisplayer, levelNames, qualityLevelChangedBySet),
        ((void(int))QualityLevel, (void(int))LevelRangeMin, (void(int))LevelRangeMax,
            (void(float))SetQualityLevel, (void(NumberBehaviour*))SetQualityLevel))
};

/// Chooses the resolution of the screen among those of a fitting shape.
class ResolutionSlider : public SettingSlider
{
public:
    int maxResolutionsCount = 20; ///< The largest ones stay.
    ClampRangeFloat aspectRatioRange{{1.59f, 1.78f}};
    bool constraintFullscreenAspectRatio = true; ///< On the full screen only its own shape is offered.
    Ref<TextDisplayer> resolutionTextDisplayer;
    std::string resolutionTextFormat = "{0} x {1}";

    /// What the slider calls with its value.
    float ResolutionIndex() const { return static_cast<float>(resolutionIndex); }
    void ResolutionIndex(float value);
    void SetResolutionByCurrentIndex();
    const std::vector<Resolution>& Resolutions() const { return resolutions; }

    void OnEnable() override { Initialize(); }
    void OnAfterFrame() override;
    void OnDisable() override { hasInitialized = false; }

protected:
    void OnDragEnded() override;

private:
    void Initialize();
    void FindResolutions();
    int IndexOfScreen() const;
    void ShowResolution();

    std::vector<Resolution> resolutions; ///< The smallest first.
    int resolutionIndex = -1;
    bool fullScreenLastFrame = true;
    Vec2Int sizeShown; ///< The player may drag the window to another.

    DESCRIBE(ResolutionSlider, SettingSlider,
        (maxResolutionsCount, aspectRatioRange, constraintFullscreenAspectRatio, resolutionTextDisplayer,
            resolutionTextFormat),
        ((void(float))ResolutionIndex, SetResolutionByCurrentIndex))
};

}
