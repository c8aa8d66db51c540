namespace Nexo;

/// <summary>
/// Thrown when a later release has stored the data. Nothing was changed, because this release would lose some of the data.
/// </summary>
public sealed class NewerDataException() : Exception("The data was stored by a later release of the game.");
