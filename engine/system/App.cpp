#include "engine/system/App.h"

#include "engine/system/Log.h"
#include "engine/system/Reset.h"

#include <atomic>
#include <csignal>

namespace engine {

static std::atomic<bool> isQuitting = false;
static_assert(std::atomic<bool>::is_always_lock_free, "signal handlers may only write such a flag");

void App::Reset()
{
    // The program's identity outlives its runs.
    AppFacts fresh;
    fresh.company = facts.company;
    fresh.product = facts.product;
    fresh.version = facts.version;
    facts = fresh;
    clipboard.clear();
    isQuitting = false;
}

static ResetAtStart reset{App::Reset, ResetAtStart::Early};

void App::Quit() { isQuitting = true; }

bool App::IsQuitting() { return isQuitting; }

void App::QuitOnSignals()
{
    struct sigaction action = {};
    action.sa_handler = [](int) { isQuitting = true; };
    // A second signal ends a program that doesn't listen any more.
    action.sa_flags = SA_RESETHAND | SA_RESTART;
    sigaction(SIGINT, &action, nullptr);
    sigaction(SIGTERM, &action, nullptr);
    // A terminal that closes sends its signal more than once, and then nobody reads what we print.
    action.sa_flags = SA_RESTART;
    sigaction(SIGHUP, &action, nullptr);
    sigaction(SIGPIPE, &action, nullptr);
    // A file that may not grow any more fails to be written, which the game can tell; it need not end.
    action.sa_handler = SIG_IGN;
    sigaction(SIGXFSZ, &action, nullptr);
}

void App::Identify(std::string company, std::string product, std::string version)
{
    facts.company = std::move(company);
    facts.product = std::move(product);
    facts.version = std::move(version);
}

std::string App::ClipboardText() { return driver ? driver->ClipboardText() : clipboard; }

void App::ClipboardText(std::string text)
{
    if (driver)
        driver->ClipboardText(text);
    else
        clipboard = std::move(text);
}

bool App::OpenUrl(const std::string& url)
{
    if (driver && driver->OpenUrl(url))
        return true;
    Log::Warning(LogContext("App"), "Cannot open {0}", url);
    return false;
}

} // namespace engine
