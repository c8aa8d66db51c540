/*
 * Lets the player switch effects, music and reminders on or off, and start side tasks such as the
 * credits, a support mail or restoring purchases. Build creates the widgets and stores them in the
 * menu's fields, and OnStart connects the buttons to their handlers. The menu keeps no copy of a
 * setting: a tap changes the service through ToggleSettingsBool, and UpdateUI then reads the
 * services again to choose the images. Restoring purchases runs through two store callbacks, and a
 * waiting popup is hidden at whichever outcome ends the process.
 */
using MenuSystem;
using Nexo;
using Vrelworks.Framework.Services.AudioService;
using Vrelworks.Framework.Services.IAP;

namespace Vrelworks.Orchado;

/// <summary>The settings for sound, music and reminders, with links to credits, privacy settings and support.</summary>
public sealed class SettingsMenu() : WindowMenu(MenuType.Settings, "settings_menu")
{
    /// <summary>
    /// Shared by the success and failure popups of a restore. The button's label in Build is a
    /// separate literal with the same text, so a change of wording must be made in both places.
    /// </summary>
    private const string RestoreTitle = "Restore purchases";
    /// <summary>
    /// Replaces the normal width of 860 in a wide window, where the switches and the link buttons
    /// stand side by side in a row instead of one above the other.
    /// </summary>
    private const float WideSheetWidth = 1360;

    /// <summary>
    /// Build fills the button fields through out parameters. They are null until then, and OnStart
    /// needs them to attach the handlers.
    /// </summary>
    public Button SoundButton = null!;
    public Button MusicButton = null!;
    public Button NotificationsButton = null!;
    public Button CreditsButton = null!;
    public Button PrivacyPolicyButton = null!;
    public Button RateUsButton = null!;
    public Button ContactUsButton = null!;
    public Button RestorePurchasesButton = null!;
    /// <summary>
    /// The images come in pairs that fill the same switch, so exactly one of each pair should be
    /// active. ShowSwitchState keeps to this.
    /// </summary>
    public SceneObject SoundOnImage = null!;
    public SceneObject SoundOffImage = null!;
    public SceneObject MusicOnImage = null!;
    public SceneObject MusicOffImage = null!;
    public SceneObject NotificationOnImage = null!;
    public SceneObject NotificationOffImage = null!;

    internal static SceneObject Build()
    {
        // The instance must exist before the widgets, because the builders below write their
        // results straight into its fields.
        var menu = new SettingsMenu();
        return Ui.Window("Settings", 860, out menu.CloseButton).SheetWidthInWideWindow(WideSheetWidth).With(menu).Children(
            Ui.Box("settings").FillWidth().WithWideOrNormalLayout(new Row { Gap = 60 }, new Column { Gap = 30 }).Children(
                Ui.Box("switches").WithWideOrNormalLayout(new Column { Gap = 30, Alignment = Anchor.Left }, new Row { Gap = 30 }).Children(
                    BuildSwitch("Sound", "ui/sound", out menu.SoundButton, out menu.SoundOnImage, out menu.SoundOffImage),
                    BuildSwitch("Music", "ui/music", out menu.MusicButton, out menu.MusicOnImage, out menu.MusicOffImage),
                    BuildSwitch(
                        "Reminders",
                        "ui/notifications",
                        out menu.NotificationsButton,
                        out menu.NotificationOnImage,
                        out menu.NotificationOffImage)),
                Ui.Column(gap: 14).FillWidth().StretchChildren().Children(
                    BuildLinkButton("Credits", "ui/credits", out menu.CreditsButton),
                    BuildLinkButton("Privacy settings", "ui/privacy", out menu.PrivacyPolicyButton),
                    BuildLinkButton("Rate us", "ui/rate", out menu.RateUsButton),
                    BuildLinkButton("Write to us", "ui/mail", out menu.ContactUsButton),
                    BuildLinkButton("Restore purchases", "ui/restore", out menu.RestorePurchasesButton).Hidden())));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        UpdateUI();
        // The restore button is built hidden. The callback passes the result of the fetch to
        // SetActive, so the button appears only when the store reports products, and is hidden
        // again if a later fetch fails.
        GameServices.GetStore().FetchProducts(RestorePurchasesButton.Object.SetActive);
    }

    /// <summary>Updates the buttons to show the current settings.</summary>
    public void UpdateUI()
    {
        // The audio service plays both sound effects and music.
        var audioService = GameServices.GetAudioService();
        // The state of the effects is read through the IAudio interface, while music has its own
        // method on the service. The services report "muted", so both values are negated to get
        // "on".
        var areEffectsMuted = ((IAudio)audioService).IsMuted();
        ShowSwitchState(!areEffectsMuted, SoundOnImage, SoundOffImage);
        ShowSwitchState(!audioService.IsMusicMuted(), MusicOnImage, MusicOffImage);
        ShowSwitchState(GameServices.GetNotificationProvider().isEnabled, NotificationOnImage, NotificationOffImage);
    }

    /// <summary>Switches a setting on or off. Does nothing for settings that this menu does not show.</summary>
    public void ToggleSettingsBool(SettingsType type)
    {
        // The audio service plays both sound effects and music.
        var musicPlayer = GameServices.GetAudioService();
        var effectPlayer = (IAudio)musicPlayer;
        var notifications = GameServices.GetNotificationProvider();
        switch (type)
        {
            case SettingsType.SFX:
                effectPlayer.ToggleAudio();
                // The state is read after the toggle, so the event names the new setting. If the
                // sound was on, ToggleAudio mutes it, IsMuted returns true and "sound_off" is
                // sent. The other two cases follow the same order.
                SendEvent(effectPlayer.IsMuted() ? "sound_off" : "sound_on");
                break;
            case SettingsType.MUSIC:
                musicPlayer.ToggleMusic();
                SendEvent(musicPlayer.IsMusicMuted() ? "music_off" : "music_on");
                break;
            case SettingsType.NOTIFICATIONS_ENABLED:
                notifications.isEnabled = !notifications.isEnabled;
                SendEvent(notifications.isEnabled ? "notifications_on" : "notifications_off");
                break;
        }
    }

    /// <summary>Escapes a string for use in a URL.</summary>
    public static string BetterEscapeURL(string url) => Uri.EscapeDataString(url);

    /// <summary>Grants the player's earlier purchases, and informs the player whether they could be restored.</summary>
    public void RestorePurchases(bool success, Product[]? products)
    {
        // Hides the popup that onRestorePurchasesButtonClicked opened. This comes before the check
        // of the result, so that the popup goes away on success and on failure alike.
        Popup.HideWaiting();
        if (!success)
        {
            ShowRestoreError("Restore purchases failed!");
            return;
        }

        GameServices.GetStoreManager().RestorePurchases(products);
        Popup.ShowMessage(RestoreTitle, "Restore purchases successful!");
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
        SendEvent("close");
        // The menu closes only when the controller runs this callback, so a deferred purchase can
        // be handled first. The "close" event is already sent at the click and does not wait for
        // it.
        MenuSystem.PurchaseInformationController.Instance.CheckAndHandleDeferredPurchase(() =>
        {
            GameServices.PlayEffect("uiclose");
            menuManager.Pop();
        });
    }

    /// <summary>
    /// Builds one switch with its two states on top of each other. The icon name serves both:
    /// "ui/sound" is used for the on state and "ui/sound-off" for the off state, so a new switch
    /// needs both images.
    /// </summary>
    private static UiBuilder BuildSwitch(string name, string icon, out Button button, out SceneObject onImage, out SceneObject offImage) =>
        Ui.Box("switch").WithWideOrNormalLayout(new Row { Gap = 30 }, new Column { Gap = 8 }).Children(
            Ui.Box(name).Size(200, 200).With<Button>().StoreIn(out button).Children(
                Ui.Box("on", Styles.Green).Fill().StoreIn(out onImage).Children(Ui.Image(icon).Size(116, 116).Offset(0, 5)),
                Ui.Box("off", Styles.Grey).Fill().StoreIn(out offImage).Children(Ui.Image($"{icon}-off").Size(116, 116).Offset(0, 5))),
            Ui.Text(name, Styles.Small).FontSizeInWideWindow(Styles.Body.Size));

    private static UiBuilder BuildLinkButton(string name, string icon, out Button button) =>
        Ui.Box(name, Styles.Wood).Height(116).With<Button>().StoreIn(out button).Children(
            Ui.Image(icon).Size(72, 72).Left(36).Offset(0, 5),
            Ui.Text(name, Styles.Strong).Offset(20, 5));

    private static void ShowSwitchState(bool isOn, SceneObject onImage, SceneObject offImage)
    {
        onImage.SetActive(isOn);
        offImage.SetActive(!isOn);
    }

    /// <summary>
    /// Failures go through a Notice because it can carry the IsFailure mark, which the plain title
    /// and text of the success message do not.
    /// </summary>
    private static void ShowRestoreError(string text) => Popup.ShowMessage(new Notice(RestoreTitle, text) { IsFailure = true });

    private void onSoundButtonClicked() => Toggle(SettingsType.SFX);

    private void onMusicButtonClicked() => Toggle(SettingsType.MUSIC);

    private void onNotificationsButtonClicked() => Toggle(SettingsType.NOTIFICATIONS_ENABLED);

    private void Toggle(SettingsType type)
    {
        // The effect is requested before the setting changes, so it is played under the old
        // setting: a tap that mutes the sound still requests it while effects are on.
        GameServices.PlayEffect("uitap");
        ToggleSettingsBool(type);
        // ToggleSettingsBool changes only the service, so the images must be refreshed afterwards.
        UpdateUI();
    }

    private void onCreditsButtonClicked()
    {
        SendEvent("credits");
        GameServices.PlayEffect("uitap");
        menuManager.PresentMenu(MenuType.Credits);
    }

    private void onPrivacyPolicyButtonClicked()
    {
        GameServices.PlayEffect("uitap");
        GameServices.GetGDPRClientService().ShowPrivacySettingsDialog();
        SendEvent("privacy_settings");
    }

    private void onRateUsButtonClicked()
    {
        SendEvent("rating");
        GameServices.PlayEffect("uitap");
        // A false result can come only from the iPhone or Android branch. Other platforms return
        // true without opening a page, so no message appears there.
        if (!ExternalLinks.OpenStorePage())
        {
            Popup.ShowMessage("Rate us", "Thank you! But the store page cannot be opened here.");
        }
    }

    private void onContactUsButtonClicked()
    {
        SendEvent("contact");
        GameServices.PlayEffect("uitap");
        // The returned address is shown in the popup, so the player can still write by hand if no
        // mail program opens.
        var emailAddress = ExternalLinks.OpenSupportEmail();
        Popup.ShowMessage("Write to us", $"You can reach us at\n{emailAddress}\nAn e-mail opens in your mail program, if you have one.");
    }

    private void onRestorePurchasesButtonClicked()
    {
        SendEvent("restore_purchase");
        GameServices.PlayEffect("uitap");
        // The waiting popup is opened before the first request, because its callbacks are what
        // hide it. Every new way out of this sequence must hide it too.
        Purchase.ShowWaiting();
        GameServices.GetStore().FetchProducts(hasProducts =>
        {
            if (hasProducts)
            {
                // The second step of the sequence: the store reports to RestorePurchases, which
                // hides the waiting popup and shows the result.
                GameServices.GetStore().RestorePurchases(RestorePurchases);
            }
            else
            {
                // RestorePurchases is not called on this path, so the popup must be hidden here.
                Popup.HideWaiting();
                ShowRestoreError("Could not fetch data from store.");
            }
        });
        // The store responds later, so this only updates the switches.
        UpdateUI();
    }
}
