#pragma once
#include "engine/ui/Gui.h"
#include "framework/Framework.h"

namespace framework {

/// How a developer's panel or button looks.
class GuiSkinAsset : public DataAsset
{
public:
    Ref<Font> font;
    int fontSize = GuiSkin().fontSize;
    Color text = GuiSkin().text, panel = GuiSkin().panel, control = GuiSkin().control, lit = GuiSkin().lit;

    /// For the rest of the running `OnGui`.
    void Apply() const { Gui::Skin() = {font, fontSize, text, panel, control, lit}; }

    DESCRIBE(GuiSkinAsset, DataAsset, (font, fontSize, text, panel, control, lit))
};

}
