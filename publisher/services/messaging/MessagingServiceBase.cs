using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Messaging;

/// <summary>
/// Speaks to the publisher's messaging service: where players get messages, what they are sent, and whether they want it. An id is given
/// only for requests in the application's name; a player is known by his session.
/// </summary>
public abstract class MessagingServiceBase
{
    /// <summary>Registers this device for push notifications.</summary>
    public abstract Task<Result<SavePushNotificationContactError>> SavePushNotificationContact(
        PushNotificationPlatform platform, string? productId, string? token, string? locale, Qid? appAuthTarget = null);

    public abstract Task<Result<SendPushNotificationError>> SendPushNotification(Pid recipient, PushNotificationParameters? parameters);

    /// <summary>The same notification for all; the results stand in the order of the recipients.</summary>
    public abstract Task<Result<Result<SendPushNotificationError>[], SendBatchPushNotificationError>> SendBatchPushNotification(
        IReadOnlyList<Pid>? recipients, PushNotificationParameters? parameters);

    /// <summary>A notification of his own for each.</summary>
    public abstract Task<Result<Result<SendPushNotificationError>[], SendBatchPushNotificationError>> SendBatchPushNotification(
        IReadOnlyDictionary<Pid, PushNotificationParameters>? batchParameters);

    public abstract Task<Result<SaveEmailContactError>> SaveEmailContact(
        string? emailAddress, string? locale, bool? optedIn = null, string? ipAddress = "", CategoryOptouts? categoryOptouts = null);

    public abstract Task<Result<EmailContact, GetEmailContactError>> GetEmailContact(Qid? appAuthQid);

    public abstract Task<Result<SendEmailError>> SendEmail(Pid recipient, BasicNotificationParameters? parameters);

    /// <summary>The same e-mail for all; the results stand in the order of the recipients.</summary>
    public abstract Task<Result<Result<SendEmailError>[], SendBatchEmailError>> SendBatchEmail(
        IReadOnlyList<Pid>? recipients, BasicNotificationParameters? parameters);

    /// <summary>An e-mail of his own for each.</summary>
    public abstract Task<Result<Result<SendEmailError>[], SendBatchEmailError>> SendBatchEmail(
        IReadOnlyDictionary<Pid, BasicNotificationParameters>? batchParameters);

    /// <summary>Sends a player something that he sees on the social network.</summary>
    public abstract Task<Result<SendA2UError>> SendA2U(Pid recipient, BasicNotificationParameters? parameters);

    /// <summary>The same notification for all; the results stand in the order of the recipients.</summary>
    public abstract Task<Result<Result<SendA2UError>[], SendBatchA2UError>> SendBatchA2U(
        IReadOnlyList<Pid>? recipients, BasicNotificationParameters? parameters);

    /// <summary>A notification of his own for each.</summary>
    public abstract Task<Result<Result<SendA2UError>[], SendBatchA2UError>> SendBatchA2U(
        IReadOnlyDictionary<Pid, BasicNotificationParameters>? batchParameters);

    /// <summary>Whether to ask the owner of an address for his consent to marketing e-mail.</summary>
    public abstract Task<Result<ShowOptInConsentResult, ShowOptInConsentError>> ShouldShowConsentPrompt(
        string? emailAddress, string? ipAddress = "", bool checkForDoubleOptIn = false);

    /// <summary>Says that the owner of an address does not want to be asked for a while.</summary>
    public abstract Task<Result<SetConsentBackoffError>> SetConsentBackoff(string? emailAddress);

    public abstract Task<Result<OptInStatusError>> SetOptInStatus(bool optIn, OptOutStatusInputType type, Pid? appAuthPid = null);

    /// <summary>As <see cref="SetOptInStatus"/>, for single kinds of e-mail too.</summary>
    public abstract Task<Result<OptInStatusError>> SetOptInStatusV2(
        bool optIn, OptOutStatusInputType type, Pid? appAuthPid = null, CategoryOptouts? categoryOptouts = null);

    public abstract Task<Result<OptInStatusResult, OptInStatusError>> GetOptInStatus(Pid? appAuthPid = null);

    public abstract Task<Result<OptInStatusV2Result, OptInStatusError>> GetOptInStatusV2(Pid? appAuthPid = null);

    /// <summary>Registers the player for messages in the game.</summary>
    public abstract Task<Result<IamContact, IamApiError>> SaveIamContact(string? locale, Qid? appAuthQid);

    /// <summary>At most 100 messages of each kind, from the given ids on.</summary>
    public abstract Task<Result<GetIamMessagesResponse, IamApiError>> GetIamMessages(
        int startMessageId, int startMessageIdGlobal, int limit = 100, IamFetchMessageType type = IamFetchMessageType.Both);

    /// <summary>Says that the player has seen a message.</summary>
    public abstract Task<Result<IamApiError>> UpdateIamMetadata(int messageId, bool isGlobal, int viewCount, DateTime lastViewedTimeStampUtc);

    public abstract Task<Result<GetIamMetadataResponse, IamApiError>> GetIamMetadata(
        int startMessageId, int startMessageIdGlobal, int limit = 100);

    public abstract Task<Result<GetCampaignStatusResponse, GetCampaignStatusError>> GetCampaignStatus(IReadOnlyList<string>? campaigns);

    public abstract Task<Result<GetEmailVerificationStatusResponse, GetEmailVerificationStatusError>> GetEmailVerificationStatus();

    /// <summary>Asks for the verification e-mail once more.</summary>
    public abstract Task<Result<ResendEmailError>> ResendEmail();
}
