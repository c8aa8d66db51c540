namespace Vrelworks.Framework.Services.Compliance.UI;

/// <param name="Consent">The player's current choice.</param>
public readonly record struct CCPAConsentDialogOptions(ConsentStatus Consent) : IDialogOptions;

/// <param name="ResultType">
/// When the player closes the dialog, a success if their data may be sold or shared, otherwise <see cref="ResultType.Dismissed"/>.
/// </param>
public readonly record struct CCPAConsentDialogResult(ResultType ResultType) : IDialogResult<CCPAConsentDialogResult>
{
    /// <summary>The new position of the switch. Only set if the result type is <see cref="ResultType.Deferred"/>.</summary>
    public ConsentStatus SwitchedConsent { get; init; }

    public static CCPAConsentDialogResult Error() => new(ResultType.Error);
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

    private void HandleOnSwitched(object? sender, bool isAllowed)
    {
        var consent = isAllowed ? ConsentStatus.Accept : ConsentStatus.Deny;
        DispatchResult(new CCPAConsentDialogResult(ResultType.Deferred) { SwitchedConsent = consent });
    }

    private void HandleOnToggleConsent(object? sender, bool isAllowed) =>
        DispatchResult(new CCPAConsentDialogResult(isAllowed ? ResultType.Success : ResultType.Dismissed));

    private void HandleOnDismiss(object? sender, EventArgs args) => DispatchDismissed();
}
