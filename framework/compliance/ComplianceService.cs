using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The game's own screen that tells of changed terms.</summary>
public interface IPolicyChangeNoticeViewController;

/// <summary>Tells of changed terms of service.</summary>
public class TOSNoticeViewController : IPolicyChangeNoticeViewController;

/// <summary>What a game asks about policies.</summary>
public interface IComplianceBase
{
    /// <summary>Shows the notice when there is a change that the player has not seen.</summary>
    void ShowPolicyChangeNoticePopup(IPolicyChangeNoticeViewController viewController);

    /// <param name="onDismiss">Runs when the player has closed the dialog, or when there is nothing to decide.</param>
    void ShowPrivacySettingsDialog(Action? onDismiss = null);
}

/// <summary>Decides policies and consents, and tells when all of them are settled.</summary>
public interface IComplianceService : IService, IComplianceBase
{
    event EventHandler? OnAllResolved;

    /// <summary>Whether a question to the player is on screen; only then may anyone wait without limit.</summary>
    bool IsWaitingForPlayer { get; }

    /// <summary>Runs the action at once when the age gate is verified (true), else once when it is.</summary>
    bool WhenAgeGateVerified(Action onComplete);
}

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

    private bool _isAgeGateVerified;
    private bool _isAllResolved;
    private Action? _onAgeGateVerified;

    public event EventHandler? OnAllResolved;

    public bool IsWaitingForPlayer => false;

    public void Awake() => logger.Debug(
        "Dependencies: {0}",
        string.Join(", ", new IService?[]
        {
            _persistencyService, _userService, _analyticsService, _coreComplianceService, _qidService, _apiService, _qdkService, _prefetchService,
        }.Select(static s => s?.GetType().Name)));

    public void Start() => Nexo.MainThread.Post(() =>
    {
        _isAgeGateVerified = true;
        _onAgeGateVerified?.Invoke();
        _onAgeGateVerified = null;
        Resolve();
    });

    public void Destroy()
    {
    }

    public bool WhenAgeGateVerified(Action onComplete)
    {
        if (_isAgeGateVerified)
        {
            onComplete();
            return true;
        }

        _onAgeGateVerified += onComplete;
        return false;
    }

    public void ShowPolicyChangeNoticePopup(IPolicyChangeNoticeViewController viewController) =>
        logger.Debug("No policy has changed, so nothing is shown by {0}", viewController.GetType().Name);

    public void ShowPrivacySettingsDialog(Action? onDismiss = null) => Nexo.MainThread.Post(() => onDismiss?.Invoke());

    /// <summary>Erases the player's data on this device through the game.</summary>
    public void DeletePersonalDataFromDevice() => callback?.Invoke();

    private void Resolve()
    {
        if (_isAllResolved)
        {
            logger.Warn("All already resolved. Cannot invoke OnAllResolved event twice.");
            return;
        }

        _isAllResolved = true;
        OnAllResolved?.Invoke(this, EventArgs.Empty);
    }
}
