using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Without policies that apply, everything is settled in the frame after the start, and no consent is given.</summary>
public class ComplianceService(ComplianceServiceConsts.DeleteDataFromDevice? callback) : AbstractService, IComplianceService
{
    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistencyService = null;

    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    [ServiceDependency(typeof(IAnalyticsService))]
    private readonly IAnalyticsService? _analyticsService = null;

    [ServiceDependency(typeof(IKRVNCoreComplianceService))]
    private readonly IKRVNCoreComplianceService? _coreComplianceService = null;

    [ServiceDependency(typeof(IQidService))]
    private readonly IQidService? _qidService = null;

    [ServiceDependency(typeof(IQApiService))]
    private readonly IQApiService? _apiService = null;

    [ServiceDependency(typeof(IQdkService))]
    private readonly IQdkService? _qdkService = null;

    [ServiceDependency(typeof(IPallixPrefetchService))]
    private readonly IPallixPrefetchService? _prefetchService = null;

    public event EventHandler? OnAllResolved;

    public event EventHandler? OnAgeGateVerified;

    public bool IsAllResolved { get; private set; }

    public bool IsAgeGateVerified { get; private set; }

    public bool IsWaitingForPlayer => false;

    public void Awake() => logger.Debug(
        "Dependencies: {0}",
        string.Join(", ", new IService?[]
        {
            _persistencyService, _userService, _analyticsService, _coreComplianceService, _qidService, _apiService, _qdkService, _prefetchService,
        }.Select(static s => s?.GetType().Name)));

    public void Start() => Nexo.MainThread.Post(() =>
    {
        IsAgeGateVerified = true;
        OnAgeGateVerified?.Invoke(this, EventArgs.Empty);
        IsAllResolved = true;
        OnAllResolved?.Invoke(this, EventArgs.Empty);
    });

    public void Destroy()
    {
    }

    public bool WhenAllResolved(Action onComplete) => When(IsAllResolved, onComplete, handler => OnAllResolved += handler);

    public bool WhenAgeGateVerified(Action onComplete) => When(IsAgeGateVerified, onComplete, handler => OnAgeGateVerified += handler);

    public bool CanShowNoticePopup(INoticeViewController viewController) => false;

    public void ShowPolicyChangeNoticePopup(IPolicyChangeNoticeViewController viewController) =>
        logger.Debug("No policy has changed, so nothing is shown by {0}", viewController.GetType().Name);

    public void ShowPrivacySettingsDialog(Action? onDismiss = null) => Nexo.MainThread.Post(() => onDismiss?.Invoke());

    public bool TryGetAdapter<T>([MaybeNullWhen(false)] out T adapter)
        where T : class, IComplianceAdapter
    {
        adapter = null;
        return false;
    }

    public T? GetAdapter<T>()
        where T : class, IComplianceAdapter => null;

    public bool HasAdapter<T>()
        where T : class, IComplianceAdapter => false;

    public bool IsAdapterDisabled<T>()
        where T : class, IComplianceAdapter => true;

    /// <summary>Erases the player's data on this device through the game.</summary>
    public void DeletePersonalDataFromDevice() => callback?.Invoke();

    private static bool When(bool isDone, Action onComplete, Action<EventHandler> subscribe)
    {
        if (isDone)
        {
            onComplete();
        }
        else
        {
            subscribe((_, _) => onComplete());
        }

        return isDone;
    }
}
