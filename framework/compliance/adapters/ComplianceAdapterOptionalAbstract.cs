namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Base class of adapters that delegate to another adapter, which only some games include.</summary>
public abstract class ComplianceAdapterOptionalAbstract<T> : ComplianceAdapterAbstract
    where T : class, IComplianceAdapter
{
    private readonly T _internal;

    protected ComplianceAdapterOptionalAbstract(T internalAdapter) =>
        _internal = internalAdapter ?? throw new ArgumentNullException(nameof(internalAdapter));

    public override bool IsDisabled => _internal.IsDisabled;

    public override void Initialize(Action<bool>? onComplete) =>
        _internal.Initialize(isSuccess => DoCompleteInitialization(isSuccess, onComplete));

    public override bool ShouldSynchronize() => _internal.ShouldSynchronize();

    public override void Synchronize(Action<bool>? onComplete) => _internal.Synchronize(onComplete);
}
