/*
 * Solves contacts by sequential impulses, four manifolds at a time. Begin sorts the manifolds into
 * batches in which no yielding body occurs twice, and turns their points into rows. WarmStart,
 * Solve and Bounce load the velocities of a batch into registers, go through its points and store
 * them again, so that each batch sees what the one before it did. Begin has to come first, and End
 * needs the same manifolds in the same order, as a batch knows them by index. Bounce comes after
 * Solve, which notes the largest impulse of each point.
 */
#include "engine/physics/dynamics/ContactSolver.h"
#include <algorithm>
#include <utility>

namespace engine {

namespace {

constexpr float slop = 0.0005f;  // Things rest so deep in each other, or they would part now and then.
constexpr float fastestPush = 3; // The fastest depenetration, in metres per second.
// A point that closed at 0.4 before the step gets no restitution, one that closed at 0.5 does.
constexpr float slowestBounce = 0.5f;
// The first pass of Solve is measured by `impact`, repeated ones by `settled`.
constexpr float impact = 0.7f, settled = 0.03f; // By how much a pass changes the speed at a point.
constexpr Four zero{}, one{1, 1, 1, 1};

/// Further passes over some batches, for as long as one of them says that it is unsettled.
template<class Batch, class Pass>
void Settle(const std::vector<const Batch*>& batches, const Pass& pass)
{
    // Batches that share bodies can go on disturbing each other, so the work is bounded; what is
    // left then stays.
    constexpr int mostPasses = 12;
    bool isUnsettled = true;
    // The flag is cleared as it is read, so another round needs a new report from the last one.
    // `|=` doesn't short-circuit, and every batch gets its pass.
    for (int i = 0; i < mostPasses && std::exchange(isUnsettled, false); ++i)
        for (const Batch* batch : batches)
            isUnsettled |= pass(*batch);
}

/// What `get(lane)` gives for each lane.
template<class Get>
FourVectors VectorsOf(const Get& get)
{
    return FourVectors::From(get(0), get(1), get(2), get(3));
}
template<class Get>
Four NumbersOf(const Get& get)
{
    return Four{get(0), get(1), get(2), get(3)};
}

using Numbers = std::array<int, 4>;

inline FourVectors Gather(std::span<const SolverMotion> motions, const Numbers& at, Lanes SolverMotion::*what)
{
    return FourVectors::From(
        motions[at[0]].*what, motions[at[1]].*what, motions[at[2]].*what, motions[at[3]].*what);
}

// Lanes are written one after another, and of two with the same body the last would win. That is
// why Colour keeps yielding bodies apart.
inline void Scatter(
    const FourVectors& values, std::span<SolverMotion> motions, const Numbers& at, Lanes SolverMotion::*what)
{
    values.To(motions[at[0]].*what, motions[at[1]].*what, motions[at[2]].*what, motions[at[3]].*what);
}

/// The inverse inertia tensors of four bodies.
struct FourInertias
{
    FourVectors x, y, z;

    // The scale is that of the inverse mass, so a body that counts as lighter also turns more
    // easily: at 2 it has half its mass and half its inertia.
    FourInertias(std::span<const SolverBody> bodies, const Numbers& at, Four scale)
    {
        const auto entry = [&](float Symmetric::*which) {
            return NumbersOf([&](int lane) { return bodies[at[lane]].inverseInertia.*which; }) * scale;
        };
        x = {entry(&Symmetric::xx), entry(&Symmetric::xy), entry(&Symmetric::xz)};
        // By symmetry yx is xy, which is already in `x.y`; six entries are read for nine.
        y = {x.y, entry(&Symmetric::yy), entry(&Symmetric::yz)};
        z = {x.z, y.z, entry(&Symmetric::zz)};
    }
    FourVectors operator*(const FourVectors& v) const { return {Dot(x, v), Dot(y, v), Dot(z, v)}; }
};

/// Across a normal, and the same for nearly the same normal, so that friction can be warm started.
FourVectors Tangent(const FourVectors& normal)
{
    // Crossed with the axis that is farther from the normal: x if z is beyond about 0.707, else z.
    // For a unit normal the squared length of the result is thus at least a half, and the floor of
    // 0.1 below only matters for a zero normal, which would give NaN.
    const FourFlags isAlongZ = normal.z * normal.z > 0.5f;
    const FourVectors across{
        isAlongZ ? zero : -normal.y, isAlongZ ? -normal.z : normal.x, isAlongZ ? normal.y : zero};
    return across * (one / Sqrt(Max(Dot(across, across), one * 0.1f))); // Empty lanes have no normal.
}

}

/// Those of the bodies of a batch, held in registers while it is worked on.
struct ContactSolver::Velocities
{
    const Batch& batch;
    // Copies: nobody else sees a push before Store.
    FourVectors a, b, spinA, spinB;

    [[gnu::always_inline]] Velocities(const Batch& batch, std::span<const SolverMotion> motions)
        : batch(batch),
          a(Gather(motions, batch.a, &SolverMotion::velocity)),
          b(Gather(motions, batch.b, &SolverMotion::velocity)),
          spinA(Gather(motions, batch.a, &SolverMotion::angularVelocity)),
          spinB(Gather(motions, batch.b, &SolverMotion::angularVelocity))
    {}
    [[gnu::always_inline]] void Store(std::span<SolverMotion> motions) const
    {
        Scatter(a, motions, batch.a, &SolverMotion::velocity);
        Scatter(b, motions, batch.b, &SolverMotion::velocity);
        Scatter(spinA, motions, batch.a, &SolverMotion::angularVelocity);
        Scatter(spinB, motions, batch.b, &SolverMotion::angularVelocity);
    }

    // How fast a leaves b along the row, negative when they close. A turn is arm x direction, so
    // its product with the spin is the speed of the arm's end in that direction.
    [[gnu::always_inline]] Four Speed(const Row& row) const
    {
        return Dot(row.direction, a - b) + Dot(row.turnA, spinA) - Dot(row.turnB, spinB);
    }
    [[gnu::always_inline]] void Push(const Row& row, Four impulse)
    {
        const FourVectors all = row.direction * impulse;
        // Inverse masses have a value for each axis, hence Scale and not a plain product.
        a += Scale(all, batch.inverseMassA);
        b -= Scale(all, batch.inverseMassB);
        spinA += row.answerA * impulse;
        spinB -= row.answerB * impulse;
    }
    /// Pushes by what the accumulated impulse changes.
    [[gnu::always_inline]] void Change(Row& row, Four impulse)
    {
        // The difference is taken before the old sum is overwritten. From 5 to 3 it pushes by -2,
        // so a pass can take back what an earlier one gave too much.
        Push(row, impulse - row.impulse);
        row.impulse = impulse;
    }
};

// Greedy, and those with most points first, so that few lanes are left idle.
void ContactSolver::Colour(std::span<const SolverBody> bodies, std::span<const ContactManifold> manifolds)
{
    batches.clear();
    // All batches before this one are full and needn't be searched.
    size_t firstOpen = 0;
    // As counts go down, no manifold joins a batch whose first one has fewer points, and `count`
    // is enough for all lanes. One with 2 points in a batch of 4 leaves two points of its lane
    // idle.
    for (int count = 4; count > 0; --count)
        for (size_t i = 0; i < manifolds.size(); ++i) {
            const ContactManifold& manifold = manifolds[i];
            if (manifold.count != count)
                continue;
            // -1 equals no index in a batch, so what doesn't yield may be in several lanes: four
            // boxes on one floor fit into one batch.
            const int a = bodies[manifold.a].Yields() ? manifold.a : -1,
                      b = bodies[manifold.b].Yields() ? manifold.b : -1;
            auto batch = std::find_if(batches.begin() + firstOpen, batches.end(), [&](const Batch& open) {
                const auto first = std::bit_cast<FourFlags>(open.a),
                           second = std::bit_cast<FourFlags>(open.b);
                return open.size < lanes &&
                    !IsAny((first == a) | (first == b) | (second == a) | (second == b));
            });
            if (batch == batches.end()) {
                // Read before the new batch is there, as PointsInUse looks at the last one, which
                // would have no points yet. After a batch with first 4 and count 3 this gives 7.
                const int first = PointsInUse();
                batch = batches.emplace(batch);
                batch->first = first;
                batch->count = count;
            }
            batch->a[batch->size] = manifold.a;
            batch->b[batch->size] = manifold.b;
            batch->manifolds[batch->size++] = static_cast<int>(i);
            while (firstOpen < batches.size() && batches[firstOpen].size == lanes)
                ++firstOpen;
        }
}

void ContactSolver::Prepare(Batch& batch, std::span<const SolverBody> bodies,
    std::span<const ContactManifold> manifolds, std::span<const ManifoldPoint> found, float warmth)
{
    // Lanes without a manifold, and points beyond the count of their own, read from these.
    static constexpr ContactManifold noManifold{};
    static constexpr ManifoldPoint noPoint{};
    const ContactManifold* own[lanes];
    for (int lane = 0; lane < lanes; ++lane)
        own[lane] = lane < batch.size ? &manifolds[batch.manifolds[lane]] : &noManifold;
    const Four scaleA = NumbersOf([&](int lane) { return own[lane]->scaleA; }),
               scaleB = NumbersOf([&](int lane) { return own[lane]->scaleB; });
    batch.friction = NumbersOf([&](int lane) { return own[lane]->friction; });
    batch.bounciness = NumbersOf([&](int lane) { return own[lane]->bounciness; });
    // The scales belong to the manifold, so a body may count as lighter in one contact and keep
    // its mass in the next.
    batch.inverseMassA = VectorsOf([&](int lane) { return bodies[batch.a[lane]].inverseMass; }) * scaleA;
    batch.inverseMassB = VectorsOf([&](int lane) { return bodies[batch.b[lane]].inverseMass; }) * scaleB;
    FourVectors inverseMass = batch.inverseMassA;
    inverseMass += batch.inverseMassB;
    const FourInertias inertiaA(bodies, batch.a, scaleA), inertiaB(bodies, batch.b, scaleB);

    for (int p = 0; p < batch.count; ++p) {
        const ManifoldPoint* at[lanes];
        for (int lane = 0; lane < lanes; ++lane)
            at[lane] = p < own[lane]->count ? &found[own[lane]->first + p] : &noPoint;
        const FourVectors armA = VectorsOf([&](int lane) { return at[lane]->armA; }),
                          armB = VectorsOf([&](int lane) { return at[lane]->armB; }),
                          normal = VectorsOf([&](int lane) { return at[lane]->normal; }),
                          impulses = VectorsOf([&](int lane) { return at[lane]->impulses; });
        const auto prepare = [&](Row& row, const FourVectors& direction, Four impulse) {
            row.direction = direction;
            row.turnA = Cross(armA, direction);
            row.turnB = Cross(armB, direction);
            row.answerA = inertiaA * row.turnA;
            row.answerB = inertiaB * row.turnB;
            // The speed that an impulse of 1 changes at the point. With inverse masses of 1 and 1
            // and arms along the direction it is 2, the mass is 0.5, and stopping a speed of 3
            // takes an impulse of 1.5.
            const Four answer = Dot(Scale(direction, direction), inverseMass) + Dot(row.turnA, row.answerA) +
                Dot(row.turnB, row.answerB);
            // Both sides are worked out, but the infinity of a row that nothing answers isn't
            // chosen. With no mass it never gets an impulse.
            row.mass = answer > 0 ? one / answer : zero;
            row.impulse = impulse * warmth;
        };
        Point& point = points[batch.first + p];
        prepare(point.normal, normal, impulses.x);
        prepare(point.side1, Tangent(normal), impulses.y);
        // Needs the direction of the first tangent, which the line before has set.
        prepare(point.side2, Cross(normal, point.side1.direction), impulses.z);
        point.gap = NumbersOf([&](int lane) { return at[lane]->gap; });
        point.approach = NumbersOf([&](int lane) { return at[lane]->approach; });
        // Points are used again from step to step, so the sums have to start anew.
        point.most = point.total = zero;
    }
}

void ContactSolver::Begin(std::span<const SolverBody> bodies, std::span<const ContactManifold> manifolds,
    std::span<const ManifoldPoint> found, float warmth)
{
    Colour(bodies, manifolds);
    // Colour has settled how many points there are, and Prepare writes to them by index.
    points.resize(std::max<size_t>(points.size(), PointsInUse()));
    for (Batch& batch : batches)
        Prepare(batch, bodies, manifolds, found, warmth);
}

void ContactSolver::WarmStart(std::span<SolverMotion> motions) const
{
    for (const Batch& batch : batches) {
        Velocities velocities(batch, motions);
        for (const Point& point : std::span(points).subspan(batch.first, batch.count)) {
            // The impulses are applied but stay as they are: Solve starts from these sums and
            // pushes only what differs.
            velocities.Push(point.normal, point.normal.impulse);
            velocities.Push(point.side1, point.side1.impulse);
            velocities.Push(point.side2, point.side2.impulse);
        }
        velocities.Store(motions);
    }
}

bool ContactSolver::SolveBatch(
    const Batch& batch, std::span<SolverMotion> motions, const SubStep& step, bool withBias, float limit)
{
    const Softness soft = step.contact;
    const std::span<Point> own = std::span(points).subspan(batch.first, batch.count);
    Velocities velocities(batch, motions);
    // Friction goes first, with the normal impulse known so far, so that the normals have the last
    // word and friction can't press anything in again.
    for (Point& point : own) {
        const Four rub1 = point.side1.impulse - point.side1.mass * velocities.Speed(point.side1),
                   rub2 = point.side2.impulse - point.side2.mass * velocities.Speed(point.side2);
        const Four squared = rub1 * rub1 + rub2 * rub2, most = batch.friction * point.normal.impulse;
        // Both tangents shrink together, which limits their length and not each alone. With
        // friction 0.5 and a normal impulse of 10, `most` is 5; rubs of 6 and 8 have length 10 and
        // become 3 and 4.
        const Four part = squared > most * most ? most / Sqrt(squared) : one;
        velocities.Change(point.side1, rub1 * part);
        velocities.Change(point.side2, rub2 * part);
    }

    FourFlags isAbove{};
    // A pass changes velocities only, so the movement is read once for all points.
    const FourVectors way =
        Gather(motions, batch.a, &SolverMotion::way) - Gather(motions, batch.b, &SolverMotion::way);
    const FourVectors turnA = Gather(motions, batch.a, &SolverMotion::turn),
                      turnB = Gather(motions, batch.b, &SolverMotion::turn);
    for (Point& point : own) {
        Row& row = point.normal;
        const Four gap = point.gap + Dot(row.direction, way) + Dot(row.turnA, turnA) - Dot(row.turnB, turnB);
        const Four speed = velocities.Speed(row);
        // A gap still open may close within the sub-step, but no further. With an inverse of 100,
        // a gap of 0.01 allows a speed of 1; of a closing speed of 3 only 2 is taken away.
        Four change = -row.mass * (speed + Max(gap, zero) * step.inverse);
        if (withBias) {
            // Depth beyond the slop asks for a parting speed. At a gap of -0.0105 and a rate of 50
            // the bias is -0.5, and a gap of -0.0003 gives none.
            const Four bias = Max(Min(gap + slop, zero) * soft.errorRate, -fastestPush * one);
            // Only touching points are soft: part of the sum leaks away in each pass, as with a
            // damped spring. Open gaps keep the rigid answer.
            change = gap > 0 ? change
                             : -row.mass * soft.massScale * (speed + bias) - soft.impulseScale * row.impulse;
        }
        // The sum is clamped, not the change: 5 with a change of -8 becomes 0, a push of -5, and
        // the contact never pulls.
        const Four impulse = Max(row.impulse + change, zero);
        // Compares the change of speed without dividing by the mass, which is 0 in idle lanes.
        isAbove |= Max(impulse - row.impulse, row.impulse - impulse) > row.mass * limit;
        velocities.Change(row, impulse);
        point.most = Max(point.most, impulse);
    }
    velocities.Store(motions);
    return IsAny(isAbove);
}

// In one pass the first point of an impact takes most of it, and a stool that lands flat would leap and
// tumble.
void ContactSolver::Solve(std::span<SolverMotion> motions, const SubStep& step, bool withBias)
{
    // The pointers are good until Colour fills `batches` again.
    struck.clear();
    for (const Batch& batch : batches)
        if (SolveBatch(batch, motions, step, withBias, impact))
            struck.push_back(&batch);
    Settle(struck, [&](const Batch& batch) { return SolveBatch(batch, motions, step, withBias, settled); });

    // Only the call without bias counts, so a sub-step solved both ways isn't added twice.
    if (!withBias)
        for (Point& point : std::span(points).first(PointsInUse()))
            point.total += point.normal.impulse;
}

bool ContactSolver::BounceBatch(const Batch& batch, std::span<SolverMotion> motions)
{
    Velocities velocities(batch, motions);
    FourFlags isUnsettled{};
    for (Point& point : std::span(points).subspan(batch.first, batch.count)) {
        Row& row = point.normal;
        // A speculative contact that was never reached has `most` 0, and doesn't bounce in the
        // air.
        const FourFlags bounces =
            (batch.bounciness > 0) & (point.approach <= -slowestBounce) & (point.most > 0);
        // Aims at the speed before the step, turned round: an approach of -4 with bounciness 0.5
        // gives 2.
        const Four change = -row.mass * (velocities.Speed(row) + batch.bounciness * point.approach);
        const Four impulse = bounces ? Max(row.impulse + change, zero) : row.impulse;
        isUnsettled |= Max(impulse - row.impulse, row.impulse - impulse) > row.mass * settled;
        // Before Change, which overwrites the old impulse.
        point.total += impulse - row.impulse;
        velocities.Change(row, impulse);
    }
    velocities.Store(motions);
    return IsAny(isUnsettled);
}

void ContactSolver::Bounce(std::span<SolverMotion> motions)
{
    struck.clear();
    for (const Batch& batch : batches)
        if (IsAny(batch.bounciness > 0) && BounceBatch(batch, motions))
            struck.push_back(&batch);
    Settle(struck, [&](const Batch& batch) { return BounceBatch(batch, motions); });
}

void ContactSolver::End(std::span<const ContactManifold> manifolds, std::span<ManifoldPoint> found) const
{
    for (const Batch& batch : batches)
        for (int lane = 0; lane < batch.size; ++lane) {
            const ContactManifold& manifold = manifolds[batch.manifolds[lane]];
            // The manifold's own count, as the batch may have more points than this lane uses.
            for (int p = 0; p < manifold.count; ++p) {
                const Point& point = points[batch.first + p];
                // In the order in which Prepare reads them, x for the normal and y and z for the
                // tangents.
                found[manifold.first + p].impulses = {
                    point.normal.impulse[lane], point.side1.impulse[lane], point.side2.impulse[lane]};
                found[manifold.first + p].total = point.total[lane];
            }
        }
}

}
