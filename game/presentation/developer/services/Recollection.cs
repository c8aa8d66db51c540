using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Remembers what was written in forms and what answers have told, so that one operation can go on where another has ended.</summary>
internal sealed class Recollection
{
    private readonly Dictionary<string, string> _known = new(StringComparer.OrdinalIgnoreCase);

    /// <param name="place">The record of a value and its name there, such as "InstallCredentials.Secret"; a parameter has no record.</param>
    public static bool IsSecret(string place) => SecretMask.IsSecret(NameOf(SourceOf(place)));

    /// <summary>What is known of a value, else an example.</summary>
    public string? Find(string place) =>
        _known.GetValueOrDefault(SourceOf(place)) ?? _known.GetValueOrDefault(place) ?? ServiceTable.Examples.GetValueOrDefault(NameOf(place));

    public void Keep(string place, string text) => _known[place] = text;

    private static string SourceOf(string place) => ServiceTable.Sources.GetValueOrDefault(NameOf(place), place);

    private static string NameOf(string place) => place[(place.LastIndexOf('.') + 1)..];
}
