namespace Quenza.Content.QLocalization;

/// <summary>The texts of one topic by their keys, in the order in which they came.</summary>
public class LocBundle
{
    public OrderedDictionary<string, LocString> Strings { get; internal set; } = [];

    /// <summary>Notes for translators by key. Package files do not hold them.</summary>
    public Dictionary<string, LocTranslatorAttributes>? Comments { get; set; }
}

/// <summary>One text: where it lies, which word forms it has, and its variations. Offsets count in the bytes of the package.</summary>
public class LocString
{
    public int Value { get; set; }

    public LocStringAttributes Attributes { get; set; }

    /// <summary>For each numbered placeholder the forms that it wants of what is put into it.</summary>
    public List<LocStringAttributes>? ReplacementAttributes { get; set; }

    public List<LocVariationEntry>? Variations { get; set; }

    /// <summary>Which numbered placeholder each name stands for.</summary>
    public OrderedDictionary<string, int>? NamedParameters { get; set; }
}

/// <summary>Another wording of a text, for certain forms of what is put into it.</summary>
/// <param name="Attributes">One for each placeholder.</param>
/// <param name="StringValue">Where the text lies.</param>
public record struct LocVariationEntry(List<LocStringAttributes>? Attributes, int StringValue);

public record struct LocCaseReplacementEntry(LocStringAttributes Attributes, Case Case);

/// <summary>Notes for translators.</summary>
public class LocTranslatorAttributes
{
    public string? Comments { get; set; }

    public string? MaxLen { get; set; }

    public bool DoNotTranslate { get; set; }
}
