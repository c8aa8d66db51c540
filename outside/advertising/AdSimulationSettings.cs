namespace Outside.Advertising;

/// <summary>How something ends that the plug-in was asked for.</summary>
public enum AdOutcome
{
    Good,
    Failed,

    /// <summary>No answer ever comes.</summary>
    Silent,
    LowMemory,
}

/// <summary>Who sits before an ad that covers the game.</summary>
public enum AdViewer
{
    Player,

    /// <summary>Nobody; it ends at once as if it had been watched.</summary>
    Patient,

    /// <summary>Nobody; it ends at once as if it had been closed.</summary>
    Hasty,
}

/// <summary>How the practice ads behave.</summary>
public sealed record AdSimulationSettings
{
    public AdOutcome Start { get; init; }

    public AdOutcome Load { get; init; }

    /// <summary>How long loading takes.</summary>
    public float LoadSeconds { get; init; } = 1.5f;

    public AdOutcome Show { get; init; }

    public AdViewer Viewer { get; init; }

    /// <summary>The code with which credits are refused; empty while they are good.</summary>
    public string CreditError { get; init; } = "";

    /// <summary>Whether programs may draw ads within their own scenes.</summary>
    public bool HasInGameAds { get; init; }

    /// <summary>The house ad that comes next, by its title; empty for any.</summary>
    public string Next { get; init; } = "";
}
