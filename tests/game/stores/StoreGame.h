#pragma once
#include "engine/system/MainThread.h"
#include "tests/support/TestGame.h"
#include <thread>

/// A game that writes down what it and a scripted platform say to each other, all of it on the main thread.
class StoreGame : public TestGame
{
public:
    explicit StoreGame(const std::string& objects = "", engine::StartUp startUp = engine::StartUp::Headless())
        : TestGame(objects, std::move(startUp))
    {
        heard.clear();
    }

    static void Note(const std::string& what)
    {
        EXPECT_TRUE(engine::MainThread::IsCurrent()) << what;
        heard += (heard.empty() ? "" : " ") + what;
    }
    /// Since it was last asked.
    static std::string Heard() { return std::exchange(heard, {}); }
    void Watch(auto& event, const char* name)
    {
        tokens.push_back(event.Add([name] { Note(name); }));
    }
    bool Logged(std::string_view words) const
    {
        return std::ranges::any_of(log.Lines(),
            [&](const engine::LogLine& line) { return line.message.find(words) != std::string::npos; });
    }

    template<class Listener, class... Answer>
    static void FromAnotherThread(const Listener& listener, const Answer&... answer)
    {
        std::thread(listener, answer...).join();
    }

    engine::LogRecorder log;
    std::vector<engine::EventToken> tokens;

private:
    static inline std::string heard;
};
