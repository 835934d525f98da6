/*
 * Checks how log lines reach recorders, subscribers and stderr, and how calls posted to the main
 * thread are run. Subscribers hear lines of the main thread at once, while those of other threads
 * wait for DeliverPending. Posted calls wait in the same way for RunPosted.
 */
#include "engine/system/Log.h"

#include "engine/system/MainThread.h"

#include <gtest/gtest.h>
#include <stdexcept>
#include <thread>

using namespace engine;

TEST(LogTest, LinesOfOtherThreadsReachSubscribersAtTheNextFrame)
{
    LogRecorder recorder;
    std::vector<std::string> heard;
    auto subscription = Log::Subscribe([&](const LogLine& line) {
        EXPECT_TRUE(MainThread::IsCurrent());
        heard.push_back(line.message);
    });

    std::vector<std::thread> threads;
    for (int i = 0; i < 4; i++)
        threads.emplace_back([] {
            for (int line = 0; line < 100; line++)
                Log::Info("from afar");
        });
    Log::Warning("from here");
    for (std::thread& thread : threads)
        thread.join();

    EXPECT_EQ(heard, std::vector<std::string>{"from here"});
    // The recorder has all 4 * 100 + 1 lines already, while the subscriber has heard only the one
    // from this thread.
    EXPECT_EQ(recorder.Lines().size(), 401u);
    Log::DeliverPending();
    EXPECT_EQ(heard.size(), 401u);

    subscription.reset();
    Log::Info("nobody listens");
    EXPECT_EQ(heard.size(), 401u);
}

TEST(LogTest, SubscriberMayLogAndFail)
{
    LogRecorder recorder;
    int calls = 0;
    // The subscriber isn't called for the line that it logs itself, or it would call itself
    // without end. What it throws is logged as an exception, and it stays subscribed for the
    // second error.
    auto subscription = Log::Subscribe([&](const LogLine& line) {
        calls++;
        EXPECT_FALSE(line.stack.empty());
        Log::Error("echo");
        throw std::runtime_error("broken subscriber");
    });
    Log::Error(LogContext("Lamp"), "first");
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(recorder.Contains("echo"));
    EXPECT_TRUE(recorder.Contains("Lamp"));
    EXPECT_EQ(recorder.Count(LogKind::Exception), 1);
    Log::Error("second");
    EXPECT_EQ(calls, 2);
}

TEST(LogTest, WritesOneLineToStderrUnlessSilenced)
{
    testing::internal::CaptureStderr();
    Log::Warning(LogContext("door (Door)"), "The {0} is stuck", "door");
    // Without arguments the text is no pattern, so braces stay as they are.
    Log::Info("{as it is}");
    Log::Enabled(false);
    Log::Error("unheard");
    Log::Enabled(true);
    // An exception that repeats the one before is printed once, so four throws give two lines.
    for (const char* frame : {"locked", "locked", "locked", "ajar"})
        try {
            throw std::runtime_error(frame);
        } catch (...) {
            Log::CaughtException(LogContext("door (Door)"));
        }
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
        "Warning: The door is stuck [door (Door)]\nInfo: {as it is}\n"
        "Exception: locked [door (Door)]\nException: ajar [door (Door)]\n");
}

TEST(MainThreadTest, PostedCallsRunInOrderAndFailAlone)
{
    LogRecorder recorder;
    std::string order;
    std::thread([&] {
        MainThread::Post([&] { order += "a"; });
        MainThread::Post([&] { throw std::runtime_error("lost"); });
        MainThread::Post([&] {
            order += "b";
            // A call posted while others run waits for the next RunPosted, hence "ab" first and
            // "abc" later.
            MainThread::Post([&] { order += "c"; });
        });
    }).join();
    MainThread::RunPosted();
    EXPECT_EQ(order, "ab");
    EXPECT_TRUE(recorder.Contains("lost"));
    MainThread::RunPosted();
    EXPECT_EQ(order, "abc");
}
