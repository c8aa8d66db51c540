using Quenza.Core.Platform;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Pallix;

/// <summary>Registers the experiment service.</summary>
public class QdkDependencyServicesPallix : Core.Qdk.Dependency<QdkDependencyCorePlatform, QdkDependencyServicesCommon>
{
    public override void Init(Core.Qdk.Builder qdkBuilder) => qdkBuilder.SetFactory<PallixServiceBase>(static initializer =>
        new PallixService(
            initializer.Get<ServiceClientBase>(), initializer.Get<ServicesSettings>(), initializer.Get<DeviceInfoBase>()));
}
