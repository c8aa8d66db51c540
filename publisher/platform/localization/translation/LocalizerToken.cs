using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>A text that is put into another one and takes the form that its place wants.</summary>
public class LocalizerToken
{
    private readonly Locale _locale;
    private readonly IStringLookup? _stringLookup;
    private readonly string _bundle = "";
    private readonly string _key = "";
    private LocStringAttributes _attributes;

    /// <summary>A text that stays as it is, such as a name.</summary>
    public LocalizerToken(Locale locale, string? value)
    {
        _locale = locale;
        Value = value;
    }

    /// <summary>A text that is looked up once its form is known.</summary>
    public LocalizerToken(Locale locale, IStringLookup stringLookup, string bundle, string key)
    {
        _locale = locale;
        _stringLookup = stringLookup;
        _bundle = bundle;
        _key = key;
        Attributes = stringLookup.GetStringAttributes(bundle, key);
    }

    /// <summary>The text; none until it was looked up.</summary>
    public string? Value { get; internal set; }

    /// <summary>The forms that are wanted; changed in place.</summary>
    public ref LocStringAttributes Attributes => ref _attributes;

    /// <summary>The wording for the present forms.</summary>
    public string? LookupValue() => _stringLookup?.GetBestVariation(_bundle, _key, false, [Attributes]);

    public void SetCountDecimal(decimal? count) =>
        Attributes.Plural = count is { } number ? _locale.Pluralizer.ForDecimal(number) : Plural.Singular;

    public void SetCount(double? count) => SetCountDecimal(count is { } number ? ConvertInvariant.ToDecimal(number) : null);

    public bool IsSingular() => Attributes.Plural == Plural.Singular;

    public override string? ToString() => Value;
}
