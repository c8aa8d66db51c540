using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Compliance.UI;
using Vrelworks.Framework.Services.Qdk;
using Settings = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Runs the adapters of all policies in order. Reports when the player's age is verified, and when all adapters are resolved.
/// </summary>
/// <remarks>
/// Waits for the player without a time limit, but for servers and devices only within the time limit of startup. Must be used on the main
/// thread.
/// </remarks>
internal sealed partial class ComplianceServiceInternal(ComplianceServiceConsts.DeleteDataFromDevice? deleteDataCallback)
    : IComplianceServiceInternal
{
    private readonly Logger _logger = Logger.Factory.Create<ComplianceServiceInternal>();

    /// <summary>The adapters in the order in which they run, keyed by interface type.</summary>
    private readonly OrderedDictionary<Type, IComplianceAdapter> _adapters = [];
    private ComplianceServiceInternalProvider _provider = null!;
    private IAnalyticsBinding _analyticsBinding = null!;
    private IPlatformLayer _platformLayer = null!;
    private ILocalization _localization = null!;
    private IComplianceRestInternal _rest = null!;

    /// <summary>The dialog queue. Null from the end of startup until the player opens a dialog.</summary>
    private IDialogManager? _dialogManager;

    public event EventHandler? OnAllResolved;

    public event EventHandler? OnAgeGateVerified;

    /// <summary>Raised when a dialog that the player cannot skip could not be shown.</summary>
    public event Action? OnMandatoryDialogFailed;

    public bool IsAllResolved { get; private set; }

    public bool IsAgeGateVerified { get; private set; }

    /// <summary>
    /// Whether a dialog is waiting for the player. Also true while an account is being deleted at the age gate, because the dialog opens
    /// again if the deletion fails.
    /// </summary>
    public bool IsWaitingForPlayer =>
        _dialogManager?.HasPendingDialog == true || (_dialogManager?.Current is LoadingDialog && IsGameBlocked);

    /// <summary>
    /// Whether the player cannot play yet, for example because a mandatory dialog is unfinished. Errors do not unblock the game.
    /// </summary>
    public bool IsGameBlocked
    {
        get
        {
            if (_adapters.Count == 0 || PrivacySettings.IsDeletionPending)
            {
                return true;
            }

            return _adapters.Values
                .OfType<IMandatoryDialogAdapter>()
                .Any(static adapter => !adapter.IsDisabled && adapter.ShouldInteractOnBoot());
        }
    }

    private IPrivacySettingsAdapter PrivacySettings => (IPrivacySettingsAdapter)_adapters[typeof(IPrivacySettingsAdapter)];

    public void SetServiceProvider(ComplianceServiceInternalProvider provider) => _provider = provider;

    /// <exception cref="VXException">A service or a setting is missing.</exception>
    public void Initialize()
    {
        if (_provider == null)
        {
            throw VXExceptionHelper.CreateException(
                VXCoreErrors.ParametersNullOrCannotBeValidated, GetType(), [nameof(ComplianceServiceInternal)]);
        }

        _provider.Validate();
        _analyticsBinding = ComplianceFactory.CreateAnalyticsBinding(_provider.Analytics);
        _platformLayer = ComplianceFactory.CreatePlatformLayer();
        _platformLayer.Initialize(_provider.Context!);
        _localization = ComplianceFactory.CreateLocalization(_provider, _platformLayer);
        _localization.Initialize(ReadSetting<ILocalizationNotifier?>(Settings.KeyBridgeLocalization));
        GetOrCreateDialogManager();
        InitializeRest();
        CreateAdapters();
        Run();
    }

    public ILocalization? GetLocalization() => _localization;

    private void InitializeRest()
    {
        if (!_provider.Context!.TryGet<string>(Settings.Name, Settings.KeyVApiAppSecret, out var secret, out var reason))
        {
            _logger.Error(reason);
            throw VXExceptionHelper.CreateException(
                VXCoreErrors.ServiceParametersAreNotSetInContext, GetType(), [nameof(ComplianceServiceInternal)]);
        }

        _rest = ComplianceFactory.CreateRestInternal(secret, _platformLayer);
        _rest.SetDefaultUserId(_provider.User.GetUserId());
        _rest.SetDefaultQid(Qid);

        // The service may start again after a failure, so the listener must not be added twice.
        _provider.Persistency.RemoveListener(QidConstants.PersistencyQidKey, HandleQidChange);
        _provider.Persistency.AddListener(QidConstants.PersistencyQidKey, HandleQidChange);
    }

    private void CreateAdapters()
    {
        var gateParameters = ReadSetting<UKAADCGateParameters>(Settings.KeyAgeGateParameters) ?? UKAADCGateParameters.CreateDefault();
        _adapters.Clear();

        // The adapters run in this order, and so do their dialogs.
        _adapters[typeof(IPallixAdapter)] = ComplianceFactory.CreatePallixAdapter();
        _adapters[typeof(ITOSAdapter)] = ComplianceFactory.CreateTOSAdapter();
        _adapters[typeof(IVPPAAdapter)] = ComplianceFactory.CreateVPPAAdapter();
        _adapters[typeof(IUKAADCAdapter)] = ComplianceFactory.CreateUKAADCAdapter(gateParameters);
        _adapters[typeof(IUKAADCAdapterLegacy)] = ComplianceFactory.CreateUKAADCAdapterLegacy();
        _adapters[typeof(IGDPRAdapter)] = ComplianceFactory.CreateGDPRAdapter();
        _adapters[typeof(ICCPAAdapter)] = ComplianceFactory.CreateCCPAAdapter();
        _adapters[typeof(IPrivacySettingsAdapter)] = ComplianceFactory.CreatePrivacySettingsAdapter(deleteDataCallback);
        _adapters[typeof(INoticeAdapter)] = ComplianceFactory.CreatePolicyChangeAdapter(_localization);
        DisableIfConfigured<IUKAADCAdapterLegacy>(Settings.KeyUKAADCDisabled);
        DisableIfConfigured<IGDPRAdapter>(Settings.KeyGDPRDisabled);
        DisableIfConfigured<ICCPAAdapter>(Settings.KeyCCPADisabled);
        DisableIfConfigured<IVPPAAdapter>(Settings.KeyVPPADisabled);
    }

    private void DisableIfConfigured<T>(string key)
    {
        if (ReadSetting<bool>(key) && GetAdapter(typeof(T)) is ComplianceAdapterAbstract adapter)
        {
            _logger.Warn($"Disabling the '{typeof(T).Name}' the adapter...");
            adapter.SetDisabled(isDisabled: true);
        }
    }

    /// <summary>Returns a game setting, or the default value if the setting is missing.</summary>
    private T? ReadSetting<T>(string key)
    {
        if (!_provider.Context!.TryGet<T>(Settings.Name, key, out var value, out var reason))
        {
            _logger.Warn(reason);
        }

        return value;
    }
}
