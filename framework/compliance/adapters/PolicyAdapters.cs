using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The terms of service.</summary>
public interface ITOSAdapter : IGateAdapter
{
    bool IsAccepted { get; }

    /// <summary>Whether the backend has confirmed the acceptance.</summary>
    bool IsSynchronized { get; }

    /// <summary>Sends the acceptance to the backend unless it knows it.</summary>
    void SyncIfNecessary(Action<bool>? onComplete);
}

/// <summary>The notice about the videos that a player watches.</summary>
public interface IVPPAAdapter : IInteractiveComplianceAdapter, IApplicableAdapter
{
    bool IsAccepted { get; }
}

/// <summary>Chooses the age gate for players in the United Kingdom.</summary>
public interface IUKAADCAdapter : IInteractiveComplianceAdapter, IApplicableAdapter
{
    /// <summary>Whether the player states his age himself.</summary>
    bool ShouldUseLegacy { get; }
}

/// <summary>The age gate at which players in the United Kingdom state their age. It is verified when this adapter is resolved.</summary>
public interface IUKAADCAdapterLegacy : IGateAdapter, IApplicableAdapter
{
    /// <summary>Sends the age to the backend unless it knows it.</summary>
    void SyncIfNecessary(Action<bool>? onComplete);
}

/// <summary>The consent of players in the European Economic Area.</summary>
public interface IGDPRAdapter : IInteractiveComplianceAdapter, IConsentBasedAdapter
{
    /// <summary>Whether the consent platform can show its screens.</summary>
    bool CanShowDialog { get; }

    /// <summary>Whether anybody has ever said if the law applies to the player. Until then he counts as one who refuses.</summary>
    bool IsApplicabilityKnown { get; }

    /// <summary>Whether the studio asks itself, without the consent platform.</summary>
    bool UseLegacyConsent { get; }

    /// <summary>Lets the player change his mind.</summary>
    void EnqueueSettingsDialog(IDialogManager dialogManager, Action? onDismiss, Action? onFailedToShow);

    /// <summary>Chooses who asks; only before the initialization.</summary>
    void SetUseLegacyConsent(bool value);
}

/// <summary>The right of Californians to forbid that their data are sold.</summary>
public interface ICCPAAdapter : IInteractiveComplianceAdapter, IConsentBasedAdapter;

/// <summary>The menu of what the player can see, change and have deleted.</summary>
public interface IPrivacySettingsAdapter : IInteractiveComplianceAdapter
{
    /// <summary>Whether the player has said twice that he wants to be forgotten, and the servers have not answered yet.</summary>
    bool IsDeletionOpen { get; }

    /// <summary>Asks the servers once more after a start in which the program ended before their answer.</summary>
    /// <param name="onStay">Runs when the player has read that it has failed.</param>
    void FinishDeletion(IDialogManager dialogManager, Action onStay);

    /// <param name="onDismiss">Runs when the player changes his mind.</param>
    /// <param name="onError">Runs after a failure.</param>
    void EnqueueDeletePersonalDataDialog(IDialogManager dialogManager, Action? onDismiss, Action? onError);
}

/// <summary>Notices that a game wants shown once.</summary>
public interface INoticeAdapter : IInteractiveComplianceAdapter
{
    /// <summary>Shows the notice if it may be shown.</summary>
    void EnqueuePolicyChangeNoticeDialog(IDialogManager dialogManager, IPolicyChangeNoticeViewController viewController);

    bool CanShowDialog(INoticeViewController? viewController);
}

/// <summary>Reads the remote settings that say which policies apply to the player.</summary>
public interface IPallixAdapter : IComplianceAdapter
{
    /// <summary>Raised each time the settings have been read, also when there are none.</summary>
    event EventHandler? OnConfigsFetched;

    PallixUAConfig? UAConfig { get; }

    PallixCCPAConfig? CCPAConfig { get; }

    PallixVPPAConfig? VPPAConfig { get; }

    PallixUKAADCConfig? UKAADCConfig { get; }

    PallixCMPConfig? CMPConfig { get; }

    PallixAgeAssuranceConfig? AgeAssuranceConfig { get; }

    bool DidQueriedOnce { get; }

    /// <summary>Calls back when the settings are read: at once (true) when that has happened, unless they are to be read anew.</summary>
    /// <returns>Otherwise whether they are on their way.</returns>
    bool WhenConfigsFetched(Action onFetched, bool ignoreCache);

    /// <summary>From now on, settings that have been asked for once count as read, also when there are none.</summary>
    void SetForceInvokeWhenCallsAfterQueryMade(bool value);

    /// <summary>Asks the servers anew.</summary>
    void ForceFetchConfigs();
}
