/*
 * Exposes the e-mail requests as a framework service and leaves the work to one
 * QMessagingServiceInternal. Start gives that object its dependencies and then initializes it, so
 * requests belong after Start. The overloads that take strings build a QMessagingChannelEmail
 * first, and the task forms wrap the callback forms, so an address takes the same internal path
 * whichever overload is used.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

public class QMessagingService : AbstractService, IQMessagingService
{
    /// <summary>
    /// Must be set before Start runs, because Start passes it on as non-null.
    /// </summary>
    [ServiceDependency(typeof(IAnalyticsService))]
    private readonly IAnalyticsService? _analyticsService = null;

    private readonly QMessagingServiceInternal _internal = new();

    public void Awake()
    {
    }

    public void Start()
    {
        _internal.SetAnalyticsService(_analyticsService!);
        _internal.SetQidService(ServiceUtils.LoadDependency<IQidService, QidService>());
        _internal.SetProxyService(ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>());
        _internal.SetQApiService(ServiceUtils.LoadDependency<IQApiService, QApiService>());
        _internal.SetContext(Settings.GetInstance());
        // Comes after the setters, so that the internal object has its services and context when
        // it initializes.
        _internal.Initialize();
    }

    public void Destroy()
    {
    }

    public void SendEmail(QMessagingChannelEmail channel, Action? onSuccess, Action? onFail) =>
        _internal.SendEmail(channel, onSuccess, onFail);

    /// <summary>
    /// The null locale makes QMessagingChannelEmail fall back to the game's current locale, whereas
    /// a given "de" would be kept.
    /// </summary>
    public void SendEmail(string email, Action? onSuccess, Action? onFail) => SendEmail(email, null, onSuccess, onFail);

    public void SendEmail(string email, string? locale, Action? onSuccess, Action? onFail) =>
        SendEmail(new QMessagingChannelEmail(email, locale), onSuccess, onFail);

    public Task<bool> SendEmailAsync(QMessagingChannelEmail channel) => _internal.SendEmailAsync(channel);

    public Task<bool> SendEmailAsync(string email, string? locale = null) => SendEmailAsync(new QMessagingChannelEmail(email, locale));

    public void GetConsentV2(string email, Action<QMessagingChannelEmailConsentV2ResponseData?>? onSuccess, Action? onFail) =>
        _internal.GetConsentV2(email, onSuccess, onFail);

    public Task<QMessagingChannelEmailConsentV2ResponseData?> GetConsentV2Async(string email) => _internal.GetConsentV2Async(email);

    public void SendEmailOptOuts(bool optOut, Action<QMessagingChannelEmailOptOutsResponseData?>? onSuccess, Action? onFail) =>
        _internal.SendOptOuts(optOut, onSuccess, onFail);

    public Task<QMessagingChannelEmailOptOutsResponseData?> SendEmailOptOutsAsync(bool optOut) => _internal.SendOptOutsAsync(optOut);
}
