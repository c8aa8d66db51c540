namespace Nexo;

/// <summary>Another program has a file open without which the game cannot begin, and does not let go of it.</summary>
public sealed class FileInUseException(string path, Exception cause) : Exception($"Another program uses the file {path}", cause)
{
    public string Path => path;
}
