/*
 * Tests that the parts of a skin (colours, textures, numbers, texts and sounds) survive the way to
 * files and back, and that they are shown, edited and released properly. The usual path is to save
 * an edited copy of the authored skin, load a second copy from the same folder and compare the
 * two. Copies share that folder because it follows from the skin's directory and name, so a save
 * has to come before the load that should find it. Bad files, names that lead elsewhere and failed
 * writes are tried as well, and the last tests go through scene components.
 */
#include "engine/audio/AudioSource.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Device.h"
#include "engine/ui/graphics/UiImage.h"
#include "game/common/audio/MicrophoneRecorder.h"
#include "game/common/ui/ConfirmPanel.h"
#include "game/common/ui/HsbColorPicker.h"
#include "game/entities/skins/UgcSkinDisplayer.h"
#include "game/entities/skins/WavUtility.h"
#include "game/stories/photos/LocalStorageSettings.h"
#include "tests/support/AssetGame.h"
#include "tests/support/Wired.h"

using namespace game;

namespace {

class Skin : public testing::Test
{
protected:
    // One part of each kind, so that each letter of Kept stands for one file. The directory is
    // written with a backslash, yet its files are found below props/small.
    static constexpr const char* skinFile = R"(
$type: UgcSkin
storageType: External
directoryPath: 'props\small'
colors: {contents: [{identifierAsset: paint, colorMultiplier: 2}]}
textures: {contents: [{identifier: face}]}
floats: {contents: [{identifier: size}]}
texts: {contents: [{identifier: name}]}
audioClips: {contents: [{identifier: quack}]}
)";

    /// As a new run of the game finds it, before it is loaded.
    UgcSkin* Fresh(std::string name = "duck") { return authored->Duplicate(std::move(name)); }
    UgcSkin* Loaded()
    {
        UgcSkin* skin = Fresh();
        skin->Load();
        return skin;
    }
    // Changes the parts in memory only; nothing reaches the disk before Save.
    UgcSkin* Edited(std::string name = "duck")
    {
        UgcSkin* skin = Fresh(std::move(name));
        // The multiplier of 2 applies on reading: this comes back from Color() as {1, 0.5, 0, 1},
        // which is what Kept looks for.
        skin->colors->contents[0]->Color({0.5f, 0.25f, 0, 0.5f});
        skin->textures->contents[0]->Texture(Texture2D::Make(Image{2, 1, 3, {200, 200, 200, 200, 200, 200}}));
        skin->floats->contents[0]->Value(2.5f);
        skin->texts->contents[0]->Text("Frédéric");
        skin->audioClips->contents[0]->Clip(AudioClip::Make("", {0, 0.5f, -1, 1}, 2, 22050));
        return skin;
    }
    /// A letter for each part that is as `Edited` left it.
    static std::string Kept(const UgcSkin* skin)
    {
        const Texture2D* face = skin->FindUgcTextureByIdentifier("face")->Texture();
        const AudioClip* quack = skin->FindUgcAudioClipByIdentifier("quack")->Clip();
        // Sounds pass through 16 bits: 0.5 * 32767 is 16383.5 and is rounded to 16384, so the
        // exact value to expect is 16384 / 32767.
        const bool isSound = quack && quack->Channels() == 2 && quack->Rate() == 22050 &&
            quack->Samples() == std::vector{0.0f, 16384 / 32767.0f, -1.0f, 1.0f};
        // The picture is stored as a jpg, which is lossy, so 200 / 255 = 0.784 is compared with
        // some tolerance.
        return {skin->FindUgcColorByIdentifier("paint")->Color() == Color{1, 0.5f, 0, 1} ? 'c' : '-',
            face && face->Width() == 2 && std::abs(face->Pixel(1, 0).g - 0.784f) < 0.02f ? 'p' : '-',
            skin->FindUgcFloatByIdentifier("size")->Value() == 2.5f ? 'n' : '-',
            skin->FindUgcTextByIdentifier("name")->Text() == "Frédéric" ? 't' : '-', isSound ? 's' : '-'};
    }
    static std::string File(std::string_view name) { return Files::Join("Skins/props/small/duck", name); }
    // Leaves out YAML, the format of the assets, so that what remains was written by a skin or by
    // the test itself.
    static std::vector<std::string> AllFiles()
    {
        std::vector<std::string> files = Files::List(Files::DataFolder());
        std::erase_if(files, [](const std::string& file) { return file.ends_with(".yaml"); });
        return files;
    }

    AssetGame game{
        {{"duck", skinFile}, {"paint", "$type: IdentifierAsset"}, {"face", "$type: IdentifierAsset"},
            {"size", "$type: IdentifierAsset"}, {"quack", "$type: IdentifierAsset"},
            {"resources/local_storage_settings",
                "{$type: LocalStorageSettings, ugcPath: {defaultPathSetting: {childFolders: [Skins]}}}"}},
        R"(
- name: editor
  components: [UgcSkinColorPicker: {skin: duck, identifier: paint, colorPickerPanel: $panel/ConfirmPanel}]
  children:
  - name: duck
    id: duck
    components: [UgcSkinDisplayer, MeshRenderer, GenericColorDisplayer, UgcSkinColorDisplayer: {colorDisplayers: [$duck/GenericColorDisplayer]}]
- name: panel
  id: panel
  components: [ConfirmPanel]
  children:
  - {name: hue, id: hue, components: [Slider]}
  - {name: field, components: [HsbColorPicker: {hueSlider: $hue/Slider, sbMark: $mark/RectTransform}], children: [{name: mark, id: mark, components: [RectTransform]}]}
)"};
    LogRecorder log;
    // Has to be declared after `game`: members are initialised in order, and the asset can be
    // found only once the game has been set up.
    UgcSkin* authored = Assets::Find("duck", TypeOf<UgcSkin>())->As<UgcSkin>();
};

}

TEST_F(Skin, EveryPartComesBackHoweverOftenItIsSaved)
{
    Edited()->Save();
    EXPECT_EQ(Files::ReadText(File("size.txt")).content, "2.5");
    UgcSkin* second = Loaded();
    EXPECT_EQ(Kept(second), "cpnts");

    log.Clear();
    // Has the unchanged colour saved a second time. If the multiplied value went into the file, it
    // would come back as {2, 1, 0, 2} and the "c" would be lost.
    second->colors->contents[0]->OnChanged();
    // Zero counts as nothing to keep: Save removes the file instead of writing "0".
    second->floats->contents[0]->Value(0);
    second->Save();
    EXPECT_EQ(log.Count(LogKind::Info), 1);
    EXPECT_FALSE(Files::Exists(File("size.txt")));
    EXPECT_EQ(Kept(Loaded()), "cp-ts");
}

TEST_F(Skin, WhatWasReadGoesWhenSomethingElseIsRead)
{
    Edited()->Save();
    UgcSkin* skin = Loaded();
    UgcTexture& face = *skin->textures->contents[0];
    UgcAudioClip& quack = *skin->audioClips->contents[0];
    const Ref<Texture2D> firstFace = face.Texture();
    const Ref<AudioClip> firstQuack = quack.Clip();
    const std::string jpg = Files::ReadText(File("face.jpg")).content;
    Files::Delete(File("face.jpg"));
    skin->Load();
    // A part whose file has gone becomes empty on the next Load and does not keep the old picture.
    EXPECT_FALSE(face.Texture());
    Files::WriteText(File("face.jpg"), jpg);
    skin->Load();
    EXPECT_TRUE(face.Texture() && quack.Clip());
    // What an earlier Load made is destroyed when it is replaced. This holds for the sound too,
    // although its file was never touched.
    EXPECT_FALSE(firstFace);
    EXPECT_FALSE(firstQuack);
}

TEST_F(Skin, ABadFileCostsItsOwnPartAndOneLine)
{
    Edited()->Save();
    const std::string wav = Files::ReadText(File("quack.wav")).content;
    // Overwrites bytes in a copy of the good sound. In the usual WAV header, offset 16 holds the
    // size of the format chunk, 22 the channels, 24 the sample rate, 34 the bits per sample and 40
    // the size of the data.
    const auto patched = [&wav](size_t at, std::string bytes) {
        return std::string(wav).replace(at, bytes.size(), bytes);
    };
    struct Case
    {
        const char* file;
        std::string content;
        const char* kept;
    };
    // Among the cases are an empty file, JSON nested 60000 deep, JSON of the wrong shape, a file
    // of 40 MiB, a decimal comma, "nan", and a text that is too long. The sounds are cut off
    // inside the header, claim sizes that are huge or, read as signed numbers, negative, or state
    // no channels, no rate or 12 bits. The zero bytes are given as lists because a string literal
    // would end at the first of them.
    for (const Case& c : {Case{"paint.color", "red", "-pnts"}, Case{"paint.color", "", "-pnts"},
             Case{"paint.color", "{\"r\":" + std::string(60000, '['), "-pnts"},
             Case{"paint.color", "[1]", "-pnts"}, Case{"face.jpg", "\xff\xd8\xff\xe0 and no more", "c-nts"},
             Case{"face.jpg", std::string(40 << 20, 'x'), "c-nts"}, Case{"size.txt", "2,5", "cp-ts"},
             Case{"size.txt", "nan", "cp-ts"}, Case{"name.txt", std::string(2000, 'x'), "cpn-s"},
             Case{"quack.wav", wav.substr(0, 30), "cpnt-"},
             Case{"quack.wav", patched(40, "\xff\xff\xff\x7f"), "cpnt-"},
             Case{"quack.wav", patched(40, "\xfe\xff\xff\xff"), "cpnt-"},
             Case{"quack.wav", patched(16, "\xf0\xff\xff\xff"), "cpnt-"},
             Case{"quack.wav", patched(22, {0, 0}), "cpnt-"}, Case{"quack.wav", patched(24, {0, 0}), "cpnt-"},
             Case{"quack.wav", patched(34, "\x0c"), "cpnt-"}})
    {
        // Shows only the start of the content, which can be 40 MiB long.
        SCOPED_TRACE(c.file + (" " + c.content.substr(0, 44)));
        // Writes good files again, so that just the one replaced below is bad in this turn.
        Edited()->Save();
        Files::WriteText(File(c.file), c.content);
        log.Clear();
        UgcSkin* skin = Loaded();
        EXPECT_EQ(Kept(skin), c.kept);
        EXPECT_TRUE(skin->HasLoaded());
        EXPECT_EQ(log.Lines().size(), 1u);
        // The part is empty now because its file could not be read, not because someone cleared
        // it, so saving must not delete the file.
        skin->Save();
        EXPECT_TRUE(Files::Exists(File(c.file)));
    }
}

TEST_F(Skin, NoNameLeadsOutOfItsFolder)
{
    for (const char* name : {"..", "../duck", "/tmp/duck", ""})
        Edited(name)->Save();
    // Climbing is refused with backslashes too. Even "a/b", which climbs nowhere, is refused for
    // its slash; the directory in skinFile is parted by a backslash.
    for (const char* folder : {"..", "a\\..\\..", "a/b"}) {
        UgcSkin* skin = Edited();
        skin->directoryPath = folder;
        skin->Save();
    }
    EXPECT_EQ(AllFiles(), std::vector<std::string>());

    Files::WriteText("Skins/props/diary.txt", "mine");
    UgcSkin* skin = Edited();
    // Seen from Skins/props/small/duck, two steps up lead to Skins/props, so with its ending this
    // would name the diary. Save must not overwrite it, Load must not read it and Delete must not
    // remove it.
    skin->texts->contents[0]->Identifier("../../diary");
    skin->Save();
    skin->Load();
    EXPECT_NE(skin->texts->contents[0]->Text(), "mine");
    skin->Delete();
    EXPECT_EQ(AllFiles(), std::vector<std::string>{"Skins/props/diary.txt"});
    EXPECT_EQ(Files::ReadText("Skins/props/diary.txt").content, "mine");
}

TEST_F(Skin, WithoutAFolderAndOnConsolesThereAreNoFiles)
{
    const DeviceFacts desktop = Device::Facts();
    Device::Facts({.platform = Platform::Switch, .model = ""});
    Edited()->Save();
    // The desktop has to be back before the second half, or the console would again be the reason
    // why nothing is written.
    Device::Facts(desktop);
    LocalFilePathConfigure nowhere;
    nowhere.pathType = LocalFilePathConfigure::PathType::Empty;
    LocalStorageSettings::Instance().ugcPath.defaultPathSetting = nowhere;
    Edited()->Save();
    EXPECT_EQ(AllFiles(), std::vector<std::string>());
    // Not even an empty folder may be left behind.
    EXPECT_FALSE(Files::IsFolder("Skins"));
}

TEST_F(Skin, WhatCouldNotBeWrittenIsTriedAgain)
{
    // A file in the place of the folder makes the first Save fail.
    Files::WriteText("Skins/props", "a file where the folder should be");
    UgcSkin* skin = Edited();
    skin->Save();
    Files::Delete("Skins/props");
    // The same skin is saved again without a new edit, so parts that failed to be written must
    // still count as changed.
    skin->Save();
    EXPECT_EQ(Kept(Loaded()), "cpnts");
}

TEST_F(Skin, DestroysAndOverwritesOnlyWhatIsItsOwn)
{
    UgcSkin* edited = Edited();
    // This texture was handed in by the caller and not made by a Load, so the skin may let go of
    // it but must not destroy it.
    const Ref<Texture2D> given = edited->textures->contents[0]->Texture();
    edited->Save();
    UgcSkin* loaded = Loaded();
    // The copy shares the loaded texture and clip with its source. They have to outlive the
    // deletion of the source and go with the last skin that uses them.
    UgcSkin* twin = loaded->Duplicate("twin");
    const Ref<AudioClip> shared = twin->audioClips->contents[0]->Clip();

    edited->Load();
    EXPECT_NE(edited->textures->contents[0]->Texture(), given.Get());
    edited->Delete();
    loaded->Delete();
    EXPECT_TRUE(given);
    EXPECT_EQ(Kept(twin), "cpnts");
    twin->Delete();
    EXPECT_FALSE(shared);
}

TEST_F(Skin, APartCanBeLoadedOnALaterFrame)
{
    Edited()->Save();
    UgcSkin* skin = Fresh();
    // Only begins the reading: the text is still missing right after the call and is there some
    // frames later. A loaded part is not dirty, as it matches its file, and the helper object that
    // did the loading must be gone.
    skin->texts->contents[0]->LoadFromFile(skin->SystemSkinPath());
    EXPECT_EQ(Kept(skin), "-----");
    game.Frames(3);
    EXPECT_EQ(Kept(skin), "---t-");
    EXPECT_FALSE(skin->texts->contents[0]->Dirty());
    EXPECT_FALSE(game.Find("name file WWW Loader"));
}

TEST_F(Skin, IsShownAndTakenOffAgain)
{
    SceneObject* duck = Instantiate(game.Find("duck"));
    Renderer* renderer = duck->Get<Renderer>();
    Material* plain = Material::Make("Lit");
    renderer->SharedMaterial(plain);
    UgcSkinEmbedded embedded;
    UgcSkin* skin = embedded.Skin();
    // Gives the empty embedded skin the same parts as the authored one; the search for "paint" on
    // the next line depends on it.
    embedded.CreateNewIdsByOtherSkin(authored);
    skin->FindUgcColorByIdentifier("paint")->Color(Color::Red);
    IAgent<UgcSkin>::SetActorToChildren(duck, skin);
    EXPECT_EQ(renderer->SharedMaterial()->Color(), Color::Red);
    IAgent<UgcSkin>::SetActorToChildren(duck, nullptr);
    // The plain material itself is back, and it was never tinted: the colour went onto another
    // material, so other users of this one are not affected.
    EXPECT_EQ(renderer->SharedMaterial(), plain);
    EXPECT_NE(plain->Color(), Color::Red);
}

TEST_F(Skin, APickedColourIsSavedByYesAndTakenBackByNo)
{
    // Runs one round of the panel. The colour must show on the skin before the answer is given.
    // The plain field is compared, because Color() would apply the multiplier of 2.
    const auto pick = [this](Color color, bool yes) {
        Send(game.Find("editor"), "StartColorPicking");
        game.Get<HsbColorPicker>("field")->PickedColor(color);
        game.Frames(2);
        EXPECT_EQ(authored->colors->contents[0]->color, color);
        game.Get<ConfirmPanel>("panel")->Confirm(yes);
        game.Frames(120);
    };
    pick(Color::Red, true);
    pick(Color::Blue, false);
    // No brings back the red that was confirmed before, in memory as well as in the file.
    EXPECT_EQ(authored->colors->contents[0]->color, Color::Red);
    EXPECT_EQ(Loaded()->colors->contents[0]->color, Color::Red);
}

TEST(WavUtility, ReadsEveryDepth)
{
    TestGame game;
    // Six mono samples of 16 bits are 12 bytes, which with the header of 44 make 56. The size
    // field at offset 4 leaves out the first 8 bytes and so reads 48. The last sample, 2, is out
    // of range and is limited to 1.
    std::vector<uint8_t> file = WavUtility::FromAudioClip(*AudioClip::Make("", {0, 0, 0, 0, 0, 2}, 1, 8000));
    ASSERT_EQ(file.size(), 56u);
    EXPECT_EQ(file[4], 48);
    EXPECT_EQ(WavUtility::ToAudioClip(file, "")->Samples().back(), 1);
    // The file now ends in the bytes 00 c0, lowest first. With 8 bits the last sample is 0xc0 -
    // 128 = 64; with 16 it is -16384; with 24 and 32 bits, read as whole numbers, it is half of
    // the negative range.
    file[54] = 0;
    file[55] = 0xc0;
    for (const auto& [depth, last] :
        {std::pair{8, 64 / 127.0f}, {16, -16384 / 32767.0f}, {24, -0.5f}, {32, -0.5f}})
    {
        file[34] = static_cast<uint8_t>(depth);
        const AudioClip* clip = WavUtility::ToAudioClip(file, "");
        // The 12 bytes of data are 96 bits, which makes 12, 6, 4 or 3 frames. Only the depth is
        // changed in the header, so the count has to follow from it.
        EXPECT_EQ(clip->Frames(), 96 / depth);
        EXPECT_EQ(clip->Samples().back(), last);
    }
}

TEST_F(Skin, EachKindOfPartIsShownAndAskedAbout)
{
    Scenes::Load(game.Write("shown", Wired(R"(
- name: shown
  id: shown
  components:
  - UgcSkinDisplayer
  - RawImage
  - TextureDisplayer
  - UgcSkinTextureDisplayer: {identifier: face, displayNullTexture: true}
  - AudioSource
  - UgcSkinAudioClipDisplayer: {identifier: quack, onLoadedClip: @own, onDefaultClip: @usual}
  - UgcSkinNumberSync: {identifier: size, defaultValue: 7}
  - UgcSkinTextSync: {identifier: name, onValidText: @value}
  - UgcSkinInfoSync: {syncFloats: [{identifier: size, onHasUgc: @value}, {identifier: unknown, onHasUgc: @unknown}]}
  children:
  - name: body
    components:
    - MeshRenderer
    - ObjectRenderPartsInfo
    - UgcSkinRenderPartDisplayer:
        colorSettings: [{identifier: paint}]
        textureSettings: [{identifier: face}]
        floatSettings: [{identifier: size, materialPropertyName: _Cutoff}]
- name: has
  components:
  - SwitchConditionSkinHasUgcColor: {skin: duck, identifier: paint}
  - SwitchConditionSkinHasUgcTexture: {skin: duck, identifier: face}
  - SwitchConditionSkinHasUgcAudioClip: {skin: duck, identifier: quack}
)")));
    game.Frames();
    Renderer& body = *game.Get<Renderer>("body");
    body.SharedMaterial(Material::Make("Lit"));
    // Throws away whatever was said while the scene started, so that the next call gives only what
    // the skin causes.
    Overheard();
    Edited()->Save();
    // The files exist, but the authored skin has not been loaded yet, so it has no parts of its
    // own to show.
    for (SwitchCondition* condition : game.Find("has")->GetAll<SwitchCondition>())
        EXPECT_FALSE(condition->HasMetCondition()) << condition->Type().name;
    authored->Load();
    for (SwitchCondition* condition : game.Find("has")->GetAll<SwitchCondition>())
        EXPECT_TRUE(condition->HasMetCondition()) << condition->Type().name;

    IAgent<UgcSkin>::SetActorToChildren(game.Find("shown"), authored);
    const Texture* face = authored->FindUgcTextureByIdentifier("face")->Texture();
    // The words come in the order of the components. The identifier "unknown" is not in the skin,
    // so its event stays silent.
    EXPECT_EQ(Overheard(), "own Frédéric 2.5");
    EXPECT_EQ(NumberOn("shown"), 2.5f);
    EXPECT_EQ(game.Get<RawImage>("shown")->Texture(), face);
    EXPECT_EQ(
        game.Get<AudioSource>("shown")->Clip(), authored->FindUgcAudioClipByIdentifier("quack")->Clip());
    EXPECT_EQ(body.SharedMaterial()->MainTexture(), face);
    EXPECT_EQ(body.SharedMaterial()->Color(), Color(1, 0.5f, 0, 1));
    EXPECT_EQ(body.SharedMaterial()->Float("_Cutoff"), 2.5f);

    IAgent<UgcSkin>::SetActorToChildren(game.Find("shown"), nullptr);
    // Taking the skin away tells of the default clip and of nothing else. The number falls back to
    // its default of 7, and the picture is cleared because displayNullTexture is set.
    EXPECT_EQ(Overheard(), "usual");
    EXPECT_EQ(NumberOn("shown"), 7);
    EXPECT_FALSE(game.Get<RawImage>("shown")->Texture());
}

TEST_F(Skin, ARecordedSoundIsKeptByYesAndCanBeDeleted)
{
    Scenes::Load(game.Write("studio", R"(
- name: editor
  components:
  - UgcSkinAudioClipCustomizer: {skin: duck, identifier: quack}
  - UgcAudioClipMicrophoneRecorder: {recorderPanel: $panel/ConfirmPanel}
  - UgcAudioClipFileSelector
- {name: panel, id: panel, components: [ConfirmPanel, MicrophoneRecorder]}
)"));
    game.Frames();
    // No comes first: after a yes the file would exist, and a refused recording could no longer be
    // told from a kept one.
    for (const bool yes : {false, true}) {
        Order("editor", "StartRecording");
        game.Frames(2);
        // Puts in the same samples as Edited does, so that Kept can recognise the sound without a
        // microphone.
        game.Get<MicrophoneRecorder>("panel")->RecordAudioClip(
            AudioClip::Make("", {0, 0.5f, -1, 1}, 2, 22050));
        game.Get<ConfirmPanel>("panel")->Confirm(yes);
        game.Frames(120);
        EXPECT_EQ(Kept(Loaded()), yes ? "----s" : "-----");
    }
    Order("editor", "SelectByFileBrowser");
    EXPECT_TRUE(log.Contains("FileBrowser not implemented.")) << "it too was told which sound is meant";
    Order("editor", "Delete");
    // Loads a fresh copy, which shows that Delete has removed the file and not just the clip in
    // memory.
    EXPECT_EQ(Kept(Loaded()), "-----");
}
