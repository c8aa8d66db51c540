/*
 * Gives the game one entry point for compliance: its state, events, dialogs and adapters. The
 * class decides nothing itself; each member forwards to one internal object that exists from
 * construction on. Start bundles the injected services into a provider, hands it to that object
 * and then initializes it. Until then the object has only the callback that deletes device data.
 */
using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <inheritdoc cref="IComplianceService"/>
/// <param name="callback">Deletes the data that the game stores about the player on this device.</param>
public class ComplianceService(ComplianceServiceConsts.DeleteDataFromDevice? callback) : AbstractService, IComplianceService
{
    /// <summary>
    /// The callback is the only thing passed at construction, because the injected fields below are
    /// still null at that point. They follow in Start.
    /// </summary>
    private readonly IComplianceServiceInternal _internal = new ComplianceServiceInternal(callback);

    /// <summary>
    /// This field and the ones below with the same attribute are not assigned in this class. They
    /// must be filled in from outside before Start, which passes them on without checking for null.
    /// </summary>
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

    /// <summary>
    /// Handlers are attached directly to the internal object, and this class keeps no list of its
    /// own. Subscribing therefore works before Start, and removing a handler reaches the same
    /// object that it was added to.
    /// </summary>
    public event EventHandler? OnAllResolved
    {
        add => _internal.OnAllResolved += value;
        remove => _internal.OnAllResolved -= value;
    }

    public event EventHandler? OnAgeGateVerified
    {
        add => _internal.OnAgeGateVerified += value;
        remove => _internal.OnAgeGateVerified -= value;
    }

    public event Action? OnMandatoryDialogFailed
    {
        add => _internal.OnMandatoryDialogFailed += value;
        remove => _internal.OnMandatoryDialogFailed -= value;
    }

    /// <summary>
    /// This and the three properties below are read from the internal object at each access and not
    /// stored here, so two reads in a row may differ.
    /// </summary>
    public bool IsAllResolved => _internal.IsAllResolved;

    public bool IsAgeGateVerified => _internal.IsAgeGateVerified;

    public bool IsWaitingForPlayer => _internal.IsWaitingForPlayer;

    public bool IsGameBlocked => _internal.IsGameBlocked;

    public void Awake()
    {
    }

    public void Start()
    {
        // The provider also gets this service itself, so that the internal code can reach the
        // public interface. The CMP service has no injected field and is loaded here instead.
        _internal.SetServiceProvider(new ComplianceServiceInternalProvider(
            this,
            Settings.GetInstance(),
            _persistencyService!,
            _userService!,
            _analyticsService!,
            _coreComplianceService!,
            ServiceUtils.LoadDependency<ICMPService, CMPService>(),
            _qidService!,
            _apiService!,
            _qdkService!,
            _prefetchService!,
            Instruments: null));
        // Must follow SetServiceProvider, so that the provider is available during initialization.
        _internal.Initialize();
    }

    public void Destroy()
    {
    }

    public void RetryMandatoryDialog() => _internal.RetryMandatoryDialog();

    public void ShowPrivacySettingsDialog(Action? onDismiss = null) => _internal.ShowPrivacySettingsDialog(onDismiss);

    public bool CanShowNoticePopup(INoticeViewController viewController) => _internal.CanShowNoticePopup(viewController);

    public void ShowPolicyChangeNoticePopup(IPolicyChangeNoticeViewController viewController) =>
        _internal.ShowPolicyChangeNoticePopup(viewController);

    /// <summary>
    /// T is inferred from the out argument. If the result is false, the adapter may be null, which
    /// the attribute tells the compiler, so callers must check the result first.
    /// </summary>
    public bool TryGetAdapter<T>([MaybeNullWhen(false)] out T adapter)
        where T : class, IComplianceAdapter => _internal.TryGetAdapter(out adapter);

    /// <summary>
    /// The result may be null, so callers that cannot be sure of the adapter must check it or use
    /// TryGetAdapter.
    /// </summary>
    public T? GetAdapter<T>()
        where T : class, IComplianceAdapter => _internal.GetAdapter<T>();

    public bool HasAdapter<T>()
        where T : class, IComplianceAdapter => _internal.HasAdapter<T>();

    public bool IsAdapterDisabled<T>()
        where T : class, IComplianceAdapter => _internal.IsAdapterDisabled<T>();

    /// <summary>
    /// The internal object decides when onComplete runs and what the returned value is; nothing is
    /// queued here.
    /// </summary>
    public bool WhenAllResolved(Action onComplete) => _internal.WhenAllResolved(onComplete);

    public bool WhenAgeGateVerified(Action onComplete) => _internal.WhenAgeGateVerified(onComplete);
}
