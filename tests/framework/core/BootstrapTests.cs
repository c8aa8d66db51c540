using System.Globalization;
using Framework.Tests.Analytics;
using Framework.Tests.Bridge;
using Framework.Tests.Compliance;
using Nexo;
using Outside;
using Outside.Identifiers;
using Outside.Phone;
using Quenza.Core.QLogger;
using Vrelworks.Framework.Core.App;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.EventSystem;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.CrashReporter;
using Vrelworks.Framework.Services.Persistence;
using Xunit;

namespace Framework.Tests;

public sealed class BootstrapTests : IDisposable
{
    private const int SdkNotConfiguredProperlyToRun = 60400005;
    private readonly HeadlessHost _host = new();
    private readonly List<string> _events = [];

    public BootstrapTests()
    {
        // The player has played before and has no network connection.
        Preferences.SetInt("data_policy_terms_of_services_status", 1);
        Reachability.IsDisconnected = true;
        VXApp.OnInitCompleted += (_, _) => _events.Add("completed");
        VXApp.OnInitFailed += reason => _events.Add("failed: " + reason);
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void TheTiersAreLoadedAfterTheirSignals()
    {
        VXApp.Init(CreateConfig(new GameSettings()));
        Assert.True(ServiceLocator.Instance.HasService<IPersistencyService>());
        Assert.False(ServiceLocator.Instance.HasService<IAnalyticsService>());

        _host.Run(0.5);
        Assert.Equal(["boot flow", "completed"], _events);
        Assert.True(VXApp.Initialized);
        Assert.Equal("orchadoa", VXApp.AppId);
        Assert.Equal(Mode.Production, VXApp.RunMode);
        Assert.True(VXApp.IsFirstInstallSession());
        Assert.True(EngineAnalytics.IsInitialized);
    }

    [Fact]
    public void PublisherLogsFromAnyThreadAreWritten()
    {
        var console = new ConsoleLog();
        VXApp.Init(CreateConfig(new GameSettings()));
        var logTask = Task.Factory.StartNew(
            static () => Log<BootstrapTests>.Warn("moo"), CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default);
        logTask.Wait();
        _host.RunFrames();
        Assert.Contains(console.Lines, static line => line.EndsWith("WARN: moo", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(null, true, false)]
    [InlineData(TrackingPermissionStatus.Restricted, true, true)]
    [InlineData(TrackingPermissionStatus.Denied, false, false)]
    public void EngineStatisticsFollowTheTrackingAuthorization(TrackingPermissionStatus? status, bool isEnabled, bool isLimited)
    {
        if (status != null)
        {
            PlatformServices.TrackingPermission.IsRequired = true;
            PlatformServices.TrackingPermission.Status = status.Value;
        }

        VXApp.Init(CreateConfig(new GameSettings()));
        _host.Run(0.5);
        Assert.Equal(isEnabled, EngineAnalytics.IsEnabled);
        Assert.Equal(isLimited, EngineAnalytics.IsTrackingLimited);
    }

    [Fact]
    public void MissingSettingsFailTheStartUntilItIsRetried()
    {
        var settings = new GameSettings { HasCompliance = false };
        VXApp.Init(CreateConfig(settings));
        _host.Run(0.5);
        Assert.Equal(["failed: The game's settings are incomplete."], _events);

        settings.HasCompliance = true;
        VXApp.Retry();
        _host.Run(0.5);
        Assert.Equal("completed", _events[^1]);
    }

    [Fact]
    public void AnErrorInALaterTierIsReportedAndCanBeRetried()
    {
        VXApp.Init(CreateConfig(new GameSettings()));
        BackendTest.ShutDownPublisherServices();
        ServiceLocator.Instance.Destroy();
        _host.Run(16);
        Assert.Equal(["failed: Some of the game's services could not be started."], _events);

        VXApp.Retry();
        _host.Run(0.5);
        Assert.Equal(["boot flow", "completed"], _events[1..]);
    }

    [Fact]
    public void AnErrorInACompletionHandlerIsReportedAndCanBeRetried()
    {
        var attempts = 0;
        VXApp.OnInitCompleted += (_, _) =>
        {
            if (++attempts == 1)
            {
                throw new InvalidOperationException("The barn door is stuck.");
            }
        };
        VXApp.Init(CreateConfig(new GameSettings()));
        _host.Run(0.5);
        Assert.Equal("failed: The game's last services could not be started.", _events[^1]);

        VXApp.Retry();
        Assert.Equal("completed", _events[^1]);
        Assert.Equal(2, attempts);
    }

    [Theory]
    [InlineData("KRVNCoreComplianceService.OnServiceInitialized")]
    [InlineData("ComplianceService.OnAllResolved")]
    public void TheGameStartsWithoutConsentIfASignalIsMissing(string signal)
    {
        var console = new ConsoleLog();
        var isCore = signal.StartsWith("KRVN", StringComparison.Ordinal);
        ComplianceFactory.Provider = new FaultyComplianceFactory { VideoNoticeFault = isCore ? null : "idle" };
        VXApp.Init(CreateConfig(new GameSettings()));
        if (isCore)
        {
            SceneObject.Find("AppTrackingTransparency")!.Destroy();
        }

        _host.Run(10);
        Assert.False(VXApp.Initialized);
        _host.Run(25);
        Assert.Equal("completed", _events[^1]);
        Assert.Contains(console.Lines, line => line.Contains($"The signal {signal} is missing"));
    }

    [Fact]
    public void TheGameDoesNotStartBeforeTheTermsAreAccepted()
    {
        var factory = new FaultyComplianceFactory { AreDialogsBroken = true };
        ComplianceFactory.Provider = factory;
        Preferences.DeleteAll();
        VXApp.Init(CreateConfig(new GameSettings()));
        _host.Run(60);
        Assert.Equal("failed: A question that you must answer could not be shown.", _events.Distinct().Single());

        factory.AreDialogsBroken = false;
        VXApp.Retry();
        _host.Run(20);
        Assert.False(VXApp.Initialized);
        _host.Tap(SceneObject.Find("Compliance")!.GetInChildren<Button>()!.Object);
        _host.Run(0.5);
        Assert.Equal("completed", _events[^1]);
    }

    /// <summary>
    /// Servers have three seconds to respond if older responses are stored, and ten seconds otherwise. All requests of a start share this
    /// time.
    /// </summary>
    [Fact]
    public void ServerRequestsOfAStartShareOneTimeout()
    {
        VXApp.Init(CreateConfig(new GameSettings()));
        SceneObject.Find("AppTrackingTransparency")!.Destroy();
        var first = VXApp.WaitForServerTimeout(hasStoredResponses: false);
        _host.Run(2);

        // The pause does not count, so the checks happen 2.9 and 3.1 seconds after the start of the first request.
        var second = VXApp.WaitForServerTimeout(hasStoredResponses: true);
        _host.PauseFor(TimeSpan.FromMinutes(1));
        _host.Run(0.9);
        Assert.False(second.IsCompleted);
        _host.Run(0.2);
        Assert.False(first.IsCompleted);
        Assert.True(second.IsCompleted);
        _host.Run(7);
        Assert.True(first.IsCompleted);
        Assert.True(VXApp.WaitForServerTimeout(hasStoredResponses: false).IsCompleted);

        // After the start, each request has its own timeout.
        _host.Run(15);
        Assert.True(VXApp.Initialized);
        var later = VXApp.WaitForServerTimeout(hasStoredResponses: true);
        _host.Run(2.9);
        Assert.False(later.IsCompleted);
    }

    [Theory]
    [InlineData("key")]
    [InlineData("")]
    public void TheGameStartsWithoutAWorkingCrashReporter(string key)
    {
        var console = new ConsoleLog();
        ContextBuilder.Create().BeginContext(CrashReporterServiceConsts.Context.Name)
            .PutData("Adapter", CrashReporterServiceConsts.AdapterNames.Bugsnag)
            .PutData("AdapterOptions", new CrashReporterBugsnagAdapterOptions { ApiKey = key });
        VXApp.Init(CreateConfig(new GameSettings()));
        _host.Run(0.5);
        Assert.Equal("completed", _events[^1]);
        Assert.Equal(key.Length > 0, ServiceLocator.Instance.HasService<ICrashReporterService>());
        Assert.Equal(key.Length == 0, console.Contains("The crash reporter could not be loaded."));
    }

    [Theory]
    [InlineData(false, AppTrackingAuthorizationStatus.NotDetermined, false, false, "not_supported")]
    [InlineData(true, AppTrackingAuthorizationStatus.Authorized, false, false, "responded_before")]
    [InlineData(true, AppTrackingAuthorizationStatus.Restricted, false, false, "responded_before")]
    [InlineData(true, AppTrackingAuthorizationStatus.NotDetermined, false, false, null)]
    [InlineData(true, AppTrackingAuthorizationStatus.NotDetermined, true, false, "unknown")]
    [InlineData(true, AppTrackingAuthorizationStatus.NotDetermined, true, true, null)]
    public void TheTrackingPromptIsShownOnlyIfItIsUseful(
        bool isSupported, AppTrackingAuthorizationStatus status, bool wasDisplayed, bool displaysEachTime, string? reasonAgainst)
    {
        var steps = new List<string>();
        EventDispatcher.AddEventListener("analytics_event_track", (_, payload) =>
            steps.Add(payload!.TryGetValue("reason", out var reason) ? $"{payload["step"]} {reason}" : $"{payload["step"]}"));
        var config = new VXAppConfig(
            "orchadoa",
            appleTrackingOnboardingViewController: new KRVNMockAppleTrackingOnboardingViewController(KRVNAppleTrackingOnboardingStatus.Ok),
            displayAppleTrackingOnboardingViewControllerOnEachStartIfNotResponded: displaysEachTime);

        var isAsked = VXApp.ShouldShowAppleAppTrackingTransparencyPopup(new FakeTracking(isSupported, status), wasDisplayed, config);
        Assert.Equal(reasonAgainst == null, isAsked);
        Assert.Equal(reasonAgainst == null ? ["att_popup_query"] : ["att_popup_query", $"att_popup_show {reasonAgainst}"], steps);
    }

    [Fact]
    public void AnUnknownCultureIsRefused() =>
        Assert.Throws<CultureNotFoundException>(static () => VXApp.Init(new VXAppConfig("orchadoa", forceCultureThreadInfo: "xx-XX")));

    [Fact]
    public void AnEmptyAppIdIsRefused()
    {
        var error = Assert.Throws<VXException>(() => VXApp.Init(new VXAppConfig("")));
        Assert.Equal(SdkNotConfiguredProperlyToRun, error.ErrorCode);
        Assert.Throws<VXException>(() => VXApp.AppId);
    }

    [Fact]
    public void AnalyticsReceivesDispatchedEvents()
    {
        var recorded = new List<string>();
        ServiceLocator.Instance.LoadServices(new() { [typeof(IAnalyticsService)] = new RecordingAnalytics(recorded) });
        VXApp.Init(CreateConfig(new GameSettings()));
        _host.Run(0.5);
        Assert.Equal(1, EventDispatcher.EventListenerCountByType("analytics_event_track"));
        EventDispatcher.DispatchEvent(
            "analytics_event_track", new Dictionary<string, object?> { ["event_name"] = "att_funnel", ["step"] = "one", ["n"] = 5 });
        EventDispatcher.DispatchEvent("analytics_event_track");
        Assert.Equal(["att_funnel one |"], recorded);
    }

    [Theory]
    [InlineData(1080, 1920, 420, false)]
    [InlineData(1600, 2560, 320, true)]
    [InlineData(1080, 1920, 0, true)]
    public void TabletsAreRecognized(int width, int height, float dpi, bool isTablet) =>
        Assert.Equal(isTablet, DeviceInfo.IsTablet(width, height, dpi));

    [Fact]
    public void TheWindowSizeDoesNotChangeTheDeviceType()
    {
        Screen.Dpi = 96;
        Assert.False(DeviceInfo.IsTablet());
        Assert.Equal("Orchado Phone", DeviceInfo.Model);

        PlatformServices.Phone.Profile = PhoneProfile.Tablet;
        Assert.True(DeviceInfo.IsTablet());
    }

    [Theory]
    [InlineData("de_DE", "de_DE")]
    [InlineData("ar", "ar_")]
    public void TheLocaleIsTheFirstOneOfThePhone(string phone, string locale)
    {
        PlatformServices.Phone.Locales = [phone, "en_US"];
        Assert.Equal(locale, ApplicationInfo.CurrentLocale);
    }

    private VXAppConfig CreateConfig(IContextInitializer settings) => new(
        "orchadoa",
        onABTestBootFlowCompletedCallback: (_, _) => _events.Add("boot flow"),
        forceCultureThreadInfo: "Invariant",
        contextInitializer: settings);

    private sealed class RecordingAnalytics(List<string> recorded) : FakeAnalytics
    {
        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null) =>
            recorded.Add($"{name} {payload!["step"]} {payload["n"]}|");
    }

    private sealed class FakeTracking(bool isSupported, AppTrackingAuthorizationStatus status) : IKRVNCoreComplianceServiceAppleAppTracking
    {
        public bool IsAppleAppTrackingSupportedOnCurrentDevice() => isSupported;

        public bool IsAppleAppTrackingTransparencyConsentAuthorized() => status == AppTrackingAuthorizationStatus.Authorized;

        public bool IsAppleAppTrackingTransparencyConsentDeniedOrRestricted() =>
            status is AppTrackingAuthorizationStatus.Denied or AppTrackingAuthorizationStatus.Restricted;

        public AppTrackingAuthorizationStatus AppleAppTrackingTransparencyUserConsentStatus() => status;

        public void ShowAppleAppTrackingTransparencyPopup(IKRVNAppleTrackingOnboardingViewController? trackingOnboardingViewController)
        {
        }

        public void RequestUserConsentForAppleAppTrackingTransparency(
            IKRVNAppleTrackingOnboardingViewController? trackingOnboardingViewController)
        {
        }

        public void OpenAppleAppTrackingTransparencyPreferencesInSettings()
        {
        }
    }

    private sealed class GameSettings : IContextInitializer
    {
        public bool HasCompliance { get; set; } = true;

        public void Initialize()
        {
            ContextBuilder.Create().BeginContext("AnalyticsService").PutData("ApplicationId", "orchadoa");
            ContextBuilder.Create().BeginContext("ComplianceService").PutData("HashSecretCode", "hay");
            ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", "5120347");
            if (HasCompliance)
            {
                ContextBuilder.Create().BeginContext(KRVNCoreComplianceServiceConts.Context.Name);
            }
        }
    }
}
