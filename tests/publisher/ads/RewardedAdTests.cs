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
        AdManager.OnRewardedAdDisplayed.AddListener((_, args) => _events.Add($"displayed {args.SurfaceName}"));
        AdManager.OnRewardedAdDismissedWithResult.AddListener(
            (_, args) => _events.Add($"dismissed {args.DidReceiveCredit} {args.SurfaceName} {args.ImpressionId?.Length}"));
        AdManager.OnRewardedAdFailedToDisplay.AddListener((_, args) => _events.Add($"not displayed {args.SurfaceName}"));
        AdManager.OnRewardedAdFailedToLoad.AddListener(
            (_, args) => _events.Add($"not loaded {args.AdLifeCycleCallbackDetails?.ErrorCode}"));
        AdManager.OnRewardedAdFailedMemoryThreshold.AddListener((_, args) => _events.Add($"low memory {args.Stage} {args.SurfaceName}"));
        AdManager.OnCreditValidationSuccess.AddListener(args => _events.Add($"credit {args.SlotName} {args.RewardType}"));
        AdManager.OnCreditValidationFailure.AddListener(args => _events.Add($"no credit {args.ErrorCode}{args.ErrorMessage}"));
    }

    [Theory]
    [InlineData(AdOutcome.Succeeded, AdOutcome.Succeeded, AdViewer.WatchesToEnd, "loaded slot, displayed gate, dismissed True gate 32, credit slot VIDEO")]
    [InlineData(AdOutcome.Succeeded, AdOutcome.Succeeded, AdViewer.ClosesImmediately, "loaded slot, displayed gate, dismissed False gate 32")]
    [InlineData(AdOutcome.Succeeded, AdOutcome.Failed, AdViewer.WatchesToEnd, "loaded slot, not displayed gate")]
    [InlineData(AdOutcome.Succeeded, AdOutcome.LowMemory, AdViewer.WatchesToEnd, "loaded slot, low memory show gate")]
    [InlineData(AdOutcome.Failed, AdOutcome.Succeeded, AdViewer.WatchesToEnd, "not loaded 204, not displayed gate")]
    public void EventsAreRaisedInOrder(AdOutcome load, AdOutcome show, AdViewer viewer, string expected)
    {
        StartSessionAndWait();
        ChangeAdSettings(settings => settings with { Load = load, Show = show, Viewer = viewer });
        AdManager.PrecacheRewardedAd("slot");
        Host.RunFrames(4);
        Assert.Equal(load == AdOutcome.Succeeded, AdManager.IsRewardedAdAvailable("slot"));

        AdManager.ShowRewardedAd("slot", "gate");
        Host.RunFrames(12);
        Assert.Equal(expected, string.Join(", ", _events));
    }

    /// <summary>The plugin identifies ads by numbers, half of which are negative.</summary>
    [Fact]
    public void NegativeAdIdsAreParsedInEveryCulture()
    {
        var culture = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("sv-SE");
        StartSessionAndWait();
        AdManager.PrecacheRewardedAd("slot");
        AdManager.PrecacheRewardedAd("other");
        Host.RunFrames(4);
        CultureInfo.CurrentCulture = culture;
        Assert.Equal(["loaded other", "loaded slot"], _events.Order());
    }

    /// <summary>The plugin does not escape the fields of these messages.</summary>
    [Theory]
    [InlineData("OnRewardedAdDismissed", "{0}:1:surf:imp", "dismissed True surf 3")]
    [InlineData("OnRewardedAdDismissed", "{0}:yes:surf:imp", "dismissed False surf 3")]
    [InlineData("OnRewardedAdDismissed", "{0}:1::imp:more", "dismissed True  3")]
    [InlineData("OnRewardedAdDismissed", "{0}:1:surf", "")]
    [InlineData("OnRewardedAdDismissed", "0:1:surf:imp", "")]
    [InlineData("OnRewardedAdDismissed", "", "")]
    [InlineData("OnRewardedAdLoaded", "no JSON", "")]
    [InlineData("OnRewardedAdFailedMemoryThreshold", "{0}:soon:surf", "low memory soon surf")]
    [InlineData("OnCreditAvailable", "[1", "")]
    [InlineData("OnMediatorSdkInitializationFinished", "{{", "")]
    public void MalformedMessagesAreHandled(string message, string text, string expected)
    {
        StartSessionAndWait();
        AdManager.CreateRewardedAd("other");
        AdManager.CreateRewardedAd("slot");

        // The plugin knows the ad by a negative number, which the test must find.
        var code = -Enumerable.Range(1, 1000).First(code => IsAd(-code));
        NativeMessages.Send("QuenzaMobileAdsObject", message, text.Replace("{0}", $"{code}", StringComparison.Ordinal));
        Host.RunFrames(2);
        Assert.Equal(expected, string.Join(", ", _events));

        bool IsAd(int code)
        {
            NativeMessages.Send("QuenzaMobileAdsObject", "OnRewardedAdFailedMemoryThreshold", $"{code}:a:b");
            Host.RunFrames(2);
            var isFound = _events.Count > 0;
            _events.Clear();
            return isFound;
        }
    }

    /// <summary>
    /// A reward that can never be validated is discarded. After other errors, the validation is repeated at the next start.
    /// </summary>
    [Theory]
    [InlineData("", "credit slot VIDEO", 0)]
    [InlineData("40963", "no credit Validation Error", 0)]
    [InlineData("500", "no credit Validation Error", 1)]
    public void EachRewardIsValidatedOnce(string error, string expected, int remainingCredits)
    {
        StartSessionAndWait();
        ChangeAdSettings(settings => settings with { CreditError = error });
        AdManager.PrecacheRewardedAd("slot");
        Host.RunFrames(4);
        AdManager.ShowRewardedAd("slot", "gate");
        Host.RunFrames(12);
        Assert.Equal(expected, _events[^1]);

        var credits = RecordJson.Read<List<AdCredit>>(Preferences.GetText("practice_ad_credits")!)!;
        Assert.Equal(remainingCredits, credits.Count);

        var impression = SimulatedAds.Events.Last(
            static text => text.StartsWith("OnCreditAvailable", StringComparison.Ordinal)).Split('"')[3];
        _events.Clear();
        NativeMessages.Send("QuenzaMobileAdsObject", "OnValidationFailure", $$"""{"impressionId":"{{impression}}","errorCode":"1"}""");
        NativeMessages.Send("QuenzaMobileAdsObject", "OnValidationSuccess", $$$"""{"impressionId":"{{{impression}}}","reward":{}}""");
        Host.RunFrames(3);
        Assert.Empty(_events);
    }

    /// <summary>A validation without reward details grants nothing.</summary>
    [Fact]
    public void AValidationWithoutARewardFails()
    {
        StartSessionAndWait();
        NativeMessages.Send("QuenzaMobileAdsObject", "OnCreditAvailable", """{"impressionId":"7","slotName":"slot"}""");
        NativeMessages.Send("QuenzaMobileAdsObject", "OnValidationSuccess", """{"impressionId":"7","reward":{}}""");
        Host.RunFrames(3);
        Assert.Equal(["no credit Validation Error"], _events);
    }

    [Fact]
    public void AdsAreUnavailableBeforeASession()
    {
        AdManager.PrecacheRewardedAd("slot");
        AdManager.ShowRewardedAd("slot", "gate");
        AdManager.CreateBannerAd("slot", BannerPosition.Top, useSafeAreaOnly: true);
        Assert.Null(AdManager.GetRewardedAd("slot"));
        Assert.False(AdManager.IsBannerAdExists("slot"));

        Host.RunFrames(5);
        Assert.Empty(_events);
    }
}
