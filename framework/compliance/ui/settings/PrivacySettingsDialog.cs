namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Where the player wants to go from the menu of his rights.</summary>
public enum DialogRouteNames
{
    None = 0,
    TOS = 1,

    /// <summary>The privacy policy.</summary>
    PrivacySettings = 2,
    CCPAConsent = 3,
    GDPRConsent = 4,
    DeletePersonalData = 5,
    ShowPersonalData = 6,
}

public readonly record struct PrivacySettingsDialogOptions(bool IsGDPREnabled, bool IsCCPAEnabled, bool IsCCPAConsentSelected) : IDialogOptions;

public readonly record struct PrivacySettingsDialogResult(ResultType ResultType, DialogRouteNames DialogRouteName) : IDialogResult<PrivacySettingsDialogResult>
{
    public static PrivacySettingsDialogResult Error() => new(ResultType.Error, DialogRouteNames.None);

    public static PrivacySettingsDialogResult Dismissed() => new(ResultType.Dismissed, DialogRouteNames.None);
}

/// <summary>The menu of all that the player can see, change and have deleted. It only says where he wants to go.</summary>
public sealed class PrivacySettingsDialog : DialogDismissibleAbstract<IPrivacySettingsDialogView, PrivacySettingsDialogOptions, PrivacySettingsDialogResult>
{
    public override string TrackEventName => "privacy_settings";

    public override IDialogView InitializeView() => RootViewController.GetPrivacySettingsDialogView();

    public override void Initialize()
    {
        base.Initialize();
        View.SetFeatures(Options.IsGDPREnabled, Options.IsCCPAEnabled);
        View.SetCCPAConsentSelected(Options.IsCCPAConsentSelected);
    }

    public override void PreOpen()
    {
        View.OnDialogRoute += HandleDialogRoute;
        View.OnDismiss += HandleDismiss;
    }

    public override void PreDismiss()
    {
        View.OnDialogRoute -= HandleDialogRoute;
        View.OnDismiss -= HandleDismiss;
    }

    private void HandleDialogRoute(object? sender, DialogRouteNames route) =>
        DispatchResult(new PrivacySettingsDialogResult(ResultType.Success, route));

    private void HandleDismiss(object? sender, EventArgs args) => DispatchDismissed();
}
