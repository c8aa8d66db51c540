using Quenza.Core.JsonUtil;

namespace Quenza.Ads.TestConsole;

/// <summary>
/// The tree of ad slots that can be tested. Nodes with a type are slots or groups of slots, and all others are categories.
/// </summary>
/// <param name="text">The tree as JSON.</param>
internal sealed class AdSlotTree(string? text)
{
    public const string Root = "ad_slots";

    /// <summary>Marks ad slots for another manufacturer's phones. Tree entries whose names contain this text are hidden.</summary>
    public const string HiddenMarker = "ios";

    private readonly object? _config = Json.Deserialize(text);

    public static bool IsHidden(string entry) => entry.Contains(HiddenMarker, StringComparison.OrdinalIgnoreCase);

    public static string? GetText(object? node, string member) => GetMember(node, member) as string;

    public static IEnumerable<object?> GetSlots(object? node) => GetMember(node, Root) as IEnumerable<object?> ?? [];

    /// <summary>Returns the node at a path, or null if it has no members. Unknown names in the path are skipped.</summary>
    public Dictionary<string, object?>? FindNode(IEnumerable<string> path)
    {
        var node = _config;
        foreach (var step in path)
        {
            node = GetMember(node, step) ?? node;
        }

        return node as Dictionary<string, object?>;
    }

    private static object? GetMember(object? node, string name) => (node as Dictionary<string, object?>)?.GetValueOrDefault(name);
}
