#include "engine/rendering/Texture.h"
#include "framework/wiring/Events.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/stories/photos/GamePhotoStorage.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

/// Keeps the best photograph of a card until its result is told, as only then there is a record that it
/// belongs to. The best is the latest of those that show most of what the card names, or of its dream.
class MissionFilm : public Component
{
public:
    Ref<GameEntitiesFocusCameraRig> tripod; ///< Stands only for pictures of the house.
    TextureEvent onDeveloped;
    BoundEvent<> onMissing; ///< A picture that comes then is developed at once.

    void Expose(Texture* picture)
    {
        constexpr size_t dream = 99;
        const Ref<StoryMission> card = GameMissionController::MissionInScene();
        const size_t shown = tripod && tripod->EnabledAndActive() ? tripod->gameEntities.size() : dream;
        if (Same(card, photographed) && film && shown < mostShown)
            return;
        photographed = card;
        mostShown = shown;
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
    size_t mostShown = 0;
    bool isAwaited = false;

    DESCRIBE(MissionFilm, Component, (tripod, onDeveloped, onMissing), (Expose, Develop))
};

}
