/*
 * Holds the wishes of the command line as plain fields, together with the help text that describes
 * them. The defaults are what holds when an option isn't given. Read fills the fields once, and
 * the rest of the program takes them from there, for a run in a window as well as for a headless
 * one.
 */
#pragma once
#include "game/flow/developer/Trial.h"
#include <string>
#include <vector>

/// What the command line asks for.
struct Options
{
    bool isHeadless = false;
    bool wantsHelp = false;
    // Both --look and --guides set inspects; showsPanels tells them apart. If both are given, the
    // later one decides.
    bool inspects = false, showsPanels = false;
    std::string inspected; ///< The path of an object.
    game::Trial trial;
    bool isPhone = false;
    std::string scene;
    // A headless run can't wait for somebody, so it takes 0 as 10 seconds.
    double seconds = 0; ///< 0: until somebody quits.
    std::string inputScript;
    std::string picture;
    // 0 means no pictures along the way. Read sets it together with pictureFolder, from one
    // option.
    double pictureEvery = 0;
    std::string pictureFolder;
    // Read lets each of them be from 1 to 8192. They size the window too, not only the screen of a
    // headless run.
    int width = 1280, height = 720;
    // Below 0 means that none was given, and the start-up then keeps its own seed.
    long long seed = -1;
    std::vector<std::string> watched;
    std::string trace;

    static constexpr const char* help = R"(Quillmoor

  ./play                              the game in a window
  ./play --scene NAME                 begins with another scene, or with the scene file of that path
  ./play --seconds S                  ends after so much time of the game
  ./play --look [PATH]                the developer's view over the game: F12 opens and closes it. PATH picks an object,
                                      such as Man/Crawling
  ./play --guides [PATH]              the same without its panels: only what components draw to show how they work
  ./play --card CARD                  begins each story's scene with that card, such as stories/marrow/cards/sheep
  ./play --room ROOM                  begins in that room, such as Kitchen
  ./play --goods THING                has it lie in front in the shop; may be given several times
  ./play --trace FILE.json            notes how long the pieces of each frame take, for a profiler's view
  ./play --headless ...               without window, screen and sound, as fast as it goes; the same input gives the same run

With --headless:
  --seconds S                         as above (10)
  --input-script FILE                 plays presses and clicks from a file
  --picture FILE.png                  what is seen at the end, with --look or --guides also what they show
  --picture-every S FOLDER            what is seen every S seconds
  --size WIDTHxHEIGHT                 of the screen (1280x720)
  --phone                             as on a phone: the fingers of an input script work the controls on the screen
  --seed N                            for everything random (1)
  --watch PATH                        prints a value ten times a second, such as Man/Crawling/Walker/Transform.Position
)";

    /// Gives what is wrong with the arguments, or nothing.
    std::string Read(const std::vector<std::string>& arguments);
};
