using Newtonsoft.Json.Linq;
using Nexo;
using Outside.Cards;
using Outside.Shop;

namespace Quenza.Nexo.IAP;

/// <content>Handles a purchase, from the initial checks to the report of its result.</content>
public sealed partial class StripeStore
{
    private const int FirstPaymentErrorCode = 29_000;
    private const int PaymentErrorCodeCount = 1000;
    private const string UnknownProduct = "unknown";

    /// <summary>Returns whether an error code of the plug-in describes a problem with the payment.</summary>
    public static bool IsIapError(int code) => code is >= FirstPaymentErrorCode and < FirstPaymentErrorCode + PaymentErrorCodeCount;

    public void Purchase(CustomStoreProduct product, string? developerPayload)
    {
        Log($"StripeStore::Purchase: {product.StoreId}, {developerPayload}");
        _ = RunPurchaseStep(product.StoreId, () => StartPurchase(product, $"{Guid.NewGuid()}"));
    }

    private static EventStatus<PurchaseErrorType> GetPurchaseBlockStatus(InitializePurchaseResponse? response) => response switch
    {
        null => new(PurchaseErrorType.InitializeNullResponseError, "Could not initialize purchase."),
        { screen_result: { success: false } screen } =>
            new(PurchaseErrorType.InitializeScreenError, $"Screen error: {screen.error}. Disallowing purchase."),
        { auth_result: { success: false } authorization } =>
            new(PurchaseErrorType.InitializeAuthError, $"Authorization error: {authorization.error}. Disallowing purchase."),
        { availability_result: { success: false } availability } =>
            new(PurchaseErrorType.InitializeAvailabilityError, $"Availability error: {availability.error}. Disallowing purchase."),
        // Without a reason, the purchase is not blocked.
        _ => new(PurchaseErrorType.Unknown, failureReason: null),
    };

    private static bool IsPaymentRefused(PurchaseResponse? response) =>
        response is { isStatusMissing: false } && PaymentStatusCodes.IsPaymentRefused(response.httpStatusCode);

    /// <summary>
    /// Runs one step of a purchase. If the step throws, the purchase is reported as failed, because it would otherwise stay pending
    /// indefinitely.
    /// </summary>
    private async Task RunPurchaseStep(string? productId, Func<Task> step)
    {
        try
        {
            await step();
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
            NotifyShop(callback => callback.OnPurchaseFailed(productId, PurchaseFailureReason.Unknown, e.Message));
        }
    }

    /// <summary>Checks whether the player may buy the product, and then opens the payment plug-in's form.</summary>
    private async Task StartPurchase(CustomStoreProduct product, string requestId)
    {
        Track("initiated", product.StoreId, milestone: requestId);
        Track("initiated_detail", product.StoreId, family: requestId);
        var response = await Service.InitializePurchase(
            product.StoreId, requestId, _settings.StripeVendors, _settings.Country, _settings.Currency, _settings.Locale);
        if (GetPurchaseBlockStatus(response) is { IsFailed: true } status)
        {
            Log(status.FailureReason!);
            NotifyGame((int)status.ErrorType, status.FailureReason, product.StoreId);
            NotifyShop(callback => callback.OnPurchaseFailed(product.StoreId, PurchaseFailureReason.PurchasingUnavailable, status.FailureReason));
            return;
        }

        Track("store_purchase_started", product.StoreId, family: "", milestone: requestId);
        var request = RecordJson.Write(CreateRequest(product, requestId, response!));
        var paymentPlugin = _paymentPlugin;
        var publicKey = _config?.stripe?.pub_key;
        if (paymentPlugin == null || publicKey == null)
        {
            throw new InvalidOperationException("The card store cannot start a payment, because the payment plug-in or its key is missing.");
        }

        _unfinishedPurchases.Add(product.StoreId, requestId);
        paymentPlugin.Call("purchase", publicKey, request);
    }

    private StripeLibraryPurchaseRequest CreateRequest(CustomStoreProduct product, string requestId, InitializePurchaseResponse response)
    {
        var shopProduct = _callback!.Products.FirstOrDefault(candidate => candidate.Id == product.Id)
            ?? throw new InvalidOperationException($"'{product.Id}' is not among the products of the shop.");

        // A JWT needs no additional IDs.
        var isJwt = IapService.IsJwt(_settings.Token);
        return new StripeLibraryPurchaseRequest
        {
            vendors = response.vendors,
            product = new ProductData
            {
                name = shopProduct.Title,
                id = product.StoreId,
                description = _settings.ShouldDisplayProductDescription ? shopProduct.Description : "",
            },
            request = new RequestData { id = requestId },
            user = new UserData(response.player_data, _settings.Locale, _settings.Country),
            http = new HttpData
            {
                headers = new HttpDataHeaders
                {
                    token = _settings.Token,
                    snid = isJwt ? null : _settings.NetworkId,
                    appId = isJwt ? null : _settings.AppId,
                },
                body = new HttpDataBody { client_id = _settings.ClientId },
            },
            localizations = _config?.localizations,
            blocked_methods = _config?.blocked_methods,
        };
    }

    private void OnPurchaseCallback(CallbackResponse callbackResponse)
    {
        Log($"StripeStore::OnPurchaseCallback: {callbackResponse}");
        var callbackData = callbackResponse.GetDataObject();
        var productId = callbackData?["productId"] is JValue { Value: string id } ? id : null;
        _ = RunPurchaseStep(productId, () => HandleCallback(callbackResponse, callbackData));
    }

    /// <summary>Continues a purchase with the payment plug-in's response.</summary>
    private async Task HandleCallback(CallbackResponse response, JObject? purchaseData)
    {
        if (purchaseData == null)
        {
            throw new FormatException("The callback of the payment plug-in contains no purchase data.");
        }

        var productId = (string?)purchaseData["productId"];
        var requestId = (string?)purchaseData["requestId"];
        Track("purchase_callback", productId, family: "complete", milestone: requestId);
        if (response.GetError() is not { } error)
        {
            await ChargePlayer(purchaseData, productId, requestId);
            return;
        }

        switch (error.errorCode)
        {
            case (int)PurchaseErrorType.Cancelled:
                Track("purchase_callback", productId, family: "stripe_store", genus: "cancel", milestone: requestId);
                CancelPurchase(productId, requestId, error.errorMessage);
                break;
            case (int)PurchaseErrorType.CompletedInApp:
                // The plug-in reports a payment that it has already completed as an error.
                var transaction = purchaseData["transaction"] as JObject;
                CompletePurchase(productId, requestId, (string?)transaction?["transaction_identifier"]);
                break;
            default:
                var isDeclined = error.errorCode == (int)PurchaseErrorType.Failed || IsIapError(error.errorCode);
                var reason = isDeclined ? PurchaseFailureReason.PaymentDeclined : PurchaseFailureReason.Unknown;
                var failure = CreateFailure($"{error.errorCode}", error.errorMessage, productId, requestId);
                await FailPurchase(failure, reason, error.errorCode);
                break;
        }
    }

    /// <summary>Charges the player after they have chosen a payment method.</summary>
    private async Task ChargePlayer(JObject purchaseData, string? productId, string? requestId)
    {
        var paymentMethodId = (string?)purchaseData["id"];
        var vendor = (string?)purchaseData["vendor"];
        var isUsingSavedCard = (bool?)purchaseData["isUsingSavedCard"] ?? false;
        var shouldSaveCard = (bool?)purchaseData["shouldSaveCard"] ?? false;
        var isGoogleWallet = vendor == IStripeStoreConfiguration.Vendors.GoogleWalletStripe;
        var request = new PurchaseRequest
        {
            product_id = productId,
            request_id = requestId,
            client_id = _settings.ClientId,
            save_card = shouldSaveCard && !isUsingSavedCard,
            vendor = vendor,
            card_to_charge = isUsingSavedCard ? paymentMethodId : null,
            payment_source_id = isUsingSavedCard ? null : paymentMethodId,
            payment_intent_id = isGoogleWallet ? (string?)purchaseData["intentId"] : null,
            receipt_email = (string?)purchaseData["email"],
        };
        var playerToken = Service.PlayerToken;
        var playerId = Service.PlayerId;
        var response = await Service.MakePurchase(request);

        // The configuration may have been replaced in the meantime, because the token was renewed or another player has signed in.
        var isSamePlayer = Service.PlayerToken == playerToken || (playerId != null && Service.PlayerId == playerId);
        if (response == null && isSamePlayer)
        {
            // The player may have been charged although no response arrived. The server charges each request ID only once, so the request
            // can be repeated safely.
            response = await Service.MakePurchase(request);
        }

        if (response is { status: true })
        {
            CompletePurchase(productId, requestId, response.transactionId);
            return;
        }

        var errorMessage = $"Request failed with status code {response?.httpStatusCode}";
        var failure = CreateFailure($"{PurchaseErrorType.Failed}", errorMessage, productId, requestId);
        await FailPurchase(failure, PurchaseFailureReason.PaymentDeclined, (int)PurchaseErrorType.Failed);
    }

    private void CompletePurchase(string? productId, string? requestId, string? transactionId)
    {
        Track("completed", productId, genus: transactionId, milestone: requestId);
        transactionId ??= $"{Guid.NewGuid()}";
        _unfinishedPurchases.MarkAsPaid(productId, requestId, transactionId);
        NotifyShop(callback => callback.OnPurchaseSucceeded(productId, "", transactionId));
    }

    private void CancelPurchase(string? productId, string? requestId, string? cancelMessage)
    {
        _unfinishedPurchases.Remove(requestId);
        Track("cancelled", productId, milestone: requestId);
        NotifyGame((int)PurchaseErrorType.Cancelled, cancelMessage, productId ?? UnknownProduct);
        NotifyShop(callback => callback.OnPurchaseFailed(productId, PurchaseFailureReason.UserCancelled, cancelMessage));
    }

    /// <summary>
    /// Reports a failed purchase, but keeps it in the list of unfinished purchases. A lost response may have hidden a successful payment,
    /// so the next start checks again.
    /// </summary>
    private async Task FailPurchase(FailedTransactionRequest failure, PurchaseFailureReason reason, int errorCode)
    {
        if (!await Service.LogFailedTransaction(failure))
        {
            Log("Could not log failed transaction");
        }

        Track("failed", failure.product_id, failure.error_code, failure.error_message, failure.request_id);
        NotifyGame(errorCode, failure.error_message, failure.product_id);
        NotifyShop(callback => callback.OnPurchaseFailed(failure.product_id, reason, failure.error_message));
    }

    /// <summary>
    /// Reports payments from earlier runs to the shop. If a payment's result is unknown, requests it from the server first.
    /// </summary>
    private async Task ReportPurchasesFromEarlierRuns()
    {
        foreach (var purchase in _unfinishedPurchases.UnresolvedPurchases)
        {
            // Without a payment method, the server can return the transaction of the old request ID but cannot charge the player.
            var request = new PurchaseRequest
            {
                product_id = purchase.ProductId,
                request_id = purchase.RequestId,
                client_id = _settings.ClientId,
            };
            var response = _service == null ? null : await _service.MakePurchase(request);
            if (response is { status: true })
            {
                _unfinishedPurchases.MarkAsPaid(purchase.ProductId, purchase.RequestId, response.transactionId ?? $"{Guid.NewGuid()}");
            }
            else if (IsPaymentRefused(response) && !purchase.MayBeProcessing())
            {
                // The server also refuses while the bank is still processing the payment, so a recent purchase is kept.
                _unfinishedPurchases.Remove(purchase.RequestId);
            }
        }

        foreach (var purchase in _unfinishedPurchases.PaidPurchases)
        {
            NotifyShop(callback => callback.OnPurchaseSucceeded(purchase.ProductId, receipt: "", purchase.TransactionId!));
        }
    }

    private static FailedTransactionRequest CreateFailure(
        string errorCode, string? errorMessage, string? productId, string? requestId) => new()
        {
            error_code = errorCode,
            error_message = errorMessage,
            product_id = productId ?? UnknownProduct,
            request_id = requestId,
        };

    private void NotifyGame(int errorCode, string? errorMessage, string? productId)
    {
        if (_settings.OnPurchaseFailed is { } onPurchaseFailed)
        {
            var failureInfo = new FailedTransactionInfo { errorCode = errorCode, errorMessage = errorMessage, productId = productId };
            SafeInvoker.Run(onPurchaseFailed, failureInfo);
        }
    }

    /// <summary>Sends an analytics event about a purchase. The event's fields have the names of biological ranks.</summary>
    private void Track(string phylum, string? productId, string? family = null, string? genus = null, string? milestone = null) =>
        Service.LogTrackEvent(
            eventName: "count.iap_purchase",
            eventVersion: "1.0.0",
            counter: "inAppPurchase",
            value: 1,
            kingdom: "purchase",
            phylum,
            clazz: GetSanitizedProductId(productId),
            family,
            genus,
            milestone);

    /// <summary>
    /// Reverses the parts of a product ID, so that the most specific part comes first, and limits the length for analytics.
    /// </summary>
    private static string? GetSanitizedProductId(string? productId)
    {
        const int MaxLength = 45;
        if (productId == null)
        {
            return null;
        }

        var reversedId = string.Join('.', productId.Split('.').Reverse());
        return reversedId.Length > MaxLength ? reversedId[..MaxLength] : reversedId;
    }
}
