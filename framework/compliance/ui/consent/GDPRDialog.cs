using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public readonly record struct GDPRConsentDialogResult(ResultType ResultType, ConsentStatus Consent) : IDialogResult<GDPRConsentDialogResult>
{
    public static GDPRConsentDialogResult Error() => new(ResultType.Error, ConsentStatus.NoResponse);
}

/// <summary>
/// Asks whether advertising may be chosen for the player. The first time he agrees or declines; later a switch shows what he has said. The
/// two never stand side by side, so that no answer can contradict the other.
/// </summary>
public sealed class GDPRDialog(ConsentStatus consent, bool allowDeny) : DialogAbstract<GDPRConsentDialogResult>
{
    private ConsentStatus _consent = consent;

    public override AnalyticsOptions TrackingOptions => AnalyticsOptions.NoTracking;

    protected override UiPart Build() => allowDeny
        ? Welcome(Text(LocalizationKeys.Consent_Title), Reading(Text(LocalizationKeys.Consent_Body)), Ui.Answers(
            Answer(LocalizationKeys.Consent_Deny, () => ConsentStatus.Deny),
            Answer(LocalizationKeys.Consent_Accept, () => ConsentStatus.Accept)))
        : Window(Text(LocalizationKeys.Consent_Title), null, Reading(Text(LocalizationKeys.Consent_Body)), Switch(), Ui.Answers(
            Answer(LocalizationKeys.Consent_Ok, () => _consent)));

    private UiPart Answer(string key, Func<ConsentStatus> answer) => Ui.Button(Text(key), Looks.Green).OnClick(() =>
        DispatchResult(new GDPRConsentDialogResult(ResultType.Success, answer())));

    private UiPart Switch()
    {
        var part = Ui.Switch("", out var toggle).Out(out Label caption);
        caption.Alignment = TextAlignment.Right;
        toggle.IsOn = _consent == ConsentStatus.Accept;
        toggle.Changed += isOn =>
        {
            _consent = isOn ? ConsentStatus.Accept : ConsentStatus.Deny;
            Show();
        };
        Show();
        return part;

        void Show() => caption.Text = Text(_consent == ConsentStatus.Accept ? LocalizationKeys.Consent_On : LocalizationKeys.Consent_Off);
    }
}
