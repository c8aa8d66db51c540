using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using ITimer = Quenza.Core.Util.ITimer;

namespace Quenza.Core.NexoUtil;

/// <summary>Runs actions on the engine's main thread: at once when called there, else in the next frame. Made on the main thread.</summary>
public class NexoThreadDispatcher : ThreadDispatcherBase
{
    private readonly ManualHeartBeat _heartBeat = new();

    public NexoThreadDispatcher()
    {
        var carrier = SceneObject.Create("Nexo Thread Dispatcher");
        carrier.KeepAcrossScenes();
        Script = carrier.Add<NexoThreadDispatcherScript>();
        Script.HeartBeat = _heartBeat;
        Script.IsNexoThread = true;
    }

    /// <summary>The component that brings the actions into the engine's frames.</summary>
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

    /// <summary>The one beat of this dispatcher, once a frame after the frame's actions.</summary>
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
            Script.Invoke(Script.End);
        }
    }

    internal override bool TryInvoke(Action action, Action? lost = null) => !IsDisposed && Script.TryInvoke(action, lost);
}
