using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>A string that is inserted into another string and adapts its grammatical form to the placeholder.</summary>
public class LocalizerToken
{
    private readonly Locale _locale;
    private readonly IStringLookup? _stringLookup;
    private readonly string _bundle = "";
    private readonly string _key = "";
    private LocStringAttributes _attributes;

    /// <summary>Creates a token with a fixed text, such as a name.</summary>
    public LocalizerToken(Locale locale, string? value)
    {
        _locale = locale;
        Value = value;
    }

    /// <summary>Creates a token whose text is looked up later, when the required grammatical form is known.</summary>
    public LocalizerToken(Locale locale, IStringLookup stringLookup, string bundle, string key)
    {
        _locale = locale;
        _stringLookup = stringLookup;
        _bundle = bundle;
        _key = key;
        Attributes = stringLookup.GetStringAttributes(bundle, key);
    }

    /// <summary>The text to insert, or null if it has not been looked up yet.</summary>
    public string? Value { get; internal set; }

    /// <summary>The required grammatical forms, which can be changed in place.</summary>
    public ref LocStringAttributes Attributes => ref _attributes;

    /// <summary>Looks up the string in the grammatical form described by <see cref="Attributes"/>.</summary>
    public string? LookupValue() => _stringLookup?.GetBestVariation(_bundle, _key, ignoreCase: false, [Attributes]);

    public void SetCountDecimal(decimal? count) =>
        Attributes.Plural = count is { } number ? _locale.Pluralizer.ForDecimal(number) : Plural.Singular;

    public void SetCount(double? count) => SetCountDecimal(count is { } number ? ConvertInvariant.ToDecimal(number) : null);

    public bool IsSingular() => Attributes.Plural == Plural.Singular;

    public override string? ToString() => Value;
}
