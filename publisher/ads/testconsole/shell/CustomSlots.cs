using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>Stores the ad slots added by testers in the preferences, with one entry for each type of ad.</summary>
/// <remarks>
/// The key of an entry is the type's code, such as "BAN" for banners. The value contains the names of the slots, each preceded by a ":".
/// </remarks>
internal sealed class CustomSlots
{
    private const char Separator = ':';

    /// <summary>The type code of each slot, keyed by the name of the slot.</summary>
    private readonly Dictionary<string, string> _typeCodesByName = new(StringComparer.Ordinal);

    public IEnumerable<string> Names => _typeCodesByName.Keys;

    /// <summary>
    /// Loads the slots that testers have added for the given type codes. If a name exists for several types, the last type is used.
    /// </summary>
    public void Load(IEnumerable<string> typeCodes)
    {
        foreach (var typeCode in typeCodes)
        {
            // The first element is empty, because the list of names starts with a separator.
            var names = Preferences.GetText(typeCode, fallback: "").Split(Separator).Skip(1);
            foreach (var name in names)
            {
                _typeCodesByName[name] = typeCode;
            }
        }
    }

    public string? FindTypeCode(string name) => _typeCodesByName.GetValueOrDefault(name);

    /// <summary>Returns why a slot name cannot be used, or null if it is valid.</summary>
    public static string? FindNameError(string name) => name switch
    {
        "" => "Ad slot cannot be empty.",
        _ when name.Contains(Separator, StringComparison.Ordinal) => $"Ad slot cannot contain \"{Separator}\".",
        _ when AdSlotTree.IsHidden(name) => $"Ad slot cannot contain \"{AdSlotTree.HiddenMarker}\".",
        _ => null,
    };

    public void Add(string name, string typeCode)
    {
        _typeCodesByName[name] = typeCode;
        Preferences.SetText(typeCode, $"{Preferences.GetText(typeCode)}{Separator}{name}");
        Preferences.SaveSoon();
    }
}
