using Framework.Tests.Analytics;
using Nexo;
using Outside;
using Outside.Phone;
using Quenza.Authentication;
using Quenza.Content.QLocalization;
using Quenza.Core.Net;
using Quenza.Core.Platform;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using Xunit;
using Assert = Xunit.Assert;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Bridge;

public sealed class QdkServiceTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly ConsoleLog _console = new();

    /// <summary>Uses the log on the main thread first, before a thread that an earlier test has left running can use it.</summary>
    public QdkServiceTests() => _ = Log<QdkServiceTests>.Instance;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheContainerHoldsTheRealClients()
    {
        var service = StartService();
        var container = service.Qdk!;
        Assert.IsType<NexoWebClient>(container.Get<WebClientBase>());
        Assert.IsType<Translator>(container.Get<TranslatorBase>());
        var settings = container.Get<ServiceClientBase>().Settings!;
        Assert.Equal("5120347", settings.QuenzaAppId);
        Assert.Equal("https://api-global.quenza.example/", settings.QuenzaServiceUrl);
        Assert.Equal(30, settings.ServiceTimeoutTimeSpan.TotalSeconds);
        Assert.Equal(
            [AuthenticationMethod.Facebook], container.Get<LoginChannels>().Select(static channel => channel.AuthenticationMethod));
        Assert.Same(service, container.Get<IQdkService>());
        Assert.Same(ServiceLocator.Instance.GetService<IUserService>(), container.Get<IUserService>());
    }

    [Fact]
    public void ThePublisherReceivesLifecycleEvents()
    {
        var events = new List<string>();
        ConfigureQdk(builder => builder.AddDecorator<IApplicationLifecycleConsumer>((_, lifecycle) =>
        {
            lifecycle.Started += () => events.Add("started");
            lifecycle.Paused += paused => events.Add(paused ? "paused" : "resumed");
            lifecycle.Stopped += () => events.Add("stopped");
            lifecycle.AddUpdateHandler(seconds => events.Add($"{seconds:F2}"));
            return lifecycle;
        }));
        StartService();
        _host.FrameDuration = 0.25;
        _host.RunFrames();
        _host.PauseFor(TimeSpan.FromSeconds(1));
        Assert.Equal(["started", "0.25", "paused", "resumed"], events.Distinct());

        GameLoop.Quit();
        Assert.Equal("stopped", events[^1]);
    }

    /// <summary>Time does not count as played while the window has no focus, even if the window is still visible.</summary>
    [Theory]
    [InlineData("after the start")]
    [InlineData("after the machine slept")]
    [InlineData("after all windows were minimised")]
    [InlineData("after an advertisement")]
    public void TimeInTheBackgroundIsNotCountedAsPlayed(string situation)
    {
        var isPlayed = true;
        ConfigureQdk(builder => builder.AddDecorator<IApplicationLifecycleConsumer>((_, lifecycle) =>
        {
            lifecycle.Paused += paused => isPlayed = !paused;
            return lifecycle;
        }));
        if (situation == "after the start")
        {
            GameLoop.SetFocus(hasFocus: false);
            StartService();
        }
        else
        {
            StartService();
            var overlay = situation == "after an advertisement" ? Overlay.Show(static _ => SceneObject.Create("advertisement")) : null;
            _host.RunFrames(2);
            GameLoop.SetFocus(hasFocus: false);
            switch (situation)
            {
                case "after the machine slept":
                    GameLoop.ApplyMissedPause(_host.Now);
                    break;
                case "after all windows were minimised":
                    _host.PauseFor(TimeSpan.FromMinutes(1));
                    break;
            }

            overlay?.Close();
        }

        Assert.False(isPlayed);
        GameLoop.SetFocus(hasFocus: true);
        Assert.True(isPlayed);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheAdvertisingIdIsHiddenUntilTheAgeGateIsPassed(bool isAmazon)
    {
        PlatformServices.Phone.Profile = isAmazon ? PhoneProfile.AmazonTablet : PhoneProfile.Tablet;
        var complianceService = new FakeComplianceService { IsBlockedByAgeGate = true };
        ServiceUtils.LoadMissingServices((typeof(IComplianceService), () => complianceService));
        var device = StartService().Qdk!.Get<DeviceInfoBase>();
        _host.Run(1);
        Assert.DoesNotContain(PlatformServices.AdvertisingId.Value, GetAdvertisingIds());
        complianceService.PassAgeGate();
        Assert.Contains(PlatformServices.AdvertisingId.Value, GetAdvertisingIds());

        string[] GetAdvertisingIds() => [device.GoogleAdvertisingId, device.AmazonAdvertisingId];
    }

    [Fact]
    public void OnlyWarningsAndErrorsReachTheConsole()
    {
        StartService();
        Log<QdkServiceTests>.Info("moo");
        Log<QdkServiceTests>.Warn("baa");
        Assert.DoesNotContain(_console.Lines, static line => line.Contains("moo"));
        Assert.Contains(_console.Lines, static line => line.Contains("baa"));
    }

    [Fact]
    public void AFailingPackageDoesNotStopTheStudiosServices()
    {
        ConfigureQdk(static builder => builder.SetFactory<Quenza.Core.QdkSettings>(static _ => throw new InvalidOperationException("The barn door is stuck.")));
        Assert.Null(StartService().Qdk);
        Assert.True(ServiceLocator.Instance.HasService<IQidService>());
        Assert.Contains(_console.Lines, static line => line.Contains("The barn door is stuck."));
    }

    [Fact]
    public void AFailingConfigurationCallbackIsIgnored()
    {
        ConfigureQdk(static _ => throw new InvalidOperationException("The barn door is stuck."));
        Assert.NotNull(StartService().Qdk);
        Assert.Contains(
            _console.Lines, static line => line.Contains("Client QDK configuration has failed with an exception: The barn door is stuck."));
    }

    [Theory]
    [InlineData(" ", false)]
    [InlineData(" 7 ", true)]
    [InlineData(null, true)]
    public void TheServiceNeedsAnAppId(string? appId, bool starts)
    {
        if (appId == null)
        {
            ContextBuilder.Create().BeginContext("AdsContext").PutData("QADEAppId", "7");
        }

        LoadServices(appId);
        Assert.Equal(starts, ServiceLocator.Instance.HasService<IQdkService>());
        Assert.Equal(!starts, _console.Contains("[60400002] QdkServiceInternal"));
        Assert.Equal(
            starts ? "7" : null,
            starts ? ServiceLocator.Instance.GetService<IQdkService>().Qdk!.Get<Quenza.Core.QdkSettings>().AppId : null);
    }

    private static void ConfigureQdk(Action<Quenza.Core.Qdk.Builder> configure) => ContextBuilder.Create().BeginContext(
        QdkServiceConsts.Context.Name)
        .PutData(QdkServiceConsts.Context.KeyQdkConfigureCallback, new ConfigurationCallback(configure));

    internal static IQdkService StartService()
    {
        LoadServices("5120347");
        return ServiceLocator.Instance.GetService<IQdkService>();
    }

    private static void LoadServices(string? appId)
    {
        if (appId != null)
        {
            ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", appId);
        }

        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()),
            (typeof(IQdkService), static () => new QdkService()));
    }

    private sealed class ConfigurationCallback(Action<Quenza.Core.Qdk.Builder> configure) : IQdkConfigurationCallback
    {
        public void Configure(Quenza.Core.Qdk.Builder builder) => configure(builder);
    }
}
