using System.Globalization;
using System.Text;
using Kit;
using Nexo;
using Outside;

namespace Quenza.Ads.TestConsole;

/// <summary>Tries a banner in any size and place.</summary>
public sealed class QADEUIBannerManager : QADEAdPanel
{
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
    private readonly OrientationMonitor _turns;

    static QADEUIBannerManager() => ProcessState.OnReset(static () => BannerPosition = BannerPosition.Bottom);

    public QADEUIBannerManager() => _turns = new OrientationMonitor(this, ShowAnew);

    /// <summary>Where banners go that have no place of their own.</summary>
    public static BannerPosition BannerPosition { get; set; }

    public static UiBuilder Build()
    {
        var panel = new QADEUIBannerManager();
        return panel.Body(
            "Banner",
            panel.Steps(2, PanelSteps.Create, PanelSteps.Show, PanelSteps.Hide, PanelSteps.Dispose),
            Pair(
                NumberEntry("Width", out panel.adWidthInputField),
                NumberEntry("Height", out panel.adHeightInputField),
                NumberEntry("X", out panel.positionXInputField),
                NumberEntry("Y", out panel.positionYInputField)),
            Ui.Switch("As wide as the screen", out panel.enableMaxWidthBannerToggle),
            Ui.Entry("Height then", out panel.maxWidthHeightValInputField),
            Pair(
                Ui.Fact("Screen Width: ").Out(out panel.screenWidthLabel),
                Ui.Fact("Screen Height: ").Out(out panel.screenHeightLabel),
                Ui.Fact("Banner Width: ").Out(out panel.bannerWidthLabel),
                Ui.Fact("Banner Height: ").Out(out panel.bannerHeightLabel)),
            Ui.Fact("").Out(out panel.deviceNameLabel),
            panel.ImpressionButton());
    }

    public override void Create()
    {
        if (Ads is not { } ads)
        {
            return;
        }

        if (ads.IsBannerAdExists(SlotName))
        {
            AdLogger.Info("banner exists, disposing");
            Dispose();
        }
        else
        {
            AdLogger.Info("banner doesn't exists");
        }

        if (Read(adWidthInputField, out var width) && Read(adHeightInputField, out var height) && Place(ads, new AdSize(width, height)) is { } size)
        {
            screenWidthLabel.Text = $"Screen Width: {BannerUtils.ScreenWidthInPoints()}";
            screenHeightLabel.Text = $"Screen Height: {BannerUtils.ScreenHeightInPoints()}";
            if (ads.GetBannerAd(SlotName) is NativeBannerAd)
            {
                bannerWidthLabel.Text = $"Banner Width: {BannerUtils.DpToPixels(size.Width)}";
                bannerHeightLabel.Text = $"Banner Height: {BannerUtils.DpToPixels(size.Height)}";
            }

            _turns.Start();
            SetButtonInteractable(PanelSteps.Show);
        }
    }

    public override void Show()
    {
        if (Ads?.IsBannerAdExists(SlotName) == true)
        {
            Ads.ShowBannerAd(SlotName!);
            SetButtonInteractable(PanelSteps.Hide | PanelSteps.Dispose);
        }
    }

    public override void Hide()
    {
        if (Ads?.IsBannerAdExists(SlotName) == true)
        {
            Ads.HideBannerAd(SlotName!);
            SetButtonInteractable(PanelSteps.Show | PanelSteps.Dispose);
        }
    }

    public override void Dispose()
    {
        _turns.Stop();
        if (Ads?.IsBannerAdExists(SlotName) == true)
        {
            Ads.DestroyBannerAd(SlotName!);
            CollectGarbage();
        }

        SetButtonInteractable(PanelSteps.Create);
    }

    public void OnEnableMaxWidthBannerToggleClicked()
    {
        var isMaxWidth = enableMaxWidthBannerToggle.IsOn;
        maxWidthHeightValInputField.IsInteractable = isMaxWidth;
        positionXInputField.IsInteractable = adWidthInputField.IsInteractable = adHeightInputField.IsInteractable = !isMaxWidth;
    }

    protected override void OnCreated()
    {
        deviceNameLabel.Text = $"Device Name: <{PhoneModel()}>";
        enableMaxWidthBannerToggle.Changed += _ => OnEnableMaxWidthBannerToggleClicked();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        var size = !BannerUtils.IsTablet() ? AdSize.Standard
            : Screen.Orientation is ScreenOrientation.LandscapeLeft or ScreenOrientation.LandscapeRight ? AdSize.Medium : AdSize.Leaderboard;
        Write(adWidthInputField, $"{size.Width}");
        Write(adHeightInputField, $"{size.Height}");
        Write(positionXInputField, "");
        Write(positionYInputField, "");
        Write(maxWidthHeightValInputField, $"{AdSize.MAX_BANNER_DEFAULT_HEIGHT_IN_DP}");
        enableMaxWidthBannerToggle.IsOn = false;
        OnEnableMaxWidthBannerToggleClicked();
    }

    protected override string? SlotOf(object? ad) => (ad as BannerAd)?.SlotName;

    protected override void Listen(QADEManager ads)
    {
        Hear(ads.OnBannerAdLoaded, HandleAdLoaded);
        Report(ads.OnBannerAdClicked, "HandleAdClicked", static _ => "Ad clicked.");
        Report(ads.OnBannerAdDisplayed, "HandleOnAdDisplayed", static _ => "Ad displayed.", isAutomation: true);
        Report(ads.OnBannerAdFailedToDisplay, "HandleAdFailedToDisplay", static _ => "Ad failed to display.", isAutomation: true);
        Report(ads.OnBannerAdFailedMemoryThreshold, "HandleAdFailedMemoryThreshold", static args => $"Ad failed to display: low memory at '{args.Stage}'");
    }

    /// <summary>The model of the phone as labels write it.</summary>
    internal static string PhoneModel() => PlatformServices.Phone.Profile.Model.ToLowerInvariant();

    private static UiBuilder Pair(params ReadOnlySpan<SceneObject?> parts) => Ui.Box("pairs").Wide().Grid(2, 92, 16).Children(parts);

    private static UiBuilder NumberEntry(string caption, out TextField field)
    {
        var entry = Ui.Entry(caption, out field, captionWidth: 130);
        (field.Longest, field.Allows) = (5, static letter => letter == new Rune('-') || Rune.IsDigit(letter));
        return entry;
    }

    private static void Write(TextField field, string text) => (field.Text, field.IsWrong) = (text, false);

    private static bool Read(TextField field, out int number)
    {
        field.IsWrong = !int.TryParse(field.Text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out number);
        return !field.IsWrong;
    }

    /// <summary>Creates the banner in its size and place, and says which size that is; none when a number cannot be read.</summary>
    private AdSize? Place(QADEManager ads, AdSize size)
    {
        BannerUtils.GetScreenInfo(useSafeAreaOnly: true);
        var (x, y) = (0, 0);
        var isMaxWidth = enableMaxWidthBannerToggle.IsOn;
        if (isMaxWidth)
        {
            size = AdSize.MaxWidthWithHeightInDp(Read(maxWidthHeightValInputField, out var height) ? height : AdSize.MAX_BANNER_DEFAULT_HEIGHT_IN_DP);
        }

        if (positionYInputField.Text.Length == 0 && (isMaxWidth || positionXInputField.Text.Length == 0))
        {
            ads.CreateBannerAd(SlotName!, size, BannerPosition, useSafeAreaOnly: true);
        }
        else if ((isMaxWidth || Read(positionXInputField, out x)) && Read(positionYInputField, out y))
        {
            ads.CreateBannerAd(SlotName!, size, x, y);
        }
        else
        {
            return null;
        }

        return size;
    }

    /// <summary>A banner that is seen comes back in the size of the turned screen.</summary>
    private void ShowAnew()
    {
        if (IsOffered(PanelSteps.Hide))
        {
            Dispose();
            Create();
            Show();
        }
    }

    private void HandleAdLoaded(object? ad, AdEventArgs args)
    {
        if (IsOwn(ad))
        {
            var details = args.LoadedAdDetails?.ToString() ?? "NULL";
            AdLogger.Info($"QADEUIBannerManager: HandleAdLoaded with loadedAdDetails {details}");
            Tell($"Ad Loaded.  loadedAdDetails {details}", isAutomation: true);
        }
    }
}
