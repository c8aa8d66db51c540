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

    private IQidService? _qidService;
    private VIAPServiceInternal? _internal;

    private VIAPServiceInternal Internal => _internal ?? throw new InvalidOperationException("The screening service has not started.");

    public void Awake()
    {
    }

    public void Start()
    {
        _qidService = ServiceUtils.LoadDependency<IQidService, QidService>();
        _internal = new VIAPServiceInternal(
            _qidService,
            (QH4ProxyService)ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>(),
            Settings.GetInstance(),
            _analyticsService!,
            _persistencyService!);
        _qidService.OnChanged += ForgetOtherPlayer;
    }

    public void Destroy() => _qidService?.OnChanged -= ForgetOtherPlayer;

    public void Screen(Action<ScreenData> onComplete, Action onFail) => Internal.Screen(onComplete, onFail);

    public Task<ScreenData?> ScreenAsync()
    {
        var source = new TaskCompletionSource<ScreenData?>();
        Screen(source.SetResult, () => source.SetResult(null));
        return source.Task;
    }

    public void FlushPersistentData() => Internal.FlushPersistentData();

    /// <summary>The stored verdict names no player, so it must not outlive him.</summary>
    private void ForgetOtherPlayer(QidChangedEventArgs args) => FlushPersistentData();
}
