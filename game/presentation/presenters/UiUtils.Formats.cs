using System.Globalization;
using Vrelworks.Framework.Services.IAP;

namespace Vrelworks.Orchado;

/// <content>Formats times, amounts and error messages.</content>
public static partial class UiUtils
{
    private const int SecondsPerDay = 86400;

    /// <summary>A cache of recent results of <see cref="FormatTime(TimeSpan)"/>, because countdowns call it every frame.</summary>
    private static readonly (int Seconds, string? Text)[] TimeCache = new (int, string?)[64];

    /// <summary>Formats a duration as minutes and seconds, with hours if there are any. Whole days are ignored.</summary>
    public static string FormatTime(TimeSpan duration)
    {
        var seconds = (int)(Math.Max(0, duration.Ticks) / TimeSpan.TicksPerSecond % SecondsPerDay);
        ref var cached = ref TimeCache[seconds % TimeCache.Length];
        if (cached.Text == null || cached.Seconds != seconds)
        {
            cached = (seconds, FormatSeconds(seconds));
        }

        return cached.Text;
    }

    /// <summary>Formats an amount, shortened to "1.2k" for thousands and "1.2m" for millions. Always rounds down.</summary>
    public static string FormatGold(long amount) => amount switch
    {
        < 1_000 => amount.ToString(CultureInfo.InvariantCulture),
        < 1_000_000 => ShortenAmount(amount, 1_000, "k"),
        _ => ShortenAmount(amount, 1_000_000, "m"),
    };

    /// <summary>
    /// Returns the price with its currency. Some stores include the currency in only one of the product's two price strings.
    /// </summary>
    public static string FormatPrice(Product product)
    {
        var hasLocalPriceCurrency = !IsNumber(product.localPrice);
        if (hasLocalPriceCurrency)
        {
            return product.localPrice;
        }

        var hasPriceTextCurrency = !string.IsNullOrEmpty(product.priceText) && !IsNumber(product.priceText);
        return hasPriceTextCurrency ? product.priceText : product.localPrice;
    }

    public static string GetStoreErrorMessage(StoreError error) => error switch
    {
        StoreError.PRODUCTS_NOT_FETCHED => "Something went wrong connecting to the store! Please try again later.",
        StoreError.PRODUCT_NOT_AVAILABLE => "This product is not available at this time.",
        StoreError.PURCHASE_CANCELLED => "Purchase cancelled.",
        StoreError.ALREADY_OWNED => "You have already purchased this item!",
        _ => "Something went wrong with the purchase. Please try again later.",
    };

    /// <summary>Formats the amount that the player still needs. Rounds up, so that the displayed amount is always sufficient.</summary>
    private static string FormatMissing(long amount)
    {
        var precision = amount switch
        {
            < 1_000 => 1,
            < 1_000_000 => 100,
            _ => 100_000,
        };
        return FormatGold((amount + precision - 1) / precision * precision);
    }

    /// <summary>Formats a time in seconds. Rounds to milliseconds first, to remove rounding errors of game timers.</summary>
    private static string FormatTime(float seconds) => FormatTime(TimeSpan.FromMilliseconds(Math.Round(seconds * 1000.0)));

    private static string FormatSeconds(int totalSeconds)
    {
        var hours = totalSeconds / 3600;
        var minutes = totalSeconds / 60 % 60;
        var seconds = totalSeconds % 60;
        return hours > 0 ? $"{hours}:{minutes:00}:{seconds:00}" : $"{minutes:00}:{seconds:00}";
    }

    private static bool IsNumber(string text) => decimal.TryParse(text, CultureInfo.InvariantCulture, out _);

    private static string ShortenAmount(long amount, long unit, string suffix)
    {
        var tenth = amount % unit / (unit / 10);
        return tenth == 0 ? $"{amount / unit}{suffix}" : $"{amount / unit}.{tenth}{suffix}";
    }
}
