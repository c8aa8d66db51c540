/*
 * Carries a reward claim from the plug-in to the game and the verdict on it back to the claim.
 * RaiseEvent receives the plug-in's JSON messages. An available claim is deserialized and handed
 * to the CreditAvailable listeners; calling Validate on it stores it in ProcessingCredits,
 * attaches the callbacks and asks the plug-in. The later success or failure message contains only
 * the impression ID, which leads back to the stored object. A verdict for a claim that was not
 * stored is logged and goes no further.
 */
using Nexo;

namespace Quenza.Ads;

/// <summary>A reward claim from the ad plug-in, identified by the ID of the ad impression.</summary>
internal sealed class NativeCredit : Credit
{
    private const string AvailableLogPrefix = "QADE: method=RaiseEventForNativeMessage";
    private const string ValidationLogPrefix = "QADE: method=RaiseEventWithParameterForNativeMessage";

    /// <summary>
    /// Keyed by impression ID. The strong reference keeps a claim alive while its validation is
    /// pending, even if the game no longer holds it.
    /// </summary>
    private static readonly Dictionary<string, NativeCredit> ProcessingCredits = [];

    /// <summary>
    /// Static field initializers run before this constructor, so the dictionary exists when its
    /// Clear method is registered.
    /// </summary>
    static NativeCredit() => StaticState.OnReset(ProcessingCredits.Clear);

    public enum NativeMessageType
    {
        CreditAvailable = 0,
        ValidationSuccess = 1,
        ValidationFailure = 2,
    }

    public static void RaiseEvent(string text, NativeMessageType type)
    {
        switch (type)
        {
            case NativeMessageType.CreditAvailable:
                HandleCreditAvailable(text);
                break;
            case NativeMessageType.ValidationSuccess:
                HandleValidationSuccess(text);
                break;
            // Also receives any number that is not a member of the enum.
            default:
                HandleValidationFailure(text);
                break;
        }
    }

    /// <summary>
    /// Stores a reward claim, so that the result of its validation can be assigned to it. Returns false if the claim has no impression ID.
    /// </summary>
    public static bool AddCredit(NativeCredit credit)
    {
        // A null key would make the dictionary throw, and an empty one would be shared by
        // unrelated claims.
        if (string.IsNullOrEmpty(credit.ImpressionId))
        {
            return false;
        }

        // The indexer replaces an existing entry, where Add would throw, so the same claim can be
        // validated again.
        ProcessingCredits[credit.ImpressionId] = credit;
        return true;
    }

    public static NativeCredit? RetrieveCredit(string impressionId) => ProcessingCredits.GetValueOrDefault(impressionId);

    public override void Validate(Action<Reward?> validationSuccess, Action<string?, string?> validationFailure)
    {
        // Without an impression ID, a verdict could not be matched to this claim. The plug-in is
        // not asked, and neither callback is called.
        if (!AddCredit(this))
        {
            AdLogger.Info("QADE: method=Validate msg=impressionId is null or empty");
            return;
        }

        // The callbacks must be attached before the plug-in is asked. Otherwise a quick success
        // message would find no listener and be dropped. They are added to existing listeners, not
        // put in their place.
        ValidationSuccess += validationSuccess;
        ValidationFailure += validationFailure;
        NativeInterface.ValidateCredit(ImpressionId);
    }

    public override void NotifyGranted()
    {
        AdLogger.Info($"QADE: method=NotifyGranted msg=impressionId={ImpressionId}");
        NativeInterface.NotifyCreditGranted(ImpressionId);
    }

    private static void HandleCreditAvailable(string creditJson)
    {
        // The block also spans the call to the listeners, so an exception from one of them ends
        // here as a log entry and does not reach the caller of RaiseEvent.
        try
        {
            var credit = AdJson.Read<NativeCredit>(creditJson);
            if (credit == null)
            {
                AdLogger.Info($"{AvailableLogPrefix} msg=Credit Not Found");
            }
            else if (IsCreditAvailableSet)
            {
                AdLogger.Info($"{AvailableLogPrefix}, msg=msgType=CreditAvailable impressionId={credit.ImpressionId}");
                InvokeCreditAvailable(credit);
            }
            else
            {
                // The claim is not kept for later, so a listener that subscribes after this point
                // does not receive it.
                AdLogger.Info(
                    $"{AvailableLogPrefix}, msg=msgType=CreditAvailable impressionId={credit.ImpressionId} Credit.CreditAvailable is null");
            }
        }
        catch (Exception e)
        {
            AdLogger.Info($"{AvailableLogPrefix} msg=Failed to parse credit, ex={e}");
        }
    }

    private static void HandleValidationSuccess(string messageJson)
    {
        var message = AdJson.ReadOrNull<RewardMsg>(messageJson);
        if (message == null)
        {
            return;
        }

        if (message.impressionId == null)
        {
            AdLogger.Info($"{ValidationLogPrefix} msg=impressionId is null");
            return;
        }

        var credit = RetrieveCredit(message.impressionId);
        // Comparing with true catches both cases: an unknown claim gives null, and a claim without
        // a success listener gives false.
        if (credit?.IsValidationSuccessSet != true)
        {
            AdLogger.Info($"{ValidationLogPrefix} msg=Credit or Credit.ValidationSuccess is null with ImpressionId={message.impressionId}");
            return;
        }

        AdLogger.Info($"{ValidationLogPrefix} msg=Invoking credit.ValidationSuccess with impressionId({credit.ImpressionId})");
        // A reward object whose fields are all null is reported as null, so listeners need to
        // check only for null. If the message has no reward object, the comparison is false and
        // the null is passed on unchanged.
        var isRewardEmpty = message.reward?.IsNull() == true;
        credit.InvokeValidationSuccess(isRewardEmpty ? null : message.reward);
    }

    private static void HandleValidationFailure(string messageJson)
    {
        var error = AdJson.ReadOrNull<RewardErrorMsg>(messageJson);
        if (error == null)
        {
            AdLogger.Info($"{ValidationLogPrefix} msg=Failed to parse RewardError({messageJson})");
            return;
        }

        if (string.IsNullOrEmpty(error.impressionId))
        {
            AdLogger.Info($"{ValidationLogPrefix} msg=RewardError.impressionId is empty, RewardError=({messageJson})");
            return;
        }

        AdLogger.Info(
            $"{ValidationLogPrefix} msg=credit validation fails, impressionId={error.impressionId}, "
            + $"errorCode={error.errorCode} errorMessage={error.errorMsg}");
        // Looks up and removes the claim in one step. A second failure message for the same ID
        // therefore finds nothing and is only logged.
        if (ProcessingCredits.Remove(error.impressionId, out var credit))
        {
            credit.InvokeValidationFailure(error.errorCode, error.errorMsg);
        }
        else
        {
            AdLogger.Info($"{ValidationLogPrefix} msg=CreditValidationFailure: credit is null, impressionId={error.impressionId}");
        }
    }
}
