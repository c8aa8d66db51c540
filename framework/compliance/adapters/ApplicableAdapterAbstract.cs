namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Base class of adapters whose policy applies only to some players. The remote configuration determines which players. Without it, the
/// last known result is used.
/// </summary>
/// <param name="applicableKey">The persistence key that stores whether the policy applies.</param>
/// <param name="wasApplicableKey">The persistence key that stores whether the policy applied at the previous start.</param>
public abstract class ApplicableAdapterAbstract(
    string applicableKey, string wasApplicableKey) : InteractiveComplianceAdapterAbstract, IApplicableAdapter
{
    public bool IsApplicable { get; private set; }

    public bool WasApplicable => Services.Persistency.GetBool(wasApplicableKey, false);

    protected IPallixAdapter? Pallix { get; private set; }

    public override void ResolveInternalDependencies(GetComplianceAdapterDelegate getAdapter) =>
        Pallix = ResolveDependency<IPallixAdapter>(getAdapter);

    public abstract void CheckIfApplicable(Action<bool> onComplete, Action onFailed);

    /// <summary>Stores whether the policy applies. The value that was stored before becomes <see cref="WasApplicable"/>.</summary>
    protected void SaveApplicability(bool isApplicable)
    {
        IsApplicable = isApplicable;
        var persistency = Services.Persistency;
        persistency.SetBool(wasApplicableKey, persistency.GetBool(applicableKey, false), flush: false);
        persistency.SetBool(applicableKey, isApplicable, flush: false);
        persistency.PersistData();
    }

    protected void LoadApplicability() => IsApplicable = Services.Persistency.GetBool(applicableKey, false);
}
