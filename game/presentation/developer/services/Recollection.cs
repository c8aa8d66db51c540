using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Remembers what was written in forms and what answers have told, so that one operation can go on where another has ended.</summary>
internal sealed class Recollection
{
    private readonly Dictionary<string, string> _known = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>What is known of a value, else an example.</summary>
    /// <param name="place">Its record and its name there, such as "InstallCredentials.Secret"; a parameter has no record.</param>
    /// <param name="isSecret">Whether it must not be shown.</param>
    public string Find(string place, out bool isSecret)
    {
        var name = NameOf(place);
        var source = ServiceTable.Sources.GetValueOrDefault(name, place);
        isSecret = SecretMask.IsSecret(NameOf(source)) && _known.ContainsKey(source);
        return _known.GetValueOrDefault(source) ?? _known.GetValueOrDefault(place) ?? ServiceTable.Examples.GetValueOrDefault(name, "");
    }

    public void Keep(string place, string text) => _known[place] = text;

    private static string NameOf(string place) => place[(place.LastIndexOf('.') + 1)..];
}
