using System.Text.Json.Nodes;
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
    private const string ConfigRequest = "getInitConfig";
    private const string ExpiredCategory = "zav.auth.expired";
    private const string PluginClass = "com.quenza.sdk.mobileads.nexo.NexoHelper";

    /// <summary>The initialization reports its end exactly once, even if a step fails. Retries take a few seconds.</summary>
    [Theory]
    [InlineData(false, null, null, "applovin True", 0)]
    [InlineData(false, "session", null, "applovin True", 0)]
    [InlineData(false, ConfigRequest, null, "applovin True", 11)]
    [InlineData(true, null, null, "applovin True", 0)]
    [InlineData(true, "session", null, "unknown False", 0)]
    [InlineData(true, ConfigRequest, null, "unknown False", 1)]
    [InlineData(true, ConfigRequest, ExpiredCategory, "unknown False", 3)]
    public void EachInitializationEndsOnce(
        bool fetchesConfigFirst, string? rejectedRequest, string? category, string expected, double seconds)
    {
        QADEManager.IsInitializationFlowExperimentationEnabled = fetchesConfigFirst;
        if (rejectedRequest != null)
        {
            RejectRequests(rejectedRequest, category ?? "");
        }

        StartSession();
        var elapsedSeconds = RunUntil(() => InitializationResults.Count > 0);
        Assert.InRange(elapsedSeconds, seconds, seconds + 1);

        Host.Run(70);
        Assert.Equal([expected], InitializationResults);
    }

    [Fact]
    public void AFailedPluginStartIsReported()
    {
        ChangeAdSettings(static settings => settings with { Start = AdOutcome.Failed });
        StartSessionAndWait();
        Assert.Equal(["applovin False"], InitializationResults);
    }

    [Fact]
    public void AnExpiredSessionIsRenewedBeforeThePluginStarts()
    {
        QADEManager.IsInitializationFlowExperimentationEnabled = true;
        RejectRequests(ConfigRequest, ExpiredCategory, times: 4);
        StartSessionAndWait();
        Assert.Equal(["applovin True"], InitializationResults);
        Assert.Equal(3, RequestPaths.Count(static path => path.EndsWith("/session", StringComparison.Ordinal)));
    }

    [Fact]
    public void TheServerCanDisableThePlugin()
    {
        QADEManager.IsInitializationFlowExperimentationEnabled = true;
        Backend.Records<object>("ad configuration").Set("here", new { nativeLayerDisabled = true });
        StartSessionAndWait();
        Assert.Equal(["unknown False"], InitializationResults);
        Assert.False(AdManager.IsStarted());
    }

    [Theory]
    [InlineData(0, null, "", "Empty appID Empty appVersion Invalid clientId: 0")]
    [InlineData(1, "id", "1.0", "")]
    public void MissingParametersAreReported(int clientId, string? appId, string appVersion, string expected)
    {
        Assert.Equal(expected, AdManager.ValidateInitializeSDKParameters(clientId, appId, appVersion));

        AdManager.InitializeSDKWithQadeContext(clientId, appId, context: null, appVersion);
        Assert.Equal(expected.Length > 0 ? ["unknown False"] : [], InitializationResults);
    }

    /// <summary>With two concurrent sessions, every event would be received twice.</summary>
    [Fact]
    public void ANewSessionStartsOnlyAfterTheFirstHasEnded()
    {
        StartSessionAndWait();
        AdManager.CreateRewardedAd("slot");
        StartSession();
        Host.Run(2);
        Assert.Single(InitializationResults);
        Assert.True(AdManager.IsRewardedAdExists("slot"));

        AdManager.Dispose();
        Assert.True(AdManager.IsRewardedAdExists("slot"));
        Assert.False(AdManager.IsStarted());

        AdManager.OnSDKInitialized.AddListener((sdk, _) => InitializationResults.Add($"again {sdk}"));
        StartSession();
        Assert.False(AdManager.IsRewardedAdExists("slot"));

        RunUntil(() => InitializationResults.Count > 1);
        Assert.Equal(["applovin True", "again applovin"], InitializationResults);
    }

    /// <summary>In passive mode, another part of the program owns the consent platform and decides when consent is passed on.</summary>
    [Theory]
    [InlineData(false, "\"applovin\":false", true)]
    [InlineData(true, "\"applovin\":true", true)]
    [InlineData(null, "{}", false)]
    public void ConsentIsPassedToTheAdNetworks(bool? isAllowed, string expected, bool isSubjectToGdpr)
    {
        StartSessionAndWait(new QadeContext(userContext: null, "2.18.4", cmpPassiveMode: true));
        if (isAllowed == null)
        {
            AdManager.SignalNotSubjectToGdpr();
        }
        else
        {
            PlatformServices.ConsentPlatform = new FixedConsentPlatform(isAllowed.Value);
            AdManager.ReadyToApplyConsent();
            Host.Run(11);
        }

        Assert.Contains(expected, SimulatedAds.Consent, StringComparison.Ordinal);
        Assert.Equal(isSubjectToGdpr, SimulatedAds.IsSubjectToGdpr);
    }

    /// <summary>The player can consent to a company but not to its partners.</summary>
    [Fact]
    public void ARejectedVendorReceivesNoConsent()
    {
        Backend.Records<JsonObject>("ad configuration").Set("here", new JsonObject
        {
            ["cmp_ad_consent"] = new JsonObject { ["cmp_vendor"] = "usercentrics", ["cmp_enable"] = true, ["cmp_reprompt"] = false },
            ["cmp_mapping_fHczTMzX8"] = "applovin",
            ["cmp_mapping_AppLovin Ltd"] = "applovin",
        });
        StartSessionAndWait(new QadeContext(userContext: null, "2.18.4", cmpPassiveMode: true));
        PlatformServices.ConsentPlatform = new FixedConsentPlatform(isAllowed: true)
        {
            Data = new TCFData(
                new Dictionary<int, bool>(), "") { VendorsByName = new Dictionary<string, bool> { ["AppLovin Ltd"] = false } },
        };
        AdManager.ReadyToApplyConsent();
        Assert.Equal("""{"applovin":false}""", SimulatedAds.Consent);
    }

    /// <summary>The consent platform's default values do not count as consent.</summary>
    [Fact]
    public void ConsentIsDeniedUntilThePlayerDecides()
    {
        PlatformServices.ConsentPlatform = new FixedConsentPlatform(isAllowed: true)
        {
            Data = new TCFData(new Dictionary<int, bool>(), ""),
        };
        StartSessionAndWait();
        Assert.Contains("\"applovin\":false", SimulatedAds.Consent, StringComparison.Ordinal);
        Assert.True(SimulatedAds.IsSubjectToGdpr);
    }

    [Fact]
    public void ConsentIsResetForTheNextPlayer()
    {
        var players = new List<string?>();
        AdManager.SetUserPlayerId("123");
        StartSessionAndWait();
        ConsentManager.Instance.ReadyToCollectConsent();
        Host.Run(0.5);
        Host.Tap(SceneObject.Find("Allow all")!);
        Host.Run(0.5);
        Assert.Contains("\"applovin\":true", SimulatedAds.Consent, StringComparison.Ordinal);

        AdManager.OnSetPlayerIdCompleted.AddListener((user, _) => players.Add(user.PlayerId));
        AdManager.SetUserPlayerId("456");
        RunUntil(() => players.Count > 0);
        Assert.Null(SimulatedAds.Consent);
        Assert.DoesNotContain(
            PlatformServices.ConsentPlatform.GetConsents()!, static company => company is { Status: true, IsEssential: false });
    }

    [Theory]
    [InlineData(false, true, 1)]
    [InlineData(false, false, 0)]
    [InlineData(true, false, 0)]
    public void TheConsentSettingsCanBeClosedIfTheGameAllowsIt(bool hasAnswered, bool hasCloseButton, int expectedCount)
    {
        var closedCount = 0;
        StartSessionAndWait();
        if (hasAnswered)
        {
            ConsentManager.Instance.ReadyToCollectConsent();
            Host.Run(0.5);
            Host.Tap(SceneObject.Find("Allow all")!);
        }

        AdManager.ShowConsentSettingsDialog(hasCloseButton, _ => closedCount++);
        Host.Run(0.5);
        Host.PressKeys(Key.Escape);
        Assert.Equal(expectedCount, closedCount);
    }

    /// <summary>An older decision must never replace a newer decision.</summary>
    [Fact]
    public void OnlyTheLatestConsentIsAppliedWhenThePluginStarts()
    {
        _ = new AdsRunner();
        AdsRunnerBase.ApplyConsent("""{"applovin":true}""", isSubjectToGdpr: true);
        AdsRunnerBase.ApplyConsent("""{"applovin":false}""", isSubjectToGdpr: true);
        Assert.Null(SimulatedAds.Consent);

        StartSessionAndWait(new QadeContext(userContext: null, "2.18.4", cmpPassiveMode: true));
        Assert.Equal("""{"applovin":false}""", SimulatedAds.Consent);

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
        Assert.Equal(["applovin True"], InitializationResults);
        Assert.Contains("\"applovin\":false", SimulatedAds.Consent, StringComparison.Ordinal);
        Assert.True(SimulatedAds.IsSubjectToGdpr);
    }

    /// <summary>Without the configuration, the plugin asks the player for consent itself.</summary>
    [Fact]
    public void AFailedConfigRequestLeavesConsentToThePlugin()
    {
        var errors = new List<string>();
        EngineConsole.MessageLogged += (text, _, kind) => errors.AddRange(kind == MessageKind.Error ? [text] : []);
        PlatformServices.Java.Register(PluginClass, new PluginWithoutDeviceInfo(PlatformServices.Java.GetClass(PluginClass)));
        StartSessionAndWait();
        Assert.Equal(["applovin True"], InitializationResults);
        Assert.Equal(["Error occured while making a /getInitConfig call \"Nobody knows.\""], errors);
        Assert.Contains("setGDPRConsent", SimulatedAds.Events);
    }

    /// <summary>If restoring fails, the consent platform has no decision from the player, which does not count as consent.</summary>
    [Fact]
    public void ConsentIsDeniedIfItCannotBeRestored()
    {
        Backend.Records<JsonObject>("ad configuration").Set("here", new JsonObject
        {
            ["cmp_ad_consent"] = new JsonObject
            {
                ["cmp_vendor"] = "usercentrics", ["cmp_enable"] = true, ["cmp_reprompt"] = false, ["cmp_controller_id"] = "of nobody",
            },
            ["cmp_mapping_fHczTMzX8"] = "applovin",
        });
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
        StartSessionAndWait(new QadeContext(userContext: null, "2.18.4", cmpPassiveMode: true));
        PlatformServices.ConsentPlatform = new FixedConsentPlatform(isAllowed: true);
        AdManager.ReadyToApplyConsent();
        Host.Run(5);
        if (isSubjectToGdpr)
        {
            PlatformServices.ConsentPlatform = new FixedConsentPlatform(isAllowed: false)
            {
                Data = new TCFData(new Dictionary<int, bool>(), ""),
            };
            AdManager.ReadyToApplyConsent();
        }
        else
        {
            AdManager.SignalNotSubjectToGdpr();
        }

        var expectedConsent = SimulatedAds.Consent;
        Host.Run(11);
        Assert.Equal(expectedConsent, SimulatedAds.Consent);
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

    /// <summary>Unreadable messages are logged, and invalid impressions are not reported.</summary>
    [Theory]
    [InlineData("OnDidTrackImpressionData", """{"impressionDetails":"{}"}""", 1, 0)]
    [InlineData("OnDidTrackImpressionData", """{"impressionDetails":{},"revenueDetails":{}}""", 0, 1)]
    [InlineData("OnDidTrackImpressionData", """{"impressionDetails":"{","revenueDetails":"{}"}""", 0, 1)]
    [InlineData("OnSessionStartFailure", "{", 0, 1)]
    public void MalformedMessagesAreLogged(string message, string text, int impressions, int warnings)
    {
        StartSessionAndWait();
        var impressionCount = 0;
        var warningCount = 0;
        AdManager.OnDidTrackImpressionData.AddListener(_ => impressionCount++);
        EngineConsole.MessageLogged += (_, _, kind) => warningCount += kind == MessageKind.Warning ? 1 : 0;
        NativeMessages.Send("QuenzaMobileAdsObject", message, text);
        Host.RunFrames(2);
        Assert.Equal(impressions, impressionCount);
        Assert.Equal(warnings, warningCount);
    }

    [Fact]
    public void ANewPlayerIsSetWithoutARestart()
    {
        var players = new List<string?>();
        AdManager.OnSetPlayerIdCompleted.AddListener((user, _) => players.Add(user.PlayerId));
        StartSessionAndWait();
        AdManager.SetUserPlayerId("123");
        RunUntil(() => players.Count > 0);
        AdManager.SetUserPlayerId("123");
        RejectRequests("session");
        AdManager.SetUserPlayerId("456");
        RunUntil(() => players.Count > 1);
        Assert.Equal(["123", "456"], players);
        Assert.Single(InitializationResults);
        Assert.Equal("456", new UserContext().PlayerId);
    }

    [Fact]
    public void ANewPlayerDoesNotDelayTheInitialization()
    {
        RejectRequests("session");
        StartSession();
        RunUntil(static () => SimulatedAds.Events.Any(static text => text.StartsWith("initializedConfig", StringComparison.Ordinal)));
        AdManager.SetUserPlayerId("123");
        RunUntil(() => InitializationResults.Count > 0);
        Host.Run(2);
        Assert.Equal(["applovin True"], InitializationResults);
    }

    /// <summary>
    /// The server's session has expired after several hours. The plugin must not lose the player's decision before the server responds.
    /// </summary>
    [Fact]
    public void ConsentIsKeptWhenThePlayerChangesHoursLater()
    {
        var players = 0;
        AdManager.OnSetPlayerIdCompleted.AddListener((_, _) => players++);
        StartSessionAndWait(new QadeContext(userContext: null, "2.18.4", cmpPassiveMode: true));
        AdManager.SignalNotSubjectToGdpr();
        Host.Now += TimeSpan.FromHours(2);
        AdManager.SetUserPlayerId("123");
        RunUntil(() => players > 0);
        Assert.Equal("{}", SimulatedAds.Consent);
    }

    /// <summary>The server receives the player's data. The developer console shows the request without the credentials.</summary>
    [Fact]
    public void TheConfigRequestDescribesThePlayerWithoutLoggingSecrets()
    {
        AdManager.SetUserFacebook("ada", "facebook secret");
        AdManager.AddCustomTargetingParameter("farm", "green");
        var user = new UserContext();
        user.UserAuthInfo("47", "123", "session secret", snUId: null);
        StartSessionAndWait(new QadeContext(user, "2.18.4", cmpPassiveMode: true));
        var request = WebJournal.Read().Single(static record => record.Address.EndsWith(ConfigRequest, StringComparison.Ordinal)).Request;
        Assert.Contains("\"alternateUserId.facebookId\":\"ada\"", request, StringComparison.Ordinal);
        Assert.Contains("\"farm\":\"green\"", request, StringComparison.Ordinal);
        Assert.Contains("\"user.authInfo\":", request, StringComparison.Ordinal);
        Assert.Contains("\"client.nexoVersion\":\"13.5.0\"", request, StringComparison.Ordinal);
        Assert.DoesNotContain("secret", request, StringComparison.Ordinal);
    }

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

    /// <summary>Returns a fixed decision about one company. Returns data for advertisers only if <see cref="Data"/> is set.</summary>
    private sealed class FixedConsentPlatform(bool isAllowed) : UnresponsiveConsentPlatform
    {
        public TCFData? Data { get; init; }

        public override bool IsInitialized => true;

        /// <summary>Reports that the player must still be asked.</summary>
        public override void Initialize(ConsentPlatformSettings settings, Action<ConsentReadyStatus> onSuccess, Action<string> onError) =>
            onSuccess(new ConsentReadyStatus(ShouldCollectConsent: true, GetConsents()));

        public override void GetTCFData(Action<TCFData> callback)
        {
            if (Data != null)
            {
                callback(Data);
            }
        }

        public override IReadOnlyList<ServiceConsent> GetConsents() => [new("fHczTMzX8", isAllowed, "AppLovin", IsEssential: false)];
    }
}
