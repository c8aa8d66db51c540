/*
 * Registers factories that build on one another: environment, then settings, then service client,
 * then login provider. The lambdas are static and capture nothing, so each gets what it needs
 * through the initializer.
 */
using Quenza.Core;
using Quenza.Core.Net;
using Quenza.Core.Platform;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>Registers the service client, which sends requests for all services.</summary>
public class QdkDependencyServicesCommon : Core.Qdk.Dependency<QdkDependencyCoreNet, QdkDependencyCorePlatform, QdkDependencyCoreUtil>
{
    public override void Init(Core.Qdk.Builder qdkBuilder)
    {
        qdkBuilder.SetFactory(static _ => QuenzaServicesEnvironment.Production);
        qdkBuilder.SetFactory(static initializer => new ServicesSettings.Builder
        {
            QuenzaAppId = initializer.Get<QdkSettings>().AppId,
            ThreadDispatcher = initializer.Get<ThreadDispatcherBase>(),
            QuenzaServicesEnvironment = initializer.Get<QuenzaServicesEnvironment>(),
        }.Build());
        // The explicit type argument registers the client under its base type, which the login
        // provider's factory requests. Inference would pick ServiceClient instead.
        qdkBuilder.SetFactory<ServiceClientBase>(static initializer => new ServiceClient(
            initializer.Get<WebClientBase>(), initializer.Get<ServicesSettings>(), initializer.Get<DeviceInfoBase>()));
        qdkBuilder.SetFactory<JwtLoginProviderBase>(static initializer => new JwtLoginProvider(initializer.Get<ServiceClientBase>()));
    }
}
