using Quenza.Authentication.Impl;
using Quenza.Core;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Identity.Impl;
using Quenza.Qdk.Services.Messaging;

namespace Quenza.Authentication;

/// <summary>Registers the sign-in feature.</summary>
/// <remarks>
/// The current and the legacy flow share the stored accounts, but each has its own signed-in account. The default settings cancel every
/// prompt, so applications must register their own.
/// </remarks>
public class QdkDependencyAuthentication : Core.Qdk.Dependency<
    QdkDependencyCorePlatform,
    QdkDependencyCoreUtil,
    QdkDependencyServicesCommon,
    QdkDependencyServicesIdentity,
    QdkDependencyServicesMessaging,
    QdkDependencyServicesTrack>
{
    public override void Init(Core.Qdk.Builder qdkBuilder)
    {
        qdkBuilder.SetFactory<AuthenticationFlowSettings>(static _ => new AuthenticationFlowSettings.Builder(
            new V2.Impl.AuthenticationFlowCallbacksNoOp(), new AuthenticationFlowCallbacksNoOp()).Build());
        qdkBuilder.SetFactory<AccountStoreBase>(static container => new AccountStorePreferences(
            container.Get<PreferencesBase>(), container.Get<QdkSettings>().AppId));
        qdkBuilder.SetFactory<SingularSsoTokenStoreBase>(static container =>
            new SingularSsoTokenStoreWrappingMultiple(container.Get<SsoTokenStoreBase>()));
        qdkBuilder.SetFactory<SsoTokenStoreFactoryBase>(static _ => new SsoTokenStoreFactory());
        qdkBuilder.SetFactory<SsoTokenStoreBase>(static container => container.Get<SsoTokenStoreFactoryBase>().CreateTokenStore(
            container.Get<PreferencesBase>(), container.Get<QdkSettings>().AppId, container.Get<AuthenticationFlowSettings>().DisableSso));
        qdkBuilder.SetFactory<AuthenticationFlowTrackingBase>(static container =>
            new AuthenticationFlowTracking(container.Get<TrackServiceBase>()));
        qdkBuilder.Set(new LoginChannels());
        RegisterFlows(qdkBuilder);
    }

    private static void RegisterFlows(Core.Qdk.Builder qdkBuilder)
    {
        qdkBuilder.SetFactory(static container => new AuthenticationFlow(
            container.Get<AuthenticationFlowSettings>(),
            container.Get<AccountStoreBase>(),
            container.Get<SingularSsoTokenStoreBase>(),
            container.Get<AuthenticationFlowTrackingBase>(),
            container.Get<IdentityServiceBase>(),
            container.Get<MessagingServiceBase>(),
            container.Get<ServiceClientBase>(),
            container.Get<LoginChannels>()));
        qdkBuilder.SetFactory(static container => new V2.Impl.AuthenticationFlow(
            container.Get<AuthenticationFlowSettings>(),
            container.Get<AccountStoreBase>(),
            container.Get<SingularSsoTokenStoreBase>(),
            container.Get<AuthenticationFlowTrackingBase>(),
            container.Get<IdentityServiceBase>(),
            container.Get<MessagingServiceBase>(),
            container.Get<ServiceClientBase>(),
            container.Get<LoginChannels>()));
        qdkBuilder.SetFactory<AuthenticationFlowBase>(static container => container.Get<AuthenticationFlow>());
        qdkBuilder.SetFactory<V2.AuthenticationFlowBase>(static container => container.Get<V2.Impl.AuthenticationFlow>());
        qdkBuilder.SetFactory<MigrationFlowBase>(static container => new MigrationFlow(
            container.Get<AuthenticationFlowSettings>(),
            container.Get<IdentityServiceBase>(),
            securityChallengeResolver: container.Get<AuthenticationFlow>(),
            authenticationStore: container.Get<AuthenticationFlow>()));
        qdkBuilder.SetFactory<V2.MigrationFlowBase>(static container => new V2.Impl.MigrationFlow(
            container.Get<AuthenticationFlowSettings>(),
            container.Get<IdentityServiceBase>(),
            securityChallengeResolver: container.Get<V2.Impl.AuthenticationFlow>(),
            authenticationStore: container.Get<V2.Impl.AuthenticationFlow>()));
    }
}
