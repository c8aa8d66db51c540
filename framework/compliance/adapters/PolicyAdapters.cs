using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Shows the terms of service and stores the player's acceptance.</summary>
public interface ITOSAdapter : IMandatoryDialogAdapter
{
    bool IsAccepted { get; }

    /// <summary>Whether the backend has confirmed the player's acceptance of the terms.</summary>
    bool IsSynchronized { get; }

    /// <summary>Notifies the backend that the player has accepted the terms, unless the backend has already confirmed this.</summary>
    void SyncIfNecessary(Action<bool>? onComplete);
}

/// <summary>Shows the video privacy (VPPA) notice and stores the player's acceptance.</summary>
public interface IVPPAAdapter : IInteractiveComplianceAdapter, IApplicableAdapter
{
    bool IsAccepted { get; }
}

/// <summary>Selects the type of age gate for players in the United Kingdom.</summary>
public interface IUKAADCAdapter : IInteractiveComplianceAdapter, IApplicableAdapter
{
    /// <summary>Whether players only have to state their age (legacy age gate) instead of proving it (age assurance).</summary>
    bool ShouldUseLegacy { get; }
}

/// <summary>The legacy age gate, at which players in the United Kingdom state their own age. Resolved when the age is verified.</summary>
public interface IUKAADCAdapterLegacy : IMandatoryDialogAdapter, IApplicableAdapter
{
    /// <summary>Sends the player's age to the backend if the backend has not confirmed it yet.</summary>
    void SyncIfNecessary(Action<bool>? onComplete);
}

/// <summary>Manages the GDPR consent of players in the European Economic Area.</summary>
public interface IGDPRAdapter : IInteractiveComplianceAdapter, IConsentBasedAdapter
{
    /// <summary>Whether the consent platform can show its screens.</summary>
    bool CanShowDialog { get; }

    /// <summary>
    /// Whether it is known if the GDPR applies to the player. While this is unknown, the player is treated as if they had denied consent.
    /// </summary>
    bool IsApplicabilityKnown { get; }

    /// <summary>Whether the studio's own consent dialog is used instead of the consent platform.</summary>
    bool UseLegacyConsent { get; }

    /// <summary>Shows the dialog in which the player can change their consent.</summary>
    void EnqueueSettingsDialog(IDialogManager dialogManager, Action? onDismiss, Action? onFailedToShow);

    /// <summary>
    /// Sets whether the studio's own consent dialog is used instead of the consent platform. Must be called before the initialization.
    /// </summary>
    void SetUseLegacyConsent(bool value);
}

/// <summary>Manages the right of players in California to opt out of the sale of their data (CCPA).</summary>
public interface ICCPAAdapter : IInteractiveComplianceAdapter, IConsentBasedAdapter;

/// <summary>Shows the privacy settings, in which players can view or delete their data and change their consents.</summary>
public interface IPrivacySettingsAdapter : IInteractiveComplianceAdapter
{
    /// <summary>Whether the player has confirmed the deletion of their data and the servers have not responded yet.</summary>
    bool IsDeletionPending { get; }

    /// <summary>Resends, at startup, a deletion request that was still pending when the program ended.</summary>
    /// <param name="onFailed">Called when the deletion has failed and the player has closed the error message.</param>
    void ResumeDeletion(IDialogManager dialogManager, Action onFailed);

    /// <param name="onDismiss">Called when the player cancels the deletion.</param>
    /// <param name="onError">Called when the deletion has failed.</param>
    void EnqueueDeletePersonalDataDialog(IDialogManager dialogManager, Action? onDismiss, Action? onError);
}

/// <summary>Shows each notice of the game once.</summary>
public interface INoticeAdapter : IInteractiveComplianceAdapter
{
    /// <summary>
    /// Notifies the player of changed terms or policies, unless <see cref="CanShowDialog"/> returns false for this notice.
    /// </summary>
    void EnqueuePolicyChangeNoticeDialog(IDialogManager dialogManager, IPolicyChangeNoticeViewController viewController);

    bool CanShowDialog(INoticeViewController? viewController);
}

/// <summary>Provides the remote configuration that determines which policies apply to the player.</summary>
public interface IPallixAdapter : IComplianceAdapter
{
    /// <summary>Raised each time the result of a fetch has been read, even if it contains no configuration.</summary>
    event EventHandler? OnConfigsFetched;

    PallixUAConfig? UAConfig { get; }

    PallixCCPAConfig? CCPAConfig { get; }

    PallixVPPAConfig? VPPAConfig { get; }

    PallixUKAADCConfig? UKAADCConfig { get; }

    PallixCMPConfig? CMPConfig { get; }

    PallixAgeAssuranceConfig? AgeAssuranceConfig { get; }

    /// <summary>Whether the configuration has been requested at least once.</summary>
    bool DidQueriedOnce { get; }

    /// <summary>
    /// Calls the action when the remote configuration has been fetched, possibly immediately. Returns false if the action must wait for a
    /// fetch that has not started yet.
    /// </summary>
    /// <param name="ignoreCache">Whether to wait for the next fetch, even if a configuration is available.</param>
    bool WhenConfigsFetched(Action onFetched, bool ignoreCache);

    /// <summary>
    /// Sets whether <see cref="WhenConfigsFetched"/> calls back immediately if a fetch has already ended, successfully or not.
    /// </summary>
    void SetForceInvokeWhenCallsAfterQueryMade(bool value);

    /// <summary>Fetches the configuration from the servers again.</summary>
    void ForceFetchConfigs();
}
