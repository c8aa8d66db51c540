using Nexo;
using Outside;
using Outside.Phone;
using Outside.Shop;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Quenza.Nexo.IAP;

/// <summary>Sells products for card payments through the publisher's payment service, instead of the phone's shop.</summary>
/// <remarks>The player enters their payment details in a form that the payment plug-in shows. Must be used on the main thread.</remarks>
public sealed partial class StripeStore : ICustomStore, IStripeStoreExtension, IDisposable
{
    private const string ON_PURCHASE_CALLBACK_STRING = "onPurchaseCallback";
    private const string CALLBACK_STRING = "0|1|onPurchaseCallback|3|4|5|6";
    private const string BridgeClass = "com.quenza.payments.PaymentBridge";
    private const string MissingKeyMessage = "Could not retrieve Stripe publishable key";

    private readonly IStripeStoreConfigurationInternal _configuration;
    private readonly UnfinishedPurchases _unfinishedPurchases = new();
    private StripeConfigurationParams _settings = new StripeConfigurationParams.Builder().Build();
    private IStoreCallback? _callback;
    private IapService? _service;
    private JavaObject? _paymentPlugin;
    private GetConfigResponse? _config;
    private Task _startupTask = Task.CompletedTask;
    private bool _mustReportUnfinishedPurchases;

    public StripeStore(IStripeStoreConfigurationInternal configuration)
    {
        _configuration = configuration;
        _ = CallbackManager.Instance;
        CallbackManager.RegisterCallback(ON_PURCHASE_CALLBACK_STRING, OnPurchaseCallback);
    }

    private IapService Service => _service ?? throw new InvalidOperationException("The card store has not been initialized.");

    /// <summary>Unregisters the callback for the payment plug-in, so that another store can register its own.</summary>
    public void Dispose()
    {
        CallbackManager.UnregisterCallback(ON_PURCHASE_CALLBACK_STRING, OnPurchaseCallback);
        _service?.Dispose();
    }

    public void Initialize(IStoreCallback callback)
    {
        _settings = _configuration.GetConfigurationParams() ?? ConvertToStripeConfigParams();
        Log("StripeStore::Initialize");
        _callback = callback;
        _mustReportUnfinishedPurchases = true;
        _startupTask = StartService();
    }

    public void RetrieveProducts(IReadOnlyList<CustomStoreProduct> products)
    {
        Log($"StripeStore::RetrieveProducts: len = {products.Count}");
        SafeInvoker.FireAndForget(FetchAndReportOffers(products));
    }

    /// <summary>Removes a finished purchase from the stored list, so that the purchase is not reported again.</summary>
    public void FinishTransaction(CustomStoreProduct product, string? transactionId)
    {
        Log($"StripeStore::FinishTransaction: {product.StoreId}, {transactionId}");
        _unfinishedPurchases.RemoveFinished(product.StoreId, transactionId);
    }

    public async Task<bool> ReInitialize(StripeConfigurationParams stripeConfigurationParams)
    {
        Log("StripeStore::ReInitialize");
        if (IsConfigurationValid(stripeConfigurationParams) is { IsFailed: true } status)
        {
            Log(status.FailureReason!);
            return false;
        }

        Service.SetConfigurationParams(stripeConfigurationParams);
        var config = await Service.GetConfig(stripeConfigurationParams.Locale);
        if (config?.stripe?.pub_key == null)
        {
            Service.SetConfigurationParams(_settings);
            Log($"StripeStore::ReInitialize failed: {MissingKeyMessage}");
            return false;
        }

        _config = config;
        _settings = stripeConfigurationParams;
        Log("StripeStore::ReInitialize succeeded");
        return true;
    }

    public async Task<IReadOnlyList<StoreOffer>> FetchProducts(IReadOnlyList<CustomStoreProduct> products)
    {
        Log($"StripeStore::FetchProducts: len = {products.Count}");
        return await GetOffers(products, "StripeStore::FetchProducts failed: Could not retrieve products");
    }

    /// <summary>Checks the settings. The result contains an error if they are invalid.</summary>
    private static EventStatus<ConfigErrorType> IsConfigurationValid(StripeConfigurationParams parameters)
    {
        if (parameters.Token == null)
        {
            return new(ConfigErrorType.TokenNull, "Token cannot be null.");
        }

        var needsAuthHeaders = !IapService.IsJwt(parameters.Token);
        if (needsAuthHeaders && (parameters.AppId == null || parameters.NetworkId == null))
        {
            return new(ConfigErrorType.AuthHeadersNull, "AppId and NetworkId cannot be null with this token type.");
        }

        // Without a reason, the status is not a failure.
        return new(ConfigErrorType.Unknown, failureReason: null);
    }

    /// <summary>
    /// Reports the offers for the given products to the shop. The first call also reports the purchases that earlier runs left unfinished.
    /// </summary>
    private async Task FetchAndReportOffers(IReadOnlyList<CustomStoreProduct> products)
    {
        var offers = await GetOffers(products);
        await _startupTask;
        NotifyShop(callback => callback.OnProductsRetrieved(offers));
        if (_mustReportUnfinishedPurchases)
        {
            _mustReportUnfinishedPurchases = false;
            await ReportPurchasesFromEarlierRuns();
        }
    }

    /// <summary>Connects to the payment service and the payment plug-in. Reports a failure to the shop.</summary>
    private async Task StartService()
    {
        try
        {
            if (IsConfigurationValid(_settings) is { IsFailed: true } status)
            {
                NotifyShop(callback => callback.OnSetupFailed(ShopUnavailableReason.PurchasingUnavailable, status.FailureReason));
                return;
            }

            _service = new IapService(_settings);
            _config = await _service.GetConfig(_settings.Locale);
            if (_config?.stripe?.pub_key == null)
            {
                NotifyShop(static callback => callback.OnSetupFailed(ShopUnavailableReason.PurchasingUnavailable, $"{MissingKeyMessage}. Cannot purchase."));
                return;
            }

            _paymentPlugin = PlatformServices.Java.GetClass(BridgeClass).CreateObject(CallbackManager.GAME_OBJECT_NAME, CALLBACK_STRING);
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
            NotifyShop(callback => callback.OnSetupFailed(ShopUnavailableReason.PurchasingUnavailable, e.Message));
        }
    }

    /// <summary>Returns the payment service's offers for the given products, in the service's own order.</summary>
    private async Task<IReadOnlyList<StoreOffer>> GetOffers(IReadOnlyList<CustomStoreProduct> products, string? failureMessage = null)
    {
        var response = _service == null
            ? null
            : await _service.GetProducts(products, _settings.Currency, _settings.Locale, _settings.Country);
        if (response == null && failureMessage != null)
        {
            Log(failureMessage);
        }

        return [.. (response?.products ?? []).Where(IsRequested).Select(CreateOffer)];

        bool IsRequested(IapProduct? offer) => offer?.product_id != null && products.Any(product => product.StoreId == offer.product_id);
    }

    private static StoreOffer CreateOffer(IapProduct product)
    {
        // Larger amounts cannot be converted to a decimal number.
        var isPriceValid = Math.Abs(product.price_amount) < (double)decimal.MaxValue;
        return new StoreOffer(
            product.product_id!,
            product.display_price ?? "",
            product.name ?? "",
            product.description ?? "",
            product.currency ?? "",
            isPriceValid ? (decimal)product.price_amount : 0);
    }

    private StripeConfigurationParams ConvertToStripeConfigParams()
    {
#pragma warning disable CS0618 // Some games still use the obsolete setters.
        return new StripeConfigurationParams.Builder()
            .SetToken(_configuration.GetToken())
            .SetAppId(_configuration.GetAppId())
            .SetNetworkId(_configuration.GetNetworkId())
            .SetClientId(_configuration.GetClientId())
            .SetShouldDisplayProductDescription(_configuration.GetShouldDisplayProductDescription())
            .SetPlayerId(_configuration.GetPlayerId())
            .SetLocale(_configuration.GetLocale())
            .SetCountry(_configuration.GetCountry())
            .SetCurrency(_configuration.GetCurrency())
            .SetNetworkTimeout(_configuration.GetNetworkTimeout())
            .SetVendors(_configuration.GetVendors())
            .SetLogAction(_configuration.LogAction)
            .Build();
#pragma warning restore CS0618
    }

    private void Log(string message) => SafeInvoker.Run(_settings.LogAction, message);

    /// <summary>
    /// Calls the shop's callback, and logs its exceptions. They are not passed on, because the caller would treat them as a failure and
    /// report the purchase a second time.
    /// </summary>
    private void NotifyShop(Action<IStoreCallback> report)
    {
        if (_callback != null)
        {
            SafeInvoker.Run(report, _callback);
        }
    }

    /// <summary>
    /// The result of checking the store's configuration or a purchase. If the check has failed, contains the type of the error and the
    /// reason.
    /// </summary>
    public sealed class EventStatus<T>(T errorType, string? failureReason)
    {
        /// <summary>The reason why the check has failed, or null if it has passed.</summary>
        public string? FailureReason => failureReason;

        public T ErrorType => errorType;

        public bool IsFailed => FailureReason != null;
    }
}
