/*
 * Translates game events into conversion values and passes them to the platform while the
 * attribution window is open. Awake reads the settings and registers the event values, Start loads
 * the saved progress and reports the installation, and SendAttributionProviderEvent handles later
 * events. They have to run in this order, because Start looks up a value that Awake registers, and
 * sending writes to the data that Start loads or creates. That data is shared by all steps and
 * persisted after each accepted value.
 */
using System.Collections;
using System.Globalization;
using Outside.Identifiers;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Services.Persistence;
using Consts = Vrelworks.Framework.Services.Compliance.KRVNAttributionServiceConsts;
using Report = Vrelworks.Framework.Services.Compliance.KRVNAttributionServiceAnalyticsHelper;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Reports a new player's progress to SKAdNetwork, Apple's service for ad attribution, as a number that can only increase (conversion
/// value). Stops some time after the installation.
/// </summary>
public sealed class AppleSKANAttributionProvider(
    IKRVNAttributionService attributionService, IPersistencyService persistencyService, IInstallAttribution platform)
    : AbstractAttributionProvider(attributionService, persistencyService), IAppleSKANAttributionProvider
{
    public const string ProviderId = "APPLE-SKAN20";
    public const string PersistencyKeyAppAttributionData = "krvn-skan-attr-data";
    public const string FirstTimeInstallEventKey = "f6e0c134-47f3-4b02-b86b-2070fbb126f3";
    public const int DefaultFirstTimeInstallConversionValue = 0;
    public const int DefaultAttributionWindowTimeLimit = 86400;
    private const int DayInSeconds = 86400;

    private KRVNAppleSKANAppAttributionProviderData? _data;
    private bool _isAttributionWindowCompleted;
    private int _windowTimeLimit = DefaultAttributionWindowTimeLimit;

    public event Action<KRVNAppAttributionProviderData>? OnAttributionProviderSignalSent
    {
        add { }
        remove { }
    }

    private bool IsAvailable => IsEnabled && platform.IsSupported;

    /// <summary>
    /// Without data, -1 is below every valid conversion value.
    /// </summary>
    private int CurrentConversionValue => _data?.ConversionValue ?? -1;

    /// <summary>
    /// With a start of 1000 and a limit of 86400, the time 87000 leaves 1000 + 86400 - 87000 = 400
    /// seconds. The result -1 for missing data looks like an expired window, so
    /// IsAttributionWindowCompleted checks the data first.
    /// </summary>
    private long SecondsLeft => _data == null ? -1 : _data.StartTime + _windowTimeLimit - DateTimeUtils.GetCurrentEpochSeconds();

    public void Awake()
    {
        var settings = Settings.GetInstance();
        if (settings.TryGet(Consts.Context.Name, Consts.Context.KeySKANAttributionWindowTimeLimit, out int timeLimit))
        {
            _windowTimeLimit = timeLimit;
        }

        if (settings.GetData(Consts.Context.Name, Consts.Context.KeySKANCustomEventMap) is IDictionary events)
        {
            foreach (DictionaryEntry entry in events)
            {
                // A key that is not a string becomes null here, and the registration then ignores
                // it.
                RegisterAttributionProviderEvent(entry.Key as string, entry.Value);
            }
        }

        // Registered after the custom events, because the first registration wins. The game can
        // thus replace the default value for the installation.
        RegisterAttributionProviderEvent(FirstTimeInstallEventKey, DefaultFirstTimeInstallConversionValue);

        // Only new players are measured. Players who installed the game before version 2 of the attribution system are not new.
        var version = (AttributionService as KRVNAttributionService)?.AppAttributionData?.SystemVersion;
        // A missing version counts as a new player, so the provider is then enabled. This is also
        // the case if the service is not a KRVNAttributionService.
        IsEnabled = version is null or KRVNAttributionSystemVersion.Version2;
        if (version != null)
        {
            Logger.Info(
                "Attribution system is persisted as Version {0}, so AppleSKANAttributionProvider is {1}...",
                (int)version,
                IsEnabled ? "enabled" : "disabled");
        }
    }

    public void Start()
    {
        Logger.Debug("Starting AppleSKANAttributionProvider");
        // Has to be loaded before CanSendEvents, which would otherwise treat an expired window as
        // one that has not started.
        _data = PersistencyService.Read<KRVNAppleSKANAppAttributionProviderData>(PersistencyKeyAppAttributionData);
        if (!CanSendEvents())
        {
            return;
        }

        if (_data == null)
        {
            Logger.Debug("Preparing AppleSKANAttributionProvider to run for the first time...");
            _data = new KRVNAppleSKANAppAttributionProviderData();
        }

        Report.TrackInit(CurrentConversionValue, SecondsLeft, _data.StartTime, _data.EstimatedAttributionTime);
        if (!_data.IsStarted)
        {
            // Set before sending, because the analytics of the update calculate the remaining
            // seconds from it.
            _data.StartTime = DateTimeUtils.GetCurrentEpochSeconds();
            if (SendAttributionProviderEvent(FirstTimeInstallEventKey, parameters: null))
            {
                // Set only after the installation was reported. If reporting is rejected, the next
                // Start tries again with a new start time. The data has to be persisted again,
                // because the update saved it before this flag was set.
                _data.IsStarted = true;
                Persist();
            }
        }

        Logger.Debug("Started AppleSKANAttributionProvider...");
    }

    public void Destroy()
    {
    }

    public string GetProviderId() => ProviderId;

    /// <summary>
    /// Returns true only if the value was passed to the platform. Unknown events, unusable values
    /// and values that are not higher than the last one return false.
    /// </summary>
    public bool SendAttributionProviderEvent(string? eventKey, IDictionary<string, object>? parameters)
    {
        if (!CanSendEvents() || string.IsNullOrEmpty(eventKey))
        {
            return false;
        }

        var eventValue = FindEventValue(eventKey);
        if (eventValue == null)
        {
            Logger.Debug("({0}) is not registered to AppleSKANAttributionProvider. skipping it...", eventKey);
            return false;
        }

        // The game may have registered the value as a number or as a string.
        var eventValueText = Convert.ToString(eventValue, CultureInfo.InvariantCulture);
        // Only whole numbers from 0 pass. The number 5 and the string "5" both give 5, while "5.5"
        // and -1 are rejected.
        if (!int.TryParse(eventValueText, CultureInfo.InvariantCulture, out var conversionValue) || conversionValue < 0)
        {
            return false;
        }

        Logger.Debug("Called SendUpdateConversionValue({0})...", conversionValue);
        return SendUpdateConversionValue(conversionValue);
    }

    public void SendRevenueEvent(int amount, string isoCurrencyCode, IDictionary<string, object>? parameters) =>
        Logger.Debug("SendRevenueEvent called... AppleSKANAttributionProvider does not support tracking revenue, so skipping this call");

    private bool SendUpdateConversionValue(int newValue)
    {
        Report.TrackUpdateAttempt(CurrentConversionValue, newValue);
        var rejectionReason = FindRejectionReason(newValue);
        if (rejectionReason != null)
        {
            Report.TrackUpdateFail(rejectionReason, CurrentConversionValue, SecondsLeft, _data?.EstimatedAttributionTime ?? -1);
            return false;
        }

        Logger.Debug("SendUpdateConversionValue called with conversion value:" + newValue);
        platform.UpdateConversionValue(newValue);
        _data!.ConversionValue = newValue;
        // Each accepted value moves this time to one day from now, whatever the window limit is.
        // At time 1000 it becomes 87400. A value of 1 or more also tells
        // IsAttributionWindowCompleted that something was reported.
        _data.EstimatedAttributionTime = DateTimeUtils.GetCurrentEpochSeconds() + DayInSeconds;
        Persist();
        Report.TrackUpdateSuccess(newValue, SecondsLeft, _data.EstimatedAttributionTime);
        return true;
    }

    /// <summary>
    /// Returns the reason why a new conversion value cannot be reported, or null if it can be reported. The reason is sent to analytics.
    /// </summary>
    private string? FindRejectionReason(int newValue)
    {
        // The order matters if several reasons apply, because only the first one reaches
        // analytics.
        if (!IsAvailable)
        {
            return "not_supported";
        }

        if (IsAttributionWindowCompleted())
        {
            return "attr_window_completed";
        }

        // An equal value is rejected too. After 5, both 4 and 5 fail and 6 passes. The
        // installation value 0 therefore needs a stored value below 0.
        return CurrentConversionValue >= newValue ? "cv_lower" : null;
    }

    private bool CanSendEvents()
    {
        // Both conditions are evaluated up front, so that the log can show them and an expired
        // window is marked as attributed even if the provider is unavailable.
        var isAvailable = IsAvailable;
        var isWindowCompleted = IsAttributionWindowCompleted();
        if (isAvailable && !isWindowCompleted)
        {
            return true;
        }

        Logger.Debug(
            "AppleSKANAttributionProvider is not enabled/supported ({0}) or attribution window is completed  ({1}), not starting...",
            isAvailable,
            isWindowCompleted);
        return false;
    }

    /// <summary>
    /// Returns whether the period for reporting conversion values is over. If so, this method also marks a reported installation as
    /// attributed.
    /// </summary>
    private bool IsAttributionWindowCompleted()
    {
        // The window cannot expire before the installation has been reported, so the first report
        // is never blocked by it.
        if (_data is not { IsStarted: true })
        {
            return false;
        }

        // Once the window is over, it stays over for this object, even if the device clock is set
        // back. At exactly 0 seconds left it is still open.
        _isAttributionWindowCompleted |= SecondsLeft < 0;
        var isInstallationReported = _data.EstimatedAttributionTime >= 1;
        // The status check keeps the data from being written again on each later call.
        if (_isAttributionWindowCompleted && isInstallationReported && _data.Status != KRVNAttributionStatus.Attributed)
        {
            _data.Status = KRVNAttributionStatus.Attributed;
            Persist();
        }

        return _isAttributionWindowCompleted;
    }

    private void Persist() => PersistencyService.Persist(PersistencyKeyAppAttributionData, _data!);
}
