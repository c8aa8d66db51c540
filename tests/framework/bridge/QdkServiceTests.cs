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
    private readonly ConsoleLines _console = new();

    /// <summary>The first to use the log must be the main thread, and not one that an earlier test has left running.</summary>
    public QdkServiceTests() => _ = Log<QdkServiceTests>.Instance;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheGamesContainerHoldsTheRealClients()
    {
        var service = Start();
        var container = service.Qdk!;
        Assert.IsType<NexoWebClient>(container.Get<WebClientBase>());
        Assert.IsType<Translator>(container.Get<TranslatorBase>());
        var settings = container.Get<ServiceClientBase>().Settings!;
        Assert.Equal(
            ("5120347", "https://api-global.quenza.example/", 30), (settings.QuenzaAppId, settings.QuenzaServiceUrl, settings.ServiceTimeoutTimeSpan.TotalSeconds));
        Assert.Equal([AuthenticationMethod.Facebook], container.Get<LoginChannels>().Select(static channel => channel.AuthenticationMethod));
        Assert.Same(service, container.Get<IQdkService>());
        Assert.Same(ServiceLocator.Instance.GetService<IUserService>(), container.Get<IUserService>());
    }

    [Fact]
    public void ThePublisherFollowsFramesPausesAndTheEnd()
    {
        var seen = new List<string>();
        Configure(builder => builder.AddDecorator<IApplicationLifecycleConsumer>((_, life) =>
        {
            life.Started += () => seen.Add("started");
            life.Paused += paused => seen.Add(paused ? "paused" : "resumed");
            life.Stopped += () => seen.Add("stopped");
            life.AddUpdateHandler(seconds => seen.Add($"{seconds:F2}"));
            return life;
        }));
        Start();
        _host.FrameDuration = 0.25;
        _host.RunFrames();
        _host.PauseFor(TimeSpan.FromSeconds(1));
        Assert.Equal(["started", "0.25", "paused", "resumed"], seen.Distinct());

        GameLoop.Quit();
        Assert.Equal("stopped", seen[^1]);
    }

    /// <summary>A window is seen behind another one too.</summary>
    [Theory]
    [InlineData("the start")]
    [InlineData("a sleep of the machine")]
    [InlineData("the way back of all windows")]
    [InlineData("an advertisement")]
    public void WhileAnotherProgramIsUsedThePublisherCountsNoTimeAsPlayed(string before)
    {
        var isPlayed = true;
        Configure(builder => builder.AddDecorator<IApplicationLifecycleConsumer>((_, life) =>
        {
            life.Paused += paused => isPlayed = !paused;
            return life;
        }));
        if (before == "the start")
        {
            GameLoop.SetFocus(false);
            Start();
        }
        else
        {
            Start();
            var overlay = before == "an advertisement" ? Overlay.Show(static _ => SceneObject.Create("advertisement")) : null;
            _host.RunFrames(2);
            GameLoop.SetFocus(false);
            switch (before)
            {
                case "a sleep of the machine":
                    GameLoop.ApplyMissedPause(_host.Now);
                    break;
                case "the way back of all windows":
                    _host.PauseFor(TimeSpan.FromMinutes(1));
                    break;
            }

            overlay?.Close();
        }

        Assert.False(isPlayed);
        GameLoop.SetFocus(true);
        Assert.True(isPlayed);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NobodyLearnsTheAdvertisingIdOfAPlayerWhomTheAgeGateHolds(bool isAmazon)
    {
        PlatformServices.Phone.Profile = isAmazon ? PhoneProfile.AmazonTablet : PhoneProfile.Tablet;
        var gate = new GrownUps { IsHeld = true };
        ServiceUtils.LoadMissingServices((typeof(IComplianceService), () => gate));
        var device = Start().Qdk!.Get<DeviceInfoBase>();
        _host.Run(1);
        Assert.DoesNotContain(PlatformServices.AdvertisingId.Value, AdvertisingIds());
        gate.Pass();
        Assert.Contains(PlatformServices.AdvertisingId.Value, AdvertisingIds());

        string[] AdvertisingIds() => [device.GoogleAdvertisingId, device.AmazonAdvertisingId];
    }

    [Fact]
    public void OnlyWhatIsWrongReachesTheConsoleOfAPlayer()
    {
        Start();
        Log<QdkServiceTests>.Info("moo");
        Log<QdkServiceTests>.Warn("baa");
        Assert.DoesNotContain(_console.All, static line => line.Contains("moo"));
        Assert.Contains(_console.All, static line => line.Contains("baa"));
    }

    [Fact]
    public void AFailingPackageKeepsNobodyFromTheStudiosServices()
    {
        Configure(static builder => builder.SetFactory<Quenza.Core.QdkSettings>(static _ => throw new InvalidOperationException("The barn door is stuck.")));
        Assert.Null(Start().Qdk);
        Assert.True(ServiceLocator.Instance.HasService<IQidService>());
        Assert.Contains(_console.All, static line => line.Contains("The barn door is stuck."));
    }

    [Fact]
    public void AGamesFailingWordAboutTheContainerIsPassedOver()
    {
        Configure(static _ => throw new InvalidOperationException("The barn door is stuck."));
        Assert.NotNull(Start().Qdk);
        Assert.Contains(_console.All, static line => line.Contains("Client QDK configuration has failed with an exception: The barn door is stuck."));
    }

    [Theory]
    [InlineData(" ", false)]
    [InlineData(" 7 ", true)]
    [InlineData(null, true)]
    public void TheGameNeedsAnIdAtThePublisher(string? appId, bool starts)
    {
        if (appId == null)
        {
            ContextBuilder.Create().BeginContext("AdsContext").PutData("QADEAppId", "7");
        }

        Load(appId);
        Assert.Equal(starts, ServiceLocator.Instance.HasService<IQdkService>());
        Assert.Equal(!starts, _console.All.Exists(static line => line.Contains("[60400002] QdkServiceInternal")));
        Assert.Equal(starts ? "7" : null, starts ? ServiceLocator.Instance.GetService<IQdkService>().Qdk!.Get<Quenza.Core.QdkSettings>().AppId : null);
    }

    private static void Configure(Action<Quenza.Core.Qdk.Builder> change) => ContextBuilder.Create().BeginContext(QdkServiceConsts.Context.Name)
        .PutData(QdkServiceConsts.Context.KeyQdkConfigureCallback, new Callback(change));

    internal static IQdkService Start()
    {
        Load("5120347");
        return ServiceLocator.Instance.GetService<IQdkService>();
    }

    private static void Load(string? appId)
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

    private sealed class Callback(Action<Quenza.Core.Qdk.Builder> change) : IQdkConfigurationCallback
    {
        public void Configure(Quenza.Core.Qdk.Builder builder) => change(builder);
    }
}
