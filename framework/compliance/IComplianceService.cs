using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Checks at each start which policies apply to the player, and asks for the consents that they require.</summary>
public interface IComplianceBase
{
    /// <summary>Raised once, when all policies and consents are resolved.</summary>
    event EventHandler? OnAllResolved;

    /// <summary>Raised once, when the player has passed the age gate or does not need to.</summary>
    event EventHandler? OnAgeGateVerified;

    /// <summary>Raised when a dialog that the player cannot skip, such as the terms of service, could not be shown.</summary>
    event Action? OnMandatoryDialogFailed;

    bool IsAllResolved { get; }

    bool IsAgeGateVerified { get; }

    /// <summary>Whether a dialog is open or about to open. Callers may wait without a time limit only while this is true.</summary>
    bool IsWaitingForPlayer { get; }

    /// <summary>
    /// Whether the player must not play yet, because they have not accepted the terms or are too young. Errors do not unblock the game.
    /// </summary>
    bool IsGameBlocked { get; }

    /// <summary>Shows the mandatory dialog again after <see cref="OnMandatoryDialogFailed"/>.</summary>
    void RetryMandatoryDialog();

    /// <param name="onDismiss">Called when the player has closed the privacy settings.</param>
    void ShowPrivacySettingsDialog(Action? onDismiss = null);

    bool CanShowNoticePopup(INoticeViewController viewController);

    /// <summary>Shows the notice if there is a policy change that the player has not seen.</summary>
    void ShowPolicyChangeNoticePopup(IPolicyChangeNoticeViewController viewController);

    /// <summary>
    /// Finds the adapter that implements an interface such as <see cref="IGDPRAdapter"/>. Returns false if there is none.
    /// </summary>
    bool TryGetAdapter<T>([MaybeNullWhen(false)] out T adapter)
        where T : class, IComplianceAdapter;

    T? GetAdapter<T>()
        where T : class, IComplianceAdapter;

    bool HasAdapter<T>()
        where T : class, IComplianceAdapter;

    bool IsAdapterDisabled<T>()
        where T : class, IComplianceAdapter;

    /// <summary>
    /// Calls the action once all policies and consents are resolved, or immediately if they already are. Returns whether the action was
    /// called immediately.
    /// </summary>
    bool WhenAllResolved(Action onComplete);

    /// <summary>
    /// Calls the action once the player has passed the age gate or does not need to, or immediately if this is already the case. Returns
    /// whether the action was called immediately.
    /// </summary>
    bool WhenAgeGateVerified(Action onComplete);
}

public interface IComplianceService : IService, IComplianceBase;
