#pragma once
#include "tests/pilots/CardPilot.h"

namespace game {

/// A card pilot who is spared the long ways: a stagehand puts him and the props where a player would bring
/// them. The real mission still judges.
class StagedPilot : public CardPilot
{
public:
    using CardPilot::CardPilot;

protected:
    bool GoTo(int room) override;
    bool Travel(const Place& place, const Condition& isThere, float seconds) override;
    bool Take(Thing prop) override;
    void Bring(Thing prop, int room, const Place& place, const Errand& errand) override;
    void Bump(const Errand& errand) override;
    void Upend(const Errand& errand) override;
    void Kick(const Errand& errand) override;

private:
    Vec3 OpenFloor();
    void Fetch(Thing prop, Vec3 middle);
    void Keep(Thing prop, Vec3 middle) const;

    Thing upended;
};

}
