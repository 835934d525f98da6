/*
 * Registers readers that turn .ttf and .otf files into font assets, and finds the open face that
 * draws a given letter. Faces are opened on first need and stay open in FontFace, so a font holds
 * plain pointers to them. The answer for a letter is kept per font, even when it is none.
 */
#include "engine/fonts/Font.h"
#include "engine/fonts/FontFace.h"
#include "engine/system/Files.h"

namespace engine {

namespace {

std::string ReadFont(const std::string& file, Assets::Parts& parts)
{
    if (!FontFace::Open(file))
        return "this is no font that can be drawn";
    const std::string name = file.substr(file.rfind('/') + 1);
    parts.push_back(
        {"", Create<Font>(name.substr(0, name.rfind('.')), [&](Font& font) { font.file = file; })});
    return {};
}

const AssetReader trueType{".ttf", ReadFont};
const AssetReader openType{".otf", ReadFont};

}

Font* Font::Default()
{
    static Ref<Font> standard;
    if (!standard) {
        EngineObject* authored = Assets::Find("fonts/default", TypeOf<Font>());
        standard = authored ? authored->As<Font>()
                            : Create<Font>("default", [](Font& font) { font.family = "sans-serif"; });
    }
    return standard;
}

FontFace* Font::Face()
{
    // The flag is set before the attempt, so a font that can't be opened isn't tried again with
    // each letter.
    if (!std::exchange(isOpened, true))
        face = !file.empty() ? FontFace::Open(Files::Join(Assets::ContentFolder(), file))
                             : FontFace::OfFamily(family);
    return face;
}

FontFace* Font::FaceFor(char32_t letter)
{
    auto [known, isNew] = faces.try_emplace(letter);
    if (isNew) {
        known->second = Search(letter, 0);
        if (!known->second && this != Default())
            known->second = Default()->Search(letter, 0);
        if (!known->second)
            known->second = FontFace::WithLetter(letter);
    }
    return known->second;
}

FontFace* Font::Search(char32_t letter, int depth)
{
    // Two fonts that list each other would recurse for ever; at depth 8 the fallbacks are no
    // longer asked.
    constexpr int deepest = 8; // Fonts may name each other.
    if (Face() && Face()->Has(letter))
        return Face();
    for (const Ref<Font>& fallback : fallbacks)
        if (fallback && depth < deepest)
            if (FontFace* found = fallback->Search(letter, depth + 1))
                return found;
    return nullptr;
}

}
