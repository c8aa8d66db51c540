using Kit;
using Nexo;

namespace Outside.Identifiers;

public enum TrackingPermissionStatus
{
    NotDetermined,

    /// <summary>
    /// Tracking is not allowed, and the owner of the device cannot change this, for example because of parental controls.
    /// </summary>
    Restricted,
    Denied,
    Authorized,
}

/// <summary>
/// The permission to track the owner of the phone across other companies' apps and websites. Only some phones require it.
/// </summary>
public sealed class TrackingPermission
{
    private const string Key = "tracking_answer";
    private const string IsRequiredKey = "tracking_is_asked";

    /// <summary>
    /// Whether the simulated phone requires programs to request this permission before they track the player. False by default. Programs
    /// check this once, at startup.
    /// </summary>
    public bool IsRequired
    {
        get => Preferences.GetInt(IsRequiredKey) != 0;
        set => Save(IsRequiredKey, value ? 1 : 0);
    }

    public TrackingPermissionStatus Status
    {
        get => (TrackingPermissionStatus)Preferences.GetInt(Key);
        set => Save(Key, (int)value);
    }

    /// <summary>
    /// Shows a dialog that asks the owner of the device for permission. If they have decided before, the callback receives that decision
    /// and no dialog is shown.
    /// </summary>
    public void Request(Action<TrackingPermissionStatus> onDecided)
    {
        if (Status != TrackingPermissionStatus.NotDetermined)
        {
            MainThread.Post(() => onDecided(Status));
            return;
        }

        var dialog = new Dialog("May this game track you?");
        dialog.Show(
            Ui.Badge("Simulated phone: nobody tracks you"),
            Ui.Text("It would like to know which other games and websites you use, to choose ads for you.", Styles.Body).Wrap(740),
            Ui.DialogButtons(
                CreateButton("Do not allow", TrackingPermissionStatus.Denied), CreateButton("Allow", TrackingPermissionStatus.Authorized)));

        UiBuilder CreateButton(string caption, TrackingPermissionStatus status) =>
            Ui.Button(caption, Styles.Orange).OnClick(() => dialog.Close(() => Decide(status)));

        void Decide(TrackingPermissionStatus status)
        {
            Status = status;
            onDecided(status);
        }
    }

    /// <summary>Pauses the program and opens the device's settings, where the player can change the permission.</summary>
    public void OpenSettings() => Overlay.Show(overlay =>
    {
        var dialog = new Dialog("Settings") { OnCancel = () => overlay.Close() };
        var permissionSwitch = Ui.Switch("This game may track me", out var toggle);
        toggle.IsOn = Status == TrackingPermissionStatus.Authorized;
        toggle.Changed += isOn => Status = isOn ? TrackingPermissionStatus.Authorized : TrackingPermissionStatus.Denied;
        return dialog.Build(
            Ui.Badge("Simulated phone: nobody tracks you"),
            permissionSwitch,
            Ui.DialogButtons(Ui.Button("Back to the game", Styles.Green).OnClick(dialog.Cancel)));
    });

    private static void Save(string key, int value)
    {
        Preferences.SetInt(key, value);
        Preferences.SaveSoon();
    }
}
