namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Specifies which parts of an event have a fixed schema on the server.</summary>
public enum EventStructureType
{
    /// <summary>The whole event has a fixed schema.</summary>
    Structured = 0,

    /// <summary>The event has a fixed schema, except for "eventData", whose structure is defined by the game.</summary>
    Extension = 1,

    /// <summary>Apart from IDs and the time, the event contains only "eventData", whose structure is defined by the game.</summary>
    SemiStructured = 2,
}
