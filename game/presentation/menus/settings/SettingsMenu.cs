using MenuSystem;
using Nexo;
using Vrelworks.Framework.Services.AudioService;
using Vrelworks.Framework.Services.IAP;

namespace Vrelworks.Orchado;

/// <summary>Switches for sound, music and reminders, and the ways out of the game.</summary>
public sealed class SettingsMenu() : WindowMenu(MenuType.Settings, "settings_menu")
{
    private const string Restoring = "Restore purchases";
    private const float WidthInWide = 1360;

    public Button SoundButton = null!;
    public Button MusicButton = null!;
    public Button NotificationsButton = null!;
    public Button CreditsButton = null!;
    public Button PrivacyPolicyButton = null!;
    public Button RateUsButton = null!;
    public Button ContactUsButton = null!;
    public Button RestorePurchasesButton = null!;
    public SceneObject SoundOnImage = null!;
    public SceneObject SoundOffImage = null!;
    public SceneObject MusicOnImage = null!;
    public SceneObject MusicOffImage = null!;
    public SceneObject NotificationOnImage = null!;
    public SceneObject NotificationOffImage = null!;

    internal static SceneObject Build()
    {
        var menu = new SettingsMenu();
        return Ui.Window("Settings", 860, out menu.CloseButton).SheetWidthInWideWindow(WidthInWide).With(menu).Children(
            Ui.Box("settings").FillWidth().ArrangeByWindow(new Row { Gap = 60 }, new Column { Gap = 30 }).Children(
                Ui.Box("switches").ArrangeByWindow(new Column { Gap = 30, Alignment = Anchor.Left }, new Row { Gap = 30 }).Children(
                    Switch("Sound", "ui/sound", out menu.SoundButton, out menu.SoundOnImage, out menu.SoundOffImage),
                    Switch("Music", "ui/music", out menu.MusicButton, out menu.MusicOnImage, out menu.MusicOffImage),
                    Switch("Reminders", "ui/notifications", out menu.NotificationsButton, out menu.NotificationOnImage, out menu.NotificationOffImage)),
                Ui.Column(gap: 14).FillWidth().StretchChildren().Children(
                    Way("Credits", "ui/credits", out menu.CreditsButton),
                    Way("Privacy settings", "ui/privacy", out menu.PrivacyPolicyButton),
                    Way("Rate us", "ui/rate", out menu.RateUsButton),
                    Way("Write to us", "ui/mail", out menu.ContactUsButton),
                    Way("Restore purchases", "ui/restore", out menu.RestorePurchasesButton).Hidden())));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        UpdateUI();
        GameServices.GetStore().FetchProducts(RestorePurchasesButton.Object.SetActive);
    }

    /// <summary>Shows the switches as they are.</summary>
    public void UpdateUI()
    {
        var music = GameServices.GetAudioService();
        Show(!((IAudio)music).IsMuted(), SoundOnImage, SoundOffImage);
        Show(!music.IsMusicMuted(), MusicOnImage, MusicOffImage);
        Show(GameServices.GetNotificationProvider().isEnabled, NotificationOnImage, NotificationOffImage);
    }

    public void ToggleSettingsBool(SettingsType type)
    {
        var music = GameServices.GetAudioService();
        var effects = (IAudio)music;
        var notifications = GameServices.GetNotificationProvider();
        switch (type)
        {
            case SettingsType.SFX:
                effects.ToggleAudio();
                Report(effects.IsMuted() ? "sound_off" : "sound_on");
                break;
            case SettingsType.MUSIC:
                music.ToggleMusic();
                Report(music.IsMusicMuted() ? "music_off" : "music_on");
                break;
            case SettingsType.NOTIFICATIONS_ENABLED:
                notifications.isEnabled = !notifications.isEnabled;
                Report(notifications.isEnabled ? "notifications_on" : "notifications_off");
                break;
        }
    }

    /// <summary>Writes a text so that it can stand in a link.</summary>
    public static string BetterEscapeURL(string url) => Uri.EscapeDataString(url);

    /// <summary>Tells how asking for earlier purchases went, and grants them.</summary>
    public void RestorePurchases(bool success, Product[]? products)
    {
        Popup.EndWait();
        if (!success)
        {
            TellFailure("Restore purchases failed!");
            return;
        }

        GameServices.GetStoreManager().RestorePurchases(products);
        Popup.Tell(Restoring, "Restore purchases successful!");
    }

    protected override void OnStart()
    {
        base.OnStart();
        SoundButton.Clicked += onSoundButtonClicked;
        MusicButton.Clicked += onMusicButtonClicked;
        NotificationsButton.Clicked += onNotificationsButtonClicked;
        CreditsButton.Clicked += onCreditsButtonClicked;
        PrivacyPolicyButton.Clicked += onPrivacyPolicyButtonClicked;
        RateUsButton.Clicked += onRateUsButtonClicked;
        RestorePurchasesButton.Clicked += onRestorePurchasesButtonClicked;
        ContactUsButton.Clicked += onContactUsButtonClicked;
    }

    protected override void onCloseButtonClicked()
    {
        Report("close");
        MenuSystem.PurchaseInformationController.Instance.CheckAndHandleDeferredPurchase(() =>
        {
            GameServices.PlayEffect("uiclose");
            menuManager.Pop();
        });
    }

    private static UiBuilder Switch(string name, string icon, out Button button, out SceneObject on, out SceneObject off) =>
        Ui.Box("switch").ArrangeByWindow(new Row { Gap = 30 }, new Column { Gap = 8 }).Children(
            Ui.Box(name).Size(200, 200).With<Button>().StoreIn(out button).Children(
                Ui.Box("on", Styles.Green).Fill().StoreIn(out on).Children(Ui.Image(icon).Size(116, 116).Offset(0, 5)),
                Ui.Box("off", Styles.Grey).Fill().StoreIn(out off).Children(Ui.Image($"{icon}-off").Size(116, 116).Offset(0, 5))),
            Ui.Text(name, Styles.Small).FontSizeInWideWindow(Styles.Body.Size));

    private static UiBuilder Way(string name, string icon, out Button button) =>
        Ui.Box(name, Styles.Wood).Height(116).With<Button>().StoreIn(out button).Children(
            Ui.Image(icon).Size(72, 72).Left(36).Offset(0, 5),
            Ui.Text(name, Styles.Strong).Offset(20, 5));

    private static void Show(bool isOn, SceneObject on, SceneObject off)
    {
        on.SetActive(isOn);
        off.SetActive(!isOn);
    }

    private static void TellFailure(string text) => Popup.Tell(new Notice(Restoring, text) { IsFailure = true });

    private void onSoundButtonClicked() => Switch(SettingsType.SFX);

    private void onMusicButtonClicked() => Switch(SettingsType.MUSIC);

    private void onNotificationsButtonClicked() => Switch(SettingsType.NOTIFICATIONS_ENABLED);

    private void Switch(SettingsType type)
    {
        GameServices.PlayEffect("uitap");
        ToggleSettingsBool(type);
        UpdateUI();
    }

    private void onCreditsButtonClicked()
    {
        Report("credits");
        GameServices.PlayEffect("uitap");
        menuManager.PresentMenu(MenuType.Credits);
    }

    private void onPrivacyPolicyButtonClicked()
    {
        GameServices.PlayEffect("uitap");
        GameServices.GetGDPRClientService().ShowPrivacySettingsDialog();
        Report("privacy_settings");
    }

    private void onRateUsButtonClicked()
    {
        Report("rating");
        GameServices.PlayEffect("uitap");
        if (!OutsideLinks.OpenStorePage())
        {
            Popup.Tell("Rate us", "Thank you! But the page for it does not open here.");
        }
    }

    private void onContactUsButtonClicked()
    {
        Report("contact");
        GameServices.PlayEffect("uitap");
        Popup.Tell("Write to us", $"You can reach us at\n{OutsideLinks.WriteToSupport()}\nAn e-mail opens in your mail program, if you have one.");
    }

    private void onRestorePurchasesButtonClicked()
    {
        Report("restore_purchase");
        GameServices.PlayEffect("uitap");
        Purchase.Wait();
        GameServices.GetStore().FetchProducts(hasProducts =>
        {
            if (hasProducts)
            {
                GameServices.GetStore().RestorePurchases(RestorePurchases);
            }
            else
            {
                Popup.EndWait();
                TellFailure("Could not fetch data from store.");
            }
        });
        UpdateUI();
    }
}
