#pragma once
#include "framework/wiring/commands/RoutineCommandBehavior.h"

namespace framework {

/// Executes the commands of its child objects, one after the other. What is switched off is left out.
class SequenceCommand : public RoutineCommandBehavior
{
public:
    /// The first command of each child that has one.
    std::vector<Ref<RoutineCommandBehavior>> GetCommandSequence() const;

protected:
    Routine RoutineCommand() override;
    /// Stops the children too, whoever started them.
    void OnStopped() override;

    DESCRIBE(SequenceCommand, RoutineCommandBehavior, (), (GetCommandSequence))
};

}
