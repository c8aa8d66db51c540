using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Tries several ads that pay side by side. They outlive the panel.</summary>
public sealed class QADEUIRewardedMultipleAdSlotManager : QADEAdPanel
{
    private const string Load = "Precache";
    private const string Present = "Show";
    private readonly AdSlotUI[] adSlots = [new(), new(), new()];
    private readonly EarnedReward _reward = new();

    public string[] slotNames { get; private set; } = [];

    public static UiBuilder Build()
    {
        var panel = new QADEUIRewardedMultipleAdSlotManager();
        return panel.Body("Several rewarded ads", [.. panel.adSlots.Select(panel.Row), panel._reward.Build()]);
    }

    public void CreateRewardAd(int index)
    {
        if (FindRow(index) is { } row)
        {
            Ads?.DestroyRewardedAd(row.Slot);
            Ads?.CreateRewardedAd(row.Slot);
            row.Offer(PanelSteps.Precache);
        }
    }

    public void PrecacheRewardAd(int index)
    {
        if (FindRow(index) is { } row)
        {
            Ads?.CreateRewardedAdIfNotExists(row.Slot);
            Ads?.PrecacheRewardedAd(row.Slot);
            row.Offer(PanelSteps.Dispose);
        }
    }

    public void ShowRewardedAd(int index)
    {
        if (FindRow(index) is { } row)
        {
            Ads?.ShowRewardedAd(row.Slot, $"{SlotName}_SHOW_BUTTON");
            row.Offer(PanelSteps.Dispose);
        }
    }

    public void DisposeRewardedAd(int index)
    {
        if (FindRow(index) is { } row)
        {
            _reward.Forget();
            Ads?.DestroyRewardedAd(row.Slot);
            CollectGarbage();
            Reset(row);
        }
    }

    protected override void OnCreated() => Array.ForEach(adSlots, Reset);

    protected override void OnSlotNamed()
    {
        slotNames = SlotName!.Split(',');
        for (var i = 0; i < Math.Min(slotNames.Length, adSlots.Length); i++)
        {
            adSlots[i].adSlotLabel.Text = slotNames[i];
        }
    }

    protected override void Listen(QADEManager ads)
    {
        Tell(ads.OnRewardedAdClicked, "HandleAdClicked", static args => $"Ad clicked. At surface: '{args.SurfaceName}'");
        Tell(ads.OnRewardedAdFailedToDisplay, "HandleAdFailedToDisplay", static args => $"Ad failed to display. At surface:'{args.SurfaceName}'");
        Tell(
            ads.OnRewardedAdFailedMemoryThreshold,
            "HandleAdFailedMemoryThreshold",
            static args => $"Ad failed to display: low memory at '{args.Stage}' at surface '{args.SurfaceName}' ");
        Tell(
            ads.OnRewardedAdDismissedWithResult,
            "HandleAdDismissed",
            static args => args.DidReceiveCredit ? "Ad dismissed with credit." : "Ad dismissed without credit.");
        Hear(ads.OnRewardedAdDisplayed, HandleAdDisplayed);
        Hear(ads.OnRewardedAdLoaded, HandleAdLoaded);
        Hear(ads.OnRewardedAdFailedToLoad, HandleAdFailedToLoad);
        Hear(ads.OnCreditValidationSuccess, credit =>
        {
            _reward.Take(credit);
            AdLogger.Info($"QAPUIRewardedManager current reward: {_reward.currentReward}");
        });
        Hear(ads.OnCreditValidationFailure, credit =>
        {
            AdLogger.Info($"QAPUIRewardedManager HandleCreditValidationFailure() failed with error[{credit.ErrorCode},{credit.ErrorMessage}");
            _reward.rewardLabel.Text = $"{credit.ErrorCode}-{credit.ErrorMessage}";
        });
    }

    private static void Reset(AdSlotUI row)
    {
        row.Offer(PanelSteps.Create);
        row.Caption(Load, Present);
        row.DismissHud();
    }

    private UiBuilder Row(AdSlotUI row, int index) => row.Build(
        $"Slot {index + 1}", () => CreateRewardAd(index), () => PrecacheRewardAd(index), () => ShowRewardedAd(index), () => DisposeRewardedAd(index));

    private AdSlotUI? FindRow(int index) => adSlots.ElementAtOrDefault(index);

    private AdSlotUI? FindRow(object? ad) => Array.Find(adSlots, row => row.Slot == (ad as RewardedAd)?.SlotName);

    /// <summary>Tells what happens to any slot.</summary>
    private void Tell(AdEvent<object?, RewardedAdEventArgs> told, string name, Func<RewardedAdEventArgs, string> describe) => Hear(told, (_, args) =>
    {
        Log(name, describe(args));
        Tell(describe(args));
    });

    private void HandleAdDisplayed(object? ad, RewardedAdEventArgs args)
    {
        AdLogger.Info($"QAPUIRewardedManager: OnAdDisplayed at surface: '{args.SurfaceName}'");
        Tell($"Ad displayed. At surface: '{args.SurfaceName}'");
        if (FindRow(ad) is { } row)
        {
            row.Offer(PanelSteps.Dispose);
            row.Caption(Load, Present);
        }
    }

    private void HandleAdLoaded(object? ad, RewardedAdEventArgs args)
    {
        AdLogger.Info("QAPUIRewardedManager: HandleAdLoaded");
        Tell("Ad loaded.");
        if (FindRow(ad) is { } row)
        {
            row.Offer(PanelSteps.Show | PanelSteps.Dispose);
            row.Caption(Load, "Show (Loaded)");
            if (Ads?.GetRewardedAdBrandedHudIcon(row.Slot)?.url is { Length: > 0 } url)
            {
                StartRoutine(OfferImage.Download(url, row.ShowHud));
            }
        }
    }

    private void HandleAdFailedToLoad(object? ad, RewardedAdEventArgs args)
    {
        AdLogger.Info("QAPUIRewardedManager: HandleAdFailedToLoad");
        Tell("Ad failed to load.");
        if (FindRow(ad) is { } row)
        {
            row.Offer(PanelSteps.Precache | PanelSteps.Dispose);
            row.Caption("Precache (Failed)", Present);
        }
    }
}
