using Nexo;

namespace Quenza.Ads;

/// <summary>The plug-in's claim that a player has earned a reward, which it checks when it is asked to.</summary>
public abstract class Credit
{
    public const string E_W2E_EXCEEDED_LIMIT_FOR_TIME_PERIOD = "40961";
    public const string E_W2E_INVALID_SIGNATURE = "40962";
    public const string E_W2E_EXPIRED_CLAIM = "40963";
    public const string E_W2E_REWARD_CLAIMED = "40964";

    public string? impressionId;
    public string? providerPayload;
    public string? providerPayloadSignature;
    public string? rewardClaim;
    public string? rewardClaimSignature;
    public string? slotName;
    public string? surfaceName;

    private Action<Reward?>? _success;
    private Action<string?, string?>? _failure;

    static Credit() => ProcessState.OnReset(static () => CreditAvailable = null);

    /// <summary>Told of each new claim.</summary>
    public static event Action<Credit>? CreditAvailable;

    protected static bool IsCreditAvailableSet => CreditAvailable != null;

    protected bool IsValidationSuccessSet => _success != null;

    /// <summary>Asks the plug-in. One of both hears of it, once.</summary>
    public abstract void Validate(Action<Reward?> validationSuccess, Action<string?, string?> validationFailure);

    /// <summary>Tells the plug-in that the claim has been dealt with.</summary>
    public abstract void NotifyGranted();

    protected static void InvokeCreditAvailable(Credit credit) => CreditAvailable?.Invoke(credit);

    protected void Await(Action<Reward?> success, Action<string?, string?> failure)
    {
        _success += success;
        _failure += failure;
    }

    protected void Succeed(Reward? reward)
    {
        var success = _success;
        Forget();
        success?.Invoke(reward);
    }

    protected void Fail(string? code, string? message)
    {
        var failure = _failure;
        Forget();
        failure?.Invoke(code, message);
    }

    /// <summary>Either outcome is the last one, so a later message finds nobody.</summary>
    private void Forget() => (_success, _failure) = (null, null);
}

public class Reward
{
    public const string NO_REWARD_TYPE = "NO_REWARD";

    public string? type;
    public string? value;
    public string? validity;
    public string? validitySignature;

    /// <summary>Whether nothing is said.</summary>
    public bool IsNull() => (type ?? value ?? validity ?? validitySignature) == null;

    public bool HasWorth() => type != null && !type.Equals(NO_REWARD_TYPE, StringComparison.OrdinalIgnoreCase);
}

public sealed class RewardMsg
{
    public string? impressionId;
    public Reward? reward;
}

public sealed class RewardErrorMsg
{
    public string? impressionId;
    public string? errorCode;
    public string? errorMsg;
}

public abstract class CreditEventArgs(string? slotName, string? surfaceName) : EventArgs
{
    public string? SlotName => slotName;

    public string? SurfaceName => surfaceName;
}

public class CreditSuccessEventArgs(string? slotName, string? surfaceName, Reward reward) : CreditEventArgs(slotName, surfaceName)
{
    public string? RewardType => reward.type;

    public string? RewardValue => reward.value;

    public string? RewardValidity => reward.validity;

    public string? RewardValiditySignature => reward.validitySignature;
}

public class CreditFailureEventArgs(string? slotName, string? surfaceName, string? errorCode, string? errorMessage) : CreditEventArgs(slotName, surfaceName)
{
    public string? ErrorCode => errorCode;

    public string? ErrorMessage => errorMessage;
}
