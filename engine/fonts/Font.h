#pragma once
#include "engine/data/Asset.h"

namespace engine {

class FontFace;

/// A typeface: a font file of the content, or a family that is installed on the machine. Letters it lacks
/// come from its fallbacks, then from the default font, then from whatever the machine has.
class Font : public Asset
{
public:
    std::string file;   ///< Below the content folder.
    std::string family; ///< Where there is no file: a name, or a pattern such as "Noto Sans:bold".
    std::vector<Ref<Font>> fallbacks;

    /// What texts without a font use: the asset `fonts/default`, else the machine's own sans-serif.
    static Font* Default();

    /// What it draws with itself; none if there is no such font.
    FontFace* Face();
    /// The first in the order above that has the letter, or none.
    FontFace* FaceFor(char32_t letter);

private:
    FontFace* Search(char32_t letter, int depth);

    bool isOpened = false;
    FontFace* face = nullptr;
    std::unordered_map<char32_t, FontFace*> faces;

    DESCRIBE(Font, Asset, (file, family, fallbacks))
};

}
