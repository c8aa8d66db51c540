namespace Vrelworks.Framework.Services.Compliance.UI;

/// <param name="Consent">The player's current choice.</param>
/// <param name="AllowDeny">Whether to show the buttons "agree" and "decline" instead of a switch with the current choice.</param>
public readonly record struct GDPRDialogOptions(ConsentStatus Consent, bool AllowDeny) : IDialogOptions;

public readonly record struct GDPRConsentDialogResult(ResultType ResultType, ConsentStatus Consent) : IDialogResult<GDPRConsentDialogResult>
{
    public static GDPRConsentDialogResult Error() => new(ResultType.Error, ConsentStatus.NoResponse);
}

/// <summary>Asks the player for their consent to personalised advertising.</summary>
public sealed class GDPRDialog : DialogAbstract<IGDPRDialogView, GDPRDialogOptions, GDPRConsentDialogResult>
{
    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.NoTracking;

    public override IDialogView InitializeView() => RootViewController.GetGDPRDialogView();

    public override void Initialize()
    {
        base.Initialize();
        View.SetConsentStatus(Options.Consent);
        View.SetAllowDeny(Options.AllowDeny);
    }

    public override void PreOpen() => View.OnConsent += HandleConsent;

    public override void PreClose() => View.OnConsent -= HandleConsent;

    private void HandleConsent(object? sender, ConsentStatus consent) =>
        DispatchResult(new GDPRConsentDialogResult(ResultType.Success, consent));
}
