using Quenza.Core.QLogger;

namespace Quenza.Core.Util;

/// <summary>A heartbeat that raises its event only when <see cref="Pump"/> is called.</summary>
public class ManualHeartBeat : IHeartBeat
{
    public event Action? HeartBeat;

    /// <summary>Raises the <see cref="HeartBeat"/> event on the calling thread.</summary>
    /// <remarks>If a subscriber throws an exception, it is logged, and the subscribers after it are not called this time.</remarks>
    public void Pump()
    {
        try
        {
            HeartBeat?.Invoke();
        }
        catch (Exception e)
        {
            Log<ManualHeartBeat>.Error(e, "Encountered exception in event handler: HeartBeat.");
        }
    }

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected virtual void Dispose(bool disposing)
    {
    }
}
