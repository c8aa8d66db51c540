/*
 * Runs a test panel on which testers type a banner's size and position, then create, show, hide
 * and destroy that banner through the ad manager. Build makes the controls and stores them in the
 * panel's fields, OnEnabled fills in the defaults, and Create parses the entries before it
 * requests a banner. The enabled action buttons double as the panel's state: RecreateBanner takes
 * an enabled Hide button to mean that the banner is visible. Create starts the orientation monitor
 * and Dispose stops it, so a rotation has an effect only between the two. Results come back as ad
 * events, which are logged and shown as messages.
 */
using System.Globalization;
using System.Text;
using Kit;
using Nexo;
using Outside;

namespace Quenza.Ads.TestConsole;

/// <summary>The test panel for banners of any size and position.</summary>
public sealed class QADEUIBannerManager : QADEAdPanel
{
    /// <summary>
    /// Build fills this field and the other controls below through its out arguments. OnCreated and
    /// OnEnabled use them without null checks, so a panel must come from Build and not from the
    /// constructor alone.
    /// </summary>
    public Label deviceNameLabel = null!;
    public Label screenWidthLabel = null!;
    public Label screenHeightLabel = null!;
    public Label bannerWidthLabel = null!;
    public Label bannerHeightLabel = null!;
    public TextField positionXInputField = null!;
    public TextField positionYInputField = null!;
    public TextField adWidthInputField = null!;
    public TextField adHeightInputField = null!;
    public Toggle enableMaxWidthBannerToggle = null!;
    public TextField maxWidthHeightValInputField = null!;
    private readonly OrientationMonitor _orientationMonitor;

    /// <summary>
    /// The position is static, so it outlives a single panel. The callback returns it to Bottom
    /// when static state is reset.
    /// </summary>
    static QADEUIBannerManager() => StaticState.OnReset(static () => BannerPosition = BannerPosition.Bottom);

    /// <summary>
    /// The monitor needs an instance method as its callback, which a field initializer cannot refer
    /// to, so it is created here.
    /// </summary>
    public QADEUIBannerManager() => _orientationMonitor = new OrientationMonitor(this, RecreateBanner);

    /// <summary>The position of new banners if the tester enters no coordinates.</summary>
    public static BannerPosition BannerPosition { get; set; }

    public static UiBuilder Build()
    {
        // Testers enter the size and the position before they create the banner.
        var panel = new QADEUIBannerManager { autoCreate = false };
        return panel.BuildPanel(
            "Banner",
            panel.BuildActionButtons(columns: 2, PanelActions.Create, PanelActions.Show, PanelActions.Hide, PanelActions.Dispose),
            BuildGrid(
                BuildNumberEntry("Width", out panel.adWidthInputField),
                BuildNumberEntry("Height", out panel.adHeightInputField),
                BuildNumberEntry("X", out panel.positionXInputField),
                BuildNumberEntry("Y", out panel.positionYInputField)),
            Ui.Switch("Full screen width", out panel.enableMaxWidthBannerToggle),
            Ui.TextEntry("Height at full width", out panel.maxWidthHeightValInputField),
            BuildGrid(
                Ui.InfoText("Screen Width: ").StoreIn(out panel.screenWidthLabel),
                Ui.InfoText("Screen Height: ").StoreIn(out panel.screenHeightLabel),
                Ui.InfoText("Banner Width: ").StoreIn(out panel.bannerWidthLabel),
                Ui.InfoText("Banner Height: ").StoreIn(out panel.bannerHeightLabel)),
            Ui.InfoText("").StoreIn(out panel.deviceNameLabel),
            panel.BuildImpressionButton());
    }

    public override void Create()
    {
        if (Ads is not { } ads)
        {
            return;
        }

        // The old banner is destroyed before the entries are read. If an entry then turns out to
        // be invalid, the method returns with no banner and with the orientation monitor stopped.
        if (ads.IsBannerAdExists(SlotName))
        {
            AdLogger.Info("banner exists, disposing");
            Dispose();
        }
        else
        {
            AdLogger.Info("banner doesn't exists");
        }

        // The check stops at the first invalid field. With a bad width, the height is not parsed
        // and its invalid mark stays as it was.
        if (!TryReadNumber(adWidthInputField, out var width) || !TryReadNumber(adHeightInputField, out var height))
        {
            return;
        }

        // The size comes back from the call because it can differ from the entered one: in
        // full-width mode it is calculated from the height field instead.
        var bannerSize = CreateBannerAndGetSize(ads, new AdSize(width, height));
        if (bannerSize == null)
        {
            return;
        }

        screenWidthLabel.Text = $"Screen Width: {BannerUtils.ScreenWidthInPoints()}";
        screenHeightLabel.Text = $"Screen Height: {BannerUtils.ScreenHeightInPoints()}";

        // No banner is created if the ad session has not started yet.
        if (ads.GetBannerAd(SlotName) is NativeBannerAd)
        {
            // These two labels show pixels converted from dp, whereas the screen labels show
            // points, so the numbers are not directly comparable.
            bannerWidthLabel.Text = $"Banner Width: {BannerUtils.DpToPixels(bannerSize.Width)}";
            bannerHeightLabel.Text = $"Banner Height: {BannerUtils.DpToPixels(bannerSize.Height)}";
        }

        _orientationMonitor.Start();
        SetButtonInteractable(PanelActions.Show);
    }

    public override void Show()
    {
        // Without an ad manager the expression is null, which is not equal to true, so the click
        // does nothing. The same test guards Hide and Dispose.
        if (Ads?.IsBannerAdExists(SlotName) == true)
        {
            Ads.ShowBannerAd(SlotName!);
            SetButtonInteractable(PanelActions.Hide | PanelActions.Dispose);
        }
    }

    public override void Hide()
    {
        if (Ads?.IsBannerAdExists(SlotName) == true)
        {
            Ads.HideBannerAd(SlotName!);
            SetButtonInteractable(PanelActions.Show | PanelActions.Dispose);
        }
    }

    public override void Dispose()
    {
        // The monitor stops even if no banner exists, so a later rotation cannot call
        // RecreateBanner. When RecreateBanner itself calls this method, the Create that follows
        // starts the monitor again.
        _orientationMonitor.Stop();
        if (Ads?.IsBannerAdExists(SlotName) == true)
        {
            Ads.DestroyBannerAd(SlotName!);
            LogLeakedAds();
        }

        SetButtonInteractable(PanelActions.Create);
    }

    public void OnEnableMaxWidthBannerToggleClicked()
    {
        var isMaxWidth = enableMaxWidthBannerToggle.IsOn;
        maxWidthHeightValInputField.IsInteractable = isMaxWidth;
        // Y stays editable in both modes, because a full-width banner can still be placed
        // vertically.
        positionXInputField.IsInteractable = !isMaxWidth;
        adWidthInputField.IsInteractable = !isMaxWidth;
        adHeightInputField.IsInteractable = !isMaxWidth;
    }

    protected override void OnCreated()
    {
        deviceNameLabel.Text = $"Device Name: <{GetPhoneModel()}>";
        enableMaxWidthBannerToggle.Changed += _ => OnEnableMaxWidthBannerToggleClicked();
    }

    protected override void OnEnabled()
    {
        // Each time the panel is enabled, the tester's earlier entries are replaced by the
        // defaults, and empty coordinates select the preset position.
        base.OnEnabled();
        var defaultSize = GetDefaultSize();
        SetText(adWidthInputField, $"{defaultSize.Width}");
        SetText(adHeightInputField, $"{defaultSize.Height}");
        SetText(positionXInputField, "");
        SetText(positionYInputField, "");
        SetText(maxWidthHeightValInputField, $"{AdSize.MAX_BANNER_DEFAULT_HEIGHT_IN_DP}");
        enableMaxWidthBannerToggle.IsOn = false;
        // The direct call sets which fields are editable even if the assignment above changes
        // nothing and so raises no event.
        OnEnableMaxWidthBannerToggleClicked();
    }

    protected override string? GetSlotName(object? ad) => (ad as BannerAd)?.SlotName;

    protected override void SubscribeToEvents(QADEManager ads)
    {
        Subscribe(ads.OnBannerAdLoaded, HandleAdLoaded);
        // Clicks are reported without the flag for automated tests, unlike the displayed and
        // failed-to-display events below.
        SubscribeAndReport(ads.OnBannerAdClicked, "HandleAdClicked", static _ => "Ad clicked.");
        SubscribeAndReport(ads.OnBannerAdDisplayed, "HandleOnAdDisplayed", static _ => "Ad displayed.", isForAutomatedTests: true);
        SubscribeAndReport(
            ads.OnBannerAdFailedToDisplay, "HandleAdFailedToDisplay", static _ => "Ad failed to display.", isForAutomatedTests: true);
        SubscribeAndReport(
            ads.OnBannerAdFailedMemoryThreshold,
            "HandleAdFailedMemoryThreshold",
            static args => $"Ad failed to display: low memory at '{args.Stage}'");
    }

    /// <summary>Returns the phone's model, in lower case.</summary>
    internal static string GetPhoneModel() => PlatformServices.Phone.Profile.Model.ToLowerInvariant();

    private static AdSize GetDefaultSize()
    {
        if (!BannerUtils.IsTablet())
        {
            return AdSize.Standard;
        }

        var isLandscape = Screen.Orientation is ScreenOrientation.LandscapeLeft or ScreenOrientation.LandscapeRight;
        // Any tablet orientation other than the two landscape ones gets the leaderboard size.
        return isLandscape ? AdSize.Medium : AdSize.Leaderboard;
    }

    private static UiBuilder BuildGrid(params ReadOnlySpan<SceneObject?> parts) =>
        Ui.Box("pairs").FillWidth().Grid(columns: 2, rowHeight: 92, gap: 16).Children(parts);

    private static UiBuilder BuildNumberEntry(string caption, out TextField field)
    {
        var entry = Ui.TextEntry(caption, out field, captionWidth: 130);
        field.MaxLength = 5;
        // The filter accepts a minus sign in any place, so "1-2" can be typed; TryReadNumber
        // rejects it later. With the limit of five characters, entries range from -9999 to 99999.
        field.CharacterFilter = static letter => letter == new Rune('-') || Rune.IsDigit(letter);
        return entry;
    }

    private static void SetText(TextField field, string text)
    {
        field.Text = text;
        // Removes the mark that a failed TryReadNumber may have left, since the new text has not
        // been judged yet.
        field.IsInvalid = false;
    }

    private static bool TryReadNumber(TextField field, out int number)
    {
        // The invariant culture keeps the accepted minus sign independent of the device's
        // language. Empty text fails to parse, so it counts as invalid and not as zero.
        field.IsInvalid = !int.TryParse(field.Text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out number);
        return !field.IsInvalid;
    }

    /// <summary>Creates the banner and returns its size. Returns null if the entered position is invalid.</summary>
    private AdSize? CreateBannerAndGetSize(QADEManager ads, AdSize enteredSize)
    {
        // Updates the measurements that the other methods of BannerUtils return.
        BannerUtils.GetScreenInfo(useSafeAreaOnly: true);
        var isFullWidth = enableMaxWidthBannerToggle.IsOn;
        var bannerSize = isFullWidth ? GetFullWidthSize() : enteredSize;

        // A full-width banner always starts at the left edge, so the X field is ignored.
        var isPositionEntered = positionYInputField.Text.Length > 0 || (!isFullWidth && positionXInputField.Text.Length > 0);
        // One filled coordinate is enough to leave the preset position. Outside full-width mode, X
        // "10" with an empty Y goes on to the parsing below, where Y is marked as invalid and null
        // is returned.
        if (!isPositionEntered)
        {
            ads.CreateBannerAd(SlotName!, bannerSize, BannerPosition, useSafeAreaOnly: true);
            return bannerSize;
        }

        var x = 0;
        // In full-width mode the X field is not parsed and x keeps its 0, so Y "50" places the
        // banner at (0, 50).
        var isXValid = isFullWidth || TryReadNumber(positionXInputField, out x);
        if (!isXValid || !TryReadNumber(positionYInputField, out var y))
        {
            return null;
        }

        ads.CreateBannerAd(SlotName!, bannerSize, x, y);
        return bannerSize;
    }

    private AdSize GetFullWidthSize()
    {
        // This field has no character filter. Text that is not a number is marked as invalid, but
        // the banner is still created, with the default height.
        var isHeightValid = TryReadNumber(maxWidthHeightValInputField, out var enteredHeight);
        var heightInDp = isHeightValid ? enteredHeight : AdSize.MAX_BANNER_DEFAULT_HEIGHT_IN_DP;
        return AdSize.MaxWidthWithHeightInDp(heightInDp);
    }

    /// <summary>Recreates a visible banner after a rotation, so that it fits the screen.</summary>
    private void RecreateBanner()
    {
        // Show enables Hide, and the other actions leave it out. The test comes before Dispose,
        // which changes the buttons. If Create fails, Show finds no banner and does nothing.
        if (IsActionEnabled(PanelActions.Hide))
        {
            Dispose();
            Create();
            Show();
        }
    }

    private void HandleAdLoaded(object? ad, AdEventArgs args)
    {
        // The event belongs to the shared ad manager, so banners from elsewhere must be filtered
        // out.
        if (IsOwnAd(ad))
        {
            var details = args.LoadedAdDetails?.ToString() ?? "NULL";
            AdLogger.Info($"QADEUIBannerManager: HandleAdLoaded with loadedAdDetails {details}");
            ShowMessage($"Ad Loaded.  loadedAdDetails {details}", isForAutomatedTests: true);
        }
    }
}
