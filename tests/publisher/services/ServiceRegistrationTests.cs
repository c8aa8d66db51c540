/*
 * Checks what the dependency container hands out once the common services module is registered:
 * the client with its settings, the login provider that works on that client, and the identity
 * service. Each test builds its own container through BuildContainer, passes further registrations
 * as a callback and disposes the container when it ends.
 */
using Publisher.Tests.Kernel;
using Quenza.Core;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Identity.Impl;
using Xunit;

namespace Publisher.Tests.Services;

public class ServiceRegistrationTests : PublisherTestBase
{
    private const string AppId = "5";

    [Fact]
    public void TheContainerProvidesAClientForTheApp()
    {
        using var container = BuildContainer(static _ => { });
        var settings = container.Get<ServiceClientBase>().Settings!;
        Assert.Equal(AppId, settings.QuenzaAppId);
        Assert.Equal("https://api.quenza.example/", settings.QuenzaServiceUrl);
        Assert.Equal(10, settings.ServiceTimeoutTimeSpan.TotalSeconds);
        Assert.Equal(512u, settings.MinimumCompressionLength);
        // Compares references, so an equal but separate dispatcher would fail here.
        Assert.Same(container.Get<ThreadDispatcherBase>(), settings.ThreadDispatcher);
    }

    [Fact]
    public void TheLoginProviderUsesTheClientOfTheContainer()
    {
        using var container = BuildContainer(static _ => { });
        var services = container.Get<ServiceClientBase>();
        // Without a session to remove, Logout would leave Session null anyway and the last
        // assertion would prove nothing.
        services.SetSession(new ServiceSession(password: null, new Qid(1), Snid.Email, new Snuid("x")));
        container.Get<JwtLoginProviderBase>().Logout();
        Assert.Null(services.Session);
    }

    /// <summary>The portable web client cannot connect to the Internet.</summary>
    [Fact]
    public void WithoutTheEngineEveryRequestFails()
    {
        using var container = BuildContainer(static _ => { });
        var response = container.Get<ServiceClientBase>().RequestString("a", WebMethod.Get).Result;
        Assert.True(ServiceUtils.IsNetworkConnectionProblemOrInternetIsUnreachable(response.ErrorInfo));
    }

    [Fact]
    public void TheEnvironmentDeterminesTheServiceUrl()
    {
        // The factory supplies the environment from which the settings derive their URL. The host
        // becomes api-global instead of the api host that the first test sees without this
        // factory.
        using var container = BuildContainer(static builder => builder.SetFactory(static _ => QuenzaServicesEnvironment.GlobalAccelerator));
        Assert.Equal("https://api-global.quenza.example/", container.Get<ServicesSettings>().QuenzaServiceUrl);
    }

    [Fact]
    public void TheContainerProvidesTheIdentityService()
    {
        using var container = BuildContainer(static builder => builder.Register<QdkDependencyServicesIdentity>());
        Assert.IsType<IdentityService>(container.Get<IdentityServiceBase>());
    }

    private static Qdk BuildContainer(Action<Qdk.Builder> configure)
    {
        // The callback runs after the common module is registered and before Build, so a test can
        // add to the registrations or set a factory while the builder still accepts changes.
        var builder = new Qdk.Builder(new QdkSettings(AppId, "1.0"));
        builder.Register<QdkDependencyServicesCommon>();
        configure(builder);
        return builder.Build(validateDependencyUnions: true);
    }
}
