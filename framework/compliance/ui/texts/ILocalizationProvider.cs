namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Provides the texts in one language.</summary>
public interface ILocalizationProvider
{
    LocalizationNames Name { get; }

    bool IsNonLatinAlphabet { get; }

    string? Get(string localizationKey);

    /// <summary>Adds texts. Throws if one of the keys has already been added.</summary>
    void Extend(IReadOnlyCollection<KeyValuePair<string, string>> values);
}
