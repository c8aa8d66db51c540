using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Base class of clients that send requests to the publisher on behalf of the player.</summary>
/// <remarks>
/// A client's services and settings must be set before <see cref="Initialize"/> is called. Must be used on the main thread.
/// </remarks>
public abstract partial class QApiServiceInternalAbstract
{
    protected QApiServiceInternalAbstract() => logger = Logger.Factory.Create(GetType());

    protected Logger logger { get; }

    protected IAnalyticsService AnalyticsService { get; private set; } = null!;

    protected IQidService QidService { get; private set; } = null!;

    protected QH4ProxyService ProxyService { get; private set; } = null!;

    protected QApiService ApiService { get; private set; } = null!;

    protected IPersistencyService PersistencyService { get; private set; } = null!;

    protected Settings Context { get; private set; } = null!;

    public void SetAnalyticsService(IAnalyticsService analyticsService) => AnalyticsService = analyticsService;

    public void SetQidService(IQidService qidService) => QidService = qidService;

    /// <summary>Sets the proxy service. Must be the studio's own implementation, which has more members than the interface.</summary>
    public void SetProxyService(IQH4ProxyService proxyService) => ProxyService = (proxyService as QH4ProxyService)!;

    /// <summary>
    /// Sets the publisher's API service. Must be the studio's own implementation, which has more members than the interface.
    /// </summary>
    public void SetQApiService(IQApiService qApiService) => ApiService = (qApiService as QApiService)!;

    public void SetContext(Settings context) => Context = context;

    public void SetPersistencyService(IPersistencyService persistencyService) => PersistencyService = persistencyService;

    public virtual void Initialize() => Validate();

    /// <summary>Throws if a service required for sending requests has not been set.</summary>
    public virtual void Validate()
    {
        ServiceUtils.CheckPreloadedDependency(AnalyticsService);
        ServiceUtils.CheckPreloadedDependency(QidService);
        ServiceUtils.CheckPreloadedDependency<IQH4ProxyService>(ProxyService);
        ServiceUtils.CheckPreloadedDependency<IQApiService>(ApiService);
        ValidationHelper.ValidateIsSet(Context, nameof(Context), GetType());
    }
}
