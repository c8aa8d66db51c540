namespace Vrelworks.Framework.Services.Advertising;

/// <summary>What there is to say of every advertisement. What nobody knows is missing.</summary>
public abstract class AdEventArgsBase(AdType adType, string? slotName, string? stage) : EventArgs
{
    protected AdEventArgsBase(AdType adType, string? stage = null)
        : this(adType, null, stage)
    {
    }

    public AdType AdType => adType;

    /// <summary>How far the advertisement had come.</summary>
    public string? Stage => stage;

    public string? SlotName => slotName;
}

/// <summary>Why there is no advertisement.</summary>
public abstract class AdFailedEventArgsBase(AdType adType, string? slotName, string? stage, string? errorMessage) : AdEventArgsBase(adType, slotName, stage)
{
    public string? ErrorMessage => errorMessage;

    /// <summary>The given message, or what can be said without one.</summary>
    /// <param name="standard">Names the kind and, where it has a place for it, the stage.</param>
    protected static string Message(string? errorMessage, string standard, AdType adType, string? stage) =>
        string.IsNullOrEmpty(errorMessage) ? standard.SetAdParams(adType, stage) : errorMessage;
}

/// <param name="hasStage">Whether the stage is named, also when it is empty. So it is with the others.</param>
public abstract class AdFailedToLoadEventArgsBase(AdType adType, string? slotName, string? stage, string? errorMessage, bool hasStage)
    : AdFailedEventArgsBase(adType, slotName, stage, Message(errorMessage, hasStage ? AtStage : Standard, adType, stage))
{
    private const string Standard = "{0} failed to load due to an unknown reason. Please check the logs.";
    private const string AtStage = "{0} failed to load due to an unknown reason at stage '{1}'. Please check the logs.";
}

public abstract class AdFailedToDisplayEventArgsBase(AdType adType, string? stage, string? errorMessage, bool hasStage)
    : AdFailedEventArgsBase(adType, null, stage, Message(errorMessage, hasStage ? AtStage : Standard, adType, stage))
{
    private const string Standard = "{0} failed to display due to an unknown reason. Please check the logs.";
    private const string AtStage = "{0} failed to display due to an unknown reason at stage '{1}'. Please check the logs.";
}

public abstract class AdFailedMemoryThresholdEventArgsBase(AdType adType, string? slotName, string? stage, string? errorMessage, bool hasStage)
    : AdFailedEventArgsBase(adType, slotName, stage, Message(errorMessage, hasStage ? AtStage : Standard, adType, stage))
{
    private const string Standard = "{0} failed to display due to low memory. Please check the logs.";
    private const string AtStage = "{0} failed to display due to low memory at stage '{1}'. Please check the logs.";
}

/// <summary>What became of a claim after a rewarded advertisement.</summary>
public abstract class AdCreditEventArgsBase(string? slotName, string? surfaceName) : EventArgs
{
    public string? SlotName => slotName;

    public string? SurfaceName => surfaceName;
}
