namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>How far the server knows the form of an event.</summary>
public enum EventStructureType
{
    /// <summary>Every member is known to the server.</summary>
    Structured = 0,

    /// <summary>A known form, and in "eventData" what a game adds to it.</summary>
    Extension = 1,

    /// <summary>Only "eventData", in a form of the game's own.</summary>
    SemiStructured = 2,
}
