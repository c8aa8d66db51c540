using Nexo;

namespace Quenza.Ads;

/// <summary>A claim by the ad plug-in that the player has earned a reward. The plug-in validates the claim on request.</summary>
public abstract class Credit
{
    public const string E_W2E_EXCEEDED_LIMIT_FOR_TIME_PERIOD = "40961";
    public const string E_W2E_INVALID_SIGNATURE = "40962";
    public const string E_W2E_EXPIRED_CLAIM = "40963";
    public const string E_W2E_REWARD_CLAIMED = "40964";

    static Credit() => StaticState.OnReset(static () => CreditAvailable = null);

    /// <summary>Raised when the ad plug-in claims that the player has earned a reward.</summary>
    public static event Action<Credit>? CreditAvailable;

    /// <summary>Raised once if the ad plug-in accepts the player's claim to the reward.</summary>
    public event Action<Reward?>? ValidationSuccess;

    /// <summary>Raised once if the ad plug-in rejects the player's claim to the reward, with an error code and a message.</summary>
    public event Action<string?, string?>? ValidationFailure;

    public static bool IsCreditAvailableSet => CreditAvailable != null;

    public string? ImpressionId { get; set; }

    public string? ProviderPayload { get; set; }

    public string? ProviderPayloadSignature { get; set; }

    public string? RewardClaim { get; set; }

    public string? RewardClaimSignature { get; set; }

    public string? SlotName { get; set; }

    public string? SurfaceName { get; set; }

    public bool IsValidationSuccessSet => ValidationSuccess != null;

    public bool IsValidationFailureSet => ValidationFailure != null;

    public static void InvokeCreditAvailable(Credit credit) => CreditAvailable?.Invoke(credit);

    /// <summary>
    /// Asks the ad plug-in whether this reward claim is valid, then calls <paramref name="validationSuccess"/> or
    /// <paramref name="validationFailure"/>.
    /// </summary>
    public abstract void Validate(Action<Reward?> validationSuccess, Action<string?, string?> validationFailure);

    /// <summary>Notifies the ad plug-in that the reward claim has been granted or permanently rejected.</summary>
    public abstract void NotifyGranted();

    public void ResetValidationSuccess() => ValidationSuccess = null;

    public void ResetValidationFailure() => ValidationFailure = null;

    public void InvokeValidationSuccess(Reward? reward)
    {
        var listeners = ValidationSuccess;
        RemoveListeners();
        listeners?.Invoke(reward);
    }

    public void InvokeValidationFailure(string? code, string? message)
    {
        var listeners = ValidationFailure;
        RemoveListeners();
        listeners?.Invoke(code, message);
    }

    /// <summary>
    /// Removes the listeners of <see cref="ValidationSuccess"/> and <see cref="ValidationFailure"/>, so that only the first result is
    /// reported.
    /// </summary>
    private void RemoveListeners()
    {
        ResetValidationSuccess();
        ResetValidationFailure();
    }
}

/// <summary>The reward for a valid claim.</summary>
public class Reward
{
    public const string NO_REWARD_TYPE = "NO_REWARD";

    public string? type;
    public string? value;
    public string? validity;
    public string? validitySignature;

    public Reward()
    {
    }

    public Reward(string? type, string? value, string? validity, string? validitySignature)
    {
        this.type = type;
        this.value = value;
        this.validity = validity;
        this.validitySignature = validitySignature;
    }

    /// <summary>Returns whether all fields are null.</summary>
    public bool IsNull() => type == null && value == null && validity == null && validitySignature == null;

    public bool HasWorth() => type != null && !type.Equals(NO_REWARD_TYPE, StringComparison.OrdinalIgnoreCase);
}

/// <summary>The ad plug-in's message about a valid reward claim.</summary>
public sealed class RewardMsg
{
    public string? impressionId;
    public Reward? reward;
}

/// <summary>The ad plug-in's message about a rejected reward claim.</summary>
public sealed class RewardErrorMsg
{
    public string? impressionId;
    public string? errorCode;
    public string? errorMsg;
}

/// <summary>The result of validating a reward claim.</summary>
public abstract class CreditEventArgs(string? slotName, string? surfaceName) : EventArgs
{
    public string? SlotName => slotName;

    public string? SurfaceName => surfaceName;
}

public class CreditSuccessEventArgs(
    string? slotName, string? surfaceName, string? rewardType, string? rewardValue, string? rewardValidity, string? rewardValiditySignature)
    : CreditEventArgs(slotName, surfaceName)
{
    public string? RewardType => rewardType;

    public string? RewardValue => rewardValue;

    public string? RewardValidity => rewardValidity;

    public string? RewardValiditySignature => rewardValiditySignature;
}

public class CreditFailureEventArgs(
    string? slotName, string? surfaceName, string? errorCode, string? errorMessage) : CreditEventArgs(slotName, surfaceName)
{
    public string? ErrorCode => errorCode;

    public string? ErrorMessage => errorMessage;
}
