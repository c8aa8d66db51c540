using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Stores the values that developers entered and services returned, and suggests them as input for later calls.</summary>
internal sealed class Recollection
{
    private readonly Dictionary<string, string> _known = new(StringComparer.OrdinalIgnoreCase);

    /// <param name="place">
    /// The path of the value: type and member, such as "InstallCredentials.Secret", or only the name of a parameter.
    /// </param>
    public static bool IsSecret(string place) => SecretMask.IsSecret(NameOf(SourceOf(place)));

    /// <summary>Returns the stored value for a field, an example if there is none, or null.</summary>
    public string? Find(string place) =>
        _known.GetValueOrDefault(SourceOf(place)) ?? _known.GetValueOrDefault(place) ?? ServiceTable.Examples.GetValueOrDefault(NameOf(place));

    public void Keep(string place, string text) => _known[place] = text;

    private static string SourceOf(string place) => ServiceTable.Sources.GetValueOrDefault(NameOf(place), place);

    private static string NameOf(string place) => place[(place.LastIndexOf('.') + 1)..];
}
