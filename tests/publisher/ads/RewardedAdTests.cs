using System.Globalization;
using Nexo;
using Outside.Advertising;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests rewarded ads and the validation of their rewards.</summary>
public sealed class RewardedAdTests : AdTestBase
{
    private readonly List<string> _events = [];

    public RewardedAdTests()
    {
        AdManager.OnRewardedAdLoaded.AddListener((_, args) => _events.Add($"loaded {args.LoadedAdDetails?.SlotName}"));
        AdManager.OnRewardedAdDisplayed.AddListener((_, args) => _events.Add($"displayed at {args.SurfaceName}"));
        AdManager.OnRewardedAdDismissedWithResult.AddListener(
            (_, args) => _events.Add(
                $"dismissed {(args.DidReceiveCredit ? "with" : "without")} credit at {args.SurfaceName}, "
                + $"ID length {args.ImpressionId?.Length}"));
        AdManager.OnRewardedAdFailedToDisplay.AddListener((_, args) => _events.Add($"not displayed at {args.SurfaceName}"));
        AdManager.OnRewardedAdFailedToLoad.AddListener(
            (_, args) => _events.Add($"not loaded, error {args.AdLifeCycleCallbackDetails?.ErrorCode}"));
        AdManager.OnRewardedAdFailedMemoryThreshold.AddListener(
            (_, args) => _events.Add($"low memory at {args.SurfaceName} during {args.Stage}"));
        AdManager.OnCreditValidationSuccess.AddListener(args => _events.Add($"credit for {args.SlotName}: {args.RewardType}"));
        AdManager.OnCreditValidationFailure.AddListener(args => _events.Add($"no credit: {args.ErrorCode}{args.ErrorMessage}"));
    }

    /// <summary>An ad can only be shown after it has loaded. The ID of each impression has 32 characters.</summary>
    [Theory]
    [InlineData(
        AdOutcome.Succeeded, AdOutcome.Succeeded, AdViewerBehavior.WatchesToEnd,
        "loaded slot", "displayed at gate", "dismissed with credit at gate, ID length 32", "credit for slot: VIDEO")]
    [InlineData(
        AdOutcome.Succeeded, AdOutcome.Succeeded, AdViewerBehavior.ClosesImmediately,
        "loaded slot", "displayed at gate", "dismissed without credit at gate, ID length 32")]
    [InlineData(AdOutcome.Succeeded, AdOutcome.Failed, AdViewerBehavior.WatchesToEnd, "loaded slot", "not displayed at gate")]
    [InlineData(AdOutcome.Succeeded, AdOutcome.LowMemory, AdViewerBehavior.WatchesToEnd, "loaded slot", "low memory at gate during show")]
    [InlineData(AdOutcome.Failed, AdOutcome.Succeeded, AdViewerBehavior.WatchesToEnd, "not loaded, error 204", "not displayed at gate")]
    public void EventsAreRaisedInOrder(
        AdOutcome loadOutcome, AdOutcome showOutcome, AdViewerBehavior viewer, params string[] expectedEvents)
    {
        StartSessionAndWait();
        ChangeAdSettings(settings => settings with { Load = loadOutcome, Show = showOutcome, Viewer = viewer });
        AdManager.PrecacheRewardedAd("slot");
        WaitForPluginAndAnimations();
        Assert.Equal(loadOutcome == AdOutcome.Succeeded, AdManager.IsRewardedAdAvailable("slot"));

        AdManager.ShowRewardedAd("slot", "gate");
        WaitForPluginAndAnimations();
        Assert.Equal(expectedEvents, _events);
    }

    /// <summary>The plugin identifies ads by numbers, half of which are negative. Swedish texts use a different minus sign.</summary>
    [Fact]
    public void NegativeAdIdsAreParsedInEveryCulture()
    {
        var originalCulture = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("sv-SE");
        StartSessionAndWait();
        AdManager.PrecacheRewardedAd("slot");
        AdManager.PrecacheRewardedAd("other");
        WaitForPluginAndAnimations();
        CultureInfo.CurrentCulture = originalCulture;
        Assert.Equal(["loaded other", "loaded slot"], _events.Order());
    }

    /// <summary>The plugin does not escape the fields of these messages.</summary>
    /// <param name="content">
    /// The content of the message, where {ad} stands for the hash code of the ad. For a dismissed ad, the other fields are 1 if the player
    /// receives a credit, the surface and the impression ID.
    /// </param>
    /// <param name="expectedEvents">The expected events, or an empty string if the message cannot be read.</param>
    [Theory]
    [InlineData("OnRewardedAdDismissed", "{ad}:1:surf:imp", "dismissed with credit at surf, ID length 3")]
    [InlineData("OnRewardedAdDismissed", "{ad}:yes:surf:imp", "dismissed without credit at surf, ID length 3")]
    [InlineData("OnRewardedAdDismissed", "{ad}:1::imp:more", "dismissed with credit at , ID length 3")]
    [InlineData("OnRewardedAdDismissed", "{ad}:1:surf", "")]
    [InlineData("OnRewardedAdDismissed", "0:1:surf:imp", "")]
    [InlineData("OnRewardedAdDismissed", "", "")]
    [InlineData("OnRewardedAdLoaded", "no JSON", "")]
    [InlineData("OnRewardedAdFailedMemoryThreshold", "{ad}:soon:surf", "low memory at surf during soon")]
    [InlineData("OnCreditAvailable", "[1", "")]
    [InlineData("OnMediatorSdkInitializationFinished", "{{", "")]
    public void OnlyReadablePluginMessagesRaiseEvents(string messageName, string content, string expectedEvents)
    {
        StartSessionAndWait();
        var recorder = WrapPlugin(static plugin => new PluginObjectRecorder(plugin));
        AdManager.CreateRewardedAd("slot");
        var adHashCode = Assert.Single(recorder.CreatedHashCodes);
        SendPluginMessage(messageName, content.Replace("{ad}", $"{adHashCode}", StringComparison.Ordinal));
        WaitForPluginAndAnimations();
        Assert.Equal(expectedEvents, string.Join(", ", _events));
    }

    /// <summary>
    /// An expired reward can never be validated and is discarded. After other errors, the validation is repeated at the next start.
    /// </summary>
    [Theory]
    [InlineData("", "credit for slot: VIDEO", 0)]
    [InlineData(Credit.E_W2E_EXPIRED_CLAIM, "no credit: Validation Error", 0)]
    [InlineData("500", "no credit: Validation Error", 1)]
    public void ARewardIsStoredUntilItsValidationIsFinal(string errorCode, string expectedEvent, int expectedStoredCount)
    {
        WatchAd(errorCode);
        Assert.Equal(expectedEvent, _events[^1]);

        var storedRewards = RecordJson.Read<List<AdReward>>(Preferences.GetText("practice_ad_credits")!)!;
        Assert.Equal(expectedStoredCount, storedRewards.Count);
    }

    [Theory]
    [InlineData("")]
    [InlineData(Credit.E_W2E_EXPIRED_CLAIM)]
    [InlineData("500")]
    public void OnlyTheFirstValidationResultOfARewardIsReported(string errorCode)
    {
        string? impressionId = null;
        AdManager.OnRewardedAdDismissedWithResult.AddListener((_, args) => impressionId = args.ImpressionId);
        WatchAd(errorCode);
        _events.Clear();
        SendPluginMessage("OnValidationFailure", $$"""{"impressionId":"{{impressionId}}","errorCode":"1"}""");
        SendPluginMessage("OnValidationSuccess", $$$"""{"impressionId":"{{{impressionId}}}","reward":{}}""");
        WaitForPluginAndAnimations();
        Assert.Empty(_events);
    }

    /// <summary>A validation without reward details grants nothing.</summary>
    [Fact]
    public void AValidationWithoutARewardFails()
    {
        StartSessionAndWait();
        SendPluginMessage("OnCreditAvailable", """{"impressionId":"7","slotName":"slot"}""");
        SendPluginMessage("OnValidationSuccess", """{"impressionId":"7","reward":{}}""");
        WaitForPluginAndAnimations();
        Assert.Equal(["no credit: Validation Error"], _events);
    }

    [Fact]
    public void AdsAreUnavailableBeforeASession()
    {
        AdManager.PrecacheRewardedAd("slot");
        AdManager.ShowRewardedAd("slot", "gate");
        AdManager.CreateBannerAd("slot", BannerPosition.Top, useSafeAreaOnly: true);
        Assert.Null(AdManager.GetRewardedAd("slot"));
        Assert.False(AdManager.IsBannerAdExists("slot"));

        WaitForPluginAndAnimations();
        Assert.Empty(_events);
    }

    /// <summary>Starts a session and watches an ad to the end.</summary>
    /// <param name="creditErrorCode">The error code with which the plugin rejects the reward, or an empty string to accept it.</param>
    private void WatchAd(string creditErrorCode)
    {
        StartSessionAndWait();
        ChangeAdSettings(settings => settings with { CreditError = creditErrorCode });
        AdManager.PrecacheRewardedAd("slot");
        WaitForPluginAndAnimations();
        AdManager.ShowRewardedAd("slot", "gate");
        WaitForPluginAndAnimations();
    }
}
