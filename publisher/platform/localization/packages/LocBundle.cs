namespace Quenza.Content.QLocalization;

/// <summary>The strings of one topic and their keys, in insertion order.</summary>
public class LocBundle
{
    public OrderedDictionary<string, LocString> Strings { get; internal set; } = [];

    /// <summary>The notes for translators, keyed like the strings. They are not stored in package files.</summary>
    public Dictionary<string, LocTranslatorAttributes>? Comments { get; set; }
}

/// <summary>A string with its grammatical forms and variations. Refers to the package's text data by byte offset.</summary>
public class LocString
{
    /// <summary>The byte offset of the text in the package's text data.</summary>
    public int Value { get; set; }

    public LocStringAttributes Attributes { get; set; }

    /// <summary>The grammatical forms that each numbered placeholder requires.</summary>
    public List<LocStringAttributes>? ReplacementAttributes { get; set; }

    public List<LocVariationEntry>? Variations { get; set; }

    /// <summary>The number that stands for each named placeholder in the text.</summary>
    public OrderedDictionary<string, int>? NamedParameters { get; set; }
}

/// <summary>An alternative wording of a string for certain grammatical forms of the inserted words.</summary>
/// <param name="Attributes">The grammatical forms for each placeholder.</param>
/// <param name="StringValue">The offset of the wording in the package's text data.</param>
public record struct LocVariationEntry(List<LocStringAttributes>? Attributes, int StringValue);

public record struct LocCaseReplacementEntry(LocStringAttributes Attributes, Case Case);

/// <summary>Notes for translators.</summary>
public class LocTranslatorAttributes
{
    public string? Comments { get; set; }

    public string? MaxLen { get; set; }

    public bool DoNotTranslate { get; set; }
}
