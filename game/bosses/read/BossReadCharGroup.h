#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/Game.h"

namespace framework {
class BoolBehaviour;
class GenericTextDisplayer;
class TemplateSpawner;
class TransitionManager;
}

namespace game {

class BossCustomizePropTextureDisplayer;
class ChamferBoxSliced;
class GameEntity;
class Merchandise;
class MissionKillLifes;

enum class BossReadCharGroupAlignment
{
    TopLeft = 0,
    TopRight = 1
};
DESCRIBE_ENUM(BossReadCharGroupAlignment, TopLeft, TopRight)

/// One letter on the floor: a prop with a life, which he reads by ending it.
class BossReadChar : public Component
{
public:
    Ref<BoolBehaviour> hasCompleted;
    Ref<GenericTextDisplayer> characterDisplayer;
    Vec2Int paragraphPoint; ///< Its column and line as the text is written.

    GameEntity* MyEntity() const;
    float EntityLifeProgress() const;
    Vec2Int ParagraphPoint() const { return paragraphPoint; }
    void ParagraphPoint(Vec2Int value) { paragraphPoint = value; }
    bool HasCompleted() const;
    /// A completed one stays as it is: it neither comes back to life nor goes.
    void HasCompleted(bool value);
    void SetCharacter(char32_t character);

    DESCRIBE(
        BossReadChar, Component, (hasCompleted, characterDisplayer, paragraphPoint), (EntityLifeProgress))
};

/// The plate on which a paragraph lies.
class BossReadCharGroupBg : public Component
{
public:
    Ref<ChamferBoxSliced> backgroundBox;
    Ref<TransitionManager> transition;

    ChamferBoxSliced* BackgroundBox() const { return backgroundBox; }
    TransitionManager* Transition() const { return transition; }
    BossCustomizePropTextureDisplayer* CustomizePropTextureDisplayer() const;

    DESCRIBE(BossReadCharGroupBg, Component, (backgroundBox, transition), (CustomizePropTextureDisplayer))
};

/// Says which prop's pattern a plate wears, if any.
struct BossReadCharGroupBgCustomizer
{
    bool propTextureDisplayerEnabled = true;
    int propIndex = 1;

    void Setup(const BossReadCharGroupBg& background) const;

    DESCRIBE(BossReadCharGroupBgCustomizer, void, (propTextureDisplayerEnabled, propIndex))
};

/// A paragraph of letters on a plate. It is made and measured unseen, shown letter by letter, and complete
/// when no letter is alive.
class BossReadCharGroup : public Component
{
public:
    Ref<Merchandise> charMerchandise, backgroundMerchandise;
    Ref<MissionKillLifes> missionKillLifes;
    BossReadCharGroupAlignment alignment = BossReadCharGroupAlignment::TopLeft;
    Vec2 rectOffset;
    float charActiveInterval = 0.1f;
    Ref<BoolBehaviour> hasCompleted, isUpdatingText;

    /// Before the letters are laid out.
    Event<BossReadCharGroup*> TextUpdated;

    void SetText(const LocalizedText& text);
    void SetText(LocalizationTextAsset* asset) { SetText(LocalizedText(asset)); }
    void SetText(const std::string& text);
    void ResetLastSetLocalizedText();
    void Show();
    /// Until the next text.
    bool IsShown() const { return isShown; }
    /// The letters go one by one, and then it goes itself.
    void Destruct();
    void ForceComplete();
    void EnableMissionKillLifes();

    /// From a new text until it is measured.
    bool IsUpdatingText() const;
    bool HasCompleted() const;
    void HasCompleted(bool value);
    float Progress() const;
    const std::vector<Ref<BossReadChar>>& BossReadChars() const { return bossReadChars; }
    /// Along X and Z of the world.
    Vec2 RectSize() const { return rectSize; }
    float BackgroundHeight() const;
    void BackgroundCustmoizer(const BossReadCharGroupBgCustomizer& value) { backgroundCustomizer = value; }
    TemplateSpawner* Spawner() const;

    void OnFrame() override;
    void OnDisable() override { IsUpdatingText(false); }

private:
    void IsUpdatingText(bool value);
    void Clear();
    void MakeBackground();
    void MakeChars(const std::string& text);
    void MakeChar(char32_t character, Vec2Int point);
    void ActivateChars(bool value) const;
    Bounds MeasureChars() const;
    void FitBackground(const Bounds& bounds) const;
    Routine AfterSetText();
    Routine DoShow();

    int lastTextUpdateFrame = -1;
    bool isShown = false;
    std::vector<Ref<BossReadChar>> bossReadChars;
    Ref<BossReadCharGroupBg> background;
    Vec2 rectSize;
    std::optional<LocalizedText> lastSetLocalizedText;
    std::optional<BossReadCharGroupBgCustomizer> backgroundCustomizer;

    DESCRIBE(BossReadCharGroup, Component,
        (charMerchandise, backgroundMerchandise, missionKillLifes, alignment, rectOffset, charActiveInterval,
            hasCompleted, isUpdatingText),
        ((void(const LocalizedText&))SetText, (void(LocalizationTextAsset*))SetText,
            (void(const std::string&))SetText, ResetLastSetLocalizedText, Show, Destruct, ForceComplete,
            EnableMissionKillLifes, Progress, BossReadChars, RectSize, BackgroundHeight))
};

}
