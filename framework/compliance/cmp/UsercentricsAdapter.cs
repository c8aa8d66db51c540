using Nexo;
using Outside;
using Outside.Consent;
using Vrelworks.Framework.Core.App;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;
using Consts = Vrelworks.Framework.Services.Compliance.CMPServiceConsts;
using Defaults = Vrelworks.Framework.Services.Compliance.CMPServiceConsts.Usercentrics;
using Keys = Vrelworks.Framework.Services.Compliance.CMPServiceConsts.Context;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Lets the consent platform of this device ask the player, and translates its services into our features.</summary>
public sealed class UsercentricsAdapter : ICMPAdapter
{
    private readonly Logger _logger = Logger.Factory.Create<UsercentricsAdapter>();
    private ConsentPlatformSettings _settings = new(Defaults.QuenzaSettingId, Defaults.QuenzaRulesetId, Defaults.QuenzaAndroidStatusBarColor);
    private IReadOnlyList<(CMPFeatures Feature, string TemplateId)> _featureTemplateIdMap = Defaults.QuenzaFeatureTemplateIdMap;
    private ConsentReadyStatus? _readyStatus;
    private IPersistencyService? _persistencyService;

    public event EventHandler<UpdateFeaturesEventArgs>? OnUpdateFeaturesAvailability;

    public event EventHandler<TCStringEventArgs>? OnTCString;

    public event EventHandler<bool>? OnInitialized;

    public bool Supports => true;

    public bool ShouldCollectConsent => _readyStatus is { ShouldCollectConsent: true };

    public bool IsConsentCollected => _persistencyService!.GetBool(Consts.PersistencyConsentCollected, false);

    public bool IsInitialized { get; private set; }

    private static IConsentPlatform Platform => PlatformServices.ConsentPlatform;

    public static USNetworkMode GetNetworkMode() => Defaults.NetworkMode;

    public void SetPersistencyService(IPersistencyService? persistencyService)
    {
        ArgumentNullException.ThrowIfNull(persistencyService);
        _persistencyService = persistencyService;
    }

    public bool TrySetOptions(Settings context, out string? errorMessage)
    {
        if (!context.HasContext(Keys.Name))
        {
            _logger.Debug("No Context data provided therefore Quenza Defaults will be used for Usercentrics.");
            errorMessage = null;
            return true;
        }

        if (!TryRead(context, Keys.KeyUsercentricsSettingsId, "Setting Id", Defaults.QuenzaSettingId, out var settingId, out errorMessage)
            || !TryRead(context, Keys.KeyUsercentricsRulesetId, "Ruleset Id", Defaults.QuenzaRulesetId, out var rulesetId, out errorMessage)
            || !TryReadMap(context, out var map, out errorMessage)
            || !TryRead(
                context,
                Keys.KeyUsercentricsAndroidStatusBarColor,
                "Android Status Bar Color",
                Defaults.QuenzaAndroidStatusBarColor,
                out var color,
                out errorMessage))
        {
            return false;
        }

        _settings = new ConsentPlatformSettings(settingId!, rulesetId, color);
        _featureTemplateIdMap = map;
        return true;
    }

    public bool TryGetConsent(out FeatureAvailabilityData data)
    {
        data = default;
        if (!IsReady())
        {
            return false;
        }

        if (Platform.GetConsents() is not { } consents)
        {
            _logger.Warn("GetConsents on Usercentrics returned a null object.");
            return false;
        }

        data = GetFeatureAvailabilityData(consents);
        return true;
    }

    /// <summary>A platform that does not answer within the time that servers have counts as failed. A later answer is only kept.</summary>
    public void Initialize(Action<bool>? onComplete)
    {
        var hasEnded = false;
        _logger.Debug("Initializing Usercentrics Adapter (SettingId={0}, NetworkMode={1})", _settings.SettingsId, GetNetworkMode());
        try
        {
            Platform.Initialize(_settings, HandleReady, HandleError);
        }
        catch (Exception e)
        {
            _logger.Error("An exception raised from Usercentrics SDK while the initialization: {0}", e.Message, e);
            End(false);
            return;
        }

        Guard.FireAndForget(EndInTime());

        void HandleReady(ConsentReadyStatus status)
        {
            _readyStatus = status;
            _logger.Debug("Usercentrics initialization success. ShouldCollectConsent={0}", status.ShouldCollectConsent);
            if (!status.ShouldCollectConsent)
            {
                DoUpdate(status.Consents);
            }

            IsInitialized = true;
            End(true);
        }

        void HandleError(string error)
        {
            _logger.Error("Usercentrics Initialization has failed with error={0}", error);
            End(false);
        }

        async Task EndInTime()
        {
            await VXApp.WhenServersHadTime(_persistencyService!.HasKey(Consts.PersistencyFeaturesData));
            if (!hasEnded)
            {
                HandleError("no answer in time");
            }
        }

        void End(bool isSuccess)
        {
            if (hasEnded)
            {
                return;
            }

            hasEnded = true;
            try
            {
                onComplete?.Invoke(isSuccess);
            }
            finally
            {
                OnInitialized?.Invoke(this, isSuccess);
            }
        }
    }

    public void ShowConsentDialog(Action? onDismiss, Action? onFailToShow) => Show(Platform.ShowFirstLayer, onDismiss, onFailToShow);

    public void ShowSettingsDialog(Action? onDismiss, Action? onFailToShow) => Show(Platform.ShowSecondLayer, onDismiss, onFailToShow);

    public void GetTCFString(Action<string?> onReceived)
    {
        if (!IsReady())
        {
            onReceived(null);
            return;
        }

        Platform.GetTCFData(data =>
        {
            if (data.TCString.Length == 0)
            {
                _logger.Debug("TCF Data is null.");
                onReceived(null);
                return;
            }

            _logger.Debug("TCF String received: {0}", data.TCString);
            OnTCString?.Invoke(this, new TCStringEventArgs(data.TCString));
            onReceived(data.TCString);
        });
    }

    /// <summary>Deletes what the platform keeps of the player, also of one whom it does not have to ask in this run.</summary>
    public void DeleteAll()
    {
        _logger.Warn("Resetting all data for Usercentrics!");
        try
        {
            Platform.ClearUserSession(static _ => { }, static _ => { });
        }
        catch (Exception e)
        {
            _logger.Error("Error occurred while clearing the user session: {0}", e.Message, e);
        }
    }

    private bool TryRead(Settings context, string key, string name, string? standard, out string? value, out string? errorMessage)
    {
        if (context.ContainsData(Keys.Name, key))
        {
            return context.TryGet(Keys.Name, key, out value, out errorMessage);
        }

        LogDefault(name);
        (value, errorMessage) = (standard, null);
        return true;
    }

    private bool TryReadMap(Settings context, out IReadOnlyList<(CMPFeatures Feature, string TemplateId)> map, out string? errorMessage)
    {
        const string Key = Keys.KeyUsercentricsFeatureTemplateIdMap;
        (map, errorMessage) = (Defaults.QuenzaFeatureTemplateIdMap, null);
        if (!context.ContainsData(Keys.Name, Key))
        {
            LogDefault("Feature Template Id Map");
            return true;
        }

        if (context.GetData(Keys.Name, Key) is not (CMPFeatures Feature, string TemplateId)[] pairs)
        {
            errorMessage = $"Context '{Keys.Name}' of '{Key}' data is not valid.";
        }
        else if (pairs.Length == 0 || pairs.Any(static pair => pair.Feature == CMPFeatures.Unknown || string.IsNullOrEmpty(pair.TemplateId)))
        {
            errorMessage = $"Context '{Keys.Name}' of '{Key}' data cannot be empty or empty template id or Unknown feature as map key.";
        }
        else
        {
            map = pairs;
        }

        return errorMessage == null;
    }

    private void LogDefault(string name) =>
        _logger.Debug("No Setting data provided by Context therefore Quenza {0} will be used for Usercentrics.", name);

    private bool IsReady()
    {
        if (!Platform.IsInitialized)
        {
            _logger.Warn("Usercentrics is not ready yet.");
        }

        return Platform.IsInitialized;
    }

    private void Show(Action<Action<ConsentResponse>> show, Action? onDismiss, Action? onFailToShow)
    {
        if (!IsReady())
        {
            onFailToShow?.Invoke();
            return;
        }

        show(response =>
        {
            DoUpdate(response.Consents);
            onDismiss?.Invoke();
        });
    }

    private void DoUpdate(IReadOnlyList<ServiceConsent> consents)
    {
        var availability = GetFeatureAvailabilityData(consents);
        _logger.Debug("Update Consent received: {0}", availability);
        if (ShouldCollectConsent)
        {
            _persistencyService!.SetBool(Consts.PersistencyConsentCollected, true, flush: true);
        }

        OnUpdateFeaturesAvailability?.Invoke(this, new UpdateFeaturesEventArgs(availability));
    }

    private FeatureAvailabilityData GetFeatureAvailabilityData(IReadOnlyList<ServiceConsent> consents) => new(
    [
        .. consents.Select(consent =>
            new FeatureData(FeatureOf(consent), consent.Status, consent.IsEssential, consent.TemplateId, consent.DataProcessor)),
    ]);

    private CMPFeatures FeatureOf(ServiceConsent consent)
    {
        foreach (var (feature, templateId) in _featureTemplateIdMap)
        {
            if (templateId == consent.TemplateId)
            {
                return feature;
            }
        }

        _logger.Error(
            $"Usercentrics Template Id '{consent.TemplateId}' '{consent.DataProcessor}' is not mapped trough the Context. Please fix this ASAP.");
        return CMPFeatures.Unknown;
    }
}
