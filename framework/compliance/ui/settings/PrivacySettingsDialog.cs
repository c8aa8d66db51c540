using Kit;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Where the player wants to go from the menu of his rights.</summary>
public enum DialogRouteNames
{
    None = 0,
    TOS = 1,

    /// <summary>The privacy policy.</summary>
    PrivacySettings = 2,
    CCPAConsent = 3,
    GDPRConsent = 4,
    DeletePersonalData = 5,
    ShowPersonalData = 6,
}

public readonly record struct PrivacySettingsDialogResult(ResultType ResultType, DialogRouteNames DialogRouteName) : IDialogResult<PrivacySettingsDialogResult>
{
    public static PrivacySettingsDialogResult Error() => new(ResultType.Error, DialogRouteNames.None);

    public static PrivacySettingsDialogResult Dismissed() => new(ResultType.Dismissed, DialogRouteNames.None);
}

/// <summary>The menu of all that the player can see, change and have deleted. It only says where he wants to go.</summary>
public sealed class PrivacySettingsDialog(bool isGDPREnabled, bool isCCPAEnabled) : DialogDismissibleAbstract<PrivacySettingsDialogResult>
{
    private const float RowHeight = 100;

    public override string TrackEventName => "privacy_settings";

    protected override UiPart Build() => Window(
        DispatchDismissed,
        Ui.Column().Wide().Pad(new Insets(0, 8, 0, 0)).Children(
            isCCPAEnabled ? Route(LocalizationKeys.PrivacySettings_DontSellMyPersonalInformation, DialogRouteNames.CCPAConsent) : null,
            isGDPREnabled ? Route(LocalizationKeys.PrivacySettings_ChangeConsentStatus, DialogRouteNames.GDPRConsent) : null,
            Route(LocalizationKeys.PrivacySettings_TermsOfService, DialogRouteNames.TOS),
            Route(LocalizationKeys.PrivacySettings_PrivacySettings, DialogRouteNames.PrivacySettings),
            Route(LocalizationKeys.PrivacySettings_ShowPersonalData, DialogRouteNames.ShowPersonalData),
            Route(LocalizationKeys.PrivacySettings_DeletePersonalData, DialogRouteNames.DeletePersonalData)));

    private UiPart Route(string key, DialogRouteNames route) =>
        Ui.Box(key, Looks.Cream with { Padding = default }).Wide().Height(RowHeight)
            .OnClick(() => DispatchResult(new PrivacySettingsDialogResult(ResultType.Success, route)))
            .Children(Ui.Text(Text(key), Looks.Body).Fill(sides: 40, top: 9, bottom: 17).With<Label>(static label => label.Wraps = label.HasEvenLines = true).Shrinks());
}
