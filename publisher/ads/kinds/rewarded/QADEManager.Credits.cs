using Nexo;

namespace Quenza.Ads;

/// <content>
/// Validates the reward claims of rewarded ads. Whether the player receives the reward does not depend on the validation, but only on how
/// the ad was dismissed.
/// </content>
public sealed partial class QADEManager
{
    public const string VALIDATION_ERROR_STRING = "Validation Error";

    public AdEvent<CreditSuccessEventArgs> OnCreditValidationSuccess { get; } = new();

    public AdEvent<CreditFailureEventArgs> OnCreditValidationFailure { get; } = new();

    /// <summary>
    /// Starts the validation of a reward claim. Once the claim has been granted or permanently rejected, notifies the ad plug-in.
    /// </summary>
    private void CreditAvailable(Credit credit) =>
        credit.Validate(reward => HandleValidCredit(credit, reward), (code, _) => HandleRejectedCredit(credit, code));

    /// <summary>
    /// Reports to the ad plug-in and to the game that the player's claim to a reward is valid. If the reward is missing, only reports a
    /// failure to the game.
    /// </summary>
    private void HandleValidCredit(Credit credit, Reward? reward)
    {
        if (reward == null)
        {
            AdLogger.Trace(RewardedTag, "CreditAvailable", credit.ImpressionId, "ValidationSuccess");
            RaiseValidationFailure(credit);
            return;
        }

        AdLogger.Trace(
            RewardedTag, "CreditAvailable", credit.ImpressionId, reward.type, reward.value, reward.validity, SecretMask.Mask, credit.SurfaceName);
        credit.NotifyGranted();
        AdLogger.Trace(RewardedTag, "CreditAvailable", credit.ImpressionId, "invoking OnCreditValidationSuccess");
        OnCreditValidationSuccess.Invoke(
            new(credit.SlotName, credit.SurfaceName, reward.type, reward.value, reward.validity, reward.validitySignature));
    }

    private void HandleRejectedCredit(Credit credit, string? errorCode)
    {
        AdLogger.Trace(RewardedTag, "CreditAvailable", credit.ImpressionId, errorCode, "ValidationFailure");

        // After a permanent error, the plug-in is notified that the claim has been processed. After any other error, it tries again.
        var isPermanentError = errorCode is Credit.E_W2E_EXCEEDED_LIMIT_FOR_TIME_PERIOD or Credit.E_W2E_INVALID_SIGNATURE
            or Credit.E_W2E_EXPIRED_CLAIM or Credit.E_W2E_REWARD_CLAIMED;
        if (isPermanentError)
        {
            credit.NotifyGranted();
        }

        RaiseValidationFailure(credit);
    }

    private void RaiseValidationFailure(Credit credit)
    {
        AdLogger.Trace(RewardedTag, "CreditAvailable", credit.ImpressionId, "invoking OnCreditValidationFailure");
        OnCreditValidationFailure.Invoke(new(credit.SlotName, credit.SurfaceName, "", VALIDATION_ERROR_STRING));
    }
}
