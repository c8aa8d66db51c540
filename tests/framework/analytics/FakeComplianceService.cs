/*
 * Simulates the compliance service for tests, with nothing left to resolve and only the adapters
 * passed to the constructor. Callbacks run at once, inside the call that registers them. The
 * exception is the age gate: if IsBlockedByAgeGate is set, WhenAgeGateVerified keeps its callbacks
 * until the test calls PassAgeGate.
 */
using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;

namespace Framework.Tests.Analytics;

/// <summary>A compliance service that has only the given adapters and resolves everything immediately.</summary>
internal sealed class FakeComplianceService(params IComplianceAdapter[] adapters) : AbstractService, IComplianceService
{
    private Action? _onAgeGatePassed;

    public event EventHandler? OnAllResolved
    {
        add { }
        remove { }
    }

    public event EventHandler? OnAgeGateVerified
    {
        add { }
        remove { }
    }

    public event Action? OnMandatoryDialogFailed
    {
        add { }
        remove { }
    }

    public bool IsAllResolved => true;

    /// <summary>
    /// This stays true even while IsBlockedByAgeGate holds callbacks back. Only WhenAgeGateVerified
    /// takes the block into account.
    /// </summary>
    public bool IsAgeGateVerified => true;

    /// <summary>Whether the player must wait at the age gate until <see cref="PassAgeGate"/> is called.</summary>
    public bool IsBlockedByAgeGate { get; init; }

    public bool IsWaitingForPlayer => false;

    public bool IsGameBlocked => false;

    public void RetryMandatoryDialog()
    {
    }

    public void ShowPrivacySettingsDialog(Action? onDismiss = null)
    {
    }

    public bool CanShowNoticePopup(INoticeViewController viewController) => false;

    public void ShowPolicyChangeNoticePopup(IPolicyChangeNoticeViewController viewController)
    {
    }

    public bool TryGetAdapter<T>([MaybeNullWhen(false)] out T adapter)
        where T : class, IComplianceAdapter
    {
        adapter = GetAdapter<T>();
        return adapter != null;
    }

    /// <summary>
    /// If several adapters match the type, the first one passed to the constructor wins. Without a
    /// match the result is null, on which TryGetAdapter, HasAdapter and IsAdapterDisabled rely.
    /// </summary>
    public T? GetAdapter<T>()
        where T : class, IComplianceAdapter => adapters.OfType<T>().FirstOrDefault();

    public bool HasAdapter<T>()
        where T : class, IComplianceAdapter => GetAdapter<T>() != null;

    public bool IsAdapterDisabled<T>()
        where T : class, IComplianceAdapter => !HasAdapter<T>();

    /// <summary>
    /// True means that the callback has already run when the method returns.
    /// </summary>
    public bool WhenAllResolved(Action onComplete)
    {
        onComplete();
        return true;
    }

    public bool WhenAgeGateVerified(Action onComplete)
    {
        if (IsBlockedByAgeGate)
        {
            // Callbacks are combined, so several can wait and later run in the order in which they
            // were added. False tells the caller that its callback is still pending.
            _onAgeGatePassed += onComplete;
            return false;
        }

        return WhenAllResolved(onComplete);
    }

    /// <summary>
    /// Does nothing if no callback waits. The callbacks are not removed and the block stays set, so
    /// another call runs them again.
    /// </summary>
    public void PassAgeGate() => _onAgeGatePassed?.Invoke();

    public void Awake()
    {
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }
}
