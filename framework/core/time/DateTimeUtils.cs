using Nexo;

namespace Vrelworks.Framework.Core.Chrono;

/// <summary>Converts between Unix seconds and <see cref="DateTime"/>. The <see cref="DateTime.Kind"/> is ignored.</summary>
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
