using Nexo;
using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Base class of adapters that may show a dialog to the player.</summary>
/// <remarks>An adapter is "resolved" when startup no longer has to wait for its dialog. It then stays resolved.</remarks>
public abstract class InteractiveComplianceAdapterAbstract : ComplianceAdapterAbstract, IInteractiveComplianceAdapter
{
    public event EventHandler? OnResolved;

    public bool IsResolved { get; private set; }

    public abstract bool ShouldInteractOnBoot();

    public abstract void EnqueueDialog(IDialogManager dialogManager, Action? onDismiss);

    /// <returns>Whether the callback was called immediately.</returns>
    public virtual bool WhenResolved(Action onComplete)
    {
        if (IsResolved)
        {
            onComplete();
            return true;
        }

        void HandleResolved(object? sender, EventArgs args)
        {
            OnResolved -= HandleResolved;
            onComplete();
        }

        OnResolved += HandleResolved;
        return false;
    }

    public virtual void ResolveWhenDependencyResolved(IInteractiveComplianceAdapter? adapter)
    {
        if (adapter == null)
        {
            DoResolve();
        }
        else
        {
            adapter.WhenResolved(DoResolve);
        }
    }

    public virtual IReadOnlyList<IInteractiveComplianceAdapter> GetDependencies() => [];

    public virtual void OnPostDependenciesResolve()
    {
    }

    /// <summary>Marks a disabled adapter as resolved, so that startup does not wait for it.</summary>
    internal void ForceResolved()
    {
        if (IsDisabled)
        {
            logger.Debug("Forcing resolving because the adapter is DISABLED.");
            DoResolve();
        }
    }

    /// <summary>
    /// Marks an adapter that has failed as resolved, so that startup can continue. Stores nothing, so the adapter tries again at the next
    /// start.
    /// </summary>
    internal void ResolveAfterFailure() => DoResolve();

    protected virtual void DoResolve()
    {
        if (IsResolved)
        {
            return;
        }

        logger.Debug("'{0}' Compliance Adapter is resolved.", GetType().Name);
        IsResolved = true;
        SafeInvoker.Raise(OnResolved, this);
    }

    protected virtual void ResolveIfNoInteractionNeeded()
    {
        if (!ShouldInteractOnBoot())
        {
            DoResolve();
        }
    }
}
