/*
 * Connects the purchase check in VIAPServiceInternal to the service framework. Start hands the
 * injected and loaded services to _internal, and the public methods pass their calls on to it.
 * From Start until Destroy, a change reported by _qidService deletes the stored result. Start must
 * run before Screen or FlushPersistentData, because both use the services it hands over.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.IAP;

public class VIAPService : AbstractService, IVIAPService
{
    [ServiceDependency(typeof(IAnalyticsService))]
    private readonly IAnalyticsService? _analyticsService = null;

    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    private readonly VIAPServiceInternal _internal = new();
    private IQidService? _qidService;

    public void Awake()
    {
    }

    public void Start()
    {
        _qidService = ServiceUtils.LoadDependency<IQidService, QidService>();
        _internal.SetAnalyticsService(_analyticsService!);
        _internal.SetPersistencyService(_persistencyService!);
        _internal.SetQidService(_qidService);
        _internal.SetProxyService(ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>());
        _internal.SetQApiService(ServiceUtils.LoadDependency<IQApiService, QApiService>());
        _internal.SetContext(Settings.GetInstance());
        _internal.Initialize();
        // Subscribed last, because the handler deletes data through the persistency service that
        // _internal receives above.
        _qidService.OnChanged += HandleQidChanged;
    }

    /// <summary>
    /// Does nothing if Start has not run, since _qidService is then still null.
    /// </summary>
    public void Destroy() => _qidService?.OnChanged -= HandleQidChanged;

    public void Screen(Action<ScreenData> onComplete, Action onFail) => _internal.Screen(onComplete, onFail);

    /// <summary>
    /// Wraps the callback version, so both share the same request and the same fallback to the
    /// stored result.
    /// </summary>
    public Task<ScreenData?> ScreenAsync() => TaskCallbacks.AsTask<ScreenData>(Screen);

    public void FlushPersistentData() => _internal.FlushPersistentData();

    /// <summary>When another player signs in, deletes the stored permission to buy, because it does not contain a player ID.</summary>
    private void HandleQidChanged(object? sender, QidChangedEventArgs args) => FlushPersistentData();
}
