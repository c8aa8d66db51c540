namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Data shared by all ad events. Unknown values are null.</summary>
public abstract class AdEventArgsBase(AdType adType, string? slotName, string? stage) : EventArgs
{
    protected AdEventArgsBase(AdType adType, string? stage = null)
        : this(adType, slotName: null, stage)
    {
    }

    public AdType AdType => adType;

    /// <summary>
    /// The stage in the ad's life cycle at which the event occurred, or null if unknown. Contains the slot's name if an interstitial ad
    /// could not be loaded or displayed.
    /// </summary>
    public string? Stage => stage;

    public string? SlotName => slotName;
}

/// <summary>Base class for events about ads that could not be loaded or displayed.</summary>
public abstract class AdFailedEventArgsBase(AdType adType, string? slotName, string? stage, string? errorMessage) : AdEventArgsBase(adType, slotName, stage)
{
    protected AdFailedEventArgsBase(AdType adType, string? errorMessage)
        : this(adType, slotName: null, stage: null, errorMessage)
    {
    }

    protected AdFailedEventArgsBase(AdType adType, string? stage, string? errorMessage)
        : this(adType, slotName: null, stage, errorMessage)
    {
    }

    public string? ErrorMessage => errorMessage;

    /// <summary>Returns the given message, or a default message if it is empty.</summary>
    /// <param name="defaultMessage">
    /// The format string of the default message. {0} is the type of the ad, and {1} is the stage at which the ad failed.
    /// </param>
    protected static string MessageOrDefault(string? errorMessage, string defaultMessage, AdType adType, string? stage) =>
        string.IsNullOrEmpty(errorMessage) ? defaultMessage.SetAdParams(adType, stage) : errorMessage;
}

/// <summary>Base class for events about ads that could not be loaded.</summary>
/// <remarks>
/// Constructors that receive the stage at which loading failed name this stage in the default message, even if it is null.
/// </remarks>
public abstract class AdFailedToLoadEventArgsBase : AdFailedEventArgsBase
{
    private const string DefaultMessage = "{0} failed to load due to an unknown reason. Please check the logs.";
    private const string DefaultMessageWithStage = "{0} failed to load due to an unknown reason at stage '{1}'. Please check the logs.";

    protected AdFailedToLoadEventArgsBase(AdType adType, string? errorMessage)
        : base(adType, MessageOrDefault(errorMessage, DefaultMessage, adType, stage: null))
    {
    }

    protected AdFailedToLoadEventArgsBase(AdType adType, string? stage, string? errorMessage)
        : this(adType, slotName: null, stage, errorMessage)
    {
    }

    protected AdFailedToLoadEventArgsBase(AdType adType, string? slotName, string? stage, string? errorMessage)
        : base(adType, slotName, stage, MessageOrDefault(errorMessage, DefaultMessageWithStage, adType, stage))
    {
    }
}

/// <summary>Base class for events about ads that could not be displayed.</summary>
public abstract class AdFailedToDisplayEventArgsBase : AdFailedEventArgsBase
{
    private const string DefaultMessage = "{0} failed to display due to an unknown reason. Please check the logs.";
    private const string DefaultMessageWithStage = "{0} failed to display due to an unknown reason at stage '{1}'. Please check the logs.";

    protected AdFailedToDisplayEventArgsBase(AdType adType, string? errorMessage)
        : base(adType, MessageOrDefault(errorMessage, DefaultMessage, adType, stage: null))
    {
    }

    protected AdFailedToDisplayEventArgsBase(AdType adType, string? stage, string? errorMessage)
        : base(adType, stage, MessageOrDefault(errorMessage, DefaultMessageWithStage, adType, stage))
    {
    }
}

/// <summary>Base class for events about ads that were not displayed because memory was low.</summary>
public abstract class AdFailedMemoryThresholdEventArgsBase : AdFailedEventArgsBase
{
    private const string DefaultMessage = "{0} failed to display due to low memory. Please check the logs.";
    private const string DefaultMessageWithStage = "{0} failed to display due to low memory at stage '{1}'. Please check the logs.";

    protected AdFailedMemoryThresholdEventArgsBase(AdType adType, string? errorMessage)
        : base(adType, MessageOrDefault(errorMessage, DefaultMessage, adType, stage: null))
    {
    }

    protected AdFailedMemoryThresholdEventArgsBase(AdType adType, string? stage, string? errorMessage)
        : this(adType, slotName: null, stage, errorMessage)
    {
    }

    protected AdFailedMemoryThresholdEventArgsBase(AdType adType, string? slotName, string? stage, string? errorMessage)
        : base(adType, slotName, stage, MessageOrDefault(errorMessage, DefaultMessageWithStage, adType, stage))
    {
    }
}

/// <summary>The result of validating the reward for a rewarded ad.</summary>
public abstract class AdCreditEventArgsBase(string? slotName, string? surfaceName) : EventArgs
{
    public string? SlotName => slotName;

    public string? SurfaceName => surfaceName;
}
