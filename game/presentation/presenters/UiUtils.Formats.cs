using System.Globalization;
using Vrelworks.Framework.Services.IAP;

namespace Vrelworks.Orchado;

/// <content>How times, amounts and errors are written.</content>
public static partial class UiUtils
{
    private const int SecondsOfDay = 86400;

    /// <summary>Countdowns ask in every frame, so the last texts are kept, each in the place of its second.</summary>
    private static readonly (int Seconds, string? Text)[] Times = new (int, string?)[64];

    /// <summary>Hours if there are any, minutes and seconds; days are left out.</summary>
    public static string FormatTime(TimeSpan duration)
    {
        var seconds = (int)(Math.Max(0, duration.Ticks) / TimeSpan.TicksPerSecond % SecondsOfDay);
        ref var known = ref Times[seconds % Times.Length];
        if (known.Text == null || known.Seconds != seconds)
        {
            var (hours, minutes) = (seconds / 3600, seconds / 60 % 60);
            known = (seconds, hours > 0 ? $"{hours}:{minutes:00}:{seconds % 60:00}" : $"{minutes:00}:{seconds % 60:00}");
        }

        return known.Text;
    }

    /// <summary>Shortens thousands to "1.2k" and millions to "1.2m", always downwards.</summary>
    public static string FormatGold(long amount) => amount switch
    {
        < 1_000 => amount.ToString(CultureInfo.InvariantCulture),
        < 1_000_000 => Shorten(amount, 1_000, "k"),
        _ => Shorten(amount, 1_000_000, "m"),
    };

    /// <summary>The price in the player's currency. Where the store gives a mere number for it, its own text names the currency as well.</summary>
    public static string FormatPrice(Product product) =>
        IsNumber(product.localPrice) && !string.IsNullOrEmpty(product.priceText) && !IsNumber(product.priceText) ? product.priceText : product.localPrice;

    public static string GetStoreErrorMessage(StoreError error) => error switch
    {
        StoreError.PRODUCTS_NOT_FETCHED => "Something went wrong connecting to the store! Please try again later.",
        StoreError.PRODUCT_NOT_AVAILABLE => "This product is not available at this time.",
        StoreError.PURCHASE_CANCELLED => "Purchase cancelled.",
        StoreError.ALREADY_OWNED => "You have already purchased this item!",
        _ => "Something went wrong with the purchase. Please try again later.",
    };

    /// <summary>Shortens upwards, so that whoever brings as much as he reads has enough.</summary>
    private static string FormatMissing(long amount)
    {
        var step = amount < 1_000 ? 1 : amount < 1_000_000 ? 100 : 100_000;
        return FormatGold((amount + step - 1) / step * step);
    }

    /// <summary>Takes seconds as the game counts them, whose last digits mean nothing.</summary>
    private static string FormatTime(float seconds) => FormatTime(TimeSpan.FromMilliseconds(Math.Round(seconds * 1000.0)));

    private static bool IsNumber(string text) => decimal.TryParse(text, CultureInfo.InvariantCulture, out _);

    private static string Shorten(long amount, long unit, string sign)
    {
        var tenth = amount % unit / (unit / 10);
        return tenth == 0 ? $"{amount / unit}{sign}" : $"{amount / unit}.{tenth}{sign}";
    }
}
