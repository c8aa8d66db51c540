using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>The test panel for several rewarded ads side by side. The ads remain when the panel is closed.</summary>
public sealed class QADEUIRewardedMultipleAdSlotManager : QADEAdPanel
{
    private const string PrecacheCaption = "Precache";
    private const string ShowCaption = "Show";
    private readonly AdSlotUI[] adSlots = [new(), new(), new()];
    private readonly RewardDisplay _rewardDisplay = new();

    public string[] slotNames { get; private set; } = [];

    public static UiBuilder Build()
    {
        var panel = new QADEUIRewardedMultipleAdSlotManager();
        return panel.BuildPanel("Several rewarded ads", [.. panel.adSlots.Select(panel.BuildRow), panel._rewardDisplay.Build()]);
    }

    public void CreateRewardAd(int index)
    {
        var row = FindRow(index);
        if (row == null)
        {
            return;
        }

        Ads?.DestroyRewardedAd(row.SlotName);
        Ads?.CreateRewardedAd(row.SlotName);
        row.EnableOnly(PanelActions.Precache);
    }

    public void PrecacheRewardAd(int index)
    {
        var row = FindRow(index);
        if (row == null)
        {
            return;
        }

        Ads?.CreateRewardedAdIfNotExists(row.SlotName);
        Ads?.PrecacheRewardedAd(row.SlotName);
        row.EnableOnly(PanelActions.Dispose);
    }

    public void ShowRewardedAd(int index)
    {
        var row = FindRow(index);
        if (row != null)
        {
            Ads?.ShowRewardedAd(row.SlotName, $"{SlotName}_SHOW_BUTTON");
            row.EnableOnly(PanelActions.Dispose);
        }
    }

    public void DisposeRewardedAd(int index)
    {
        var row = FindRow(index);
        if (row == null)
        {
            return;
        }

        _rewardDisplay.Clear();
        Ads?.DestroyRewardedAd(row.SlotName);
        LogLeakedAds();
        Reset(row);
    }

    protected override void OnCreated() => Array.ForEach(adSlots, Reset);

    protected override void OnSlotNameSet()
    {
        slotNames = SlotName!.Split(',');
        for (var i = 0; i < Math.Min(slotNames.Length, adSlots.Length); i++)
        {
            adSlots[i].adSlotLabel.Text = slotNames[i];
        }
    }

    protected override void SubscribeToEvents(QADEManager ads)
    {
        // The second argument is the name of the event in the log.
        SubscribeAndReport(ads.OnRewardedAdClicked, "HandleAdClicked", static args => $"Ad clicked. At surface: '{args.SurfaceName}'");
        SubscribeAndReport(
            ads.OnRewardedAdFailedToDisplay,
            "HandleAdFailedToDisplay",
            static args => $"Ad failed to display. At surface:'{args.SurfaceName}'");
        SubscribeAndReport(
            ads.OnRewardedAdFailedMemoryThreshold,
            "HandleAdFailedMemoryThreshold",
            static args => $"Ad failed to display: low memory at '{args.Stage}' at surface '{args.SurfaceName}' ");
        SubscribeAndReport(
            ads.OnRewardedAdDismissedWithResult,
            "HandleAdDismissed",
            static args => args.DidReceiveCredit ? "Ad dismissed with credit." : "Ad dismissed without credit.");
        Subscribe(ads.OnRewardedAdDisplayed, HandleAdDisplayed);
        Subscribe(ads.OnRewardedAdLoaded, HandleAdLoaded);
        Subscribe(ads.OnRewardedAdFailedToLoad, HandleAdFailedToLoad);
        Subscribe(ads.OnCreditValidationSuccess, credit =>
        {
            _rewardDisplay.Show(credit);
            AdLogger.Info($"QAPUIRewardedManager current reward: {_rewardDisplay.currentReward}");
        });
        Subscribe(ads.OnCreditValidationFailure, credit =>
        {
            AdLogger.Info($"QAPUIRewardedManager HandleCreditValidationFailure() failed with error[{credit.ErrorCode},{credit.ErrorMessage}");
            _rewardDisplay.rewardLabel.Text = $"{credit.ErrorCode}-{credit.ErrorMessage}";
        });
    }

    private static void Reset(AdSlotUI row)
    {
        row.EnableOnly(PanelActions.Create);
        row.SetCaptions(PrecacheCaption, ShowCaption);
        row.DismissHud();
    }

    private UiBuilder BuildRow(AdSlotUI row, int index) => row.Build(
        $"Slot {index + 1}",
        () => CreateRewardAd(index),
        () => PrecacheRewardAd(index),
        () => ShowRewardedAd(index),
        () => DisposeRewardedAd(index));

    private AdSlotUI? FindRow(int index) => adSlots.ElementAtOrDefault(index);

    private AdSlotUI? FindRow(object? ad) => Array.Find(adSlots, row => row.SlotName == (ad as RewardedAd)?.SlotName);

    /// <summary>Subscribes to an ad event of all slots. Whenever the event is raised, writes it to the log and displays it.</summary>
    private void SubscribeAndReport(
        AdEvent<object?, RewardedAdEventArgs> adEvent, string logName, Func<RewardedAdEventArgs, string> describeEvent)
    {
        Subscribe(adEvent, (_, args) =>
        {
            Log(logName, describeEvent(args));
            ShowMessage(describeEvent(args));
        });
    }

    private void HandleAdDisplayed(object? ad, RewardedAdEventArgs args)
    {
        AdLogger.Info($"QAPUIRewardedManager: OnAdDisplayed at surface: '{args.SurfaceName}'");
        ShowMessage($"Ad displayed. At surface: '{args.SurfaceName}'");
        var row = FindRow(ad);
        if (row != null)
        {
            row.EnableOnly(PanelActions.Dispose);
            row.SetCaptions(PrecacheCaption, ShowCaption);
        }
    }

    private void HandleAdLoaded(object? ad, RewardedAdEventArgs args)
    {
        AdLogger.Info("QAPUIRewardedManager: HandleAdLoaded");
        ShowMessage("Ad loaded.");
        var row = FindRow(ad);
        if (row == null)
        {
            return;
        }

        row.EnableOnly(PanelActions.Show | PanelActions.Dispose);
        row.SetCaptions(PrecacheCaption, "Show (Loaded)");
        if (Ads?.GetRewardedAdBrandedHudIcon(row.SlotName)?.url is { Length: > 0 } url)
        {
            StartCoroutine(OfferImage.Download(url, row.ShowHud));
        }
    }

    private void HandleAdFailedToLoad(object? ad, RewardedAdEventArgs args)
    {
        AdLogger.Info("QAPUIRewardedManager: HandleAdFailedToLoad");
        ShowMessage("Ad failed to load.");
        var row = FindRow(ad);
        if (row != null)
        {
            row.EnableOnly(PanelActions.Precache | PanelActions.Dispose);
            row.SetCaptions("Precache (Failed)", ShowCaption);
        }
    }
}
