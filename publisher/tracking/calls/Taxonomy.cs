namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Classifies a track call on up to five levels. Unused levels are null.</summary>
public class Taxonomy(string? kingdom, string? phylum, string? clazz, string? family, string? genus)
{
    public string? Kingdom { get; } = kingdom;

    public string? Phylum { get; } = phylum;

    public string? Class { get; } = clazz;

    public string? Family { get; } = family;

    public string? Genus { get; } = genus;

    private (string? Kingdom, string? Phylum, string? Class, string? Family, string? Genus) Levels =>
        (Kingdom, Phylum, Class, Family, Genus);

    public override string ToString()
    {
        (string Name, string? Value)[] levels =
            [("Kingdom", Kingdom), ("Phylum", Phylum), ("Class", Class), ("Family", Family), ("Genus", Genus)];
        return string.Join(", ", levels.Where(static level => level.Value != null).Select(static level => $"{level.Name} = {level.Value}"));
    }

    public override bool Equals(object? obj) => obj is Taxonomy other && Levels == other.Levels;

    public override int GetHashCode() => Levels.GetHashCode();
}
