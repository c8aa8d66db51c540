namespace Bake;

/// <summary>Compares names by their trailing number, so that "tomato-9" comes before "tomato-10".</summary>
internal sealed class NaturalOrder : IComparer<string>
{
    public static readonly NaturalOrder Instance = new();

    public int Compare(string? x, string? y) => string.CompareOrdinal(Padded(x!), Padded(y!));

    private static string Padded(string name)
    {
        var digits = name.Length - name.TrimEnd(['0', '1', '2', '3', '4', '5', '6', '7', '8', '9']).Length;
        return name[..^digits] + name[^digits..].PadLeft(4, '0');
    }
}
