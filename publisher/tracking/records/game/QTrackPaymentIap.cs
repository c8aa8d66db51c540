/*
 * Fills a purchase event through write-only properties that copy straight into fields of the
 * shared payment payload, whose names often differ from the property's. The two enums are the
 * exception: their numeric value goes to GetEnumText with a list of texts, and the chosen text is
 * stored. Properties are independent, so they can be set in any order, and setting one again
 * replaces its earlier value.
 */
namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Records an in-app purchase with real money.</summary>
public class QTrackPaymentIap() : QTrackRecord<QTrackPayment>(new("payment.payment_iap", "1.0.4"))
{
    /// <summary>
    /// The numbers are positions in the text list of CurrencyPurchased, so a new member needs the
    /// next number and a text at the same place. Inserting one in the middle would shift the later
    /// texts.
    /// </summary>
    public enum ECurrencyPurchased
    {
        Coins = 0,
        Gems = 1,
        Cash = 2,
        Credits = 3,
        Tickets = 4,
        Energy = 5,
        Lives = 6,
        Boosters = 7,
        StarterPack = 8,
        SeasonPass = 9,
        Subscription = 10,
        ItemBundle = 11,
        MixedBundle = 12,
    }

    /// <summary>
    /// Several providers appear twice because the sent texts differ in case: AMAZON (0) gives
    /// "AMAZON" and Amazon (1) gives "amazon". The upper-case form does not always come first:
    /// GoogleIab is 16 and GOOGLEIAB 17, so check the number before reordering.
    /// </summary>
    public enum EPaymentProvider
    {
        AMAZON = 0,
        Amazon = 1,
        ANDROID = 2,
        Android = 3,
        APPLE = 4,
        APPLEITUNES = 5,
        AppleItunes = 6,
        AppleItunesSandbox = 7,
        APPLEMAC = 8,
        CODASHOP = 9,
        DIRECTPAY = 10,
        FACEBOOK = 11,
        Facebook = 12,
        FBCREDITS = 13,
        FbCredits = 14,
        GAMECARD = 15,
        GoogleIab = 16,
        GOOGLEIAB = 17,
        GOOGLEPLAY = 18,
        GooglePlay = 19,
        Ios = 20,
        Ipad = 21,
        Iphone = 22,
        ITUNES = 23,
        Itunes = 24,
        KINDLE = 25,
        Kindle = 26,
        MICROSOFT = 27,
        MICROSOFTSTORE = 28,
        NINTENDO = 29,
        NINTENDOESHOP = 30,
        PAYMENTECH = 31,
        PAYMENTECHINTL = 32,
        PAYPALEXO = 33,
        SIMULATOR = 34,
        Stripe = 35,
        STRIPE = 36,
        WebGL = 37,
        QUENZASTORE = 38,
        APPLEPAYSTRIPE = 39,
    }

    public double? ActualUsdAmount { set => Data.Amount2 = value; }

    /// <summary>
    /// Goes with CurrencyPurchased, which fills Currency1; the dollar amount uses the separate
    /// Amount2.
    /// </summary>
    public double? AmountPurchased { set => Data.Amount1 = value; }

    public ECurrencyPurchased CurrencyPurchased
    {
        set => Data.Currency1 = GetEnumText(
            (int)value,
            "coins", "gems", "cash", "credits", "tickets", "energy", "lives", "boosters", "starter_pack", "season_pass", "subscription",
            "item_bundle", "mixed_bundle");
    }

    /// <summary>
    /// Kingdom and Phylum are general payload fields; here they carry the item's name and the
    /// package price, the latter as text.
    /// </summary>
    public string? IapName { set => Data.Kingdom = value; }

    public string? PackagePrice { set => Data.Phylum = value; }

    public EPaymentProvider PaymentProvider
    {
        // The texts are in the order of the enum's members.
        set => Data.Provider = GetEnumText(
            (int)value,
            "AMAZON", "amazon", "ANDROID", "android", "APPLE", "APPLE_ITUNES", "apple_itunes", "apple_itunes_sandbox", "APPLE_MAC",
            "CODASHOP", "DIRECT_PAY", "FACEBOOK", "facebook", "FB_CREDITS", "fb_credits", "GAME_CARD", "google_iab", "GOOGLE_IAB",
            "GOOGLE_PLAY", "google_play", "ios", "ipad", "iphone", "ITUNES", "itunes", "KINDLE", "kindle", "MICROSOFT", "MICROSOFT_STORE",
            "NINTENDO", "NINTENDO_ESHOP", "PAYMENTECH", "PAYMENTECH_INTL", "PAYPAL_EXO", "SIMULATOR", "stripe", "STRIPE", "WebGL",
            "QUENZA_STORE", "APPLE_PAY_STRIPE");
    }

    public long? PaymentsReceiptId { set => Data.ReceiptId = value; }

    public string? ProviderTransactionId { set => Data.TransId = value; }

    public long? ServiceTs { set => Data.ServiceTs = value; }

    public string? SnId { set => Data.OverrideSnid = value; }

    public string? Status { set => Data.Status = value; }

    public long? ClientId { set => Data.ClientId = value; }

    public string? LocalCurrency { set => Data.LocalCurrencyCode = value; }

    /// <summary>
    /// Only meaningful together with LocalCurrency, which is sent in its own field.
    /// </summary>
    public double? PaymentAmountLocal { set => Data.LocalAmount = value; }

    public long? PlayerId { set => Data.PlayerId = value; }

    public string? TransactionType { set => Data.TransactionType = value; }
}
