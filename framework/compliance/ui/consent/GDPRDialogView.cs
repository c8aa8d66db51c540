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
/// Shows buttons to agree or decline the first time, and later a switch with the current choice. The buttons and the switch are never shown
/// together, because they could contradict each other.
/// </summary>
internal sealed class GDPRDialogView : ViewAbstract, IGDPRDialogView
{
    private ConsentStatus _consent;
    private bool _showsAnswerButtons;

    public event EventHandler<ConsentStatus>? OnConsent;

    public void SetConsentStatus(ConsentStatus consent) => _consent = consent;

    public void SetAllowDeny(bool value) => _showsAnswerButtons = value;

    protected override UiBuilder Build()
    {
        var title = Text(LocalizationKeys.Consent_Title);
        var body = LongText(Text(LocalizationKeys.Consent_Body));
        if (_showsAnswerButtons)
        {
            var denyButton = BuildConsentButton(LocalizationKeys.Consent_Deny, static () => ConsentStatus.Deny);
            var acceptButton = BuildConsentButton(LocalizationKeys.Consent_Accept, static () => ConsentStatus.Accept);
            return StartScreenWindow(title, body, Ui.DialogButtons(denyButton, acceptButton));
        }

        var okButton = BuildConsentButton(LocalizationKeys.Consent_Ok, () => _consent);
        return Window(title, onClose: null, body, BuildConsentSwitch(), Ui.DialogButtons(okButton));
    }

    private UiBuilder BuildConsentButton(string key, Func<ConsentStatus> getConsent) =>
        Ui.Button(Text(key), Styles.Green).OnClick(() => OnConsent?.Invoke(this, getConsent()));

    private UiBuilder BuildConsentSwitch()
    {
        // The switch's own caption shows whether it is on.
        var row = SwitchButton.Build(caption: "", _consent == ConsentStatus.Accept, out var switchButton).StoreIn(out Label stateText);
        stateText.Alignment = TextAlignment.Right;
        SceneObject description = Ui.Text(Text(LocalizationKeys.PrivacySettings_ChangeConsentStatus), Styles.Body);
        description.SetParent(row);
        description.SetSiblingIndex(0);

        // The handler belongs to the row, because inactive objects are not notified of window changes.
        row.AdaptToWindow(_ => description.SetActive(Layout.IsWide));
        switchButton.OnToggle += isOn =>
        {
            _consent = isOn ? ConsentStatus.Accept : ConsentStatus.Deny;
            UpdateStateText();
        };
        UpdateStateText();
        return row;

        void UpdateStateText() =>
            stateText.Text = Text(_consent == ConsentStatus.Accept ? LocalizationKeys.Consent_On : LocalizationKeys.Consent_Off);
    }
}
