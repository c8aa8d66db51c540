/*
 * Registers a DeviceInfoBase factory that ignores its argument and returns the result of
 * DeviceInfoBuilder.BuildCaching().
 */
namespace Quenza.Core.Platform;

/// <summary>Registers the device information provider.</summary>
public class QdkDependencyCorePlatform : Qdk.Dependency
{
    public override void Init(Qdk.Builder qdkBuilder) =>
        qdkBuilder.SetFactory<DeviceInfoBase>(static _ => new DeviceInfoBuilder().BuildCaching());
}
