/*
 * Turns calls into HTTP requests to the payment service and its JSON answers into response
 * objects. Except for purchases and events, calls go through SendRequest, which counts a status
 * outside 200 to 299 as a failure. MakePurchase needs the status code and LogTrackEvent ignores
 * the answer, so both reach SendAndLogRequestWithRetries without that check. The requests share
 * _settings and one cancellation source, which SetConfigurationParams replaces together. After
 * Dispose, calls fail until SetConfigurationParams has created a new source.
 */
using System.Globalization;
using Newtonsoft.Json.Linq;
using Nexo;
using Outside.Shop;
using Vrelworks.Framework.Services.Qdk;
using static Quenza.Nexo.IAP.IStripeStoreConfiguration;

namespace Quenza.Nexo.IAP;

/// <summary>
/// Sends requests to the publisher's payment service. If a request fails, the call logs a warning and returns null instead of throwing.
/// </summary>
/// <remarks>Must be used on the main thread.</remarks>
public sealed partial class IapService : IDisposable
{
    public const string GET_CONFIG_ENDPOINT = VQH4CommonConsts.QApi.BaseUrl + "/iap/v3/config?store=direct_pay_android";
    public const string PRODUCTS_ENDPOINT = VQH4CommonConsts.QApi.BaseUrl + "/iap/v3/products";
    public const string INITIALIZE_PURCHASE_ENDPOINT = VQH4CommonConsts.QApi.BaseUrl + "/iap/v3/transactions/initialize";
    public const string PURCHASES_ENDPOINT = VQH4CommonConsts.QApi.BaseUrl + "/iap/v3/purchases";
    public const string FAILED_TRANSACTIONS_ENDPOINT = VQH4CommonConsts.QApi.BaseUrl + "/iap/v3/failed_transactions";
    public const string TRACK_EVENT_ENDPOINT = VQH4CommonConsts.QApi.BaseUrl + "/track/events";

    /// <summary>
    /// A request copies this reference when it starts, so its retries keep the same token and
    /// delays even if the field is replaced meanwhile.
    /// </summary>
    private StripeConfigurationParams _settings;

    public IapService(StripeConfigurationParams stripeConfigurationParams)
    {
        ArgumentNullException.ThrowIfNull(stripeConfigurationParams);
        _settings = stripeConfigurationParams;
    }

    /// <summary>The token of the player in whose name requests are sent.</summary>
    internal string? PlayerToken => _settings.Token;

    /// <summary>The ID of the player in whose name requests are sent, or null if the configuration does not contain it.</summary>
    internal long? PlayerId => _settings.PlayerId;

    /// <summary>Replaces the configuration. Pending requests are cancelled and count as failed.</summary>
    public void SetConfigurationParams(StripeConfigurationParams stripeConfigurationParams)
    {
        // Checked before anything is cancelled, so a null argument leaves the pending requests and
        // the old settings untouched.
        ArgumentNullException.ThrowIfNull(stripeConfigurationParams);
        CancelPendingRequests();
        _settings = stripeConfigurationParams;
    }

    /// <summary>Cancels all pending requests.</summary>
    public void Dispose()
    {
        // The source stays in the field after it is disposed, and cancelling it again would throw.
        // The check lets Dispose run twice, and SetConfigurationParams run after Dispose.
        if (!_cancellation.IsCancellationRequested)
        {
            _cancellation.Cancel();
            _cancellation.Dispose();
        }
    }

    /// <summary>
    /// The endpoint already contains a query, so the locale is appended with an ampersand. A null
    /// locale sends an empty value.
    /// </summary>
    public Task<GetConfigResponse?> GetConfig(string? locale) =>
        SendRequest<GetConfigResponse>(nameof(GetConfig), HttpMethod.Get, $"{GET_CONFIG_ENDPOINT}&locale={locale}", null);

    public Task<GetProductsResponse?> GetProducts(
        IReadOnlyCollection<CustomStoreProduct> products, string? currency, string? locale, string? country) =>
        SendRequest<GetProductsResponse>(nameof(GetProducts), HttpMethod.Post, PRODUCTS_ENDPOINT, new GetProductsRequest
        {
            currency = currency,
            locale = locale,
            country_of_purchase = country,
            product_ids = [.. products.Select(static product => product.StoreId)],
        });

    /// <summary>
    /// The body is serialized once, before the first attempt, so retries repeat the same request ID
    /// and date. The quoted Z in the date format is plain text and converts nothing, so the time
    /// must already be in UTC. The fixed culture keeps the phone's language from changing the
    /// calendar or the time separator.
    /// </summary>
    public Task<InitializePurchaseResponse?> InitializePurchase(
        string productId, string requestId, List<string>? vendors, string? country, string? currency, string? locale) =>
        SendRequest<InitializePurchaseResponse>(
            nameof(InitializePurchase),
            HttpMethod.Post,
            INITIALIZE_PURCHASE_ENDPOINT,
            new InitializePurchaseRequest
            {
                product_id = productId,
                request_id = requestId,
                request_date = Clock.UtcNow.ToString("yyyy-MM-dd'T'HH:mm:ss'Z'", CultureInfo.GetCultureInfo("en-US")),
                client_id = _settings.ClientId,
                vendors = vendors,
                localized_currency = currency,
                locale = locale,
                country_of_purchase = country,
            });

    /// <summary>Charges the player. Unlike the other calls, returns a response even if the server refuses the request.</summary>
    public async Task<PurchaseResponse?> MakePurchase(PurchaseRequest purchaseRequest)
    {
        try
        {
            // A refusal such as 402 arrives here as a normal response, and so does a 500 once the
            // retries are used up. Both return only the status code, with the other fields left at
            // their defaults. Null means that no usable answer came, so it does not prove that the
            // player was not charged.
            using var response = await SendAndLogRequestWithRetries(HttpMethod.Post, PURCHASES_ENDPOINT, purchaseRequest);
            var purchaseResponse = new PurchaseResponse { httpStatusCode = (int)response.StatusCode };
            if (response.IsSuccessStatusCode)
            {
                var body = RecordJson.Read<JObject>(await ReadJson(response));
                var status = (bool?)body?["status"];
                purchaseResponse.status = status ?? false;
                // Keeps an explicit refusal apart from an answer that says nothing. An empty body
                // without a content type is read as {}, which gives status false and
                // isStatusMissing true.
                purchaseResponse.isStatusMissing = status == null;
                purchaseResponse.transactionId = (string?)(body?["transaction"] as JObject)?["transaction_identifier"];
            }

            return purchaseResponse;
        }
        catch (Exception e)
        {
            LogWithShortenedStackTrace(MessageKind.Warning, e, nameof(MakePurchase));
            return null;
        }
    }

    /// <summary>Reports a failed purchase, and returns whether the server has recorded it.</summary>
    public async Task<bool> LogFailedTransaction(FailedTransactionRequest failedTransactionRequest)
    {
        var response = await SendRequest<FailedTransactionResponse>(
            nameof(LogFailedTransaction), HttpMethod.Post, FAILED_TRANSACTIONS_ENDPOINT, failedTransactionRequest);
        // A failed call gives a null response and therefore false, the same as a server that
        // answers without recording the purchase.
        return response?.status == true;
    }

    /// <summary>Sends an event without waiting for the result.</summary>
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
        // Null arguments become JSON nulls, so the record has the same keys for each event. The
        // name and version are joined with a dot: "shop" and "2" give "shop.2".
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
        // The task can be dropped because SendEvent catches its own exceptions. The batch ID is
        // created once per event, so retries of the same event carry the same ID.
        _ = SendEvent(TRACK_EVENT_ENDPOINT, new TrackEventRequest
        {
            clientId = _settings.ClientId,
            playerId = _settings.PlayerId,
            batches = [new TrackBatch { records = [record], batchUuid = $"{Guid.NewGuid()}" }],
        });
    }

    /// <summary>
    /// Converts an exception from sending, from the status check or from parsing into a logged
    /// warning and null. This includes cancellation, so a call that SetConfigurationParams
    /// interrupts also returns null, and callers must check for it. The caller's name only labels
    /// the log entry.
    /// </summary>
    private async Task<T?> SendRequest<T>(string caller, HttpMethod method, string url, object? body)
        where T : class
    {
        try
        {
            return RecordJson.Read<T>(await SendRequestAndParseResponseWithLogging(method, url, body));
        }
        catch (Exception e)
        {
            LogWithShortenedStackTrace(MessageKind.Warning, e, caller);
            return null;
        }
    }

    private async Task SendEvent(string url, object body)
    {
        try
        {
            // The status is not examined: a 400 ends the call silently, while a 503 is retried
            // first. The response is only disposed.
            using var response = await SendAndLogRequestWithRetries(HttpMethod.Post, url, body);
        }
        catch (Exception e) when (e is HttpRequestException or OperationCanceledException)
        {
            // A lost event is not worth a warning.
        }
        catch (Exception e)
        {
            LogWithShortenedStackTrace(MessageKind.Warning, e, nameof(LogTrackEvent));
        }
    }
}
