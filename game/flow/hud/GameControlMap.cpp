// Pictures of the controls, with several pages and colours for a dark and a light ground.
#include "framework/values/ColorPalette.h"
#include "framework/wiring/Getters.h"
#include "framework/wiring/states/GoFsmController.h"
#include "game/Game.h"

namespace game {

/// Toolbox.
class GameControlMapBase : public Component
{
public:
    // These two hold the state that OnEnable shows again. Change them through the setters, as
    // writing the fields alone alters nothing on the screen until the next enabling.
    bool onDarkBackground = true;
    int currentMapIndex = 0;

    bool OnDarkBackground() const { return onDarkBackground; }
    // The assignment inside the call stores the value before the override runs, and GameControlMap
    // relies on that, because it reads the field.
    void OnDarkBackground(bool value) { UpdateColorTheme(onDarkBackground = value); }
    int CurrentMapIndex() const { return currentMapIndex; }
    void CurrentMapIndex(int value) { ShowMapByIndex(currentMapIndex = value); }

    // Shows a page without storing it; a page set this way is replaced by currentMapIndex at the
    // next OnEnable.
    virtual void ShowMapByIndex(int mapIndex) = 0;
    virtual void UpdateColorTheme(bool isOnDark) = 0;

    void OnEnable() override
    {
        ShowMapByIndex(currentMapIndex);
        UpdateColorTheme(onDarkBackground);
    }

    DESCRIBE(GameControlMapBase, Component, (onDarkBackground, currentMapIndex),
        ((void(bool))OnDarkBackground, (void(int))CurrentMapIndex, ShowMapByIndex, UpdateColorTheme))
};

/// Toolbox: One such picture. Its pages are the states of the machine beside it.
class GameControlMap : public GameControlMapBase
{
public:
    Ref<ColorPaletteColor> onDarkBgColor, onLightBgColor;
    std::vector<Ref<ColorPaletteColorDisplayer>> colorThemeDisplayers;

    GoFsmController* FsmController() const { return Get<GoFsmController>(); }
    void ShowMapByIndex(int mapIndex) override
    {
        // Without a machine beside it the picture has no pages to turn, and the index is merely
        // remembered.
        if (GoFsmController* pages = FsmController())
            pages->GotoStateAt(mapIndex);
    }
    void UpdateColorTheme(bool) override
    {
        // The colour is picked by the stored onDarkBackground and not by the argument, so callers
        // should come through the setter.
        for (ColorPaletteColorDisplayer* displayer : colorThemeDisplayers)
            if (displayer)
                displayer->PaletteColor(onDarkBackground ? onDarkBgColor : onLightBgColor);
    }

    DESCRIBE(GameControlMap, GameControlMapBase, (onDarkBgColor, onLightBgColor, colorThemeDisplayers),
        (FsmController))
};

/// Toolbox: Keeps all pictures below it on the same page and in the same colours.
class GameControlMaps : public GameControlMapBase
{
public:
    const std::vector<Ref<GameControlMap>>& ChildMaps()
    {
        return childMapsGetter.GetComponentsInChildren(this, true);
    }
    void NextMap() { CurrentMapIndex(currentMapIndex + 1); }
    void PrevMap() { CurrentMapIndex(currentMapIndex - 1); }

    void ShowMapByIndex(int mapIndex) override
    {
        // Goes through the child's setter and not its ShowMapByIndex, so that the child remembers
        // the page and shows the same one when it is enabled later.
        for (GameControlMap* map : ChildMaps())
            if (map)
                map->CurrentMapIndex(mapIndex);
    }
    void UpdateColorTheme(bool isOnDark) override
    {
        // The setter is needed here even more, since a child takes its colours from its own stored
        // flag.
        for (GameControlMap* map : ChildMaps())
            if (map)
                map->OnDarkBackground(isOnDark);
    }

private:
    ComponentsGetter<GameControlMap> childMapsGetter;

    DESCRIBE(GameControlMaps, GameControlMapBase, (), (NextMap, PrevMap))
};

}
