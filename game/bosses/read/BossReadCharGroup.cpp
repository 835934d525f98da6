/*
 * Turns a text into letter props on a plate, measures them unseen, shows them one after another
 * and marks the group complete once its mission reports full progress. SetText rebuilds everything
 * and hands over to AfterSetText, which waits for a layout beside it, if there is one, and then
 * measures. Whoever uses the group waits for IsUpdatingText to turn false before reading RectSize
 * and calling Show. The mission stays off from SetText until DoShow has brought in the plate, and
 * OnFrame watches its progress.
 */
#include "game/bosses/read/BossReadCharGroup.h"
#include "engine/physics/Physics.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/TransitionManager.h"
#include "game/bosses/BossCustomizePropTextureDisplayer.h"
#include "game/bosses/read/BossReadCharLayout.h"
#include "game/common/graphics/ChamferBoxSliced.h"
#include "game/entities/GameEntity.h"
#include "game/flow/TempGameData.h"
#include "game/hashtags/HashtagStates.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/missions/kinds/MissionKillLifes.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/StoryTextFormatter.h"

namespace game {

namespace {

void Discard(const Component* thing)
{
    if (!thing)
        return;
    Destroy(thing->object);
    // Destroy leaves the object usable for the moment, so it is switched off as well and is out of
    // the way before its replacement is made.
    thing->object->Active(false);
}

}

GameEntity* BossReadChar::MyEntity() const { return Get<GameEntity>(); }

float BossReadChar::EntityLifeProgress() const
{
    return MyEntity() ? MyEntity()->HashtagStates().LifeProgress() : 0;
}

bool BossReadChar::HasCompleted() const { return BoolBehaviour::Get(hasCompleted, false); }

void BossReadChar::HasCompleted(bool value)
{
    NumberBehaviour::Set(hasCompleted, value, object);
    if (LifeHashtagFunc::HasPerished(MyEntity())) // Its last bit is still to go.
        return;
    // Walks a copy, so the loop holds even if a changed setting alters the entity's own list.
    // False takes the override away again.
    for (HashtagFunction* function : std::vector(MyEntity()->HashtagFunctions()))
        if (auto* life = function ? function->As<LifeHashtagFunc>() : nullptr)
            life->SetOverrideDeathSettings(value ? std::optional(LifeHashtagDeathSettings()) : std::nullopt);
}

void BossReadChar::SetCharacter(char32_t character)
{
    if (characterDisplayer)
        characterDisplayer->Text(Strings::Encode(character));
}

BossCustomizePropTextureDisplayer* BossReadCharGroupBg::CustomizePropTextureDisplayer() const
{
    return Get<BossCustomizePropTextureDisplayer>();
}

void BossReadCharGroupBgCustomizer::Setup(const BossReadCharGroupBg& background) const
{
    if (BossCustomizePropTextureDisplayer* displayer = background.CustomizePropTextureDisplayer()) {
        displayer->Enabled(propTextureDisplayerEnabled);
        displayer->PropIndex(propIndex);
    }
}

void BossReadCharGroup::SetText(const LocalizedText& text)
{
    // Kept in its localized form, so that ResetLastSetLocalizedText can ask it for its string
    // again after a change of language.
    lastSetLocalizedText = text;
    SetText(text.ToString());
}

void BossReadCharGroup::ResetLastSetLocalizedText()
{
    if (lastSetLocalizedText)
        SetText(lastSetLocalizedText->ToString());
}

void BossReadCharGroup::SetText(const std::string& text)
{
    // Raised before anything is torn down, so that nobody takes the old size for the new one. The
    // running entrance is stopped next, or it would go on to enable the mission and show letters
    // in the middle of the rebuilding.
    IsUpdatingText(true);
    StopRoutine("DoShow");
    isShown = false;
    Clear();
    MakeBackground();
    if (charMerchandise)
        MakeChars(
            StoryTextFormatter::Format(text, TempGameData::CurrentStory()->Character().Name(), 0, false));
    if (missionKillLifes) {
        std::vector<Ref<GameEntity>> entities;
        for (const BossReadChar* letter : bossReadChars)
            entities.push_back(letter->MyEntity());
        // Off while it changes over to the new letters; DoShow turns it on again.
        missionKillLifes->Enabled(false);
        missionKillLifes->LifeEntities(entities);
    }
    lastTextUpdateFrame = Time::FrameCount();
    // Raised with the letters in place but before AfterSetText starts, so a layout that begins on
    // this event is already busy when that routine first asks about it.
    TextUpdated.Raise(this);
    RestartRoutine("AfterSetText", AfterSetText());
}

void BossReadCharGroup::Clear()
{
    for (const BossReadChar* letter : std::exchange(bossReadChars, {}))
        Discard(letter);
    Discard(std::exchange(background, nullptr));
}

void BossReadCharGroup::MakeBackground()
{
    const GameEntity* plate = backgroundMerchandise ? backgroundMerchandise->InstantiateTemplate() : nullptr;
    if (!plate)
        return;
    background = plate->Get<BossReadCharGroupBg>();
    // A template without the plate component is of no use here, so its instance is removed and the
    // group goes on without a plate.
    if (!background)
        return Destroy(plate->object);
    // The group may have been shrunk for an earlier text, and the plate goes by its scale.
    plate->object->SetParent(object, Keep::LocalValues);
    plate->transform->LocalPositionAndRotation(Vec3::Zero, Quat::Identity);
    if (backgroundCustomizer)
        backgroundCustomizer->Setup(*background);
    // The plate starts out of view; DoShow brings it in.
    if (background->transition)
        background->transition->TransitionOut(true);
}

void BossReadCharGroup::MakeChars(const std::string& text)
{
    constexpr int tabWidth = 2;
    Vec2Int point;
    char32_t previous = 0;
    for (const char32_t character : Strings::Decode(text)) {
        if (character == '\r' || character == '\n') {
            if (character != '\n' || previous != '\r')
                point = {0, point.y + 1};
        } else {
            if (character != '\t' && character != ' ')
                MakeChar(character, point);
            // Blanks make no prop but still take up room. In "a\tb" the a is at column 0, the tab
            // moves the point from 1 to 3, and b stands at column 3.
            point.x += character == '\t' ? tabWidth : 1;
        }
        previous = character;
    }
}

void BossReadCharGroup::MakeChar(char32_t character, Vec2Int point)
{
    const GameEntity* entity = charMerchandise->InstantiateTemplate(Spawner());
    if (BossReadChar* letter = entity ? entity->Get<BossReadChar>().Get() : nullptr) {
        letter->ParagraphPoint(point);
        letter->SetCharacter(character);
        bossReadChars.push_back(letter);
    }
}

void BossReadCharGroup::ActivateChars(bool value) const
{
    for (const BossReadChar* letter : bossReadChars)
        if (letter)
            letter->object->Active(value);
}

Routine BossReadCharGroup::AfterSetText()
{
    if (const Ref<BossReadCharLayout> layout = Get<BossReadCharLayout>()) {
        ActivateChars(false);
        co_await While([&] { return layout && layout->IsUpdatingLayout(); });
        // Nothing waits between here and the end, so the letters are on just long enough to be
        // measured and are off again within the same frame.
        ActivateChars(true);
    }
    const Bounds bounds = MeasureChars();
    rectSize = {bounds.Size().x, bounds.Size().z};
    // Only after rectSize is set: BossRead waits for this flag and then stacks the groups by that
    // size.
    IsUpdatingText(false);
    ActivateChars(false);
    FitBackground(bounds);
}

Bounds BossReadCharGroup::MeasureChars() const
{
    // The layout may have moved the letters in this very frame, and physics has to take over their
    // new places before their bounds are read.
    Physics::SyncTransforms();
    // Starts out empty instead of as a box at the origin, which would stretch the result as far as
    // the world's zero point.
    std::optional<Bounds> all;
    for (const BossReadChar* letter : bossReadChars)
        if (GameEntity* entity = letter ? letter->MyEntity() : nullptr)
            Unite(all, entity->GetBoundsSafely());
    return all.value_or(Bounds());
}

void BossReadCharGroup::FitBackground(const Bounds& bounds) const
{
    if (!background || !background->backgroundBox)
        return;
    // The bounds are in world units but the box is sized inside the scaled group: 6 metres at a
    // scale of 0.5 need a box of 12.
    background->backgroundBox->CenterSizeX(rectSize.x / transform->LocalScale().x);
    background->backgroundBox->CenterSizeZ(rectSize.y / transform->LocalScale().z);
    const Vec3 centre = transform->PointToLocal(bounds.center);
    background->transform->LocalPositionAndRotation({centre.x, 0, centre.z}, Quat::Identity);
}

void BossReadCharGroup::Show()
{
    // Set at once, not when the last letter has appeared, so a caller that looks for hidden groups
    // doesn't start the entrance twice.
    isShown = true;
    RestartRoutine("DoShow", DoShow());
}

Routine BossReadCharGroup::DoShow()
{
    if (background && background->transition)
        co_await background->transition->TransitionInRoutine();
    EnableMissionKillLifes();
    // The waits below let other code run, so the loop keeps its own list; a letter destroyed in
    // the meantime is passed over. At an interval of 0.1, ten letters take about a second, and at
    // 0 they appear together.
    const auto letters = bossReadChars;
    for (const Ref<BossReadChar>& letter : letters) {
        if (letter)
            letter->object->Active(true);
        if (charActiveInterval > 0)
            co_await Seconds(charActiveInterval);
    }
}

void BossReadCharGroup::Destruct()
{
    // The group outlasts the latest letter by a tenth of a second, so each goes at its own random
    // moment and not along with its parent.
    constexpr float lastLetterGoes = 0.5f, groupGoes = 0.6f;
    for (const BossReadChar* letter : bossReadChars)
        if (letter)
            Destroy(letter->object, Random::Range(0.0f, lastLetterGoes));
    Destroy(object, groupGoes);
}

void BossReadCharGroup::ForceComplete()
{
    if (missionKillLifes)
        missionKillLifes->ForceComplete();
}

void BossReadCharGroup::EnableMissionKillLifes()
{
    if (missionKillLifes)
        missionKillLifes->Enabled(true);
}

bool BossReadCharGroup::IsUpdatingText() const { return BoolBehaviour::Get(isUpdatingText, false); }

void BossReadCharGroup::IsUpdatingText(bool value)
{
    if (value != IsUpdatingText())
        NumberBehaviour::Set(isUpdatingText, value, object);
}

bool BossReadCharGroup::HasCompleted() const { return BoolBehaviour::Get(hasCompleted, false); }

void BossReadCharGroup::HasCompleted(bool value)
{
    NumberBehaviour::Set(hasCompleted, value, object);
    for (BossReadChar* letter : bossReadChars)
        if (letter)
            letter->HasCompleted(value);
    if (value && background && background->transition)
        background->transition->TransitionOut();
}

// Without a mission there is nothing to wait for: the group counts as done as soon as its text has
// settled.
float BossReadCharGroup::Progress() const { return missionKillLifes ? missionKillLifes->Progress() : 1; }

float BossReadCharGroup::BackgroundHeight() const
{
    return background && background->backgroundBox ? background->backgroundBox->SizeY() : 0;
}

TemplateSpawner* BossReadCharGroup::Spawner() const { return Get<TemplateSpawner>(); }

void BossReadCharGroup::OnFrame()
{
    constexpr int framesToComeAlive = 3;
    const bool isSettled =
        lastTextUpdateFrame >= 0 && Time::FrameCount() - lastTextUpdateFrame >= framesToComeAlive;
    if (isSettled && !HasCompleted() && Progress() >= 1)
        HasCompleted(true);
}

}
