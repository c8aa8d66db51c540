using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using ITimer = Quenza.Core.Util.ITimer;

namespace Quenza.Core.NexoUtil;

/// <summary>Runs actions on the engine's main thread: immediately if called on the main thread, otherwise in the next frame.</summary>
/// <remarks>Must be created on the main thread.</remarks>
public class NexoThreadDispatcher : ThreadDispatcherBase
{
    private readonly ManualHeartBeat _heartBeat = new();

    public NexoThreadDispatcher()
    {
        var sceneObject = SceneObject.Create("Nexo Thread Dispatcher");
        sceneObject.KeepAcrossScenes();
        Script = sceneObject.Add<NexoThreadDispatcherScript>();
        Script.HeartBeat = _heartBeat;
        Script.IsNexoThread = true;
    }

    /// <summary>The component that runs the queued actions in each engine frame.</summary>
    public NexoThreadDispatcherScript Script { get; }

    public override void Invoke(Action action)
    {
        if (Preconditions.False(IsDisposed, "disposed"))
        {
            Script.Invoke(action);
        }
    }

    public override ITimer? StartTimer(TimeSpan delay, Action action) =>
        Preconditions.False(IsDisposed, "disposed") ? Script.StartTimer(delay, action) : null;

    /// <summary>Returns the heartbeat shared by all callers, which raises its event once per frame, after the frame's actions.</summary>
    public override IHeartBeat? GenerateHeartBeat() => Preconditions.False(IsDisposed, "disposed") ? _heartBeat : null;

    protected override void Dispose(bool disposing)
    {
        if (IsDisposed)
        {
            return;
        }

        IsDisposed = true;
        if (disposing)
        {
            Script.Invoke(Script.StopAndDestroy);
        }
    }

    internal override bool TryInvoke(Action action, Action? onDropped = null) => !IsDisposed && Script.TryInvoke(action, onDropped);
}
