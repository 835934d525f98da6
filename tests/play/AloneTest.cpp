#include "engine/rendering/Camera.h"
#include "tests/pilots/PlayGame.h"

using namespace engine;

// Scenes may forget anything, and call anything with nothing: whoever misses something says so, and the game
// goes on.
TEST(Alone, NoPartOfTheGameEndsIt)
{
    TestGame game("- {name: Eye, tag: Main Camera, components: [Camera]}\n");
    int parts = 0;
    for (const TypeInfo* type : Types::All()) {
        if (type->isAbstract || !type->Is(TypeOf<Component>()) || type->fullName.starts_with("engine."))
            continue;
        ++parts;
        const Ref<SceneObject> object = SceneObject::Make(type->name);
        const Ref<Component> part = object->Add(*type);
        game.Frames(2);
        for (const Operation& operation : type->operations) {
            if (!part) // Some go once they have done their work.
                break;
            std::vector<std::max_align_t> nothing(operation.argument ? operation.argument->size : 0);
            if (operation.argument)
                operation.argument->construct(nothing.data());
            try {
                operation.call(part, nothing.data());
            } catch (const NoneError&) {
            }
            if (operation.argument)
                operation.argument->destruct(nothing.data());
            game.Frames();
        }
        Destroy(object);
    }
    game.Frames();
    EXPECT_GT(parts, 500);
}

// The fields of a base are read at its own offsets, which a table of virtual functions before it would shift.
TEST(Alone, NoDescribedClassIsTheFirstOfItsLineWithVirtualFunctions)
{
    for (const TypeInfo* type : Types::All())
        EXPECT_FALSE(type->cast && type->base && !type->base->cast && !type->base->fields.empty())
            << type->fullName << " needs a virtual destructor in " << type->base->fullName;
}
