#pragma once

/// When the hooks of a class run within a step of the frame, lowest first. Classes that name none have 0.
namespace framework::RunOrder {

constexpr int touches = -320;      ///< Touch gestures and virtual joysticks.
constexpr int inputWriters = -300; ///< Whatever writes virtual input.
constexpr int buttonAxes = -290;
constexpr int inputOverrides = -280;
constexpr int inputMethod = -200;
constexpr int beforeWalkers = -110; ///< Turners and shake sources.
constexpr int walkers = -100;
constexpr int walkerTails = -90; ///< What keeps up with a walker.
constexpr int climbing = -85;
constexpr int rigFollowsBody = -80;
constexpr int dummies = -50;    ///< Copies of props, which start before their owner switches them off.
constexpr int limbWishes = -10; ///< What the player wishes his limbs to do.
constexpr int groundDetectors = 100;
constexpr int groundBatch = 110;
constexpr int crawl = 150;
constexpr int bodyForces = 200;  ///< Sticky gravity, attractors and body followers.
constexpr int cameraFocus = 300; ///< What the camera looks at, link by link, and what turns it.
constexpr int cameraRigs = 400;  ///< After the frame also their blender.
constexpr int cameraCopiers = 450;
constexpr int afterCamera = 500; ///< What needs the final camera.

}
