// What scenes place for consoles.
#include "engine/rendering/Texture.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/LocalizedText.h"
#include "framework/platforms/PS4SaveDataProxy.h"
#include "framework/wiring/Events.h"

namespace framework {

/// Toolbox: Buttons with which developers try the console's save data.
class PS4SaveDataProxyTest : public Component
{
public:
    Ref<UiText> textSource;
    Ref<Texture2D> imageSource;
    std::string textFileName;
    std::string imageFileName;
    StringEvent onTextLoaded;
    TextureEvent onImageLoaded;

    // Without a texture the image is cleared, and SaveImage then writes nothing.
    void SetImage(Texture* texture) { imageSource = texture ? texture->As<Texture2D>() : nullptr; }
    void SaveText(bool isAsync)
    {
        Write(textFileName, SaveDataUtils::DataStringToBytes(textSource->Text()), isAsync, "Save text");
    }
    void SaveImage(bool isAsync)
    {
        if (imageSource)
            Write(imageFileName, Images::EncodeJpg(imageSource->Level()), isAsync, "Save image");
    }
    void LoadText(bool isAsync)
    {
        // The function must be free of captures to fit the plain pointer that Read takes, which is
        // why the component comes in as self.
        Read(textFileName, isAsync, "Load text", [](PS4SaveDataProxyTest& self, const Bytes& bytes) {
            self.onTextLoaded.Raise(SaveDataUtils::BytesToDataString(bytes));
        });
    }
    void LoadImage(bool isAsync)
    {
        Read(imageFileName, isAsync, "Load image", [](PS4SaveDataProxyTest& self, const Bytes& bytes) {
            std::string problem;
            // Bytes that give no image raise nothing, though LogEnd still reports the read itself
            // as a success.
            if (Texture2D* image = Texture2D::Decode(bytes, problem))
                self.onImageLoaded.Raise(image);
        });
    }
    void LogFileExists()
    {
        Log::Info({}, "File exists: text = {0}, image = {1}", Proxy().FileExists(textFileName),
            Proxy().FileExists(imageFileName));
    }
    void DeleteFiles()
    {
        Log::Info("Delete text & image files");
        Proxy().DeleteFile(textFileName);
        Proxy().DeleteFile(imageFileName);
    }

private:
    using Bytes = ConsoleSaveData::Bytes;

    static PS4SaveDataProxy& Proxy() { return *PS4SaveDataProxy::Instance(); }
    static void LogEnd(const char* what, bool success)
    {
        Log::Info({}, "{0} completed, success = {1}", what, success);
    }
    static void Write(const std::string& file, Bytes bytes, bool isAsync, const char* what)
    {
        // The bytes are moved into the asynchronous call, and its callback keeps only the pointer
        // to the label. The label must therefore outlive the call, as the literals passed in this
        // class do.
        if (isAsync)
            Proxy().WriteFileAsync(file, std::move(bytes), [what](bool success) { LogEnd(what, success); });
        else
            Proxy().WriteFile(file, bytes);
    }
    // Brings both ways of reading to one end, so that event and log don't depend on isAsync. A
    // file that can't be read at once becomes no success with empty bytes.
    void Read(const std::string& file, bool isAsync, const char* what,
        void (*use)(PS4SaveDataProxyTest&, const Bytes&))
    {
        // Holds a Ref and not a bare this, as the component may be destroyed before an
        // asynchronous read is over. The log line is written even then.
        auto end = [self = Ref(this), what, use](bool success, const Bytes& bytes) {
            // An empty file counts as read, but there is nothing to pass on, so the event stays
            // silent.
            if (self && success && !bytes.empty())
                use(*self, bytes);
            LogEnd(what, success);
        };
        if (isAsync) {
            Proxy().ReadFileAsync(file, end);
        } else {
            const std::optional<Bytes> bytes = Proxy().ReadFile(file);
            end(bytes.has_value(), bytes.value_or(Bytes()));
        }
    }

    DESCRIBE(PS4SaveDataProxyTest, Component,
        (textSource, imageSource, textFileName, imageFileName, onTextLoaded, onImageLoaded),
        (SetImage, SaveText, SaveImage, LoadText, LoadImage, LogFileExists, DeleteFiles))
};

/// Toolbox: Names the preferences among the console's save data, and goes.
class SetPS4PreferencesTitles : public Component
{
public:
    enum class DestroyTarget
    {
        Behaviour,
        SceneObject
    };

    LocalizedText title;
    LocalizedText subTitle;
    LocalizedText detail;
    DestroyTarget autoDestroyTarget = DestroyTarget::Behaviour;

    // Passes the texts as they read at this moment, once. After that the component has done its
    // work and goes, by default alone, or else together with its whole object.
    void OnStart() override
    {
        ConsoleSaveData::Instance().NamePreferences(title.ToString(), subTitle.ToString(), detail.ToString());
        if (autoDestroyTarget == DestroyTarget::Behaviour)
            Destroy(this);
        else
            Destroy(object);
    }

    DESCRIBE(SetPS4PreferencesTitles, Component, (title, subTitle, detail, autoDestroyTarget))
};
DESCRIBE_ENUM(SetPS4PreferencesTitles::DestroyTarget, Behaviour, SceneObject)

/// Toolbox: Waits for the preferences of a console that brings them late.
class GameCorePreferencesInitializer : public Component
{
public:
    // Has to be called from outside, as the component doesn't look for the preferences itself. It
    // serves for one call, since it then destroys itself.
    void OnPreferencesInit()
    {
        Log::Info(this, "Preferences initialized");
        Destroy(this);
    }

    DESCRIBE(GameCorePreferencesInitializer, Component, (), (OnPreferencesInit))
};

}
