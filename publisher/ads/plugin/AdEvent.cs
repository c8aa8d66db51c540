namespace Quenza.Ads;

/// <summary>
/// An event that any class can raise, and whose listeners any class can remove. Listeners are called in the order they were added.
/// </summary>
/// <remarks>Listeners that are added or removed while the event is being raised take effect the next time.</remarks>
public sealed class AdEvent<T>
{
    private event Action<T>? Listeners;

    public void AddListener(Action<T> listener) => Listeners += listener;

    public void RemoveListener(Action<T> listener) => Listeners -= listener;

    public void RemoveAllListeners() => Listeners = null;

    public void Invoke(T payload) => Listeners?.Invoke(payload);
}

/// <inheritdoc cref="AdEvent{T}"/>
public class AdEvent<T1, T2>
{
    private event Action<T1, T2>? Listeners;

    public void AddListener(Action<T1, T2> listener) => Listeners += listener;

    public void RemoveListener(Action<T1, T2> listener) => Listeners -= listener;

    public void RemoveAllListeners() => Listeners = null;

    public void Invoke(T1 first, T2 second) => Listeners?.Invoke(first, second);
}
