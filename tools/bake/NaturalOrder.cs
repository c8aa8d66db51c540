namespace Bake;

/// <summary>Compares names by their trailing number, so that "tomato-9" comes before "tomato-10".</summary>
internal sealed class NaturalOrder : IComparer<string>
{
    public static readonly NaturalOrder Instance = new();

    public int Compare(string? x, string? y) => string.CompareOrdinal(Padded(x!), Padded(y!));

    private static string Padded(string name)
    {
        const int NumberLength = 4;
        var textLength = name.AsSpan().TrimEnd("0123456789").Length;
        return name[..textLength] + name[textLength..].PadLeft(NumberLength, '0');
    }
}
