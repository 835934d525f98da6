// What the user interface tells the components on its objects. A component hears what it has the interface
// for:
//
//     class Bell : public Component, public ClickHandler
//     {
//         void OnPointerClick(const Pointer&) override;
//     };
#pragma once
#include "engine/core/SceneObject.h"

namespace engine {

/// The mouse or a finger, and what it has to do with the user interface.
struct Pointer
{
    static constexpr int mouse = -1;

    int id = mouse; ///< Of a finger, or that of the mouse.
    Vec2 position;  ///< On the screen, in pixels from the lower left.
    Vec2 movement;  ///< In this frame.
    Vec2 pressPosition;
    Vec2 wheel;               ///< Notches, for scrolling.
    Ref<SceneObject> entered; ///< What it is over.
    Ref<SceneObject> pressed; ///< What it holds down.
    Ref<SceneObject> dragged;
};

enum class Notification
{
    PointerEnter,
    PointerExit,
    PointerDown,
    PointerUp,
    PointerClick,
    BeginDrag,
    Drag,
    EndDrag,
    Scroll,
    Select,
    Deselect,
    Submit,
    Cancel,
    Move
};

#define UI_HANDLER(Handler, kind, Hook, ...)                                                                 \
    struct Handler                                                                                           \
    {                                                                                                        \
        static constexpr auto notification = Notification::kind;                                             \
        virtual void Hook(__VA_ARGS__) = 0;                                                                  \
        template<class... Arguments>                                                                         \
        void Tell(const Arguments&... arguments)                                                             \
        {                                                                                                    \
            Hook(arguments...);                                                                              \
        }                                                                                                    \
                                                                                                             \
    protected:                                                                                               \
        ~Handler() = default;                                                                                \
    };
UI_HANDLER(PointerEnterHandler, PointerEnter, OnPointerEnter, const Pointer&)
UI_HANDLER(PointerExitHandler, PointerExit, OnPointerExit, const Pointer&)
UI_HANDLER(PointerDownHandler, PointerDown, OnPointerDown, const Pointer&)
UI_HANDLER(PointerUpHandler, PointerUp, OnPointerUp, const Pointer&)
UI_HANDLER(ClickHandler, PointerClick, OnPointerClick, const Pointer&)
UI_HANDLER(BeginDragHandler, BeginDrag, OnBeginDrag, const Pointer&)
UI_HANDLER(DragHandler, Drag, OnDrag, const Pointer&)
UI_HANDLER(EndDragHandler, EndDrag, OnEndDrag, const Pointer&)
UI_HANDLER(ScrollHandler, Scroll, OnScroll, const Pointer&)
UI_HANDLER(SelectHandler, Select, OnSelect)
UI_HANDLER(DeselectHandler, Deselect, OnDeselect)
UI_HANDLER(SubmitHandler, Submit, OnSubmit)
UI_HANDLER(CancelHandler, Cancel, OnCancel)
UI_HANDLER(MoveHandler, Move, OnMove, Vec2)
#undef UI_HANDLER

/// For a component that has more handlers than it may want to hear of.
struct ChoosyHandler
{
    virtual bool Hears(Notification notification) const = 0;

protected:
    ~ChoosyHandler() = default;
};

/// Wants to be dragged as soon as it is pressed, not only after some way.
struct DragAtOnce
{
protected:
    virtual ~DragAtOnce() = default;
};

/// Sends notifications, also on behalf of the game's own code.
class Notifications
{
public:
    /// Tells every active and enabled component of the object that has the handler, in their order. False if
    /// there is none:
    ///     Notifications::Send<SubmitHandler>(button);
    template<class Handler, class... Arguments>
    static bool Send(SceneObject* object, const Arguments&... arguments)
    {
        const size_t begin = hearers.size();
        Find<Handler>(object, [](Component& component, Handler&) {
            hearers.push_back(&component);
            return false;
        });
        const size_t end = hearers.size();
        for (size_t i = begin; i < end; ++i)
            if (Component* hearer = hearers[i]; hearer && hearer->EnabledAndActive()) {
                try {
                    As<Handler>(*hearer)->Tell(arguments...);
                } catch (...) {
                    Log::CaughtException(hearer);
                }
            }
        hearers.resize(begin);
        return end > begin;
    }

    /// Whether the object has a component that would hear it now.
    template<class Handler>
    static bool Hears(const SceneObject* object)
    {
        return Find<Handler>(object, [](Component&, Handler&) { return true; });
    }
    /// The nearest object, from this one upward, that would hear it.
    template<class Handler>
    static SceneObject* Nearest(SceneObject* object)
    {
        while (object && !Hears<Handler>(object))
            object = object->Parent();
        return object;
    }

    /// The component as an interface, or none. What a class has is remembered, as most have nothing of the
    /// kind.
    template<class Interface>
    static Interface* As(Component& component)
    {
        const uint32_t kind = component.Type().group;
        if (kind == 0)
            return dynamic_cast<Interface*>(&component);
        std::vector<signed char>& known = knownOf<Interface>;
        if (kind >= known.size())
            known.resize(kind + 64);
        if (known[kind] < 0)
            return nullptr;
        auto* found = dynamic_cast<Interface*>(&component);
        known[kind] = found ? 1 : -1;
        return found;
    }

private:
    template<class Handler, class Visit>
    static bool Find(const SceneObject* object, const Visit& visit)
    {
        if (!object || !object->ActiveInHierarchy())
            return false;
        for (Component* component : object->Components()) {
            if (!component->EnabledAndActive())
                continue;
            Handler* handler = As<Handler>(*component);
            if (!handler)
                continue;
            auto* choosy = As<ChoosyHandler>(*component);
            if ((!choosy || choosy->Hears(Handler::notification)) && visit(*component, *handler))
                return true;
        }
        return false;
    }

    template<class Interface>
    static inline std::vector<signed char> knownOf;
    static inline std::vector<Ref<Component>> hearers;
};

}
