namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Specifies how much of an event's structure the server knows.</summary>
public enum EventStructureType
{
    /// <summary>The server knows all members of the event.</summary>
    Structured = 0,

    /// <summary>The server knows all members of the event except "eventData", whose structure is defined by the game.</summary>
    Extension = 1,

    /// <summary>Apart from IDs and the time, the event contains only "eventData", whose structure is defined by the game.</summary>
    SemiStructured = 2,
}
