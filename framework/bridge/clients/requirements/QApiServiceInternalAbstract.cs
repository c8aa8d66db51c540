using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// The base of clients that speak to the publisher in a player's name. The service that owns one hands it the others when it starts, and then
/// initializes it. Main thread only.
/// </summary>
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

    /// <summary>Takes only the studio's own client, which can do more than the interface says.</summary>
    public void SetProxyService(IQH4ProxyService proxyService) => ProxyService = (proxyService as QH4ProxyService)!;

    /// <inheritdoc cref="SetProxyService"/>
    public void SetQApiService(IQApiService qApiService) => ApiService = (qApiService as QApiService)!;

    public void SetContext(Settings context) => Context = context;

    public void SetPersistencyService(IPersistencyService persistencyService) => PersistencyService = persistencyService;

    public virtual void Initialize() => Validate();

    /// <summary>Throws when something is missing that requests need.</summary>
    public virtual void Validate()
    {
        ServiceUtils.CheckPreloadedDependency(AnalyticsService);
        ServiceUtils.CheckPreloadedDependency(QidService);
        ServiceUtils.CheckPreloadedDependency<IQH4ProxyService>(ProxyService);
        ServiceUtils.CheckPreloadedDependency<IQApiService>(ApiService);
        ValidationHelper.ValidateIsSet(Context, nameof(Context), GetType());
    }
}
