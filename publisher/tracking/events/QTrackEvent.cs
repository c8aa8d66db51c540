namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>A record whose members are those of one kind of event.</summary>
public abstract class QTrackEvent
{
    protected QTrackEvent()
    {
    }

    /// <summary>The event, or none when the record lacks what the event cannot do without.</summary>
    public abstract TrackEventBase? ToTrackEvent();
}
