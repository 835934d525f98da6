/*
 * Pushes a pilot about in random directions for a number of seconds and measures the longest time
 * that one of six parts of his body stays near one place. All of it happens in the constructor, so
 * both fields can be read as soon as the object exists. The condition, if one is given, ends the
 * struggle early.
 */
#pragma once
#include "engine/maths/Random.h"
#include "tests/pilots/Pilot.h"

/// How long a part of him stays in one place at most, however he tries to get away.
struct Struggle
{
    float longest = 0;
    std::string held;

    /// One way after another.
    Struggle(Pilot& he, engine::RandomGenerator& chance, float seconds, const Pilot::Condition& isOver = {})
    {
        using namespace engine;
        struct Part
        {
            Ref<Rigidbody> bone;
            Vec3 place;
            float since;
        };
        std::vector<Part> parts;
        const game::PlayerBody& body = *Pilot::Man().Body();
        for (const auto& bone : {body.headRigidbody, body.chestRigidbody, body.handRightRigidbody,
                 body.handLeftRigidbody, body.footRightRigidbody, body.footLeftRigidbody})
            parts.push_back({bone, bone->WorldCentreOfMass(), he.Now()});
        const auto look = [&] {
            if (isOver && isOver())
                return true;
            for (Part& part : parts) {
                const Vec3 at = part.bone->WorldCentreOfMass();
                const bool isAtOpenSide = at.z < -1.9f; // There he is meant to stop.
                // The place noted stays the same until the part is more than 0.2 away from it. So
                // a slow drift adds up and counts as getting away, while trembling on the spot
                // doesn't.
                if (isAtOpenSide || Distance(at, part.place) > 0.2f)
                    part = {part.bone, at, he.Now()};
                if (he.Now() - part.since > longest) {
                    longest = he.Now() - part.since;
                    held = part.bone->Name() + " at " + ToText(at);
                }
            }
            // False keeps the wait going, so one push lasts its whole turn unless isOver ends it.
            return false;
        };
        for (const float end = he.Now() + seconds; he.Now() < end && !(isOver && isOver()); he.Until(look, 2))
            he.Push(Pilot::Direction(chance.Range(0.0f, 2 * Pi)));
        he.Push({});
    }
};
