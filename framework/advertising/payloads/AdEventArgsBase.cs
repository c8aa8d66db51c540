namespace Vrelworks.Framework.Services.Advertising;

/// <summary>What there is to say of every advertisement. What nobody knows is missing.</summary>
public abstract class AdEventArgsBase(AdType adType, string? slotName = null, string? stage = null) : EventArgs
{
    public AdType AdType => adType;

    /// <summary>How far the advertisement had come.</summary>
    public string? Stage => stage;

    public string? SlotName => slotName;
}

/// <summary>Why there is none.</summary>
public abstract class AdFailedEventArgsBase(AdType adType, string? slotName, string? stage, string? errorMessage) : AdEventArgsBase(adType, slotName, stage)
{
    public string? ErrorMessage => errorMessage;

    /// <summary>The given message, or what can be said without one.</summary>
    /// <param name="hasStage">Whether the stage is named, also when it is empty.</param>
    protected static string Message(string? errorMessage, AdType adType, string what, bool hasStage, string? stage) =>
        !string.IsNullOrEmpty(errorMessage) ? errorMessage
        : hasStage ? $"{adType} failed to {what} at stage '{stage}'. Please check the logs."
        : $"{adType} failed to {what}. Please check the logs.";
}

public abstract class AdFailedToLoadEventArgsBase(AdType adType, string? slotName, string? stage, string? errorMessage, bool hasStage)
    : AdFailedEventArgsBase(adType, slotName, stage, Message(errorMessage, adType, "load due to an unknown reason", hasStage, stage));

public abstract class AdFailedToDisplayEventArgsBase(AdType adType, string? stage, string? errorMessage, bool hasStage)
    : AdFailedEventArgsBase(adType, null, stage, Message(errorMessage, adType, "display due to an unknown reason", hasStage, stage));

public abstract class AdFailedMemoryThresholdEventArgsBase(AdType adType, string? slotName, string? stage, string? errorMessage, bool hasStage)
    : AdFailedEventArgsBase(adType, slotName, stage, Message(errorMessage, adType, "display due to low memory", hasStage, stage));

/// <summary>What became of a claim after a rewarded advertisement.</summary>
public abstract class AdCreditEventArgsBase(string? slotName, string? surfaceName) : EventArgs
{
    public string? SlotName => slotName;

    public string? SurfaceName => surfaceName;
}
