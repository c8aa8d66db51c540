using Newtonsoft.Json;
using Nexo;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Chrono;

/// <summary>
/// A time from the device's clock, which is converted to server time as soon as the difference between the two clocks is known.
/// </summary>
public class VDateTime : SerializableBaseObject
{
    private static readonly Logger Logger = Logger.Factory.Create<VDateTime>();

    static VDateTime() => StaticState.OnReset(static () => OnlineTimeDifference = null);

    public VDateTime()
    {
    }

    public VDateTime(DateTime originalUtcValue) => OriginalUtcValue = originalUtcValue;

    public static VDateTime UtcNow => new(Clock.UtcNow);

    /// <summary>The device time minus the server time, or null if the server time is not known yet.</summary>
    public static TimeSpan? OnlineTimeDifference { get; private set; }

    [JsonProperty("originalUtcValue")]
    public DateTime OriginalUtcValue { get; internal set; }

    [JsonIgnore]
    public DateTime UtcValue => OriginalUtcValue - (OnlineTimeDifference ?? TimeSpan.Zero);

    [JsonIgnore]
    public bool IsOnline => OnlineTimeDifference != null;

    /// <summary>Sets the current server time, from which <see cref="OnlineTimeDifference"/> is calculated.</summary>
    /// <param name="onlineTimestamp">The current server time in Unix seconds.</param>
    public static void SetOnlineTimestamp(long onlineTimestamp)
    {
        var deviceTime = Clock.UtcNow;
        var serverTime = DateTimeUtils.FromEpochSeconds(onlineTimestamp);
        OnlineTimeDifference = deviceTime - serverTime;
        Logger.Debug(
            "Online Timestamp has been set. ServerTime: {0}, DeviceTime: {1}, TimeDifferenceInSeconds: {2}",
            serverTime,
            deviceTime,
            OnlineTimeDifference.Value.TotalSeconds);
    }

    public TimeSpan Subtract(VDateTime other) => OriginalUtcValue - other.OriginalUtcValue;

    public VDateTime Subtract(TimeSpan span) => new(OriginalUtcValue - span);
}

public static class VDateTimeUtils
{
    public static VDateTime FromJson(string json) => (VDateTime)new VDateTime().FromJson(json);
}
