using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface IGDPRDialogView : IDialogView
{
    event EventHandler<ConsentStatus>? OnConsent;

    void SetConsentStatus(ConsentStatus consent);

    void SetAllowDeny(bool value);
}

/// <summary>
/// The first time the player agrees or declines; later a switch shows what he has said. The two never stand side by side, so that no answer
/// can contradict the other.
/// </summary>
internal sealed class GDPRDialogView : ViewAbstract, IGDPRDialogView
{
    private ConsentStatus _consent;
    private bool _allowDeny;

    public event EventHandler<ConsentStatus>? OnConsent;

    public void SetConsentStatus(ConsentStatus consent) => _consent = consent;

    public void SetAllowDeny(bool value) => _allowDeny = value;

    protected override UiBuilder Build() => _allowDeny
        ? Welcome(Text(LocalizationKeys.Consent_Title), Reading(Text(LocalizationKeys.Consent_Body)), Ui.Answers(
            Answer(LocalizationKeys.Consent_Deny, static () => ConsentStatus.Deny),
            Answer(LocalizationKeys.Consent_Accept, static () => ConsentStatus.Accept)))
        : Window(Text(LocalizationKeys.Consent_Title), null, Reading(Text(LocalizationKeys.Consent_Body)), Switch(), Ui.Answers(
            Answer(LocalizationKeys.Consent_Ok, () => _consent)));

    private UiBuilder Answer(string key, Func<ConsentStatus> answer) =>
        Ui.Button(Text(key), Styles.Green).OnClick(() => OnConsent?.Invoke(this, answer()));

    private UiBuilder Switch()
    {
        var part = SwitchButton.Build("", _consent == ConsentStatus.Accept, out var button).Out(out Label caption);
        caption.Alignment = TextAlignment.Right;
        SceneObject name = Ui.Text(Text(LocalizationKeys.PrivacySettings_ChangeConsentStatus), Styles.Body);
        name.SetParent(part);
        name.MoveTo(0);

        // What is switched off hears nothing of the window.
        part.ByWindow(_ => name.SetActive(Layout.IsWide));
        button.OnToggle += isOn =>
        {
            _consent = isOn ? ConsentStatus.Accept : ConsentStatus.Deny;
            Show();
        };
        Show();
        return part;

        void Show() => caption.Text = Text(_consent == ConsentStatus.Accept ? LocalizationKeys.Consent_On : LocalizationKeys.Consent_Off);
    }
}
