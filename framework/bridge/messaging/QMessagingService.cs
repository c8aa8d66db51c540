using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

public class QMessagingService : AbstractService, IQMessagingService
{
    private QMessagingServiceInternal? _internal;

    private QMessagingServiceInternal Internal => _internal ?? throw new InvalidOperationException("The messaging service has not started.");

    public void Awake()
    {
    }

    public void Start() => _internal = new QMessagingServiceInternal(
        ServiceUtils.LoadDependency<IQidService, QidService>(),
        ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>(),
        (QApiService)ServiceUtils.LoadDependency<IQApiService, QApiService>(),
        Settings.GetInstance());

    public void Destroy()
    {
    }

    public void SendEmail(QMessagingChannelEmail channel, Action? onSuccess, Action? onFail) => SendEmailAsync(channel).Tell(onSuccess, onFail);

    public void SendEmail(string email, Action? onSuccess, Action? onFail) => SendEmail(email, null, onSuccess, onFail);

    public void SendEmail(string email, string? locale, Action? onSuccess, Action? onFail) =>
        SendEmail(new QMessagingChannelEmail(email, locale), onSuccess, onFail);

    public async Task<bool> SendEmailAsync(QMessagingChannelEmail channel) => await Internal.SendEmail(channel) != null;

    public Task<bool> SendEmailAsync(string email, string? locale = null) => SendEmailAsync(new QMessagingChannelEmail(email, locale));

    public void GetConsentV2(string email, Action<QMessagingChannelEmailConsentV2ResponseData?>? onSuccess, Action? onFail) =>
        Internal.GetConsentV2(email).Tell(answer => onSuccess?.Invoke(answer.Data), onFail);

    public async Task<QMessagingChannelEmailConsentV2ResponseData?> GetConsentV2Async(string email) => (await Internal.GetConsentV2(email))?.Data;

    public void SendEmailOptOuts(bool optOut, Action<QMessagingChannelEmailOptOutsResponseData?>? onSuccess, Action? onFail) =>
        Internal.SendOptOuts(optOut).Tell(answer => onSuccess?.Invoke(answer.Data), onFail);

    public async Task<QMessagingChannelEmailOptOutsResponseData?> SendEmailOptOutsAsync(bool optOut) => (await Internal.SendOptOuts(optOut))?.Data;
}
