#include "engine/ui/graphics/UiText.h"
#include "engine/ui/widgets/InputField.h"
#include "framework/saves/SavableBytes.h"
#include "framework/saves/SaveFile.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/Events.h"

namespace framework {

/// Toolbox: Shows and takes the text of a save, for developers.
class SaveFileDebugger : public Component
{
public:
    Ref<SaveFile> saveFile; ///< None: the save in use.
    StringEvent onToJson;

    SaveFile& TargetSaveFile() const { return saveFile ? *saveFile : SaveFileStorage::Active(); }
    void ToJson() { onToJson.Raise(TargetSaveFile().Data()->Json()); }
    /// Always into the save in use.
    void ReadJson(const std::string& jsonText) { SaveFileStorage::Active().Data()->Json(jsonText); }
    void ReadJsonFrom(const Ref<InputField>& inputField) { ReadJson(inputField->Text()); }
    void ReadJsonFrom(const Ref<UiText>& text) { ReadJson(text->Text()); }

    DESCRIBE(SaveFileDebugger, Component, (saveFile, onToJson),
        (ToJson, ReadJson, (void(const Ref<InputField>&))ReadJsonFrom,
            (void(const Ref<UiText>&))ReadJsonFrom))
};

/// Toolbox: How often a save was loaded.
class SaveFileNumberSync : public AgentNumberSyncBase<SaveFile>
{
public:
    enum class NumberType
    {
        LoadedTimes
    };

    NumberType numberType = NumberType::LoadedTimes;

    float MaxValueAsFloat() const override { return 2147483648.0f; }

private:
    Ref<SaveFile> DefaultActor() const override { return &SaveFileStorage::Active(); }
    float SyncValue() const override
    {
        const Ref<SaveFile> file = Actor();
        return file ? static_cast<float>(file->LoadedTimes()) : 0;
    }

    DESCRIBE(SaveFileNumberSync, AgentNumberSyncBase<SaveFile>, (numberType), (MaxValueAsFloat))
};
DESCRIBE_ENUM(SaveFileNumberSync::NumberType, LoadedTimes)

/// For as long as the last save could not be written, shows something that says so, and has it tried again;
/// so too the photos.
class UnwrittenSaveNotice : public Component
{
public:
    Ref<SceneObject> shown;
    float secondsBetweenTries = 10;

    void OnFrame() override
    {
        const bool isUnwritten = SaveFileStorage::Active().IsUnwritten();
        if (shown)
            shown->Active(isUnwritten);
        if (!isUnwritten && !BytesFile::AreAnyUnwritten()) {
            lastTry = Time::UnscaledNow();
        } else if (Time::UnscaledNow() >= lastTry + secondsBetweenTries) {
            lastTry = Time::UnscaledNow();
            TryAgain();
        }
    }
    void OnAppPause(bool) override { TryAgain(); }
    void OnAppQuit() override { TryAgain(); }

private:
    static void TryAgain()
    {
        SaveFileStorage::Active().WriteAgain();
        BytesFile::WriteAgain();
    }

    float lastTry = 0;

    DESCRIBE(UnwrittenSaveNotice, Component, (shown, secondsBetweenTries))
};

}
