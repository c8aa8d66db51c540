using Newtonsoft.Json.Linq;
using Nexo;
using Outside.Cards;
using Outside.Shop;

namespace Quenza.Nexo.IAP;

/// <content>A purchase, from the question whether it may begin to the one report in which it ends.</content>
public sealed partial class StripeStore
{
    private const int FirstPaymentError = 29_000;
    private const int PaymentErrors = 1000;
    private const string UnknownProduct = "unknown";

    /// <summary>Whether a code of the plug-in says what is wrong with the payment.</summary>
    public static bool IsIapError(int code) => code is >= FirstPaymentError and < FirstPaymentError + PaymentErrors;

    public void Purchase(StoreArticle product, string? developerPayload)
    {
        Log($"StripeStore::Purchase: {product.StoreId}, {developerPayload}");
        _ = Attempt(product.StoreId, () => Begin(product, $"{Guid.NewGuid()}"));
    }

    private static EventStatus<PurchaseErrorType> GetPurchaseBlockStatus(InitializePurchaseResponse? answer) => answer switch
    {
        null => new(PurchaseErrorType.InitializeNullResponseError, "Could not initialize purchase."),
        { screen_result: { success: false } screen } =>
            new(PurchaseErrorType.InitializeScreenError, $"Screen error: {screen.error}. Disallowing purchase."),
        { auth_result: { success: false } authorization } =>
            new(PurchaseErrorType.InitializeAuthError, $"Authorization error: {authorization.error}. Disallowing purchase."),
        { availability_result: { success: false } availability } =>
            new(PurchaseErrorType.InitializeAvailabilityError, $"Availability error: {availability.error}. Disallowing purchase."),
        _ => new(PurchaseErrorType.Unknown, null),
    };

    private static bool IsRefusal(PurchaseResponse? answer) => answer != null && PaymentAnswer.IsRefusal(answer.httpStatusCode);

    /// <summary>A step that cannot go on ends the purchase, or it would hang for ever.</summary>
    private async Task Attempt(string? productId, Func<Task> step)
    {
        try
        {
            await step();
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
            Tell(callback => callback.OnPurchaseFailed(productId, PurchaseProblem.Unknown, e.Message));
        }
    }

    private async Task Begin(StoreArticle product, string requestId)
    {
        Track("initiated", product.StoreId, null, null, requestId);
        Track("initiated_detail", product.StoreId, requestId, null, null);
        var answer = await Service.InitializePurchase(
            product.StoreId, requestId, _params.StripeVendors, _params.Country, _params.Currency, _params.Locale);
        if (GetPurchaseBlockStatus(answer) is { IsFailed: true } status)
        {
            Log(status.FailureReason!);
            TellGame((int)status.ErrorType, status.FailureReason, product.StoreId);
            Tell(callback => callback.OnPurchaseFailed(product.StoreId, PurchaseProblem.PurchasingUnavailable, status.FailureReason));
            return;
        }

        Track("store_purchase_started", product.StoreId, "", null, requestId);
        var request = RecordJson.Write(CreateRequest(product, requestId, answer!));
        var (bridge, key) = (_bridge, _config?.stripe?.pub_key);
        if (bridge == null || key == null)
        {
            throw new InvalidOperationException("The card store has no key to let anybody pay.");
        }

        _unfinished.Begin(product.StoreId, requestId);
        bridge.Call("purchase", key, request);
    }

    private StripeLibraryPurchaseRequest CreateRequest(StoreArticle product, string requestId, InitializePurchaseResponse answer)
    {
        var sold = _callback!.Products.FirstOrDefault(sold => sold.Id == product.Id)
            ?? throw new InvalidOperationException($"'{product.Id}' is not among the products of the shop.");
        var isJwt = IapService.IsJwt(_params.Token);
        return new StripeLibraryPurchaseRequest
        {
            vendors = answer.vendors,
            product = new ProductData
            {
                name = sold.Title,
                id = product.StoreId,
                description = _params.ShouldDisplayProductDescription ? sold.Description : "",
            },
            request = new RequestData { id = requestId },
            user = new UserData(answer.player_data, _params.Locale, _params.Country),
            http = new HttpData
            {
                headers = new HttpDataHeaders
                {
                    token = _params.Token,
                    snid = isJwt ? null : _params.NetworkId,
                    appId = isJwt ? null : _params.AppId,
                },
                body = new HttpDataBody { client_id = _params.ClientId },
            },
            localizations = _config?.localizations,
            blocked_methods = _config?.blocked_methods,
        };
    }

    private void OnPurchaseCallback(CallbackResponse callbackResponse)
    {
        Log($"StripeStore::OnPurchaseCallback: {callbackResponse}");
        var data = callbackResponse.GetDataObject();
        _ = Attempt(data?["productId"] is JValue { Value: string productId } ? productId : null, () => Continue(callbackResponse, data));
    }

    private async Task Continue(CallbackResponse response, JObject? data)
    {
        if (data == null)
        {
            throw new FormatException("The payment plug-in does not say which purchase it means.");
        }

        var (productId, requestId) = ((string?)data["productId"], (string?)data["requestId"]);
        Track("purchase_callback", productId, "complete", null, requestId);
        switch (response.GetError())
        {
            case null:
                await Pay(data, productId, requestId);
                break;
            case { errorCode: (int)PurchaseErrorType.Cancelled } error:
                Track("purchase_callback", productId, "stripe_store", "cancel", requestId);
                CancelPurchase(productId, requestId, error.errorMessage);
                break;
            case { errorCode: (int)PurchaseErrorType.CompletedInApp }:
                CompletePurchase(productId, requestId, (string?)(data["transaction"] as JObject)?["transaction_identifier"]);
                break;
            case var error:
                var isDeclined = error.errorCode == (int)PurchaseErrorType.Failed || IsIapError(error.errorCode);
                await FailPurchase(
                    CreateFailure($"{error.errorCode}", error.errorMessage, productId, requestId),
                    isDeclined ? PurchaseProblem.PaymentDeclined : PurchaseProblem.Unknown,
                    error.errorCode);
                break;
        }
    }

    /// <summary>The player has chosen how to pay; now the server takes the money.</summary>
    private async Task Pay(JObject data, string? productId, string? requestId)
    {
        var (id, vendor) = ((string?)data["id"], (string?)data["vendor"]);
        var isUsingSavedCard = (bool?)data["isUsingSavedCard"] ?? false;
        var request = new PurchaseRequest
        {
            product_id = productId,
            request_id = requestId,
            client_id = _params.ClientId,
            save_card = !isUsingSavedCard && ((bool?)data["shouldSaveCard"] ?? false),
            vendor = vendor,
            card_to_charge = isUsingSavedCard ? id : null,
            payment_source_id = isUsingSavedCard ? null : id,
            payment_intent_id = vendor == IStripeStoreConfiguration.Vendors.GoogleWalletStripe ? (string?)data["intentId"] : null,
            receipt_email = (string?)data["email"],
        };

        // Who does not answer may have taken the money. He takes it once for each request id, so the same question finds it out.
        var answer = await Service.MakePurchase(request) ?? await Service.MakePurchase(request);
        if (answer is { status: true })
        {
            CompletePurchase(productId, requestId, answer.transactionId);
            return;
        }

        await FailPurchase(
            CreateFailure($"{PurchaseErrorType.Failed}", $"Request failed with status code {answer?.httpStatusCode}", productId, requestId),
            PurchaseProblem.PaymentDeclined,
            (int)PurchaseErrorType.Failed);
    }

    private void CompletePurchase(string? productId, string? requestId, string? transactionId)
    {
        Track("completed", productId, null, transactionId, requestId);
        transactionId ??= $"{Guid.NewGuid()}";
        _unfinished.Pay(productId, requestId, transactionId);
        Tell(callback => callback.OnPurchaseSucceeded(productId, "", transactionId));
    }

    private void CancelPurchase(string? productId, string? requestId, string? cancelMessage)
    {
        _unfinished.Drop(requestId);
        Track("cancelled", productId, null, null, requestId);
        TellGame((int)PurchaseErrorType.Cancelled, cancelMessage, productId ?? UnknownProduct);
        Tell(callback => callback.OnPurchaseFailed(productId, PurchaseProblem.UserCancelled, cancelMessage));
    }

    /// <summary>Also a refusal may follow a payment whose answer was lost, so the next start asks what has become of it.</summary>
    private async Task FailPurchase(FailedTransactionRequest failure, PurchaseProblem reason, int errorCode)
    {
        if (!await Service.LogFailedTransaction(failure))
        {
            Log("Could not log failed transaction");
        }

        Track("failed", failure.product_id, failure.error_code, failure.error_message, failure.request_id);
        TellGame(errorCode, failure.error_message, failure.product_id);
        Tell(callback => callback.OnPurchaseFailed(failure.product_id, reason, failure.error_message));
    }

    /// <summary>
    /// Tells what was paid in earlier runs. Where that is not known, the server is asked with the old request id and nothing to pay with,
    /// so that it can name the transaction but never take money. It refuses that also while the bank is still at work.
    /// </summary>
    private async Task TellUnfinished()
    {
        foreach (var purchase in _unfinished.Unknown)
        {
            var answer = _service == null ? null : await _service.MakePurchase(
                new PurchaseRequest { product_id = purchase.ProductId, request_id = purchase.RequestId, client_id = _params.ClientId });
            if (answer is { status: true })
            {
                _unfinished.Pay(purchase.ProductId, purchase.RequestId, answer.transactionId ?? $"{Guid.NewGuid()}");
            }
            else if (IsRefusal(answer) && !purchase.IsFresh())
            {
                _unfinished.Drop(purchase.RequestId);
            }
        }

        foreach (var purchase in _unfinished.Paid)
        {
            Tell(callback => callback.OnPurchaseSucceeded(purchase.ProductId, "", purchase.TransactionId!));
        }
    }

    private static FailedTransactionRequest CreateFailure(string code, string? message, string? productId, string? requestId) => new()
    {
        error_code = code,
        error_message = message,
        product_id = productId ?? UnknownProduct,
        request_id = requestId,
    };

    private void TellGame(int errorCode, string? errorMessage, string? productId)
    {
        if (_params.OnPurchaseFailed is { } onPurchaseFailed)
        {
            var info = new FailedTransactionInfo { errorCode = errorCode, errorMessage = errorMessage, productId = productId };
            Guard.Run(onPurchaseFailed, info);
        }
    }

    private void Track(string phylum, string? productId, string? family, string? genus, string? milestone) => Service.LogTrackEvent(
        "count.iap_purchase", "1.0.0", "inAppPurchase", 1, "purchase", phylum, GetSanitizedProductId(productId), family, genus, milestone);

    /// <summary>The most telling part first, and never too long for a statistic.</summary>
    private static string? GetSanitizedProductId(string? productId)
    {
        const int longest = 45;
        var turned = productId == null ? null : string.Join('.', productId.Split('.').Reverse());
        return turned?.Length > longest ? turned[..longest] : turned;
    }
}
