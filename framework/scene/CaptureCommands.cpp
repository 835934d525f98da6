// Commands that take pictures of the game.
#include "engine/rendering/Camera.h"
#include "engine/rendering/Quality.h"
#include "engine/system/Screen.h"
#include "engine/text/DateTime.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/languages/Localization.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "framework/wiring/time/TimeScaler.h"

namespace framework {

/// Toolbox: Saves the picture on the screen to a file.
class ScreenshotCommand : public RoutineCommandBehavior
{
public:
    // Put directly in front of the name, so it has to keep its closing slash.
    static constexpr const char* ScreenShotsFolderPath = "ScreenShots/";

    float delay = 0;
    std::string screenshotName; ///< Empty: the time at which it is taken.
    int superSize = 1;          ///< How many times larger than the screen.
    BoundEvent<> onBeforeTaken;

    // Takes its name from screenshotName at the moment of the call, which is how
    // ScreenshotsLocalizedCommand names each of its pictures. Called directly, it skips the delay
    // and onBeforeTaken.
    virtual void Screenshot()
    {
        const std::string name =
            screenshotName.empty() ? GenerateScreenshotNameByDateTimeNow() : screenshotName;
        Screen::Capture(ScreenShotsFolderPath + name + ".png", superSize);
    }
    static std::string GenerateScreenshotNameByDateTimeNow()
    {
        const DateTime now = DateTime::Now();
        // Padding with zeros keeps the names in order of time when they are sorted as text: month
        // 3 becomes 03 and millisecond 7 becomes 007. The milliseconds keep apart pictures taken
        // within the same second.
        return Strings::Format("Screenshot_{0}-{1:00}-{2:00}_{3:00}-{4:00}-{5:00}-{6:000}", now.Year(),
            now.Month(), now.Day(), now.Hour(), now.Minute(), now.Second(), now.Millisecond());
    }

protected:
    Routine RoutineCommand() override
    {
        if (delay > 0)
            co_await Seconds(delay);
        // Raised before the wait for the end of the frame, so listeners can still change what this
        // frame shows.
        onBeforeTaken.Raise();
        co_await FrameEnd();
        Screenshot();
    }

    DESCRIBE(ScreenshotCommand, RoutineCommandBehavior, (delay, screenshotName, superSize, onBeforeTaken),
        (Screenshot))
};

/// Toolbox: Saves the same moment in several languages, and once more without the user interface.
class ScreenshotsLocalizedCommand : public ScreenshotCommand
{
public:
    enum class FilesOrganizeMethod
    {
        LanguagePostFix,
        SeperateLanguageFolders
    };

    std::vector<LocalizationLanguageTypes> languages{
        LocalizationLanguageTypes::Chinese, LocalizationLanguageTypes::English};
    FilesOrganizeMethod filesOrganizeMethod = FilesOrganizeMethod::LanguagePostFix;
    bool screenshotWithoutUi = true;

    void SetLanguagesByLocalizationSettings()
    {
        languages = LocalizationSettings::Instance().AvailableLanguageTypes();
    }

protected:
    Routine RoutineCommand() override
    {
        if (delay > 0)
            co_await Seconds(delay);
        // Noted before anything is changed, so that Restore can put everything back wherever the
        // routine is stopped after this.
        before.emplace(State{screenshotName, Localization::CurrentLanguage(), {}});
        // Settled once before the loop, so the pictures of one run share the same base even when
        // it is made from the time.
        const std::string base =
            screenshotName.empty() ? GenerateScreenshotNameByDateTimeNow() : screenshotName;
        // With game time standing still, the pictures can show the same moment although several
        // frames pass between them.
        TimeScaler::AddScale(0, this);

        // With Shot for {0} and English for {1}, the first pattern gives Shot_English and the
        // second English/Shot_English.
        const char* pattern =
            filesOrganizeMethod == FilesOrganizeMethod::LanguagePostFix ? "{0}_{1}" : "{1}/{0}_{1}";
        // Loops over a copy, because the routine waits inside the loop and
        // SetLanguagesByLocalizationSettings could replace the list meanwhile, which would leave
        // the iterators dangling.
        for (const LocalizationLanguageTypes language : std::vector(languages)) {
            Localization::CurrentLanguage(language);
            // Gives the texts a frame to take on the new language before the picture is taken.
            co_await NextFrame();
            screenshotName = Strings::Format(pattern, base, language);
            Screenshot();
            // Holds the language until the next frame, so a capture that is completed at the end
            // of this one still shows it.
            co_await NextFrame();
        }
        Localization::CurrentLanguage(before->language);
        if (screenshotWithoutUi) {
            for (Canvas* canvas : Scenes::FindAll<Canvas>())
                if (canvas->Enabled()) {
                    canvas->Enabled(false);
                    // Only canvases that were enabled are noted, so Restore doesn't switch on one
                    // that was already off.
                    before->canvases.push_back(canvas);
                }
            // The underscore keeps this name apart from the bare base; no language is added, since
            // this picture is taken once.
            screenshotName = base + "_";
            Screenshot();
            co_await NextFrame();
        }
        Restore();
    }
    void OnStopped() override { Restore(); }

private:
    /// What it changes while it takes its pictures.
    struct State
    {
        std::string screenshotName;
        LocalizationLanguageTypes language;
        std::vector<Ref<Canvas>> canvases;
    };

    // Runs both at the end of the routine and from OnStopped. The first call empties the state, so
    // a second one returns at once and can't overwrite later changes with old values.
    void Restore()
    {
        if (!before)
            return;
        for (const Ref<Canvas>& canvas : before->canvases)
            if (canvas)
                canvas->Enabled(true);
        // Still differs when the command was stopped in the middle of the language loop; otherwise
        // the language isn't set a second time.
        if (Localization::CurrentLanguage() != before->language)
            Localization::CurrentLanguage(before->language);
        screenshotName = before->screenshotName;
        TimeScaler::RemoveScaleFrom(this);
        before.reset();
    }

    // Filled only while pictures are being taken; empty means that there is nothing to put back.
    std::optional<State> before;

    DESCRIBE(ScreenshotsLocalizedCommand, ScreenshotCommand,
        (languages, filesOrganizeMethod, screenshotWithoutUi), (SetLanguagesByLocalizationSettings))
};
DESCRIBE_ENUM(ScreenshotsLocalizedCommand::FilesOrganizeMethod, LanguagePostFix, SeperateLanguageFolders)

/// Takes a photo as a texture: of what a camera sees, or of the whole picture with the user interface.
class TakePhotoCommand : public RoutineCommandBehavior
{
public:
    Ref<Camera> photoCamera;
    Ref<RectTransform> areaRectTransform; ///< The part of the screen; none for all of it.
    int maxWidth = 9999, maxHeight = 9999;
    TextureEvent onSuccess;

    Transform* PhotoCameraTransform() const { return photoCamera ? photoCamera->transform : nullptr; }
    // A null transform leaves the present camera in place.
    void PhotoCameraTransform(Transform* value)
    {
        if (value)
            photoCamera = value->Get<Camera>();
    }
    void SetPhotoCamera(Transform* value) { PhotoCameraTransform(value); }
    int MaxWidth() const { return maxWidth; }
    // At least 1, because the scale is this value divided by the width of the area, and zero or
    // less would leave a photo without size.
    void MaxWidth(int value) { maxWidth = std::max(value, 1); }
    int MaxHeight() const { return maxHeight; }
    void MaxHeight(int value) { maxHeight = std::max(value, 1); }
    /// Whoever shows the last photo then shows nothing.
    void DestroyPhotoTexture()
    {
        if (photoTexture)
            DestroyNow(photoTexture);
    }

protected:
    Routine RoutineCommand() override
    {
        // ReadPixels copies what has been drawn, so the frame has to be finished first.
        co_await FrameEnd();
        Rect area = Area();
        // The stricter limit wins and nothing is enlarged: an area of 1920 by 1080 with maxWidth
        // 960 and maxHeight 9999 gives min(1, 0.5, 9.26) = 0.5, hence a photo of 960 by 540.
        float scale = std::min({1.0f, maxWidth / area.width, maxHeight / area.height});
        // Only a camera can draw a smaller picture.
        Camera* camera = photoCamera ? photoCamera.Get() : scale < 1 ? Camera::Main() : nullptr;
        // Without any camera the pixels are read straight from the screen, which can't be scaled,
        // so the size limits don't apply then.
        if (!camera)
            scale = 1;
        area = {area.x * scale, area.y * scale, area.width * scale, area.height * scale};
        photoTexture = Texture2D::Make(static_cast<int>(area.width), static_cast<int>(area.height), false);
        if (camera)
            Read(area, *camera, scale);
        else
            photoTexture->ReadPixels(area);
        // Listeners receive the very texture that DestroyPhotoTexture later destroys, not a copy.
        onSuccess.Raise(photoTexture);
    }

private:
    /// In pixels, from the top left.
    Rect Area() const
    {
        const Vec2 screen(static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height()));
        if (!areaRectTransform)
            return {0, 0, screen.x, screen.y};
        const Rect area = ScreenRectOf(*areaRectTransform);
        // Turns the vertical axis round: on a screen 1080 high, a rectangle with y 100 and height
        // 200 gets y 1080 - 100 - 200 = 780. Sizes are at least 1, so the divisions in
        // RoutineCommand don't meet a zero.
        return {
            area.x, screen.y - area.y - area.height, std::max(area.width, 1.0f), std::max(area.height, 1.0f)};
    }
    /// Above the lowest quality it is drawn larger and averaged, which makes its edges smooth
    /// (supersampling).
    void Read(Rect area, Camera& camera, float scale)
    {
        const int finer = Quality::Level() > 0 ? 2 : 1;
        const float width = Screen::Width() * scale;
        // An upright screen may be narrower than the photo: the camera then sees more at both sides.
        const float beside = std::max({0.0f, -area.x, area.x + area.width - width});
        // The picture grows by this much at both sides, so the area moves along with it. For a
        // width of 1000 and an area from -100 to 1100, beside is 100, the picture is 1200 wide and
        // the area starts at 0.
        area.x += beside;
        RenderTexture* picture = RenderTexture::Make(
            RoundToInt(width + 2 * beside) * finer, RoundToInt(Screen::Height() * scale) * finer);
        // Both targets are shared with the rest of the rendering, so they are kept here and put
        // back below.
        RenderTexture* usualTarget = camera.Target();
        RenderTexture* usualActive = RenderTexture::Active();
        camera.Target(picture);
        camera.Render();
        RenderTexture::Active(picture);
        Texture2D* fine =
            Texture2D::Make(photoTexture->Width() * finer, photoTexture->Height() * finer, false, true);
        fine->ReadPixels({area.x * finer, area.y * finer, static_cast<float>(fine->Width()),
            static_cast<float>(fine->Height())});
        // Level 0 is the full picture and level 1 the one of half size. With finer at 2, a fine
        // texture of 800 by 600 thus yields the 400 by 300 of the photo; with 1 it is taken as it
        // is.
        photoTexture->Replace(fine->Level(finer - 1));
        DestroyNow(fine);
        // Both targets are put back before the picture is destroyed, so neither the camera nor the
        // active target is left pointing at it.
        RenderTexture::Active(usualActive);
        camera.Target(usualTarget);
        DestroyNow(picture);
    }

    Ref<Texture2D> photoTexture;

    DESCRIBE(TakePhotoCommand, RoutineCommandBehavior,
        (photoCamera, areaRectTransform, maxWidth, maxHeight, onSuccess),
        ((void(Transform*))PhotoCameraTransform, SetPhotoCamera, (void(int))MaxWidth, (void(int))MaxHeight,
            DestroyPhotoTexture))
};

}
