using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Lets a player become a VIP. Of two callbacks exactly one is called, on the main thread; tasks say whether it has worked.</summary>
public interface IQVipService : IService
{
    /// <summary>Hands over a profile, step by step up to the first that fails. Throws a <see cref="ValidationException"/> when it has gaps.</summary>
    void SendData(QVipProfile profile, Action? onSuccess, Action? onFail);

    Task<bool> SendDataAsync(QVipProfile profile);

    void SendVipConsentData(QVipConsent consent, Action? onSuccess, Action? onFail);

    Task<bool> SendVipConsentDataAsync(QVipConsent consent);

    /// <summary>Asks whether the player has to be asked before e-mail goes to an address.</summary>
    void GetEmailConsent(string email, Action<QMessagingChannelEmailConsentV2ResponseData?>? onSuccess, Action? onFail);

    /// <summary>Asks whether the player has to be asked before e-mail goes to an address; null when there is no answer.</summary>
    Task<QMessagingChannelEmailConsentV2ResponseData?> GetEmailConsentAsync(string email);

    /// <summary>Keeps whether the player wants no e-mail about this game.</summary>
    void SendEmailOptOuts(bool optOut, Action? onSuccess, Action? onFail);

    Task<bool> SendEmailOptOutsAsync(bool optOut);
}
