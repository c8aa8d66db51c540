using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Registers the player for the VIP programme.</summary>
/// <remarks>Exactly one of the two callbacks is called, on the main thread. Tasks return whether the request succeeded.</remarks>
public interface IQVipService : IService
{
    /// <summary>Sends the player's profile in several requests and stops at the first failure.</summary>
    /// <exception cref="ValidationException">The profile is incomplete.</exception>
    void SendData(QVipProfile profile, Action? onSuccess, Action? onFail);

    Task<bool> SendDataAsync(QVipProfile profile);

    void SendVipConsentData(QVipConsent consent, Action? onSuccess, Action? onFail);

    Task<bool> SendVipConsentDataAsync(QVipConsent consent);

    /// <summary>Asks the server whether the player's consent is needed before e-mails are sent to an address.</summary>
    void GetEmailConsent(string email, Action<QMessagingChannelEmailConsentV2ResponseData?>? onSuccess, Action? onFail);

    /// <summary>
    /// Asks the server whether the player's consent is needed before e-mails are sent to an address. Returns null if the request failed.
    /// </summary>
    Task<QMessagingChannelEmailConsentV2ResponseData?> GetEmailConsentAsync(string email);

    /// <summary>Tells the server whether the player has opted out of e-mails about this game.</summary>
    void SendEmailOptOuts(bool optOut, Action? onSuccess, Action? onFail);

    Task<bool> SendEmailOptOutsAsync(bool optOut);
}
