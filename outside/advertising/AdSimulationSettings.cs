namespace Outside.Advertising;

/// <summary>The result of an operation of the ad plug-in.</summary>
public enum AdOutcome
{
    Succeeded,
    Failed,

    /// <summary>The ad plug-in never reports a result.</summary>
    NoResponse,
    LowMemory,
}

/// <summary>The viewer of full-screen ads: the player or a simulated viewer.</summary>
public enum AdViewerBehavior
{
    Player,

    /// <summary>Simulates a viewer who watches the whole ad. The ad closes at once, but counts as watched.</summary>
    WatchesToEnd,

    /// <summary>Simulates a viewer who closes the ad at once.</summary>
    ClosesImmediately,
}

/// <summary>Settings of the simulated advertisements. The member names are stored, so do not rename them.</summary>
public sealed record AdSimulationSettings
{
    public AdOutcome Start { get; init; }

    public AdOutcome Load { get; init; }

    /// <summary>How long an ad takes to load, in seconds.</summary>
    public float LoadSeconds { get; init; } = 1.5f;

    public AdOutcome Show { get; init; }

    public AdViewerBehavior Viewer { get; init; }

    /// <summary>The error code with which the plug-in rejects earned rewards, or an empty string to accept them.</summary>
    public string CreditError { get; init; } = "";

    /// <summary>Whether programs can show ads inside their own scenes.</summary>
    public bool HasInGameAds { get; init; }

    /// <summary>The title of the next house ad, or an empty string for a random ad.</summary>
    public string Next { get; init; } = "";
}
