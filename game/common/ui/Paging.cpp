// What goes through pages and lines.
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/agents/Agent.h"
#include "game/common/ui/PageNumber.h"

namespace game {

/// Toolbox: Stands for one page: it goes there, and says whether that is the open one.
class PageNumberBookmark : public Component
{
public:
    Ref<PageNumber> pageNumber;
    // Compared with the page number's value, not its index, so with a minimum of 1 the first page
    // is 1.
    int myNumber = 0;
    Ref<BoolBehaviour> isCurrent;

    void Goto() { IntBehaviour::Set(pageNumber.Get(), myNumber); }

    // Written each frame instead of listening for changes; without a page number the result is
    // false.
    void OnFrame() override
    {
        if (isCurrent)
            isCurrent->Value(pageNumber && pageNumber->Value() == myNumber);
    }

    DESCRIBE(PageNumberBookmark, Component, (pageNumber, myNumber, isCurrent), (Goto))
};

/// Toolbox: Shows the child that is the open page, and hides the others.
class PageNumberChildActivator : public AgentBehaviour<PageNumber>
{
public:
    bool useTransition = true; ///< For children that have a transition manager.

    void ActivateChildren()
    {
        // With no actor the first child counts as open. For pages 1 to 3 with the value 2 the
        // index is 1, so the second child shows.
        const int page = Actor() ? Actor()->ValueAsPageIndex() : 0;
        for (int i = 0; i < object->ChildCount(); ++i) {
            SceneObject* child = object->Child(i);
            if (const Ref<TransitionManager> transition = child->Get<TransitionManager>();
                useTransition && transition)
                transition->IsStateIn(i == page);
            else
                child->Active(i == page);
        }
    }

    void OnEnable() override
    {
        ActivateChildren();
        ListenTo(Actor());
    }
    void OnDisable() override { ListenTo(nullptr); }

protected:
    void OnActorChanged(Ref<PageNumber> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        // A disabled component hears nothing; OnEnable subscribes it to whatever actor it has by
        // then.
        if (EnabledAndActive())
            ListenTo(Actor());
        ActivateChildren();
    }

private:
    // The earlier subscription goes before the new one is made, so the handler is registered with
    // one number at most, even if the same one is passed twice. Null only unsubscribes.
    void ListenTo(PageNumber* number)
    {
        if (heard)
            heard->ValueChanged.Remove(this, &PageNumberChildActivator::OnPageChanged);
        heard = number;
        if (heard)
            heard->ValueChanged.Add(this, &PageNumberChildActivator::OnPageChanged);
    }
    void OnPageChanged(IntBehaviour*, int) { ActivateChildren(); }

    // Kept apart from the actor, which may already be another one when the handler has to be
    // removed.
    Ref<PageNumber> heard;

    DESCRIBE(PageNumberChildActivator, AgentBehaviour<PageNumber>, (useTransition), (ActivateChildren))
};

/// Toolbox: Shows a text one line at a time, on the UI text beside it.
class SingleLineTextDisplayer : public TextDisplayer
{
public:
    BoundEvent<> onLineDisplay;

    using TextDisplayer::Display;
    void Display(const std::string& text) override
    {
        lines = Strings::Split(text, "\n");
        DisplayLine(0);
    }
    const std::string* GetDisplayingText() const override
    {
        const UiText* text = Get<UiText>();
        return text ? &text->Text() : nullptr;
    }
    void DisplayLine(int index)
    {
        // An empty list would give the clamp an upper limit of -1, so it leaves before that.
        if (lines.empty())
            return;
        // Stepping past an end stays there: with three lines, index 3 becomes 2 and -1 becomes 0.
        // The event is raised even so.
        currentLineIndex = Clamp(index, 0, int(lines.size()) - 1);
        if (UiText* text = Get<UiText>())
            text->Text(lines[currentLineIndex]);
        onLineDisplay.Raise();
    }
    void DisplayPrevLine() { DisplayLine(currentLineIndex - 1); }
    void DisplayNextLine() { DisplayLine(currentLineIndex + 1); }

private:
    std::vector<std::string> lines;
    int currentLineIndex = 0;

    DESCRIBE(SingleLineTextDisplayer, TextDisplayer, (onLineDisplay),
        (DisplayLine, DisplayPrevLine, DisplayNextLine))
};

}
