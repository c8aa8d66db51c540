using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface ICCPAConsentViewBase : IDialogView
{
    event EventHandler? OnDismiss;

    /// <summary>Raised when the player uses the switch. The argument is true if their data may be sold or shared.</summary>
    event EventHandler<bool>? OnSwitched;

    /// <summary>Raised when the player closes the window. The argument is true if their data may be sold or shared.</summary>
    event EventHandler<bool>? OnToggleConsent;

    /// <param name="value">Whether the player has opted out.</param>
    void SetConsentSelected(bool value);
}

public interface ICCPAConsentView : ICCPAConsentViewBase;

internal sealed class CCPAConsentDialogView : ViewAbstract, ICCPAConsentView
{
    private bool _hasOptedOut;

    public event EventHandler? OnDismiss;

    public event EventHandler<bool>? OnSwitched;

    public event EventHandler<bool>? OnToggleConsent;

    public void SetConsentSelected(bool value) => _hasOptedOut = value;

    protected override UiBuilder Build()
    {
        var switchCaption = Markup.RemoveColors(Text(LocalizationKeys.CCPA_Data_Toggle_Text));
        var toggle = SwitchButton.Build(switchCaption, _hasOptedOut, out var switchButton);
        switchButton.OnToggle += isOn =>
        {
            _hasOptedOut = isOn;
            OnSwitched?.Invoke(this, !isOn);
        };
        return Window(
            OnClose,
            LongText($"{Text(LocalizationKeys.CCPA_DataRequest_Upper_Body)}\n\n{Text(LocalizationKeys.CCPA_DataRequest_Lower_Body)}"),
            toggle);
    }

    /// <summary>Reports the player's choice and then a dismissal, which is ignored if the choice has already closed the dialog.</summary>
    private void OnClose()
    {
        OnToggleConsent?.Invoke(this, !_hasOptedOut);
        OnDismiss?.Invoke(this, EventArgs.Empty);
    }
}
