using Quenza.Core.QLogger;

namespace Quenza.Core.Util;

/// <summary>Beats when its owner says so.</summary>
public class ManualHeartBeat : IHeartBeat
{
    public event Action? HeartBeat;

    /// <summary>
    /// Raises the event on the calling thread. A failing subscriber is logged; those after it miss this beat, as with any other heartbeat.
    /// </summary>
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
