using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface IPrivacySettingsDialogView : IDialogView
{
    event EventHandler<DialogRouteNames>? OnDialogRoute;

    event EventHandler? OnDismiss;

    /// <summary>Says which rules hold for the player, and with them which ways the menu has.</summary>
    void SetFeatures(bool isGDPREnabled, bool isCCPAEnabled);

    /// <summary>For a menu that shows what the player has said about the sale of his data; this one looks the same either way.</summary>
    void SetCCPAConsentSelected(bool value);
}

internal sealed class PrivacySettingsDialogView : ViewAbstract, IPrivacySettingsDialogView
{
    private const float RowHeight = 100;
    private bool _isGDPREnabled;
    private bool _isCCPAEnabled;

    public event EventHandler<DialogRouteNames>? OnDialogRoute;

    public event EventHandler? OnDismiss;

    public void SetFeatures(bool isGDPREnabled, bool isCCPAEnabled) => (_isGDPREnabled, _isCCPAEnabled) = (isGDPREnabled, isCCPAEnabled);

    public void SetCCPAConsentSelected(bool value)
    {
    }

    protected override UiBuilder Build() => Window(
        () => OnDismiss?.Invoke(this, EventArgs.Empty),
        Ui.Column().Wide().Pad(new Insets(0, 8, 0, 0)).Children(
            _isCCPAEnabled ? Route(LocalizationKeys.PrivacySettings_DontSellMyPersonalInformation, DialogRouteNames.CCPAConsent) : null,
            _isGDPREnabled ? Route(LocalizationKeys.PrivacySettings_ChangeConsentStatus, DialogRouteNames.GDPRConsent) : null,
            Route(LocalizationKeys.PrivacySettings_TermsOfService, DialogRouteNames.TOS),
            Route(LocalizationKeys.PrivacySettings_PrivacySettings, DialogRouteNames.PrivacySettings),
            Route(LocalizationKeys.PrivacySettings_ShowPersonalData, DialogRouteNames.ShowPersonalData),
            Route(LocalizationKeys.PrivacySettings_DeletePersonalData, DialogRouteNames.DeletePersonalData)));

    private UiBuilder Route(string key, DialogRouteNames route) =>
        Ui.Box(key, Styles.Cream with { Padding = default }).Wide().Height(RowHeight)
            .OnClick(() => OnDialogRoute?.Invoke(this, route))
            .Children(Ui.Text(Text(key), Styles.Body).Fill(sides: 40, top: 9, bottom: 17).With<Label>(static label => label.Wraps = label.HasEvenLines = true).Shrinks());
}
