using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Messaging;

/// <summary>The publisher's messaging service, which stores contact data and consent, and sends messages to players.</summary>
/// <remarks>
/// Parameters whose names start with "appAuth" identify the player if the application is authenticated. They must be null if a player is
/// signed in, because the session identifies the player.
/// </remarks>
public abstract class MessagingServiceBase
{
    /// <summary>Registers this device for push notifications.</summary>
    public abstract Task<Result<SavePushNotificationContactError>> SavePushNotificationContact(
        PushNotificationPlatform platform, string? productId, string? token, string? locale, Qid? appAuthTarget = null);

    public abstract Task<Result<SendPushNotificationError>> SendPushNotification(Pid recipient, PushNotificationParameters? parameters);

    /// <summary>Sends the same notification to all recipients. The results are in the same order as the recipients.</summary>
    public abstract Task<Result<Result<SendPushNotificationError>[], SendBatchPushNotificationError>> SendBatchPushNotification(
        IReadOnlyList<Pid>? recipients, PushNotificationParameters? parameters);

    /// <summary>Sends a different notification to each recipient.</summary>
    public abstract Task<Result<Result<SendPushNotificationError>[], SendBatchPushNotificationError>> SendBatchPushNotification(
        IReadOnlyDictionary<Pid, PushNotificationParameters>? batchParameters);

    public abstract Task<Result<SaveEmailContactError>> SaveEmailContact(
        string? emailAddress, string? locale, bool? optedIn = null, string? ipAddress = "", CategoryOptouts? categoryOptouts = null);

    public abstract Task<Result<EmailContact, GetEmailContactError>> GetEmailContact(Qid? appAuthQid);

    public abstract Task<Result<SendEmailError>> SendEmail(Pid recipient, BasicNotificationParameters? parameters);

    /// <summary>Sends the same e-mail to all recipients. The results are in the same order as the recipients.</summary>
    public abstract Task<Result<Result<SendEmailError>[], SendBatchEmailError>> SendBatchEmail(
        IReadOnlyList<Pid>? recipients, BasicNotificationParameters? parameters);

    /// <summary>Sends a different e-mail to each recipient.</summary>
    public abstract Task<Result<Result<SendEmailError>[], SendBatchEmailError>> SendBatchEmail(
        IReadOnlyDictionary<Pid, BasicNotificationParameters>? batchParameters);

    /// <summary>Sends an app-to-user notification, which the player receives on a social network.</summary>
    public abstract Task<Result<SendA2UError>> SendA2U(Pid recipient, BasicNotificationParameters? parameters);

    /// <summary>Sends the same notification to all recipients. The results are in the same order as the recipients.</summary>
    public abstract Task<Result<Result<SendA2UError>[], SendBatchA2UError>> SendBatchA2U(
        IReadOnlyList<Pid>? recipients, BasicNotificationParameters? parameters);

    /// <summary>Sends a different notification to each recipient.</summary>
    public abstract Task<Result<Result<SendA2UError>[], SendBatchA2UError>> SendBatchA2U(
        IReadOnlyDictionary<Pid, BasicNotificationParameters>? batchParameters);

    /// <summary>Returns whether to ask the owner of an e-mail address for consent to marketing e-mail.</summary>
    public abstract Task<Result<ShowOptInConsentResult, ShowOptInConsentError>> ShouldShowConsentPrompt(
        string? emailAddress, string? ipAddress = "", bool checkForDoubleOptIn = false);

    /// <summary>Prevents the owner of an e-mail address from being asked about marketing e-mail again for some time.</summary>
    public abstract Task<Result<SetConsentBackoffError>> SetConsentBackoff(string? emailAddress);

    public abstract Task<Result<OptInStatusError>> SetOptInStatus(bool optIn, OptOutStatusInputType type, Pid? appAuthPid = null);

    /// <summary>
    /// Stores whether the player wants to receive marketing e-mail, and optionally a separate choice for each e-mail category.
    /// </summary>
    public abstract Task<Result<OptInStatusError>> SetOptInStatusV2(
        bool optIn, OptOutStatusInputType type, Pid? appAuthPid = null, CategoryOptouts? categoryOptouts = null);

    public abstract Task<Result<OptInStatusResult, OptInStatusError>> GetOptInStatus(Pid? appAuthPid = null);

    public abstract Task<Result<OptInStatusV2Result, OptInStatusError>> GetOptInStatusV2(Pid? appAuthPid = null);

    /// <summary>Registers the player for in-game messages.</summary>
    public abstract Task<Result<IamContact, IamApiError>> SaveIamContact(string? locale, Qid? appAuthQid);

    /// <summary>Returns the in-game messages of each type, starting with the given message IDs.</summary>
    /// <param name="limit">
    /// The maximum number of messages of each type, separately for messages to the player and messages to all players. Values above 100 are
    /// treated as 100.
    /// </param>
    public abstract Task<Result<GetIamMessagesResponse, IamApiError>> GetIamMessages(
        int startMessageId, int startMessageIdGlobal, int limit = 100, IamFetchMessageType type = IamFetchMessageType.Both);

    /// <summary>Stores on the server how often the player has viewed a message, and when they last viewed it.</summary>
    public abstract Task<Result<IamApiError>> UpdateIamMetadata(
        int messageId, bool isGlobal, int viewCount, DateTime lastViewedTimeStampUtc);

    public abstract Task<Result<GetIamMetadataResponse, IamApiError>> GetIamMetadata(
        int startMessageId, int startMessageIdGlobal, int limit = 100);

    public abstract Task<Result<GetCampaignStatusResponse, GetCampaignStatusError>> GetCampaignStatus(IReadOnlyList<string>? campaigns);

    public abstract Task<Result<GetEmailVerificationStatusResponse, GetEmailVerificationStatusError>> GetEmailVerificationStatus();

    /// <summary>Sends the verification e-mail again.</summary>
    public abstract Task<Result<ResendEmailError>> ResendEmail();
}
