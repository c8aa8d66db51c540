/*
 * Holds the event data for rewarded ads: display results, failures to load, failed memory
 * thresholds, and the outcome of granting the reward. The constructors fix the ad type and send
 * the stage and error message to the base classes, while credit state, impression ID and reward
 * data are kept in the classes themselves. Several overloads differ only in the order and meaning
 * of their string arguments, so check the parameter names before adding or changing a call.
 */
namespace Vrelworks.Framework.Services.Advertising;

public class RewardedAdEventArgs : AdEventArgsBase
{
    /// <param name="stage">Comes before the slot name here, but after it in the other event argument classes.</param>
    public RewardedAdEventArgs(string? surfaceName, string? stage = null, string? slotName = null)
        : base(AdType.RewardedAd, stage)
    {
        SurfaceName = surfaceName;
        SlotName = slotName;
    }

    /// <summary>
    /// A bool in third place selects this constructor, and the second string is then the slot name
    /// instead of the stage: ("menu", "slot1", true, "id7") sets SlotName to "slot1".
    /// </summary>
    public RewardedAdEventArgs(string? surfaceName, string? slotName, bool didReceiveCredit, string? impressionId)
        : base(AdType.RewardedAd)
    {
        SurfaceName = surfaceName;
        SlotName = slotName;
        DidReceiveCredit = didReceiveCredit;
        ImpressionId = impressionId;
    }

    /// <summary>
    /// Hides the base class property of the same name, so the declared type of the variable decides
    /// which of the two is read. The constructors fill this one.
    /// </summary>
    public new string? SlotName { get; }

    public string? SurfaceName { get; }

    /// <summary>Whether the player has watched enough of the ad to earn the reward.</summary>
    public bool DidReceiveCredit { get; }

    public string? ImpressionId { get; }
}

public class RewardedAdFailedToDisplayEventArgs : AdFailedToDisplayEventArgsBase
{
    public RewardedAdFailedToDisplayEventArgs(string? surfaceName)
        : base(AdType.RewardedAd, errorMessage: null) => SurfaceName = surfaceName;

    /// <summary>
    /// Three strings mean surface, stage and error message here, but surface, slot and stage in the
    /// memory threshold class.
    /// </summary>
    public RewardedAdFailedToDisplayEventArgs(string? surfaceName, string? stage, string? errorMessage = null)
        : base(AdType.RewardedAd, stage, errorMessage) => SurfaceName = surfaceName;

    public RewardedAdFailedToDisplayEventArgs(string? surfaceName, string? slotName, bool didReceiveCredit, string? impressionId, string? errorMessage = null)
        : base(AdType.RewardedAd, stage: null, errorMessage)
    {
        SurfaceName = surfaceName;
        SlotName = slotName;
        DidReceiveCredit = didReceiveCredit;
        ImpressionId = impressionId;
    }

    public new string? SlotName { get; }

    public string? SurfaceName { get; }

    /// <summary>
    /// Stays false when a constructor without this argument is used, so false can also mean that no
    /// credit state was given.
    /// </summary>
    public bool DidReceiveCredit { get; }

    public string? ImpressionId { get; }
}

/// <summary>
/// Only the slot name is required. It goes to the base class together with a null stage.
/// </summary>
public class RewardedAdFailedToLoadEventArgs(string? slotName, bool didReceiveCredit = false, string? impressionId = null, string? errorMessage = null)
    : AdFailedToLoadEventArgsBase(AdType.RewardedAd, slotName, stage: null, errorMessage)
{
    /// <summary>Always null, because an ad that was not loaded was not shown anywhere.</summary>
    public string? SurfaceName { get; }

    public bool DidReceiveCredit => didReceiveCredit;

    public string? ImpressionId => impressionId;
}

public class RewardedAdFailedMemoryThresholdEventArgs : AdFailedMemoryThresholdEventArgsBase
{
    public RewardedAdFailedMemoryThresholdEventArgs(string? surfaceName)
        : base(AdType.RewardedAd, errorMessage: null) => SurfaceName = surfaceName;

    public RewardedAdFailedMemoryThresholdEventArgs(string? surfaceName, string? stage)
        : this(surfaceName, slotName: null, stage)
    {
    }

    public RewardedAdFailedMemoryThresholdEventArgs(string? surfaceName, string? slotName, string? stage, string? errorMessage = null)
        : base(AdType.RewardedAd, slotName, stage, errorMessage) => SurfaceName = surfaceName;

    /// <summary>
    /// Runs the constructor above first, which stores the surface name and passes on the slot name,
    /// then adds the credit data.
    /// </summary>
    public RewardedAdFailedMemoryThresholdEventArgs(
        string? surfaceName, string? slotName, bool didReceiveCredit, string? impressionId, string? errorMessage = null)
        : this(surfaceName, slotName, stage: null, errorMessage)
    {
        DidReceiveCredit = didReceiveCredit;
        ImpressionId = impressionId;
    }

    public string? SurfaceName { get; }

    public bool DidReceiveCredit { get; }

    public string? ImpressionId { get; }
}

/// <summary>
/// The slot name comes before the surface name here and in the failure class, the reverse of the
/// display events. Both are strings, so the compiler accepts them in either order. The reward data
/// stays text and is not parsed.
/// </summary>
public class RewardedAdCreditSuccessEventArgs(
    string? slotName, string? surfaceName, string? rewardType, string? rewardValue, string? rewardValidity, string? rewardValiditySignature)
    : AdCreditEventArgsBase(slotName, surfaceName)
{
    public string? RewardType => rewardType;

    public string? RewardValue => rewardValue;

    public string? RewardValidity => rewardValidity;

    public string? RewardValiditySignature => rewardValiditySignature;
}

public class RewardedAdCreditFailureEventArgs(string? slotName, string? surfaceName, string? errorCode, string? errorMessage)
    : AdCreditEventArgsBase(slotName, surfaceName)
{
    public string? ErrorCode => errorCode;

    public string? ErrorMessage => errorMessage;
}
