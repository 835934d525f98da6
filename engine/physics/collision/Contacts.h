#pragma once

namespace engine {

/// Tells components what solid things they touch.
class Contacts
{
public:
    /// After the simulation of each physics step.
    static void Step();
};

}
