/*
 * Turns the cameras, canvases and debug lines of a frame into pictures: cameras with a target come
 * first, then those for the screen into `scene`, then the interface over the result. A camera's
 * work runs through DrawView, which fills the shared `list`, prepares it and issues its parts in
 * an order where later steps read the depth and colours of earlier ones. The list, the stream and
 * the pooled pictures are reused from view to view, so one view must end before the next begins.
 * With a null picture, culling and camera events still run, but nothing is drawn.
 */
#include "engine/rendering/draw/Drawing.h"
#include "engine/frame/Frame.h"
#include "engine/maths/Sort.h"
#include "engine/rendering/Canvases.h"
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/DetailGroup.h"
#include "engine/rendering/Environment.h"
#include "engine/rendering/Quality.h"
#include "engine/rendering/Sight.h"
#include "engine/rendering/draw/Context.h"
#include "engine/rendering/draw/DrawList.h"
#include "engine/rendering/draw/Lighting.h"
#include "engine/rendering/draw/PostEffects.h"
#include "engine/rendering/draw/Reflections.h"
#include "engine/rendering/draw/RenderTargetPool.h"
#include "engine/rendering/draw/StandIns.h"
#include "engine/rendering/draw/State.h"
#include "engine/rendering/draw/UploadedTexture.h"
#include "engine/system/Device.h"
#include "engine/system/Reset.h"
#include "engine/system/Screen.h"
#include "engine/system/Trace.h"

namespace engine {

namespace {

RenderTarget scene, finished; ///< What cameras draw, and what is shown.
DrawList list;
// Points to one of the two pictures above and so is never null; FinishScreen chooses which.
RenderTarget* shown = &scene;
// Vertex arrays without any attributes, made at the first CoverScreen; 0 means not made yet.
GLuint emptyArrays = 0;
// Goes up once for each frame and once more for each camera whose viewport is not empty.
int number = 0;
int timesLarger = 1;     ///< Above 1 while a picture larger than the screen is taken.
bool isSmoothed = false; ///< A camera that fills the screen asks for anti-aliasing.
bool isIdle = false;     ///< A camera goes through its work, but nobody looks at what it draws.
// Borrowed pointers, not owned: a drawing has to live until DrawFrame empties both lists at its
// end.
std::vector<const CanvasDrawing*> canvases, onTop;
const StandIns* standIns = nullptr; ///< While the shaders are warmed up.
int warmLevel = -1;                 ///< Of quality.
// Pointers to canvases must not outlive what they point to, and an `isIdle` left on would keep
// DrawNow from drawing.
ResetAtStart reset{[] {
    isIdle = false;
    canvases.clear();
    onTop.clear();
}};

struct Pixels
{
    int x, y, width, height;
};

// Rounds both edges and takes the difference, so that neighbouring viewports meet without a gap.
// Three thirds of 100 pixels get the edges 33, 67 and 100 and are 33, 34 and 33 wide; rounding
// each width would lose a pixel.
Pixels PixelsOf(const Camera& camera, int width, int height)
{
    const Rect& part = camera.viewport;
    const int x = RoundToInt(Clamp01(part.x) * width), y = RoundToInt(Clamp01(part.y) * height);
    return {x, y, RoundToInt(Clamp01(part.x + part.width) * width) - x,
        RoundToInt(Clamp01(part.y + part.height) * height) - y};
}

/// What lies behind everything.
struct Backdrop
{
    CameraClear clear = CameraClear::Color;
    Color color = Color::Black;
    // Null if neither the camera nor the environment has one; then the cleared colour stays.
    const Material* sky = nullptr;

    static Backdrop Of(const Camera& camera)
    {
        const Environment* around = Environment::Find();
        return {camera.clear, camera.background,
            camera.sky   ? camera.sky.Get()
                : around ? around->sky.Get()
                         : nullptr};
    }
    /// Else the camera only adds to another's picture.
    bool Covers() const { return clear == CameraClear::Sky || clear == CameraClear::Color; }
};

// Expects the picture to be in use already. Viewport and scissor are set even where nothing is
// cleared, as the steps after it in DrawView rely on them.
void Clear(const Backdrop& backdrop, const Pixels& part)
{
    gl::Enable(GL_SCISSOR_TEST);
    gl::Viewport(part.x, part.y, part.width, part.height);
    gl::Scissor(part.x, part.y, part.width, part.height);
    // Clearing obeys the masks for depth and stencil, so both are opened first. This goes past
    // State, which therefore has to forget what it knew.
    gl::DepthMask(true);
    gl::StencilMask(0xff);
    State::Invalidate();
    if (backdrop.clear == CameraClear::Nothing)
        return;
    GLbitfield what = GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
    if (backdrop.clear != CameraClear::DepthOnly) {
        const Color& color = backdrop.color;
        gl::ClearColor(color.r, color.g, color.b, color.a);
        what |= GL_COLOR_BUFFER_BIT;
    }
    gl::Clear(what);
}

// Drawn after what is opaque, with a depth test but without writing depth, so that nearer things
// keep their pixels.
void DrawSky(const Backdrop& backdrop, const View& view)
{
    const Material* material = backdrop.sky;
    if (backdrop.clear != CameraClear::Sky || !material || !material->HasProperty("_Tint"))
        return;
    const MaterialValues& values = material->Values();
    const Program& program = Programs::OfSky();
    State::Use(program);
    // The turn is kept in degrees and handed over as cosine and sine: 90 becomes (0, 1).
    const float turn = values.extra.w * Radians;
    const Vec4 tint{values.color.x, values.color.y, values.color.z, values.extra.z};
    const Vec4 rotation{std::cos(turn), std::sin(turn), 0, 0};
    auto wide = [](Vec3 v) { return Vec4{v.x, v.y, v.z, 0}; };
    // The direction of a pixel is ahead plus a share of right and up. A flat view looks the same
    // way everywhere, so its sides are zero and the whole sky gets the colour of one direction.
    const Vec4 right = wide(view.isFlat ? Vec3{} : view.right * view.half.x);
    const Vec4 up = wide(view.isFlat ? Vec3{} : view.up * view.half.y), ahead = wide(view.forward);
    gl::Uniform4fv(program.tint, 1, &tint.x);
    gl::Uniform4fv(program.rotation, 1, &rotation.x);
    gl::Uniform4fv(program.viewRight, 1, &right.x);
    gl::Uniform4fv(program.viewUp, 1, &up.x);
    gl::Uniform4fv(program.viewAhead, 1, &ahead.x);
    UploadedTexture::BindTo(MainUnit, UploadedTexture::Of(values.main));
    State::Blending(Blend::Opaque);
    State::Depth(DepthTest::LessEqual, false);
    Drawing::CoverScreen(program);
}

// Screen-space ambient occlusion: corners and contacts are darker, as less light finds its way there.
void DrawOcclusion(RenderTarget& picture, const View& view, const Pixels& part)
{
    // Left out for a camera that fills just a part of the picture, and for a view with a
    // projection of its own, as the shaders are told no more than the planes and half sizes.
    if (part.width != picture.Width() || part.height != picture.Height() || view.projection)
        return;
    const int level = Quality::Level();
    picture.Resolve(true);
    // The ambient occlusion at half resolution, before and after its blur.
    const int width = (picture.Width() + 1) / 2, height = (picture.Height() + 1) / 2;
    // The numbers keep two pooled pictures of equal size apart. Half sizes round up, so 1081 lines
    // become 541 and the last line is not lost.
    RenderTarget& raw = RenderTargetPool::Of(width, height, 0);
    RenderTarget& smooth = RenderTargetPool::Of(width, height, 1);
    raw.Use();
    gl::Disable(GL_SCISSOR_TEST);
    UploadedTexture::BindTo(DepthUnit, picture.DepthTexture());
    State::Blending(Blend::Opaque);
    State::Depth(DepthTest::Always, false);

    const Vec4 sides{view.nearPlane, view.farPlane, view.half.x, view.half.y};
    // The second value is one over the full height of the view, at distance one unless it is flat:
    // a half height of 0.5 gives 1.
    const Vec4 reach{0.45f, 0.5f / view.half.y, view.isFlat ? 1.0f : 0.0f, 0};
    const Program& find = level == 0 ? Programs::OfScreen("occlusion.glsl", "#define TAPS 6\n")
                                     : Programs::OfScreen("occlusion.glsl", "#define TAPS 16\n");
    State::Use(find);
    gl::Uniform4fv(find.view, 1, &sides.x);
    gl::Uniform4fv(find.reach, 1, &reach.x);
    Drawing::CoverScreen(find);

    smooth.Use();
    UploadedTexture::BindTo(MainUnit, raw.ColorTexture());
    Drawing::CoverScreen(Programs::OfScreen("smooth.glsl"));

    // Without its depth attached, the picture can take colours while its depth texture is read.
    picture.UseColorOnly();
    UploadedTexture::BindTo(MainUnit, smooth.ColorTexture());
    gl::Enable(GL_BLEND);
    // Multiplies the colour that is there by the one that is drawn and keeps the alpha: 0.8 under
    // an occlusion of 0.5 becomes 0.4. Set past State, hence the Invalidate below.
    gl::BlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
    const Program& apply = level == 0 ? Programs::OfScreen("occluded.glsl")
                                      : Programs::OfScreen("occluded.glsl", "#define EDGES\n");
    State::Use(apply);
    gl::Uniform4fv(apply.view, 1, &sides.x);
    gl::Uniform4fv(apply.reach, 1, &reach.x);
    Drawing::CoverScreen(apply);
    State::Invalidate();
    // Depth is attached again for what follows; the viewport of the part is set by DrawView
    // afterwards.
    picture.Use();
    gl::Enable(GL_SCISSOR_TEST);
}

// They find the surfaces on which they lie by their depth, and light asks for the colours that it falls on.
void DrawDecals(RenderTarget& picture, const Pixels& part)
{
    // Decals read both depth and colours of the picture into which they are drawn. The depth is
    // therefore resolved and detached, and the colours are copied first, since a texture cannot be
    // read while it is written.
    picture.Resolve(true);
    RenderTarget& before = RenderTargetPool::Of(
        picture.Width(), picture.Height(), 0, RenderTarget::Kind::Color, picture.IsHdr());
    before.Use();
    picture.UseForReading();
    const int right = part.x + part.width, top = part.y + part.height;
    // A blit obeys the scissor test, which may hold another rectangle. The copy keeps each pixel
    // in its place, so just the part is brought over and the rest of `before` holds nothing of
    // use.
    gl::Disable(GL_SCISSOR_TEST);
    gl::BlitFramebuffer(
        part.x, part.y, right, top, part.x, part.y, right, top, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    gl::Enable(GL_SCISSOR_TEST);
    picture.UseColorOnly();
    gl::Viewport(part.x, part.y, part.width, part.height);
    UploadedTexture::BindTo(DepthUnit, picture.DepthTexture());
    UploadedTexture::BindTo(EmissionUnit, before.ColorTexture());
    list.Draw(DrawList::Part::Decals);
    picture.Use();
    gl::Viewport(part.x, part.y, part.width, part.height);
}

// They look at the depth of their middle.
void DrawWhole(RenderTarget& picture, const Pixels& part)
{
    // Depth is read as a texture here and is not attached, so the graphics card does not test it:
    // the shader has to find out what is hidden.
    picture.Resolve(true);
    picture.UseColorOnly();
    gl::Viewport(part.x, part.y, part.width, part.height);
    UploadedTexture::BindTo(DepthUnit, picture.DepthTexture());
    list.Draw(DrawList::Part::Whole);
    picture.Use();
    gl::Viewport(part.x, part.y, part.width, part.height);
}

/// The part of the picture in which the box is seen, with a margin.
Pixels PixelsOf(const Bounds& box, const View& view, const Pixels& part)
{
    // Projects the eight corners and takes the rectangle around them. Min and max start at the
    // opposite edges, so that the first corner already moves them.
    const Matrix4 toClip = view.ToClip();
    Vec2 min{1, 1}, max{-1, -1};
    for (int i = 0; i < 8; ++i) {
        // Each bit of `i` picks the side on one axis: 5 is 101 in binary and gives (1, -1, 1).
        const Vec3 side{i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f};
        const Vec4 place = toClip.Apply(box.center + Scale(box.extents, side));
        // A corner before the near plane or behind the eye would land in a wrong place when
        // divided by w, so the whole part is taken instead. In a flat view w is no distance.
        if (place.w < view.nearPlane && !view.isFlat)
            return part;
        min = Min(min, Vec2(place.x, place.y) / place.w);
        max = Max(max, Vec2(place.x, place.y) / place.w);
    }
    constexpr int margin = 2;
    const auto pixel = [](float place, int size) { return RoundToInt((Clamp(place, -1, 1) + 1) / 2 * size); };
    // With 200 pixels, -0.5 to 0.5 becomes 50 to 150, and with the margin x is 48 and the width
    // 104. Clamping comes before the margin, so the result may reach two pixels beyond the part,
    // even below zero.
    const int x = pixel(min.x, part.width) - margin, y = pixel(min.y, part.height) - margin;
    return {part.x + x, part.y + y, pixel(max.x, part.width) + margin - x,
        pixel(max.y, part.height) + margin - y};
}

// Draws some things alone into a picture of their own.
RenderTarget& DrawAlone(
    const RenderTarget& picture, const Pixels& part, const Pixels& box, int number, const auto& draw)
{
    // The result belongs to the pool and is overwritten when the same number and size are drawn
    // again. Callers have to bring back their own picture, viewport and scissor.
    RenderTarget& alone =
        RenderTargetPool::Of(picture.Width(), picture.Height(), number, RenderTarget::Kind::ColorAndDepth);
    alone.Use();
    // The viewport is that of the whole part, so that things land on the same pixels as in the
    // picture; the scissor alone limits clearing and drawing to the box. Outside it old contents
    // remain.
    gl::Viewport(part.x, part.y, part.width, part.height);
    gl::Scissor(box.x, box.y, box.width, box.height);
    gl::DepthMask(true);
    gl::ClearColor(0, 0, 0, 0);
    gl::Clear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    State::Invalidate();
    draw();
    return alone;
}

// What others make way for, and what shows through others but not through it, so that they know where.
void DrawShown(const RenderTarget& picture, const Pixels& part)
{
    gl::Enable(GL_SCISSOR_TEST);
    // The extra pass is worth it only if something is to be made way for and there is a peephole
    // or a thing that shows through. While shaders are warmed up, it always runs.
    const bool isAny =
        standIns || (list.AroundShown() && (Peepholes::IsAny() || list.ShowsAnyThroughOthers()));
    const auto draw = [] { list.DrawShown(standIns); };
    // Stays bound for the rest of the view. Where there is nothing, 0 takes the place of the depth
    // that an earlier view left there.
    UploadedTexture::BindTo(ShownUnit, isAny ? DrawAlone(picture, part, part, 8, draw).DepthTexture() : 0);
}

// How much of what was drawn by itself into the box is hidden and how much is seen, each blurred over a
// hand's breadth.
const RenderTarget& FindSurroundings(
    const RenderTarget& picture, const Vec4& sides, const Pixels& box, float pixelSize)
{
    constexpr int times = 8; // It is so much smaller.
    const int width = (picture.Width() + times - 1) / times, height = (picture.Height() + times - 1) / times;
    RenderTarget& found = RenderTargetPool::Of(width, height, 6);
    RenderTarget& half = RenderTargetPool::Of(width, height, 7);
    gl::Disable(GL_SCISSOR_TEST);
    // Both are cleared as a whole, as the blur also reads beyond the box. `found` comes last, so
    // that it is the one in use for the first pass below.
    for (RenderTarget* target : {&half, &found}) {
        target->Use();
        gl::Clear(GL_COLOR_BUFFER_BIT);
    }
    gl::Enable(GL_SCISSOR_TEST);
    // The start rounds up and the end down, so that just small pixels wholly inside the box are
    // drawn. A box from 50 to 154 gives 7 to 19, which is 56 to 152 in the large picture; a box
    // too small for that gives a width of 0, not less.
    const int x = (std::max(box.x, 0) + times - 1) / times, y = (std::max(box.y, 0) + times - 1) / times;
    gl::Scissor(
        x, y, std::max((box.x + box.width) / times - x, 0), std::max((box.y + box.height) / times - y, 0));
    State::Blending(Blend::Opaque);
    State::Depth(DepthTest::Always, false);
    const Program& find = Programs::OfScreen("hidden.glsl", "#define FIND\n");
    State::Use(find);
    gl::Uniform4fv(find.view, 1, &sides.x);
    Drawing::CoverScreen(find);
    const Program& blur = Programs::OfScreen("hidden.glsl", "#define BLUR\n");
    State::Use(blur);
    // A tenth of a unit in the world, counted in pixels: at 0.005 units a pixel it is 20. The
    // lower bound keeps a size of zero from dividing.
    const float step = 0.1f / std::max(pixelSize, 0.0001f);
    // First sideways from `found` into `half`, then up and down back into `found`, which is why
    // that one is returned. Dividing by the size of the picture turns pixels into texture
    // coordinates.
    for (auto [from, to, way] : {std::tuple{&found, &half, Vec4{step / float(picture.Width()), 0, 0, 0}},
             {&half, &found, Vec4{0, step / float(picture.Height()), 0, 0}}})
    {
        to->Use();
        gl::Uniform4fv(blur.reach, 1, &way.x);
        UploadedTexture::BindTo(MainUnit, from->ColorTexture());
        Drawing::CoverScreen(blur);
    }
    // Back to the box in full pixels, which DrawHidden needs for its last pass.
    gl::Scissor(box.x, box.y, box.width, box.height);
    return found;
}

// What is hidden is drawn once more by itself, and shows faintly through whatever lies before it.
void DrawHidden(RenderTarget& picture, const View& view, const Pixels& part, DrawList::SeeThrough how)
{
    // Draws these things alone, compares their depth with that of the picture and blends the
    // result over it. Both kinds use the same pooled pictures, so one call has to be done before
    // the next.
    const std::optional<Bounds>& around = list.Around(how);
    if (!(around || standIns) || view.projection)
        return;
    const Pixels box = around ? PixelsOf(*around, view, part) : part;
    if (box.width <= 0 || box.height <= 0)
        return;
    const RenderTarget& alone =
        DrawAlone(picture, part, box, 4, [how] { list.Draw(standIns ? DrawList::SeeThrough::None : how); });

    // Only now, as DrawAlone has put another picture in use; the depth must hold everything drawn
    // so far that can hide something.
    picture.Resolve(true);
    const Vec4 sides{view.nearPlane, view.farPlane, view.isFlat ? 1.0f : 0.0f, 0};
    UploadedTexture::BindTo(EmissionUnit, alone.DepthTexture());
    UploadedTexture::BindTo(DepthUnit, picture.DepthTexture());
    const RenderTarget& surroundings =
        FindSurroundings(picture, sides, box, around ? view.PixelSizeAt({around->center, {}}) : 1);
    picture.UseColorOnly();
    gl::Viewport(part.x, part.y, part.width, part.height);
    State::Blending(Blend::Alpha);
    State::Depth(DepthTest::Always, false);
    const Program& program = Programs::OfScreen("hidden.glsl");
    State::Use(program);
    // The second value grows with the height, so that it keeps its share of the picture: 1000
    // lines give 6.
    const Vec4 reach{how == DrawList::SeeThrough::Strong ? 0.6f : 0.45f, float(part.height) * 0.006f, 0, 0};
    gl::Uniform4fv(program.view, 1, &sides.x);
    gl::Uniform4fv(program.reach, 1, &reach.x);
    UploadedTexture::BindTo(MainUnit, alone.ColorTexture());
    UploadedTexture::BindTo(BumpUnit, surroundings.ColorTexture());
    // The triangle covers the whole viewport, but the scissor still lets through no more than the
    // box.
    Drawing::CoverScreen(program);
    picture.Use();
    gl::Viewport(part.x, part.y, part.width, part.height);
    gl::Scissor(part.x, part.y, part.width, part.height);
}

// While a capture waits, the lines stay away unless they are to be saved with it.
bool AreGuidesDrawn()
{
    return DebugLines::areShown && (DebugLines::areSaved || !Rendering::IsCaptureWaiting());
}

// A canvas of a camera goes to that camera alone, so a view without one, as DrawFrom has, gets
// none. Those in the world go by layer: layers 6, or 110 in binary, show layers 1 and 2. Overlays
// wait for FinishScreen.
void AddCanvases(const Camera* camera, const View& view)
{
    for (const CanvasDrawing* canvas : canvases)
        if (canvas->mode == CanvasDrawing::Mode::Camera
                ? camera && canvas->camera == camera
                : canvas->mode == CanvasDrawing::Mode::World && view.layers >> canvas->layer & 1)
            list.Add(*canvas);
}

// The view is a copy, as its height in pixels is filled in here. `camera` may be null; then there
// are no canvases of a camera and no post effects.
void DrawView(
    View view, const Backdrop& backdrop, const Camera* camera, RenderTarget* picture, const Pixels& part)
{
    const Trace::Span span(camera ? camera->Name().c_str() : "View");
    view.pixelsHigh = part.height;
    Lighting::Begin(view);
    list.Begin(view, DrawList::Purpose::RenderTarget);
    // Whatever is added for this view has to come between this Clear and the Upload below.
    Stream::Clear();
    list.Collect(picture != nullptr);
    Drawing::facts.renderers += list.SeenCount();
    // Without a picture, finding out who is seen was all there was to do.
    if (!picture)
        return;
    AddCanvases(camera, view);
    if (standIns)
        standIns->AddSurfaces(list);
    // The last value is the size of a pixel at distance one: a half height of 0.5 on 1000 lines
    // gives 0.001.
    if (picture == &scene && AreGuidesDrawn())
        DebugLines::Show(list, 2 * view.half.y / float(part.height));
    Stream::Upload();
    UpdateFontTexture();
    Programs::Quality(Quality::Level());
    {
        const Trace::Span shadows("Shadows");
        // Shadows need the bounds of all that was collected. Like the two steps before
        // `picture->Use()`, they come early because they may draw into other pictures.
        Lighting::DrawShadows(view, list.Around());
    }
    list.Prepare();
    Lighting::Upload(view); // First, as it may make pictures of its own.
    DrawShown(*picture, part);
    picture->Use();
    Clear(backdrop, part);
    list.Draw(DrawList::Part::Opaque);
    if (list.HasDecals())
        DrawDecals(*picture, part);
    DrawSky(backdrop, view);
    // Before the transparent things, so that these are not darkened by corners that lie behind
    // them.
    if (list.HasLit()) {
        DrawOcclusion(*picture, view, part);
        gl::Viewport(part.x, part.y, part.width, part.height);
    }
    if (picture == &scene || standIns) { // A photograph shows what is in front.
        DrawHidden(*picture, view, part, DrawList::SeeThrough::Faint);
        DrawHidden(*picture, view, part, DrawList::SeeThrough::Strong);
    }
    list.Draw(DrawList::Part::Transparent);
    if (list.HasWhole())
        DrawWhole(*picture, part);
    // A camera that only adds to another's picture leaves that as it is, and what is seen in a mirror or by a
    // probe gets its post effects once.
    if (Quality::Level() > 0 && camera && !view.projection && backdrop.Covers())
        PostEffects::Draw(*picture, view, part.x, part.y, part.width, part.height);
    gl::Disable(GL_SCISSOR_TEST);
    Drawing::facts.calls += list.CallCount();
    Drawing::facts.triangles += list.TriangleCount();
}

// Without a picture the size still comes from the target or the screen, so that culling finds the
// same things as if it were drawn.
void DrawSilently(Camera& camera, RenderTarget* picture, bool tells = false)
{
    const int width = picture ? picture->Width() : camera.target ? camera.target->Width() : Screen::Width();
    const int height = picture ? picture->Height()
        : camera.target        ? camera.target->Height()
                               : Screen::Height();
    const Pixels part = PixelsOf(camera, width, height);
    if (part.width <= 0 || part.height <= 0)
        return;
    const float aspect = float(part.width) / float(part.height);
    View view = View::Of(camera, aspect);
    // Those who are told may move or change the camera, so the view is taken once more.
    if (tells && Sight::Tell(camera, view))
        view = View::Of(camera, aspect);
    ++number; // What things do for one camera, others may see otherwise.
    const Backdrop backdrop = Backdrop::Of(camera);
    // One covering camera that asks for it is enough, as the screen is smoothed as a whole;
    // BeginScreen resets this.
    if (picture == &scene && backdrop.Covers())
        isSmoothed |= camera.antialiasing != Antialiasing::None;
    DrawView(view, backdrop, &camera, picture, part);
}

// While a camera has no picture, `isIdle` keeps a DrawNow from within its events from drawing
// either. The old value is put back, so such calls may be nested.
void Draw(Camera& camera, RenderTarget* picture)
{
    const bool wasIdle = std::exchange(isIdle, !picture);
    Camera::BeforeDrawing.Raise(&camera);
    DrawSilently(camera, picture, true);
    Camera::AfterDrawing.Raise(&camera);
    isIdle = wasIdle;
}

void DrawWithOverlays(Camera& camera, RenderTarget* picture, void (*draw)(Camera&, RenderTarget*) = Draw)
{
    draw(camera, picture);
    // By number and with a reference of its own, as events may change the overlays meanwhile.
    // Overlays of an overlay are not followed.
    for (size_t i = 0; i < camera.overlays.size(); ++i)
        if (const Ref<Camera> overlay = camera.overlays[i]; overlay && overlay->EnabledAndActive())
            draw(*overlay, picture);
}

// An overlay is drawn right after the camera that lists it, so the loops over all cameras have to
// pass over it.
bool IsOverlay(const Camera& camera)
{
    for (const Camera* other : Camera::All())
        for (const Ref<Camera>& overlay : other->overlays)
            if (overlay == &camera)
                return true;
    return false;
}

// What lies flat on the screen: one unit is a pixel.
View FlatView()
{
    // The eye stands in the middle, so 1920 pixels reach from 0 to 1920. The size is that of the
    // screen, not of the picture: a larger picture gets the same interface with more pixels.
    View view;
    view.isFlat = true;
    view.half = {Screen::Width() / 2.0f, Screen::Height() / 2.0f};
    view.eye = {view.half.x, view.half.y, -1000};
    view.nearPlane = 0;
    view.farPlane = 2000;
    view.FindSides();
    return view;
}

template<class Add>
void DrawFlat(RenderTarget& picture, const Add& add)
{
    const View view = FlatView();
    UpdateFontTexture();
    Stream::Clear();
    list.Begin(view, DrawList::Purpose::RenderTarget);
    add();
    Stream::Upload();
    list.Prepare();
    Lighting::Begin(view);
    Lighting::Upload(view);
    picture.Use();
    State::Invalidate();
    // What is put in later lies on top, whatever its depth. State does not hear of this, so it is
    // invalidated before and after.
    gl::Disable(GL_DEPTH_TEST);
    list.DrawFlat();
    Drawing::facts.calls += list.CallCount();
    State::Invalidate();
}

// One after the other, as each lies over those before it.
void DrawFlat(const std::vector<const CanvasDrawing*>& drawings)
{
    for (const CanvasDrawing* canvas : drawings)
        DrawFlat(*shown, [canvas] { list.Add(*canvas); });
}

// Where the processor has to draw, the lowest level has few lines. The interface stays sharp.
float RenderScale()
{
    constexpr float fewLines = 480;
    const bool isSparing = Quality::Level() == 0 && !Device::Facts().hasGraphicsCard;
    // Without a graphics card at the lowest level, 1080 lines are scaled by 480 / 1080, about
    // 0.44, while 400 lines stay as they are.
    return Clamp(RenderSettings::Current()->renderScale, 0.1f, 2) *
        (isSparing ? std::min(fewLines / static_cast<float>(Screen::Height()), 1.0f) : 1);
}

// Nothing has to be brought from one picture to the other at the lowest level.
bool IsDirect() { return Quality::Level() == 0 && RenderScale() == 1; }

// Into pictures of the kinds that the screen, thumbnails and photos have.
void WarmUpShaders()
{
    const StandIns things;
    // Sends DrawView through steps that would otherwise be left out for want of anything to show.
    // It points to a local object, so it has to be null again before this returns.
    standIns = &things;
    View view;
    view.eye = {0, 0, -2};
    view.layers = 0;
    view.FindSides();
    RenderTarget picture;
    for (const auto& [side, samples, isHdr] :
        {std::tuple{18, Quality::Samples(), Quality::IsHdr()}, {18, 1, false}, {16, 1, false}})
    {
        picture.Resize(side, side, RenderTarget::Kind::ColorAndDepth, samples, isHdr);
        DrawView(view, {}, nullptr, &picture, {0, 0, side, side});
    }
    // Of the same kind as the picture that FinishScreen shows: `scene` has depth, `finished` has
    // not.
    picture.Resize(16, 16, IsDirect() ? RenderTarget::Kind::ColorAndDepth : RenderTarget::Kind::Color);
    DrawFlat(picture, [&things] { things.AddInterface(list); });
    standIns = nullptr;
}

// From one picture to another of any size, by FXAA if it is to be smooth.
void Bring(const RenderTarget& from, RenderTarget& to, bool isSmooth)
{
    to.Use();
    gl::Disable(GL_SCISSOR_TEST);
    State::Invalidate();
    State::Blending(Blend::Opaque);
    State::Depth(DepthTest::Always, false);
    const Program& program =
        isSmooth ? Programs::OfScreen("finish.glsl", "#define SMOOTH\n") : Programs::OfScreen("finish.glsl");
    State::Use(program);
    // The size of a pixel in the source, not in the target.
    const Vec4 texel{1.0f / from.Width(), 1.0f / from.Height(), 0, 0};
    gl::Uniform4fv(program.texel, 1, &texel.x);
    UploadedTexture::BindTo(MainUnit, from.ColorTexture());
    Drawing::CoverScreen(program);
}

void Finish()
{
    finished.Resize(Screen::Width() * timesLarger, Screen::Height() * timesLarger, RenderTarget::Kind::Color);
    scene.Resolve(false);
    // In two steps where the scene has fewer lines than the screen; otherwise smoothing and
    // bringing over happen in one.
    if (isSmoothed && scene.Height() < finished.Height()) { // It costs less before it is enlarged.
        RenderTarget& smooth = RenderTargetPool::Of(scene.Width(), scene.Height(), 5);
        Bring(scene, smooth, true);
        Bring(smooth, finished, false);
    } else {
        Bring(scene, finished, isSmoothed);
    }
}

// What cameras draw for the screen.
RenderTarget* BeginScreen()
{
    // At a scale of 0.5 and a picture twice as large, 1000 pixels stay 1000. At least one pixel is
    // kept on each side.
    const float scale = RenderScale() * float(timesLarger);
    scene.Resize(std::max(RoundToInt(Screen::Width() * scale), 1),
        std::max(RoundToInt(Screen::Height() * scale), 1), RenderTarget::Kind::ColorAndDepth,
        Quality::Samples(), Quality::IsHdr());
    scene.Use();
    gl::Disable(GL_SCISSOR_TEST);
    // The whole picture, so that places which no camera covers are black and not left from the
    // last frame.
    gl::ClearColor(0, 0, 0, 1);
    gl::Clear(GL_COLOR_BUFFER_BIT);
    isSmoothed = false;
    return &scene;
}

void DrawCameras(RenderTarget* picture, void (*draw)(Camera&, RenderTarget*))
{
    // By number, as those who hear of a drawing camera may switch others on or off.
    const std::vector<Camera*>& cameras = Camera::All();
    // Cameras with a target are drawn by DrawFrame itself and are passed over here.
    for (size_t i = 0; i < cameras.size(); ++i)
        if (!cameras[i]->target && !IsOverlay(*cameras[i]))
            DrawWithOverlays(*cameras[i], picture, draw);
}

void FinishScreen()
{
    const Trace::Span span("Interface");
    shown = IsDirect() ? &scene : &finished;
    if (shown == &finished)
        Finish();
    shown->Use();
    static std::vector<const CanvasDrawing*> flat;
    flat.clear();
    std::copy_if(canvases.begin(), canvases.end(), std::back_inserter(flat),
        [](const CanvasDrawing* canvas) { return canvas->mode == CanvasDrawing::Mode::Overlay; });
    // Canvases of equal order stay as they were submitted, the later one on top.
    StableSort(flat, [](const CanvasDrawing* a, const CanvasDrawing* b) { return a->order < b->order; });
    DrawFlat(flat);
    if (AreGuidesDrawn())
        DrawFlat(*shown, [] { DebugLines::Show(list, 1, true); });
    DrawFlat(onTop);
}

const FrameWork draw{Moment::Draw, Drawing::DrawFrame, 100};

}

// Draws one triangle without any vertex buffer, so the shader has to make its corners from their
// numbers. Target, viewport, blending and depth are up to the caller, and uniforms have to be set
// after State::Use of the same program.
void Drawing::CoverScreen(const Program& program)
{
    State::Use(program);
    if (!emptyArrays)
        gl::GenVertexArrays(1, &emptyArrays);
    State::Arrays(emptyArrays);
    State::Culling(Cull::Off, false);
    gl::DrawArrays(GL_TRIANGLES, 0, 3);
}

void Drawing::DrawFrame()
{
    ++number;
    DetailGroup::ChooseAll();
    const bool isReal = Context::IsThere();
    // Warms up at the first frame with a context and whenever the level of quality has changed.
    // Without a context the level is not noted, so it is made up for later.
    if (isReal && Rendering::warmsUpShaders && std::exchange(warmLevel, Quality::Level()) != Quality::Level())
        WarmUpShaders();
    facts = {};
    const bool isWatched = isReal && (Rendering::isScreenWatched || Rendering::IsCaptureWaiting());
    if (isWatched)
        Reflections::Update();
    const std::vector<Camera*>& cameras = Camera::All();
    // Before the cameras of the screen, so that these can show the finished textures. They are
    // drawn even if nobody watches the screen, and the smaller levels are made once the overlays
    // are in.
    for (size_t i = 0; i < cameras.size(); ++i)
        if (RenderTexture* target = cameras[i]->target; target && !IsOverlay(*cameras[i])) {
            RenderTarget* picture = isReal ? &RenderTarget::Of(*target) : nullptr;
            DrawWithOverlays(*cameras[i], picture);
            if (picture)
                picture->MakeLevels();
        }
    DrawCameras(isWatched ? BeginScreen() : nullptr, Draw);
    Sight::EndFrame();
    if (isWatched)
        FinishScreen();
    // Before the canvases are forgotten, so that a DrawScreenAgain called from here still finds
    // the interface.
    Rendering::Drawn();
    DebugLines::EndFrame();
    canvases.clear();
    onTop.clear();
}

// Draws the cameras of the screen and the interface once more, `times` as large, without raising
// camera events or telling Sight again. The facts stay those of the frame itself.
void Drawing::DrawScreenAgain(int times)
{
    if (!Context::IsThere())
        return;
    const Rendering::Facts known = facts;
    timesLarger = times;
    DrawCameras(BeginScreen(), [](Camera& camera, RenderTarget* picture) { DrawSilently(camera, picture); });
    FinishScreen();
    timesLarger = 1;
    facts = known;
}

// Takes the camera's own target, else the active texture, else the scene if there is one. Without
// a context, or while idle, just culling and events remain.
void Drawing::DrawNow(Camera& camera)
{
    RenderTexture* target = camera.target ? camera.target.Get() : RenderTexture::Active();
    RenderTarget* picture = nullptr;
    if (Context::IsThere() && !isIdle) {
        if (target)
            picture = &RenderTarget::Of(*target);
        else if (scene.IsThere())
            picture = &scene;
    }
    DrawWithOverlays(camera, picture);
}

// Borrows the backdrop of the main camera, or plain black without one, but passes no camera on.
void Drawing::DrawFrom(const View& view, RenderTarget& picture)
{
    const Camera* main = Camera::Main();
    DrawView(view, main ? Backdrop::Of(*main) : Backdrop{}, nullptr, &picture,
        {0, 0, picture.Width(), picture.Height()});
}

void Drawing::RedrawReflections() { Lighting::InvalidateSky(); }
int Drawing::Number() { return number; }
RenderTarget& Drawing::Screen() { return *shown; }

void Drawing::Release()
{
    Stream::Release();
    DrawList::Release();
    Lighting::Release();
    Reflections::Release();
    Programs::Release();
    State::Invalidate();
    UploadedTexture::InvalidateBindings();
    scene.Release();
    finished.Release();
    RenderTargetPool::Release();
    // Forgotten here, so that the next CoverScreen makes it anew; the level likewise, since the
    // programs are gone and have to be warmed up again.
    emptyArrays = 0;
    warmLevel = -1;
}

// Null is ignored. The drawing is read when the frame is drawn, not now, and one submitted twice
// is drawn twice.
void Canvases::Submit(const CanvasDrawing* drawing)
{
    if (drawing)
        canvases.push_back(drawing);
}

// These are drawn last, above the debug lines, in the order of submission and without regard to
// `order`.
void Canvases::SubmitOnTop(const CanvasDrawing* drawing)
{
    if (drawing)
        onTop.push_back(drawing);
}

}
