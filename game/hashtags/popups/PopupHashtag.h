/*
 * Holds one localized line for a prop to say, and hands it on as a title, for the gathering of all
 * localized texts and for the renaming of its text asset.
 */
#pragma once
#include "game/hashtags/ComplexHashtag.h"

namespace game {

/// A line that a prop says when the player comes near.
class PopupHashtag : public ComplexHashtag
{
public:
    LocalizedText text;

    std::string Title() const override
    {
        // A line with no text still gets a visible title.
        const std::string line = text.ToString();
        return line.empty() ? "..." : line;
    }
    bool CanBeCustomizedForStory() const override { return true; }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {title, description, text}; }

private:
    void OnRenameTextAssets() override { RenameText(text, "_text"); }

    DESCRIBE(PopupHashtag, ComplexHashtag, (text))
};

}
