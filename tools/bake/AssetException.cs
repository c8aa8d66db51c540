namespace Bake;

/// <summary>Reports errors in asset files, in a format that lets build tools and editors link to the file and line.</summary>
internal sealed class AssetException(IReadOnlyList<string> errors) : Exception(string.Join('\n', errors))
{
    /// <param name="line">The number of the faulty line, starting at 1.</param>
    public AssetException(string file, string message, int line = 1)
        : this([$"{file}({line}): error ASSET: {message}"])
    {
    }

    public IReadOnlyList<string> Errors => errors;
}
