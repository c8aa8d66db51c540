namespace Vrelworks.Framework.Services.Compliance.UI;

/// <param name="SettingsDialog">Whether to show the screen on which the player can change their earlier decisions.</param>
public readonly record struct CMPDialogOptions(ICMPScreens Service, bool SettingsDialog) : IDialogOptions;

/// <summary>Shows a consent platform screen as part of the dialog queue. The platform draws the screen itself.</summary>
public sealed class CMPDialog : DialogAbstract<NoView, CMPDialogOptions, Result>
{
    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.NoTracking;

    public override IDialogView InitializeView() => default(NoView);

    public override void RegisterLocalization(ILocalization localization)
    {
    }

    public override void UnregisterLocalization(ILocalization localization)
    {
    }

    public override void Open()
    {
        Action<Action, Action> show = Options.SettingsDialog ? Options.Service.ShowSettingsDialog : Options.Service.ShowConsentDialog;
        show(HandleOnDismiss, HandleOnFailedToShow);
    }

    private void HandleOnDismiss() => DispatchResult(Result.Success());

    private void HandleOnFailedToShow() => DispatchResult(Result.Error());
}
