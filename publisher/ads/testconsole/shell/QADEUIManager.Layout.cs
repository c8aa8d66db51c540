/*
 * Builds the element tree of the console and, while doing so, fills the fields that the rest of
 * the class works with. Build creates the components, lets the other methods make the badge, the
 * bar and the panels, and attaches the components at the end. The StoreIn calls are the only link
 * between an element and its field here, so a panel without one stays null until something tries
 * to open it. The backdrop, the badge and the slot pages start hidden, and ShowMenu or the opening
 * of a slot activates them.
 */
using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <content>The layout of the console. It leaves space for banners at the top and bottom of the screen.</content>
public partial class QADEUIManager
{
    /// <summary>The console's sorting order, which places it above the farm's menus, but below banners and placement icons.</summary>
    private const int SortingOrder = 25_000;
    private const float SideMargin = 16;
    /// <summary>
    /// Shared by the bar, the badge and the room for the panels. The room starts 150 + 140 = 290
    /// from the top and ends 150 + 84 = 234 from the bottom, so it stays clear of both.
    /// </summary>
    private const float BannerSpace = 150;
    private const float BarHeight = 140;
    private const float VersionHeight = 84;

    /// <param name="slots">The tree of ad slots as JSON.</param>
    public static UiBuilder Build(string? slots)
    {
        // Needed before the tree, because the builders write into its fields and bind its methods
        // to buttons. It is attached after the children are built, so OnCreated finds
        // selectionsPanel.panel already set.
        var console = new QADEUIManager { configJSONFile = slots };
        var toasts = new UIToastManager();
        var dialogs = new UIDialogManager();
        return Ui.Canvas(Commons.ConsoleName).With<Canvas>(static canvas => canvas.SortingOrder = SortingOrder).Children(
            Ui.Box("safe area").Fill().With<SafeAreaPanel>().Children(
                Ui.Box("layout", Styles.Backdrop).Fill().Hidden().With<Modal>().StoreIn(out console.layoutPanel),
                console.BuildVersionBadge(),
                console.BuildBar(),
                Ui.Box("room").Fill(SideMargin, BannerSpace + BarHeight, BannerSpace + VersionHeight).Children([.. console.BuildPanels()]),
                UIDialogManager.Build(dialogs),
                UIToastManager.Build(toasts)))
            .With(console).With(toasts).With(dialogs);
    }

    private UiBuilder BuildVersionBadge()
    {
        var style = Styles.GreenBadge with { Padding = new Insets(34, 14, 34, 18) };
        return Ui.Box("version", style).Bottom(BannerSpace).Row().Hidden().StoreIn(out versionPanel).Children(
            Ui.Text("", Styles.Tag).ShrinkToFit(940).With<QADEUIVersionLabel>());
    }

    private UiBuilder BuildBar()
    {
        var bar = navigationPanel;
        bar.playImage = Ui.GetSprite("ui/play");
        bar.pauseImage = Ui.GetSprite("ui/pause");
        // The title is shifted left because there are two buttons on the right and one on the
        // left. Its left edge is at 204 - 56 = 148, past the back button, which ends at 20 + 108 =
        // 128. Its right edge is 204 + 56 = 260 from the right, past the pause button, which ends
        // at 140 + 108 = 248.
        var title = Ui.Text("", Styles.Strong).Fill(sides: 204, top: 14, bottom: 26).Offset(-56)
            .With<Label>(static label => label.IsPlainText = true)
            .ShrinkToFit()
            .StoreIn(out bar.titleLabel);
        var barBuilder = Ui.Box("bar", Styles.WoodPanel).FillWidth(SideMargin).Height(BarHeight).Top(BannerSpace);
        return barBuilder.StoreIn(out bar.backgroundImage).Children(
            BuildBarButton("ui/back", OnBackButtonPressed).Left(20).StoreIn(out bar.backButton),
            title,
            BuildBarButton("ui/play", OnPauseButtonPressed, out bar.managerControlImage).Right(140).StoreIn(out bar.managerControlButton),
            BuildBarButton("ui/settings", OnSettingsButtonPressed).Right(20).StoreIn(out bar.settingsButton));
    }

    /// <summary>
    /// For buttons whose icon stays the same; only the pause button needs its image later, to swap
    /// the sprite.
    /// </summary>
    private static UiBuilder BuildBarButton(string icon, Action run) => BuildBarButton(icon, run, out _);

    private static UiBuilder BuildBarButton(string icon, Action run, out Image iconImage) =>
        Ui.Box(icon, Styles.Round).Size(108, 112).OnClick(run).Children(Ui.Image(icon).Size(60, 60).Offset(0, 4).StoreIn(out iconImage));

    /// <summary>
    /// Runs only while it is enumerated. Build spreads the result into a collection at once, which
    /// fills all the panel fields before the console is attached.
    /// </summary>
    private IEnumerable<SceneObject?> BuildPanels()
    {
        yield return Ui.Box("selections", Styles.Card).Fill().Hidden().StoreIn(out selectionsPanel.panel).Children(
            Ui.Box("list").Fill(sides: 24, top: 26, bottom: 24).Children(QADECell.List("slots").StoreIn(out selectionsPanel.scrollView)));
        yield return Ui.Page("rewarded").StoreIn(out rewardedAdPanel).Children(QADEUIRewardedManager.Build());
        yield return Ui.ScrollingPage("rewarded slots").StoreIn(out rewardedAdMultiplePanel).Children(
            QADEUIRewardedMultipleAdSlotManager.Build());
        yield return Ui.Page("banner panel").StoreIn(out bannerAdPanel).Children(QADEUIBannerManager.Build());
        yield return Ui.Page("prestitial").StoreIn(out prestitialAdPanel).Children(QADEUIPrestitialManager.Build());
        yield return Ui.Page("interstitial").StoreIn(out interstitialAdPanel).Children(QADEUIInterstitialManager.Build());
        yield return Ui.Page("placement panel").StoreIn(out dynamicAdPlacementPanel).Children(QADEUIDAPManager.Build());
        yield return Ui.Page("custom content").StoreIn(out customContentPanel).Children(QADEUICustomContentManager.Build());
        // Stored twice, because DAPDAPPanel activates the page as an object and uses the scroll
        // view to find the parent for its cards. The page is empty until a group is opened.
        yield return Ui.ScrollingPage("placements").StoreIn(out dapDapPanel.panel).StoreIn(out dapDapPanel.slotViews);
        // The cards are hidden separately from their page. Opening a group activates the page and
        // then just the cards whose types occur in the group, so a placement with an interstitial
        // leaves the rewarded card hidden.
        yield return Ui.ScrollingPage("group").StoreIn(out _sharedPanels).Children(
            ConsoleParts.Card(QADEUIDAPManager.BuildSmall(isShared: true)).Hidden().StoreIn(out sharedDAPPanel),
            ConsoleParts.Card(QADEUIInterstitialManager.Build(isShared: true)).Hidden().StoreIn(out sharedInterstitialAdPanel),
            ConsoleParts.Card(QADEUIRewardedManager.Build(isShared: true)).Hidden().StoreIn(out sharedRewardedAdPanel));
        yield return BuildCustomSlotPage();
        // The component is stored as well as the page, because the mediation debugger button reads
        // the selected mediator from it.
        yield return QADEUISettingsManager.Build(this).StoreIn(out settingsPanel).StoreIn(out settingsManager);
        yield return QADEUIImpressionDataManager.Build(this).StoreIn(out impressionDataPanel);
        yield return QADEUIPrivacyDataManager.Build().StoreIn(out privacyDataPanel);
        yield return QADEUIAdNetworksInfoManager.Build().StoreIn(out adNetworksInfoPanel);
    }

    private UiBuilder BuildCustomSlotPage()
    {
        // The drop-down must offer CustomAdSlotTypes in its own order, because the Add handler
        // uses the selected index to look up the type in that list. Index 1, for example, stores a
        // prestitial slot.
        var form = Ui.Page("custom slot").StoreIn(out customAdSlotsPanel).Children(
            Ui.Heading("Add a slot"),
            Ui.ChoiceRow("Kind", CustomAdSlotTypes, out customAdSlotType),
            Ui.TextEntry("Name", out customAdSlotName),
            Ui.InfoText("For DAP_DAP, enter the names of several placements, separated by \";\"."),
            Ui.DialogButtons(Ui.Button("Add", Styles.Green).OnClick(OnCustomAdSlotAddButtonPressed)));
        customAdSlotType.SelectedIndex = 0;
        return form;
    }
}
