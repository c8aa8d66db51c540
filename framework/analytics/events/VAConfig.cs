using System.Globalization;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Services.Analytics.Events;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>The settings of the event SDK.</summary>
public class VAConfig
{
    public const string InternalSDKVersion = "4.17.0";
    public const string AnalyticsUrlProd = "https://events.vrelworks.example/";
    public const string AnalyticsUrlSandbox = "https://sandbox.events.vrelworks.example/";
    public const string AnalyticsEventPayloadKeyEventCreateIsClientOnline = "o";
    public const string AnalyticsEventPayloadValueClientOnline = "1";
    public const string AnalyticsEventPayloadValueClientOffline = "0";
    public const string AnalyticsEventPayloadKeyEventCreateTimestamp = "t";

    private const float MinCooldownSeconds = 3;
    private OrderedDictionary<string, Func<string?>> _payloadAdditions = [];

    public static string Device => AppSystemInfo.Current.DeviceModel;

    public static string OS => AppSystemInfo.Current.OperatingSystem;

    /// <summary>The current difference between local time and UTC, for example "02:00:00".</summary>
    public static string Timezone => TimeZoneInfo.Local.GetUtcOffset(Nexo.Clock.UtcNow).ToString("c", CultureInfo.InvariantCulture);

    public string SDKVersion => InternalSDKVersion;

    /// <summary>The URL that events are sent to, which depends on the environment.</summary>
    public string AnalyticsEndpoint =>
        ApplicationInfo.Environment is Environment.Staging or Environment.Production ? AnalyticsUrlProd : AnalyticsUrlSandbox;

    public string AttributionEndPoint => AnalyticsEndpoint.TrimEnd('/') + "/id-mapping";

    /// <summary>The advertising ID of the device.</summary>
    public string? IDFA { get; private set; }

    /// <summary>The vendor ID, which all apps of the same publisher share on a device.</summary>
    public string? IDFV { get; private set; }

    public string? UserUniqueId { get; private set; }

    public string? ApplicationId { get; private set; }

    public string? ApplicationVersion { get; private set; }

    /// <summary>The functions that return the additional parameters of each event, keyed by parameter name.</summary>
    public IReadOnlyDictionary<string, Func<string?>> PayloadAdditions => _payloadAdditions;

    public string IsSDKOnline { get; private set; } = AnalyticsEventPayloadValueClientOnline;

    public BufferType BufferType { get; private set; }

    /// <summary>The number of passes that the buffer's worker thread makes per second.</summary>
    public int WorkerThreadFpsFrequency { get; private set; } = 120;

    public int MaxBatchEventCountToSent { get; private set; } = 40;

    /// <summary>The time between two batches of events in seconds. The intervals between the first batches are shorter.</summary>
    public float MaxBatchEventCooldownInSeconds { get; private set; } = MinCooldownSeconds;

    public int MaxIterationForPendingEventsOnDestroy { get; private set; } = 30;

    /// <summary>The timeout in seconds for pings on an HTTP/2 connection.</summary>
    public int Http2PingTimeout { get; private set; } = 10;

    /// <summary>Returns the URL to which an event is sent.</summary>
    public string GetEventEndPoint(Event ev) => VAnalytics.IsAttributionEvent(ev) ? AttributionEndPoint : AnalyticsEndpoint;

    public VAConfig SetApplicationId(string? applicationId) => Set(() => ApplicationId = applicationId);

    public VAConfig SetUserId(string? userId) => Set(() => UserUniqueId = userId);

    public VAConfig SetIDFA(string? idfa) => Set(() => IDFA = idfa);

    public VAConfig SetIDFV(string? idfv) => Set(() => IDFV = idfv);

    public VAConfig SetApplicationVersion(string? applicationVersion) => Set(() => ApplicationVersion = applicationVersion);

    public VAConfig SetBufferType(BufferType bufferType) => Set(() => BufferType = bufferType);

    public VAConfig SetHttp2PingTimeout(int http2PingTimeout) => Set(() => Http2PingTimeout = http2PingTimeout);

    public void SetSDKOnline() => IsSDKOnline = AnalyticsEventPayloadValueClientOnline;

    public void SetSDKOffline() => IsSDKOnline = AnalyticsEventPayloadValueClientOffline;

    public VAConfig SetWorkerThreadFpsFrequency(int workerThreadFpsFrequency)
    {
        ThrowIfInvalid(
            workerThreadFpsFrequency is >= 60 and <= 240,
            nameof(workerThreadFpsFrequency),
            "Worker Thread FPS frequency should be between 60 and 240 (inclusive).");
        WorkerThreadFpsFrequency = workerThreadFpsFrequency;
        return this;
    }

    public VAConfig SetMaxBatchEventCountToSent(int maxBatchEventCountToSent)
    {
        ThrowIfInvalid(
            maxBatchEventCountToSent is >= 1 and <= 50,
            nameof(maxBatchEventCountToSent),
            "Max Batch Event Count to Sent should be between 1 and 50 (inclusive).");
        MaxBatchEventCountToSent = maxBatchEventCountToSent;
        return this;
    }

    public VAConfig SetMaxIterationForPendingEventsOnDestroy(int maxIterationForPendingEventsOnDestroy)
    {
        ThrowIfInvalid(
            maxIterationForPendingEventsOnDestroy >= 1,
            nameof(maxIterationForPendingEventsOnDestroy),
            "Max Iteration For Pending Events On Destroy should be at least 1.");
        MaxIterationForPendingEventsOnDestroy = maxIterationForPendingEventsOnDestroy;
        return this;
    }

    public VAConfig SetMaxBatchEventCooldownInSeconds(float maxBatchEventCooldownInSeconds)
    {
        ThrowIfInvalid(
            maxBatchEventCooldownInSeconds >= MinCooldownSeconds,
            nameof(maxBatchEventCooldownInSeconds),
            "Max batch event cooldown value should be at least 3.0f.");
        MaxBatchEventCooldownInSeconds = maxBatchEventCooldownInSeconds;
        return this;
    }

    /// <summary>Adds a parameter to all future events. Throws if the key already exists.</summary>
    /// <param name="valueMethod">Called for each event to get the current value.</param>
    public VAConfig AddToPayload(string key, Func<string?> valueMethod) => Set(() => _payloadAdditions.Add(key, valueMethod));

    internal void SetPayloadAdditions(IEnumerable<KeyValuePair<string, Func<string>>> additions) =>
        _payloadAdditions = new OrderedDictionary<string, Func<string?>>(
            additions.Select(static addition => new KeyValuePair<string, Func<string?>>(addition.Key, addition.Value)));

    internal void ReplaceInPayload(string key, Func<string?> valueMethod) => _payloadAdditions[key] = valueMethod;

    internal void RemoveFromPayload(string key) => _payloadAdditions.Remove(key);

    private static void ThrowIfInvalid(bool isValid, string parameter, string message)
    {
        if (!isValid)
        {
            throw new ArgumentOutOfRangeException(parameter, message);
        }
    }

    private VAConfig Set(Action setValue)
    {
        setValue();
        return this;
    }
}
