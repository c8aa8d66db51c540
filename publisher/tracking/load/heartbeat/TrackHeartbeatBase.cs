namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Regularly reports how many track calls are made.</summary>
public abstract class TrackHeartbeatBase : IDisposable
{
    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected abstract void Dispose(bool disposing);
}
