/*
 * Holds the texts of one language in two maps, one read from the JSON file on construction and one
 * filled later by Extend. Get looks in the file's texts first, so added texts supply new keys but
 * do not replace existing ones.
 */
using Newtonsoft.Json;
using Nexo;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Reads the texts of one language from its file.</summary>
/// <param name="languageCode">The language code, which is also the file name.</param>
public abstract class LocalizationProviderAbstract(
    LocalizationNames name, string languageCode, bool isNonLatinAlphabet) : ILocalizationProvider
{
    public LocalizationNames Name => name;

    public bool IsNonLatinAlphabet => isNonLatinAlphabet;

    /// <summary>
    /// Read while the object is being constructed, so a missing or unreadable file makes the
    /// constructor throw. LocalizationFactory wraps that exception.
    /// </summary>
    protected Dictionary<string, string> StringMap { get; } = Read($"texts/compliance/{languageCode}");

    /// <summary>The texts that were added with <see cref="Extend"/>.</summary>
    protected Dictionary<string, string> ExtendedStringMap { get; } = [];

    public string? Get(string localizationKey) =>
        StringMap.GetValueOrDefault(localizationKey) ?? ExtendedStringMap.GetValueOrDefault(localizationKey);

    public void Extend(IReadOnlyCollection<KeyValuePair<string, string>> values)
    {
        ArgumentNullException.ThrowIfNull(values);
        if (values.Count == 0)
        {
            throw new InvalidOperationException("Cannot extend the Localization with an empty Array.");
        }

        // All keys are checked before any is added, so a rejected call changes nothing. If no key
        // exists yet, FirstOrDefault returns a default pair, whose key is null.
        var existingKey = values.FirstOrDefault(value => ExtendedStringMap.ContainsKey(value.Key)).Key;
        if (existingKey != null)
        {
            throw new InvalidOperationException(
                $"The Localization Key '{existingKey}' already exists. Cannot continue to extend the Localization.");
        }

        foreach (var (key, text) in values)
        {
            // If a key occurs twice within the values, the first text is kept.
            ExtendedStringMap.TryAdd(key, text);
        }
    }

    private static Dictionary<string, string> Read(string path)
    {
        var json = Resources.ReadText(path) ?? throw new FileNotFoundException($"'{path}' is missing.");
        // Deserializing gives null for an empty file or a JSON null.
        return JsonConvert.DeserializeObject<Dictionary<string, string>>(json) ?? throw new JsonException($"'{path}' is empty.");
    }
}
