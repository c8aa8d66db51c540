using System.Globalization;
using Quenza.Authentication;
using Quenza.Authentication.Facebook;
using Quenza.Authentication.SignInWithApple;
using Quenza.Content.QLocalization;
using Quenza.Core;
using Quenza.Core.Net.Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.Platform;
using Quenza.Core.Util;
using Quenza.Qdk.Dodarido.Dedididaza.Impl;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity.Impl;
using Quenza.Qdk.Services.Messaging;
using Quenza.Qdk.Services.Pallix;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;
using Vrelworks.Framework.Core.Providers;
using Vrelworks.Framework.Services.Facebook;
using Vrelworks.Framework.Services.Persistence;
using AuthenticationFlowCallbacksBase = Quenza.Authentication.V2.AuthenticationFlowCallbacksBase;

namespace Vrelworks.Framework.Services.Qdk;

/// <content>
/// Configures the SDK's dependency container. The order matters: later registrations replace earlier ones of the same type.
/// </content>
internal sealed partial class QdkServiceInternal
{
    private static readonly TimeSpan ServiceTimeout = TimeSpan.FromSeconds(30);

    private void RegisterServices(Quenza.Core.Qdk.Builder builder)
    {
        builder.SetFactory(static _ => QuenzaServicesEnvironment.GlobalAccelerator);
        builder.SetFactory(_ => _persistencyService);
        builder.SetFactory(_ => _context);
        builder.SetFactory(_ => _qIdentityService);
        builder.SetFactory(_ => _userService);
        builder.SetFactory(_ => _parent);
        builder.SetFactory<IPathProvider>(static _ => new NexoPathProvider());
        builder.Register<QdkDependencyAuthentication>();
        builder.Register<QdkDependencyCoreNetNexo>();
        builder.Register<QdkDependencyCoreUtilNexo>();
        builder.Register<QdkDependencyAuthenticationSignInWithAppleNexo>();
        builder.Set(new LoginChannelFacebookSettings(Secrets.Get("facebook-app-id"), null, null, Secrets.Get("facebook-client-token")));
        builder.Register<QdkDependencyAuthenticationFacebookNexo>();
        builder.AddDecorator<FacebookWrapperBase>(static (container, wrapper) => new VFacebookWrapperNexo(
            wrapper, container.Get<IPersistencyService>(), container.Get<DeviceInfoBase>()));
        builder.SetFactory(static container => (VFacebookWrapperNexo)container.Get<FacebookWrapperBase>());
        builder.Register<QdkDependencyCorePlatform>();
        builder.AddDecorator<DeviceInfoBase>(static (_, device) => new AgeGatedDeviceInfo(device));
        builder.Register<QdkDependencyServicesCommon>();
        builder.Register<QdkDependencyServicesPallix>();
        builder.SetFactory(CreateServicesSettings);
        builder.SetFactory(CreateSignInSettings);

        builder.Register<QdkDependencyContentLocalization>();
        builder.SetFactory(CreateTranslatorSettings);
        builder.Register<QdkDependencyServicesIdentity>();
        builder.Register<QdkDependencyServicesMessaging>();
        builder.Register<QdkDependencyServicesCompliance>();
    }

    private static ServicesSettings CreateServicesSettings(Quenza.Core.Qdk.Initializer container) => new ServicesSettings.Builder
    {
        QuenzaAppId = container.Get<QdkSettings>().AppId,
        ThreadDispatcher = container.Get<ThreadDispatcherBase>(),
        QuenzaServicesEnvironment = QuenzaServicesEnvironment.GlobalAccelerator,
        ServiceTimeoutTimeSpan = ServiceTimeout,
    }.Build();

    private AuthenticationFlowSettings CreateSignInSettings(Quenza.Core.Qdk.Initializer container)
    {
        var device = container.Get<DeviceInfoBase>();
        return new AuthenticationFlowSettings.Builder(GetSignInCallbacks())
        {
            DisableSso = true,
            CustomAttributes = new Dictionary<string, string>
            {
                ["request.client.appversion"] = ApplicationInfo.Version,
                ["request.client.client_id"] = ((int)device.ClientId).ToString(CultureInfo.InvariantCulture),
                ["request.client.platform"] = device.Platform.ToString(),
            },
        }.Build();
    }

    /// <summary>Returns the game's sign-in dialogs, or a default implementation if the game has none.</summary>
    private AuthenticationFlowCallbacksBase GetSignInCallbacks()
    {
        if (_context!.TryGet<AuthenticationFlowCallbacksBase>(
            QIdentityServiceConsts.Context.Name,
            QIdentityServiceConsts.Context.KeyAuthenticationFlowCallback,
            out var callbacks,
            out var reason))
        {
            return callbacks;
        }

        _logger.Warn("Cannot get AuthenticationFlowCallbacksBase from Context: " + reason);
        return new AuthenticationFlowCallback();
    }

    private static TranslatorSettings CreateTranslatorSettings(Quenza.Core.Qdk.Initializer container) => new TranslatorSettings.Builder(
        container.Get<LocalizationSettings>(), container.Get<LocaleSelectorBase>(), NexoQLocAssetLoader.FindResource).Build();

    private Quenza.Core.Qdk BuildSdk()
    {
        _logger.Debug("Initializing QDK...");
        var builder = new Quenza.Core.Qdk.Builder(new QdkSettings(_quenzaAppId, ApplicationInfo.Version));
        RegisterServices(builder);
        try
        {
            _qdkConfigurationCallback?.Configure(builder);
        }
        catch (Exception e)
        {
            _logger.Error("Client QDK configuration has failed with an exception: " + e.Message, e);
        }

        var container = builder.Build(validateDependencyUnions: true);
        container.Get<ServiceClientBase>().Ready += static (_, _) => URApiAdapter.Shared.FlushInMemoryCache();
        _logger.Debug("Initialization of QDK completed.");
        return container;
    }
}
