namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The overlay that shows the dialogs in front of the game, one at a time. Contains one view for each type of dialog.</summary>
public interface IDialogRootViewController
{
    /// <summary>Sets whether the game is a prototype. A prototype has a different logo and no link to customer support.</summary>
    void SetIsPrototype(bool value);

    IAgeSelectionView GetAgeSelectionView();

    IErrorDialogView GetErrorDialogView();

    ITOSDialogView GetTOSDialogView();

    ILoadingDialogView GetLoadingDialogView();

    IHardAgeGateDialogView GetHardAgeGateDialogView();

    ICCPAConsentView GetCCPAConsentView();

    IPrivacySettingsDialogView GetPrivacySettingsDialogView();

    IShowPersonalDataDialogView GetShowPersonalDataDialogView();

    IShowPersonalDataDialogView GetShowPersonalDataConfirmationDialogView();

    IShowPersonalDataDialogView GetShowPersonalDataSuccessDialogView();

    IDeletePersonalDataDialogView GetDeletePersonalDataDialogView();

    IDeletePersonalDataDialogView GetDeletePersonalDataConfirmationDialogView();

    IDeletePersonalDataDialogView GetDeletePersonalDataSuccessDialogView();

    IPolicyChangeDialogView GetPolicyChangeDialogView();

    ISunsetDialogView GetSunsetDialogView();

    IGDPRDialogView GetGDPRDialogView();

    IVPPADialogView GetVPPADialogView();

    void DestroyAll();
}
