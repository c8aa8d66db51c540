/*
 * Drives the consent platform's SDK behind ICMPAdapter and translates its answers into the game's
 * feature list. SetPersistencyService has to come first, since the initialization timeout and the
 * storing of collected consent use that service. TrySetOptions comes next, because Initialize
 * passes on the settings as they are at that moment. Consents then reach listeners through
 * DoUpdate, either straight after initialization if the player need not be asked, or after a
 * consent screen closes. TryGetConsent reads them on demand through the same mapping.
 */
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

/// <summary>
/// Asks the player for consent through the Usercentrics platform, and maps the platform's service IDs to <see cref="CMPFeatures"/>.
/// </summary>
public sealed class UsercentricsAdapter : ICMPAdapter
{
    private readonly Logger _logger = Logger.Factory.Create<UsercentricsAdapter>();
    /// <summary>
    /// These defaults stay in force until TrySetOptions succeeds with a configured context.
    /// </summary>
    private ConsentPlatformSettings _settings = new(
        Defaults.QuenzaSettingId, Defaults.QuenzaRulesetId, Defaults.QuenzaAndroidStatusBarColor);
    private IReadOnlyList<(CMPFeatures Feature, string TemplateId)> _featureTemplateIdMap = Defaults.QuenzaFeatureTemplateIdMap;
    /// <summary>
    /// Null until the platform first reports ready. Closing a consent screen does not refresh it,
    /// so ShouldCollectConsent keeps the answer from the latest initialization.
    /// </summary>
    private ConsentReadyStatus? _readyStatus;
    private IPersistencyService? _persistencyService;

    public event EventHandler<UpdateFeaturesEventArgs>? OnUpdateFeaturesAvailability;

    public event EventHandler<TCStringEventArgs>? OnTCString;

    public event EventHandler<bool>? OnInitialized;

    public bool Supports => true;

    public bool ShouldCollectConsent => _readyStatus is { ShouldCollectConsent: true };

    /// <summary>
    /// Reads the stored flag, so the answer survives a restart, unlike ShouldCollectConsent, which
    /// needs a ready response in this session.
    /// </summary>
    public bool IsConsentCollected => _persistencyService!.GetBool(Consts.PersistencyConsentCollected, false);

    public bool IsInitialized { get; private set; }

    private static IConsentPlatform ConsentPlatform => PlatformServices.ConsentPlatform;

    public static USNetworkMode GetNetworkMode() => Defaults.NetworkMode;

    public void SetPersistencyService(IPersistencyService? persistencyService)
    {
        ArgumentNullException.ThrowIfNull(persistencyService);
        _persistencyService = persistencyService;
    }

    /// <summary>
    /// Reads all four values into locals and assigns the fields at the end, so an invalid value
    /// leaves the previous settings and map untouched. A missing context counts as success and
    /// changes nothing.
    /// </summary>
    public bool TrySetOptions(Settings context, out string? errorMessage)
    {
        if (!context.HasContext(Keys.Name))
        {
            _logger.Debug("No Context data provided therefore Quenza Defaults will be used for Usercentrics.");
            errorMessage = null;
            return true;
        }

        if (!TryReadSetting(
            context, Keys.KeyUsercentricsSettingsId, "Setting Id", Defaults.QuenzaSettingId, out var settingsId, out errorMessage))
        {
            return false;
        }

        if (!TryReadSetting(
            context, Keys.KeyUsercentricsRulesetId, "Ruleset Id", Defaults.QuenzaRulesetId, out var rulesetId, out errorMessage))
        {
            return false;
        }

        if (!TryReadFeatureTemplateIdMap(context, out var featureTemplateIdMap, out errorMessage))
        {
            return false;
        }

        if (!TryReadSetting(
            context,
            Keys.KeyUsercentricsAndroidStatusBarColor,
            "Android Status Bar Color",
            Defaults.QuenzaAndroidStatusBarColor,
            out var statusBarColor,
            out errorMessage))
        {
            return false;
        }

        _settings = new ConsentPlatformSettings(settingsId!, rulesetId, statusBarColor);
        _featureTemplateIdMap = featureTemplateIdMap;
        return true;
    }

    public bool TryGetConsent(out FeatureAvailabilityData data)
    {
        data = default;
        if (!IsReady())
        {
            return false;
        }

        // A null list is reported as failure, so that callers don't mistake it for a player
        // without any consents.
        if (ConsentPlatform.GetConsents() is not { } consents)
        {
            _logger.Warn("GetConsents on Usercentrics returned a null object.");
            return false;
        }

        data = GetFeatureAvailabilityData(consents);
        return true;
    }

    /// <summary>Initializes the consent platform. Fails after a timeout, but a later response still updates the consents.</summary>
    public void Initialize(Action<bool>? onComplete)
    {
        // Shared by the local functions below and separate for each call. The ready response, the
        // error, the timeout and the exception handler compete, and the first to reach Complete
        // decides the reported result.
        var isCompleted = false;
        _logger.Debug("Initializing Usercentrics Adapter (SettingId={0}, NetworkMode={1})", _settings.SettingsId, GetNetworkMode());
        try
        {
            ConsentPlatform.Initialize(_settings, HandleReady, HandleError);
        }
        catch (Exception e)
        {
            _logger.Error("An exception raised from Usercentrics SDK while the initialization: {0}", e.Message, e);
            Complete(isSuccess: false);
            return;
        }

        // Started after the platform call has returned. If the platform has already answered by
        // then, the timeout finds isCompleted set and does nothing.
        SafeInvoker.FireAndForget(FailAfterTimeout());

        void HandleReady(ConsentReadyStatus status)
        {
            // Has to be stored before DoUpdate, which reads ShouldCollectConsent from it.
            _readyStatus = status;
            _logger.Debug("Usercentrics initialization success. ShouldCollectConsent={0}", status.ShouldCollectConsent);
            // If the player still has to be asked, these consents are not published; ShowScreen
            // publishes the real choice once the screen closes.
            if (!status.ShouldCollectConsent)
            {
                DoUpdate(status.Consents);
            }

            // Set before Complete so that callbacks can already use the platform. Example: the
            // timeout reports false, then the platform answers; the consents and this property are
            // still updated, but Complete returns early and the caller hears nothing more.
            IsInitialized = true;
            Complete(isSuccess: true);
        }

        void HandleError(string error)
        {
            _logger.Error("Usercentrics Initialization has failed with error={0}", error);
            Complete(isSuccess: false);
        }

        async Task FailAfterTimeout()
        {
            // The wait is told whether consent data from an earlier run is stored.
            await VXApp.WaitForServerTimeout(_persistencyService!.HasKey(Consts.PersistencyFeaturesData));
            if (!isCompleted)
            {
                HandleError("no response in time");
            }
        }

        void Complete(bool isSuccess)
        {
            if (isCompleted)
            {
                return;
            }

            // Set before the callbacks run, so an exception from onComplete that travels back
            // through the platform call into the catch block above cannot cause a second report.
            isCompleted = true;
            try
            {
                onComplete?.Invoke(isSuccess);
            }
            finally
            {
                // In a finally block so that subscribers of the event are notified even if
                // onComplete throws.
                OnInitialized?.Invoke(this, isSuccess);
            }
        }
    }

    public void ShowConsentDialog(Action? onDismiss, Action? onFailToShow) =>
        ShowScreen(ConsentPlatform.ShowFirstLayer, onDismiss, onFailToShow);

    public void ShowSettingsDialog(Action? onDismiss, Action? onFailToShow) =>
        ShowScreen(ConsentPlatform.ShowSecondLayer, onDismiss, onFailToShow);

    /// <summary>
    /// Reports null both when the platform is not ready and when its TCF string is empty. For a
    /// real string, the event is raised before the caller's callback.
    /// </summary>
    public void GetTCFString(Action<string?> onReceived)
    {
        if (!IsReady())
        {
            onReceived(null);
            return;
        }

        ConsentPlatform.GetTCFData(data =>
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

    /// <summary>Deletes the consent platform's data about the player, even if the player does not need to be asked for consent.</summary>
    public void DeleteAll()
    {
        _logger.Warn("Resetting all data for Usercentrics!");
        try
        {
            // Skips the IsReady check on purpose, so deletion is attempted even without
            // initialization. Both callbacks are empty, so the outcome is not reported to the
            // caller.
            ConsentPlatform.ClearUserSession(onReady: static _ => { }, onError: static _ => { });
        }
        catch (Exception e)
        {
            _logger.Error("Error occurred while clearing the user session: {0}", e.Message, e);
        }
    }

    /// <summary>
    /// The default applies only if the key is absent. A key that is present but cannot be read
    /// returns false with the error from the context, which makes TrySetOptions fail.
    /// </summary>
    private bool TryReadSetting(
        Settings context, string key, string settingName, string? defaultValue, out string? value, out string? errorMessage)
    {
        if (context.ContainsData(Keys.Name, key))
        {
            return context.TryGet(Keys.Name, key, out value, out errorMessage);
        }

        LogDefaultUsed(settingName);
        value = defaultValue;
        errorMessage = null;
        return true;
    }

    private bool TryReadFeatureTemplateIdMap(
        Settings context, out IReadOnlyList<(CMPFeatures Feature, string TemplateId)> map, out string? errorMessage)
    {
        const string Key = Keys.KeyUsercentricsFeatureTemplateIdMap;
        if (!context.ContainsData(Keys.Name, Key))
        {
            LogDefaultUsed("Feature Template Id Map");
            map = Defaults.QuenzaFeatureTemplateIdMap;
            errorMessage = null;
            return true;
        }

        // The stored object must be an array of exactly this tuple type; a list or dictionary with
        // the same content is rejected.
        if (context.GetData(Keys.Name, Key) is not (CMPFeatures Feature, string TemplateId)[] configuredMap)
        {
            map = Defaults.QuenzaFeatureTemplateIdMap;
            errorMessage = $"Context '{Keys.Name}' of '{Key}' data is not valid.";
            return false;
        }

        map = configuredMap;
        // One bad pair rejects the whole map. The out parameter already holds that map, but
        // TrySetOptions drops it when this returns false.
        if (configuredMap.Length == 0
            || configuredMap.Any(static pair => pair.Feature == CMPFeatures.Unknown || string.IsNullOrEmpty(pair.TemplateId)))
        {
            errorMessage = $"Context '{Keys.Name}' of '{Key}' data cannot be empty or empty template id or Unknown feature as map key.";
            return false;
        }

        errorMessage = null;
        return true;
    }

    private void LogDefaultUsed(string name) =>
        _logger.Debug("No Setting data provided by Context therefore Quenza {0} will be used for Usercentrics.", name);

    private bool IsReady()
    {
        if (!ConsentPlatform.IsInitialized)
        {
            _logger.Warn("Usercentrics is not ready yet.");
        }

        return ConsentPlatform.IsInitialized;
    }

    /// <summary>
    /// Takes the platform's show method as a parameter, so both screens share the ready check and
    /// the handling of the response. Consents are published before onDismiss, so the caller
    /// continues with listeners already informed.
    /// </summary>
    private void ShowScreen(Action<Action<ConsentResponse>> showScreen, Action? onDismiss, Action? onFailToShow)
    {
        if (!IsReady())
        {
            onFailToShow?.Invoke();
            return;
        }

        showScreen(response =>
        {
            DoUpdate(response.Consents);
            onDismiss?.Invoke();
        });
    }

    /// <summary>Raises <see cref="OnUpdateFeaturesAvailability"/> with the player's consents, which may have changed.</summary>
    private void DoUpdate(IReadOnlyList<ServiceConsent> consents)
    {
        var availability = GetFeatureAvailabilityData(consents);
        _logger.Debug("Update Consent received: {0}", availability);
        // Initialization calls DoUpdate only when no consent is needed, so this flag is written
        // only after a screen closes. It is saved before the event, so handlers already see
        // IsConsentCollected as true.
        if (ShouldCollectConsent)
        {
            _persistencyService!.SetBool(Consts.PersistencyConsentCollected, true, flush: true);
        }

        SafeInvoker.Raise(OnUpdateFeaturesAvailability, this, new UpdateFeaturesEventArgs(availability));
    }

    private FeatureAvailabilityData GetFeatureAvailabilityData(IReadOnlyList<ServiceConsent> consents) => new(
    [
        .. consents.Select(consent =>
            new FeatureData(FindFeature(consent), consent.Status, consent.IsEssential, consent.TemplateId, consent.DataProcessor)),
    ]);

    /// <summary>
    /// Returns the first pair whose ID matches exactly, including case. An unmapped service is
    /// logged and kept in the list as Unknown, so its consent still reaches listeners with the
    /// platform's ID and name.
    /// </summary>
    private CMPFeatures FindFeature(ServiceConsent consent)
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
