/*
 * Pairs a page's text with a picture that is chosen anew on each call, so a change of the
 * dictionary's active object shows the next time `Image` is asked.
 */
#pragma once
#include "engine/rendering/Texture.h"
#include "framework/languages/LocalizedText.h"
#include "game/common/data/ObjectBySavableDictionary.h"

namespace game {

/// One of the pages with which a story opens.
class StoryPlot
{
public:
    struct Texture2DBySavableDictionary : ObjectBySavableDictionary<Texture2D>
    {
        DESCRIBE(Texture2DBySavableDictionary, ObjectBySavableDictionary, ())
    };

    LocalizedText text;
    Ref<Texture2D> image;
    Texture2DBySavableDictionary imageBySavableDict; ///< Wins over the image.

    Texture2D* Image() const
    {
        // Null here means the plain image is used, which may be null itself.
        Texture2D* chosen = imageBySavableDict.ActiveObject();
        return chosen ? chosen : image.Get();
    }

    DESCRIBE(StoryPlot, void, (text, image, imageBySavableDict))
};

using StoryPlots = std::vector<std::shared_ptr<StoryPlot>>;

}
