/*
 * Starts the framework on a headless host and checks which services, events and errors result.
 * StartGame only begins the start, and the rest happens while _host.Run lets time pass. A test of
 * the start therefore prepares preferences, permissions or factories first, then calls StartGame,
 * runs the host and reads _events. After a failure, VXApp.Retry repeats the start with the
 * configuration that was given to Init. The nested classes supply settings, tracking answers and
 * analytics that the tests control.
 */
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

/// <summary>Tests how the framework starts its services before the game.</summary>
public sealed class BootstrapTests : IDisposable
{
    /// <summary>
    /// Written as a number here, so that a changed error code in the framework makes
    /// AnEmptyAppIdIsRefused fail.
    /// </summary>
    private const int SdkNotConfiguredProperlyToRun = 60400005;
    private const string BootFlowEvent = "boot flow";
    private const string CompletedEvent = "completed";

    /// <summary>The time that the game needs to start if nothing delays it.</summary>
    private const double StartSeconds = 0.5;

    /// <summary>
    /// Created by a field initialiser, so the host exists before the constructor changes
    /// preferences and network state. xUnit creates a new instance of the class for each test case,
    /// so each one gets its own host.
    /// </summary>
    private readonly HeadlessHost _host = new();

    /// <summary>The completed boot flow and each reported result of the start, in order.</summary>
    private readonly List<string> _events = [];

    public BootstrapTests()
    {
        // The player has played before and has no network connection.
        Preferences.SetInt("data_policy_terms_of_services_status", 1);
        Reachability.IsForcedOffline = true;
        // The handlers are added before Init, so that results reported during that call are
        // recorded too.
        VXApp.OnInitCompleted += (_, _) => _events.Add(CompletedEvent);
        VXApp.OnInitFailed += reason => _events.Add($"failed: {reason}");
    }

    public void Dispose() => _host.Dispose();

    /// <summary>The first services are available at once. The others wait for the compliance services.</summary>
    [Fact]
    public void TheServicesAreLoadedInTiers()
    {
        // Nothing has run on the host between this call and the first two assertions, so they show
        // what Init does by itself.
        StartGame();
        Assert.True(ServiceLocator.Instance.HasService<IPersistencyService>());
        Assert.False(ServiceLocator.Instance.HasService<IAnalyticsService>());

        _host.Run(StartSeconds);
        Assert.True(ServiceLocator.Instance.HasService<IAnalyticsService>());
    }

    [Fact]
    public void ACompletedStartProvidesTheDataOfTheApp()
    {
        StartGame();
        _host.Run(StartSeconds);
        // The whole list is compared, so the boot flow must end before completion is reported, and
        // neither may be reported twice.
        Assert.Equal([BootFlowEvent, CompletedEvent], _events);
        Assert.True(VXApp.Initialized);
        Assert.Equal("orchadoa", VXApp.AppId);
        Assert.Equal(Mode.Production, VXApp.RunMode);
        // The terms status stored by the constructor does not make this a later session.
        Assert.True(VXApp.IsFirstInstallSession());
        Assert.True(EngineAnalytics.IsInitialized);
    }

    [Fact]
    public void PublisherLogsFromAnyThreadAreWritten()
    {
        var console = new ConsoleLog();
        StartGame();
        // LongRunning on the default scheduler gives the task a thread of its own, so the message
        // does not come from the test's thread. The frames run after the task has ended.
        var logTask = Task.Factory.StartNew(
            static () => Log<BootstrapTests>.Warn("moo"), CancellationToken.None, TaskCreationOptions.LongRunning, TaskScheduler.Default);
        logTask.Wait();
        _host.RunFrames();
        Assert.Contains(console.Lines, static line => line.EndsWith("WARN: moo", StringComparison.Ordinal));
    }

    /// <summary>If the platform restricts tracking, the engine still collects statistics, but in a limited mode.</summary>
    [Theory]
    [InlineData(null, true, false)]
    [InlineData(TrackingPermissionStatus.Restricted, true, true)]
    [InlineData(TrackingPermissionStatus.Denied, false, false)]
    public void EngineStatisticsFollowTheTrackingPermission(
        TrackingPermissionStatus? permission, bool isStatisticsEnabled, bool isTrackingLimited)
    {
        // Null leaves the platform's default, where no permission is set up and statistics are
        // neither disabled nor limited. Otherwise the status must be in place before the start,
        // which derives both flags from it.
        if (permission != null)
        {
            PlatformServices.TrackingPermission.IsRequired = true;
            PlatformServices.TrackingPermission.Status = permission.Value;
        }

        StartGame();
        _host.Run(StartSeconds);
        Assert.Equal(isStatisticsEnabled, EngineAnalytics.IsEnabled);
        Assert.Equal(isTrackingLimited, EngineAnalytics.IsTrackingLimited);
    }

    [Fact]
    public void MissingSettingsFailTheStartUntilItIsRetried()
    {
        // The test keeps this object because the start holds the same one. Changing HasCompliance
        // later only helps because the retry calls Initialize again.
        var settings = new GameSettings { HasCompliance = false };
        StartGame(settings);
        _host.Run(StartSeconds);
        Assert.Equal(["failed: The game's settings are incomplete."], _events);

        settings.HasCompliance = true;
        VXApp.Retry();
        _host.Run(StartSeconds);
        Assert.Equal(CompletedEvent, _events[^1]);
    }

    [Fact]
    public void AnErrorInALaterTierIsReportedAndCanBeRetried()
    {
        StartGame();

        // The later services depend on the first ones, which are removed here.
        BackendTest.ShutDownPublisherServices();
        ServiceLocator.Instance.Destroy();

        // The start waits 15 seconds for the first services.
        _host.Run(16);
        // The boot flow is missing from the list, so the failure comes before it. After the retry
        // both events follow, which shows that the start is repeated from before that point.
        Assert.Equal(["failed: Some of the game's services could not be started."], _events);

        VXApp.Retry();
        _host.Run(StartSeconds);
        Assert.Equal([BootFlowEvent, CompletedEvent], _events[1..]);
    }

    [Fact]
    public void AnErrorInACompletionHandlerIsReportedAndCanBeRetried()
    {
        var callCount = 0;
        // Throws on the first call only, so the same handler lets the retry succeed. The final
        // count of 2 proves that the retry calls the completion handlers again.
        VXApp.OnInitCompleted += (_, _) =>
        {
            callCount++;
            if (callCount == 1)
            {
                throw new InvalidOperationException("The barn door is stuck.");
            }
        };
        StartGame();
        _host.Run(StartSeconds);
        Assert.Equal("failed: The game's last services could not be started.", _events[^1]);

        VXApp.Retry();
        // No time passes on the host after the retry, so completion is repeated within the call
        // itself.
        Assert.Equal(CompletedEvent, _events[^1]);
        Assert.Equal(2, callCount);
    }

    /// <summary>The start waits 15 seconds for each signal of the compliance services, and then continues.</summary>
    [Theory]
    [InlineData("KRVNCoreComplianceService.OnServiceInitialized")]
    [InlineData("ComplianceService.OnAllResolved")]
    public void TheGameStartsWithoutConsentIfASignalIsMissing(string missingSignal)
    {
        var console = new ConsoleLog();
        var isCoreSignalMissing = missingSignal.StartsWith("KRVN", StringComparison.Ordinal);
        // Must be set before the start, which obtains its compliance services from this provider.
        // A video notice that never resolves holds back OnAllResolved. For the other signal the
        // services work normally, and an object is removed instead.
        ComplianceFactory.Provider = new FaultyComplianceFactory
        {
            VideoNoticeFault = isCoreSignalMissing ? VideoNoticeFault.None : VideoNoticeFault.NeverResolves,
        };
        StartGame();
        if (isCoreSignalMissing)
        {
            // This object would report that the service is initialised.
            SceneObject.Find("AppTrackingTransparency")!.Destroy();
        }

        _host.Run(10);
        Assert.False(VXApp.Initialized);
        // The total is now 35 seconds. Two waits of 15 seconds in a row take 30, so this is enough
        // even if both signals stay away.
        _host.Run(25);
        Assert.Equal(CompletedEvent, _events[^1]);
        Assert.True(console.Contains($"The signal {missingSignal} is missing"));
    }

    [Fact]
    public void TheGameDoesNotStartBeforeTheTermsAreAccepted()
    {
        var factory = new FaultyComplianceFactory { AreDialogsBroken = true };
        ComplianceFactory.Provider = factory;

        // The player has not accepted the terms yet.
        Preferences.DeleteAll();
        StartGame();
        // Even 60 seconds must not lead to completion. Distinct and Single together demand at
        // least one event and allow no other kind, so a boot flow or completion event would fail
        // the test.
        _host.Run(60);

        // The failure is reported at once, and again after 15 seconds.
        Assert.Equal("failed: A question that you must answer could not be shown.", _events.Distinct().Single());

        factory.AreDialogsBroken = false;
        VXApp.Retry();
        // This is longer than the 15 seconds after which other missing signals are skipped. The
        // terms are the exception, and the game keeps waiting for the player.
        _host.Run(20);
        Assert.False(VXApp.Initialized);
        var acceptButton = SceneObject.Find("Compliance")!.GetInChildren<Button>()!;
        _host.Tap(acceptButton.Object);
        _host.Run(StartSeconds);
        Assert.Equal(CompletedEvent, _events[^1]);
    }

    /// <summary>
    /// Servers have three seconds to respond if older responses are stored, and ten seconds otherwise. All requests of a start share this
    /// time.
    /// </summary>
    [Fact]
    public void ServerRequestsOfAStartShareOneTimeout()
    {
        // The shared time applies only while the start is unfinished. Afterwards each request gets
        // its own timeout, and the numbers below would no longer hold.
        StartGameThatNeverCompletes();
        // This first request starts the clock that the later ones share.
        var longTimeout = VXApp.WaitForServerTimeout(hasStoredResponses: false);
        _host.Run(2);

        // The pause does not count, so the checks happen 2.9 and 3.1 seconds after the start of the first request.
        var shortTimeout = VXApp.WaitForServerTimeout(hasStoredResponses: true);
        _host.PauseFor(TimeSpan.FromMinutes(1));
        _host.Run(0.9);
        Assert.False(shortTimeout.IsCompleted);
        _host.Run(0.2);
        Assert.False(longTimeout.IsCompleted);
        Assert.True(shortTimeout.IsCompleted);

        // The clock now stands at 2 + 0.9 + 0.2 + 7 = 10.1 seconds, just past the long limit. A
        // further request then gets a timeout that is already over.
        _host.Run(7);
        Assert.True(longTimeout.IsCompleted);
        Assert.True(VXApp.WaitForServerTimeout(hasStoredResponses: false).IsCompleted);
    }

    [Fact]
    public void EachServerRequestAfterTheStartHasItsOwnTimeout()
    {
        StartGame();

        // The time for the requests of the start is over.
        _host.Run(25);
        Assert.True(VXApp.Initialized);
        var timeout = VXApp.WaitForServerTimeout(hasStoredResponses: true);
        // With the clock of the start, 25 seconds would have used up the limit and the timeout
        // would be complete from the beginning. Its own clock stands at 2.9 of 3 seconds.
        _host.Run(2.9);
        Assert.False(timeout.IsCompleted);
    }

    [Theory]
    [InlineData("key", true)]
    [InlineData("", false)]
    public void TheGameStartsWithoutAWorkingCrashReporter(string apiKey, bool isCrashReporterLoaded)
    {
        var console = new ConsoleLog();
        // The adapter is configured before the start, which reads this context. An empty key keeps
        // the service from loading and writes a message, but does not fail the start.
        ContextBuilder.Create().BeginContext(CrashReporterServiceConsts.Context.Name)
            .PutData("Adapter", CrashReporterServiceConsts.AdapterNames.Bugsnag)
            .PutData("AdapterOptions", new CrashReporterBugsnagAdapterOptions { ApiKey = apiKey });
        StartGame();
        _host.Run(StartSeconds);
        Assert.Equal(CompletedEvent, _events[^1]);
        Assert.Equal(isCrashReporterLoaded, ServiceLocator.Instance.HasService<ICrashReporterService>());
        Assert.Equal(!isCrashReporterLoaded, console.Contains("The crash reporter could not be loaded."));
    }

    /// <summary>An analytics event says why the prompt is not shown. The expected reason is null if it is shown.</summary>
    [Theory]
    [InlineData(false, AppTrackingAuthorizationStatus.NotDetermined, false, false, "not_supported")]
    [InlineData(true, AppTrackingAuthorizationStatus.Authorized, false, false, "responded_before")]
    [InlineData(true, AppTrackingAuthorizationStatus.Restricted, false, false, "responded_before")]
    [InlineData(true, AppTrackingAuthorizationStatus.NotDetermined, false, false, null)]
    [InlineData(true, AppTrackingAuthorizationStatus.NotDetermined, true, false, "unknown")]
    [InlineData(true, AppTrackingAuthorizationStatus.NotDetermined, true, true, null)]
    public void TheTrackingPromptIsShownOnlyIfItIsUseful(
        bool isSupported,
        AppTrackingAuthorizationStatus status,
        bool wasShownBefore,
        bool isShownAtEachStart,
        string? expectedReason)
    {
        var trackedSteps = new List<string>();
        // A step with a reason is recorded as both words, for example "att_popup_show unknown",
        // and a step without one as the step alone.
        EventDispatcher.AddEventListener("analytics_event_track", (_, payload) =>
            trackedSteps.Add(payload!.TryGetValue("reason", out var reason) ? $"{payload["step"]} {reason}" : $"{payload["step"]}"));
        var config = new VXAppConfig(
            "orchadoa",
            appleTrackingOnboardingViewController: new KRVNMockAppleTrackingOnboardingViewController(KRVNAppleTrackingOnboardingStatus.Ok),
            displayAppleTrackingOnboardingViewControllerOnEachStartIfNotResponded: isShownAtEachStart);

        // Only the decision is tested, so no start is needed. With an undetermined status, an
        // earlier display suppresses the prompt unless the configuration repeats it at each start.
        var shouldShow = VXApp.ShouldShowAppleAppTrackingTransparencyPopup(new FakeTracking(isSupported, status), wasShownBefore, config);
        Assert.Equal(expectedReason == null, shouldShow);
        // The query is tracked in both cases. The second step is added only when the prompt is
        // withheld, and carries the reason.
        string[] expectedSteps = expectedReason == null
            ? ["att_popup_query"]
            : ["att_popup_query", $"att_popup_show {expectedReason}"];
        Assert.Equal(expectedSteps, trackedSteps);
    }

    [Fact]
    public void AnUnknownCultureIsRefused() =>
        Assert.Throws<CultureNotFoundException>(static () => VXApp.Init(new VXAppConfig("orchadoa", forceCultureThreadInfo: "xx-XX")));

    [Fact]
    public void AnEmptyAppIdIsRefused()
    {
        // An invalid configuration is thrown to the caller of Init, unlike missing settings, which
        // are reported through OnInitFailed.
        var exception = Assert.Throws<VXException>(() => VXApp.Init(new VXAppConfig("")));
        Assert.Equal(SdkNotConfiguredProperlyToRun, exception.ErrorCode);

        // The ID is not available because the app has not been initialised.
        Assert.Throws<VXException>(() => VXApp.AppId);
    }

    /// <summary>Values that are not strings are sent as null. Events without values are ignored.</summary>
    [Fact]
    public void AnalyticsReceivesDispatchedEvents()
    {
        var trackedEvents = new List<string>();
        // Loaded before the start, so that the framework uses this service and the events can be
        // read here.
        ServiceLocator.Instance.LoadServices(new() { [typeof(IAnalyticsService)] = new RecordingAnalytics(trackedEvents) });
        StartGame();
        _host.Run(StartSeconds);
        // A second listener would send each event twice.
        Assert.Equal(1, EventDispatcher.EventListenerCountByType("analytics_event_track"));
        EventDispatcher.DispatchEvent(
            "analytics_event_track",
            new Dictionary<string, object?> { ["event_name"] = "att_funnel", ["step"] = "one", ["number"] = 5 });
        EventDispatcher.DispatchEvent("analytics_event_track");
        // The event name becomes the first argument of TrackEvent. The integer 5 arrives as null,
        // and the dispatch without a payload leaves no entry.
        Assert.Equal(["att_funnel, step: one, number: null"], trackedEvents);
    }

    /// <summary>A tablet has a diagonal of more than six inches. If the density is unknown (0), 96 dots per inch are assumed.</summary>
    [Theory]
    [InlineData(1080, 1920, 420, false)]
    [InlineData(1600, 2560, 320, true)]
    [InlineData(1080, 1920, 0, true)]
    public void TabletsAreRecognized(int width, int height, float dpi, bool isTablet) =>
        Assert.Equal(isTablet, DeviceInfo.IsTablet(width, height, dpi));

    /// <summary>The device type depends on the simulated phone, not on the game's window.</summary>
    [Fact]
    public void TheWindowSizeDoesNotChangeTheDeviceType()
    {
        // On a computer screen, the window is as large as a tablet.
        Screen.Dpi = 96;
        Assert.False(DeviceInfo.IsTablet());
        Assert.Equal("Orchado Phone", DeviceInfo.Model);

        // Changing only the profile is enough, since the device type is read from it at each call
        // and not kept from the first one.
        PlatformServices.Phone.Profile = PhoneProfile.Tablet;
        Assert.True(DeviceInfo.IsTablet());
    }

    [Theory]
    [InlineData("de_DE", "de_DE")]
    [InlineData("ar", "ar_")]
    public void TheLocaleIsTheFirstOneOfThePhone(string phoneLocale, string expectedLocale)
    {
        // The second locale must not be used. A language without a country keeps the separator, so
        // "ar" becomes "ar_".
        PlatformServices.Phone.Locales = [phoneLocale, "en_US"];
        Assert.Equal(expectedLocale, ApplicationInfo.CurrentLocale);
    }

    /// <summary>
    /// Returns before the start is finished, so callers must run the host to reach completion.
    /// Without an argument the settings are complete. The invariant culture keeps results
    /// independent of the computer's language.
    /// </summary>
    private void StartGame(GameSettings? settings = null) => VXApp.Init(new VXAppConfig(
        "orchadoa",
        onABTestBootFlowCompletedCallback: (_, _) => _events.Add(BootFlowEvent),
        forceCultureThreadInfo: "Invariant",
        contextInitializer: settings ?? new GameSettings()));

    /// <summary>Starts the game and removes the object that would report that the compliance service is ready.</summary>
    private void StartGameThatNeverCompletes()
    {
        StartGame();
        // The object exists only after Init, and it must go before the host runs, or the signal
        // would be sent. The start does continue once its waits are over, so it stays unfinished
        // only for a limited time, which is enough for a test of about ten seconds.
        SceneObject.Find("AppTrackingTransparency")!.Destroy();
    }

    private sealed class RecordingAnalytics(List<string> trackedEvents) : FakeAnalytics
    {
        /// <summary>
        /// Both keys are read with the indexer, so an event without "step" or "number" throws here.
        /// A null number is written as the word "null" to make it visible in the comparison.
        /// </summary>
        public override void TrackEvent(string name, IDictionary<string, string?>? payload = null) =>
            trackedEvents.Add($"{name}, step: {payload!["step"]}, number: {payload["number"] ?? "null"}");
    }

    /// <summary>
    /// Derives its answers from one status, so they cannot contradict each other. The methods that
    /// would show a prompt do nothing, because the test asks only whether one should be shown.
    /// </summary>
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
        /// <summary>
        /// Can be changed between two attempts, since Initialize reads it at each call.
        /// </summary>
        public bool HasCompliance { get; set; } = true;

        public void Initialize()
        {
            ContextBuilder.Create().BeginContext("AnalyticsService").PutData("ApplicationId", "orchadoa");
            ContextBuilder.Create().BeginContext("ComplianceService").PutData("HashSecretCode", "hay");
            ContextBuilder.Create().BeginContext("ctx/qh4").PutData("QuenzaAppId", "5120347");
            if (HasCompliance)
            {
                // The context receives no data. Its mere presence separates complete settings from
                // incomplete ones.
                ContextBuilder.Create().BeginContext(KRVNCoreComplianceServiceConts.Context.Name);
            }
        }
    }
}
