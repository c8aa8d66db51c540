using Nexo;
using Outside;
using Outside.Phone;
using Outside.Shop;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Quenza.Nexo.IAP;

/// <summary>
/// Sells without the phone's shop: prices and payments come from the publisher's payment service, and the player pays in the sheet of the
/// payment plug-in. Everything happens on the main thread.
/// </summary>
public sealed partial class StripeStore : ICustomStore, IStripeStoreExtension, IDisposable
{
    private const string ON_PURCHASE_CALLBACK_STRING = "onPurchaseCallback";
    private const string CALLBACK_STRING = "0|1|onPurchaseCallback|3|4|5|6";
    private const string BridgeClass = "com.quenza.payments.PaymentBridge";
    private const string NoKey = "Could not retrieve Stripe publishable key";

    private readonly IStripeStoreConfigurationInternal _configuration;
    private readonly UnfinishedPurchases _unfinished = new();
    private StripeConfigurationParams _params = new StripeConfigurationParams.Builder().Build();
    private IStoreCallback? _callback;
    private IapService? _service;
    private JavaObject? _bridge;
    private GetConfigResponse? _config;
    private Task _start = Task.CompletedTask;
    private bool _hasToTellUnfinished;

    public StripeStore(IStripeStoreConfigurationInternal configuration)
    {
        _configuration = configuration;
        _ = CallbackManager.Instance;
        CallbackManager.RegisterCallback(ON_PURCHASE_CALLBACK_STRING, OnPurchaseCallback);
    }

    private IapService Service => _service ?? throw new InvalidOperationException("The card store has not been initialized.");

    /// <summary>Makes room for the callbacks of another store.</summary>
    public void Dispose()
    {
        CallbackManager.UnregisterCallback(ON_PURCHASE_CALLBACK_STRING, OnPurchaseCallback);
        _service?.Dispose();
    }

    public void Initialize(IStoreCallback callback)
    {
        _params = _configuration.GetConfigurationParams() ?? ConvertToStripeConfigParams();
        Log("StripeStore::Initialize");
        (_callback, _hasToTellUnfinished) = (callback, true);
        _start = Start();
    }

    public void RetrieveProducts(IReadOnlyList<StoreArticle> products)
    {
        Log($"StripeStore::RetrieveProducts: len = {products.Count}");
        Guard.Watch(Retrieve());

        async Task Retrieve()
        {
            var offers = await GetOffers(products);
            await _start;
            Tell(callback => callback.OnProductsRetrieved(offers));
            if (_hasToTellUnfinished)
            {
                _hasToTellUnfinished = false;
                await TellUnfinished();
            }
        }
    }

    /// <summary>The transaction is told no more.</summary>
    public void FinishTransaction(StoreArticle product, string? transactionId)
    {
        Log($"StripeStore::FinishTransaction: {product.StoreId}, {transactionId}");
        _unfinished.Finish(product.StoreId, transactionId);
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
            Service.SetConfigurationParams(_params);
            Log($"StripeStore::ReInitialize failed: {NoKey}");
            return false;
        }

        (_config, _params) = (config, stripeConfigurationParams);
        Log("StripeStore::ReInitialize succeeded");
        return true;
    }

    public async Task<IReadOnlyList<StoreOffer>> FetchProducts(IReadOnlyList<StoreArticle> products)
    {
        Log($"StripeStore::FetchProducts: len = {products.Count}");
        return await GetOffers(products, "StripeStore::FetchProducts failed: Could not retrieve products");
    }

    private static EventStatus<ConfigErrorType> IsConfigurationValid(StripeConfigurationParams parameters)
    {
        if (parameters.Token == null)
        {
            return new(ConfigErrorType.TokenNull, "Token cannot be null.");
        }

        return !IapService.IsJwt(parameters.Token) && (parameters.AppId == null || parameters.NetworkId == null)
            ? new(ConfigErrorType.AuthHeadersNull, "AppId and NetworkId cannot be null with this token type.")
            : new(ConfigErrorType.Unknown, null);
    }

    private async Task Start()
    {
        try
        {
            if (IsConfigurationValid(_params) is { IsFailed: true } status)
            {
                Tell(callback => callback.OnSetupFailed(ShopClosure.PurchasingUnavailable, status.FailureReason));
                return;
            }

            _service = new IapService(_params);
            _config = await _service.GetConfig(_params.Locale);
            if (_config?.stripe?.pub_key != null)
            {
                _bridge = Surroundings.Java.Bind(BridgeClass).New(CallbackManager.GAME_OBJECT_NAME, CALLBACK_STRING);
                return;
            }

            Tell(static callback => callback.OnSetupFailed(ShopClosure.PurchasingUnavailable, $"{NoKey}. Cannot purchase."));
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
            Tell(callback => callback.OnSetupFailed(ShopClosure.PurchasingUnavailable, e.Message));
        }
    }

    /// <summary>What the service sells of the wanted things, in its order.</summary>
    private async Task<IReadOnlyList<StoreOffer>> GetOffers(IReadOnlyList<StoreArticle> products, string? failure = null)
    {
        var answer = _service == null ? null : await _service.GetProducts(products, _params.Currency, _params.Locale, _params.Country);
        if (answer == null && failure != null)
        {
            Log(failure);
        }

        bool IsWanted(IapProduct? offer) => offer?.product_id != null && products.Any(product => product.StoreId == offer.product_id);
        return
        [
            .. (answer?.products ?? []).Where(IsWanted).Select(
                static offer => new StoreOffer(
                    offer.product_id!,
                    offer.display_price ?? "",
                    offer.name ?? "",
                    offer.description ?? "",
                    offer.currency ?? "",
                    Math.Abs(offer.price_amount) < (double)decimal.MaxValue ? (decimal)offer.price_amount : 0)),
        ];
    }

    private StripeConfigurationParams ConvertToStripeConfigParams()
    {
#pragma warning disable CS0618 // Games that set value by value are served as well.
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

    private void Log(string message) => Guard.Run(_params.LogAction, message);

    /// <summary>Errors of whoever hears it are his own, so that nothing is told twice.</summary>
    private void Tell(Action<IStoreCallback> report)
    {
        if (_callback != null)
        {
            Guard.Run(report, _callback);
        }
    }

    /// <summary>How a check has ended.</summary>
    public sealed class EventStatus<T>(T errorType, string? failureReason)
    {
        /// <summary>None when all is well.</summary>
        public string? FailureReason => failureReason;

        public T ErrorType => errorType;

        public bool IsFailed => FailureReason != null;
    }
}
