using Nexo;

namespace Vrelworks.Framework.Core.EventSystem;

/// <summary>Handles a dispatched event with its type and its named values.</summary>
public delegate void EventDispatchAction(string eventType, IDictionary<string, object?>? payload);

/// <summary>A listener that is registered for one event type.</summary>
public sealed record EventListenerData(string EventType, EventDispatchAction DispatchCallback, string ListenerRef, bool DispatchOnce);

/// <summary>An event bus for components that must not depend on each other. Can be used from any thread.</summary>
/// <remarks>
/// Listeners are called on the thread that dispatches the event, the most recently added first. Listeners that are added during a dispatch
/// are called from the next one on. Listeners that are removed during a dispatch may still be called by it.
/// </remarks>
public static class EventDispatcher
{
    private static readonly Dictionary<string, List<EventListenerData>> EventBinderMap = new(StringComparer.Ordinal);

    static EventDispatcher() => StaticState.OnReset(Reset);

    /// <summary>Adds a listener and returns its ID, or null if the event type or the callback is missing.</summary>
    public static string? AddEventListener(string? eventType, EventDispatchAction? callback, bool dispatchOnce = false)
    {
        if (string.IsNullOrEmpty(eventType) || callback == null)
        {
            return null;
        }

        var listener = new EventListenerData(eventType, callback, Guid.NewGuid().ToString("D"), dispatchOnce);
        lock (EventBinderMap)
        {
            if (!EventBinderMap.TryGetValue(eventType, out var listeners))
            {
                listeners = [];
                EventBinderMap.Add(eventType, listeners);
            }

            listeners.Add(listener);
        }

        return listener.ListenerRef;
    }

    public static void RemoveEventListener(string? eventType, string? listenerRef) =>
        RemoveFirstListener(eventType, listener => listener.ListenerRef == listenerRef);

    /// <summary>Removes the first registration of a callback.</summary>
    public static void RemoveEventListener(string? eventType, EventDispatchAction? callback) =>
        RemoveFirstListener(eventType, listener => listener.DispatchCallback == callback);

    /// <summary>
    /// Calls the listeners of an event type, starting with the newest. If a listener throws, the remaining ones are not called, and the
    /// caller receives the exception.
    /// </summary>
    public static void DispatchEvent(string? eventType, IDictionary<string, object?>? payload = null)
    {
        EventListenerData[] listeners;
        lock (EventBinderMap)
        {
            if (string.IsNullOrEmpty(eventType) || !EventBinderMap.TryGetValue(eventType, out var registeredListeners))
            {
                return;
            }

            listeners = [.. registeredListeners];
        }

        for (var i = listeners.Length - 1; i >= 0; i--)
        {
            var listener = listeners[i];

            // Removed before the call, because the callback may dispatch the same event again.
            var isAlreadyRemoved = listener.DispatchOnce && !RemoveFirstListener(eventType, other => other == listener);
            if (!isAlreadyRemoved)
            {
                listener.DispatchCallback(listener.EventType, payload);
            }
        }
    }

    public static int EventListenerCountByType(string? eventType)
    {
        lock (EventBinderMap)
        {
            return !string.IsNullOrEmpty(eventType) && EventBinderMap.TryGetValue(eventType, out var listeners) ? listeners.Count : 0;
        }
    }

    public static void Reset()
    {
        lock (EventBinderMap)
        {
            EventBinderMap.Clear();
        }
    }

    private static bool RemoveFirstListener(string? eventType, Predicate<EventListenerData> matches)
    {
        lock (EventBinderMap)
        {
            if (string.IsNullOrEmpty(eventType) || !EventBinderMap.TryGetValue(eventType, out var listeners))
            {
                return false;
            }

            var index = listeners.FindIndex(matches);
            if (index >= 0)
            {
                listeners.RemoveAt(index);
            }

            return index >= 0;
        }
    }
}
