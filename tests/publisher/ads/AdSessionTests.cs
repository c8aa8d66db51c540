using System.Text.Json.Nodes;
using Backend;
using Nexo;
using Outside;
using Outside.Advertising;
using Outside.Consent;
using Outside.Phone;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests sessions of the ad SDK, from their initialization to a change of the player.</summary>
public sealed class AdSessionTests : AdTestBase
{
    private const string SessionRequest = "session";
    private const string ConfigRequest = "getInitConfig";
    private const string ExpiredCategory = "zav.auth.expired";

    /// <summary>The ID of the only company for which <see cref="FixedConsentPlatform"/> returns a decision.</summary>
    private const string CompanyId = "fHczTMzX8";

    /// <summary>A time in seconds that is slightly longer than the SDK waits for the consent platform.</summary>
    private const double ConsentPlatformTimeout = 11;

    /// <summary>The data for advertisers before the player has decided.</summary>
    private static readonly TCFData UndecidedAdvertiserData = new(Vendors: new Dictionary<int, bool>(), TCString: "");

    /// <summary>
    /// The expected duration is the sum of the delays before the retries. Normally, a failed configuration request is retried after 1, 2, 3
    /// and 5 seconds. If the game waits for the configuration, there is only one retry, after a second.
    /// </summary>
    [Theory]
    [InlineData(false, null, null, Initialized, 0)]
    [InlineData(false, SessionRequest, null, Initialized, 0)]
    [InlineData(false, ConfigRequest, null, Initialized, 1 + 2 + 3 + 5)]
    [InlineData(true, null, null, Initialized, 0)]
    [InlineData(true, SessionRequest, null, NotInitialized, 0)]
    [InlineData(true, ConfigRequest, null, NotInitialized, 1)]
    // After the error that the session has expired, the SDK starts again with a new session, but at most twice.
    [InlineData(true, ConfigRequest, ExpiredCategory, NotInitialized, 3 * 1)]
    public void AnInitializationEndsExactlyOnceEvenIfARequestFails(
        bool waitsForConfig, string? rejectedRequest, string? errorCategory, string expectedResult, double expectedSeconds)
    {
        QADEManager.IsInitializationFlowExperimentationEnabled = waitsForConfig;
        if (rejectedRequest != null)
        {
            RejectRequests(rejectedRequest, errorCategory ?? "");
        }

        StartSession();
        var elapsedSeconds = RunUntil(() => InitializationResults.Count > 0);
        Assert.InRange(elapsedSeconds, expectedSeconds, expectedSeconds + 1);

        // Late responses and further retries must not end the initialization again.
        Host.Run(70);
        Assert.Equal([expectedResult], InitializationResults);
    }

    [Fact]
    public void AFailedPluginStartIsReported()
    {
        ChangeAdSettings(static settings => settings with { Start = AdOutcome.Failed });
        StartSessionAndWait();
        Assert.Equal(["applovin False"], InitializationResults);
    }

    /// <summary>Each session is used for two attempts, so the fifth attempt needs the third session.</summary>
    [Fact]
    public void AnExpiredSessionIsRenewedBeforeThePluginStarts()
    {
        WaitForConfigBeforeStart();
        RejectRequests(ConfigRequest, ExpiredCategory, rejectionCount: 4);
        StartSessionAndWait();
        Assert.Equal([Initialized], InitializationResults);
        Assert.Equal(3, RequestPaths.Count(static path => path.EndsWith("/session", StringComparison.Ordinal)));
    }

    [Fact]
    public void TheServerCanDisableThePlugin()
    {
        WaitForConfigBeforeStart();
        SetServerConfiguration(new JsonObject { ["nativeLayerDisabled"] = true });
        StartSessionAndWait();
        Assert.Equal([NotInitialized], InitializationResults);
        Assert.False(AdManager.IsStarted());
    }

    [Theory]
    [InlineData(0, null, "", "Empty appID Empty appVersion Invalid clientId: 0")]
    [InlineData(1, "id", "1.0", "")]
    public void MissingParametersAreReported(int clientId, string? appId, string appVersion, string expected)
    {
        Assert.Equal(expected, AdManager.ValidateInitializeSDKParameters(clientId, appId, appVersion));

        AdManager.InitializeSDKWithQadeContext(clientId, appId, context: null, appVersion);
        Assert.Equal(expected.Length > 0 ? [NotInitialized] : [], InitializationResults);
    }

    /// <summary>With two concurrent sessions, every event would be received twice.</summary>
    [Fact]
    public void ASecondStartDoesNothingWhileASessionIsRunning()
    {
        StartSessionAndWait();
        AdManager.CreateRewardedAd("slot");
        StartSession();
        Host.Run(2);
        Assert.Single(InitializationResults);
        Assert.True(AdManager.IsRewardedAdExists("slot"));
    }

    [Fact]
    public void ANewSessionCanStartAfterTheFirstHasEnded()
    {
        StartSessionAndWait();
        AdManager.CreateRewardedAd("slot");
        AdManager.Dispose();
        Assert.False(AdManager.IsStarted());

        // The ads of a session are destroyed when the next session starts.
        Assert.True(AdManager.IsRewardedAdExists("slot"));
        StartSession();
        Assert.False(AdManager.IsRewardedAdExists("slot"));

        // The end of the first session has removed all listeners.
        AdManager.OnSDKInitialized.AddListener((sdk, _) => InitializationResults.Add($"again {sdk}"));
        RunUntil(() => InitializationResults.Count > 1);
        Assert.Equal([Initialized, "again applovin"], InitializationResults);
    }

    /// <summary>In passive mode, another part of the program owns the consent platform and decides when consent is passed on.</summary>
    /// <param name="hasConsented">The player's decision, or null if the GDPR does not apply to them.</param>
    [Theory]
    [InlineData(false, "\"applovin\":false", true)]
    [InlineData(true, "\"applovin\":true", true)]
    [InlineData(null, "{}", false)]
    public void ConsentIsPassedToTheAdNetworks(bool? hasConsented, string expectedConsent, bool isSubjectToGdpr)
    {
        StartSessionInPassiveMode();
        if (hasConsented == null)
        {
            AdManager.SignalNotSubjectToGdpr();
        }
        else
        {
            PlatformServices.ConsentPlatform = new FixedConsentPlatform(hasConsented.Value);
            AdManager.ReadyToApplyConsent();

            // This consent platform never returns data for advertisers. The SDK stops waiting for them.
            Host.Run(ConsentPlatformTimeout);
        }

        Assert.Contains(expectedConsent, SimulatedAds.Consent, StringComparison.Ordinal);
        Assert.Equal(isSubjectToGdpr, SimulatedAds.IsSubjectToGdpr);
    }

    /// <summary>
    /// The player has consented to AppLovin, but rejected it in the list of vendors for advertisers. The rejection takes precedence.
    /// </summary>
    [Fact]
    public void AnAdNetworkThatIsRejectedAsAVendorReceivesNoConsent()
    {
        var configuration = CreateConsentConfiguration();
        configuration["cmp_mapping_AppLovin Ltd"] = "applovin";
        SetServerConfiguration(configuration);
        StartSessionInPassiveMode();

        var vendors = new Dictionary<string, bool> { ["AppLovin Ltd"] = false };
        PlatformServices.ConsentPlatform = new FixedConsentPlatform(hasConsented: true)
        {
            AdvertiserData = new TCFData(Vendors: new Dictionary<int, bool>(), TCString: "") { VendorsByName = vendors },
        };
        AdManager.ReadyToApplyConsent();
        Assert.Equal("""{"applovin":false}""", SimulatedAds.Consent);
    }

    /// <summary>The consent platform's default values do not count as consent.</summary>
    [Fact]
    public void ConsentIsDeniedUntilThePlayerDecides()
    {
        PlatformServices.ConsentPlatform = new FixedConsentPlatform(hasConsented: true) { AdvertiserData = UndecidedAdvertiserData };
        StartSessionAndWait();
        Assert.Contains("\"applovin\":false", SimulatedAds.Consent, StringComparison.Ordinal);
        Assert.True(SimulatedAds.IsSubjectToGdpr);
    }

    [Fact]
    public void ConsentIsResetForTheNextPlayer()
    {
        AdManager.SetUserPlayerId("123");
        StartSessionAndWait();
        AllowAllInConsentDialog();
        Assert.Contains("\"applovin\":true", SimulatedAds.Consent, StringComparison.Ordinal);

        var hasPlayerChanged = false;
        AdManager.OnSetPlayerIdCompleted.AddListener((_, _) => hasPlayerChanged = true);
        AdManager.SetUserPlayerId("456");
        RunUntil(() => hasPlayerChanged);
        Assert.Null(SimulatedAds.Consent);
        Assert.DoesNotContain(
            PlatformServices.ConsentPlatform.GetConsents()!, static consent => consent is { Status: true, IsEssential: false });
    }

    [Theory]
    [InlineData(false, true, 1)]
    [InlineData(false, false, 0)]
    [InlineData(true, false, 0)]
    public void TheConsentSettingsCanBeClosedIfTheGameAllowsIt(bool hasDecidedBefore, bool hasCloseButton, int expectedClosedCount)
    {
        StartSessionAndWait();
        if (hasDecidedBefore)
        {
            AllowAllInConsentDialog();
        }

        var closedCount = 0;
        AdManager.ShowConsentSettingsDialog(hasCloseButton, _ => closedCount++);
        WaitForPluginAndAnimations();
        Host.PressKeys(Key.Escape);
        Assert.Equal(expectedClosedCount, closedCount);
    }

    /// <summary>An older decision must never replace a newer decision.</summary>
    [Fact]
    public void OnlyTheLatestConsentIsAppliedWhenThePluginStarts()
    {
        // Before the first session, the SDK does not know the plugin.
        NativeInterface.Initialize();
        AdsRunnerBase.ApplyConsent("""{"applovin":true}""", isSubjectToGdpr: true);
        AdsRunnerBase.ApplyConsent("""{"applovin":false}""", isSubjectToGdpr: true);
        Assert.Null(SimulatedAds.Consent);

        StartSessionInPassiveMode();
        Assert.Equal("""{"applovin":false}""", SimulatedAds.Consent);
    }

    [Fact]
    public void ConsentIsAppliedImmediatelyAfterThePluginHasStarted()
    {
        StartSessionInPassiveMode();
        AdsRunnerBase.ApplyConsent("{}", isSubjectToGdpr: false);
        Assert.Equal("{}", SimulatedAds.Consent);
    }

    /// <summary>
    /// An unresponsive platform must not delay the initialization indefinitely, and its late results must not be used for later requests.
    /// </summary>
    [Fact]
    public void AnUnresponsiveConsentPlatformDeniesConsent()
    {
        PlatformServices.ConsentPlatform = new UnresponsiveConsentPlatform();
        StartSessionAndWait();
        Assert.Equal([Initialized], InitializationResults);
        Assert.Contains("\"applovin\":false", SimulatedAds.Consent, StringComparison.Ordinal);
        Assert.True(SimulatedAds.IsSubjectToGdpr);
    }

    /// <summary>Without the configuration, the plugin asks the player for consent itself.</summary>
    [Fact]
    public void AFailedConfigRequestLeavesConsentToThePlugin()
    {
        var errors = new List<string>();
        EngineConsole.MessageLogged += (message, _, kind) =>
        {
            if (kind == MessageKind.Error)
            {
                errors.Add(message);
            }
        };
        WrapPlugin(static plugin => new PluginWithoutDeviceInfo(plugin));
        StartSessionAndWait();
        Assert.Equal([Initialized], InitializationResults);
        Assert.Equal(["Error occured while making a /getInitConfig call \"Nobody knows.\""], errors);
        Assert.Contains("setGDPRConsent", SimulatedAds.Events);
    }

    /// <summary>Without the names of the ad networks, which are part of the configuration, the player's refusal would be lost.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheLoginPageOfAPublicNetworkDoesNotReplaceTheConfiguration(bool waitsForConfigBeforeStart)
    {
        QADEManager.IsInitializationFlowExperimentationEnabled = waitsForConfigBeforeStart;
        StartSessionInPassiveMode();
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = ConfigRequest, Status = 200, Body = "<html>Welcome!</html>" });
        var hasPlayerChanged = false;
        AdManager.OnSetPlayerIdCompleted.AddListener((_, _) => hasPlayerChanged = true);
        AdManager.SetUserPlayerId("123");
        RunUntil(() => hasPlayerChanged);

        PlatformServices.ConsentPlatform = new FixedConsentPlatform(hasConsented: false) { AdvertiserData = UndecidedAdvertiserData };
        AdManager.ReadyToApplyConsent();
        Assert.Contains("\"applovin\":false", SimulatedAds.Consent, StringComparison.Ordinal);
    }

    /// <summary>If restoring fails, the consent platform has no decision from the player, which does not count as consent.</summary>
    [Fact]
    public void ConsentIsDeniedIfItCannotBeRestored()
    {
        var configuration = CreateConsentConfiguration();
        configuration["cmp_ad_consent"]!["cmp_controller_id"] = "ID of an unknown player";
        SetServerConfiguration(configuration);
        StartSessionAndWait();
        Assert.Equal("""{"applovin":false}""", SimulatedAds.Consent);
        Assert.True(SimulatedAds.IsSubjectToGdpr);
    }

    /// <summary>The data for advertisers can arrive late or never. A newer decision of the player remains valid in both cases.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALateResponseDoesNotRestoreOldConsent(bool isSubjectToGdpr)
    {
        StartSessionInPassiveMode();
        PlatformServices.ConsentPlatform = new FixedConsentPlatform(hasConsented: true);
        AdManager.ReadyToApplyConsent();

        // The SDK is still waiting for the data for advertisers when the decision changes.
        Host.Run(5);
        if (isSubjectToGdpr)
        {
            PlatformServices.ConsentPlatform = new FixedConsentPlatform(hasConsented: false) { AdvertiserData = UndecidedAdvertiserData };
            AdManager.ReadyToApplyConsent();
        }
        else
        {
            AdManager.SignalNotSubjectToGdpr();
        }

        var newConsent = SimulatedAds.Consent;
        Host.Run(ConsentPlatformTimeout);
        Assert.Equal(newConsent, SimulatedAds.Consent);
        Assert.Equal(isSubjectToGdpr, SimulatedAds.IsSubjectToGdpr);
    }

    /// <summary>In passive mode, the consent platform does not belong to the ad SDK, so the SDK must not clear its session.</summary>
    [Fact]
    public void TheConsentSessionCannotBeClearedInPassiveMode()
    {
        var errors = new List<string?>();
        ConsentManager.Instance.EnablePassiveMode = true;
        ConsentManager.Instance.ClearUserSession(errors.Add, shouldHardReset: false);
        Assert.Equal(["ConsentManager: ClearUserSession cannot be invoked when Passive Mode is enabled"], errors);
    }

    /// <summary>The plugin sends the details and the optional revenue of an impression as strings that contain JSON.</summary>
    [Theory]
    [InlineData("OnDidTrackImpressionData", """{"impressionDetails":"{}"}""", 1, 0)]
    [InlineData("OnDidTrackImpressionData", """{"impressionDetails":{},"revenueDetails":{}}""", 0, 1)]
    [InlineData("OnDidTrackImpressionData", """{"impressionDetails":"{","revenueDetails":"{}"}""", 0, 1)]
    [InlineData("OnSessionStartFailure", "{", 0, 1)]
    public void UnreadablePluginMessagesAreLogged(string messageName, string content, int expectedImpressionCount, int expectedWarningCount)
    {
        StartSessionAndWait();
        var impressionCount = 0;
        var warningCount = 0;
        AdManager.OnDidTrackImpressionData.AddListener(_ => impressionCount++);
        EngineConsole.MessageLogged += (_, _, kind) => warningCount += kind == MessageKind.Warning ? 1 : 0;
        SendPluginMessage(messageName, content);
        WaitForPluginAndAnimations();
        Assert.Equal(expectedImpressionCount, impressionCount);
        Assert.Equal(expectedWarningCount, warningCount);
    }

    [Fact]
    public void ThePlayerCanChangeDuringASession()
    {
        var completedPlayerIds = new List<string?>();
        AdManager.OnSetPlayerIdCompleted.AddListener((user, _) => completedPlayerIds.Add(user.PlayerId));
        StartSessionAndWait();
        AdManager.SetUserPlayerId("123");
        RunUntil(() => completedPlayerIds.Count > 0);

        // Setting the same player again has no effect.
        AdManager.SetUserPlayerId("123");

        // The player changes even if the server rejects new sessions.
        RejectRequests(SessionRequest);
        AdManager.SetUserPlayerId("456");
        RunUntil(() => completedPlayerIds.Count > 1);
        Assert.Equal(["123", "456"], completedPlayerIds);

        // Every new context contains the current player.
        Assert.Equal("456", new UserContext().PlayerId);
        Assert.Single(InitializationResults);
    }

    [Fact]
    public void ANewPlayerDoesNotDelayTheInitialization()
    {
        // Without a session, the SDK completes the initialization with default settings.
        RejectRequests(SessionRequest);
        StartSession();
        RunUntil(HasPluginStarted);
        AdManager.SetUserPlayerId("123");
        RunUntil(() => InitializationResults.Count > 0);

        // The session of the new player must not report the end of the initialization a second time.
        Host.Run(2);
        Assert.Equal([Initialized], InitializationResults);

        static bool HasPluginStarted() =>
            SimulatedAds.Events.Any(static description => description.StartsWith("initializedConfig", StringComparison.Ordinal));
    }

    /// <summary>
    /// After several hours, the session with the server has expired. The plugin must keep the player's consent until the server responds.
    /// </summary>
    [Fact]
    public void ConsentIsKeptWhenThePlayerChangesHoursLater()
    {
        var hasPlayerChanged = false;
        AdManager.OnSetPlayerIdCompleted.AddListener((_, _) => hasPlayerChanged = true);
        StartSessionInPassiveMode();
        AdManager.SignalNotSubjectToGdpr();
        Host.Now += TimeSpan.FromHours(2);
        AdManager.SetUserPlayerId("123");
        RunUntil(() => hasPlayerChanged);
        Assert.Equal("{}", SimulatedAds.Consent);
    }

    /// <summary>The server receives the player's data. The developer console shows the request without the credentials.</summary>
    [Fact]
    public void TheConfigRequestDescribesThePlayerWithoutLoggingCredentials()
    {
        AdManager.SetUserFacebook("ada", "facebook secret");
        AdManager.AddCustomTargetingParameter("farm", "green");
        var user = new UserContext();
        user.UserAuthInfo(snId: "47", snQid: "123", snAuthToken: "session secret", snUId: null);
        StartSessionAndWait(new QadeContext(user, "2.18.4", cmpPassiveMode: true));
        var configRecord = WebJournal.Read().Single(static entry => entry.Address.EndsWith(ConfigRequest, StringComparison.Ordinal));
        var loggedRequest = configRecord.Request;
        Assert.Contains("\"alternateUserId.facebookId\":\"ada\"", loggedRequest, StringComparison.Ordinal);
        Assert.Contains("\"farm\":\"green\"", loggedRequest, StringComparison.Ordinal);
        Assert.Contains("\"user.authInfo\":", loggedRequest, StringComparison.Ordinal);
        Assert.Contains("\"client.nexoVersion\":\"13.5.0\"", loggedRequest, StringComparison.Ordinal);
        Assert.DoesNotContain("secret", loggedRequest, StringComparison.Ordinal);
    }

    /// <summary>Makes the SDK request the configuration from the ad server before it starts the plugin.</summary>
    private static void WaitForConfigBeforeStart() => QADEManager.IsInitializationFlowExperimentationEnabled = true;

    /// <summary>
    /// Starts a session in which another part of the program owns the consent platform and decides when consent is passed on.
    /// </summary>
    private void StartSessionInPassiveMode() => StartSessionAndWait(new QadeContext(userContext: null, "2.18.4", cmpPassiveMode: true));

    private void AllowAllInConsentDialog()
    {
        ConsentManager.Instance.ReadyToCollectConsent();
        WaitForPluginAndAnimations();
        Host.Tap(SceneObject.Find("Allow all")!);
        WaitForPluginAndAnimations();
    }

    /// <summary>Sets the configuration that the ad server sends to the SDK.</summary>
    private void SetServerConfiguration(JsonObject configuration)
    {
        const string GlobalRecordId = "here";
        Backend.Records<JsonObject>("ad configuration").Set(GlobalRecordId, configuration);
    }

    /// <summary>Creates a configuration in which the decision about one company applies to an ad network.</summary>
    private static JsonObject CreateConsentConfiguration() => new()
    {
        ["cmp_ad_consent"] = new JsonObject { ["cmp_vendor"] = "usercentrics", ["cmp_enable"] = true, ["cmp_reprompt"] = false },
        [$"cmp_mapping_{CompanyId}"] = "applovin",
    };

    /// <summary>Throws an exception when the device information is requested. All other calls work.</summary>
    private sealed class PluginWithoutDeviceInfo(JavaClass plugin) : JavaClass
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) =>
            method == "getDeviceInfo" ? throw new InvalidOperationException("Nobody knows.") : plugin.Invoke(method, arguments);
    }

    private class UnresponsiveConsentPlatform : IConsentPlatform
    {
        public virtual bool IsInitialized => false;

        public virtual void Initialize(ConsentPlatformSettings settings, Action<ConsentReadyStatus> onSuccess, Action<string> onError)
        {
        }

        public void RestoreUserSession(string controllerId, Action<ConsentReadyStatus> onReady, Action<string> onError)
        {
        }

        public void ClearUserSession(Action<ConsentReadyStatus> onReady, Action<string> onError)
        {
        }

        public void ShowFirstLayer(Action<ConsentResponse> onDismiss)
        {
        }

        public void ShowSecondLayer(Action<ConsentResponse> onDismiss)
        {
        }

        public virtual IReadOnlyList<ServiceConsent>? GetConsents() => null;

        public virtual void GetTCFData(Action<TCFData> callback)
        {
        }
    }

    /// <summary>
    /// Returns a fixed decision about one company. Returns data for advertisers only if <see cref="AdvertiserData"/> is set.
    /// </summary>
    private sealed class FixedConsentPlatform(bool hasConsented) : UnresponsiveConsentPlatform
    {
        public TCFData? AdvertiserData { get; init; }

        public override bool IsInitialized => true;

        /// <summary>Reports that the game still has to ask the player for consent.</summary>
        public override void Initialize(ConsentPlatformSettings settings, Action<ConsentReadyStatus> onSuccess, Action<string> onError) =>
            onSuccess(new ConsentReadyStatus(ShouldCollectConsent: true, GetConsents()));

        public override void GetTCFData(Action<TCFData> callback)
        {
            if (AdvertiserData != null)
            {
                callback(AdvertiserData);
            }
        }

        public override IReadOnlyList<ServiceConsent> GetConsents() => [new(CompanyId, hasConsented, "AppLovin", IsEssential: false)];
    }
}
