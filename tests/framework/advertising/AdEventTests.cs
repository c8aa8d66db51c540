/*
 * Checks how the framework's advertising adapter passes on the events of the ad engine, what it
 * reports once ads are switched off, and how its event arguments are built. The constructor
 * registers a fake crash reporter and creates the adapter; the tests then raise engine events or
 * call the adapter and compare what reaches the console, the breadcrumbs or the listeners. The
 * console log and the breadcrumb list collect entries for the whole test, so a test that checks
 * single events must clear both in between.
 */
using Framework.Tests.Social;
using Nexo;
using Quenza.Ads;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.CrashReporter;
using Vrelworks.Framework.Services.Qdk;
using Xunit;
using EngineArgs = Quenza.Ads.RewardedAdEventArgs;
using EventLogger = Quenza.Ads.Publishing.EventLogger;

namespace Framework.Tests.Advertising;

/// <summary>Tests how the studio's framework reports the events of the ad engine.</summary>
public sealed class AdEventTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly ConsoleLog _console = new();
    /// <summary>
    /// Shared with the fake crash reporter, which appends to this list while the tests read and
    /// clear it.
    /// </summary>
    private readonly List<string> _breadcrumbs = [];
    private readonly IAdvertisingInternal _adapter;

    public AdEventTests()
    {
        // The expected log lines have the level "[D]", so debug messages must be enabled before an
        // event is raised.
        Logger.GlobalSettings.Level = LogLevel.Debug;
        // The crash reporter is registered before the adapter is created, so the adapter can find
        // it at any point of its life.
        ServiceLocator.Instance.LoadServices(new() { [typeof(ICrashReporterService)] = new FakeCrashReporter(_breadcrumbs) });
        _adapter = InternalFactory.Create(new AdvertisingService());
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AMissingPublishingModuleCausesOnlyAWarning()
    {
        EventLogger.Instance.PublishingSdkEnabled = true;
        // Each recorded line starts with its message kind, so the filter drops plain log lines and
        // keeps the rest. An error or exception would therefore fail the test as well as a second
        // warning.
        Assert.Equal(
            ["Warning: Couldn't resolve Quenza.Ads.Publishing.PublishingEventLogger, fallback to DefaultEventLogger"],
            _console.Lines.Where(static line => !line.StartsWith("Log", StringComparison.Ordinal)));
    }

    /// <summary>
    /// Logs and crash reports must show the ad slot, the place where the ad was shown and the result. The spelling mistakes in the expected
    /// texts are intended.
    /// </summary>
    [Fact]
    public void EachEventIsLoggedAndAddedToCrashReports()
    {
        // This fake answers each operation with null, so the adapter is initialized without a real
        // identity service.
        _adapter.SetQidService(ScriptedFake<IQidService>.CreateInstance(static (_, _) => null));
        _adapter.Initialize();
        _adapter.SubscribeBannerAdEvents();
        _adapter.SubscribePrestitialAdEvents();
        _adapter.SubscribeInterstitialAdEvents();
        _adapter.SubscribeRewardedAdEvents();
        // Events are raised on the engine's own manager, to which the adapter has subscribed
        // above. The test thereby covers the whole way from the engine to the log.
        var ads = QADEManager.Instance!;
        // The ad is passed as the sender of its events. The event arguments carry no slot name, so
        // "slot" in the expected texts can come only from this object.
        var interstitial = CreateAdInSlot<InterstitialAd>("slot");
        var video = CreateAdInSlot<RewardedAd>("slot");
        var eventArgs = new AdEventArgs(surfaceName: "gate", stage: "show");
        // The alias EngineArgs is needed because the engine and the framework both have a type
        // named RewardedAdEventArgs.
        var rewardArgs = new EngineArgs("gate", didReceiveCredit: true, impressionId: "9");
        (Action RaiseEvent, string LogLine, string? Breadcrumb)[] events =
        [
            (() => ads.OnBannerAdDisplayed.Invoke(null, eventArgs), "OnBannerAdDisplayed()", "Banner Ad Displayed"),
            (() => ads.OnBannerAdClicked.Invoke(null, eventArgs), "HandleBannerAdClicked()", "Banner Ad Clicked"),
            (
                () => ads.OnBannerAdFailedMemoryThreshold.Invoke(null, eventArgs),
                "OnBannerAdFailedMemoryThreshold(Stage=show)",
                "Banner Ad Memory Threshold, Stage=show"),
            (() => ads.OnPrestitialAdDismissed.Invoke(null, eventArgs), "OnPrestitialAdDismissed()", null),
            (
                () => ads.OnInterstitialAdLoaded.Invoke(interstitial, eventArgs),
                "OnInterstitialAdLoaded((SlotName=slot)",
                "Interstitial Ad Loaded, (SlotName=slot"),
            (
                () => ads.OnInterstitialAdDismissed.Invoke(interstitial, eventArgs),
                "OnInterstitialAdDismissed(SlotName=slot, SurfaceName=gate)",
                "Interstitial Ad Dismissed, SlotName=slot, SurfaceName=gate"),
            (
                () => ads.OnInterstitialAdFailedMemoryThreshold.Invoke(interstitial, eventArgs),
                "OnInterstitialAdFailedMemoryThreshold(SlotName=slot, SurfaceName=gate, Stage=show)",
                "Interstitial Ad Failed Memory Threshold, SlotName=slot, SurfaceName=gate, Stage=show"),
            (
                () => ads.OnRewardedAdDisplayed.Invoke(video, rewardArgs),
                "OnRewardedAdDisplayed(SlotName=slot, SurfaceName=gate, DidReceiveCredit=True, ImpressionId=9)",
                "Rewarded Ad Displayed, SlotName=slot, SurfaceName=gate, ImpressionId=9"),
            (
                () => ads.OnRewardedAdDismissedWithResult.Invoke(video, rewardArgs),
                "OnRewardedAdDismissed(SlotName=slot, SurfaceName=gate, idReceiveCredit=True, ImpressionId=9)",
                "Rewarded Ad Dismissed with Result, SlotName=slot, SurfaceName=gate, DidReceiveCredit=True, ImpressionId=9"),
            (
                () => ads.OnCreditValidationSuccess.Invoke(new("slot", "gate", "VIDEO", "1", "day", "proof")),
                $"OnCreditValidationSuccess(SlotName=slot, SurfaceName=gate, RewardType=VIDEO, RewardValue=1, RewardValidity=day, RewardValiditySignature={SecretMask.Mask})",
                "Rewarded Credit Success, SurfaceName=gate"),
        ];
        // Each entry holds the action that raises an event, the expected log line and the expected
        // breadcrumb. In the last entry, the signature "proof" goes in, but the log line must show
        // the mask in its place.
        foreach (var (raiseEvent, logLine, breadcrumb) in events)
        {
            // Without clearing, the first line and the first breadcrumb would still be those of an
            // earlier event.
            _console.Clear();
            _breadcrumbs.Clear();
            raiseEvent();
            // Compares the first line that the event has caused; later lines are ignored.
            Assert.Equal($"Log: [D] [QADEInternal] {logLine}", _console.Lines[0]);
            // FirstOrDefault returns null for an empty list, so an entry without a breadcrumb,
            // such as the dismissed prestitial ad, passes only if nothing was recorded.
            Assert.Equal(breadcrumb == null ? null : $"[!] {breadcrumb}", _breadcrumbs.FirstOrDefault());
        }

        // The callback receives the name of the called operation. A property getter is named
        // "get_" plus the property's name, so reading SlotName returns the given slot and all
        // other operations return null.
        static T CreateAdInSlot<T>(string slotName)
            where T : class => ScriptedFake<T>.CreateInstance((operation, _) => operation == "get_SlotName" ? slotName : null);
    }

    [Fact]
    public void NoAdIsShownOrLoadedAfterTheSunset()
    {
        // Must be set before the adapter is initialized, because the initialization itself has to
        // report a failure in this state.
        SunsetActivation.State = SunsetState.Phase2;
        // Collects the reports of all listeners in the order of their calls, so the assertion
        // below also checks that order.
        var reports = new List<string>();

        // An exception in one listener must not prevent the next one from being called.
        _adapter.OnSdkInitialized += static (_, _) => throw new InvalidOperationException("A broken listener.");
        _adapter.OnSdkInitialized += (_, args) => reports.Add($"SDK initialized: {args.Success}");
        // One method can handle all these events, although their argument types differ, because it
        // accepts the common base class of the failure arguments.
        _adapter.OnBannerAdFailedToDisplay += RecordFailure;
        _adapter.OnInterstitialAdFailedToDisplay += RecordFailure;
        _adapter.OnInterstitialAdFailedToLoad += RecordFailure;
        _adapter.OnPrestitialAdFailedToDisplay += RecordFailure;
        _adapter.OnPrestitialAdFailedToLoad += RecordFailure;
        _adapter.OnRewardedAdFailedToDisplay += RecordFailure;
        _adapter.OnRewardedAdFailedToLoad += RecordFailure;
        // Custom content has its own listener because its report includes the slot name. Its error
        // message is just "Sunset", unlike the longer sentences of the other ad types.
        _adapter.OnCustomContentFailedToLoad += (_, args) => reports.Add($"Custom content of {args.SlotName}: {args.ErrorMessage}");

        // The calls are in the same order as the expected reports, so a new call needs its report
        // at the same position. No frame runs before the assertion, so each failure must be
        // reported without waiting for one.
        _adapter.Initialize();
        _adapter.ShowBannerAd("slot");
        _adapter.ShowInterstitialAd("slot", "gate");
        _adapter.PrecacheInterstitialAd("slot");
        _adapter.ShowPrestitialAd("slot");
        _adapter.PrecachePrestitialAd("slot");
        _adapter.ShowRewardedAd("slot", "gate");
        _adapter.PrecacheRewardedAd("slot");
        _adapter.PrecacheCustomContent("slot");
        Assert.Equal(
            [
                "SDK initialized: False",
                "BannerAd failed to display due to an unknown reason. Please check the logs.",
                "InterstitialAd failed to display due to an unknown reason. Please check the logs.",
                "InterstitialAd failed to load due to an unknown reason. Please check the logs.",
                "PrestitialAd failed to display due to an unknown reason. Please check the logs.",
                "PrestitialAd failed to load due to an unknown reason. Please check the logs.",
                "RewardedAd failed to display due to an unknown reason. Please check the logs.",
                "RewardedAd failed to load due to an unknown reason at stage ''. Please check the logs.",
                "Custom content of slot: Sunset",
            ],
            reports);

        // The message must not be null here, as each failure is expected to explain itself with a
        // text.
        void RecordFailure(object? sender, AdFailedEventArgsBase args) => reports.Add(args.ErrorMessage!);
    }

    /// <summary>
    /// All arguments of these constructors are strings, so only their number determines what each argument means. The expected values are
    /// empty if the event does not contain them.
    /// </summary>
    [Fact]
    public void TheNumberOfArgumentsDeterminesTheirMeaning()
    {
        (AdEventArgsBase Args, string ExpectedSlot, string ExpectedStage, string ExpectedError)[] cases =
        [
            (new InterstitialAdEventArgs("gate", "show"), "", "show", ""),
            (new InterstitialAdEventArgs("gate", "slot", "show"), "slot", "show", ""),
            (new InterstitialAdFailedToLoadEventArgs("gate", "show", "no net"), "", "show", "no net"),
            (
                new InterstitialAdFailedMemoryThresholdEventArgs("gate"),
                "",
                "",
                "InterstitialAd failed to display due to low memory. Please check the logs."),
            (
                new InterstitialAdFailedMemoryThresholdEventArgs("gate", "show"),
                "",
                "show",
                "InterstitialAd failed to display due to low memory at stage 'show'. Please check the logs."),
            (
                new BannerAdFailedToDisplayEventArgs(""),
                "",
                "",
                "BannerAd failed to display due to an unknown reason at stage ''. Please check the logs."),
            (new Vrelworks.Framework.Services.Advertising.RewardedAdEventArgs("gate", "show", "slot"), "", "show", ""),
            (new RewardedAdFailedToDisplayEventArgs("gate", "show", "no screen"), "", "show", "no screen"),
            (
                new RewardedAdFailedMemoryThresholdEventArgs("gate", "slot", true, "9"),
                "slot",
                "",
                "RewardedAd failed to display due to low memory at stage ''. Please check the logs."),
        ];
        // The second argument of three, for example, is the slot in
        // InterstitialAdEventArgs("gate", "slot", "show"), but the stage in
        // InterstitialAdFailedToLoadEventArgs("gate", "show", "no net"). Assert.All checks all
        // cases even after one has failed, and reports the failures together.
        Assert.All(cases, static testCase =>
        {
            var (args, expectedSlot, expectedStage, expectedError) = testCase;
            // A missing value and an empty one count as equal, so the table can use an empty
            // string for both.
            Assert.Equal(expectedSlot, args.SlotName ?? "");
            Assert.Equal(expectedStage, args.Stage ?? "");
            // Arguments of events that are not failures have no error message. The cast then gives
            // null, which becomes the expected empty string.
            Assert.Equal(expectedError, (args as AdFailedEventArgsBase)?.ErrorMessage ?? "");
        });
    }

    /// <summary>
    /// Two arguments are null, so the expected name also determines which of them is reported.
    /// </summary>
    [Fact]
    public void AMissingAdapterIsNamedInTheError() =>
        Assert.Equal(
            "internalAdapter",
            Assert.Throws<ArgumentNullException>(static () => new AdTypeApiBannerAd(new AdvertisingService(), null!, null!)).ParamName);

    /// <summary>Records the breadcrumbs that are added to later crash reports.</summary>
    private sealed class FakeCrashReporter(List<string> breadcrumbs) : AbstractService, ICrashReporterService
    {
        /// <summary>
        /// The interface requires this event, but the fake never raises it, so listeners are not
        /// stored.
        /// </summary>
        public event EventHandler<CrashReporterAdapterInitializedEventArgs>? OnAdapterInitialized
        {
            add { }
            remove { }
        }

        /// <summary>
        /// Appends to the list that was passed to the constructor, which is how the tests see each
        /// breadcrumb.
        /// </summary>
        public void RecordLog(string message) => breadcrumbs.Add(message);

        public void SetUserId(string userId)
        {
        }

        public void AddMetadata(string key, IReadOnlyDictionary<string, string> value)
        {
        }

        public void AddMetadata(string key, CrashReporterDelegate.MetadataCallback metadataCallback)
        {
        }

        public void RemoveMetadata(string key)
        {
        }

        public void RecordException(Exception e, IReadOnlyDictionary<string, string>? metadata = null, string? contextName = null)
        {
        }

        public void SetQid(string qid)
        {
        }

        /// <summary>
        /// The reporter claims to be ready although it has no adapters, so callers that ask this
        /// first still record their breadcrumbs.
        /// </summary>
        public bool IsInitialized() => true;

        public bool IsInitialized<T>()
            where T : class, ICrashReporterAdapter => false;

        /// <summary>
        /// Matches the generic check above: no adapter is initialized, so none can be returned.
        /// </summary>
        public T? GetAdapter<T>()
            where T : class, ICrashReporterAdapter => null;

        public void Awake()
        {
        }

        public void Start()
        {
        }

        public void Destroy()
        {
        }
    }
}
