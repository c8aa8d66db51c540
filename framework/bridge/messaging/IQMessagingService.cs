using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Manages the player's e-mail address and their consent to e-mails.</summary>
/// <remarks>Exactly one of the two callbacks is called, on the main thread. Tasks never fail.</remarks>
public interface IQMessagingService : IService
{
    /// <summary>Sends the player's e-mail address to the publisher, which stores it.</summary>
    void SendEmail(QMessagingChannelEmail channel, Action? onSuccess, Action? onFail);

    void SendEmail(string email, Action? onSuccess, Action? onFail);

    void SendEmail(string email, string? locale, Action? onSuccess, Action? onFail);

    /// <summary>Sends the player's e-mail address to the publisher, which stores it. Returns false if the request failed.</summary>
    Task<bool> SendEmailAsync(QMessagingChannelEmail channel);

    Task<bool> SendEmailAsync(string email, string? locale = null);

    /// <summary>Asks the server whether the player's consent is needed before e-mails are sent to this address.</summary>
    void GetConsentV2(string email, Action<QMessagingChannelEmailConsentV2ResponseData?>? onSuccess, Action? onFail);

    /// <summary>
    /// Asks the server whether the player's consent is needed before e-mails are sent to this address. Returns null if the request failed.
    /// </summary>
    Task<QMessagingChannelEmailConsentV2ResponseData?> GetConsentV2Async(string email);

    /// <summary>Tells the server whether the player has opted out of e-mails about this game.</summary>
    void SendEmailOptOuts(bool optOut, Action<QMessagingChannelEmailOptOutsResponseData?>? onSuccess, Action? onFail);

    /// <summary>Tells the server whether the player has opted out of e-mails about this game. Returns null if the request failed.</summary>
    Task<QMessagingChannelEmailOptOutsResponseData?> SendEmailOptOutsAsync(bool optOut);
}
