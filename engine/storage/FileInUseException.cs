namespace Nexo;

/// <summary>Thrown when another program keeps a file open that the game needs to start.</summary>
public sealed class FileInUseException(string path, Exception cause)
    : Exception($"Cannot open the file '{path}' because another program is using it.", cause)
{
    public string Path => path;
}
