namespace Vrelworks.Framework.Services.Compliance.UI;

/// <param name="Consent">What holds now.</param>
public readonly record struct CCPAConsentDialogOptions(ConsentStatus Consent) : IDialogOptions;

/// <param name="ResultType">A success when the player's data may be sold or shared, <see cref="ResultType.Dismissed"/> when not.</param>
public readonly record struct CCPAConsentDialogResult(ResultType ResultType) : IDialogResult<CCPAConsentDialogResult>
{
    public static CCPAConsentDialogResult Error() => new(ResultType.Error);
}

/// <summary>Lets the player forbid that his data are sold or shared. The switch counts when he closes the dialog.</summary>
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
        View.OnToggleConsent += HandleOnToggleConsent;
        View.OnDismiss += HandleOnDismiss;
    }

    public override void PreDismiss()
    {
        View.OnToggleConsent -= HandleOnToggleConsent;
        View.OnDismiss -= HandleOnDismiss;
    }

    private void HandleOnToggleConsent(object? sender, bool isAllowed) =>
        DispatchResult(new CCPAConsentDialogResult(isAllowed ? ResultType.Success : ResultType.Dismissed));

    private void HandleOnDismiss(object? sender, EventArgs args) => DispatchDismissed();
}
