namespace Quenza.Qdk.Services.Messaging;

/// <summary>Options for push notifications on Amazon devices.</summary>
public class PnOptionsAmazon
{
    /// <summary>The key that identifies the notification. A new notification replaces an earlier one with the same key.</summary>
    public string? ConsolidationKey { get; set; }

    public Dictionary<string, object?> ToDictionary() => new() { ["consolidation_key"] = ConsolidationKey };
}

/// <summary>Options for push notifications on Android devices.</summary>
public class PnOptionsAndroid
{
    /// <summary>The key that identifies the notification. A new notification replaces an earlier one with the same key.</summary>
    public string? CollapseKey { get; set; }

    public Dictionary<string, object?> ToDictionary() => new() { ["collapse_key"] = CollapseKey };
}

/// <summary>Options for push notifications on iOS devices.</summary>
public class PnOptionsIOS
{
    public string? ActionLocKey { get; set; }

    public int Badge { get; set; }

    public string? Category { get; set; }

    public bool Mutable { get; set; }

    public bool Silent { get; set; }

    public string? Sound { get; set; }

    public Dictionary<string, object?> ToDictionary() => new()
    {
        ["action_loc_key"] = ActionLocKey,
        ["badge"] = Badge,
        ["category"] = Category,
        ["mutable"] = Mutable,
        ["silent"] = Silent,
        ["sound"] = Sound,
    };
}
