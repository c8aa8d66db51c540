using Quenza.Core.ErrorHandling;
using Quenza.Core.Platform;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// Creates the app load ID, which identifies a run of the game, and logs events about the game, the device and the previous start. Can be
/// called from any thread.
/// </summary>
/// <remarks>
/// After the game has started, a cold ID is created when it is first needed. <see cref="RefreshAppLoadId(TrackServiceBase)"/> replaces the
/// current ID with a warm ID.
/// </remarks>
public class TrackAppLoadIdProvider : TrackAppLoadIdProviderBase
{
    private const string ColdIdKey = "Quenza_QDK_Services_Track_cold_app_load_id";
    private const string ColdCounterKey = "Quenza_QDK_Services_Track_cold_app_load_id_counter";

    /// <summary>
    /// The preference key for the latest app load ID created while the game was running ("warm ID"). Deleted once the events about the ID
    /// have been logged.
    /// </summary>
    private const string WarmIdKey = "Quenza_QDK_Services_Track_warm_app_load_id";
    private const string RenewSessionAction = "OnRenewSession";

    private readonly Lock _appLoadIdLock = new();
    private readonly PreferencesBase _prefs = null!;
    private readonly ServiceClientBase _serviceClient = null!;
    private readonly TrackHooks _trackHooks = null!;
    private readonly DeviceInfoBase? _deviceInfo;
    private readonly string? _appVersion;
    private readonly bool _isRunningOnServer;

    private long _warmAppLoadIdCounter;

    // 0 until an ID has been created. Other threads read these fields without the lock.
    private long _currentAppLoadId;
    private long _coldAppLoadId;

    public TrackAppLoadIdProvider(
        PreferencesBase? prefs,
        ServiceClientBase? serviceClient,
        TrackHooks? trackHooks,
        DeviceInfoBase? deviceInfo,
        string? appVersion,
        bool initializeForServer)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(prefs, nameof(prefs));
        checks.NotNull(serviceClient, nameof(serviceClient));
        checks.NotNull(trackHooks, nameof(trackHooks));
        if (!checks.IsSuccessful)
        {
            return;
        }

        _prefs = prefs!;
        _serviceClient = serviceClient!;
        _trackHooks = trackHooks!;
        _deviceInfo = deviceInfo;
        _appVersion = appVersion;
        _isRunningOnServer = initializeForServer;
    }

    public override long? CurrentAppLoadId(TrackServiceBase? trackService) =>
        GetIdOrNull(ref _currentAppLoadId) ?? InitializeAppLoadId(trackService, "CurrentAppLoadId", analyticsTriggered: false);

    public override long? ColdAppLoadId(TrackServiceBase? trackService) =>
        GetIdOrNull(ref _coldAppLoadId) ?? InitializeAppLoadId(trackService, "ColdAppLoadId", analyticsTriggered: false);

    public override long? InitializeAppLoadId(TrackServiceBase? trackService) =>
        InitializeAppLoadId(trackService, "DeprecatedAPI", analyticsTriggered: false);

    public override long? RefreshAppLoadId(TrackServiceBase? trackService) =>
        RefreshAppLoadId(trackService, "DeprecatedAPI", analyticsTriggered: false);

    public override long? InitializeAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered)
    {
        lock (_appLoadIdLock)
        {
            if (_coldAppLoadId != 0)
            {
                // This start of the game already has an ID.
                return _coldAppLoadId;
            }

            Log<TrackAppLoadIdProvider>.Trace("TrackAppLoadIdProvider: InternalInitializeAppLoadId called.");
            try
            {
                CreateColdId(trackService, action, analyticsTriggered);
            }
            catch (Exception e)
            {
                Log<TrackAppLoadIdProvider>.Error(e, "InternalInitializeAppLoadId() failed");
            }

            return GetIdOrNull(ref _coldAppLoadId);
        }
    }

    public override long? RefreshAppLoadId(TrackServiceBase? trackService, string? action, bool analyticsTriggered)
    {
        lock (_appLoadIdLock)
        {
            Log<TrackAppLoadIdProvider>.Trace("TrackAppLoadIdProvider: RefreshAppLoadId called.");
            try
            {
                return CreateWarmId(trackService!, action, analyticsTriggered);
            }
            catch (Exception e)
            {
                Log<TrackAppLoadIdProvider>.Error(e, "RefreshAppLoadId() failed");
                return null;
            }
        }
    }

    private static long? GetIdOrNull(ref long appLoadId)
    {
        var id = Interlocked.Read(ref appLoadId);
        return id == 0 ? null : id;
    }

    /// <summary>Creates the ID for a new start of the game ("cold ID"), and logs the events that describe the start.</summary>
    private void CreateColdId(TrackServiceBase? trackService, string? action, bool analyticsTriggered)
    {
        var newId = TrackUtils.GenerateAppLoadId(_isRunningOnServer);
        _currentAppLoadId = newId;
        _coldAppLoadId = newId;
        _warmAppLoadIdCounter = 0;

        // On the very first start, there is no previous ID, so the new one is used for both.
        var previousId = _prefs.GetLong(ColdIdKey, newId);
        var startCount = _prefs.GetLong(ColdCounterKey, 0) + 1;
        _prefs.SetLong(ColdIdKey, newId);
        _prefs.SetLong(ColdCounterKey, startCount);

        var serverLoadId = TrackUtils.ToServerLoadId(newId);
        _serviceClient.SetQvAppLoadId(serverLoadId);

        var eventFactory = new ColdLoadEventFactory(_deviceInfo!, _appVersion, _serviceClient.Settings?.QuenzaAppId);
        foreach (var record in eventFactory.Create(previousId, serverLoadId, startCount, action, analyticsTriggered))
        {
            trackService!.LogEvent(record.ToTrackEvent());
        }

        _prefs.DeleteKey(WarmIdKey);
        _prefs.Save();
        _trackHooks.RaiseAppLoadIdInitialized(newId);
        trackService!.LogWindowsAdTracking(isAutoCollected: true);
    }

    /// <summary>Replaces the current ID with a new one while the game is running ("warm ID"), and logs the events about it.</summary>
    private long CreateWarmId(TrackServiceBase trackService, string? action, bool analyticsTriggered)
    {
        if (_coldAppLoadId == 0)
        {
            InitializeAppLoadId(trackService, "OnRefreshAppLoadId", analyticsTriggered);
        }

        // The key is deleted once the events about its ID have been logged.
        var wasPreviousIdLogged = !_prefs.HasKey(WarmIdKey);
        if (!wasPreviousIdLogged || action == RenewSessionAction)
        {
            // Log the event before the ID changes, so that it still belongs to the previous ID.
            trackService.LogEvent(CreateWarmIdRecord(action, analyticsTriggered).ToTrackEvent());
        }

        var newId = TrackUtils.GenerateAppLoadId(_isRunningOnServer);
        _currentAppLoadId = newId;
        var serverLoadId = TrackUtils.ToServerLoadId(newId);
        _serviceClient.SetQvAppLoadId(serverLoadId);
        _prefs.SetLong(WarmIdKey, newId);

        _warmAppLoadIdCounter++;
        QTrackEvent[] records =
        [
            CreateWarmIdRecord(action, analyticsTriggered),
            new QTrackServerLoadId { ServerLoadId = serverLoadId, IsAutoCollected = true },
            new QTrackWarmAppLoadCounter { WarmAppLoadCounter = _warmAppLoadIdCounter, IsAutoCollected = true },
        ];
        trackService.LogEvents(Array.ConvertAll(records, static record => record.ToTrackEvent()!))
            .CallbackOrForwardErrors(logTask => OnWarmIdLogged(newId, logTask.Result.IsSuccessful));

        _prefs.Save();
        _trackHooks.RaiseAppLoadIdRefreshed(newId);
        return newId;
    }

    // The record's value is the cold ID, because each event already contains the current ID.
    private QTrackWarmAppLoadId CreateWarmIdRecord(string? action, bool analyticsTriggered) =>
        new(analyticsTriggered) { WarmAppLoadId = _coldAppLoadId, Action = action, IsAutoCollected = true };

    /// <summary>
    /// Deletes the stored ID that was created while the game was running ("warm ID"), if the events about it have been logged. Keeps the
    /// stored ID if a newer one has replaced it in the meantime.
    /// </summary>
    private void OnWarmIdLogged(long warmId, bool isLogged)
    {
        lock (_appLoadIdLock)
        {
            if (isLogged && _prefs.GetLong(WarmIdKey, 0) == warmId)
            {
                _prefs.DeleteKey(WarmIdKey);
                _prefs.Save();
            }
        }
    }
}
