#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/Game.h"

namespace game {

enum class HashtagCompareMethod
{
    Instance = 0, ///< The same asset.
    Category = 1  ///< The same kind: any paint, any sound.
};
DESCRIBE_ENUM(HashtagCompareMethod, Instance, Category)

/// One property that a prop can carry, such as "light" or "walk". A plain one is a category of its own.
class Hashtag : public DataAsset, public ILocalizedTextsSource
{
public:
    LocalizedText title;
    LocalizedText description; ///< What it does, for whoever buys it as a sticker.

    virtual std::string Title() const { return title.ToString(); }
    const LocalizedText& LocalizedTitle() const { return title; }
    virtual std::string CategoryTitle() const { return Title(); }
    virtual bool CanBeCustomizedForStory() const { return false; }
    /// What follows the first underscore of its name.
    std::string NameWithoutPrefix() const;
    /// Whether it makes a prop do anything; decided at the first question.
    bool HasFunction() const;

    /// By order of loading; anything but a hashtag comes first.
    int CompareTo(const EngineObject* other) const;
    /// Asked of the hashtag that is carried, about the one that is sought.
    virtual bool IsSameAs(const Hashtag* other, HashtagCompareMethod) const { return other == this; }

    /// Names its texts after itself.
    void RenameTextAssets();
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {title, description}; }
    std::string ToString() const override { return Title(); }

protected:
    virtual void OnRenameTextAssets() {}
    void RenameText(LocalizedText& text, std::string_view suffix) const;

private:
    mutable std::optional<bool> hasFunction;

    DESCRIBE(Hashtag, DataAsset, (title, description),
        (Title, CategoryTitle, HasFunction, RenameTextAssets, CanBeCustomizedForStory, NameWithoutPrefix))
};

using HashtagList = std::vector<Ref<Hashtag>>;

/// A hashtag that decides for itself whether a button on the same prop controls it.
class ICanBeControlledByButtonHashtag
{
public:
    virtual bool IsControlledByButtonHashtag() const = 0;

protected:
    ~ICanBeControlledByButtonHashtag() = default;
};

}
