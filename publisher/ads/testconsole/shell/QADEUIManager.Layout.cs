using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <content>The layout of the console. It leaves space for banners at the top and bottom of the screen.</content>
public partial class QADEUIManager
{
    /// <summary>The sorting order: above the farm's menus, below banners and placement icons.</summary>
    private const int SortingOrder = 25_000;
    private const float SideMargin = 16;
    private const float BannerSpace = 150;
    private const float BarHeight = 140;
    private const float VersionHeight = 84;

    /// <param name="slots">The tree of ad slots as JSON.</param>
    public static UiBuilder Build(string? slots)
    {
        var console = new QADEUIManager { configJSONFile = slots };
        var toasts = new UIToastManager();
        var dialogs = new UIDialogManager();
        return Ui.Canvas(Commons.ConsoleName).With<Canvas>(static canvas => canvas.SortingOrder = SortingOrder).Children(
            Ui.Box("safe area").Fill().With<SafeAreaPanel>().Children(
                Ui.Box("layout", Styles.Shade).Fill().Hidden().With<Modal>().Out(out console.layoutPanel),
                Ui.Box("version", Styles.GreenBadge with { Padding = new Insets(34, 14, 34, 18) }).Bottom(BannerSpace).Row().Hidden().Out(out console.versionPanel).Children(
                    Ui.Text("", Styles.Tag).Shrinks(940).With<QADEUIVersionLabel>()),
                console.BuildBar(),
                Ui.Box("room").Fill(SideMargin, BannerSpace + BarHeight, BannerSpace + VersionHeight).Children([.. console.BuildPanels()]),
                UIDialogManager.Build(dialogs),
                UIToastManager.Build(toasts)))
            .With(console).With(toasts).With(dialogs);
    }

    private UiBuilder BuildBar()
    {
        var bar = navigationPanel;
        bar.playImage = Ui.Picture("ui/play");
        bar.pauseImage = Ui.Picture("ui/pause");
        return Ui.Box("bar", Styles.Shelf).Wide(SideMargin).Height(BarHeight).Top(BannerSpace).Out(out bar.backgroundImage).Children(
            BuildBarButton("ui/back", OnBackButtonPressed).Left(20).Out(out bar.backButton),
            Ui.Text("", Styles.Strong).Fill(sides: 204, top: 14, bottom: 26).Shift(-56).With<Label>(static label => label.IsPlain = true).Shrinks().Out(out bar.titleLabel),
            BuildBarButton("ui/play", OnPauseButtonPressed).Right(140).Out(out bar.managerControlButton).Out(out bar.managerControlImage),
            BuildBarButton("ui/settings", OnSettingsButtonPressed).Right(20).Out(out bar.settingsButton));
    }

    private static UiBuilder BuildBarButton(string icon, Action run) =>
        Ui.Box(icon, Styles.Round).Size(108, 112).OnClick(run).Children(Ui.Image(icon).Size(60, 60).Shift(0, 4));

    private IEnumerable<SceneObject?> BuildPanels()
    {
        yield return Ui.Box("selections", Styles.Card).Fill().Hidden().Out(out selectionsPanel.panel).Children(
            Ui.Box("list").Fill(24, 26, 24).Children(QADECell.List("slots").Out(out selectionsPanel.scrollView)));
        yield return Ui.Page("rewarded").Out(out rewardedAdPanel).Children(QADEUIRewardedManager.Build());
        yield return Ui.ScrollPage("rewarded slots").Out(out rewardedAdMultiplePanel).Children(QADEUIRewardedMultipleAdSlotManager.Build());
        yield return Ui.Page("banner panel").Out(out bannerAdPanel).Children(QADEUIBannerManager.Build());
        yield return Ui.Page("prestitial").Out(out prestitialAdPanel).Children(QADEUIPrestitialManager.Build());
        yield return Ui.Page("interstitial").Out(out interstitialAdPanel).Children(QADEUIInterstitialManager.Build());
        yield return Ui.Page("placement panel").Out(out dynamicAdPlacementPanel).Children(QADEUIDAPManager.Build());
        yield return Ui.Page("custom content").Out(out customContentPanel).Children(QADEUICustomContentManager.Build());
        yield return Ui.ScrollPage("placements").Out(out dapDapPanel.panel).Out(out dapDapPanel.slotViews);
        yield return Ui.ScrollPage("group").Out(out _sharedPanels).Children(
            ConsoleParts.Card(QADEUIDAPManager.BuildSmall(isShared: true)).Hidden().Out(out sharedDAPPanel),
            ConsoleParts.Card(QADEUIInterstitialManager.Build(isShared: true)).Hidden().Out(out sharedInterstitialAdPanel),
            ConsoleParts.Card(QADEUIRewardedManager.Build(isShared: true)).Hidden().Out(out sharedRewardedAdPanel));
        yield return BuildCustomSlotPage();
        yield return QADEUISettingsManager.Build(this).Out(out settingsPanel).Out(out settingsManager);
        yield return QADEUIImpressionDataManager.Build(this).Out(out impressionDataPanel);
        yield return QADEUIPrivacyDataManager.Build().Out(out privacyDataPanel);
        yield return QADEUIAdNetworksInfoManager.Build().Out(out adNetworksInfoPanel);
    }

    private UiBuilder BuildCustomSlotPage()
    {
        var form = Ui.Page("custom slot").Out(out customAdSlotsPanel).Children(
            Ui.Heading("Add a slot"),
            Ui.ChoiceRow("Kind", CustomAdSlotTypes, out customAdSlotType),
            Ui.TextEntry("Name", out customAdSlotName),
            Ui.InfoText("For DAP_DAP, enter the names of several placements, separated by \";\"."),
            Ui.Answers(Ui.Button("Add", Styles.Green).OnClick(OnCustomAdSlotAddButtonPressed)));
        customAdSlotType.Chosen = 0;
        return form;
    }
}
