using System.Globalization;
using Newtonsoft.Json.Linq;
using Nexo;
using Outside.Shop;
using Vrelworks.Framework.Services.Qdk;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Quenza.Nexo.IAP;

/// <summary>
/// Asks the publisher's payment service. No error leaves a call: it ends as a warning in the log and a missing answer. Calls begin and end
/// on the main thread.
/// </summary>
public sealed partial class IapService : IDisposable
{
    public const string GET_CONFIG_ENDPOINT = VQH4CommonConsts.QApi.BaseUrl + "/iap/v3/config?store=direct_pay_android";
    public const string PRODUCTS_ENDPOINT = VQH4CommonConsts.QApi.BaseUrl + "/iap/v3/products";
    public const string INITIALIZE_PURCHASE_ENDPOINT = VQH4CommonConsts.QApi.BaseUrl + "/iap/v3/transactions/initialize";
    public const string PURCHASES_ENDPOINT = VQH4CommonConsts.QApi.BaseUrl + "/iap/v3/purchases";
    public const string FAILED_TRANSACTIONS_ENDPOINT = VQH4CommonConsts.QApi.BaseUrl + "/iap/v3/failed_transactions";
    public const string TRACK_EVENT_ENDPOINT = VQH4CommonConsts.QApi.BaseUrl + "/track/events";

    private StripeConfigurationParams _params;

    public IapService(StripeConfigurationParams stripeConfigurationParams)
    {
        ArgumentNullException.ThrowIfNull(stripeConfigurationParams);
        _params = stripeConfigurationParams;
    }

    /// <summary>Changes who asks. What is under way is given up and ends as failed.</summary>
    public void SetConfigurationParams(StripeConfigurationParams stripeConfigurationParams)
    {
        ArgumentNullException.ThrowIfNull(stripeConfigurationParams);
        CancelPendingRequests();
        _params = stripeConfigurationParams;
    }

    /// <summary>Gives up what is under way.</summary>
    public void Dispose()
    {
        if (!_pending.IsCancellationRequested)
        {
            _pending.Cancel();
            _pending.Dispose();
        }
    }

    public Task<GetConfigResponse?> GetConfig(string? locale) =>
        Ask<GetConfigResponse>(nameof(GetConfig), HttpMethod.Get, $"{GET_CONFIG_ENDPOINT}&locale={locale}", null);

    public Task<GetProductsResponse?> GetProducts(
        IReadOnlyCollection<StoreArticle> products, string? currency, string? locale, string? country) =>
        Ask<GetProductsResponse>(nameof(GetProducts), HttpMethod.Post, PRODUCTS_ENDPOINT, new GetProductsRequest
        {
            currency = currency,
            locale = locale,
            country_of_purchase = country,
            product_ids = [.. products.Select(static product => product.StoreId)],
        });

    public Task<InitializePurchaseResponse?> InitializePurchase(
        string productId, string requestId, List<string>? vendors, string? country, string? currency, string? locale) =>
        Ask<InitializePurchaseResponse>(
            nameof(InitializePurchase),
            HttpMethod.Post,
            INITIALIZE_PURCHASE_ENDPOINT,
            new InitializePurchaseRequest
            {
                product_id = productId,
                request_id = requestId,
                request_date = Clock.UtcNow.ToString("yyyy-MM-dd'T'HH:mm:ss'Z'", CultureInfo.GetCultureInfo("en-US")),
                client_id = _params.ClientId,
                vendors = vendors,
                localized_currency = currency,
                locale = locale,
                country_of_purchase = country,
            });

    /// <summary>Unlike the other calls, a refusal of the server is an answer here.</summary>
    public async Task<PurchaseResponse?> MakePurchase(PurchaseRequest purchaseRequest)
    {
        try
        {
            using var response = await SendAndLogRequestWithRetries(HttpMethod.Post, PURCHASES_ENDPOINT, purchaseRequest);
            var answer = new PurchaseResponse { httpStatusCode = (int)response.StatusCode };
            if (response.IsSuccessStatusCode)
            {
                var body = RecordJson.Read<JObject>(await ReadAndCheck(response));
                answer.status = (bool?)body?["status"] ?? false;
                answer.transactionId = (string?)(body?["transaction"] as JObject)?["transaction_identifier"];
            }

            return answer;
        }
        catch (Exception e)
        {
            LogWithShortenedStackTrace(MessageKind.Warning, e, nameof(MakePurchase));
            return null;
        }
    }

    /// <summary>Whether the server has written it down.</summary>
    public async Task<bool> LogFailedTransaction(FailedTransactionRequest failedTransactionRequest) => await Ask<FailedTransactionResponse>(
        nameof(LogFailedTransaction), HttpMethod.Post, FAILED_TRANSACTIONS_ENDPOINT, failedTransactionRequest) is { status: true };

    /// <summary>Returns at once; nobody hears whether the event has arrived.</summary>
    public void LogTrackEvent(
        string? eventName,
        string? eventVersion,
        string? counter,
        int value,
        string? kingdom,
        string? phylum,
        string? clazz,
        string? family,
        string? genus,
        string? milestone)
    {
        var record = new JObject
        {
            ["qtrackEvent"] = $"{eventName}.{eventVersion}",
            ["counter"] = counter,
            ["value"] = value,
            ["kingdom"] = kingdom,
            ["phylum"] = phylum,
            ["class"] = clazz,
            ["family"] = family,
            ["genus"] = genus,
            ["milestone"] = milestone,
        };
        _ = SendQuietly(TRACK_EVENT_ENDPOINT, new TrackEventRequest
        {
            clientId = _params.ClientId,
            playerId = _params.PlayerId,
            batches = [new TrackBatch { records = [record], batchUuid = $"{Guid.NewGuid()}" }],
        });
    }

    private async Task<T?> Ask<T>(string caller, HttpMethod method, string address, object? body)
        where T : class
    {
        try
        {
            return RecordJson.Read<T>(await SendRequestAndParseResponseWithLogging(method, address, body));
        }
        catch (Exception e)
        {
            LogWithShortenedStackTrace(MessageKind.Warning, e, caller);
            return null;
        }
    }

    private async Task SendQuietly(string address, object body)
    {
        try
        {
            (await SendAndLogRequestWithRetries(HttpMethod.Post, address, body)).Dispose();
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException)
        {
            // An event is not worth a warning.
        }
        catch (Exception e)
        {
            LogWithShortenedStackTrace(MessageKind.Warning, e, nameof(LogTrackEvent));
        }
    }
}
