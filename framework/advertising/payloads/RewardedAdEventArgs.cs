namespace Vrelworks.Framework.Services.Advertising;

public class RewardedAdEventArgs(string? surfaceName, string? slotName, bool didReceiveCredit, string? impressionId) : AdEventArgsBase(AdType.RewardedAd)
{
    public new string? SlotName => slotName;

    public string? SurfaceName => surfaceName;

    /// <summary>Whether the player has watched enough to earn the reward.</summary>
    public bool DidReceiveCredit => didReceiveCredit;

    public string? ImpressionId => impressionId;
}

public class RewardedAdFailedToDisplayEventArgs : AdFailedToDisplayEventArgsBase
{
    public RewardedAdFailedToDisplayEventArgs(string? surfaceName)
        : base(AdType.RewardedAd, null, null, hasStage: false) => SurfaceName = surfaceName;

    public RewardedAdFailedToDisplayEventArgs(string? surfaceName, string? slotName, bool didReceiveCredit, string? impressionId, string? errorMessage = null)
        : base(AdType.RewardedAd, null, errorMessage, hasStage: true) =>
        (SurfaceName, SlotName, DidReceiveCredit, ImpressionId) = (surfaceName, slotName, didReceiveCredit, impressionId);

    public new string? SlotName { get; }

    public string? SurfaceName { get; }

    public bool DidReceiveCredit { get; }

    public string? ImpressionId { get; }
}

public class RewardedAdFailedToLoadEventArgs(string? slotName, bool didReceiveCredit = false, string? impressionId = null, string? errorMessage = null)
    : AdFailedToLoadEventArgsBase(AdType.RewardedAd, slotName, null, errorMessage, hasStage: true)
{
    public bool DidReceiveCredit => didReceiveCredit;

    public string? ImpressionId => impressionId;
}

public class RewardedAdFailedMemoryThresholdEventArgs(string? surfaceName, string? slotName, string? stage, string? errorMessage = null)
    : AdFailedMemoryThresholdEventArgsBase(AdType.RewardedAd, slotName, stage, errorMessage, hasStage: true)
{
    public string? SurfaceName => surfaceName;
}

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
