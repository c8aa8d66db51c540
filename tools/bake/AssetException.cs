namespace Bake;

/// <summary>Errors in asset files, in the format that builds and editors link to the file and line.</summary>
internal sealed class AssetException(IReadOnlyList<string> faults) : Exception(string.Join('\n', faults))
{
    public AssetException(string file, string fault, int line = 1)
        : this([$"{file}({line}): error ASSET: {fault}"])
    {
    }

    public IReadOnlyList<string> Faults => faults;
}
