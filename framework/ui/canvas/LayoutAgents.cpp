// What layouts, images and canvases of the user interface lack.
#include "engine/rendering/Texture.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/layout/Fitters.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "framework/wiring/agents/Agent.h"

namespace framework {

/// Toolbox: Gives its rectangle the shape of the picture on it.
class AspectRatioFitterByRawImage : public Component
{
public:
    void OnAfterFrame() override
    {
        const Ref<RawImage> image = Get<RawImage>();
        const Ref<AspectFitter> fitter = Get<AspectFitter>();
        const Texture* texture = image ? image->Texture() : nullptr;
        if (texture && fitter)
            fitter->Ratio(static_cast<float>(texture->Width()) / static_cast<float>(texture->Height()));
    }

    DESCRIBE(AspectRatioFitterByRawImage, Component, ())
};

/// Toolbox: Lets scenes change a layout. What is written to the padding counts from the next layout on.
class LayoutGroupAgent : public AgentBehaviour<LayoutGroup>
{
public:
    void SetChildAlignment(int textAnchorValue)
    {
        if (const Ref<LayoutGroup> group = Actor())
            group->ChildAlignment(static_cast<TextAnchor>(Clamp(textAnchorValue, 0, 8)));
    }
    void SetPaddingLeft(int value) { Set(&Padding::left, value); }
    void SetPaddingRight(int value) { Set(&Padding::right, value); }
    void SetPaddingTop(int value) { Set(&Padding::top, value); }
    void SetPaddingBottom(int value) { Set(&Padding::bottom, value); }
    void SetPaddingLeftRight(int value)
    {
        SetPaddingLeft(value);
        SetPaddingRight(value);
    }
    void SetPaddingTopBottom(int value)
    {
        SetPaddingTop(value);
        SetPaddingBottom(value);
    }

private:
    void Set(int Padding::*side, int value)
    {
        if (const Ref<LayoutGroup> group = Actor())
            (*group->Padding()).*side = value;
    }

    DESCRIBE(LayoutGroupAgent, AgentBehaviour<LayoutGroup>, (),
        (SetChildAlignment, SetPaddingLeft, SetPaddingRight, SetPaddingTop, SetPaddingBottom,
            SetPaddingLeftRight, SetPaddingTopBottom))
};

/// Toolbox: Has the layout follow children that grow and shrink.
class RebuildLayoutOnChildScale : public Component
{
public:
    void OnEnable() override { childScales.clear(); }
    void OnFrame() override
    {
        const size_t known = childScales.size();
        childScales.resize(object->ChildCount());
        for (int i = 0; i < object->ChildCount(); ++i) {
            const Transform& child = *object->Child(i)->transform;
            const Vec3 scale = child.LocalScale();
            if (static_cast<size_t>(i) < known && childScales[i] == scale)
                continue;
            childScales[i] = scale;
            Layout::Mark(child);
        }
    }

private:
    std::vector<Vec3> childScales; ///< As last seen.

    DESCRIBE(RebuildLayoutOnChildScale, Component, ())
};

/// Toolbox: Gives the canvas beside it the camera of the user interface as soon as there is one, and goes.
class FindCanvasUiCamera : public Component
{
public:
    std::string uiCameraTag = "UI Camera";
    BoundEvent<> onFound;

    void OnStart() override { StartRoutine("Find", Find()); }

private:
    Routine Find()
    {
        Ref<SceneObject> found;
        do {
            found = Scenes::FirstWithTag(uiCameraTag);
            co_await NextFrame();
        } while (!found);
        if (const Ref<Camera> camera = found->Get<Camera>()) {
            if (const Ref<Canvas> canvas = Get<Canvas>())
                canvas->Camera(camera);
            onFound.Raise();
        } else {
            Log::Warning(object, "Cannot find camera on: {0}", found);
        }
        Destroy(this);
    }

    DESCRIBE(FindCanvasUiCamera, Component, (uiCameraTag, onFound))
};

/// Toolbox: Decides whether things in the world cover what its object shows; at first they don't.
class SetGuiZTestMode : public Component
{
public:
    DepthTest zTestMode = DepthTest::Always;
    bool includeChildren = true;
    bool autoDestroy = true;

    void OnEnable() override
    {
        for (Graphic* graphic : includeChildren ? GetAllBelow<Graphic>(true) : GetAll<Graphic>()) {
            Material* own = Copy(graphic->DrawnMaterial());
            own->depthTest = zTestMode;
            graphic->Material(own);
        }
        if (autoDestroy)
            Destroy(this);
    }

    DESCRIBE(SetGuiZTestMode, Component, (zTestMode, includeChildren, autoDestroy))
};

}
