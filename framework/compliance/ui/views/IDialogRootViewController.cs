namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The place above the game where dialogs are shown, one at a time, with the view of each kind.</summary>
public interface IDialogRootViewController
{
    /// <summary>A prototype bears a sign in place of the game's name, and has no customer support.</summary>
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
