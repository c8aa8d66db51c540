/*
 * Starts the real SDK integration on a headless host and checks what passes between the game and
 * the SDK. Settings and an optional configuration callback travel through the shared context, so a
 * test has to fill it before StartService or LoadServices creates the services. Lifecycle tests
 * use that callback to attach listeners to the SDK's lifecycle object and then move the host
 * through frames, pauses and changes of focus. Other tests let a part of the startup fail and
 * check which services remain available.
 */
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
using Vrelworks.Framework.Core.Exceptions;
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

/// <summary>Tests how the studio's framework starts and controls the publisher's SDK, which is called QDK.</summary>
public sealed class QdkServiceTests : IDisposable
{
    private const string AppId = "5120347";

    private readonly HeadlessHost _host = new();
    /// <summary>
    /// The console is captured from the beginning of each test, so messages logged during the
    /// startup can be checked too.
    /// </summary>
    private readonly ConsoleLog _console = new();

    /// <summary>
    /// These are the ways in which the game can be paused and resumed while its window has no
    /// focus.
    /// </summary>
    public enum PauseReason
    {
        MachineSlept,
        WindowsMinimized,
        AdvertisementShown,
    }

    /// <summary>Uses the log on the main thread first, before a thread that an earlier test has left running can use it.</summary>
    public QdkServiceTests() => _ = Log<QdkServiceTests>.Instance;

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheContainerProvidesTheServicesAndSettingsOfTheGame()
    {
        var qdkService = StartService();
        var container = qdkService.Qdk!;
        Assert.IsType<NexoWebClient>(container.Get<WebClientBase>());
        Assert.IsType<Translator>(container.Get<TranslatorBase>());
        var settings = container.Get<ServiceClientBase>().Settings!;
        // The ID comes from the context entry that LoadServices writes, so this checks its whole
        // way into the SDK's client.
        Assert.Equal(AppId, settings.QuenzaAppId);
        Assert.Equal("https://api-global.quenza.example/", settings.QuenzaServiceUrl);
        Assert.Equal(30, settings.ServiceTimeoutTimeSpan.TotalSeconds);
        Assert.Equal(
            [AuthenticationMethod.Facebook], container.Get<LoginChannels>().Select(static channel => channel.AuthenticationMethod));
        // The container must hand out the instances of the service locator. Second instances would
        // have a state of their own.
        Assert.Same(qdkService, container.Get<IQdkService>());
        Assert.Same(ServiceLocator.Instance.GetService<IUserService>(), container.Get<IUserService>());
    }

    [Fact]
    public void ThePublisherReceivesLifecycleEvents()
    {
        var events = new List<string>();
        // The decorator only attaches listeners and returns the lifecycle object unchanged. It has
        // to be configured before the start, or the "started" event would be missed.
        ConfigureQdk(builder => builder.AddDecorator<IApplicationLifecycleConsumer>((_, lifecycle) =>
        {
            lifecycle.Started += () => events.Add("started");
            lifecycle.Paused += isPaused => events.Add(isPaused ? "paused" : "resumed");
            lifecycle.Stopped += () => events.Add("stopped");
            lifecycle.AddUpdateHandler(seconds => events.Add($"updated after {seconds:F2} seconds"));
            return lifecycle;
        }));
        StartService();
        // The fixed duration makes the text of the update predictable: "updated after 0.25
        // seconds".
        _host.FrameDuration = 0.25;
        _host.RunFrames();
        _host.PauseFor(TimeSpan.FromSeconds(1));
        // Updates may occur in several frames, so Distinct reduces them to the first one and
        // leaves the order of the events to compare.
        Assert.Equal(["started", "updated after 0.25 seconds", "paused", "resumed"], events.Distinct());

        // Quitting comes after the comparison above, because "stopped" is expected as the very
        // last event.
        GameLoop.Quit();
        Assert.Equal("stopped", events[^1]);
    }

    /// <summary>Time does not count as played while the window has no focus, even if the window is still visible.</summary>
    [Fact]
    public void AGameThatStartsInTheBackgroundIsNotPlayed()
    {
        // The focus is already gone before the SDK starts, so the action that would remove it has
        // nothing left to do.
        GameLoop.SetFocus(hasFocus: false);
        AssertIsPlayedOnlyWithFocus(static () => { });
    }

    [Theory]
    [InlineData(PauseReason.MachineSlept)]
    [InlineData(PauseReason.WindowsMinimized)]
    [InlineData(PauseReason.AdvertisementShown)]
    public void AGameThatResumesInTheBackgroundIsNotPlayed(PauseReason pauseReason) => AssertIsPlayedOnlyWithFocus(() =>
    {
        // The advertisement opens before the focus is lost, so that the game is already paused by
        // it when the window goes to the background.
        var advertisement = pauseReason == PauseReason.AdvertisementShown
            ? Overlay.Show(static _ => SceneObject.Create("advertisement"))
            : null;
        _host.RunFrames(2);
        GameLoop.SetFocus(hasFocus: false);
        switch (pauseReason)
        {
            case PauseReason.MachineSlept:
                // This handles the pause afterwards, as when the machine slept and no event
                // announced it.
                GameLoop.ApplyMissedPause(_host.Now);
                break;
            case PauseReason.WindowsMinimized:
                _host.PauseFor(TimeSpan.FromMinutes(1));
                break;
        }

        // Closing the advertisement ends its pause, but the game must still count as paused
        // because the window has no focus.
        advertisement?.Close();
    });

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheAdvertisingIdIsHiddenUntilTheAgeGateIsPassed(bool isAmazonTablet)
    {
        PlatformServices.Phone.Profile = isAmazonTablet ? PhoneProfile.AmazonTablet : PhoneProfile.Tablet;
        var complianceService = new FakeComplianceService { IsBlockedByAgeGate = true };
        // The compliance service is registered before the SDK starts, so the age gate is already
        // closed when the SDK first asks for the ID.
        ServiceUtils.LoadMissingServices((typeof(IComplianceService), () => complianceService));
        var device = StartService().Qdk!.Get<DeviceInfoBase>();
        // Some time has to pass, so that an ID which wrongly ignored the age gate would have a
        // chance to appear.
        _host.Run(1);
        Assert.DoesNotContain(PlatformServices.AdvertisingId.Value, GetAdvertisingIds());

        complianceService.PassAgeGate();
        Assert.Contains(PlatformServices.AdvertisingId.Value, GetAdvertisingIds());

        // Both properties are read again at each call. Checking them together covers either kind
        // of tablet, whichever property holds the ID.
        string[] GetAdvertisingIds() => [device.GoogleAdvertisingId, device.AmazonAdvertisingId];
    }

    [Fact]
    public void OnlyWarningsAndErrorsReachTheConsole()
    {
        StartService();
        Log<QdkServiceTests>.Info("An information.");
        Log<QdkServiceTests>.Warn("A warning.");
        Assert.False(_console.Contains("An information."));
        Assert.True(_console.Contains("A warning."));
    }

    [Fact]
    public void AFailingPackageDoesNotStopTheStudiosServices()
    {
        // The exception occurs while the SDK is being built, so there is no SDK afterwards. The
        // service itself and the ID service must still exist.
        ConfigureQdk(static builder => builder.SetFactory<Quenza.Core.QdkSettings>(
            static _ => throw new InvalidOperationException("The barn door is stuck.")));
        Assert.Null(StartService().Qdk);
        Assert.True(ServiceLocator.Instance.HasService<IQidService>());
        Assert.True(_console.Contains("The barn door is stuck."));
    }

    [Fact]
    public void AFailingConfigurationCallbackIsIgnored()
    {
        // Here the callback itself fails, not a factory that it registers. The SDK is therefore
        // still built, just without the game's changes.
        ConfigureQdk(static _ => throw new InvalidOperationException("The barn door is stuck."));
        Assert.NotNull(StartService().Qdk);
        Assert.True(_console.Contains("Client QDK configuration has failed with an exception: The barn door is stuck."));
    }

    [Fact]
    public void SpacesAroundTheAppIdAreIgnored()
    {
        LoadServices(appId: " 7 ");
        Assert.Equal("7", GetAppIdOfSdk());
    }

    [Fact]
    public void TheAppIdCanComeFromTheAdvertisingSettings()
    {
        // LoadServices writes no ID when it receives null, so the value from the advertising
        // settings is the only one available.
        ContextBuilder.Create().BeginContext("AdsContext").PutData("QADEAppId", "7");
        LoadServices(appId: null);
        Assert.Equal("7", GetAppIdOfSdk());
    }

    [Fact]
    public void TheServiceDoesNotStartWithABlankAppId()
    {
        // StartService would ask for the service right away, so this test calls LoadServices and
        // then checks that the service is missing.
        LoadServices(appId: " ");
        Assert.False(ServiceLocator.Instance.HasService<IQdkService>());
        Assert.True(_console.Contains($"[{VXCoreErrors.ServiceParametersAreNotSetInContext}] QdkServiceInternal"));
    }

    private static string? GetAppIdOfSdk() =>
        ServiceLocator.Instance.GetService<IQdkService>().Qdk!.Get<Quenza.Core.QdkSettings>().AppId;

    /// <summary>
    /// Starts the SDK and runs an action that takes the focus from the window. Checks that the game counts as played only after the window
    /// has the focus again.
    /// </summary>
    private void AssertIsPlayedOnlyWithFocus(Action loseFocus)
    {
        // The value starts as true, so the first assertion succeeds only if a pause was really
        // reported to the listener.
        var isPlayed = true;
        ConfigureQdk(builder => builder.AddDecorator<IApplicationLifecycleConsumer>((_, lifecycle) =>
        {
            lifecycle.Paused += isPaused => isPlayed = !isPaused;
            return lifecycle;
        }));
        StartService();
        // The action may pause and resume the game several times. Only the last reported state
        // counts for the assertion.
        loseFocus();
        Assert.False(isPlayed);

        GameLoop.SetFocus(hasFocus: true);
        Assert.True(isPlayed);
    }

    /// <summary>
    /// The callback is only stored here and runs when the SDK is built, so this must be called
    /// before the services are loaded.
    /// </summary>
    private static void ConfigureQdk(Action<Quenza.Core.Qdk.Builder> configure) => ContextBuilder.Create().BeginContext(
        QdkServiceConsts.Context.Name)
        .PutData(QdkServiceConsts.Context.KeyQdkConfigureCallback, new ConfigurationCallback(configure));

    internal static IQdkService StartService()
    {
        LoadServices(AppId);
        return ServiceLocator.Instance.GetService<IQdkService>();
    }

    private static void LoadServices(string? appId)
    {
        // Null leaves the context without an ID, while a blank text is written as it is. The tests
        // for a missing and a blank ID depend on this difference.
        if (appId != null)
        {
            ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", appId);
        }

        ServiceUtils.LoadMissingServices(
            (typeof(IPersistencyService), static () => new PersistencyService([new PlayerPrefsAdapter()])),
            (typeof(IUserService), static () => new UserService()),
            (typeof(IQdkService), static () => new QdkService()));
    }

    /// <summary>
    /// Adapts a delegate to the interface that the SDK service expects, so each test can write its
    /// configuration inline.
    /// </summary>
    private sealed class ConfigurationCallback(Action<Quenza.Core.Qdk.Builder> configure) : IQdkConfigurationCallback
    {
        public void Configure(Quenza.Core.Qdk.Builder builder) => configure(builder);
    }
}
