using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>
/// The slots that testers have added, kept over restarts: one entry for each type code, in which each name stands behind a ":".
/// </summary>
internal sealed class CustomSlots
{
    private const char Separator = ':';

    /// <summary>The codes by the names of their slots.</summary>
    private readonly Dictionary<string, string> _codes = new(StringComparer.Ordinal);

    public IEnumerable<string> Names => _codes.Keys;

    /// <summary>A name under two codes keeps the later one.</summary>
    public void Load(IEnumerable<string> codes)
    {
        foreach (var code in codes)
        {
            foreach (var name in Preferences.GetText(code)!.Split(Separator).Skip(1))
            {
                _codes[name] = code;
            }
        }
    }

    public string? CodeOf(string name) => _codes.GetValueOrDefault(name);

    /// <summary>What is wrong with a name that could not be found again, or none.</summary>
    public static string? FaultOf(string name) => name switch
    {
        "" => "Ad slot cannot be empty.",
        _ when name.Contains(Separator, StringComparison.Ordinal) => $"Ad slot cannot contain \"{Separator}\".",
        _ when SlotTree.IsHidden(name) => $"Ad slot cannot contain \"{SlotTree.OtherPhones}\".",
        _ => null,
    };

    public void Add(string name, string code)
    {
        _codes[name] = code;
        Preferences.SetText(code, $"{Preferences.GetText(code)}{Separator}{name}");
        Preferences.SaveSoon();
    }
}
