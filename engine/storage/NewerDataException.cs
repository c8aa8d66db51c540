namespace Nexo;

/// <summary>
/// Thrown when the data was stored by a later release. Nothing was changed, because this release would lose some of the data.
/// </summary>
public sealed class NewerDataException() : Exception("The data was stored by a later release of the game.");
