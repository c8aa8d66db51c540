using Nexo;

namespace Quenza.Ads;

/// <summary>Stores ads by the handles of their plug-in objects, without preventing the ads from being garbage-collected.</summary>
internal sealed class WeakReferenceMap<T>
    where T : class
{
    private readonly Dictionary<NativeHandle, WeakReference<T>> _dictionary = [];

    public WeakReferenceMap() => StaticState.OnReset(_dictionary.Clear);

    /// <summary>
    /// Stores a weak reference to an ad, replacing any earlier one with the same handle. Does nothing if the handle is
    /// <see cref="NativeHandle.Zero"/>.
    /// </summary>
    public void Set(NativeHandle key, T reference)
    {
        if (key != NativeHandle.Zero)
        {
            _dictionary[key] = new WeakReference<T>(reference);
        }
    }

    public T? Get(NativeHandle key) =>
        _dictionary.TryGetValue(key, out var reference) && reference.TryGetTarget(out var target) ? target : null;

    /// <summary>Finds an ad by the hash code that the plug-in's messages use to identify it. Returns null if there is no such ad.</summary>
    public T? FindByHashCode(string? hashCode) => Get(NativeHandle.CreateWithNativeMessage(hashCode));

    public void Remove(NativeHandle key) => _dictionary.Remove(key);
}
