namespace Nexo;

/// <summary>A later release has stored the data, and this one would lose some of it. Nothing was changed.</summary>
public sealed class NewerDataException() : Exception("A later release has stored the data.");
