using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface ICCPAConsentViewBase : IDialogView
{
    event EventHandler? OnDismiss;

    /// <summary>Raised when the player closes the window, with whether his data may be sold or shared.</summary>
    event EventHandler<bool>? OnToggleConsent;

    /// <param name="value">Whether the player forbids it.</param>
    void SetConsentSelected(bool value);
}

public interface ICCPAConsentView : ICCPAConsentViewBase;

internal sealed class CCPAConsentDialogView : ViewAbstract, ICCPAConsentView
{
    private bool _isConsentSelected;

    public event EventHandler? OnDismiss;

    public event EventHandler<bool>? OnToggleConsent;

    public void SetConsentSelected(bool value) => _isConsentSelected = value;

    protected override UiBuilder Build()
    {
        var option = SwitchButton.Build(Markup.ForPaper(Text(LocalizationKeys.CCPA_Data_Toggle_Text)), _isConsentSelected, out var button);
        button.OnToggle += isOn => _isConsentSelected = isOn;
        return Window(
            OnClose,
            Reading($"{Text(LocalizationKeys.CCPA_DataRequest_Upper_Body)}\n\n{Text(LocalizationKeys.CCPA_DataRequest_Lower_Body)}"),
            option);
    }

    /// <summary>The switch is the answer; to leave without one is left to those who did not take it.</summary>
    private void OnClose()
    {
        OnToggleConsent?.Invoke(this, !_isConsentSelected);
        OnDismiss?.Invoke(this, EventArgs.Empty);
    }
}
