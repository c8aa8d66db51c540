using Nexo;

namespace Quenza.Ads;

/// <content>The claims that come after rewarded ads. The reward itself depends on the dismissal alone.</content>
public sealed partial class QADEManager
{
    public const string VALIDATION_ERROR_STRING = "Validation Error";

    public AdEvent<CreditSuccessEventArgs> OnCreditValidationSuccess { get; } = new();

    public AdEvent<CreditFailureEventArgs> OnCreditValidationFailure { get; } = new();

    /// <summary>Has each claim checked, and tells the plug-in when there is nothing left to do about it.</summary>
    private void CreditAvailable(Credit credit) => credit.Validate(reward => Succeed(credit, reward), (code, _) => Fail(credit, code));

    private void Succeed(Credit credit, Reward? reward)
    {
        if (reward == null)
        {
            AdLogger.Trace(RewardedTag, "CreditAvailable", credit.ImpressionId, "ValidationSuccess");
            RaiseFailure(credit);
            return;
        }

        AdLogger.Trace(
            RewardedTag, "CreditAvailable", credit.ImpressionId, reward.type, reward.value, reward.validity, SecretMask.Mask, credit.SurfaceName);
        credit.NotifyGranted();
        AdLogger.Trace(RewardedTag, "CreditAvailable", credit.ImpressionId, "invoking OnCreditValidationSuccess");
        OnCreditValidationSuccess.Invoke(new(credit.SlotName, credit.SurfaceName, reward.type, reward.value, reward.validity, reward.validitySignature));
    }

    private void Fail(Credit credit, string? errorCode)
    {
        AdLogger.Trace(RewardedTag, "CreditAvailable", credit.ImpressionId, errorCode, "ValidationFailure");

        // These will be as wrong tomorrow. The plug-in tries the others again.
        if (errorCode is Credit.E_W2E_EXCEEDED_LIMIT_FOR_TIME_PERIOD or Credit.E_W2E_INVALID_SIGNATURE
            or Credit.E_W2E_EXPIRED_CLAIM or Credit.E_W2E_REWARD_CLAIMED)
        {
            credit.NotifyGranted();
        }

        RaiseFailure(credit);
    }

    private void RaiseFailure(Credit credit)
    {
        AdLogger.Trace(RewardedTag, "CreditAvailable", credit.ImpressionId, "invoking OnCreditValidationFailure");
        OnCreditValidationFailure.Invoke(new(credit.SlotName, credit.SurfaceName, "", VALIDATION_ERROR_STRING));
    }
}
