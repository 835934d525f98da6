// A text that is spelled over many small things, and goes on where it stopped as new ones come.
#include "engine/maths/Sort.h"
#include "framework/languages/LocalizedText.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/saves/Savable.h"

namespace game {

class GroupedTextCharDisplayer;

/// Hands the next letters of its text to the displayers that have just come, in reading order.
class GroupedTextCharsSource : public Component
{
public:
    LocalizedText defaultText;
    std::string saveKey = "default";
    std::string text; ///< Empty: the default one.

    std::string Text() const { return text.empty() ? defaultText.ToString() : text; }
    void Text(const std::string& value) { text = value; }
    /// Counts only before the first letter is given out.
    void SaveKey(const std::string& value) { saveKey = value; }
    SavableInt& NextCharIndexSaver()
    {
        if (!choseTextAssetNextCharSaver)
            choseTextAssetNextCharSaver.emplace(Strings::Format("{0}-next-char", saveKey));
        return *choseTextAssetNextCharSaver;
    }
    void DisplayCharacterFromSource(GroupedTextCharDisplayer* displayer);

    void OnFrame() override;

private:
    std::vector<Ref<GroupedTextCharDisplayer>> charDisplayersToUpdateFromLastFrame;
    std::optional<SavableInt> choseTextAssetNextCharSaver;

    DESCRIBE(GroupedTextCharsSource, Component, (defaultText, saveKey, text),
        ((void(const std::string&))Text, SaveKey))
};

/// Shows one letter of a source's text, by the text displayer beside it.
class GroupedTextCharDisplayer : public Component
{
public:
    Ref<Transform> transformForSort;        ///< None: its own.
    Ref<GroupedTextCharsSource> textSource; ///< None: the nearest one above.

    Transform* TransformForSort() const { return transformForSort ? transformForSort.Get() : transform; }
    GroupedTextCharsSource* TextSource() const
    {
        return textSource ? textSource : GetAbove<GroupedTextCharsSource>();
    }
    void DisplayingCharacter(char32_t value)
    {
        if (TextDisplayer* displayer = Get<TextDisplayer>())
            displayer->Text(Strings::Encode(value));
    }

    /// By their parents: rows from far to near, each from left to right.
    int CompareTo(const GroupedTextCharDisplayer& other) const
    {
        constexpr float tolerance = 0.1f;
        const SceneObject *mine = TransformForSort()->object, *theirs = other.TransformForSort()->object;
        if (mine->Parent() == theirs->Parent() || !mine->Parent() || !theirs->Parent())
            return mine->SiblingIndex() - theirs->SiblingIndex();
        const Vec3 offset = mine->Parent()->transform->Position() - theirs->Parent()->transform->Position();
        if (std::abs(offset.z) > tolerance)
            return offset.z > 0 ? -1 : 1;
        if (std::abs(offset.x) > tolerance)
            return offset.x < 0 ? -1 : 1;
        return mine->Parent()->SiblingIndex() - theirs->Parent()->SiblingIndex();
    }

    void OnStart() override
    {
        if (GroupedTextCharsSource* source = TextSource())
            source->DisplayCharacterFromSource(this);
        else
            Log::Warning(this, "{0} cannot find GroupedTextCharsSource!", *this);
    }

    DESCRIBE(GroupedTextCharDisplayer, Component, (transformForSort, textSource))
};

static char32_t Visible(char32_t letter)
{
    return letter == '\t' || letter == ' ' ? U'_' : letter == '\r' || letter == '\n' ? U'§' : letter;
}

void GroupedTextCharsSource::DisplayCharacterFromSource(GroupedTextCharDisplayer* displayer)
{
    charDisplayersToUpdateFromLastFrame.push_back(displayer);
}

void GroupedTextCharsSource::OnFrame()
{
    if (charDisplayersToUpdateFromLastFrame.empty())
        return;
    auto waiting = std::exchange(charDisplayersToUpdateFromLastFrame, {});
    std::erase(waiting, nullptr);
    StableSort(waiting, [](const auto& a, const auto& b) { return a->CompareTo(*b) < 0; });

    const std::u32string letters = Strings::Decode(Text());
    if (letters.empty()) {
        for (GroupedTextCharDisplayer* displayer : waiting)
            displayer->DisplayingCharacter('?');
        return Log::Warning(this, "Text is null, cannot display any chars from text asset!");
    }
    const int length = static_cast<int>(letters.size());
    int index = NextCharIndexSaver().Value();
    for (GroupedTextCharDisplayer* displayer : waiting) {
        index = (index % length + length) % length;
        displayer->DisplayingCharacter(Visible(letters[index++]));
    }
    NextCharIndexSaver().Value(index);
}

}
