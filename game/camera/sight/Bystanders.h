#pragma once
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/Subjects.h"

namespace game {

/// A toy in the background of a result is there with its whole face, or not at all.
class Bystanders
{
public:
    void Search(const Subjects& subjects, bool isNewView);
    /// With whoever looks like him, or crawls about.
    void LeaveOut(const Subjects& subjects, OutOfPicture& gone) const;

private:
    std::vector<Ref<SceneObject>> hidden; ///< For as long as the view stays.
};

}
