namespace Bake;

/// <summary>Compares names, treating a number at the end as a numeric value, so that "tomato-9" comes before "tomato-10".</summary>
internal sealed class NaturalNameComparer : IComparer<string>
{
    public static readonly NaturalNameComparer Instance = new();

    public int Compare(string? x, string? y) => string.CompareOrdinal(PadNumber(x!), PadNumber(y!));

    private static string PadNumber(string name)
    {
        const int NumberLength = 4;
        var textLength = name.AsSpan().TrimEnd("0123456789").Length;
        return name[..textLength] + name[textLength..].PadLeft(NumberLength, '0');
    }
}
