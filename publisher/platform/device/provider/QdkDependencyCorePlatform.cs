namespace Quenza.Core.Platform;

/// <summary>Registers the provider of device information.</summary>
public class QdkDependencyCorePlatform : Qdk.Dependency
{
    public override void Init(Qdk.Builder qdkBuilder) =>
        qdkBuilder.SetFactory<DeviceInfoBase>(static _ => new DeviceInfoBuilder().BuildCaching());
}
