/*
 * Finds adapters by the type under which they are registered and lets callers wait for the two
 * milestones of startup. The key must match exactly: asking for the class of an adapter instead of
 * its registered interface finds nothing.
 */
using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Services.Compliance;

/// <content>Access to the adapters, and notification when startup is complete.</content>
internal sealed partial class ComplianceServiceInternal
{
    public bool TryGetAdapter(Type type, [NotNullWhen(true)] out IComplianceAdapter? adapter) => _adapters.TryGetValue(type, out adapter);

    public IComplianceAdapter? GetAdapter(Type type) => _adapters.GetValueOrDefault(type);

    public bool HasAdapter(Type type) => _adapters.ContainsKey(type);

    public bool TryGetAdapter<T>([MaybeNullWhen(false)] out T adapter)
        where T : class, IComplianceAdapter
    {
        adapter = GetAdapter<T>();
        return adapter != null;
    }

    public T? GetAdapter<T>()
        where T : class, IComplianceAdapter => (T?)GetAdapter(typeof(T));

    public bool HasAdapter<T>()
        where T : class, IComplianceAdapter => HasAdapter(typeof(T));

    /// <summary>
    /// Also returns false if the adapter is not registered, so false does not prove that it exists.
    /// </summary>
    public bool IsAdapterDisabled<T>()
        where T : class, IComplianceAdapter => GetAdapter<T>()?.IsDisabled == true;

    /// <returns>Whether the callback was called immediately.</returns>
    public bool WhenAllResolved(Action onComplete)
    {
        ArgumentNullException.ThrowIfNull(onComplete);
        // Startup sets this property before it raises the event. A callback registered from within
        // a handler of the event is thus called immediately and not lost.
        if (IsAllResolved)
        {
            onComplete();
            return true;
        }

        OnAllResolved += (_, _) => onComplete();
        return false;
    }

    /// <returns>Whether the callback was called immediately.</returns>
    public bool WhenAgeGateVerified(Action onComplete)
    {
        ArgumentNullException.ThrowIfNull(onComplete);
        if (IsAgeGateVerified)
        {
            onComplete();
            return true;
        }

        OnAgeGateVerified += (_, _) => onComplete();
        return false;
    }
}
