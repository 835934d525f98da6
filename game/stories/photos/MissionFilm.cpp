#include "engine/rendering/Texture.h"
#include "framework/wiring/Events.h"
#include "game/stories/photos/GamePhotoStorage.h"
#include "game/stories/photos/PhotoComposer.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Keeps the best photograph of a card until its result is told, as only then there is a record that it
/// belongs to. That is the latest that shows his face and his thing, free, as the last line is the punch
/// line; if none does, that of its dream, or the latest of those that show about as much as any.
class MissionFilm : public Component
{
public:
    Ref<PhotoComposer> tripod; ///< Stands only for pictures of the house.
    TextureEvent onDeveloped;
    BoundEvent<> onMissing; ///< A picture that comes then is developed at once.

    void Expose(Texture* picture)
    {
        constexpr float dream = 8.7f, aboutAsMuch = 0.95f; // As good as one that shows his face half covered.
        const Ref<StoryMission> card = GameMissionController::MissionInScene();
        const float shown = tripod && tripod->EnabledAndActive() ? tripod->Worth() : dream;
        const bool isSecond = Same(card, photographed) && film;
        if (isSecond && shown < mostShown * aboutAsMuch)
            return;
        photographed = card;
        mostShown = isSecond ? std::max(shown, mostShown) : shown;
        film = DevelopPhoto(picture);
        if (std::exchange(isAwaited, false))
            Develop();
    }
    void Develop()
    {
        print = std::exchange(film, nullptr);
        if (!print) {
            isAwaited = true;
            return onMissing.Raise();
        }
        if (GameMissionController* controller = GameMissionController::Instance())
            controller->SavePhotoToLastMissionPlayRecord(print.get());
        onDeveloped.Raise(print.get());
    }

private:
    std::shared_ptr<Texture2D> film, print;
    Ref<StoryMission> photographed;
    float mostShown = 0;
    bool isAwaited = false;

    DESCRIBE(MissionFilm, Component, (tripod, onDeveloped, onMissing), (Expose, Develop))
};

}
