namespace Bake;

/// <summary>What is wrong with an asset, in the form by which builds and editors lead to the file.</summary>
internal sealed class AssetException(IReadOnlyList<string> faults) : Exception(string.Join('\n', faults))
{
    public AssetException(string file, string fault, int line = 1)
        : this([$"{file}({line}): error ASSET: {fault}"])
    {
    }

    public IReadOnlyList<string> Faults => faults;
}
