/*
 * Forwards initialization, synchronization and the disabled state to an inner adapter, while
 * keeping its own IsInitialized and OnInitialized.
 */
namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Base class of adapters that delegate to another adapter, which only some games include.</summary>
public abstract class ComplianceAdapterOptionalAbstract<T> : ComplianceAdapterAbstract
    where T : class, IComplianceAdapter
{
    private readonly T _internalAdapter;

    protected ComplianceAdapterOptionalAbstract(T internalAdapter) =>
        _internalAdapter = internalAdapter ?? throw new ArgumentNullException(nameof(internalAdapter));

    public override bool IsDisabled => _internalAdapter.IsDisabled;

    /// <summary>
    /// The inner result also completes this adapter, so waiters on either one are notified. If it
    /// is false, this adapter stays uninitialized and Initialize can be called again.
    /// </summary>
    public override void Initialize(Action<bool>? onComplete) =>
        _internalAdapter.Initialize(isSuccess => DoCompleteInitialization(isSuccess, onComplete));

    public override bool ShouldSynchronize() => _internalAdapter.ShouldSynchronize();

    public override void Synchronize(Action<bool>? onComplete) => _internalAdapter.Synchronize(onComplete);
}
