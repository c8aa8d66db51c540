namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>How much of an event's structure the server knows.</summary>
public enum EventStructureType
{
    /// <summary>The server knows all members.</summary>
    Structured = 0,

    /// <summary>The server knows all members except "eventData", whose structure the game defines.</summary>
    Extension = 1,

    /// <summary>Apart from IDs and the time, the event contains only "eventData", whose structure the game defines.</summary>
    SemiStructured = 2,
}
