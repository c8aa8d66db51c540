using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Compliance.UI;
using Vrelworks.Framework.Services.Qdk;
using Settings = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Runs the adapters of all policies in their order, and tells when the player's age is verified and when nothing is left to ask. It waits for
/// the player without limit, for machines only as long as a start has time. Main thread only.
/// </summary>
internal sealed partial class ComplianceServiceInternal(ComplianceServiceConsts.DeleteDataFromDevice? deleteDataCallback)
    : IComplianceServiceInternal
{
    private readonly Logger _logger = Logger.Factory.Create<ComplianceServiceInternal>();

    /// <summary>By their interfaces, in the order in which they run.</summary>
    private readonly OrderedDictionary<Type, IComplianceAdapter> _adapters = [];
    private ComplianceServiceInternalProvider _provider = null!;
    private IAnalyticsBinding _analyticsBinding = null!;
    private IPlatformLayer _platformLayer = null!;
    private ILocalization _localization = null!;
    private IComplianceRestInternal _rest = null!;

    /// <summary>None between the start and the next time that the player opens something.</summary>
    private IDialogManager? _dialogManager;

    public event EventHandler? OnAllResolved;

    public event EventHandler? OnAgeGateVerified;

    /// <summary>Raised when a question that nobody may pass cannot be put.</summary>
    public event Action? OnQuestionFailed;

    public bool IsAllResolved { get; private set; }

    public bool IsAgeGateVerified { get; private set; }

    /// <summary>Who waits at a gate for the end of his account will be asked again if it fails.</summary>
    public bool IsWaitingForPlayer => _dialogManager?.IsAsking == true || (_dialogManager?.Current is LoadingDialog && IsGateClosed);

    /// <summary>Whether the player must not play yet, whatever else fails.</summary>
    public bool IsGateClosed =>
        _adapters.Count == 0 || PrivacySettings.IsDeletionOpen || _adapters.Values.OfType<IGateAdapter>().Any(static gate => !gate.IsDisabled && gate.ShouldInteractOnBoot());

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
        _localization.Initialize(Read<ILocalizationNotifier?>(Settings.KeyBridgeLocalization));
        EnsureDialogManager();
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
        _provider.Persistency.RemoveListener(QidConstants.PersistencyQidKey, HandleQidChange);
        _provider.Persistency.AddListener(QidConstants.PersistencyQidKey, HandleQidChange);
    }

    private void CreateAdapters()
    {
        var gateParameters = Read<UKAADCGateParameters>(Settings.KeyAgeGateParameters) ?? UKAADCGateParameters.CreateDefault();
        _adapters.Clear();
        _adapters[typeof(IPallixAdapter)] = ComplianceFactory.CreatePallixAdapter();
        _adapters[typeof(ITOSAdapter)] = ComplianceFactory.CreateTOSAdapter();
        _adapters[typeof(IVPPAAdapter)] = ComplianceFactory.CreateVPPAAdapter();
        _adapters[typeof(IUKAADCAdapter)] = ComplianceFactory.CreateUKAADCAdapter(gateParameters);
        _adapters[typeof(IUKAADCAdapterLegacy)] = ComplianceFactory.CreateUKAADCAdapterLegacy();
        _adapters[typeof(IGDPRAdapter)] = ComplianceFactory.CreateGDPRAdapter();
        _adapters[typeof(ICCPAAdapter)] = ComplianceFactory.CreateCCPAAdapter();
        _adapters[typeof(IPrivacySettingsAdapter)] = ComplianceFactory.CreatePrivacySettingsAdapter(deleteDataCallback);
        _adapters[typeof(INoticeAdapter)] = ComplianceFactory.CreatePolicyChangeAdapter(_localization);
        DisableIf<IUKAADCAdapterLegacy>(Settings.KeyUKAADCDisabled);
        DisableIf<IGDPRAdapter>(Settings.KeyGDPRDisabled);
        DisableIf<ICCPAAdapter>(Settings.KeyCCPADisabled);
        DisableIf<IVPPAAdapter>(Settings.KeyVPPADisabled);
    }

    private void DisableIf<T>(string key)
    {
        if (Read<bool>(key) && GetAdapter(typeof(T)) is ComplianceAdapterAbstract adapter)
        {
            _logger.Warn($"Disabling the '{typeof(T).Name}' the adapter...");
            adapter.SetDisabled(true);
        }
    }

    /// <summary>A setting of the game; the default without one.</summary>
    private T? Read<T>(string key)
    {
        if (!_provider.Context!.TryGet<T>(Settings.Name, key, out var value, out var reason))
        {
            _logger.Warn(reason);
        }

        return value;
    }
}
