namespace Nexo;

/// <summary>Thrown when another program keeps a file open that the game needs to start.</summary>
public sealed class FileInUseException(string path, Exception cause) : Exception($"Another program uses the file {path}", cause)
{
    public string Path => path;
}
