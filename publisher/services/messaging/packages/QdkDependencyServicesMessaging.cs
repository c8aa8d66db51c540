using Quenza.Core.Platform;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Messaging;

/// <summary>Registers the messaging service.</summary>
public class QdkDependencyServicesMessaging : Core.Qdk.Dependency<QdkDependencyCorePlatform, QdkDependencyServicesCommon>
{
    public override void Init(Core.Qdk.Builder qdkBuilder) => qdkBuilder.SetFactory<MessagingServiceBase>(static initializer =>
        new MessagingService(initializer.Get<ServiceClientBase>(), initializer.Get<DeviceInfoBase>()));
}
