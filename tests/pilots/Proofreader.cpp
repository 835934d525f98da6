#include "tests/pilots/Proofreader.h"
#include "framework/RunOrder.h"

namespace game {

namespace {

/// Glances at the screen a few times a second.
class ReadingGlasses : public Component
{
public:
    static constexpr int runOrder = RunOrder::afterCamera + 1; ///< Once all words are in their places.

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
