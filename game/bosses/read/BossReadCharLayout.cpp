#include "game/bosses/read/BossReadCharLayout.h"
#include "engine/core/RectTransform.h"
#include "engine/rendering/DebugLines.h"
#include "engine/ui/graphics/UiText.h"
#include "game/bosses/read/BossReadCharGroup.h"

namespace game {

BossReadCharGroup* BossReadCharLayout::CharGroup() const { return Get<BossReadCharGroup>(); }

void BossReadCharLayout::OnEnable()
{
    if (BossReadCharGroup* group = CharGroup())
        group->TextUpdated.Add(this, &BossReadCharLayout::HandleTextUpdated);
}

void BossReadCharLayout::OnDisable()
{
    if (BossReadCharGroup* group = CharGroup())
        group->TextUpdated.Remove(this, &BossReadCharLayout::HandleTextUpdated);
    // A layout cut short would not get to lower the flag itself, and the group would go on waiting
    // for it.
    isUpdatingLayout = false;
}

Routine BossReadCharLayout::UpdateLayout()
{
    isUpdatingLayout = true;
    co_await DoUpdateLayout();
    isUpdatingLayout = false;
}

/// Borrows the word wrap of the unseen text beside it, in which a zero stands in for each letter.
class BossReadCharUiTextLayoutHelper : public Component
{
public:
    Vec2Int charGroupSizeToRectSize{30, 60}; ///< What a zero measures in the text's font.
    int bestFitStep = 2;
    int bestFitMinFontSize = 5;

    engine::UiText* UiText() const { return Get<engine::UiText>(); }
    void SetRootActive(bool active) { (object->Parent() ? object->Parent() : object)->Active(active); }
    void SetSize(float charsCountPerLine, float maxLinesCount)
    {
        // In the text's own units: 10 letters by 5 lines give 300 by 300 with the default cell.
        object->BecomeRect()->SizeDelta({static_cast<float>(charGroupSizeToRectSize.x) * charsCountPerLine,
            static_cast<float>(charGroupSizeToRectSize.y) * maxLinesCount});
    }

    void SetBossReadChars(const std::vector<Ref<BossReadChar>>& letters)
    {
        // The letters must come in reading order, as the cursor only moves forward. Letters at
        // (0,0), (2,0) and (0,1) become "0 0\n0" with the indices 0, 2 and 4. A zero is one byte
        // whatever the real letter is, so byte index and character index agree.
        bossCharTextIndexDict.clear();
        std::string proxy;
        Vec2Int cursor;
        for (const Ref<BossReadChar>& letter : letters) {
            if (!letter)
                continue;
            for (; cursor.y < letter->paragraphPoint.y; cursor = {0, cursor.y + 1})
                proxy += '\n';
            for (; cursor.x < letter->paragraphPoint.x; ++cursor.x)
                proxy += ' ';
            bossCharTextIndexDict[letter.Identity()] = static_cast<int>(proxy.size());
            proxy += '0';
            ++cursor.x;
        }
        UiText()->Text(proxy);
    }

    /// Lowers the font size until nothing is cut off. A text measures itself when asked, so this takes no
    /// time.
    void FindBestFit()
    {
        engine::UiText& text = *UiText();
        // Begins again at full size, or a small size found for an earlier text would carry over.
        // If the text fits at once, this stays off and the scale is 1.
        text.BestFit(false);
        for (int size = text.FontSize();
             text.VisibleCharacters() < std::ssize(text.Text()) && size > bestFitMinFontSize;)
        {
            // At least one smaller each time, so the loop ends even with a step of 0. From 12 by
            // steps of 2 it tries 10, 8, 6 and then 5, where it stops whether or not the text
            // fits.
            size = std::max(size - std::max(bestFitStep, 1), bestFitMinFontSize);
            text.MinSize(size);
            text.MaxSize(text.FontSize());
            text.BestFit(true);
        }
    }

    /// Column and line after wrapping; line -1 for a stranger.
    Vec2Int GetBossReadCharLayoutPoint(const Ref<BossReadChar>& letter) const
    {
        const auto found = bossCharTextIndexDict.find(letter.Identity());
        if (found == bossCharTextIndexDict.end())
            return {0, -1};
        const std::vector<int>& starts = UiText()->LineStarts();
        const int line =
            static_cast<int>(std::ranges::upper_bound(starts, found->second) - starts.begin()) - 1;
        return {line < 0 ? 0 : found->second - starts[line], line};
    }

    float GetCharGroupScale() const
    {
        const engine::UiText& text = *UiText();
        // FindBestFit leaves the size it settled on in MinSize: 10 for a font of 20 gives half
        // scale.
        return text.BestFit() ? static_cast<float>(text.MinSize()) / static_cast<float>(text.FontSize()) : 1;
    }

    using Requires = Classes<engine::UiText>;

private:
    std::unordered_map<uint32_t, int> bossCharTextIndexDict;

    DESCRIBE(
        BossReadCharUiTextLayoutHelper, Component, (charGroupSizeToRectSize, bestFitStep, bestFitMinFontSize))
};

/// Sets letters in rows toward +X and -Z, and shrinks the whole group until they fit.
class BossReadCharGridLayout : public BossReadCharLayout
{
public:
    float maxWidth = 10, maxHeight = 10;
    Ref<BossReadCharUiTextLayoutHelper> uiTextLayoutHelper;

    void OnDrawGuides(bool isPicked) override
    {
        const Vec3 size{maxWidth, 0, maxHeight};
        if (isPicked)
            DebugLines::Box(Bounds::FromSize(transform->Position() + Vec3{size.x / 2, 0, -size.z / 2}, size));
    }

protected:
    Routine DoUpdateLayout() override
    {
        const BossReadCharGroup* group = CharGroup();
        if (!group || !uiTextLayoutHelper)
            co_return;
        BossReadCharUiTextLayoutHelper& wrap = *uiTextLayoutHelper;
        wrap.SetRootActive(true);
        // The limits are counted in letters at full scale. If a letter measures 0.5, a width of 10
        // holds 20 of them; at half the font size 40 fit in a row, and the group's scale of 0.5
        // brings that row back to 10.
        wrap.SetSize(maxWidth / charSize, maxHeight / charSize);
        wrap.SetBossReadChars(group->BossReadChars());
        wrap.FindBestFit();
        wrap.SetRootActive(false);

        // A letter is placed by its middle, hence the half: with a size of 0.5, cell 2 lies at
        // 1.25.
        const auto middleOf = [this](int cell) { return (static_cast<float>(cell) + 0.5f) * charSize; };
        for (const Ref<BossReadChar>& letter : group->BossReadChars())
            if (letter) {
                const Vec2Int cell = wrap.GetBossReadCharLayoutPoint(letter);
                // Raised by the plate's height so that the letters lie on top of it; later lines
                // go toward -Z.
                letter->transform->LocalPosition(
                    {middleOf(cell.x), group->BackgroundHeight(), -middleOf(cell.y)});
            }
        // The places above are for full size, so one scale on the parent shrinks letters and gaps
        // alike. FitBackground later divides by it.
        transform->LocalScale(Vec3::One * (group->BossReadChars().empty() ? 1 : wrap.GetCharGroupScale()));
    }

    DESCRIBE(BossReadCharGridLayout, BossReadCharLayout, (maxWidth, maxHeight, uiTextLayoutHelper))
};

}
