#pragma once
#include "framework/input/InputMethodDetector.h"
#include "framework/languages/LocalizedText.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/SerializableDictionary.h"
#include "framework/wiring/agents/Agent.h"

namespace framework {

class VinputActionAsset;

/// What stands for a key, a button or a finger in hints: a picture, which may move, and a text.
class VinputElementAsset : public DataAsset
{
public:
    struct GlyphAnimationFrame
    {
        float timeBefore = 0; ///< Seconds, as is the next one.
        Ref<Sprite> sprite;
        float timeAfter = 0;

        DESCRIBE(GlyphAnimationFrame, void, (timeBefore, sprite, timeAfter))
    };

    LocalizedText title;
    Ref<Sprite> glyphSprite;
    std::vector<GlyphAnimationFrame> glyphAnimationFrames;
    LocalizedText glyphLabel; ///< Drawn with the picture, or instead of it.

    DESCRIBE(VinputElementAsset, DataAsset, (title, glyphSprite, glyphAnimationFrames, glyphLabel))
};

/// Knows what stands for an action under each input method.
class VinputActionElementMapper
{
public:
    struct ElementByInputMethodDict : SerializableEnumKeyDictionary<InputMethod, Ref<VinputElementAsset>>
    {
        DESCRIBE(ElementByInputMethodDict, SerializableDictionary, ())
    };

    Ref<VinputActionAsset> copySourceAction; ///< Its elements are used instead of the own ones.
    ElementByInputMethodDict defaultElementByInputMethodDict;
    Ref<VinputElementAsset> fallbackElement;

    VinputElementAsset* CurrentElement() const
    {
        return GetElementByInputMethod(InputMethodDetector::CurrentInput());
    }
    /// Each method counts by itself: a pad of some make doesn't get what stands for pads in general.
    VinputElementAsset* GetElementByInputMethod(InputMethod inputMethod) const;
    /// For all who use the action, to the end of the program.
    void OverrideElementForInputMethod(InputMethod inputMethod, VinputElementAsset* element);
    void RemoveOverrideElementForInputMethod(InputMethod inputMethod)
    {
        overrideElementByInputMethodDict.Remove(inputMethod);
    }

    void OnBeforeSerialize();

    DESCRIBE(VinputActionElementMapper, void,
        (copySourceAction, defaultElementByInputMethodDict, fallbackElement), (CurrentElement))

private:
    const VinputActionElementMapper& Source() const;

    Table<InputMethod, Ref<VinputElementAsset>> overrideElementByInputMethodDict;
};

/// Something that the player can do with a button or an axis of the virtual input.
class VinputActionAsset : public DataAsset
{
public:
    std::string vinputName;
    LocalizedText title;
    VinputActionElementMapper elementMapper;

    std::string ToString() const override { return vinputName; }

    void OverrideElementForJoystick(VinputElementAsset* element) { Override(InputMethod::Joystick, element); }
    void OverrideElementForJoystickXbox(VinputElementAsset* element)
    {
        Override(InputMethod::JoystickXbox, element);
    }
    void OverrideElementForJoystickPS4(VinputElementAsset* element)
    {
        Override(InputMethod::JoystickPS4, element);
    }
    void OverrideElementForJoystickPS5(VinputElementAsset* element)
    {
        Override(InputMethod::JoystickPS5, element);
    }
    void OverrideElementForJoystickSwitch(VinputElementAsset* element)
    {
        Override(InputMethod::JoystickSwitch, element);
    }
    void RemoveOverrideElementForJoystick() { RemoveOverride(InputMethod::Joystick); }
    void RemoveOverrideElementForJoystickXbox() { RemoveOverride(InputMethod::JoystickXbox); }
    void RemoveOverrideElementForJoystickPS4() { RemoveOverride(InputMethod::JoystickPS4); }
    void RemoveOverrideElementForJoystickPS5() { RemoveOverride(InputMethod::JoystickPS5); }
    void RemoveOverrideElementForJoystickSwitch() { RemoveOverride(InputMethod::JoystickSwitch); }

private:
    void Override(InputMethod method, VinputElementAsset* element)
    {
        elementMapper.OverrideElementForInputMethod(method, element);
    }
    void RemoveOverride(InputMethod method) { elementMapper.RemoveOverrideElementForInputMethod(method); }

    DESCRIBE(VinputActionAsset, DataAsset, (vinputName, title, elementMapper),
        (OverrideElementForJoystick, OverrideElementForJoystickXbox, OverrideElementForJoystickPS4,
            OverrideElementForJoystickPS5, OverrideElementForJoystickSwitch, RemoveOverrideElementForJoystick,
            RemoveOverrideElementForJoystickXbox, RemoveOverrideElementForJoystickPS4,
            RemoveOverrideElementForJoystickPS5, RemoveOverrideElementForJoystickSwitch))
};

/// The virtual button or axis that a component means: its action's, or else the one it names.
inline const std::string& VinputName(const Ref<VinputActionAsset>& action, const std::string& name)
{
    return action ? action->vinputName : name;
}

/// Has an action that hints can show.
class IVinputActionAssetSource
{
public:
    virtual VinputActionAsset* ActionAsset() const = 0;

protected:
    ~IVinputActionAssetSource() = default;
};

/// Tells scenes what an action is called and what stands for it under the current input method.
class VinputActionAssetSync : public AgentBehaviour<VinputActionAsset>
{
public:
    Ref<Component> actionAssetSource; ///< Its action counts while there is no actor.
    LocalizedTextEvent title;
    LocalizedTextEvent elementTitle;
    SpriteEvent elementGlyphSprite;
    LocalizedTextEvent elementGlyphLabel;
    BoundEvent<VinputElementAsset*> elementAsset;

    VinputElementAsset* ActorCurrentElement() const;
    void Sync();

    void OnEnable() override;
    void OnDisable() override;

protected:
    Ref<VinputActionAsset> DefaultActor() const override;
    void OnActorChanged(Ref<VinputActionAsset> previous) override;

private:
    void OnInputMethodChanged(InputMethod, InputMethod) { Sync(); }

    DESCRIBE(VinputActionAssetSync, AgentBehaviour<VinputActionAsset>,
        (actionAssetSource, title, elementTitle, elementGlyphSprite, elementGlyphLabel, elementAsset),
        (Sync, ActorCurrentElement))
};

}
