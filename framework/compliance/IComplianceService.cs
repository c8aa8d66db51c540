using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Decides policies and consents at each start, and tells when all of them are settled.</summary>
public interface IComplianceBase
{
    /// <summary>Raised once, when nothing is left to ask.</summary>
    event EventHandler? OnAllResolved;

    /// <summary>Raised once, when the player is old enough or nobody has to know.</summary>
    event EventHandler? OnAgeGateVerified;

    /// <summary>Raised when a question that nobody may pass cannot be put.</summary>
    event Action? OnQuestionFailed;

    bool IsAllResolved { get; }

    bool IsAgeGateVerified { get; }

    /// <summary>Whether a question to the player is on screen or due; only then may anyone wait without limit.</summary>
    bool IsWaitingForPlayer { get; }

    /// <summary>Whether the player must not play yet, because terms are open or he is too young. No failure opens the way.</summary>
    bool IsGateClosed { get; }

    /// <summary>Puts such a question again after <see cref="OnQuestionFailed"/>.</summary>
    void AskAgain();

    /// <param name="onDismiss">Runs when the player has closed the menu.</param>
    void ShowPrivacySettingsDialog(Action? onDismiss = null);

    bool CanShowNoticePopup(INoticeViewController viewController);

    /// <summary>Shows the notice when there is a change that the player has not seen.</summary>
    void ShowPolicyChangeNoticePopup(IPolicyChangeNoticeViewController viewController);

    /// <summary>Finds the adapter of a policy by its interface.</summary>
    bool TryGetAdapter<T>([MaybeNullWhen(false)] out T adapter)
        where T : class, IComplianceAdapter;

    T? GetAdapter<T>()
        where T : class, IComplianceAdapter;

    bool HasAdapter<T>()
        where T : class, IComplianceAdapter;

    bool IsAdapterDisabled<T>()
        where T : class, IComplianceAdapter;

    /// <summary>Runs the action at once when all is settled (true), else once when it is.</summary>
    bool WhenAllResolved(Action onComplete);

    /// <summary>Runs the action at once when the age gate is verified (true), else once when it is.</summary>
    bool WhenAgeGateVerified(Action onComplete);
}

public interface IComplianceService : IService, IComplianceBase;
