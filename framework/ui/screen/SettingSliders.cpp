/*
 * Turns the movements of a slider into a quality level or a screen resolution, and holds the
 * change back while the handle is dragged. The base class listens for the end of a drag and passes
 * it to OnDragEnded, where each slider applies what was picked; until then only the text follows
 * the handle. Values that arrive without a drag are applied at once. Both sliders ignore values
 * until hasInitialized is set, because filling in the range and the position can itself make the
 * slider report a value.
 */
#include "framework/ui/screen/SettingSliders.h"
#include "engine/rendering/Quality.h"

namespace framework {

void SettingSlider::OnCreate()
{
    // Without a slider nothing is subscribed, and IsDragging stays false, so values count as
    // final.
    if (!slider)
        return;
    isDraggingNumberSync = slider->Get<UiIsDraggingNumberSync>();
    if (!isDraggingNumberSync) {
        isDraggingNumberSync = slider->object->Add<UiIsDraggingNumberSync>();
        if (logInfo)
            Log::Info(this, "Add {0} to {1}", "UiIsDraggingNumberSync", slider);
    }
    isDraggingNumberSync->DragEnded.Add(this, &SettingSlider::HandleDragEnded);
}

int QualityLevelSlider::QualityLevel() const { return Quality::Level(); }

// Doesn't move the slider. Setting the current level again ends here without an event, which also
// stops a listener that sends the level straight back.
void QualityLevelSlider::QualityLevel(int value)
{
    if (!hasInitialized || value == Quality::Level())
        return;
    Quality::Level(value);
    ShowLevelName();
    qualityLevelChangedBySet.Raise(value);
}

// 1.6 becomes level 2 when no drag is going on; during a drag only the name changes.
void QualityLevelSlider::SetQualityLevel(float floatQualityLevel)
{
    if (IsDragging()) {
        if (logInfo)
            Log::Info(this, "Cannot SetQualityLevel while dragging slider.");
        ShowLevelName();
    } else {
        QualityLevel(RoundToInt(floatQualityLevel));
    }
}

void QualityLevelSlider::SetQualityLevel(NumberBehaviour* qualityLevel)
{
    if (qualityLevel)
        SetQualityLevel(qualityLevel->ValueAsFloat());
}

void QualityLevelSlider::OnDragEnded()
{
    if (logInfo)
        Log::Info(this, "Set quality level on drag ended");
    // The values reported during the drag were not kept, so the final one is read from the slider.
    QualityLevel(RoundToInt(slider->Value()));
}

// Takes either end of the range by reference, so both setters share it. A negative value is stored
// as 0, and a disabled slider catches up in OnEnable.
void QualityLevelSlider::SetRange(int& end, int value)
{
    if (value == end)
        return;
    end = std::max(value, 0);
    if (EnabledAndActive())
        UpdateDisplay();
}

void QualityLevelSlider::OnEnable()
{
    // Must come before hasInitialized is set, or the slider's own reports could change the
    // quality.
    UpdateDisplay();
    Localization::LanguageChanged.Add(this, &QualityLevelSlider::OnLanguageChanged);
    hasInitialized = true;
    const int level = Quality::Level(), allowed = Clamp(level, levelRangeMin, levelRangeMax);
    if (level == allowed)
        return;
    Log::Info(this, "Current quality level {0} ({1}) is out of {2} range ({3}~{4}). Clamp it.", level,
        LevelName(level), "QualityLevelSlider", levelRangeMin, levelRangeMax);
    // Works only because hasInitialized is already true. With a range of 0 to 3, level 5 is
    // lowered to 3 and listeners are told.
    QualityLevel(allowed);
    Log::Info(this, "Quality level is clamped to {0}", QualityLevel());
}

void QualityLevelSlider::OnDisable()
{
    Localization::LanguageChanged.Remove(this, &QualityLevelSlider::OnLanguageChanged);
    hasInitialized = false;
}

void QualityLevelSlider::UpdateDisplay()
{
    if (slider) {
        slider->Minimum(static_cast<float>(std::max(levelRangeMin, 0)));
        // The default upper end of 999 is cut to the last existing level: with 6 levels the slider
        // runs from 0 to 5.
        slider->Maximum(static_cast<float>(std::min(Quality::Count() - 1, levelRangeMax)));
        slider->WholeNumbers(true);
        slider->Value(static_cast<float>(Quality::Level()));
    }
    ShowLevelName();
}

// Falls back to the number where the name is missing or empty: with two names, level 2 reads
// "Lv.2".
std::string QualityLevelSlider::LevelName(int level) const
{
    std::string name;
    if (level >= 0 && level < static_cast<int>(levelNames.size()))
        name = levelNames[level].ToString();
    return name.empty() ? Strings::Format("Lv.{0}", level) : name;
}

// Reads the slider instead of Quality, so that during a drag the player sees the level that
// letting go would choose.
void QualityLevelSlider::ShowLevelName()
{
    if (levelNameDisplayer && slider)
        levelNameDisplayer->Text(LevelName(RoundToInt(slider->Value())));
}

void ResolutionSlider::ResolutionIndex(float value)
{
    if (!hasInitialized || resolutions.empty())
        return;
    // With 20 resolutions a value of 25 ends up as index 19. The list isn't empty here, so the
    // upper bound is at least 0.
    resolutionIndex = Clamp(RoundToInt(value), 0, static_cast<int>(resolutions.size()) - 1);
    ShowResolution();
    if (!IsDragging())
        SetResolutionByCurrentIndex();
    else if (logInfo)
        Log::Info(this, "Resolution index set to {0}, but cannot SetResolution while dragging slider.",
            resolutionIndex);
}

void ResolutionSlider::SetResolutionByCurrentIndex()
{
    if (!hasInitialized || resolutions.empty())
        return;
    const Resolution& wanted = resolutions[Clamp(resolutionIndex, 0, int(resolutions.size()) - 1)];
    Screen::SetResolution(wanted.width, wanted.height, Screen::IsFullScreen());
    if (logInfo)
        Log::Info(this, "SetResolution to {0} x {1}, fullScreen = {2}", wanted.width, wanted.height,
            Screen::IsFullScreen());
}

void ResolutionSlider::OnDragEnded()
{
    if (logInfo)
        Log::Info(this, "Set resolution after drag ended");
    SetResolutionByCurrentIndex();
}

// Rebuilds the list when the screen has changed, whoever changed it, this slider included. A new
// size has to wait until the drag ends, so that the handle isn't moved under the player's finger,
// but a switch of the full screen is handled at once.
void ResolutionSlider::OnAfterFrame()
{
    const bool isFullScreen = Screen::IsFullScreen();
    if (isFullScreen == fullScreenLastFrame) {
        if (!IsDragging() && sizeShown != Vec2Int{Screen::Width(), Screen::Height()})
            Initialize();
        return;
    }
    if (logInfo)
        Log::Info(this, "FullScreen changed from {0} to {1}, {2} to update resolutions.", fullScreenLastFrame,
            isFullScreen, "Initialize");
    Initialize();
}

void ResolutionSlider::Initialize()
{
    if (logInfo)
        Log::Info(this, "Initialize started");
    // Makes ResolutionIndex ignore what the slider reports while it is being filled.
    hasInitialized = false;
    // Has to be set before FindResolutions, which reads it to choose the range of shapes.
    fullScreenLastFrame = Screen::IsFullScreen();
    sizeShown = {Screen::Width(), Screen::Height()};
    FindResolutions();
    resolutionIndex = IndexOfScreen();
    if (slider) {
        slider->Minimum(0);
        // Converted before subtracting: an empty list gives -1, where the unsigned size would wrap
        // around.
        slider->Maximum(static_cast<float>(resolutions.size()) - 1);
        slider->WholeNumbers(true);
        slider->Value(static_cast<float>(resolutionIndex));
    }
    // A window that was dragged to its size has none of those on offer.
    if (resolutionTextDisplayer)
        resolutionTextDisplayer->Text(
            Strings::Format(resolutionTextFormat, Screen::Width(), Screen::Height()));
    hasInitialized = true;
    if (logInfo)
        Log::Info(this, "Initialize finished");
}

static int Pixels(const Resolution& resolution) { return resolution.width * resolution.height; }
static bool IsSmaller(const Resolution& a, const Resolution& b) { return Pixels(a) < Pixels(b); }

// Filters by shape, keeps one entry for each size, sorts by pixel count and then cuts the list to
// its limit.
void ResolutionSlider::FindResolutions()
{
    ClampRangeFloat range = aspectRatioRange;
    if (fullScreenLastFrame && constraintFullscreenAspectRatio) {
        const Resolution& display = Screen::Display();
        const float aspect = float(display.width) / float(display.height);
        // The margin admits sizes that are rounded to whole pixels: on a 1920 x 1080 display
        // (1.778), 1366 x 768 (1.779) passes and 1280 x 800 (1.6) doesn't.
        range.min = aspect - 0.01f;
        range.max = aspect + 0.01f;
    }
    resolutions.clear();
    for (const Resolution& offered : Screen::Resolutions()) {
        if (!range.Contains(float(offered.width) / float(offered.height)))
            continue;
        // The same size can be offered at several refresh rates; only the fastest stays.
        const auto same = std::find_if(resolutions.begin(), resolutions.end(), [&](const Resolution& known) {
            return known.width == offered.width && known.height == offered.height;
        });
        if (same == resolutions.end()) {
            resolutions.push_back(offered);
        } else if (offered.RefreshRate() > same->RefreshRate()) {
            if (logInfo)
                Log::Info(this, "Resolution {0}x{1} {2:f1}hz replaced with higher refreshRate {3:f1}hz",
                    offered.width, offered.height, same->RefreshRate(), offered.RefreshRate());
            *same = offered;
        }
    }
    std::stable_sort(resolutions.begin(), resolutions.end(), IsSmaller);
    // The smallest stand in front after sorting: of 23 sizes with a limit of 20, the first 3 go. A
    // negative limit counts as 0 and empties the list.
    const int surplus = static_cast<int>(resolutions.size()) - std::max(maxResolutionsCount, 0);
    if (surplus > 0)
        resolutions.erase(resolutions.begin(), resolutions.begin() + surplus);
}

// Prefers an exact match, then the nearest pixel count, and on a tie the earlier entry. A window
// of 1300 x 700 (910000 pixels) gets 1280 x 720 (921600) rather than 1366 x 768 (1049088). Gives
// -1 only for an empty list.
int ResolutionSlider::IndexOfScreen() const
{
    const int width = Screen::Width(), height = Screen::Height();
    int nearest = -1;
    for (int i = 0; i < static_cast<int>(resolutions.size()); ++i) {
        if (resolutions[i].width == width && resolutions[i].height == height)
            return i;
        const auto distance = [&](int index) {
            return std::abs(Pixels(resolutions[index]) - width * height);
        };
        if (nearest < 0 || distance(i) < distance(nearest))
            nearest = i;
    }
    return nearest;
}

void ResolutionSlider::ShowResolution()
{
    if (resolutionTextDisplayer && resolutionIndex >= 0)
        resolutionTextDisplayer->Text(Strings::Format(
            resolutionTextFormat, resolutions[resolutionIndex].width, resolutions[resolutionIndex].height));
}

}
