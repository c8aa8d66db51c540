using System.Globalization;
using Nexo;
using Outside.Advertising;
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>An ad that pays, and the claim behind it.</summary>
public sealed class RewardedAdTests : AdEngineTest
{
    private readonly List<string> _told = [];

    public RewardedAdTests()
    {
        Facade.OnRewardedAdLoaded.AddListener((_, args) => _told.Add($"loaded {args.LoadedAdDetails?.SlotName}"));
        Facade.OnRewardedAdDisplayed.AddListener((_, args) => _told.Add($"displayed {args.SurfaceName}"));
        Facade.OnRewardedAdDismissedWithResult.AddListener((_, args) => _told.Add($"dismissed {args.DidReceiveCredit} {args.SurfaceName} {args.ImpressionId?.Length}"));
        Facade.OnRewardedAdFailedToDisplay.AddListener((_, args) => _told.Add($"not displayed {args.SurfaceName}"));
        Facade.OnRewardedAdFailedToLoad.AddListener((_, args) => _told.Add($"not loaded {args.AdLifeCycleCallbackDetails?.ErrorCode}"));
        Facade.OnRewardedAdFailedMemoryThreshold.AddListener((_, args) => _told.Add($"low memory {args.Stage} {args.SurfaceName}"));
        Facade.OnCreditValidationSuccess.AddListener(args => _told.Add($"credit {args.SlotName} {args.RewardType}"));
        Facade.OnCreditValidationFailure.AddListener(args => _told.Add($"no credit {args.ErrorCode}{args.ErrorMessage}"));
    }

    [Theory]
    [InlineData(AdOutcome.Succeeded, AdOutcome.Succeeded, AdViewer.WatchesToEnd, "loaded slot, displayed gate, dismissed True gate 32, credit slot VIDEO")]
    [InlineData(AdOutcome.Succeeded, AdOutcome.Succeeded, AdViewer.ClosesImmediately, "loaded slot, displayed gate, dismissed False gate 32")]
    [InlineData(AdOutcome.Succeeded, AdOutcome.Failed, AdViewer.WatchesToEnd, "loaded slot, not displayed gate")]
    [InlineData(AdOutcome.Succeeded, AdOutcome.LowMemory, AdViewer.WatchesToEnd, "loaded slot, low memory show gate")]
    [InlineData(AdOutcome.Failed, AdOutcome.Succeeded, AdViewer.WatchesToEnd, "not loaded 204, not displayed gate")]
    public void ItsLifeIsToldInOrder(AdOutcome load, AdOutcome show, AdViewer viewer, string expected)
    {
        Begin();
        Behave(manners => manners with { Load = load, Show = show, Viewer = viewer });
        Facade.PrecacheRewardedAd("slot");
        Host.RunFrames(4);
        Assert.Equal(load == AdOutcome.Succeeded, Facade.IsRewardedAdAvailable("slot"));
        Facade.ShowRewardedAd("slot", "gate");
        Host.RunFrames(12);
        Assert.Equal(expected, string.Join(", ", _told));
    }

    /// <summary>The plug-in knows ads by codes, of which every second is below 0.</summary>
    [Fact]
    public void ACultureWithAMinusOfItsOwnLosesNoMessage()
    {
        var culture = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("sv-SE");
        Begin();
        Facade.PrecacheRewardedAd("slot");
        Facade.PrecacheRewardedAd("other");
        Host.RunFrames(4);
        CultureInfo.CurrentCulture = culture;
        Assert.Equal(["loaded other", "loaded slot"], _told.Order());
    }

    /// <summary>The plug-in writes the fields of these messages without any protection.</summary>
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
    public void MessagesAreReadWithCare(string message, string text, string expected)
    {
        Begin();
        Facade.CreateRewardedAd("other");
        Facade.CreateRewardedAd("slot");
        var code = -Enumerable.Range(1, 1000).First(code => IsAd(-code));
        NativeMessages.Send("QuenzaMobileAdsObject", message, text.Replace("{0}", $"{code}", StringComparison.Ordinal));
        Host.RunFrames(2);
        Assert.Equal(expected, string.Join(", ", _told));

        bool IsAd(int code)
        {
            NativeMessages.Send("QuenzaMobileAdsObject", "OnRewardedAdFailedMemoryThreshold", $"{code}:a:b");
            Host.RunFrames(2);
            var isFound = _told.Count > 0;
            _told.Clear();
            return isFound;
        }
    }

    /// <summary>What is claimed in vain for ever is given back; the rest is tried again at the next start, and never pays.</summary>
    [Theory]
    [InlineData("", "credit slot VIDEO", 0)]
    [InlineData("40963", "no credit Validation Error", 0)]
    [InlineData("500", "no credit Validation Error", 1)]
    public void EachClaimIsCheckedOnce(string error, string expected, int left)
    {
        Begin();
        Behave(manners => manners with { CreditError = error });
        Facade.PrecacheRewardedAd("slot");
        Host.RunFrames(4);
        Facade.ShowRewardedAd("slot", "gate");
        Host.RunFrames(12);
        Assert.Equal(expected, _told[^1]);
        var credits = RecordJson.Read<List<AdCredit>>(Preferences.GetText("practice_ad_credits")!)!;
        Assert.Equal(left, credits.Count);

        var impression = Ads.Events.Last(static text => text.StartsWith("OnCreditAvailable", StringComparison.Ordinal)).Split('"')[3];
        _told.Clear();
        NativeMessages.Send("QuenzaMobileAdsObject", "OnValidationFailure", $$"""{"impressionId":"{{impression}}","errorCode":"1"}""");
        NativeMessages.Send("QuenzaMobileAdsObject", "OnValidationSuccess", $$$"""{"impressionId":"{{{impression}}}","reward":{}}""");
        Host.RunFrames(3);
        Assert.Empty(_told);
    }

    /// <summary>A reward of which nothing is said is none.</summary>
    [Fact]
    public void AClaimWithoutARewardIsRefused()
    {
        Begin();
        NativeMessages.Send("QuenzaMobileAdsObject", "OnCreditAvailable", """{"impressionId":"7","slotName":"slot"}""");
        NativeMessages.Send("QuenzaMobileAdsObject", "OnValidationSuccess", """{"impressionId":"7","reward":{}}""");
        Host.RunFrames(3);
        Assert.Equal(["no credit Validation Error"], _told);
    }

    [Fact]
    public void BeforeASessionThereAreNoAds()
    {
        Facade.PrecacheRewardedAd("slot");
        Facade.ShowRewardedAd("slot", "gate");
        Facade.CreateBannerAd("slot", BannerPosition.Top, true);
        Assert.Null(Facade.GetRewardedAd("slot"));
        Assert.False(Facade.IsBannerAdExists("slot"));
        Host.RunFrames(5);
        Assert.Empty(_told);
    }
}
