/*
 * Checks the components that put a text, colour, sprite, texture or progress on whatever they find
 * beside them. A test sets a value through the displayer and reads it back both from the displayer
 * and from the component that shows it, which tells which target was picked. Where nothing fits,
 * the displayers write to the log and the game goes on. Colours and textures on shared meshes and
 * materials must go to a copy.
 */
#include "engine/rendering/Light.h"
#include "engine/rendering/SpriteRenderer.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/ui/displays/ProgressBar.h"
#include "framework/ui/displays/TextureDisplayer.h"
#include "framework/values/ColorDisplayer.h"
#include "framework/values/NumberBehaviour.h"
#include "framework/values/SpriteDisplayer.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/commands/CommandBehavior.h"

using namespace framework;

TEST(TextDisplayer, TellsOnlyOfTextsThatDiffer)
{
    TestGame game(R"(
- name: Ui
  components: [UiText: {text: same}, GenericTextDisplayer, FloatBehaviour: {currentValue: 0.5}]
- name: World
  components: [TextMesh, GenericTextDisplayer]
- name: Bare
  components: [GenericTextDisplayer]
)");
    int told = 0;
    std::vector<EventToken> tokens;
    auto displayer = [&](const char* name) {
        auto* found = game.Get<TextDisplayer>(name);
        // The tokens are kept outside the lambda so that the subscriptions last until the test
        // ends.
        tokens.push_back(found->TextChanged.Add([&](TextDisplayer*) { ++told; }));
        return found;
    };
    auto* ui = displayer("Ui");
    ui->Text("same");
    EXPECT_EQ(told, 0);
    ui->Display(AnyValue(7));
    EXPECT_EQ(game.Get<UiText>("Ui")->Text(), "7");
    ui->Display(AnyValue());
    EXPECT_EQ(ui->Text(), "");
    ui->Display(game.Get<NumberBehaviour>("Ui"));
    EXPECT_EQ(ui->Text(), "0.5");
    // The changes are "7", the empty text that an empty value gives, and "0.5" from the number
    // component. Setting "same" again was no change.
    EXPECT_EQ(told, 3);

    displayer("World")->Text("hello");
    EXPECT_EQ(game.Get<TextMesh>("World")->Text(), "hello");

    // None is not the empty text, so even that is news; and a text that comes later is found.
    auto* bare = displayer("Bare");
    told = 0;
    EXPECT_EQ(bare->GetDisplayingText(), nullptr);
    bare->Text("");
    EXPECT_EQ(told, 1);
    // The displayer has already been used without a target, so it must look again and not remember
    // that it found none.
    game.Find("Bare")->Add<UiText>();
    bare->Text("late");
    EXPECT_EQ(bare->Text(), "late");
}

TEST(Displayers, ThatShowThemselvesSaySoOnce)
{
    TestGame game(R"(
- {name: colour, id: colour, components: [MultiColorDisplayer: {colorDisplayers: [$colour, $colour]}]}
- {name: bar, id: bar, components: [CompositeProgressBar: {childProgressBars: [$bar, $bar]}]}
)");
    const LogRecorder log;
    // The displayer lists itself twice. It has to leave itself out, or the call would never
    // return, and it reports this once and not for each entry.
    game.Get<ColorDisplayer>("colour")->Color(Color::Red);
    EXPECT_EQ(log.Count(LogKind::Error), 1);
    game.Get<ProgressBar>("bar")->CurrentProgress(0.5f);
    // The recorder counts on from the colour's error, so 2 means one more from the bar.
    EXPECT_EQ(log.Count(LogKind::Error), 2);
}

TEST(Displayers, SayWhatTheyLackAndTheGameGoesOn)
{
    TestGame game(R"(
- {name: Bar, components: [MeshRenderer, MaterialFloatPropertyProgressBar]}
- {name: Count, id: count, components: [ObjectInstancesNumberDisplayer: {root: $count}]}
)");
    const LogRecorder log;
    // Bar has a renderer without a material, and Count has a root but no template to copy. Each
    // names the type of the reference it lacks.
    Send(game.Find("Bar"), "CurrentProgress", 0.5f);
    Send(game.Find("Count"), "Value", 3.0f);
    for (const std::string lack : {"Material", "SceneObject"})
        EXPECT_TRUE(log.Contains("a reference to " + lack + " is none")) << lack;
}

TEST(ColorDisplayer, ColoursWhatItFindsFirst)
{
    TestGame game(R"(
- name: Sprite
  components: [Light, SpriteRenderer, GenericColorDisplayer]
- name: Lamp
  components: [Light, GenericColorDisplayer]
- name: Vertices
  components: [MeshHolder, MeshRenderer, GenericColorDisplayer: {materialPropertyName: _Missing}]
- name: Empty
  components: [MeshHolder, GenericColorDisplayer]
- name: Flare
  components: [LensFlare, GenericColorDisplayer]
- name: Nothing
  components: [GenericColorDisplayer]
- name: Both
  components: [MultiColorDisplayer: {colorDisplayers: [$lamp/GenericColorDisplayer]}]
- name: Second
  id: lamp
  components: [Light, GenericColorDisplayer]
)");
    auto show = [&](const char* name, Color color) {
        auto* displayer = game.Get<ColorDisplayer>(name);
        displayer->Color(color);
        // Reading the colour back gives what is really shown, so a displayer without a usable
        // target returns something other than the colour asked for.
        return displayer->Color();
    };
    EXPECT_EQ(show("Sprite", Color::Red), Color::Red);
    EXPECT_EQ(game.Get<SpriteRenderer>("Sprite")->Color(), Color::Red);
    // The sprite renderer wins over the light even though the light comes first in the list of
    // components, and the light is left alone.
    EXPECT_EQ(game.Get<Light>("Sprite")->Color(), Color::White);
    EXPECT_EQ(show("Lamp", Color::Blue), Color::Blue);
    EXPECT_EQ(show("Flare", Color::Blue), Color::Blue);
    game.Get<MeshHolder>("Empty")->SharedMesh(Create<Mesh>("no vertices"));
    // A mesh without vertices has nowhere to keep a colour, so reading it back gives black.
    EXPECT_EQ(show("Empty", Color::Blue), Color::Black);

    auto& shownOn = game.Get<MultiColorDisplayer>("Both")->colorDisplayers;
    // An empty entry in front must be skipped without keeping the entries after it from being
    // coloured.
    shownOn.insert(shownOn.begin(), nullptr);
    EXPECT_EQ(show("Both", Color::Green), Color::Green);
    EXPECT_EQ(game.Get<Light>("Second")->Color(), Color::Green);
    shownOn.clear();
    // With no displayers left to ask, the colour reads as white.
    EXPECT_EQ(game.Get<ColorDisplayer>("Both")->Color(), Color::White);

    Mesh* shared = Mesh::BuiltIn("cube");
    // The material has no property called _Missing, so the colour goes to the vertices. The
    // built-in cube may be used by others, so it must stay without colours while a copy is
    // painted.
    game.Get<MeshHolder>("Vertices")->SharedMesh(shared);
    game.Get<Renderer>("Vertices")->SharedMaterial(Material::Make("Lit"));
    auto* vertices = game.Get<ColorDisplayer>("Vertices");
    EXPECT_EQ(vertices->Color(), Color::Black);
    vertices->DisplayHtmlColor("#FF0000");
    EXPECT_EQ(vertices->Color(), Color::Red);
    EXPECT_TRUE(shared->Colors().empty());

    LogRecorder log;
    EXPECT_EQ(show("Nothing", Color::Red), Color::Clear);
    EXPECT_TRUE(log.Contains("Cannot find valid DisplayColor method on Nothing"));
    vertices->DisplayHtmlColor("reddish");
    EXPECT_TRUE(log.Contains("DisplayHtmlColor failed to parse: reddish"));
    // A text that is no colour is reported and leaves the earlier red in place.
    EXPECT_EQ(vertices->Color(), Color::Red);
}

TEST(SpriteDisplayer, ShowsOnImageAndRenderer)
{
    TestGame game(R"(
- name: Icon
  components: [UiImage, SpriteRenderer]
  id: icon
- name: Swapper
  components: [SpriteDisplayerBehaviour: {target: $icon, setImageOverrideSprite: true}]
)");
    // Both sprites show the same texture, so the comparisons below tell them apart only as
    // objects.
    Sprite* own = Sprite::Make(Texture2D::White());
    Sprite* other = Sprite::Make(Texture2D::White());
    auto* image = game.Get<UiImage>("Icon");
    image->Sprite(own);
    auto* swapper = game.Get<SpriteDisplayerBehaviour>("Swapper");
    EXPECT_EQ(swapper->Sprite(), own);
    swapper->Sprite(other);
    EXPECT_EQ(swapper->Sprite(), other);
    // With setImageOverrideSprite the image gets the new sprite as an override and keeps its own
    // underneath, while the renderer, which has no such layer, is given the new one directly.
    EXPECT_EQ(image->Sprite(), own);
    EXPECT_EQ(game.Get<SpriteRenderer>("Icon")->Sprite(), other);
    // An image passed as an object stands for its own sprite and not for the override, so this
    // brings the first sprite back.
    swapper->SetSpriteByObject(image);
    EXPECT_EQ(swapper->Sprite(), own);
}

TEST(TextureDisplayer, ShowsOnRawImageOrMaterial)
{
    TestGame game(R"(
- name: Image
  components: [RawImage, TextureDisplayer]
- name: Box
  components: [MeshHolder, MeshRenderer, TextureDisplayer]
- name: Nothing
  components: [TextureDisplayer]
)");
    Texture* texture = Texture2D::White();
    game.Get<TextureDisplayer>("Image")->DisplaySpriteTexture(Sprite::Make(Texture2D::White()));
    EXPECT_EQ(game.Get<RawImage>("Image")->Texture(), texture);

    Material* shared = Material::Make("Lit");
    auto* renderer = game.Get<Renderer>("Box");
    renderer->SharedMaterial(shared);
    game.Get<TextureDisplayer>("Box")->Texture(texture);
    EXPECT_EQ(game.Get<TextureDisplayer>("Box")->Texture(), texture);
    EXPECT_EQ(renderer->SharedMaterial()->MainTexture(), texture);
    // The texture was put on a copy of the material, so the one given to the renderer still has
    // none.
    EXPECT_EQ(shared->MainTexture(), nullptr);

    LogRecorder log;
    game.Get<TextureDisplayer>("Nothing")->Texture(texture);
    EXPECT_TRUE(log.Contains("Don't know how to display texture for Nothing"));
}

TEST(TextDisplayer, ShowsTheNumberThatACallNamesAlsoInACopy)
{
    TestGame game(R"(
- name: Sign
  id: sign
  components:
  - UiText
  - GenericTextDisplayer
  - FloatBehaviour
  - InstantCommand: {started: [{target: $sign/GenericTextDisplayer, call: Display, value: $sign/FloatBehaviour}]}
- name: Price
  id: price
  components: [UiText, GenericTextDisplayer, InstantCommand: {started: [{target: $price, call: Display, value: "$sign"}]}]
)");
    // References inside the copied object must point to the copy's own components. Otherwise the
    // copy's command would write the original's 0 on the original's text, and not 0.5 on its own.
    SceneObject* copy = Instantiate(game.Find("Sign"));
    copy->Get<FloatBehaviour>()->ValueAsFloat(0.5f);
    // Price shows "$sign" as it stands: in quotes it is plain text, whereas the unquoted
    // $sign/FloatBehaviour leads to the component and shows its number.
    for (const auto& [object, shown] :
        {std::pair(game.Find("Sign"), "0"), {copy, "0.5"}, {game.Find("Price"), "$sign"}})
    {
        object->Get<CommandBehavior>()->Execute();
        EXPECT_EQ(object->Get<UiText>()->Text(), shown);
    }
}
