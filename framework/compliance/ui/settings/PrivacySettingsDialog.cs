/*
 * Shows the privacy settings and reports a selected entry or a dismissal to the dialog manager.
 * Initialize copies the options into the view, PreOpen subscribes to the view's events, and
 * PreDismiss removes the same handlers when the dialog closes. A selected entry becomes a
 * successful result, which closes the settings; acting on the entry is left to the caller.
 */
namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The entries of the privacy settings.</summary>
public enum DialogRouteNames
{
    None = 0,
    TOS = 1,

    /// <summary>Opens the privacy policy in the browser, despite the name.</summary>
    PrivacySettings = 2,
    CCPAConsent = 3,
    GDPRConsent = 4,
    DeletePersonalData = 5,
    ShowPersonalData = 6,
}

public readonly record struct PrivacySettingsDialogOptions(
    bool IsGDPREnabled, bool IsCCPAEnabled, bool IsCCPAConsentSelected) : IDialogOptions;

public readonly record struct PrivacySettingsDialogResult(
    ResultType ResultType, DialogRouteNames DialogRouteName) : IDialogResult<PrivacySettingsDialogResult>
{
    /// <summary>
    /// CreateFor passes this result to the caller when the dialog cannot be opened.
    /// </summary>
    public static PrivacySettingsDialogResult Error() => new(ResultType.Error, DialogRouteNames.None);

    public static PrivacySettingsDialogResult Dismissed() => new(ResultType.Dismissed, DialogRouteNames.None);
}

/// <summary>Shows the privacy settings and reports which entry the player has selected.</summary>
public sealed class PrivacySettingsDialog
    : DialogDismissibleAbstract<IPrivacySettingsDialogView, PrivacySettingsDialogOptions, PrivacySettingsDialogResult>
{
    public override string TrackEventName => "privacy_settings";

    public override IDialogView InitializeView() => RootViewController.GetPrivacySettingsDialogView();

    /// <summary>
    /// Setup calls this after SetOptions and before Open, so the view has its flags before it is
    /// shown.
    /// </summary>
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

    /// <summary>
    /// Sends no result; EnqueuePrivacySettingsDialog converts the dismissal into Dismissed() for
    /// the caller.
    /// </summary>
    private void HandleDismiss(object? sender, EventArgs args) => DispatchDismissed();
}
