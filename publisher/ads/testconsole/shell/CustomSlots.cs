using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>
/// Stores the slots added by testers. Each type code has a preference entry with the names of its slots, each preceded by a ":".
/// </summary>
internal sealed class CustomSlots
{
    private const char Separator = ':';

    /// <summary>The type codes by slot name.</summary>
    private readonly Dictionary<string, string> _codesByName = new(StringComparer.Ordinal);

    public IEnumerable<string> Names => _codesByName.Keys;

    /// <summary>Loads the slots of the given type codes. If a name has several codes, the last code counts.</summary>
    public void Load(IEnumerable<string> codes)
    {
        foreach (var code in codes)
        {
            // The first element is empty, because the list of names starts with a separator.
            var names = Preferences.GetText(code)!.Split(Separator).Skip(1);
            foreach (var name in names)
            {
                _codesByName[name] = code;
            }
        }
    }

    public string? FindCode(string name) => _codesByName.GetValueOrDefault(name);

    /// <summary>Returns why a slot name cannot be used, or null if it is valid.</summary>
    public static string? FindNameError(string name) => name switch
    {
        "" => "Ad slot cannot be empty.",
        _ when name.Contains(Separator, StringComparison.Ordinal) => $"Ad slot cannot contain \"{Separator}\".",
        _ when SlotTree.IsHidden(name) => $"Ad slot cannot contain \"{SlotTree.HiddenMarker}\".",
        _ => null,
    };

    public void Add(string name, string code)
    {
        _codesByName[name] = code;
        Preferences.SetText(code, $"{Preferences.GetText(code)}{Separator}{name}");
        Preferences.SaveSoon();
    }
}
