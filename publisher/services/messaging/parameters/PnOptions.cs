namespace Quenza.Qdk.Services.Messaging;

/// <summary>How an Amazon device shows a push notification.</summary>
public class PnOptionsAmazon
{
    /// <summary>A later notification with the same key takes the place of an earlier one.</summary>
    public string? ConsolidationKey { get; set; }

    public Dictionary<string, object?> ToDictionary() => new() { ["consolidation_key"] = ConsolidationKey };
}

/// <summary>How an Android device shows a push notification.</summary>
public class PnOptionsAndroid
{
    /// <summary>A later notification with the same key takes the place of an earlier one.</summary>
    public string? CollapseKey { get; set; }

    public Dictionary<string, object?> ToDictionary() => new() { ["collapse_key"] = CollapseKey };
}

/// <summary>How an iOS device shows a push notification.</summary>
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
