/*
 * Offers VIP registration, consent and e-mail opt-outs to other services, and forwards the work to
 * one QVipServiceInternal. Start collects the services which that object sends through, so it must
 * run before the other calls. The task versions call the callback versions of this class and turn
 * their callbacks into a result.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;

namespace Vrelworks.Framework.Services.Qdk;

public class QVipService : AbstractService, IQVipService
{
    [ServiceDependency(typeof(IAnalyticsService))]
    private readonly IAnalyticsService? _analyticsService = null;

    private readonly QVipServiceInternal _internal = new();

    public void Awake()
    {
    }

    public void Start()
    {
        // The injected value may still be null here. It is passed on as it is, because Initialize
        // throws for a missing service.
        _internal.SetAnalyticsService(_analyticsService);
        _internal.SetQTrackService(ServiceUtils.LoadDependency<IQTrackService, QTrackService>());
        _internal.SetQMessagingService(ServiceUtils.LoadDependency<IQMessagingService, QMessagingService>());
        _internal.SetQApiService(ServiceUtils.LoadDependency<IQApiService, QApiService>());
        // Initialize checks the four services set above. If a setter were moved below it, that
        // field would still be null and the check would fail.
        _internal.Initialize();
    }

    public void Destroy()
    {
    }

    public void SendData(QVipProfile profile, Action? onSuccess, Action? onFail) => _internal.SendData(profile, onSuccess, onFail);

    /// <summary>
    /// The success callback has no argument, so the lambda supplies true as the result of the task.
    /// </summary>
    public Task<bool> SendDataAsync(QVipProfile profile) =>
        TaskCallbacks.AsTask<bool>((onSuccess, onFail) => SendData(profile, () => onSuccess(true), onFail));

    public void SendVipConsentData(QVipConsent consent, Action? onSuccess, Action? onFail) =>
        _internal.SendVipConsentData(consent, onSuccess, onFail);

    public Task<bool> SendVipConsentDataAsync(QVipConsent consent) =>
        TaskCallbacks.AsTask<bool>((onSuccess, onFail) => SendVipConsentData(consent, () => onSuccess(true), onFail));

    public void GetEmailConsent(string email, Action<QMessagingChannelEmailConsentV2ResponseData?>? onSuccess, Action? onFail) =>
        _internal.GetEmailConsent(email, onSuccess, onFail);

    /// <summary>
    /// The response data is itself the result, so onSuccess is passed on without a lambda. Null
    /// stands for a failed request, so callers must check for it.
    /// </summary>
    public Task<QMessagingChannelEmailConsentV2ResponseData?> GetEmailConsentAsync(string email) =>
        TaskCallbacks.AsTask<QMessagingChannelEmailConsentV2ResponseData>((onSuccess, onFail) => GetEmailConsent(email, onSuccess, onFail));

    public void SendEmailOptOuts(bool optOut, Action? onSuccess, Action? onFail) => _internal.SendEmailOptOuts(optOut, onSuccess, onFail);

    public Task<bool> SendEmailOptOutsAsync(bool optOut) =>
        TaskCallbacks.AsTask<bool>((onSuccess, onFail) => SendEmailOptOuts(optOut, () => onSuccess(true), onFail));
}
