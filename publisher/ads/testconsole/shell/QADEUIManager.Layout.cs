using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <content>What the console looks like. Banners at both ends of the screen leave it usable.</content>
public partial class QADEUIManager
{
    /// <summary>Above the farm's menus, below banners and the icons of placements.</summary>
    private const int Order = 25_000;
    private const float Sides = 16;
    private const float BannerRoom = 150;
    private const float BarHeight = 140;
    private const float VersionHeight = 84;

    /// <param name="slots">The tree of ad slots as JSON.</param>
    public static UiBuilder Build(string? slots)
    {
        var console = new QADEUIManager { configJSONFile = slots };
        var (toasts, dialogs) = (new UIToastManager(), new UIDialogManager());
        return Ui.Canvas(Commons.ConsoleName).With<Canvas>(static canvas => canvas.SortingOrder = Order).Children(
            Ui.Box("safe area").Fill().With<SafeAreaPanel>().Children(
                Ui.Box("layout", Styles.Shade).Fill().Hidden().With<Modal>().Out(out console.layoutPanel),
                Ui.Box("version", Styles.GreenBadge with { Padding = new Insets(34, 14, 34, 18) }).Bottom(BannerRoom).Row().Hidden().Out(out console.versionPanel).Children(
                    Ui.Text("", Styles.Tag).Shrinks(940).With<QADEUIVersionLabel>()),
                console.Bar(),
                Ui.Box("room").Fill(Sides, BannerRoom + BarHeight, BannerRoom + VersionHeight).Children([.. console.Panels()]),
                UIDialogManager.Build(dialogs),
                UIToastManager.Build(toasts)))
            .With(console).With(toasts).With(dialogs);
    }

    private UiBuilder Bar()
    {
        var bar = navigationPanel;
        (bar.playImage, bar.pauseImage) = (Ui.Picture("ui/play"), Ui.Picture("ui/pause"));
        return Ui.Box("bar", Styles.Shelf).Wide(Sides).Height(BarHeight).Top(BannerRoom).Out(out bar.backgroundImage).Children(
            BarButton("ui/back", OnBackButtonPressed).Left(20).Out(out bar.backButton),
            Ui.Text("", Styles.Strong).Fill(sides: 204, top: 14, bottom: 26).Shift(-56).With<Label>(static label => label.IsPlain = true).Shrinks().Out(out bar.titleLabel),
            BarButton("ui/play", OnPauseButtonPressed).Right(140).Out(out bar.managerControlButton).Out(out bar.managerControlImage),
            BarButton("ui/settings", OnSettingsButtonPressed).Right(20).Out(out bar.settingsButton));
    }

    private static UiBuilder BarButton(string sign, Action run) =>
        Ui.Box(sign, Styles.Round).Size(108, 112).OnClick(run).Children(Ui.Image(sign).Size(60, 60).Shift(0, 4));

    private IEnumerable<SceneObject?> Panels()
    {
        yield return Ui.Box("selections", Styles.Card).Fill().Hidden().Out(out selectionsPanel.panel).Children(
            Ui.Box("list").Fill(24, 26, 24).Children(QADECell.List("slots").Out(out selectionsPanel.scrollView)));
        yield return Ui.Sheet("rewarded").Out(out rewardedAdPanel).Children(QADEUIRewardedManager.Build());
        yield return Ui.LongSheet("rewarded slots").Out(out rewardedAdMultiplePanel).Children(QADEUIRewardedMultipleAdSlotManager.Build());
        yield return Ui.Sheet("banner panel").Out(out bannerAdPanel).Children(QADEUIBannerManager.Build());
        yield return Ui.Sheet("prestitial").Out(out prestitialAdPanel).Children(QADEUIPrestitialManager.Build());
        yield return Ui.Sheet("interstitial").Out(out interstitialAdPanel).Children(QADEUIInterstitialManager.Build());
        yield return Ui.Sheet("placement panel").Out(out dynamicAdPlacementPanel).Children(QADEUIDAPManager.Build());
        yield return Ui.Sheet("custom content").Out(out customContentPanel).Children(QADEUICustomContentManager.Build());
        yield return Ui.LongSheet("placements").Out(out dapDapPanel.panel).Out(out dapDapPanel.slotViews);
        yield return Ui.LongSheet("group").Out(out _group).Children(
            ConsoleParts.Part(QADEUIDAPManager.BuildSmall(isShared: true)).Hidden().Out(out sharedDAPPanel),
            ConsoleParts.Part(QADEUIInterstitialManager.Build(isShared: true)).Hidden().Out(out sharedInterstitialAdPanel),
            ConsoleParts.Part(QADEUIRewardedManager.Build(isShared: true)).Hidden().Out(out sharedRewardedAdPanel));
        yield return CustomSlotForm();
        yield return QADEUISettingsManager.Build(this).Out(out settingsPanel).Out(out settingsManager);
        yield return QADEUIImpressionDataManager.Build(this).Out(out impressionDataPanel);
        yield return QADEUIPrivacyDataManager.Build().Out(out privacyDataPanel);
        yield return QADEUIAdNetworksInfoManager.Build().Out(out adNetworksInfoPanel);
    }

    private UiBuilder CustomSlotForm()
    {
        var form = Ui.Sheet("custom slot").Out(out customAdSlotsPanel).Children(
            Ui.Heading("A slot of your own"),
            Ui.Choice("Kind", CustomAdSlotTypes, out customAdSlotType),
            Ui.Entry("Name", out customAdSlotName),
            Ui.Fact("Several placements (DAP_DAP) stand in one name, with \";\" between them."),
            Ui.Answers(Ui.Button("Add", Styles.Green).OnClick(OnCustomAdSlotAddButtonPressed)));
        customAdSlotType.Chosen = 0;
        return form;
    }
}
