/*
 * Offers one fact about the device as a number, chosen by numberType. SyncValue looks it up in
 * Device::Facts whenever it is called and keeps no copy, so a changed numberType counts from the
 * next call.
 */
#include "engine/system/Device.h"
#include "framework/values/NumberSync.h"

namespace framework {

/// Toolbox: What the machine can do. That doesn't change, so it is read only when somebody asks.
class SystemInfoNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        ProcessorCount = 0,
        SystemMemorySize = 10, ///< In megabytes, like the other memory.
        GraphicsShaderLevel = 20,
        GraphicsMemorySize = 21
    };
    NumberType numberType = NumberType::ProcessorCount;

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    // This is 2 to the power of 31: a float can't hold the largest int, 2147483647, and rounds it
    // to this.
    float MaxValueAsFloat() const override { return 2147483648.0f; }
    using Component::OnFrame;

protected:
    // Floats hold whole numbers exactly up to 16777216, which as megabytes is 16 terabytes.
    float SyncValue() const override
    {
        const DeviceFacts& device = Device::Facts();
        switch (numberType) {
        case NumberType::ProcessorCount:
            return static_cast<float>(device.processors);
        case NumberType::SystemMemorySize:
            return static_cast<float>(device.systemMemory);
        case NumberType::GraphicsShaderLevel:
            return static_cast<float>(device.shaderLevel);
        case NumberType::GraphicsMemorySize:
            return static_cast<float>(device.graphicsMemory);
        }
        // Reached only if numberType holds a number that none of the enumerators has.
        return 0;
    }

    DESCRIBE(SystemInfoNumberSync, NumberBehaviourSyncBase, (numberType))
};
DESCRIBE_ENUM(SystemInfoNumberSync::NumberType, ProcessorCount, SystemMemorySize, GraphicsShaderLevel,
    GraphicsMemorySize)

}
