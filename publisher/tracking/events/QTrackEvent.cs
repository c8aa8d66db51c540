namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Base class of event records. The properties of each subclass are the fields of one type of event.</summary>
public abstract class QTrackEvent
{
    protected QTrackEvent()
    {
    }

    /// <summary>Returns the event, or null if a required member is missing.</summary>
    public abstract TrackEventBase? ToTrackEvent();
}
