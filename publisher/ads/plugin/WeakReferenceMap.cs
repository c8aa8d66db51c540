using Nexo;

namespace Quenza.Ads;

/// <summary>All living ads of one kind by their handles, for the messages about them. It keeps none alive.</summary>
internal sealed class WeakReferenceMap<T>
    where T : class
{
    private readonly Dictionary<NativeHandle, WeakReference<T>> _dictionary = [];

    public WeakReferenceMap() => ProcessState.OnReset(_dictionary.Clear);

    /// <summary>A handle without an object is not kept.</summary>
    public void Set(NativeHandle key, T reference)
    {
        if (key != NativeHandle.Zero)
        {
            _dictionary[key] = new WeakReference<T>(reference);
        }
    }

    public T? Get(NativeHandle key) => _dictionary.TryGetValue(key, out var reference) && reference.TryGetTarget(out var target) ? target : null;

    public void Remove(NativeHandle key) => _dictionary.Remove(key);
}
