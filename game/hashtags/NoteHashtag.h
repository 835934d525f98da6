#pragma once
#include "game/hashtags/ComplexHashtag.h"

namespace game {

class GameEntity;
class Merchandise;

/// The role in which a prop is cast. Its title has a place for that of the prop: "breakfast {0}".
class NoteHashtag : public ComplexHashtag
{
public:
    struct PrepareMissionOptions
    {
        enum class ButtonInteraction
        {
            None = 0,
            On = 1,
            Off = 2,
            Switch = 3
        };
        ButtonInteraction buttonInteraction = ButtonInteraction::None; ///< When the casting is confirmed.

        DESCRIBE(PrepareMissionOptions, void, (buttonInteraction))
    };

    HashtagList bonusHashtagsOnPrepareMission; ///< What the role brings along.
    PrepareMissionOptions prepareMissionOptions;

    /// A blank stands for a prop that has no title, or isn't chosen yet.
    std::string GetTitleFor(const std::string& propTitle) const;
    std::string GetTitleFor(Merchandise* merchandise) const;
    std::string GetTitleFor(GameEntity* gameEntity) const;
    std::string Title() const override { return GetTitleFor(std::string()); }
    bool CanBeCustomizedForStory() const override { return true; }

    DESCRIBE(NoteHashtag, ComplexHashtag, (bonusHashtagsOnPrepareMission, prepareMissionOptions))
};
DESCRIBE_ENUM(NoteHashtag::PrepareMissionOptions::ButtonInteraction, None, On, Off, Switch)

}
