/*
 * Checks that only spans between Trace::Start and Trace::Write reach the file, and that it is JSON
 * in the form profilers read. The same work runs before, during and after tracing, and just the
 * middle run may show up.
 */
#include "engine/system/Trace.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace engine;

TEST(Trace, WritesSpansWithinEachOtherThatProfilersRead)
{
    StartUp::Headless().Begin();
    const auto work = [] {
        const Trace::Span outer("Draw");
        const Trace::Span inner("A \"lamp\"");
    };
    work(); // Nobody traces yet.
    Trace::Start();
    work();
    ASSERT_TRUE(Trace::Write("trace.json"));
    work();

    const auto trace = nlohmann::json::parse(Files::ReadText("trace.json").content);
    const auto& events = trace["traceEvents"];
    ASSERT_EQ(events.size(), 2u);
    // Locals are destroyed in reverse order, so the inner span ends, and is recorded, first.
    const auto &inner = events[0], &outer = events[1];
    EXPECT_EQ(inner["name"], "A \"lamp\"");
    EXPECT_EQ(outer["name"], "Draw");
    EXPECT_LE(outer["ts"].get<double>(), inner["ts"].get<double>() + 0.1);
    EXPECT_GE(outer["dur"].get<double>() + 0.1, inner["dur"].get<double>());
}
