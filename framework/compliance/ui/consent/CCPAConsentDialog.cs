namespace Vrelworks.Framework.Services.Compliance.UI;

/// <param name="Consent">The player's current choice.</param>
public readonly record struct CCPAConsentDialogOptions(ConsentStatus Consent) : IDialogOptions;

/// <param name="ResultType">
/// When the player closes the dialog, a success if their data may be sold or shared, otherwise <see cref="ResultType.Dismissed"/>.
/// </param>
/// <param name="Consent">The player's choice.</param>
public readonly record struct CCPAConsentDialogResult(ResultType ResultType, ConsentStatus Consent) : IDialogResult<CCPAConsentDialogResult>
{
    public static CCPAConsentDialogResult Error() => new(ResultType.Error, ConsentStatus.NoResponse);
}

/// <summary>
/// Lets the player opt out of the sale and sharing of their data. Reports each change of the switch, and the final choice when the player
/// closes the dialog.
/// </summary>
public sealed class CCPAConsentDialog : DialogDismissibleAbstract<ICCPAConsentViewBase, CCPAConsentDialogOptions, CCPAConsentDialogResult>
{
    public override string TrackEventName => "ccpa_consent_notice";

    public override IDialogView InitializeView() => RootViewController.GetCCPAConsentView();

    public override void Initialize()
    {
        base.Initialize();
        View.SetConsentSelected(Options.Consent == ConsentStatus.Deny);
    }

    public override void PreOpen()
    {
        View.OnSwitched += HandleOnSwitched;
        View.OnToggleConsent += HandleOnToggleConsent;
        View.OnDismiss += HandleOnDismiss;
    }

    public override void PreDismiss()
    {
        View.OnSwitched -= HandleOnSwitched;
        View.OnToggleConsent -= HandleOnToggleConsent;
        View.OnDismiss -= HandleOnDismiss;
    }

    private static ConsentStatus ToConsent(bool isAllowed) => isAllowed ? ConsentStatus.Accept : ConsentStatus.Deny;

    private void HandleOnSwitched(object? sender, bool isAllowed) =>
        DispatchResult(new CCPAConsentDialogResult(ResultType.Deferred, ToConsent(isAllowed)));

    private void HandleOnToggleConsent(object? sender, bool isAllowed) =>
        DispatchResult(new CCPAConsentDialogResult(isAllowed ? ResultType.Success : ResultType.Dismissed, ToConsent(isAllowed)));

    private void HandleOnDismiss(object? sender, EventArgs args) => DispatchDismissed();
}
