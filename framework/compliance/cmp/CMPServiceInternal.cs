/*
 * Sits between the game and a consent platform adapter, adding storage, shared initialization and
 * retries to the adapter's calls. SetContext and SetPersistencyService come first, then Validate,
 * then Initialize. When the adapter reports new features, they are written to storage, and
 * GetFeatureAvailabilityData falls back to that copy while the adapter has no consent to give. The
 * TCF string is cached in a similar way whenever a request returns one.
 */
using Newtonsoft.Json;
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;
using Consts = Vrelworks.Framework.Services.Compliance.CMPServiceConsts;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Connects the game to one consent platform. Stores the latest consents, for use at startup until the platform has responded.
/// </summary>
public sealed class CMPServiceInternal : ICMPServiceInternal
{
    private readonly Logger _logger = Logger.Factory.Create<CMPServiceInternal>();
    private readonly ICMPAdapter _adapter;
    private IPersistencyService? _persistencyService;
    private Settings? _context;
    /// <summary>
    /// Callers waiting for the running initialization, combined into one delegate. Null when there
    /// are none.
    /// </summary>
    private Action<bool>? _initializationCallbacks;
    private bool _isInitializing;

    public CMPServiceInternal()
        : this(SunsetActivation.IsPhase2 ? new MockAdapter() : new UsercentricsAdapter())
    {
    }

    public CMPServiceInternal(ICMPAdapter adapter)
    {
        _adapter = adapter;
        // Subscribed in the constructor, ahead of handlers added through this class, so with an
        // ordinary event the data is already stored when they run.
        _adapter.OnUpdateFeaturesAvailability += StoreFeatures;
    }

    public event EventHandler<UpdateFeaturesEventArgs>? OnUpdateFeaturesAvailability
    {
        add => _adapter.OnUpdateFeaturesAvailability += value;
        remove => _adapter.OnUpdateFeaturesAvailability -= value;
    }

    public event EventHandler<TCStringEventArgs>? OnTCString
    {
        add => _adapter.OnTCString += value;
        remove => _adapter.OnTCString -= value;
    }

    public event EventHandler<bool>? OnInitialized
    {
        add => _adapter.OnInitialized += value;
        remove => _adapter.OnInitialized -= value;
    }

    public bool Supports => _adapter.Supports;

    public bool ShouldCollectConsent => _adapter.ShouldCollectConsent;

    /// <summary>
    /// This class only reads the flag. It counts as false until something has been stored.
    /// </summary>
    public bool IsConsentCollected => _persistencyService!.GetBool(Consts.PersistencyConsentCollected, false);

    public bool IsInitialized => _adapter.IsInitialized;

    public void SetContext(Settings context) => _context = context;

    public void SetPersistencyService(IPersistencyService? persistencyService)
    {
        // Null is accepted here and rejected only by Validate. The adapter gets the same service,
        // so both work on the same storage.
        _persistencyService = persistencyService;
        _adapter.SetPersistencyService(persistencyService);
    }

    /// <summary>Throws an exception if the settings are invalid or the persistency service is missing.</summary>
    public void Validate()
    {
        // Also hands the settings to the adapter, so SetContext has to be called before this.
        var isValid = _adapter.TrySetOptions(_context!, out var errorMessage);
        if (!isValid)
        {
            _logger.Error("Cannot validate CMP Adapter: {0}", errorMessage);
        }

        // Only rejected settings are logged above. A missing persistency service shows up through
        // the exception alone.
        if (!isValid || _persistencyService == null)
        {
            throw VXExceptionHelper.CreateException(VXCoreErrors.ParametersNullOrCannotBeValidated, nameof(CMPServiceInternal));
        }
    }

    public void Initialize(Action<bool>? onComplete)
    {
        if (_adapter.IsInitialized)
        {
            _logger.Debug("CMP Adapter is initialized already.");
            onComplete?.Invoke(true);
            return;
        }

        // Calls made while initialization is running only join the queue. If two callers arrive
        // before the adapter answers, it is initialized once and both get the same result. Adding
        // a null callback changes nothing.
        _initializationCallbacks += onComplete;
        if (_isInitializing)
        {
            return;
        }

        // Set before the call because the adapter may answer immediately. Set afterwards, it would
        // stay true and later calls would wait for an answer that had already come.
        _isInitializing = true;
        _adapter.Initialize(isSuccess =>
        {
            // The state is cleared before the callbacks run, so a callback can call Initialize
            // again after a failure and start a new attempt. Otherwise its request would join the
            // old queue and be lost.
            var callbacks = _initializationCallbacks;
            _initializationCallbacks = null;
            _isInitializing = false;
            callbacks?.Invoke(isSuccess);
        });
    }

    public void ShowConsentDialog(Action? onDismiss, Action? onFailToShow) => _adapter.ShowConsentDialog(onDismiss, onFailToShow);

    public void ShowSettingsDialog(Action? onDismiss, Action? onFailToShow) => _adapter.ShowSettingsDialog(onDismiss, onFailToShow);

    public void GetTCFString(Action<string?> onReceived)
    {
        _adapter.GetTCFString(tcfString =>
        {
            // An empty answer does not overwrite the cached string, but the caller still receives
            // it.
            if (!string.IsNullOrEmpty(tcfString))
            {
                _persistencyService!.SetString(Consts.PersistencyTCFStringCache, tcfString, flush: true);
            }

            onReceived(tcfString);
        });
    }

    public string? GetTCFStringCache() => _persistencyService!.GetString(Consts.PersistencyTCFStringCache, null);

    public void CheckTCFStringExists(Action<bool> onComplete, bool allowRetryOnce)
    {
        if (!Supports)
        {
            onComplete(false);
            return;
        }

        // A cached string is enough for a positive answer, so the platform is not asked again.
        if (!string.IsNullOrEmpty(GetTCFStringCache()))
        {
            onComplete(true);
            return;
        }

        // GetTCFString caches the string before this callback runs, so after one success later
        // checks are answered from the cache.
        GetTCFString(tcfString =>
        {
            if (!string.IsNullOrEmpty(tcfString))
            {
                _logger.Debug("TCF String received: {0}", tcfString);
                onComplete(true);
                return;
            }

            _logger.Error("Cannot get TCF String. AllowRetry={0}", allowRetryOnce);
            // Without a retry the caller gets its answer here. Otherwise the task below takes over
            // onComplete, and this method does not call it.
            if (!allowRetryOnce)
            {
                onComplete(false);
                return;
            }

            _logger.Debug("Retrying to get TCF string via late running task.");

            // Despite the name of the parameter, the task tries several times.
            FrameControlledTaskManager.GlobalInstance.Push(
                new TCFStringRetryTask(this, onComplete, Consts.MaxTCFStringRetryCount), nameof(CheckTCFStringExists));
        });
    }

    public void DeleteAll() => _adapter.DeleteAll();

    public FeatureAvailabilityData? GetFeatureAvailabilityData()
    {
        if (SunsetActivation.IsPhase2)
        {
            return null;
        }

        // The adapter's current consents take precedence. The stored copy is used only when it has
        // none, and the result is null if that is missing or unreadable too.
        return _adapter.TryGetConsent(out var currentFeatures) ? currentFeatures : ReadStoredFeatures();
    }

    /// <returns>Whether the callback was called immediately.</returns>
    public bool WhenInitialized(Action<bool> callback)
    {
        if (IsInitialized)
        {
            callback(true);
            return true;
        }

        // Waits for one result only. The handler removes itself before it calls back, so later
        // results do not reach this callback. A failure also ends the wait and is passed on as
        // false.
        OnInitialized += HandleInitialized;
        return false;

        void HandleInitialized(object? sender, bool isSuccess)
        {
            OnInitialized -= HandleInitialized;
            callback(isSuccess);
        }
    }

    /// <summary>
    /// Replaces the whole stored copy on each update and flushes it at once, so the next start can
    /// read it.
    /// </summary>
    private void StoreFeatures(object? sender, UpdateFeaturesEventArgs args) =>
        _persistencyService!.SetString(Consts.PersistencyFeaturesData, JsonConvert.SerializeObject(args.Availability), flush: true);

    private FeatureAvailabilityData? ReadStoredFeatures()
    {
        var json = _persistencyService!.GetString(Consts.PersistencyFeaturesData, null);
        if (string.IsNullOrEmpty(json))
        {
            return null;
        }

        try
        {
            var storedFeatures = JsonConvert.DeserializeObject<FeatureAvailabilityData>(json);
            // JSON such as {} can be read without an error and still leave Value null, so it is
            // treated as if nothing were stored.
            if (storedFeatures.Value == null)
            {
                return null;
            }

            _logger.Debug("FeatureAvailabilityData received from cache.");
            return storedFeatures;
        }
        catch (JsonException e)
        {
            // Broken JSON is logged and handled like missing data, so callers get null instead of
            // an exception.
            _logger.Error($"Could not deserialize the Consent data from the cache. Exception Message: '{e.Message}', Value: '{json}'", e);
            return null;
        }
    }
}
