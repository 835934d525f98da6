/*
 * Walks the command line once from left to right and fills the fields of Options. The two lambdas,
 * text and number, take an option's value from the same position that the loop uses, and report
 * trouble through the same string. The loop stops at the first problem, and that string is what
 * the caller gets; if it is empty, the arguments can be used. Fields that were filled before a
 * problem keep their new values.
 */
#include "app/Options.h"
#include "engine/text/Strings.h"
#include <map>

using namespace engine;

std::string Options::Read(const std::vector<std::string>& arguments)
{
    size_t next = 0;
    std::string problem;
    auto text = [&](const std::string& option) {
        if (next < arguments.size())
            return arguments[next++];
        problem = option + " needs a value";
        return std::string();
    };
    auto number = [&](const std::string& option) {
        const auto value = Strings::ParseDouble(text(option));
        // A missing value has already left its message, and this check keeps it from being
        // overwritten.
        if (!value && problem.empty())
            problem = option + " needs a number";
        return value.value_or(0);
    };
    while (next < arguments.size() && problem.empty()) {
        const std::string option = arguments[next++];
        if (option == "--headless") {
            isHeadless = true;
        } else if (option == "--help") {
            wantsHelp = true;
        } else if (option == "--trace") {
            trace = text(option);
        } else if (option == "--look" || option == "--guides") {
            inspects = true;
            showsPanels = option == "--look";
            // The path may be left out, so the next argument is taken only if it doesn't begin
            // with "--": `--look Man` picks Man, while in `--look --phone` the second word stays
            // an option.
            if (next < arguments.size() && !arguments[next].starts_with("--"))
                inspected = arguments[next++];
        } else if (option == "--card") {
            trial.card = text(option);
        } else if (option == "--room") {
            trial.room = text(option);
        } else if (option == "--goods") {
            trial.goods.push_back(text(option));
        } else if (option == "--scene") {
            scene = text(option);
        } else if (option == "--seconds") {
            seconds = number(option);
            if (seconds <= 0 && problem.empty())
                problem = "--seconds needs a time above 0";
        } else if (option == "--input-script") {
            inputScript = text(option);
        } else if (option == "--picture") {
            picture = text(option);
        } else if (option == "--picture-every") {
            pictureEvery = number(option);
            // The order of the two reads is the order on the command line: `--picture-every 2
            // shots` gives 2 and then shots.
            pictureFolder = text(option);
            if (pictureEvery <= 0 && problem.empty())
                problem = "--picture-every needs a time above 0";
        } else if (option == "--size") {
            const auto parts = Strings::Split(text(option), "x");
            // Anything but two whole numbers ends as 0 and so fails the range check below: "1280"
            // and "1280xabc" get the same message, "1280x720" passes.
            width = parts.size() == 2 ? Strings::ParseInt(parts[0]).value_or(0) : 0;
            height = parts.size() == 2 ? Strings::ParseInt(parts[1]).value_or(0) : 0;
            if ((width < 1 || height < 1 || width > 8192 || height > 8192) && problem.empty())
                problem = "--size needs something like 1280x720";
        } else if (option == "--seed") {
            seed = Strings::ParseInt<long long>(text(option)).value_or(-1);
            if (seed < 0 && problem.empty())
                problem = "--seed needs a whole number from 0";
        } else if (option == "--phone") {
            isPhone = true;
        } else if (option == "--watch") {
            watched.push_back(text(option));
        } else {
            problem = "there is no option " + option + "; see --help";
        }
    }
    // Asked only after the loop, because --headless may stand behind the options that need it.
    if (problem.empty() && !isHeadless &&
        (!inputScript.empty() || !picture.empty() || !pictureFolder.empty() || !watched.empty()))
        problem = "--input-script, --watch and pictures go with --headless";
    return problem;
}
