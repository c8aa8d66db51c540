namespace Nexo;

/// <summary>
/// Thrown when the game cannot use a file that it needs to start, because another program keeps it open or the user may not access it.
/// </summary>
public sealed class FileInUseException(string path, Exception cause) : Exception($"Cannot use the file '{path}': {cause.Message}", cause)
{
    public string Path => path;
}
