using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

public interface IPrivacySettingsDialogView : IDialogView
{
    event EventHandler<DialogRouteNames>? OnDialogRoute;

    event EventHandler? OnDismiss;

    /// <summary>Sets which privacy laws apply to the player. This determines which privacy settings the dialog shows.</summary>
    void SetFeatures(bool isGDPREnabled, bool isCCPAEnabled);

    /// <summary>Sets the player's choice about the sale of their data, for views that show it. The game's own view does not.</summary>
    void SetCCPAConsentSelected(bool value);
}

internal sealed class PrivacySettingsDialogView : ViewAbstract, IPrivacySettingsDialogView
{
    private const float RowHeight = 100;
    private bool _isGDPREnabled;
    private bool _isCCPAEnabled;

    /// <summary>The entry that the player has opened with the keyboard. It has the focus when they return to the settings.</summary>
    private DialogRouteNames _focusedEntry;

    public event EventHandler<DialogRouteNames>? OnDialogRoute;

    public event EventHandler? OnDismiss;

    public void SetFeatures(bool isGDPREnabled, bool isCCPAEnabled)
    {
        _isGDPREnabled = isGDPREnabled;
        _isCCPAEnabled = isCCPAEnabled;
    }

    public void SetCCPAConsentSelected(bool value)
    {
    }

    protected override UiBuilder Build()
    {
        var ccpaButton = _isCCPAEnabled
            ? BuildEntryButton(LocalizationKeys.PrivacySettings_DontSellMyPersonalInformation, DialogRouteNames.CCPAConsent)
            : null;
        var gdprButton = _isGDPREnabled
            ? BuildEntryButton(LocalizationKeys.PrivacySettings_ChangeConsentStatus, DialogRouteNames.GDPRConsent)
            : null;
        var entries = Ui.Column().FillWidth().Padding(new Insets { Bottom = 8 }).Children(
            ccpaButton,
            gdprButton,
            BuildEntryButton(LocalizationKeys.PrivacySettings_TermsOfService, DialogRouteNames.TOS),
            BuildEntryButton(LocalizationKeys.PrivacySettings_PrivacySettings, DialogRouteNames.PrivacySettings),
            BuildEntryButton(LocalizationKeys.PrivacySettings_ShowPersonalData, DialogRouteNames.ShowPersonalData),
            BuildEntryButton(LocalizationKeys.PrivacySettings_DeletePersonalData, DialogRouteNames.DeletePersonalData));
        return Window(Close, entries);
    }

    private void Close()
    {
        _focusedEntry = DialogRouteNames.None;
        OnDismiss?.Invoke(this, EventArgs.Empty);
    }

    private UiBuilder BuildEntryButton(string textKey, DialogRouteNames route)
    {
        var caption = Ui.Text(Text(textKey), Styles.Body).Fill(sides: 40, top: 9, bottom: 17).With<Label>(static label =>
        {
            label.Wraps = true;
            label.BalancesLines = true;
        }).ShrinkToFit();
        var button = Ui.Box(textKey, Styles.Cream with { Padding = default }).FillWidth().Height(RowHeight)
            .OnClick(() => OpenEntry(route))
            .Children(caption);
        return route == _focusedEntry ? button.With<InitialFocus>() : button;
    }

    private void OpenEntry(DialogRouteNames route)
    {
        // A click with the mouse removes the focus.
        _focusedEntry = Focus.Owner == null ? DialogRouteNames.None : route;
        OnDialogRoute?.Invoke(this, route);
    }

    /// <summary>Moves the keyboard focus to its element when the element appears.</summary>
    private sealed class InitialFocus : Component
    {
        protected override void OnStart() => Focus.MoveTo(Object.Get<IFocusable>()!);
    }
}
