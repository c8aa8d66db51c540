using Nexo;

namespace Vrelworks.Framework.Core.Chrono;

/// <summary>Unix seconds. A time's clock value counts as it stands, whatever its kind.</summary>
public static class DateTimeUtils
{
    public static readonly DateTime Epoch = DateTime.UnixEpoch;

    public static long GetCurrentEpochSeconds() => Clock.UtcNow.ToEpochSeconds();

    public static DateTime FromEpochSeconds(long seconds) => Epoch.AddSeconds(seconds);
}

public static class DateTimeExtensions
{
    public static long ToEpochSeconds(this DateTime dateTime) =>
        (long)Math.Floor((dateTime - DateTimeUtils.Epoch).Ticks / (decimal)TimeSpan.TicksPerSecond);
}
