// Wherever the player looks, a label names its own thing: it lies beside it, or waits at the edge of the
// picture with an arrow that leads there.
#include "engine/core/Census.h"
#include "engine/core/SceneData.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Renderers.h"
#include "engine/rendering/TextMesh.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/entities/sensing/GameEntityWaypoint.h"
#include "game/flow/tips/DynamicTip.h"
#include "game/hashtags/HashtagStates.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/player/PlayerEntities.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/input/PlayerInputDriveCar.h"
#include "game/props/ChangeRoomTrigger.h"
#include "tests/pilots/Foreigner.h"
#include "tests/pilots/Stagehand.h"
#include "tests/support/PropGame.h"

using namespace game;

namespace {

// Sums up what ReadLabels finds over many cards and views. The tests set the faults in relation to
// beyond, and told gathers a line for most kinds of fault to be printed when an expectation fails.
struct Tally
{
    // Judge raises beyond before it looks for the arrow, so a label without one is counted as
    // well. What lies behind a label goes to overHim if it belongs to the player, else to
    // overOthers.
    int beyond = 0, overHim = 0, overOthers = 0, pointsAtOthers = 0, needless = 0;
    // Keeps the greatest deviation alone. It stays 0 if no arrow was measured, so it proves
    // something only together with a sufficient count in beyond.
    float worstArrow = 0; ///< Degrees.
    std::string told;
};

/// Of the labels of what is in the picture.
struct Glances
{
    // Raised only for labels whose thing has its middle within the safe area. Overlaps, threads
    // and hiding are judged before that check, so they can include labels that read leaves out.
    int read = 0, overOthers = 0, nearOthers = 0, onLabels = 0;
    int threads = 0, tiedToNothing = 0; ///< Or to something else.
    int onFaces = 0;                    ///< Threads whose knot lies there.
    int underKnots = 0;                 ///< Things of which a knot hides much.
    int hiding = 0;
    std::string told;
};

/// What the player sees of each thing of the game, pixel by pixel, labels and controls left away.
class SeenThings
{
public:
    // Numbers the things and paints the scene once for each binary digit of those numbers, white
    // where the digit is 1 and black where it is 0. Number 5, binary 101, shows white, black,
    // white; put together again per pixel, the digits tell which thing is seen there. Six entries,
    // the empty one included, need three pictures.
    SeenThings() : width(Screen::Width()), height(Screen::Height()), numbers(size_t(width) * height)
    {
        // Without a renderer there would be no pixels to read back. The mode stays on after this
        // object is done.
        if (Rendering::Current() == Rendering::Mode::Null)
            Rendering::Begin(Rendering::Mode::Offscreen);
        const Camera& eye = *Camera::Main();
        RenderTexture* canvas = RenderTexture::Make(width, height);
        SceneObject* easel = SceneObject::Make("Easel");
        Camera* painter = easel->Add<Camera>();
        // Switched off so that it paints only when Render is called. It takes the matrices of the
        // main camera, and the canvas has the size of the screen, so a pixel here is the same
        // point as on the screen.
        painter->Enabled(false);
        painter->WorldToCamera(eye.WorldToCamera());
        painter->Projection(eye.Projection());
        painter->clear = CameraClear::Color;
        painter->background = Color::Black;
        painter->target = canvas;
        const std::array paints{Material::Make("Unlit"), Material::Make("Unlit")};
        paints[0]->Color(Color::Black);
        // What has to be put back on a renderer after painting, and the number it is painted with.
        struct Look
        {
            Renderer* renderer;
            std::vector<Ref<Material>> materials;
            size_t number;
            bool wasHidden;
        };
        std::vector<Look> looks;
        for (Renderer* renderer : Renderers::All()) {
            // One material in the opaque range, a queue of 2500 or less, is enough to make a
            // renderer solid. Text and sheer things are hidden, so what lies behind them is
            // counted as seen.
            const bool isSolid = !renderer->As<TextMesh>() &&
                std::ranges::any_of(renderer->materials,
                    [](const Material* material) { return material && material->RenderQueue() <= 2500; });
            // Saved before the hiding below and before the paints go on, or the old state would be
            // lost. Parts of the same thing get the same number here.
            looks.push_back({renderer, renderer->materials, NumberOf(ThingOf(*renderer)),
                Renderers::IsHidden(*renderer)});
            Renderers::Hide(*renderer, looks.back().wasHidden || !isSolid);
        }
        // Meshes bring colours of their own, so each picture only tells one digit: black or not.
        for (int digit = 0; things.size() >> digit; ++digit) {
            // The list keeps its length, so a mesh of several parts is painted in full and not
            // just in its first slot.
            for (const Look& look : looks)
                look.renderer->materials.assign(look.materials.size(), paints[look.number >> digit & 1]);
            painter->Render();
            const Image picture = Rendering::Read(canvas, 0, 0, width, height);
            const uint8_t* pixel = picture.pixels.data();
            // Runs in step with the picture, four bytes to a pixel, of which the first three are
            // compared. Values up to 4 still pass for black. Number 0 is black in all pictures,
            // which is why the background needs no entry of its own.
            for (int& number : numbers) {
                number |= (std::max({pixel[0], pixel[1], pixel[2]}) > 4) << digit;
                pixel += 4;
            }
        }
        // The game goes on with these renderers afterwards, so both the materials and the hidden
        // state must return before the paints are destroyed.
        for (Look& look : looks) {
            look.renderer->materials = std::move(look.materials);
            Renderers::Hide(*look.renderer, look.wasHidden);
        }
        for (Material* paint : paints)
            DestroyNow(paint);
        // The easel goes before the canvas, since its camera still has that as its target.
        DestroyNow(easel);
        DestroyNow(canvas);
        // Makes any number the digits can form a valid index: things 1 and 2 may mix to 3. With
        // four entries three digits are painted, up to 7, and bit_ceil(5) gives 8 places; without
        // the + 1 there would be only 4. The added places hold null and so count as nothing.
        things.resize(std::bit_ceil(things.size() + 1)); // Along a rim digits may get mixed.
        pixels.resize(things.size());
        for (const int number : numbers)
            ++pixels[number];
    }

    /// Of the game, or a toy of the room.
    static const SceneObject* ThingOf(const Renderer& renderer)
    {
        // The nearest tagged ancestor wins over the game entity, so a toy or a face is told apart
        // from what it belongs to. A renderer of neither kind yields null and shares number 0 with
        // the background.
        for (const SceneObject* object = renderer.object; object; object = object->Parent())
            if (object->HasTag("Sight") || object->HasTag("Face"))
                return object;
        const GameEntity* thing = GameEntity::GetFrom(&renderer);
        return thing ? thing->object : nullptr;
    }
    const SceneObject* At(Vec2 point) const
    {
        // Null can mean a point outside the picture as well as one where nothing with a number is
        // seen.
        const int x = int(point.x), y = int(point.y);
        return x < 0 || y < 0 || x >= width || y >= height ? nullptr : things[numbers[size_t(y) * width + x]];
    }
    /// Of which a label hides much.
    const SceneObject* HiddenBy(Rect label, const SceneObject* own) const
    {
        // Counts the pixels of each thing under the label. A thing is reported if more than a
        // quarter of what is seen of it lies there and that is more than a speck, so that tiny
        // remnants at an edge don't matter.
        std::map<const SceneObject*, int> hidden;
        for (float y = label.y; y < label.Max().y; ++y)
            for (float x = label.x; x < label.Max().x; ++x)
                ++hidden[At({x, y})];
        // Grows with the picture: at a height of 1080 it is 466 pixels.
        const int speck = height * height / 2500;
        // Goes in the order of the map's pointers, so if several things qualify, which one is
        // named can differ from run to run.
        for (const auto& [thing, count] : hidden)
            if (thing && thing != own && count > speck &&
                count > 0.25f * pixels[std::ranges::find(things, thing) - things.begin()])
                return thing;
        return nullptr;
    }

    /// Of what is seen of a thing.
    float ShareBehind(Rect box, const SceneObject* thing) const
    {
        // The share refers to the pixels that show, not to the whole thing: of one that shows 40
        // pixels, 10 in the box make 0.25, however much of it stands behind a sofa. A numbered
        // thing of which nothing shows gives 0.
        int hidden = 0;
        for (float y = box.y; y < box.Max().y; ++y)
            for (float x = box.x; x < box.Max().x; ++x)
                hidden += At({x, y}) == thing;
        const int all = pixels[std::ranges::find(things, thing) - things.begin()];
        return static_cast<float>(hidden) / static_cast<float>(std::max(all, 1));
    }

private:
    // The number is the place in the list, so entries may only be appended while numbers are
    // handed out. Null is there from the start and keeps number 0.
    size_t NumberOf(const SceneObject* thing)
    {
        const auto known = std::ranges::find(things, thing);
        if (known != things.end())
            return known - things.begin();
        things.push_back(thing);
        return things.size() - 1;
    }

    int width, height;
    // Row by row, so the pixel at x, y is at y * width + x. The digits are added with OR, which
    // needs them to start at 0.
    std::vector<int> numbers;                        ///< Of each pixel.
    std::vector<const SceneObject*> things{nullptr}; ///< By number.
    // Filled at the end of the constructor, with the same length as the list of things, mixed
    // numbers included.
    std::vector<int> pixels;                         ///< So many show each.
};

// A player who also judges the labels. ReadLabels checks those that should lead somewhere beyond
// the picture, Glance those that hang beside their things, and TouchLabel and Takes use them the
// way a player would.
class LabelReader : public Foreigner
{
public:
    explicit LabelReader(const std::string& story, Gear gear = Gear::Pad)
        : Foreigner({LocalizationLanguageTypes::English, gear}, story)
    {}

    void ReadLabels(Tally& tally, const std::string& where)
    {
        // A label is judged only while it is visible, has a thing, and its transition is not out;
        // the rest say nothing to the player.
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
            if (GameEntity* thing = label->IsVisible() ? label->TargetGameEntity() : nullptr;
                thing && label->behindOtherHintTransition && !label->behindOtherHintTransition->IsStateOut())
                Judge(tally, *label, *thing, where);
    }

    /// Of what a line of the card names.
    void TouchLabel(int line, int objective = 0)
    {
        // Indexes go straight into the card's lines and objectives, so both must exist and the
        // card must be running.
        const GameEntity* thing = GameMissionController::MissionInScene()
                                      ->Missions()[line]
                                      ->Objectives()[objective]
                                      ->AchieverEntity();
        // The first visible label of the thing is touched. If there is none nothing happens and
        // nothing is reported, so a caller has to check what the touch brought about.
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
            if (label->IsVisible() && label->TargetGameEntity() == thing)
                return Touch(Middle(*label->coreUiRectTransform->object));
    }
    bool Takes(int line)
    {
        TouchLabel(line);
        const PlayerObjectsPicker& hands = *Player::Instance()->ObjectsPicker();
        // Anything in his hands counts, so he must come with them empty for this to tell
        // something. The answer is fixed before the extra second, which lets the movement settle.
        const bool isTaken = Until([&hands] { return !hands.PickedGameEntities().empty(); }, 15);
        Wait(1);
        return isTaken;
    }

    static const RectTransform& Paper()
    {
        // Throws instead of returning null, so callers can use the reference at once. An inactive
        // sheet, or one without a transition, is passed over.
        for (const SceneObject* control : Census::WithTag(Tags::NumberOf("Control")))
            if (control->ActiveInHierarchy() && control->Get<TransitionManager>() &&
                control->Name() == "Sheet")
                return *control->Get<RectTransform>();
        throw std::runtime_error("there is no task paper");
    }
    /// Which of those beside their things a stranger would take for the name of something else.
    void Glance(Glances& glances, const std::string& where)
    {
        TakePicture(where);
        // Made once for all labels, since it paints the scene several times. It holds for this
        // moment only, so no frame may pass before the loop is done.
        const SeenThings view;
        // Holds the labels already dealt with, so an overlapping pair is counted once, when the
        // second of them is read.
        std::vector<std::pair<GameEntity*, Rect>> read;
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers()) {
            GameEntity* thing = label->IsVisible() ? label->TargetGameEntity() : nullptr;
            // Left out are labels that lead to another room, whose waypoint is off, and those less
            // than half opaque, which nobody reads yet.
            if (!thing || !label->behindOtherHintTransition || !label->gameEntityWaypoint->Enabled() ||
                label->coreUiRectTransform->object->Get<CanvasGroup>()->Alpha() < 0.5f)
                continue;
            const Rect place = ScreenRectOf(*label->coreUiRectTransform);
            for (const auto& [other, taken] : read)
                if (taken.Overlaps(place)) {
                    ++glances.onLabels;
                    glances.told +=
                        Strings::Format("{0} and {1} overlap {2}\n", thing->Name(), other->Name(), where);
                }
            read.emplace_back(thing, place);
            if (const UiImage* thread = ThreadOf(*label)) {
                // The middle of the side between the last two corners is taken for the end that is
                // tied to the thing.
                const std::array<Vec3, 4> corners = thread->Get<RectTransform>()->WorldCorners();
                const Vec2 end = ((corners[2] + corners[3]) / 2).XY();
                ++glances.threads;
                const Rect knot = ScreenRectOf(*thread->object->Child("Knot")->Get<RectTransform>());
                // Measured by what is seen of the thing, so even a small knot counts when it sits
                // on a small or mostly hidden thing.
                if (const float share = view.ShareBehind(knot, thing->object); share > 0.2f) {
                    ++glances.underKnots;
                    glances.told +=
                        Strings::Format("{0:p0} of {1} under its knot {2}\n", share, thing->Name(), where);
                }
                // Goes by the pixel at that very point; a thread that ends just beside a thin
                // thing counts as tied to nothing.
                if (const SceneObject* at = view.At(end); at != thing->object) {
                    ++glances.tiedToNothing;
                    glances.told += Strings::Format(
                        "{0} tied to {1} {2}\n", thing->Name(), at ? at->Name() : "nothing", where);
                }
                if (IsOnFace(end, thing)) {
                    ++glances.onFaces;
                    glances.told += Strings::Format("{0} tied to a face {1}\n", thing->Name(), where);
                }
            }
            if (const SceneObject* hidden = view.HiddenBy(place, thing->object)) {
                ++glances.hiding;
                glances.told += Strings::Format("{0} hides {1} {2}\n", thing->Name(), hidden->Name(), where);
            }
            // From here on only things whose middle lies in the safe area are judged. One without
            // a screen box, or half out at the edge, would make a comparison of distances unfair.
            const std::optional<Rect> seen = ScreenRects::Of(thing->GetBoundsSafely());
            if (!seen || !Screen::SafeArea().Contains(seen->Center()))
                continue;
            ++glances.read;
            // Covered comes first and excludes the other case, so a label adds to at most one of
            // the two counts, and their sum can be compared with read.
            if (GameEntity* other = Covered(place, thing)) {
                ++glances.overOthers;
                glances.told += Strings::Format("{0} over {1} {2}\n", thing->Name(), other->Name(), where);
            } else if (GameEntity* nearer = Nearer(place, *seen, thing)) {
                ++glances.nearOthers;
                glances.told +=
                    Strings::Format("{0} nearer to {1} {2}\n", thing->Name(), nearer->Name(), where);
            }
        }
    }

private:
    /// The cheeks of its own thing don't count: the sun is all face.
    static bool IsOnFace(Vec2 point, const GameEntity* thing)
    {
        return std::ranges::any_of(std::array{MustSee::HisFace, MustSee::Face}, [&](MustSee::Kind kind) {
            return std::ranges::any_of(MustSee::Of(kind), [&](const MustSee& face) {
                Bounds box = face.box;
                // Extents reach from the middle outwards, so half of them shrink the box around
                // its centre: a face of its own reaching 0.2 to each side counts only within 0.1.
                box.extents *= face.whose == thing ? 0.5f : 1;
                const std::optional<Rect> seen = ScreenRects::Of(box);
                return seen && seen->Contains(point);
            });
        });
    }
    static const UiImage* ThreadOf(const GameEntityHintDisplayer& label)
    {
        // A label may do without a thread; null then tells Glance to skip the checks of its end
        // and its knot.
        for (const UiImage* thread : label.GetAllBelow<UiImage>(false))
            if (thread->Name() == "Thread" && thread->EnabledAndActive())
                return thread;
        return nullptr;
    }
    static GameEntity* ThingAt(Vec2 point)
    {
        // Asks the colliders, whereas SeenThings asks the pixels. Null stands for a ray that meets
        // nothing within 30 units and also for a hit on something that is no game entity.
        const Ray ray = Camera::Main()->ScreenRay(point);
        const Hit hit = Physics::Raycast(ray.origin, ray.direction, 30);
        return hit.collider ? GameEntity::GetFrom(hit.collider.Get()) : nullptr;
    }
    /// Nobody takes a label for the name of a wall or a rug.
    static bool IsNameable(GameEntity* thing)
    {
        // In a safe area 1920 wide, a thing must be narrower than 768 to be nameable. Null is
        // refused as well, so callers can pass on what a ray brought them.
        const std::optional<Rect> seen = thing ? ScreenRects::Of(thing->GetBoundsSafely()) : std::nullopt;
        return seen && seen->width < Screen::SafeArea().width * 0.4f;
    }
    /// Of which the label hides more than of its own thing, and not only a corner.
    static GameEntity* Covered(Rect label, GameEntity* own)
    {
        // Probes the centres of 8 by 4 cells. Another thing must get more hits than the label's
        // own one and more than 32 / 6 = 5, so six at least.
        constexpr int columns = 8, rows = 4;
        std::map<GameEntity*, int> hits;
        for (int i = 0; i < columns * rows; ++i) {
            // Probe 10 is in column 2 and row 1, which is 2.5 / 8 across and 1.5 / 4 up or down
            // the label.
            const Vec2 part{(static_cast<float>(i % columns) + 0.5f) / columns,
                (static_cast<float>(i / columns) + 0.5f) / rows};
            ++hits[ThingAt(label.Min() + Scale(label.Size(), part))];
        }
        // Reading hits[own] may add an entry while the loop runs; a std::map keeps its iterators
        // valid then.
        for (const auto& [thing, count] : hits)
            if (thing != own && count > hits[own] && count > columns * rows / 6 && IsNameable(thing))
                return thing;
        return nullptr;
    }
    static GameEntity* Nearer(Rect label, Rect own, GameEntity* thing)
    {
        // The way between two boxes: the gap along each axis, or 0 where they overlap, joined to
        // one length. Gaps of 30 and 40 make 50; boxes that touch or overlap make 0.
        const auto gap = [label](Rect box) {
            const Vec2 apart = Max(Max(box.Min() - label.Max(), label.Min() - box.Max()), Vec2());
            return apart.Length();
        };
        for (GameEntity* other : GameEntityStorage::ActiveAll())
            if (other && other != thing && IsNameable(other) && !Players::IsPlayerEntity(other)) {
                // IsNameable has already made sure that there is a box on the screen, so it can be
                // read without asking.
                const Vec2 middle = ScreenRects::Of(other->GetBoundsSafely())->Center();
                // The other thing is measured to its middle, its own to the nearest edge, which
                // favours the own one. The ray makes sure that the other isn't hidden behind
                // something.
                if (gap({middle.x, middle.y, 0, 0}) < gap(own) && ThingAt(middle) == other)
                    return other;
            }
        return nullptr;
    }

    /// What one could take for the thing that a label names: much of the label lies on it.
    static GameEntity* ThingBehind(Rect label)
    {
        // Fifteen probes, five across and three down. The first narrow thing to get five of them,
        // a third of the label, is returned.
        std::map<GameEntity*, int> hits;
        for (int i = 0; i < 15; ++i) {
            const Vec2 part{(static_cast<float>(i % 5) + 0.5f) / 5, (static_cast<float>(i / 5) + 0.5f) / 3};
            const Ray ray = Camera::Main()->ScreenRay(label.Min() + Scale(label.Size(), part));
            const Hit hit = Physics::Raycast(ray.origin, ray.direction, 30);
            GameEntity* thing = hit.collider ? GameEntity::GetFrom(hit.collider.Get()) : nullptr;
            // Compared with == so that the size of a thing is looked at once, at its fifth hit; a
            // wide one is dropped there and the search goes on.
            if (thing && ++hits[thing] == 5) // Nobody takes it for the name of a wall, a rug or a bed.
                if (const auto seen = ScreenRects::Of(thing->GetBoundsSafely());
                    seen && seen->width < Screen::SafeArea().width * 0.4f)
                    return thing;
        }
        return nullptr;
    }

    // Sorts the label by where its target lies. With the target in the picture only a needless
    // arrow is a fault, a thing partly in view is left alone, and for the rest the arrow's
    // direction, what it points at and what the label covers are judged.
    void Judge(
        Tally& tally, const GameEntityHintDisplayer& label, GameEntity& thing, const std::string& where)
    {
        const Camera& camera = *Camera::Main();
        const RectTransform* arrow = nullptr;
        // An arrow that is off or inactive leaves the pointer as it was, so null afterwards means
        // that the label shows none.
        for (const UiImage* image : label.GetAllBelow<UiImage>(false))
            arrow = image->Name() == "Way" && image->EnabledAndActive() ? image->Get<RectTransform>().Get()
                                                                        : arrow;
        const bool isHere = label.gameEntityWaypoint->Enabled(); // Else it leads to another room.
        // For a thing in another room the arrow has to lead to the waypoint, not to the thing
        // itself.
        const Vec3 middle =
            isHere ? thing.GetBoundsSafely().center : label.gameEntityWaypoint->transform->Position();
        const Vec2 target = camera.WorldToScreen(middle).XY();
        const std::optional<Rect> seen = ScreenRects::Of(thing.GetBoundsSafely());
        if (camera.PixelRect().Contains(target)) {
            const bool isWhole = seen && seen->Max().y < camera.PixelRect().height;
            // An arrow is called needless only if the thing can really be seen: its collider is
            // hit, no control lies over the point and the pixel is its own. SeenThings comes last
            // since it paints the scene again and is reached only when the cheaper checks hold.
            if (arrow && isHere && isWhole && ThingAt(target) == &thing &&
                ScreenSpace::IsFree({target.x, target.y, 1, 1}) && SeenThings().At(target) == thing.object)
            {
                ++tally.needless;
                tally.told += Strings::Format("needless arrow to {0}{1}\n", thing.Name(), where);
            }
            return;
        }
        // Its middle is outside but a part is in view, so neither an arrow nor its absence is a
        // fault.
        if (isHere && seen && seen->Overlaps(camera.PixelRect()))
            return;
        ++tally.beyond;
        // An EXPECT lets the run go on to other labels, hence the return below, before the arrow
        // is used.
        EXPECT_TRUE(arrow) << thing.Name() << where;
        if (!arrow)
            return;
        const Vec3 local = camera.transform->PointToLocal(middle);
        // At or behind the camera a projected point can't be trusted for direction, so the place
        // relative to the camera is used: at x = -2, z = -3 the way is simply to the left. In
        // front of it, the way runs from the arrow to the projected target.
        const Vec2 way = local.z < 0.1f ? local.XY() : target - Middle(*arrow->object);
        tally.worstArrow = std::max(tally.worstArrow, Angle(way, (arrow->Rotation() * Vec3::Up).XY()));
        // A point one arrow's height from its middle in the direction it shows, and so past its
        // tip, where a reader would look for the thing.
        const Vec2 tip =
            Middle(*arrow->object) + (arrow->Rotation() * Vec3::Up).XY() * ScreenRectOf(*arrow).height;
        // A point outside the picture has nothing to be confused with. The player's own body and
        // things too wide to be named are let off too.
        if (GameEntity* other = camera.PixelRect().Contains(tip) ? ThingAt(tip) : nullptr;
            other && other != &thing && IsNameable(other) && !Players::IsPlayerEntity(other))
        {
            ++tally.pointsAtOthers;
            tally.told += Strings::Format("{0} points at {1}{2}\n", thing.Name(), other->Name(), where);
        }
        const Rect place = ScreenRectOf(*label.coreUiRectTransform);
        // Judged by the label's whole area, apart from where the arrow points, so one label can be
        // counted for both faults.
        if (GameEntity* other = ThingBehind(place); other && other != &thing) {
            ++(Players::IsPlayerEntity(other) ? tally.overHim : tally.overOthers);
            tally.told += Strings::Format("{0} over {1}{2}\n", thing.Name(), other->Name(), where);
        }
    }
};

/// Begins the cards of all stories but for their endings, one after the other.
void InEachCard(const std::function<void(LabelReader&, const std::string&)>& look)
{
    // Each story gets a player of its own, and its cards are then played in turn with the same
    // one.
    for (const char* story : InEachLanguage::stories) {
        LabelReader he(story);
        // An ASSERT here leaves only this function. The test that called it goes on with what was
        // gathered so far, so its minimum counts matter.
        ASSERT_TRUE(he.GoToTheCards());
        for (StoryMissionDesign* card : he.Deck().AllStoryMissionDesigns()) {
            if (card->Name() == "good" || card->Name() == "bad")
                continue;
            ASSERT_TRUE(he.GoToTheCards() && he.Cast(card));
            he.Wait(2);
            look(he, card->Name());
            // Completes the lines by force, so the cards needn't be played out. The phase must
            // then first come and afterwards go, or the next round would start while this card is
            // still ending.
            for (Mission* child : GameMissionController::MissionInScene()->Missions())
                child->ForceComplete();
            ASSERT_TRUE(he.GoOn(he.In(StoryPilot::Phase::MissionComplete)) &&
                he.GoOn(std::not_fn(he.In(StoryPilot::Phase::MissionComplete))));
            he.Points().Time(0);
        }
    }
}

}

TEST(Labels, OfWhatIsOffTheScreenPointThereAndSeemToNameNothingElse)
{
    // One tally for all cards, as the limits below are shares of the whole and not of a single
    // card.
    Tally tally;
    InEachCard([&](LabelReader& he, const std::string& card) {
        he.ReadLabels(tally, " in " + card);
        for (const float side : {-1.0f, 1.0f}) {
            he.Axis(PadAxis::RightX, side);
            he.Wait(1.5f);
            // The stick goes back to 0 before the labels are read, so that the view isn't still
            // being turned.
            he.Axis(PadAxis::RightX, 0);
            he.ReadLabels(tally, " beside " + card);
            he.Tap(PadButton::RightStick);
            he.Wait(1);
        }
        he.Hold(PadButton::Up);
        he.Wait(2);
        he.Hold(PadButton::Up, false);
        he.ReadLabels(tally, " near " + card);
        he.Tap(PadButton::RightStick);
    });
    // Guards the shares below: with few labels beyond the picture they would say little. At 60
    // such labels, up to 3 may point at something else and up to 10 lie over something else.
    EXPECT_GT(tally.beyond, 40);
    EXPECT_LT(tally.worstArrow, 5);
    EXPECT_EQ(tally.overHim, 0) << tally.told;
    EXPECT_EQ(tally.needless, 0) << tally.told;
    EXPECT_LE(tally.pointsAtOthers, tally.beyond / 20) << tally.told;
    EXPECT_LE(tally.overOthers, tally.beyond / 6)
        << "beside the edge of a wardrobe there may be no room, and close up a lamp fills the picture\n"
        << tally.told;
}

TEST(Labels, OfWhatLiesElsewhereHangStillWhileHeCrawlsAbout)
{
    for (const char* card : {"tea", "low"}) {
        SCOPED_TRACE(card);
        LabelReader he("Aunt", Gear::Fingers);
        ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName(card)));
        he.Wait(3);
        // Where each label was at the last look; it grows by one entry for each label that ever
        // led elsewhere.
        std::map<const GameEntityHintDisplayer*, Rect> places;
        int leaps = 0;
        float way = 0;
        const auto watch = [&] {
            for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
                if (label->IsVisible() && label->WayThere()) {
                    const Rect place = ScreenRectOf(*label->coreUiRectTransform);
                    // At the first sight of a label try_emplace stores its present place, so the
                    // exchange returns that same place and the step is 0. Later it returns the
                    // previous place and leaves the new one behind.
                    const Rect last = std::exchange(places.try_emplace(label, place).first->second, place);
                    // Counted in heights of the label, so that the limits hold at different screen
                    // sizes. More than one height between two looks is a leap.
                    const float step = Distance(last.Center(), place.Center()) / place.height;
                    leaps += step > 1;
                    way += step;
                }
            // Being false it never ends the wait, so it serves to look on while the two seconds
            // pass.
            return false;
        };
        // Thirty pushes of two seconds make up the minute that the message below speaks of.
        for (int turn = 0; turn < 30; ++turn) {
            he.Push(he.Direction(2.4f * static_cast<float>(turn)));
            he.Until(watch, 2);
        }
        // Counts whatever was seen during the whole minute, so a third label that flashed up just
        // once would fail this too.
        EXPECT_EQ(places.size(), 2u);
        EXPECT_LE(leaps, 1);
        EXPECT_LT(way, 40) << "of its heights in a minute";
    }
}

TEST(Labels, ThatShowTheSameWayOutStayTogether)
{
    for (const auto& [story, card] : {std::pair{"Aunt", "low"}, {"Aunt", "tea"}}) {
        SCOPED_TRACE(card);
        LabelReader he(story);
        ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName(card)));
        he.Wait(5);
        // Only labels with a way there belong here, which are those that lead out of the room.
        std::vector<Rect> places;
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
            if (label->IsVisible() && label->WayThere())
                places.push_back(ScreenRectOf(*label->coreUiRectTransform));
        // Must hold before the two are indexed below.
        ASSERT_EQ(places.size(), 2u);
        EXPECT_FALSE(places[0].Overlaps(places[1]));
        // The gap along each axis: with one label from 0 to 100 and the other from 130 on, it is
        // 30. Where they overlap along an axis it is negative, so the greater of the two says how
        // far apart they are.
        const Vec2 apart = Max(places[0].Min(), places[1].Min()) - Min(places[0].Max(), places[1].Max());
        EXPECT_LT(std::max(apart.x, apart.y), 2 * places[0].height);
    }
}

namespace {

// Stays empty, since a test makes its own player from the gear it is run with.
class LabelOfWhatLiesElsewhere : public testing::TestWithParam<Gear>
{
};

}

TEST_P(LabelOfWhatLiesElsewhere, LeadsThroughTwoDoorsWhateverStandsInOne)
{
    for (const char* thing : {"", "stool", "crate", "wardrobe"}) {
        SCOPED_TRACE(thing);
        Foreigner he({LocalizationLanguageTypes::English, GetParam()}, "Aunt");
        ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("tea")));
        he.Wait(3);
        const auto& labels = GameEntityHintDisplayer::AllHintDisplayers();
        // The way is asked for here, so the value read from it further down is there. The iterator
        // stays good only as long as the list of labels isn't rebuilt.
        const auto found = std::ranges::find_if(labels, [](const GameEntityHintDisplayer* label) {
            return label->IsVisible() && label->WayThere() &&
                label->TargetGameEntity()->Merchandise()->Name() == "fixture_sink";
        });
        ASSERT_NE(found, labels.end());
        if (*thing) {
            GameEntity* prop = PropGame::Prop(thing);
            prop->MoveToRoom(RoomStorage::CurrentRoomInScene());
            // Half sizes: the prop's near side ends up 0.4 from the door, towards x = 0. For a
            // door at x = 3 and a half width of 0.3 its middle is at 2.3, for one at -3 at -2.3.
            // The height puts its underside 0.02 above the floor.
            const Vec3 size = prop->GetBoundsSafely().extents, door = *(*found)->WayThere();
            Stagehand::Move(prop, {door.x - std::copysign(0.4f + size.x, door.x), size.y + 0.02f, door.z});
        }
        const Transform& tip = *he.Find("Labels")->Child("Prompt")->transform;
        // Checked before the touch as well, or the check for zero below would also pass for a
        // prompt that was never shown.
        EXPECT_EQ(tip.LocalScale(), Vec3::One) << "nobody would think of it";
        he.Touch(he.Middle(*(*found)->coreUiRectTransform->object));
        he.Wait(0.5f);
        EXPECT_EQ(tip.LocalScale(), Vec3::Zero);
        EXPECT_TRUE(he.Until([] { return RoomStorage::CurrentRoomInScene()->Name() == "Kitchen"; }, 50));
    }
}

TEST_P(LabelOfWhatLiesElsewhere, LeadsAlsoToWhatLeansWithNothingAtItsMiddle)
{
    Foreigner he({LocalizationLanguageTypes::English, GetParam()}, "Marrow");
    ASSERT_TRUE(he.GoToTheCards());
    // Done before the card is cast, so that of the placeable things only brooms are left for it.
    for (GameEntity* prop : GameEntityStorage::All())
        if (prop->IsPlaceable() && prop->Merchandise() != PropGame::MerchandiseOf("broom"))
            Destroy(prop->object);
    ASSERT_TRUE(he.Cast(he.Deck().FindStoryMissionDesignByDesignName("slug")));
    he.Wait(2);
    GameEntity* cast = GameMissionController::MissionInScene()->KeyObjectives().front()->AchieverEntity();
    RoomStorage::Instance()->StartRoom(cast->OwnerRoom());
    he.Wait(2);
    Rigidbody* broom = cast->PhysicsInfo().GetRigidbodyWithMaxMass();
    // Physics would let it fall over at once; kinematic, it keeps the tilt it is given.
    broom->Kinematic(true);
    // The eye is copied when this is made, so the later calls look from the same place. All hits
    // along the line count, so something standing before the broom doesn't matter.
    const auto isAtItsMiddle = [&, eye = Camera::Main()->transform->Position()] {
        return std::ranges::any_of(Physics::RaycastAll(eye, cast->GetBoundsSafely().center - eye),
            [cast](const Hit& hit) { return GameEntity::GetFrom(hit.collider) == cast; });
    };
    float tilt = 0;
    do {
        // Tilts by five more degrees in each round until the middle of its box lies beside the
        // stick. That is how a leaning thing looks to a ray aimed at its centre. The short wait
        // lets box and collider follow.
        broom->transform->PositionAndRotation({2, 0.7f, 1.5f}, Quat::Euler(0, 0, tilt += 5));
        he.Wait(0.1f);
    } while (isAtItsMiddle() && tilt < 360);
    // The loop also ends after a full turn, and in that case the test would show nothing.
    ASSERT_FALSE(isAtItsMiddle());
    he.Wait(1);
    const auto& labels = GameEntityHintDisplayer::AllHintDisplayers();
    const auto found = std::ranges::find_if(labels, [cast](const GameEntityHintDisplayer* label) {
        return label->IsVisible() && label->TargetGameEntity() == cast;
    });
    ASSERT_NE(found, labels.end());
    he.Touch(he.Middle(*(*found)->coreUiRectTransform->object));
    EXPECT_TRUE(he.Until(
        [&] {
            // Measured from box to box, so he has to reach some side of the broom and not its
            // middle, where there is nothing.
            return BoundsUtility::Distance(
                       PlayerEntities::HisHead()->GetBoundsSafely(), cast->GetBoundsSafely()) < 0.4f;
        },
        15));
}

INSTANTIATE_TEST_SUITE_P(By, LabelOfWhatLiesElsewhere, testing::Values(Gear::Mouse, Gear::Fingers),
    [](const auto& run) { return ToText(run.param); });

TEST(Labels, LeadHimIntoTheNextRoomAndNoFarther)
{
    for (const bool isAsleep : {true, false}) {
        SCOPED_TRACE(isAsleep ? "who has just nodded off" : "past a wardrobe in the doorway");
        LabelReader he("Aunt", Gear::Fingers);
        ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("dust")));
        RoomStorage::Instance()->StartRoom("Kitchen");
        he.Wait(3);
        const auto& labels = GameEntityHintDisplayer::AllHintDisplayers();
        const auto found = std::ranges::find_if(labels, [](const GameEntityHintDisplayer* label) {
            return label->IsVisible() && label->WayThere() &&
                label->TargetGameEntity()->Merchandise()->Name() == "fixture_chandelier";
        });
        ASSERT_NE(found, labels.end());
        if (isAsleep) {
            // The label is to be touched only after the key has been let go, hence the wait that
            // follows the script.
            he.Play("- {frame: 1, key: Z, state: down}\n- {frame: 180, key: Z, state: up}");
            he.Wait(3.1f);
        } else {
            GameEntity* wardrobe = PropGame::Prop("wardrobe");
            wardrobe->MoveToRoom(RoomStorage::CurrentRoomInScene());
            // Read through the label, whose way there was checked when it was found.
            const Vec3 size = wardrobe->GetBoundsSafely().extents, door = *(*found)->WayThere();
            Stagehand::Move(wardrobe, {door.x + 0.4f + size.x, size.y + 0.02f, door.z});
        }
        // The two runs also differ in what is tapped: the label itself in the one, its arrow in
        // the other.
        const RectTransform& touched = isAsleep ? *(*found)->coreUiRectTransform : *(*found)->arrow;
        he.Touch(he.Middle(*touched.object));
        const auto isInLounge = [] { return RoomStorage::CurrentRoomInScene()->Name() == "Lounge"; };
        EXPECT_TRUE(he.Until(isInLounge, 30));
        // Arriving isn't enough: after four more seconds he must still be there and not have been
        // led on through another door.
        he.Wait(4);
        EXPECT_TRUE(isInLounge());
    }
}

TEST(Labels, LeadHimOnThoughHeWasToBringSomething)
{
    LabelReader he("Aunt", Gear::Fingers);
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("tea")));
    RoomStorage::Instance()->StartRoom("Kitchen");
    he.Wait(3);
    // The errand starts with the thing in his hand, which is why the second objective of that line
    // can be touched next.
    ASSERT_TRUE(he.Takes(0));
    he.TouchLabel(0, 1);
    he.Wait(0.5f);
    // Comes half a second into the first errand, so this tap has to replace that one and not wait
    // for it.
    he.TouchLabel(1);
    EXPECT_TRUE(he.Until([] { return RoomStorage::CurrentRoomInScene()->Name() == "Lounge"; }, 12));
}

TEST(Labels, LeadHimToWhereOneTapHasHimLetGoOfWhatHeHasBrought)
{
    for (const auto& [story, card] : {std::pair{"Aunt", "tea"}, {"Morning", "breakfast"}}) {
        SCOPED_TRACE(card);
        LabelReader he(story, Gear::Fingers);
        ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName(card)));
        const Mission& line = *GameMissionController::MissionInScene()->Missions()[0];
        // Starts in the room where the thing belongs, so the way between rooms plays no part.
        RoomStorage::Instance()->StartRoom(line.Objectives()[1]->AchieverEntity()->OwnerRoom());
        he.Wait(3);
        ASSERT_TRUE(he.Takes(0));
        he.TouchLabel(0, 1);
        // The line counts as done while he still holds the thing, which leaves the letting go to
        // the player.
        ASSERT_TRUE(he.Until([&line] { return line.HasCompleted(); }, 10));
        he.Wait(1);
        // A single touch, with a fifth of a second for it to work; a second tap or a long hold
        // would miss the point.
        he.Touch(he.Middle(*he.Widget("Grab")));
        he.Wait(0.2f);
        EXPECT_TRUE(Player::Instance()->ObjectsPicker()->PickedGameEntities().empty());
    }
}

TEST(Labels, LeadHimToWhereHeHoldsOnUntilThatCountsForGood)
{
    LabelReader he("Aunt", Gear::Fingers);
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("talk")));
    const Mission& line = *GameMissionController::MissionInScene()->Missions()[0];
    RoomStorage::Instance()->StartRoom(line.Objectives()[1]->AchieverEntity()->OwnerRoom());
    he.Wait(3);
    ASSERT_TRUE(he.Takes(0));
    he.Wait(0.2f);
    he.TouchLabel(0, 1);
    ASSERT_TRUE(he.Until([&line] { return line.HasCompleted(); }, 15));
    // Gives the state in which the line was completed a moment to last before he lets go.
    he.Wait(0.6f);
    he.Touch(he.Middle(*he.Widget("Grab")));
    // Long enough for a thing that was badly placed to fall and undo the line, so the check after
    // it tells whether it stays done.
    he.Wait(6);
    EXPECT_TRUE(Player::Instance()->ObjectsPicker()->PickedGameEntities().empty());
    EXPECT_TRUE(line.HasCompleted()) << "it has fallen off the stool";
}

TEST(Labels, LeadHimOnAfterAPause)
{
    for (const Gear gear : {Gear::Mouse, Gear::Fingers}) {
        SCOPED_TRACE(ToText(gear));
        LabelReader he("Aunt", gear);
        ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("tea")));
        RoomStorage::Instance()->StartRoom("Kitchen");
        he.Wait(3);
        // Pauses right after the tap and goes on again, so the errand has to outlast the pause.
        const auto touchLabelAndPause = [&](int line) {
            he.TouchLabel(line);
            if (gear == Gear::Fingers)
                return he.Use("Pause button") && he.Use("Resume");
            // Down and Up move about in the menu while it is open, so keys meant for the menu are
            // shown not to end the errand.
            for (const char* key : {"Escape", "Down", "Up", "Escape"})
                he.Type(key);
            return true;
        };
        ASSERT_TRUE(touchLabelAndPause(0));
        const PlayerObjectsPicker& hands = *Player::Instance()->ObjectsPicker();
        EXPECT_TRUE(he.Until([&hands] { return !hands.PickedGameEntities().empty(); }, 10));
        he.Wait(1);
        // The second label is tapped with the thing still in his hand, after an errand that has
        // been through a pause too.
        ASSERT_TRUE(touchLabelAndPause(1));
        EXPECT_TRUE(he.Until([] { return RoomStorage::CurrentRoomInScene()->Name() == "Lounge"; }, 15));
    }
}

TEST(Labels, LeadHimNoFurtherIfRoomOrCardChangedDuringAPause)
{
    for (const bool isCardOver : {false, true}) {
        SCOPED_TRACE(isCardOver ? "card" : "room");
        LabelReader he("Aunt", Gear::Mouse);
        ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("tea")));
        RoomStorage::Instance()->StartRoom("Lounge");
        he.Wait(3);
        he.TouchLabel(0);
        const auto walk = Player::Instance()->GetBelow<PlayerInputDriveCar>();
        // In the room case the pause has to fall into the change of rooms, so that is awaited; in
        // the card case the wait is skipped.
        ASSERT_TRUE(isCardOver || he.Until([] { return RoomStorage::Instance()->IsChangingRoom(); }, 15));
        // He must be on his way before the pause, or being unsent afterwards would prove nothing.
        ASSERT_TRUE(walk->IsSent());
        he.Type("Escape");
        // The card ends while the game is paused, so the errand becomes pointless before it can go
        // on.
        if (isCardOver)
            GameDirector::Instance()->GotoState(GameDirectorStateType::MissionComplete);
        he.Wait(1);
        he.Type("Escape");
        EXPECT_FALSE(walk->IsSent());
    }
}

TEST(Labels, WakeWhoIsToBringSomething)
{
    LabelReader he("Aunt", Gear::Fingers);
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("tea")));
    RoomStorage::Instance()->StartRoom("Kitchen");
    he.Wait(3);
    // He takes the thing awake and nods off with it, so the label has to wake him and still send
    // him where it belongs.
    ASSERT_TRUE(he.Takes(0));
    he.Play("- {frame: 1, key: Z, state: down}\n- {frame: 180, key: Z, state: up}");
    he.Wait(3.1f);
    he.TouchLabel(0, 1);
    EXPECT_TRUE(
        he.Until([] { return GameMissionController::MissionInScene()->Missions()[0]->HasCompleted(); }, 10));
}

TEST(Labels, LeadHimOnlyBesideWhatHisFullHandCannotTakeOrHisFootIsToKick)
{
    for (const bool isToKick : {false, true}) {
        SCOPED_TRACE(isToKick);
        LabelReader he("Marrow", Gear::Fingers);
        ASSERT_TRUE(he.GoToTheCards() &&
            he.Cast(he.Deck().FindStoryMissionDesignByDesignName(isToKick ? "sheep" : "compost")));
        he.Wait(3);
        // For the kick he comes with empty hands; in the other run his hand has to be full first.
        ASSERT_TRUE(isToKick || he.Takes(0));
        he.TouchLabel(isToKick ? 0 : 1);
        const SceneObject* cross = he.Find("In vain");
        // The cross appears at once if his hand is full, though he still goes there.
        EXPECT_EQ(cross->Active(), !isToKick);
        he.Wait(2);
        // Until tells whether the cross comes up within eight seconds. For the full hand it has
        // to, for the kick the whole time must pass without it.
        EXPECT_EQ(he.Until([cross] { return cross->Active(); }, 8), !isToKick) << "once he is there";
        he.Wait(1);
        const Vec3 place = Player::Instance()->Position();
        // Movement at some moment would be enough to fail, so he must stay within 0.3 of the place
        // for the whole five seconds.
        EXPECT_FALSE(he.Until([place] { return Distance(Player::Instance()->Position(), place) > 0.3f; }, 5));
    }
}

TEST(Labels, LeadAFullHandedManOnlyBesideWhatHeIsToDragThoughItHasAButton)
{
    LabelReader he("Attic", Gear::Fingers);
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("seance")));
    GameMissionController::MissionInScene()->Missions()[1]->ForceComplete(); // The button has been pressed.
    GameEntity* apple = PropGame::Prop("apple");
    apple->MoveToRoom(RoomStorage::CurrentRoomInScene());
    // Laid near the middle of the room, and touched itself below, to fill his hand with something
    // other than what the first line names.
    Stagehand::Move(apple, {0, 0.2f, -0.5f});
    he.Wait(3);
    he.Touch(Camera::Main()->WorldToScreen(apple->GetBoundsSafely().center).XY());
    ASSERT_TRUE(he.Until([&] { return he.Holds(apple); }, 15));
    he.TouchLabel(0);
    he.Wait(6);
    // Taken once he has had six seconds to get there; after that he may not go on, which pulling
    // or pressing would show.
    const Vec3 place = Player::Instance()->Position();
    EXPECT_FALSE(he.Until([place] { return Distance(Player::Instance()->Position(), place) > 0.3f; }, 3));
}

TEST(Labels, SoDoesTheArrowOfARingToWhichHeBringsWhatBelongsThere)
{
    for (const bool isByArrow : {false, true}) {
        SCOPED_TRACE(isByArrow);
        LabelReader he("Marrow", Gear::Fingers);
        ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("compost")));
        const Mission& line = *GameMissionController::MissionInScene()->Missions()[0];
        const MissionPlaceObjectDestination& ring = *line.Destination();
        // Moves the ring sideways only and keeps its height, so it still lies as the card put it.
        const Vec3 open{-0.7f, ring.transform->Position().y, -0.2f};
        ring.transform->Position(open);
        he.Wait(3);
        ASSERT_TRUE(he.Takes(0));
        // Read after he has taken the thing, since the view may have moved until then.
        const Rect arrow = ScreenRectOf(*ring.arrow);
        he.Touch(isByArrow ? Vec2{arrow.Center().x, arrow.Max().y - 1} // Its middle may lie before the ring.
                           : Camera::Main()->WorldToScreen(open).XY());
        EXPECT_TRUE(he.Until([&line] { return line.HasCompleted(); }, 12));
    }
}

TEST(Labels, SoDoesTheRingsArrowTappedAgainWhereHisArmAloneDidNotGetItIn)
{
    for (const Gear gear : {Gear::Mouse, Gear::Fingers}) {
        SCOPED_TRACE(ToText(gear));
        LabelReader he("Morning", gear);
        ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("exercise")));
        const Mission& line = *GameMissionController::MissionInScene()->Missions()[1];
        const MissionPlaceObjectDestination& ring = *line.Destination();
        // Together with the placing of the ball below, this fixes a situation in which one tap may
        // fall short.
        ring.transform->Position({-0.3f, ring.transform->Position().y, 1.4f});
        Stagehand::Move(line.Objectives()[0]->AchieverEntity(), {0.31f, 0.29f, 0.22f});
        he.Wait(3);
        ASSERT_TRUE(he.Takes(1));
        he.Wait(2);
        const auto isIn = [&line] { return line.Progress() >= 1; };
        // Up to three taps with five seconds for each. The state is asked before a further tap, so
        // he isn't disturbed once the ball is in.
        for (int taps = 0; taps < 3 && !isIn(); ++taps) {
            he.Touch(he.Middle(*ring.arrow->object));
            he.Until(isIn, 5);
        }
        EXPECT_TRUE(isIn()) << "the ball lies on his back";
    }
}

TEST(Labels, ATapOnWhatLiesBehindTheArrowOfItsRingHasHimTakeIt)
{
    LabelReader he("Marrow", Gear::Fingers);
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("compost")));
    he.Wait(3);
    const Mission& line = *GameMissionController::MissionInScene()->Missions()[0];
    GameEntity* thing = line.Objectives()[0]->AchieverEntity();
    const SceneObject& arrow = *line.Destination()->arrow->object;
    // Follows the line of sight through the arrow to what lies behind it, so the thing ends up
    // under the same point of the screen. Half its height is added to let it stand there and not
    // sink in.
    const Ray ray = Camera::Main()->ScreenRay(he.Middle(arrow));
    Stagehand::Move(thing,
        Physics::Raycast(ray.origin, ray.direction).point + Vec3::Up * thing->GetBoundsSafely().extents.y);
    he.Wait(1);
    // The point is worked out again, as the picture may have shifted in the second since.
    he.Touch(he.Middle(arrow));
    EXPECT_TRUE(
        he.Until([] { return !Player::Instance()->ObjectsPicker()->PickedGameEntities().empty(); }, 10));
}

TEST(Labels, StayBesideHimUntilTheLineIsDone)
{
    for (const Gear gear : {Gear::Mouse, Gear::Fingers}) {
        SCOPED_TRACE(ToText(gear));
        LabelReader he("Marrow", gear);
        ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("water")));
        RoomStorage::Instance()->StartRoom("Kitchen");
        he.Wait(2);
        GameEntity* marrow = he.Prop("fixture_marrow");
        const Bounds box = marrow->GetBoundsSafely();
        // Puts him half a unit before the near side of the marrow, so that for these nine seconds
        // he is close without having done anything.
        Player::Instance()->Get<PlayerTeleporter>()->TeleportTo(
            {box.center.x, 0, box.Min().z - 0.5f}, Quat::Identity);
        he.Wait(9);
        const auto label = std::ranges::find_if(GameEntityHintDisplayer::AllHintDisplayers(),
            [marrow](const GameEntityHintDisplayer* each) { return each->TargetGameEntity() == marrow; });
        ASSERT_NE(label, GameEntityHintDisplayer::AllHintDisplayers().end());
        // Held by reference, so the same label is read before and after the line is completed.
        const CanvasGroup& fading = *(*label)->coreUiRectTransform->object->Get<CanvasGroup>();
        EXPECT_EQ(fading.Alpha(), 1) << "he has only come there";
        // Only now is the line done, and so only now may the label fade.
        GameMissionController::MissionInScene()->Missions().back()->ForceComplete();
        he.Wait(0.5f);
        EXPECT_LT(fading.Alpha(), 1);
    }
}

TEST(Labels, AreGoneOnceAllIsDone)
{
    LabelReader he("Aunt");
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("biscuits")));
    he.Wait(2);
    const auto areRead = [] {
        // A label counts as read if it is visible, has a thing and hasn't faded. The check before
        // the lines are completed shows that there was something to vanish.
        return std::ranges::any_of(GameEntityHintDisplayer::AllHintDisplayers(), [](const auto& label) {
            return label->IsVisible() && label->TargetGameEntity() && !label->IsFaded();
        });
    };
    EXPECT_TRUE(areRead());
    for (Mission* line : GameMissionController::MissionInScene()->Missions())
        line->ForceComplete();
    he.Wait(0.5f);
    // In gives back a condition, which is called here at once. The card is still running, so the
    // labels have gone by themselves and not with the change of phase.
    EXPECT_TRUE(he.In(StoryPilot::Phase::DoMission)());
    EXPECT_FALSE(areRead());
}

TEST(Labels, NeitherFlyAboutNorHideHisFaceWhileHeCrawlsPast)
{
    LabelReader he("Marrow");
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("sing")));
    RoomStorage::Instance()->StartRoom("Lounge");
    he.Wait(2);
    // The label's middle and its thing's, from the same frame, so that their movements can be
    // compared.
    struct Seen
    {
        Vec2 middle, thing;
    };
    std::map<const GameEntityHintDisplayer*, Seen> before;
    int read = 0, onFace = 0;
    float fastest = 0; ///< Share of the screen's height in a frame.
    // Looks at each readable label once a frame and compares it with the frame before; it returns
    // false to keep the wait going.
    const auto watch = [&] {
        std::map<const GameEntityHintDisplayer*, Seen> now;
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers()) {
            GameEntity* thing = label->IsVisible() ? label->TargetGameEntity() : nullptr;
            if (!thing || label->coreUiRectTransform->object->Get<CanvasGroup>()->Alpha() < 0.3f)
                continue;
            const Rect place = ScreenRectOf(*label->coreUiRectTransform);
            const Vec2 middle = Camera::Main()->WorldToScreen(thing->GetCachedBoundsSafely().center).XY();
            const Seen seen = now[label] = {place.Center(), middle};
            ++read;
            // Below three quarters the face shows through well enough, so such a label may lie
            // over it.
            const bool isSheer = label->coreUiRectTransform->object->Get<CanvasGroup>()->Alpha() < 0.75f;
            onFace += !isSheer &&
                ScreenSpace::HiddenBy(place, MustSee::HisFace) > 0.1f * MustSee::WorthOf(MustSee::HisFace);
            // A label that wasn't seen in the last frame has no entry here, so its coming back
            // isn't taken for a leap.
            if (const auto last = before.find(label); last != before.end()) {
                // The smaller of its speed on the screen and its speed relative to the thing: one
                // that stands still and one that goes along with its thing both give 0. The limit
                // of 0.02 is about 21 pixels a frame at a height of 1080.
                const Vec2 way = seen.middle - last->second.middle, with = seen.thing - last->second.thing;
                fastest = std::max(fastest, std::min(way.Length(), (way - with).Length()) / Screen::Height());
            }
        }
        // Replaces the old places completely, so that labels which have gone are forgotten.
        before = std::move(now);
        return false;
    };
    const GameEntity* umbrella =
        GameMissionController::MissionInScene()->KeyObjectives().front()->AchieverEntity();
    const Vec3 there = umbrella->transform->Position();
    // Six passes, at three distances and from both sides, starting 1.5 before the thing and facing
    // the way he will crawl.
    for (const float aside : {0.2f, 0.5f, 0.8f})
        for (const float side : {1.0f, -1.0f}) {
            Player::Instance()->Get<PlayerTeleporter>()->TeleportTo(
                {there.x - side * 1.5f, 0, there.z - aside}, Quat::Look(Vec3::Right * side));
            he.Wait(2);
            // The jump to the starting place would otherwise be counted as a movement of the
            // labels.
            before.clear();
            he.Axis(PadAxis::LeftX, side);
            he.Until(watch, 4);
            he.Axis(PadAxis::LeftX, 0);
        }
    // Enough looks must have been taken for the share of a fiftieth to mean something.
    EXPECT_GT(read, 400);
    EXPECT_LT(onFace, read / 50) << "frames";
    EXPECT_LT(fastest, 0.02f);
}

TEST(Labels, OfWhatComesToLieBehindTheTaskPaperHangBesideThat)
{
    LabelReader he("Marrow", Gear::Fingers);
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("sun")));
    he.Wait(3);
    GameEntity* sun = GameMissionController::MissionInScene()->KeyObjectives().front()->AchieverEntity();
    // Kinematic, so that it stays where each frame puts it and doesn't drop in between.
    sun->PhysicsInfo().GetRigidbodyWithMaxMass()->Kinematic(true);
    const GameEntityHintDisplayer* label = nullptr;
    for (const GameEntityHintDisplayer* each : GameEntityHintDisplayer::AllHintDisplayers())
        label = each->TargetGameEntity() == sun ? each : label;
    ASSERT_TRUE(label);
    // Read once at the start; the point that the sun moves to doesn't change within a pass.
    const Rect paper = ScreenRectOf(he.Paper()), screen = Screen::SafeArea();
    for (const float height : {0.3f, 0.5f, 0.7f}) {
        SCOPED_TRACE(height);
        int frame = 0, covered = 0;
        he.Until(
            [&] {
                const Vec2 begin{screen.Center().x, screen.height * height};
                // Goes 15 pixels further along the straight line in each frame, so after ten it is
                // 150 on its way. Once at the middle of the paper it stays there.
                const Ray ray = Camera::Main()->ScreenRay(MoveToward(begin, paper.Center(), 15.0f * frame++));
                const Vec3 wall = Physics::Raycast(ray.origin, ray.direction, 30).point;
                // A tenth of the way back from the wall to the camera, so that the sun hangs
                // before the wall and still under the same point of the screen.
                Stagehand::Move(sun, Lerp(wall, ray.origin, 0.1f));
                // Counts frames in which the label's middle is on the paper. The limit leaves it
                // some time to move aside, but not to stay.
                covered += paper.Contains(he.Middle(*label->coreUiRectTransform->object));
                return false;
            },
            4);
        EXPECT_FALSE(label->IsFaded());
        EXPECT_LT(covered, 30) << "frames";
    }
}

TEST(Labels, SendHimAsTheirThingsDo)
{
    LabelReader he("Marrow", Gear::Fingers);
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("sing")));
    RoomStorage::Instance()->StartRoom("Kitchen");
    he.Wait(2);
    Player::Instance()->Get<PlayerTeleporter>()->TeleportTo({2, 0, -1}, Quat::Identity);
    he.Wait(1);
    const Bounds sink = he.Prop("fixture_sink")->GetBoundsSafely();
    // From his head to the nearest point of the sink's box, so it is 0 when the head is inside.
    const auto gap = [&] { return std::sqrt(sink.DistanceSquared(he.Head())); };
    ASSERT_GT(gap(), 1);
    // Here the sink itself is touched, a little below its middle, to compare with what its label
    // would do. He starts more than 1 away, so the later gap of 0.6 shows that he went there.
    he.Touch(Camera::Main()->WorldToScreen(sink.center - Vec3::Up * 0.2f).XY());
    EXPECT_TRUE(he.Until([&] { return gap() < 0.6f; }, 10));
}

TEST(Labels, HaveHimTakeWhatHeIsToPickUpAndThenItsLineSaysWhereItBelongs)
{
    LabelReader he("Attic", Gear::Mouse);
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("covers")));
    he.Wait(3);
    const auto& labels = GameEntityHintDisplayer::AllHintDisplayers();
    ASSERT_FALSE(labels.empty());
    // Remembered before the touch, since the list of labels may change once he has taken it.
    const GameEntity* teddy = labels.front()->TargetGameEntity();
    const auto isToldWhere = [&] {
        // Searches all texts of the paper, so it doesn't matter in which line the hint appears. It
        // has to be absent first and come up after he has picked the thing up.
        return std::ranges::any_of(he.Paper().GetAllBelow<UiText>(),
            [](const UiText* line) { return line->Text().find("the ring marks one") != std::string::npos; });
    };
    EXPECT_FALSE(isToldWhere());
    he.Touch(he.Middle(*labels.front()->coreUiRectTransform->object));
    EXPECT_TRUE(he.Until([&] { return Player::Instance()->ObjectsPicker()->HasPicked(teddy); }, 6))
        << "his head is to lie there too, but that can wait";
    EXPECT_TRUE(he.Until(isToldWhere, 1.5f));
}

namespace {

/// In the lounge with the dog, who is to go to the kitchen.
class WithTheDog : public LabelReader
{
public:
    explicit WithTheDog(Gear gear) : LabelReader("Aunt", gear)
    {
        // An ASSERT can't be used in a constructor, since it returns from the function, so the
        // outcome is kept and checked with an EXPECT.
        const bool isThere = GoToTheCards() && Cast(Deck().FindStoryMissionDesignByDesignName("dog"));
        EXPECT_TRUE(isThere);
        Wait(3);
        dog = GameMissionController::MissionInScene()->KeyObjectives().front()->AchieverEntity();
    }

    bool HasIt() const { return Player::Instance()->ObjectsPicker()->HasPicked(dog); }
    /// By the dog's name tag.
    bool Fetch()
    {
        // One touch, on the first label of the dog. If there is none the wait below runs out and
        // the answer is false, unless he holds the dog already.
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
            if (label && label->IsVisible() && label->TargetGameEntity() == dog) {
                Touch(Middle(*label->coreUiRectTransform->object));
                break;
            }
        return Until([this] { return HasIt(); }, 10);
    }
    /// With the button that takes hold and lets go, or by the hand itself.
    void TapHand()
    {
        // The place is worked out at the time of the tap, so the mouse finds the dog also when it
        // hangs in his hand.
        Touch(gear == Gear::Fingers ? Middle(*Widget("Grab"))
                                    : Camera::Main()->WorldToScreen(dog->GetBoundsSafely().center).XY());
    }

    GameEntity* dog;
};

}

TEST(Labels, LeaveItInHisHandThoughThePlayerWasAboutToHaveItTaken)
{
    for (const Gear gear : {Gear::Mouse, Gear::Fingers}) {
        SCOPED_TRACE(ToText(gear));
        WithTheDog he(gear);
        ASSERT_TRUE(he.Fetch());
        // Short after the taking: a player who was about to tap for it would tap now, and the dog
        // mustn't be dropped for that.
        he.Wait(0.4f);
        he.TapHand();
        EXPECT_TRUE(he.HasIt());
        // After this pause the same tap counts as meant, so it has to make him let go, and the one
        // after that has to take the dog up again.
        he.Wait(1.5f);
        he.TapHand();
        EXPECT_TRUE(he.Until([&] { return !he.HasIt(); }, 4));
        he.Wait(0.5f);
        he.TapHand();
        EXPECT_TRUE(he.Until([&] { return he.HasIt(); }, 4)) << "it lies right beside him";
    }
}

/// Where one looks through a doorway, past its posts, the furniture and the buttons.
Vec2 SeenIn(Vec3 doorway)
{
    // The wall is taken to stand at x = 4 or -4, on the side of the doorway: one at x = -3.8 is
    // looked through at -4.
    constexpr float wall = 4;
    Vec2 spot;
    // Tries up to fifteen points, beginning at the middle and at a height of 1.25, and takes the
    // first that will do.
    for (const float height : {1.25f, 0.9f, 1.6f, 0.6f, 1.9f})
        for (const float aside : {0.0f, 0.3f, -0.3f}) {
            spot = Camera::Main()
                       ->WorldToScreen({std::copysign(wall, doorway.x), height, doorway.z + aside})
                       .XY();
            const Ray ray = Camera::Main()->ScreenRay(spot);
            const Hit hit = Physics::Raycast(ray.origin, ray.direction, Unlimited, {LayerMask{1}});
            // The ray has to end behind the wall, which shows that it went through the opening,
            // and no control may lie over the point.
            if (std::abs(hit.point.x) > wall + 0.01f && ScreenSpace::IsFree({spot.x, spot.y, 1, 1}))
                return spot;
        }
    // If no point will do, the last one tried is used, and the caller finds out by what the touch
    // does.
    return spot;
}

TEST(Doors, LeadHimThroughAtATapOrClickWhateverHeHolds)
{
    for (const Gear gear : {Gear::Mouse, Gear::Fingers})
        for (const bool isFull : {false, true}) {
            SCOPED_TRACE(ToText(gear) + (isFull ? " with the dog" : ""));
            WithTheDog he(gear);
            // The dog is fetched only in the runs with a full hand; for the others the condition
            // is true without it.
            ASSERT_TRUE(!isFull || he.Fetch());
            he.Wait(1);
            const auto exits = RoomStorage::CurrentRoomInScene()->GetAllBelow<ChangeRoomTrigger>();
            // Chosen by the room it leads to, as the room may have several exits.
            const auto exit = std::ranges::find_if(
                exits, [](const auto* each) { return each->nextRoomBookmark.roomName == "Bedroom"; });
            ASSERT_NE(exit, exits.end());
            he.TakePicture("door");
            // Taken from the trigger's collider, whose middle stands for the doorway.
            he.Touch(SeenIn((*exit)->Get<Collider>()->Bounds().center));
            EXPECT_TRUE(he.Until([] { return RoomStorage::CurrentRoomInScene()->Name() == "Bedroom"; }, 20));
        }
}

TEST(Labels, OfTheCeilingLampHangsOverNoOtherLamp)
{
    Tally tally;
    LabelReader he("Morning");
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("good")));
    he.Wait(2);
    const GameEntity* pendant = he.Prop("fixture_pendant");
    const std::optional<Rect> lamp = ScreenRects::Of(he.Prop("2_lamp")->GetBoundsSafely());
    ASSERT_TRUE(lamp);
    int labels = 0;
    for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
        if (label->IsVisible() && label->TargetGameEntity() == pendant) {
            const Rect place = ScreenRectOf(*label->coreUiRectTransform);
            // The label has to lie wholly to the left or right of the lamp. Hanging above or below
            // it in the same column isn't enough.
            EXPECT_TRUE(place.x > lamp->Max().x || place.Max().x < lamp->x) << ToText(place) << ToText(*lamp);
            ++labels;
        }
    // Shows that the loop found the label at all, and no second one of the same lamp.
    EXPECT_EQ(labels, 1);
}

TEST(Labels, NameTheirOwnThingsAtAGlance)
{
    Glances glances;
    InEachCard([&](LabelReader& he, const std::string& card) {
        he.Glance(glances, card + "-start");
        // Three places apart from the start, so each card is looked at from four, with two seconds
        // for the labels to settle after a jump.
        const struct
        {
            const char* name;
            Vec3 point;
        } places[] = {{"left", {-2, 0, 0.5f}}, {"right", {2, 0, -0.5f}}, {"behind", {0.5f, 0, 1.2f}}};
        for (const auto& [name, point] : places) {
            Player::Instance()->Get<PlayerTeleporter>()->TeleportTo(point, Quat::Identity);
            he.Wait(2);
            he.Glance(glances, card + "-" + name);
        }
    });
    // Keeps the shares below from resting on a handful of labels. With 200 read, fewer than 25 may
    // seem to name something else and at most 8 may hide much of it.
    EXPECT_GT(glances.read, 100);
    EXPECT_LT(glances.overOthers + glances.nearOthers, glances.read / 8)
        << "a thread still leads to the right thing\n"
        << glances.told;
    EXPECT_EQ(glances.onLabels, 0) << glances.told;
    // Printed also when the test passes, so that the figures can be followed before a limit is
    // reached.
    std::printf("%d threads, %d end off their things, %d on a face; %d labels, %d hide much of something\n",
        glances.threads, glances.tiedToNothing, glances.onFaces, glances.read, glances.hiding);
    EXPECT_LE(glances.tiedToNothing, glances.threads / 20) << glances.told;
    EXPECT_LE(glances.onFaces, glances.threads / 50) << glances.told;
    EXPECT_EQ(glances.underKnots, 0) << glances.told;
    EXPECT_LE(glances.hiding, glances.read / 25) << glances.told;
}

TEST(Labels, KeepOffTheMottoOnTheWall)
{
    LabelReader he("Attic");
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("covers")));
    // Stays null if the room has no such text, and the assertion below then stops the test before
    // it is used.
    const TextMesh* motto = nullptr;
    for (const TextMesh* words : RoomStorage::CurrentRoomInScene()->GetAllBelow<TextMesh>())
        motto = words->Name() == "Motto" ? words : motto;
    ASSERT_TRUE(motto);
    int read = 0;
    for (const float x : {-1.0f, 0.0f, 1.0f, 2.0f}) {
        Player::Instance()->Get<PlayerTeleporter>()->TeleportTo({x, 0, 0}, Quat::Identity);
        he.Wait(2);
        he.TakePicture(Strings::Format("motto-{0}", x));
        // Worked out anew at each place he is put, in case the view has moved with him.
        const std::optional<Rect> seen = ScreenRects::Of(motto->Bounds());
        ASSERT_TRUE(seen);
        for (const GameEntityHintDisplayer* label : GameEntityHintDisplayer::AllHintDisplayers())
            if (label->IsVisible() && label->TargetGameEntity()) {
                const Rect place = ScreenRectOf(*label->coreUiRectTransform);
                // The limit is a twentieth of the motto's own area, so a corner may touch it but
                // no word may vanish behind a label.
                EXPECT_LT(ScreenRects::SharedArea(place, *seen), ScreenRects::Area(*seen) / 20) << x;
                ++read;
            }
    }
    EXPECT_GT(read, 0);
}

TEST(TaskPaper, GivesWayToHisFaceAtOnce)
{
    LabelReader he("Attic");
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("covers")));
    he.Wait(3);
    const RectTransform& paper = he.Paper();
    // The place of the paper before it gives way. He is put behind this one point, while the
    // paper's present place is read in each frame.
    const Vec2 behind = ScreenRectOf(paper).Center();
    float covered = 0;
    he.Until(
        [&] {
            // Finds the point of the wall behind the paper and puts him a tenth nearer to the
            // camera, in each frame again, so that he can't crawl out of the way.
            const Ray ray = Camera::Main()->ScreenRay(behind);
            const Vec3 wall = Physics::Raycast(ray.origin, ray.direction, 30).point;
            Player::Instance()->Get<PlayerTeleporter>()->TeleportTo(
                Lerp(wall, ray.origin, 0.1f), Quat::Identity);
            // Adds up game time and not frames, so the limit doesn't depend on how fast frames
            // follow each other.
            if (ScreenRectOf(paper).Contains(Camera::Main()->WorldToScreen(he.Head()).XY()))
                covered += Time::Delta();
            return false;
        },
        1.5f);
    he.TakePicture("paper-gone");
    // Shows that his head really was behind the paper; without it the limit below would pass for a
    // place he never reached.
    EXPECT_GT(covered, 0);
    EXPECT_LT(covered, 0.4f) << "seconds";
}

TEST(TaskPaper, ForgetsWhatIsEatenUpAndSoDoesItsLabel)
{
    LabelReader he("Aunt");
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("biscuits")));
    he.Wait(3);
    const StoryMission& card = *GameMissionController::MissionInScene();
    card.Missions()[1]->OverrideProgress(0); // He doesn't lie still yet.
    GameEntity* biscuit = card.Missions()[0]->Objectives()[1]->AchieverEntity();
    const auto isLabelled = [biscuit] {
        return std::ranges::any_of(
            GameEntityHintDisplayer::AllHintDisplayers(), [biscuit](const GameEntityHintDisplayer* label) {
                return label->TargetGameEntity() == biscuit && label->IsVisible();
            });
    };
    EXPECT_TRUE(isLabelled());
    // Takes off life blow by blow until nothing is left, which needs the biscuit to have the
    // function that bears it.
    while (biscuit->HashtagStates().LifeProgress() > 0)
        biscuit->TryGetHashtagFunction<LifeHashtagFunc>()->ApplyDamage();
    he.Wait(0.5f);
    EXPECT_FALSE(isLabelled());
    he.Wait(4);
    // The label has to be gone after half a second, the words have four seconds more. All texts
    // are searched, so the line can't remain elsewhere on the paper.
    for (const UiText* text : he.Paper().GetAllBelow<UiText>())
        EXPECT_EQ(text->Text().find("until it is gone"), std::string::npos) << text->Text();
}

TEST(TaskPaper, TellsTheWayToTheAtticUntilHeHasBeenThere)
{
    LabelReader he("Attic");
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("up")));
    const auto tellsIt = [&] {
        return std::ranges::any_of(he.Paper().GetAllBelow<UiText>(),
            [](const UiText* text) { return text->Text().find("hatch") != std::string::npos; });
    };
    he.Wait(3);
    EXPECT_TRUE(tellsIt());
    // After the attic he goes back to the bedroom, where the hint must stay away: what counts is
    // that he has been there, not where he is.
    for (const char* room : {"Attic", "Bedroom"}) {
        RoomStorage::Instance()->StartRoom(room);
        he.Wait(2);
        EXPECT_FALSE(tellsIt()) << room;
    }
}

static bool IsTipShown(std::string_view name)
{
    // One tip of that name whose transition is fully in is enough. One still coming or going, or
    // without a transition, counts as not shown.
    return std::ranges::any_of(Scenes::FindAll<DynamicTip>(), [name](const DynamicTip* tip) {
        return tip->Name() == name && tip->transition && tip->transition->IsStateIn();
    });
}

TEST(Tips, SayHowHeWavesOnceHeHasLearntToGrab)
{
    LabelReader he("Aunt", Gear::Keys);
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("talk")));
    he.Wait(3);
    EXPECT_TRUE(IsTipShown("Grab") && !IsTipShown("Wave"));
    // Raises the tip's own counter by two instead of having him grab something, which would take
    // time and could fail for other reasons.
    for (DynamicTip* tip : Scenes::FindAll<DynamicTip>())
        if (tip->Name() == "Grab")
            tip->Get<IntBehaviour>()->Add(2);
    he.Wait(2);
    he.TakePicture("wave");
    EXPECT_TRUE(!IsTipShown("Grab") && IsTipShown("Wave"));
}

TEST(Tips, SayHowHeComesCloserOnceNothingElseIsLeftToDo)
{
    LabelReader he("Aunt", Gear::Mouse);
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("picture")));
    he.Wait(3);
    EXPECT_FALSE(IsTipShown("Zoom"));
    // Completes the first line by force, so that nothing else is left to be told before the tip.
    GameMissionController::MissionInScene()->Missions().front()->OverrideProgress(1);
    he.Wait(2);
    EXPECT_TRUE(IsTipShown("Zoom"));
    // The pointer is moved a frame before the wheel turns, so that the turn falls on the picture.
    LabelReader::Play("- {frame: 1, move: [960, 540]}\n- {frame: 2, scroll: 1}");
    he.Wait(2);
    EXPECT_FALSE(IsTipShown("Zoom"));
}

TEST(Tips, LeaveBeforeTheCrabWalksUnderThem)
{
    LabelReader he("Aunt", Gear::Pad);
    ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("crab")));
    int seen = 0, hidden = 0;
    // Steps frame by frame for thirty seconds. Tips are counted singly, so two in the same frame
    // add 2 to seen.
    for (const float end = he.Now() + 30; he.Now() < end; he.Step())
        for (const auto& [place, control] : ScreenSpace::Controls())
            if (control->GetAbove<DynamicTip>()) {
                ++seen;
                // Adds 1 where the comparison holds, so a tip that lies over something wanted
                // counts once per frame.
                hidden += ScreenSpace::HiddenBy(place, MustSee::Wanted) > 0.2f;
            }
    // Tips must have been there long enough; a game without them would pass the limit on hidden
    // frames.
    EXPECT_GT(seen, 600);
    EXPECT_LT(hidden, 8) << "frames";
}

TEST(Tips, HideNeitherHimNorWhatTheCardAsksFor)
{
    for (const Gear gear : {Gear::Pad, Gear::Fingers}) {
        SCOPED_TRACE(ToText(gear));
        LabelReader he("Morning", gear);
        ASSERT_TRUE(he.GoToTheCards() && he.Cast(he.Deck().FindStoryMissionDesignByDesignName("exercise")));
        he.Wait(3);
        const GameEntity* ring = nullptr;
        // The ring is found through the line that has a destination. If several have one the last
        // is taken.
        for (const Mission* line : GameMissionController::MissionInScene()->Missions())
            if (const auto* put = line->As<MissionPlaceObject>(); put && put->Destination())
                ring = put->Destination()->MyEntity();
        ASSERT_TRUE(ring);
        const Player* man = Player::Instance();
        int seen = 0;
        // Three places, so that the tip has to keep clear of him wherever he lies and not just at
        // the start.
        for (const Vec3 point : {Vec3{-0.5f, 0, -1}, Vec3{0.5f, 0, -1.8f}, Vec3{1.5f, 0, -2.2f}}) {
            man->Get<PlayerTeleporter>()->TeleportTo(point, Quat::Identity);
            he.Wait(2);
            he.TakePicture("tip");
            for (const SceneObject* panel : Census::WithTag(Tags::NumberOf("Control"))) {
                if (!panel->GetAbove<DynamicTip>() || !panel->ActiveInHierarchy())
                    continue;
                ++seen;
                const Rect tip = ScreenRectOf(*panel->Get<RectTransform>());
                const PlayerBody& body = *man->Body();
                // Six points are tested for each panel: the ring, his head, both hands and both
                // feet. Only the points themselves have to stay free, not what surrounds them.
                for (const Vec3 wanted : {ring->transform->Position(), he.Head(),
                         body.handRightRigidbody->Position(), body.handLeftRigidbody->Position(),
                         body.footRightRigidbody->Position(), body.footLeftRigidbody->Position()})
                    EXPECT_FALSE(tip.Contains(Camera::Main()->WorldToScreen(wanted).XY())) << ToText(point);
            }
        }
        EXPECT_GT(seen, 0);
    }
}
