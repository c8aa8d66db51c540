using Quenza.Core.QLogger;

namespace Quenza.Core.Util;

/// <summary>What the host calls, on its main thread.</summary>
public interface IApplicationLifecycleProducer
{
    void Start();

    void Update(float deltaTimeSeconds);

    void Pause(bool paused);

    void Stop();
}

/// <summary>What services listen to.</summary>
public interface IApplicationLifecycleConsumer
{
    event Action Started;

    event Action<bool> Paused;

    event Action Stopped;

    /// <summary>Calls a handler every frame with the frame's seconds, as often as it was added.</summary>
    void AddUpdateHandler(Action<float> action);

    void RemoveUpdateHandler(Action<float> action);
}

/// <summary>Passes on, as they come, the moments of the application's life. A failing subscriber stops no other.</summary>
public class ApplicationLifecycle : IApplicationLifecycleProducer, IApplicationLifecycleConsumer
{
    // Never changed in place, so that a handler may add and remove handlers.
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
        var first = Array.IndexOf(_updateDelegates, action);
        if (first >= 0)
        {
            _updateDelegates = [.. _updateDelegates[..first], .. _updateDelegates[(first + 1)..]];
        }
    }
}
