/*
 * Checks the studio's consent service, CMPService, on a headless host whose time the tests advance
 * by hand. A test chooses the platform in PlatformServices.ConsentPlatform and puts settings or
 * stored data in place, then starts the service through StartService, which rebuilds the global
 * service locator. Initialize or another call then takes a callback, and the test runs frames or
 * seconds before it compares the collected results and the stored preferences. Preferences outlive
 * a restart of the service, so a test can simulate a second session by calling StartService again.
 */
using Nexo;
using Outside;
using Outside.Consent;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Persistence.Adapters;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>Tests how the studio's service starts the consent platform and stores the player's consent.</summary>
public sealed class ConsentServiceTests : IDisposable
{
    /// <summary>
    /// The tests read and write this preference directly, so the key must match the one that the
    /// service uses.
    /// </summary>
    private const string FeaturesKey = "cmp_features_data";

    /// <summary>The time that a dialog needs to open or close.</summary>
    private const double DialogAnimationSeconds = 0.5;

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so each case starts with its
    /// own host and an empty list of results.
    /// </summary>
    private readonly HeadlessHost _host = new();

    /// <summary>The results that the service has reported to the callbacks of the test.</summary>
    private readonly List<bool> _reportedResults = [];

    public void Dispose() => _host.Dispose();

    [Fact]
    public void EveryCallerIsNotifiedInTheNextFrame()
    {
        var service = StartService();
        service.Initialize(_reportedResults.Add);
        service.Initialize(_reportedResults.Add);
        // The service must not call back from within Initialize, even if the platform answers
        // quickly.
        Assert.Empty(_reportedResults);
        _host.RunFrames();
        Assert.Equal([true, true], _reportedResults);
    }

    [Fact]
    public void TheConsentIsStoredWhenTheDialogCloses()
    {
        var service = StartAndInitializeService();
        // A started platform alone stores nothing: the features are written after the player's
        // choice.
        Assert.True(service.ShouldCollectConsent);
        Assert.False(Preferences.Has(FeaturesKey));

        ChooseConsent(service, "Refuse all");
        Assert.True(service.IsConsentCollected);

        // Feature 1 is the consent platform itself, which players cannot refuse.
        Assert.StartsWith(
            """{"featureAvailability":[{"feature":1,"status":true,"isEssential":true,"value":"H1Vl5NidjWX","name":"Usercentrics","isNotEmpty":true},{"feature":2,"status":false,""",
            Preferences.GetText(FeaturesKey),
            StringComparison.Ordinal);
    }

    /// <summary>The service waits three seconds for the platform.</summary>
    [Fact]
    public void AStoredConsentIsUsedIfThePlatformDoesNotRespond()
    {
        // This first session initializes without a callback, so the list of results is still empty
        // when the second session begins.
        var service = StartAndInitializeService();
        ChooseConsent(service, "Refuse all");

        // The silent platform must be in place before the restart. The consent from the first
        // session is still in the preferences.
        PlatformServices.ConsentPlatform = new DelayedConsentPlatform();
        service = StartService();
        service.Initialize(_reportedResults.Add);
        // The two runs enclose the time limit: nothing is reported at 2.9 seconds, and the result
        // has arrived at 3.1 seconds.
        _host.Run(2.9);
        Assert.Empty(_reportedResults);
        _host.Run(0.2);
        // The result tells whether the platform has started, not whether a consent is available,
        // so it is false despite the stored one.
        Assert.Equal([false], _reportedResults);

        // The consent platform itself is essential, so the player cannot refuse it.
        var features = service.GetFeatureAvailabilityData()!.Value.Value!;
        var allowedFeatures = features.Where(static feature => feature is { Status: true, IsNotEmpty: true });
        Assert.Equal([CMPFeatures.Usercentrics], allowedFeatures.Select(static feature => feature.Feature));
    }

    /// <summary>Without a stored consent, the service waits ten seconds for the platform.</summary>
    [Fact]
    public void ALateResponseIsStoredWithoutASecondCallback()
    {
        var platform = new DelayedConsentPlatform();
        PlatformServices.ConsentPlatform = platform;
        var service = StartService();
        // Both calls register a callback, so the timeout reports false twice.
        service.Initialize(_reportedResults.Add);
        service.WhenInitialized(_reportedResults.Add);
        _host.Run(10.1);
        Assert.Equal([false, false], _reportedResults);

        // The service maps this template ID to feature 2, which the stored text must then show as
        // allowed.
        var firebaseConsent = new ServiceConsent(TemplateId: "42vRvlulK96R-F", Status: true, "Firebase", IsEssential: false);
        // This calls the service's success handler directly, so the data is stored without running
        // another frame.
        platform.CompleteInitialization(new ConsentReadyStatus(ShouldCollectConsent: false, [firebaseConsent]));
        Assert.Equal([false, false], _reportedResults);
        const string allowedFirebase = "\"feature\":2,\"status\":true";
        Assert.Contains(allowedFirebase, Preferences.GetText(FeaturesKey), StringComparison.Ordinal);
        // The late response still counts as a start, although the earlier callbacks were told
        // false.
        Assert.True(service.WhenInitialized(_reportedResults.Add));
    }

    /// <summary>
    /// The first start reports false in both cases. The second adds false for Failed and true for
    /// Ready, so the expected lists are [false, false] and [false, true].
    /// </summary>
    [Theory]
    [InlineData(ConsentPlatformOutcome.Failed)]
    [InlineData(ConsentPlatformOutcome.Ready)]
    public void AFailedStartCanBeRepeated(ConsentPlatformOutcome secondOutcome)
    {
        var platform = (SimulatedConsentPlatform)PlatformServices.ConsentPlatform;
        platform.Outcome = ConsentPlatformOutcome.Failed;
        var service = StartService();
        service.Initialize(_reportedResults.Add);
        // The first failure must be reported before the outcome changes, or both calls could see
        // the second outcome.
        _host.RunFrames();
        platform.Outcome = secondOutcome;
        service.Initialize(_reportedResults.Add);
        _host.RunFrames();
        Assert.Equal([false, secondOutcome == ConsentPlatformOutcome.Ready], _reportedResults);
    }

    /// <summary>
    /// The consent string contains the player's decisions. The service checks whether the platform has one, and repeats the check five
    /// times, once per second.
    /// </summary>
    [Fact]
    public void AMissingConsentStringIsReportedAfterAllChecks()
    {
        var service = StartAndInitializeService();
        service.CheckTCFStringExists(_reportedResults.Add, allowRetryOnce: true);
        // After 3.5 seconds some checks are still to come, so nothing may be reported yet. The
        // next run brings the total to 8.5 seconds, which is beyond the last check.
        _host.Run(3.5);
        Assert.Empty(_reportedResults);
        _host.Run(5);
        Assert.Equal([false], _reportedResults);
    }

    [Fact]
    public void AConsentStringIsFoundIfThePlayerDecidesDuringTheChecks()
    {
        var service = StartAndInitializeService();
        service.CheckTCFStringExists(_reportedResults.Add, allowRetryOnce: true);
        // The player decides after the first second, while checks remain. The result must be a
        // single true, without an earlier false.
        _host.Run(1);
        ChooseConsent(service, "Allow all");
        _host.Run(5);
        Assert.Equal([true], _reportedResults);
        Assert.Equal(service.GetTCFStringCache(), Preferences.GetText("cmp_tcf_string_cache"));

        // All consent strings of the current format begin with this letter.
        Assert.StartsWith("C", service.GetTCFStringCache(), StringComparison.Ordinal);
    }

    [Fact]
    public void StoredConsentIsDeletedEvenIfThePlatformWasNotStarted()
    {
        var platform = (SimulatedConsentPlatform)PlatformServices.ConsentPlatform;
        // The dialog is opened on the platform itself, so the service that is created below has
        // never been initialized when it deletes the data.
        platform.ShowFirstLayer(static _ => { });
        _host.Run(DialogAnimationSeconds);
        _host.Tap(SceneObject.Find("Allow all")!);
        Assert.True(Preferences.Has("consent_platform"));
        StartService().DeleteAll();
        Assert.False(Preferences.Has("consent_platform"));
    }

    /// <summary>A feature as a value stands for a map that contains only this feature.</summary>
    [Theory]
    [InlineData("UsercentricsSettingsId", 5, false)]
    [InlineData("UsercentricsSettingsId", "ours", true)]
    [InlineData("UsercentricsAndroidStatusBarColor", "#123456", true)]
    [InlineData("UsercentricsFeatureTemplateIdMap", "none", false)]
    [InlineData("UsercentricsFeatureTemplateIdMap", CMPFeatures.Unknown, false)]
    [InlineData("UsercentricsFeatureTemplateIdMap", CMPFeatures.Firebase, true)]
    public void InvalidSettingsStopTheService(string key, object value, bool isAccepted)
    {
        // The settings must exist before the service starts, because it checks them while loading.
        // An enum value is wrapped in an array with one pair, since attribute arguments cannot
        // hold tuples.
        ContextBuilder.Create().BeginContext("CMPService").PutData(key, value is CMPFeatures feature ? new[] { (feature, "id") } : value);
        StartService();
        // A service that rejects its settings is missing from the locator, although StartService
        // still returns the object.
        Assert.Equal(isAccepted, ServiceLocator.Instance.HasService<ICMPService>());
    }

    /// <summary>
    /// The first text is valid JSON without a list, the second is not JSON at all. Both must give
    /// null instead of an exception.
    /// </summary>
    [Theory]
    [InlineData("""{"featureAvailability":null}""")]
    [InlineData("{barn")]
    public void UnreadableDataIsNotAConsent(string storedFeatures)
    {
        Preferences.SetText(FeaturesKey, storedFeatures);
        Assert.Null(StartService().GetFeatureAvailabilityData());
    }

    /// <summary>Starts the given service, or a new one if it is null, as if the game had just restarted.</summary>
    internal static CMPService StartService(CMPService? service = null)
    {
        // The services of the previous session must go first, so that the new ones are loaded in
        // their place. Preferences are left alone, which the tests of stored consent rely on.
        ServiceLocator.Instance.Destroy();
        service ??= new CMPService();
        ServiceLocator.Instance.LoadServices(new()
        {
            [typeof(IPersistencyService)] = new PersistencyService([new PlayerPrefsAdapter()]),
            [typeof(ICMPService)] = service,
        });
        return service;
    }

    private CMPService StartAndInitializeService()
    {
        var service = StartService();
        service.Initialize(null);
        // The platform's answer is reported in the next frame, so the service is not ready before
        // this.
        _host.RunFrames();
        return service;
    }

    /// <summary>Opens the consent dialog and taps a button, which closes the dialog.</summary>
    private void ChooseConsent(CMPService service, string button)
    {
        var isDismissed = false;
        // The second callback runs if the dialog cannot open, and fails the test at that point
        // instead of at the missing button.
        service.ShowConsentDialog(() => isDismissed = true, static () => Assert.Fail("The dialog cannot be shown."));
        _host.Run(DialogAnimationSeconds);
        _host.Tap(SceneObject.Find(button)!);
        // No frame runs after the tap, so the service must report the closing during the tap
        // itself.
        Assert.True(isDismissed);
    }

    /// <summary>
    /// A platform that stays silent until the test calls CompleteInitialization, which makes
    /// timeouts and late responses repeatable. The members that throw are not needed for starting
    /// the service.
    /// </summary>
    private sealed class DelayedConsentPlatform : IConsentPlatform
    {
        private ConsentReadyStatus? _status;

        /// <summary>
        /// Until Initialize has run, calling this does nothing and the platform stays
        /// uninitialized.
        /// </summary>
        public Action<ConsentReadyStatus> CompleteInitialization { get; private set; } = static _ => { };

        public bool IsInitialized => _status != null;

        /// <summary>
        /// Keeps the success handler for later and never calls onError, so the service sees neither
        /// success nor failure.
        /// </summary>
        public void Initialize(ConsentPlatformSettings settings, Action<ConsentReadyStatus> onSuccess, Action<string> onError) =>
            CompleteInitialization = status =>
            {
                // The status is set before the handler runs, so a handler that asks for
                // IsInitialized or GetConsents already gets the new state.
                _status = status;
                onSuccess(status);
            };

        public void RestoreUserSession(string controllerId, Action<ConsentReadyStatus> onReady, Action<string> onError) =>
            throw new NotSupportedException();

        public void ClearUserSession(Action<ConsentReadyStatus> onReady, Action<string> onError) => throw new NotSupportedException();

        public void ShowFirstLayer(Action<ConsentResponse> onDismiss) => throw new NotSupportedException();

        public void ShowSecondLayer(Action<ConsentResponse> onDismiss) => throw new NotSupportedException();

        public IReadOnlyList<ServiceConsent>? GetConsents() => _status?.Consents;

        public void GetTCFData(Action<TCFData> callback) => throw new NotSupportedException();
    }
}
