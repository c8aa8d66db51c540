using System.Globalization;

namespace Vrelworks.Orchado;

/// <content>How numbers and times are written.</content>
public static partial class UiUtils
{
    /// <summary>Minutes and seconds, with hours before them when there are any.</summary>
    public static string FormatTime(TimeSpan duration) => duration.Hours > 0
        ? string.Create(CultureInfo.InvariantCulture, $"{duration.Hours}:{duration.Minutes:00}:{duration.Seconds:00}")
        : string.Create(CultureInfo.InvariantCulture, $"{duration.Minutes:00}:{duration.Seconds:00}");

    /// <summary>Short enough for any price tag: 999, 1.2k, 2.5m. What is cut off is not rounded.</summary>
    public static string FormatGold(long amount) => amount switch
    {
        < 1_000 => amount.ToString(CultureInfo.InvariantCulture),
        < 1_000_000 => Shorten(amount / 100, 'k'),
        _ => Shorten(amount / 100_000, 'm'),
    };

    private static string Shorten(long tenths, char unit) => tenths % 10 == 0
        ? string.Create(CultureInfo.InvariantCulture, $"{tenths / 10}{unit}")
        : string.Create(CultureInfo.InvariantCulture, $"{tenths / 10}.{tenths % 10}{unit}");
}
