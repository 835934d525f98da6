#include "tests/pilots/Proofreader.h"

namespace game {

namespace {

/// Glances at the screen a few times a second.
class ReadingGlasses : public Component
{
public:
    Proofreader* reader = nullptr;

    void OnAfterFrame() override
    {
        if (reader && Time::FrameCount() % 12 == 0)
            reader->Glance();
    }

    DESCRIBE(ReadingGlasses, Component, ())
};

}

Ref<Component> Proofreader::KeepGlancing()
{
    const Ref<ReadingGlasses> glasses = Scenes::Kept().Roots().front()->Add<ReadingGlasses>();
    glasses->reader = this;
    return glasses.Get();
}

}
