using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity.Impl;

/// <summary>Registers the identity service.</summary>
public class QdkDependencyServicesIdentity : Core.Qdk.Dependency<QdkDependencyServicesCommon>
{
    public override void Init(Core.Qdk.Builder qdkBuilder)
    {
        qdkBuilder.SetFactory(static _ => ServiceEnvironment.Production);
        qdkBuilder.SetFactory<IdentityServiceBase>(static initializer =>
            new IdentityService(initializer.Get<ServiceClientBase>(), initializer.Get<ServiceEnvironment>()));
    }
}
