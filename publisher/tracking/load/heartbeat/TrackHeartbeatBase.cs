namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Tells the publisher now and then how many legacy calls are made.</summary>
public abstract class TrackHeartbeatBase : IDisposable
{
    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    protected abstract void Dispose(bool disposing);
}
