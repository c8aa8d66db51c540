using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>E-mail to the player. Of two callbacks exactly one is called, on the main thread; tasks never fail.</summary>
public interface IQMessagingService : IService
{
    /// <summary>Keeps the player's address.</summary>
    void SendEmail(QMessagingChannelEmail channel, Action? onSuccess, Action? onFail);

    void SendEmail(string email, Action? onSuccess, Action? onFail);

    void SendEmail(string email, string? locale, Action? onSuccess, Action? onFail);

    /// <summary>Keeps the player's address; false when that has failed.</summary>
    Task<bool> SendEmailAsync(QMessagingChannelEmail channel);

    Task<bool> SendEmailAsync(string email, string? locale = null);

    /// <summary>Asks whether the player has to be asked before e-mail goes to an address.</summary>
    void GetConsentV2(string email, Action<QMessagingChannelEmailConsentV2ResponseData?>? onSuccess, Action? onFail);

    /// <summary>Asks whether the player has to be asked before e-mail goes to an address; null when there is no answer.</summary>
    Task<QMessagingChannelEmailConsentV2ResponseData?> GetConsentV2Async(string email);

    /// <summary>Keeps whether the player wants no e-mail about this game.</summary>
    void SendEmailOptOuts(bool optOut, Action<QMessagingChannelEmailOptOutsResponseData?>? onSuccess, Action? onFail);

    /// <summary>Keeps whether the player wants no e-mail about this game; null when there is no answer.</summary>
    Task<QMessagingChannelEmailOptOutsResponseData?> SendEmailOptOutsAsync(bool optOut);
}
