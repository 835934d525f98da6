/*
 * Compares two glances at the screen to find the texts at rest, and lays their letters out again
 * to see where they really fall. Glance gathers the shown texts as Sights, which Behold fills in
 * with the help of the list from the glance before. JudgeWords then looks at wording and line
 * breaks, JudgePlace at size and edges, and Collide at pairs on one canvas. What they find goes
 * through Note into the faults, together with the page that is set at the time.
 */
#pragma once
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/graphics/Mask.h"
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/Localization.h"
#include "game/Game.h"
#include <regex>
#include <set>

namespace game {

/// Measures the letters of every text that comes to rest on the screen, and notes what doesn't fit.
class Proofreader
{
public:
    std::map<std::string, std::string> faults; ///< Each with the page on which it was first seen.
    std::string page;
    std::set<std::string> read; ///< Without their tags.

    /// From now on, in every scene, while what it gives is enabled.
    Ref<Component> KeepGlancing();
    /// A text is at rest when two glances in a row find it the same.
    void Glance()
    {
        std::vector<Sight> now;
        for (const UiText* text : Scenes::FindAll<UiText>())
            if (IsShown(*text))
                now.push_back(Behold(*text));
        for (const Sight& sight : now) {
            // What is written on a thing is as large and as much in view as the camera makes it.
            if (sight.canvas->Mode() == CanvasMode::World) {
                JudgeWords(sight);
            } else if (sight.isAtRest) {
                JudgeWords(sight);
                JudgePlace(sight);
                // Comparing addresses within the one vector takes each pair once, and spares a
                // text the comparison with itself.
                for (const Sight& other : now)
                    if (&other < &sight && other.isAtRest && other.canvas == sight.canvas &&
                        Collide(sight, other))
                        Note(sight, "runs into \"" + InOneLine(other) + '"');
            }
        }
        // Replaced only now, as Behold reads the old list for each text. The first glance finds it
        // empty, and so nothing at rest.
        before = std::move(now);
    }

private:
    static constexpr float smallestSize = 19; ///< Of 1080 for the screen's height.
    static constexpr float slack = 0.3f;      ///< Of their size, letters may stand out: accents and tails do.

    // Pointers from the glance before are only compared, not followed, so a text may be gone by
    // the next one.
    struct Sight
    {
        const UiText* text;
        const Canvas* canvas;
        std::string words;
        Rect room, ink; ///< In its own units.
        Rect onScreen;  ///< The ink, in pixels.
        bool isAtRest = false;
    };

    static bool IsShown(const UiText& text)
    {
        if (!text.Enabled() || !text.object->ActiveInHierarchy() || text.Text().empty() ||
            text.Color().a < 0.3f || text.transform->WorldScale().x < 1e-4f)
            return false;
        // A group or canvas anywhere above can hide a text that is itself enabled and opaque.
        for (const SceneObject* above = text.object; above; above = above->Parent()) {
            const Ref<CanvasGroup> group = above->Get<CanvasGroup>();
            const Ref<Canvas> canvas = above->Get<Canvas>();
            if ((group && group->Alpha() < 0.3f) || (canvas && !canvas->Enabled()))
                return false;
        }
        // Behold follows this canvas without asking, so a text that has none mustn't get through.
        return Canvas::Above(*text.object);
    }

    Sight Behold(const UiText& text) const
    {
        Canvas& canvas = Canvas::Above(*text.object)->Root();
        Sight sight{&text, &canvas, text.Text(), text.Get<RectTransform>()->Rect(), {}, {}};
        const auto last = std::ranges::find(before, &text, &Sight::text);
        const bool isSame = last != before.end() && last->words == sight.words && last->room == sight.room;
        // The same words in the same room keep their ink, which spares a new layout at each
        // glance.
        sight.ink = isSame ? last->ink : InkOf(text, sight.room);
        // Without a viewer, the world points of the canvas are taken for pixels as they are.
        const auto onScreen = [&](Vec2 corner) {
            const Vec3 point = text.transform->PointToWorld({corner.x, corner.y, 0});
            return (canvas.Viewer() ? canvas.Viewer()->WorldToScreen(point) : point).XY();
        };
        sight.onScreen = Around({onScreen(sight.ink.Min()), onScreen(sight.ink.Max())});
        // Small drifts are allowed: less than 1.5 pixels for the centre and 4 % of the width,
        // which is 8 pixels of 200.
        sight.isAtRest = isSame && (last->onScreen.Center() - sight.onScreen.Center()).Length() < 1.5f &&
            std::abs(last->onScreen.width - sight.onScreen.width) < sight.onScreen.width * 0.04f &&
            sight.onScreen.height > 2 && sight.onScreen.Overlaps(WholeScreen());
        return sight;
    }

    static Rect InkOf(const UiText& text, Rect room)
    {
        // Vertical overflow is forced on, so that lines which the text itself would drop are
        // measured too.
        TextLayout layout;
        layout.Update({.text = text.Text(),
                          .font = text.Font(),
                          .size = text.ShownFontSize(),
                          .lineSpacing = text.LineSpacing(),
                          .alignment = text.Alignment(),
                          .richText = text.RichText(),
                          .horizontalOverflow = text.HorizontalOverflow(),
                          .verticalOverflow = VerticalOverflow::Overflow},
            {room.width, room.height}, 1);
        std::vector<Vec2> corners;
        for (const TextVertex& vertex : layout.Vertices())
            corners.push_back(room.Min() + vertex.position);
        return corners.empty() ? Rect{} : Around(corners);
    }

    void JudgeWords(const Sight& sight)
    {
        // Three letters in a row make a word: in Chinese "OK" passes and "Menu" doesn't. Tags are
        // taken out first, as their names would count.
        static const std::regex tag("<[^>]*>"), latinWord("[A-Za-z]{3}");
        const UiText& text = *sight.text;
        const std::string plain = std::regex_replace(sight.words, tag, "");
        read.insert(plain);
        if (Localization::CurrentLanguage() == LocalizationLanguageTypes::Chinese &&
            std::regex_search(plain, latinWord))
            Note(sight, "is not translated");
        // With lines starting at 0, 12 and 25, 25 visible characters show nothing of the last
        // line, while 26 show its beginning.
        if (!text.LineStarts().empty() && text.VisibleCharacters() <= text.LineStarts().back())
            Note(sight, "is cut off");
        // Letters are those of ASCII and the accented Latin ones from 0xC0 to 0x17F. Chinese
        // characters are none, so a line may break between them.
        const auto isLetter = [&](int place) {
            const char32_t letter = Strings::Utf16Unit(sight.words, place);
            return letter < 0x80 ? std::isalpha(static_cast<int>(letter)) != 0
                                 : letter >= 0xC0 && letter < 0x180;
        };
        for (const int start : text.LineStarts())
            if (start > 0 && isLetter(start - 1) && isLetter(start))
                Note(sight, "breaks inside a word");
    }

    void JudgePlace(const Sight& sight)
    {
        const UiText& text = *sight.text;
        // Pixels per unit of the text. Size 20 at a scale of 0.5 on a screen 540 high makes 20 *
        // 0.5 * 1080 / 540 = 20, which is large enough.
        const float scale = text.transform->WorldScale().y / sight.canvas->transform->WorldScale().y *
            sight.canvas->ScaleFactor();
        if (static_cast<float>(text.ShownFontSize()) * scale * 1080 / WholeScreen().height < smallestSize)
            Note(sight, "is too small");
        // Size 20 gives 6 units: allowed twice in height, for top and bottom, and once in width.
        const float leeway = slack * static_cast<float>(text.ShownFontSize());
        // A single line may be set on a rectangle that is only a mark, if its panel holds it.
        if (text.LineStarts().size() > 1 && sight.ink.height > sight.room.height + 2 * leeway)
            Note(sight, "takes too many lines");
        if (sight.room.width > 0 && sight.ink.width > sight.room.width + leeway)
            Note(sight, "is too wide");
        if (!Holds(WholeScreen(), sight.onScreen) && !text.GetAbove<Mask>())
            Note(sight, "leaves the screen");
        // An image counts as the panel only if the middle of the ink lies on it; two pixels beyond
        // its edge are forgiven.
        if (const UiImage* panel = text.GetAbove<UiImage>(); panel && panel->Enabled() && !panel->Get<Mask>())
            if (const Rect edge = ScreenRectOf(*panel->Get<RectTransform>());
                edge.Contains(sight.onScreen.Center()) && !Holds(Grown(edge, 2), sight.onScreen))
                Note(sight, "leaves its panel");
    }

    /// In the units of the first, as both may lie on a tilted sheet.
    static bool Collide(const Sight& one, const Sight& other)
    {
        const auto seen = [&](Vec2 corner) {
            return one.text->transform
                ->PointToLocal(other.text->transform->PointToWorld({corner.x, corner.y, 0}))
                .XY();
        };
        // Four units are taken off each side, so that texts which merely touch don't collide.
        return Grown(one.ink, -4).Overlaps(Around({seen(other.ink.Min()), seen(other.ink.Max())}));
    }

    void Note(const Sight& sight, const std::string& fault)
    {
        faults.try_emplace(PathOf(*sight.text->object) + " " + fault + ": " + InOneLine(sight), page);
    }
    static std::string InOneLine(const Sight& sight) { return Strings::Replace(sight.words, "\n", " / "); }
    // At most four names, the object's own last. Texts with the same words and the same such path
    // share one entry for a fault.
    static std::string PathOf(const SceneObject& object, int depth = 4)
    {
        return object.Parent() && depth > 1 ? PathOf(*object.Parent(), depth - 1) + "/" + object.Name()
                                            : object.Name();
    }

    static Rect WholeScreen()
    {
        return {0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    }
    static Rect Around(const std::vector<Vec2>& points)
    {
        const auto [left, right] = std::ranges::minmax(points, {}, &Vec2::x);
        const auto [low, high] = std::ranges::minmax(points, {}, &Vec2::y);
        return Rect::FromMinMax({left.x, low.y}, {right.x, high.y});
    }
    static Rect Grown(Rect rect, float by)
    {
        return Rect::FromMinMax(rect.Min() - Vec2(by, by), rect.Max() + Vec2(by, by));
    }
    static bool Holds(Rect outer, Rect inner)
    {
        return outer.Contains(inner.Min()) && outer.Contains(inner.Max());
    }

    std::vector<Sight> before;
};

}
