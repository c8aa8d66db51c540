using Quenza.Core.QLogger;

namespace Quenza.Core.Util;

/// <summary>
/// The host calls these methods on its main thread: in every frame, and when the application starts, pauses, resumes or stops.
/// </summary>
public interface IApplicationLifecycleProducer
{
    void Start();

    void Update(float deltaTimeSeconds);

    void Pause(bool paused);

    void Stop();
}

/// <summary>Notifies services in every frame, and when the application starts, pauses, resumes or stops.</summary>
public interface IApplicationLifecycleConsumer
{
    event Action Started;

    event Action<bool> Paused;

    event Action Stopped;

    /// <summary>
    /// Adds a handler that is called every frame with the frame's duration in seconds. A handler can be added several times.
    /// </summary>
    void AddUpdateHandler(Action<float> action);

    void RemoveUpdateHandler(Action<float> action);
}

/// <summary>
/// Notifies all subscribers in every frame, and when the application starts, pauses, resumes or stops. An exception in one subscriber does
/// not affect the others.
/// </summary>
public class ApplicationLifecycle : IApplicationLifecycleProducer, IApplicationLifecycleConsumer
{
    // Handlers can add and remove handlers, so this array is replaced instead of modified.
    private Action<float>?[] _updateDelegates = [];

    public event Action? Started;

    public event Action<float>? Updated;

    public event Action<bool>? Paused;

    public event Action? Stopped;

    public virtual void Start() => EventsUtil.SafeInvoke(Started, Log<ApplicationLifecycle>.Instance);

    public virtual void Update(float deltaTimeSeconds)
    {
        EventsUtil.SafeInvoke(Updated, Log<ApplicationLifecycle>.Instance, deltaTimeSeconds);
        foreach (var handler in _updateDelegates)
        {
            EventsUtil.SafeInvoke(handler, Log<ApplicationLifecycle>.Instance, deltaTimeSeconds);
        }
    }

    public virtual void Pause(bool paused) => EventsUtil.SafeInvoke(Paused, Log<ApplicationLifecycle>.Instance, paused);

    public virtual void Stop() => EventsUtil.SafeInvoke(Stopped, Log<ApplicationLifecycle>.Instance);

    public virtual void AddUpdateHandler(Action<float> action) => _updateDelegates = [.. _updateDelegates, action];

    public virtual void RemoveUpdateHandler(Action<float> action)
    {
        var index = Array.IndexOf(_updateDelegates, action);
        if (index >= 0)
        {
            _updateDelegates = [.. _updateDelegates[..index], .. _updateDelegates[(index + 1)..]];
        }
    }
}
