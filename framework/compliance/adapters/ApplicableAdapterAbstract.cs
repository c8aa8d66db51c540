namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The base of adapters whose policy applies where the remote settings say so. What they said last holds when there are none.</summary>
/// <param name="applicableKey">Under which is kept whether the policy applies.</param>
/// <param name="wasApplicableKey">Under which is kept whether it did at the start before.</param>
public abstract class ApplicableAdapterAbstract(string applicableKey, string wasApplicableKey) : InteractiveComplianceAdapterAbstract, IApplicableAdapter
{
    public bool IsApplicable { get; private set; }

    public bool WasApplicable => ServiceProvider.Persistency.GetBool(wasApplicableKey, false);

    protected IPallixAdapter? Pallix { get; private set; }

    public override void ResolveInternalDependencies(GetComplianceAdapterDelegate getAdapter) => Pallix = ResolveDependency<IPallixAdapter>(getAdapter);

    public abstract void CheckIfApplicable(Action<bool> onComplete, Action onFailed);

    protected void SetApplicable(bool value)
    {
        IsApplicable = value;
        var store = ServiceProvider.Persistency;
        store.SetBool(wasApplicableKey, store.GetBool(applicableKey, false), false);
        store.SetBool(applicableKey, value, false);
        store.PersistData();
    }

    protected void KeepApplicable() => IsApplicable = ServiceProvider.Persistency.GetBool(applicableKey, false);
}
