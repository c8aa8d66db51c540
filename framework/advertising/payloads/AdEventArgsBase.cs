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
    protected AdFailedEventArgsBase(AdType adType, string? errorMessage)
        : this(adType, null, null, errorMessage)
    {
    }

    protected AdFailedEventArgsBase(AdType adType, string? stage, string? errorMessage)
        : this(adType, null, stage, errorMessage)
    {
    }

    public string? ErrorMessage => errorMessage;

    /// <summary>The given message, or what can be said without one.</summary>
    /// <param name="standard">Names the kind and, where it has a place for it, the stage.</param>
    protected static string Message(string? errorMessage, string standard, AdType adType, string? stage) =>
        string.IsNullOrEmpty(errorMessage) ? standard.SetAdParams(adType, stage) : errorMessage;
}

/// <summary>Its own message names the stage wherever one is given, also an empty one. So it is with the others.</summary>
public abstract class AdFailedToLoadEventArgsBase : AdFailedEventArgsBase
{
    private const string Standard = "{0} failed to load due to an unknown reason. Please check the logs.";
    private const string AtStage = "{0} failed to load due to an unknown reason at stage '{1}'. Please check the logs.";

    protected AdFailedToLoadEventArgsBase(AdType adType, string? errorMessage)
        : base(adType, Message(errorMessage, Standard, adType, null))
    {
    }

    protected AdFailedToLoadEventArgsBase(AdType adType, string? stage, string? errorMessage)
        : this(adType, null, stage, errorMessage)
    {
    }

    protected AdFailedToLoadEventArgsBase(AdType adType, string? slotName, string? stage, string? errorMessage)
        : base(adType, slotName, stage, Message(errorMessage, AtStage, adType, stage))
    {
    }
}

public abstract class AdFailedToDisplayEventArgsBase : AdFailedEventArgsBase
{
    private const string Standard = "{0} failed to display due to an unknown reason. Please check the logs.";
    private const string AtStage = "{0} failed to display due to an unknown reason at stage '{1}'. Please check the logs.";

    protected AdFailedToDisplayEventArgsBase(AdType adType, string? errorMessage)
        : base(adType, Message(errorMessage, Standard, adType, null))
    {
    }

    protected AdFailedToDisplayEventArgsBase(AdType adType, string? stage, string? errorMessage)
        : base(adType, stage, Message(errorMessage, AtStage, adType, stage))
    {
    }
}

public abstract class AdFailedMemoryThresholdEventArgsBase : AdFailedEventArgsBase
{
    private const string Standard = "{0} failed to display due to low memory. Please check the logs.";
    private const string AtStage = "{0} failed to display due to low memory at stage '{1}'. Please check the logs.";

    protected AdFailedMemoryThresholdEventArgsBase(AdType adType, string? errorMessage)
        : base(adType, Message(errorMessage, Standard, adType, null))
    {
    }

    protected AdFailedMemoryThresholdEventArgsBase(AdType adType, string? stage, string? errorMessage)
        : this(adType, null, stage, errorMessage)
    {
    }

    protected AdFailedMemoryThresholdEventArgsBase(AdType adType, string? slotName, string? stage, string? errorMessage)
        : base(adType, slotName, stage, Message(errorMessage, AtStage, adType, stage))
    {
    }
}

/// <summary>What became of a claim after a rewarded advertisement.</summary>
public abstract class AdCreditEventArgsBase(string? slotName, string? surfaceName) : EventArgs
{
    public string? SlotName => slotName;

    public string? SurfaceName => surfaceName;
}
