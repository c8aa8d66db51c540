using Backend;
using Nexo;
using Quenza.Nexo.IAP;
using Xunit;

namespace Framework.Tests.Store.Cards;

/// <summary>Tests all results of card payments, using the payment sheet of the plug-in.</summary>
public sealed class CardPurchaseTests : CardTest
{
    private const string PayButton = "Pay $4.99";
    private const string PaymentPath = "/purchases";
    private const string PaymentRequiredMessage = "Request failed with status code 402";

    /// <summary>The server accepts payments with this card.</summary>
    private const string WorkingCard = "Meadow Bank 4242";

    /// <summary>With this card, the bank completes a payment before the server has heard about it.</summary>
    private const string BankPaymentCard = "Barn Credit 3155";
    private const string BlockedCard = "Barn Credit 0002";
    private const string DebitCard = "Mill Debit 0024";
    private const string CardWithoutMoney = "Meadow Bank 0341";

    /// <summary>The player taps one or two elements of the payment sheet. The error is null if the purchase succeeds.</summary>
    [Theory]
    [InlineData(
        "Cancel",
        null,
        "corn UserCancelled: The player has cancelled the payment.",
        PurchaseErrorType.Cancelled,
        "purchase_callback stripe_store cancel",
        "cancelled")]
    [InlineData(
        BlockedCard,
        PayButton,
        "corn PaymentDeclined: The bank has declined the payment.",
        PurchaseErrorType.Failed,
        "failed 20001 The bank has declined the payment.")]
    [InlineData(
        DebitCard,
        PayButton,
        "corn PaymentDeclined: Debit cards are not accepted.",
        PurchaseErrorType.DebitCardNotAllowedError,
        "failed 29024 Debit cards are not")]
    [InlineData(
        CardWithoutMoney,
        PayButton,
        $"corn PaymentDeclined: {PaymentRequiredMessage}",
        PurchaseErrorType.Failed,
        $"failed Failed {PaymentRequiredMessage}")]
    [InlineData(WorkingCard, PayButton, "paid corn", null, "completed")]
    [InlineData("Phone wallet ", PayButton, "paid corn", null, "completed")]
    [InlineData(BankPaymentCard, PayButton, "paid corn", null, "completed")]
    public void EachOutcomeOfThePaymentSheetIsReportedOnce(
        string firstTap,
        string? secondTap,
        string expectedShopEvent,
        PurchaseErrorType? expectedError,
        params string[] expectedFinalEvents)
    {
        string[] expectedEvents =
            ["initiated", "initiated_detail", "store_purchase_started", "purchase_callback complete", .. expectedFinalEvents];
        OpenShop();
        Buy("corn", secondTap == null ? [firstTap] : [firstTap, secondTap]);
        WaitFor(() => TrackedEvents.Count() == expectedEvents.Length);
        Assert.Equal([expectedShopEvent], ShopEvents);

        var expectedMessage = expectedShopEvent.Split(": ")[^1];
        Assert.Equal(
            expectedError == null ? [] : [$"{(int)expectedError} {CornProductId}: {expectedMessage}"], ReportedFailures);

        // Events may contain further values after the expected ones.
        Assert.All(
            expectedEvents,
            expected => Assert.Contains(
                TrackedEvents, trackedEvent => $"{trackedEvent} ".StartsWith($"{expected} ", StringComparison.Ordinal)));
        var isStoredAsFailure = expectedError is not (null or PurchaseErrorType.Cancelled);
        Assert.Equal(isStoredAsFailure ? 1 : 0, Backend.Records<object>("failed card payments").All().Count);
        Assert.All(GetSentBodies(PaymentPath), static payment => Assert.False((bool)payment["save_card"]!));
    }

    [Fact]
    public void EnteringAnEmailAddressDoesNotPay()
    {
        OpenShop();
        Shop.Buy("corn");
        WaitForPaymentSheet();
        Host.Tap(SceneObject.Find("e-mail address (optional)")!);
        Host.Type("rosa@farm.example ");
        Host.PressKeys(Key.Enter);

        // A payment would be sent within this time.
        Host.Run(1);
        Assert.Empty(GetSentBodies(PaymentPath));

        Host.Tap(SceneObject.Find(PayButton)!);
        WaitFor(() => ShopEvents.Contains("paid corn"));
        Assert.Equal("rosa@farm.example", (string?)GetSentBodies(PaymentPath).Single()["receipt_email"]);
    }

    [Fact]
    public void ASavedCardCanBeUsedAgain()
    {
        OpenShop();
        Buy("corn", "Save this card for next time", PayButton);
        Shop.Confirm("corn");

        // The payment sheet now offers the saved card.
        Buy("corn", $"{WorkingCard}, kept", PayButton);

        Assert.Equal(["paid corn"], ShopEvents);
        var paymentWithNewCard = GetSentBodies(PaymentPath).First();
        Assert.True((bool)paymentWithNewCard["save_card"]!);
        Assert.Null((string?)paymentWithNewCard["card_to_charge"]);
        var paymentWithSavedCard = GetSentBodies(PaymentPath).Last();
        Assert.False((bool)paymentWithSavedCard["save_card"]!);
        Assert.Null((string?)paymentWithSavedCard["payment_source_id"]);
    }

    [Fact]
    public void AFreeProductNeedsNoCard()
    {
        OpenShop();
        Buy("leaf", "Get it for free");
        Assert.Equal(["paid leaf"], ShopEvents);
    }

    /// <summary>
    /// The server checks each purchase before the payment. The last case has an unreadable response. The game receives the error codes as
    /// numbers, so they must not change.
    /// </summary>
    [Theory]
    [InlineData("Screen", 20101, "Screen error: no. Disallowing purchase.")]
    [InlineData("Authorization", 20102, "Authorization error: no. Disallowing purchase.")]
    [InlineData("Availability", 20103, "Availability error: no. Disallowing purchase.")]
    [InlineData(null, 20100, "Could not initialize purchase.")]
    public void TheServerCanRefuseAPurchase(string? failedCheck, int expectedErrorCode, string expectedMessage)
    {
        OpenShopWithoutRetries();
        if (failedCheck == null)
        {
            Backend.Faults.Add(new Fault(FaultKind.Broken) { Address = "/transactions" });
        }
        else
        {
            // Developers can use this record to block all purchases.
            Backend.Records<object>("card gate").Set("here", new Dictionary<string, string> { [failedCheck] = "no" });
        }

        Buy("corn");
        Assert.Equal([$"corn PurchasingUnavailable: {expectedMessage}"], ShopEvents);
        Assert.Equal([$"{expectedErrorCode} {CornProductId}: {expectedMessage}"], ReportedFailures);
    }

    /// <summary>
    /// The backend has charged the player, but its response is lost. Sending the same request again returns the payment without a second
    /// charge.
    /// </summary>
    [Theory]
    [InlineData(WorkingCard)]
    [InlineData(BankPaymentCard)]
    public void ALostResponseDoesNotChargeThePlayerTwice(string card)
    {
        OpenShopWithoutRetries();
        Backend.Faults.Add(new Fault(FaultKind.Lost) { Address = PaymentPath, Times = 1 });
        Buy("corn", card, PayButton);

        Assert.Equal(["paid corn"], ShopEvents);
        Assert.Equal(2, GetSentBodies(PaymentPath).Count());
        Assert.Single(Backend.Records<object>("card payments").All());
    }

    /// <summary>The game replaces the store's configuration while the player is paying, which cancels the request.</summary>
    [Theory]
    [InlineData(null, false, "paid corn")]
    [InlineData(7, true, "paid corn")]
    [InlineData(8, true, "corn PaymentDeclined: Request failed with status code ")]
    public void ACancelledPaymentIsRepeatedOnlyForTheSamePlayer(int? newPlayerId, bool hasNewToken, string expectedEvent)
    {
        OpenShop(CreateSettings().SetPlayerId(7).SetMaxRetries(0).Build());
        Backend.Faults.Add(new Fault(FaultKind.Silent) { Address = PaymentPath, Times = 1 });
        ShopEvents.Clear();
        Shop.Buy("corn");
        WaitForPaymentSheet();
        Host.Tap(SceneObject.Find(PayButton)!);

        // The fault ends when the backend has received the payment.
        WaitFor(() => Backend.Faults.All.Count == 0);

        var token = hasNewToken ? Backend.Sessions.SignIn(newPlayerId!.Value, PublisherNetwork, TimeSpan.FromDays(90)) : Token;
        var store = Shop.GetExtension<IStripeStoreExtension>();
        Assert.True(WaitFor(store.ReInitialize(CreateSettings().SetToken(token).SetPlayerId(newPlayerId).SetLocale("de_DE").Build())));
        WaitFor(() => ShopEvents.Count > 0);
        Assert.Equal([expectedEvent], ShopEvents);
        Assert.Equal(newPlayerId == 8 ? 1 : 2, GetSentBodies(PaymentPath).Count());
    }

    /// <summary>
    /// The bank has received the money, but the server's response is lost. The second request fails as well, with the given status or
    /// without a response (null).
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData(401)]
    [InlineData(403)]
    [InlineData(408)]
    [InlineData(429)]
    [InlineData(500)]
    public void ABankPaymentWithALostResponseIsReportedAtTheNextStart(int? secondStatus)
    {
        OpenShopWithoutRetries();
        Backend.Faults.Add(new Fault(FaultKind.Lost) { Address = PaymentPath, Times = secondStatus == null ? 2 : 1 });
        if (secondStatus != null)
        {
            Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = PaymentPath, Status = secondStatus.Value });
        }

        Buy("corn", BankPaymentCard, PayButton);
        Assert.Equal(["corn Unknown: The payment has failed."], ShopEvents);
        Backend.Faults.Clear();
        OpenShop();
        WaitFor(() => ShopEvents.Contains("paid corn"));
        Assert.Single(Backend.Records<object>("card payments").All());
    }

    [Fact]
    public void ADeclinedPaymentInASuccessfulResponseIsNotAPurchase()
    {
        OpenShop();
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = PaymentPath, Status = 200, Body = """{"status":false}""" });
        Buy("corn", BankPaymentCard, PayButton);
        Assert.Equal(["corn PaymentDeclined: The payment has failed."], ShopEvents);
        Buy("corn", WorkingCard, PayButton);
        Assert.Equal(["corn PaymentDeclined: Request failed with status code 200"], ShopEvents);
    }

    [Fact]
    public void APaymentIsReportedAtEachStartUntilItIsConfirmed()
    {
        OpenShop();
        Buy("corn", PayButton);

        // The product cannot be bought again before the first purchase is confirmed.
        Buy("corn");
        Assert.Equal(["corn ExistingPurchasePending: "], ShopEvents);

        OpenShop();
        WaitFor(() => TransactionIds.Count == 2);
        Assert.Equal(["open", "paid corn"], ShopEvents);
        Assert.Equal(TransactionIds[0], TransactionIds[1]);

        Shop.Confirm("corn");
        OpenShop();
        Host.Run(1);
        Assert.Equal(["open"], ShopEvents);
    }

    /// <summary>
    /// The program is killed after it has sent the payment request, before it receives the result. After a restart, it requests the result
    /// without a payment method.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheServerResolvesPaymentsAfterAKilledProcess(bool isPaid)
    {
        OpenShopWithoutRetries();
        Backend.Faults.Add(new Fault(isPaid ? FaultKind.Lost : FaultKind.Refusing) { Address = PaymentPath });
        Buy("corn", PayButton);
        Assert.StartsWith("corn PaymentDeclined", Assert.Single(ShopEvents), StringComparison.Ordinal);

        Backend.Faults.Clear();
        OpenShop();
        WaitForResultRequest();
        string[] expectedEvents = isPaid ? ["open", "paid corn"] : ["open"];
        WaitFor(() => ShopEvents.Count == expectedEvents.Length);
        Assert.Equal(expectedEvents, ShopEvents);
        Assert.Equal(isPaid ? 1 : 0, Backend.Records<object>("card payments").All().Count);
    }

    /// <summary>The bank approves the payment only after the player has left. Until then, the server refuses it.</summary>
    [Theory]
    [InlineData(23, true)]
    [InlineData(25, false)]
    public void AnUndecidedPaymentIsTrackedForOneDay(int hoursUntilNextStart, bool isStillTracked)
    {
        OpenShopWithoutRetries();
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = PaymentPath, Status = 402 });
        Buy("corn", PayButton);
        Backend.Faults.Clear();
        var paymentRequest = GetSentBodies(PaymentPath).First().ToJsonString();
        var purchaseList = Path.Combine(Host.DataFolder, "card-purchases.bin");
        var initialListLength = new FileInfo(purchaseList).Length;

        Host.Now += TimeSpan.FromHours(hoursUntilNextStart);
        OpenShop();
        WaitForResultRequest();
        if (!isStillTracked)
        {
            // After a day, the game removes the payment from its list if the server still refuses it.
            WaitFor(() => new FileInfo(purchaseList).Length < initialListLength);
        }

        Assert.Equal(["open"], ShopEvents);

        ApprovePayment();
        OpenShop();
        Host.Run(1);
        WaitFor(() => ShopEvents.Contains("paid corn") == isStillTracked);

        void ApprovePayment()
        {
            using var message = new HttpRequestMessage(HttpMethod.Post, "https://api-global.quenza.example/iap/v3/purchases");
            message.Content = new StringContent(paymentRequest);
            message.Headers.TryAddWithoutValidation("authorization", Token);
            Assert.True(WaitFor(SharedHttp.Client.SendAsync(message)).IsSuccessStatusCode);
        }
    }

    /// <summary>
    /// The corn has been paid for, but the game has not received the result. The player then takes the free leaf, while another program has
    /// locked the list of started purchases.
    /// </summary>
    [Theory]
    [InlineData("card-purchases.bin")]
    [InlineData("card-purchases.bin.signature")]
    public void ALockedPurchaseListLosesNoPayment(string lockedFile)
    {
        BuyCornWithoutResponse();

        // Do not wait between the attempts to open the list.
        LockedFile.Wait = static _ => { };

        // No purchase can be started while the list is locked.
        using (LockPurchaseList())
        {
            Buy("leaf");
            Assert.StartsWith("leaf Unknown", Assert.Single(ShopEvents), StringComparison.Ordinal);
        }

        // A purchase that was started earlier can be completed.
        Shop.Buy("leaf");
        WaitForPaymentSheet();
        ShopEvents.Clear();
        using (LockPurchaseList())
        {
            Host.Tap(SceneObject.Find("Get it for free")!);
            WaitFor(() => ShopEvents.Count > 0);
            Assert.Equal(["paid leaf"], ShopEvents);
        }

        OpenShop();
        WaitFor(() => ShopEvents.Count == 3);
        Assert.Equal(["open", "paid corn", "paid leaf"], ShopEvents.Order());

        FileStream LockPurchaseList() =>
            new(Path.Combine(Host.DataFolder, lockedFile), FileMode.Open, FileAccess.Read, FileShare.None);
    }

    /// <summary>
    /// An expired session (null), a busy server or the login page of a public network (302, or 200 without content) does not mean that the
    /// player has not paid, so the game must not delete the purchase.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData(200)]
    [InlineData(302)]
    [InlineData(408)]
    [InlineData(429)]
    [InlineData(500)]
    public void APaymentSurvivesResponsesWithoutAResult(int? serverStatus)
    {
        BuyCornWithoutResponse();
        if (serverStatus != null)
        {
            Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = PaymentPath, Status = serverStatus.Value });
        }

        // After a day, a refusal would mean that the player has not paid.
        Host.Now += TimeSpan.FromHours(25);
        OpenShop(CreateSettings().SetToken(serverStatus == null ? "JWT.expired" : Token).SetMaxRetries(0).Build());
        WaitForResultRequest();
        Backend.Faults.Clear();
        OpenShop();
        WaitFor(() => ShopEvents.Contains("paid corn"));
    }

    [Fact]
    public void TwoPaymentsAreReportedTwice()
    {
        BuyCornWithoutResponse(purchaseCount: 2);
        OpenShop();
        WaitFor(() => TransactionIds.Count == 2);
        Shop.Confirm("corn");
        Shop.Confirm("corn");
        OpenShop();
        Host.Run(1);
        Assert.Equal(["open"], ShopEvents);
    }

    [Fact]
    public void ConfirmingOnePaymentKeepsTheOtherOpen()
    {
        BuyCornWithoutResponse(purchaseCount: 2);
        OpenShop();
        WaitFor(() => TransactionIds.Count == 2);
        Shop.Confirm("corn");
        OpenShop();
        WaitFor(() => TransactionIds.Count == 3);
        Assert.Equal(TransactionIds[1], TransactionIds[2]);
    }

    /// <summary>A payment is one purchase, even if the plug-in reports it twice.</summary>
    [Fact]
    public void ADuplicateCallbackDoesNotBlockTheNextPurchase()
    {
        OpenShop();
        Buy("corn", PayButton);
        var requestId = (string)GetSentBodies(PaymentPath).Single()["request_id"]!;
        SendPlugInCallback($$"""{"productId":"{{CornProductId}}","requestId":"{{requestId}}"}""");
        WaitFor(() => TransactionIds.Count == 2);
        Shop.Confirm("corn");
        Buy("corn", PayButton);
        Assert.Equal(["paid corn"], ShopEvents);
    }

    /// <summary>
    /// At startup, the game requests the result of an earlier purchase. The player buys again before the response arrives.
    /// </summary>
    [Fact]
    public void APurchaseDuringRecoveryIsReportedOnce()
    {
        BuyCornWithoutResponse();
        Backend.Faults.Add(new Fault(FaultKind.Slow) { Address = PaymentPath, Times = 1 });
        OpenShop();
        Buy("corn", PayButton);
        Assert.Single(TransactionIds);

        // The fault ends when the first request reaches the backend. Its response arrives after three seconds.
        WaitFor(() => Backend.Faults.All.Count == 0);
        Host.Run(4);
        WaitFor(() => TransactionIds.Count > 1);
        Host.RunFrames(5);
        Assert.Equal(2, TransactionIds.Count);
        Assert.NotEqual(TransactionIds[0], TransactionIds[1]);
    }

    /// <summary>
    /// Without a stored purchase, the game could not recover the payment after a crash. A directory with the name of the temporary file
    /// prevents the game from storing it.
    /// </summary>
    [Fact]
    public void NothingIsSoldIfThePurchaseCannotBeStored()
    {
        OpenShop();
        var blockingDirectory = Directory.CreateDirectory(Path.Combine(Host.DataFolder, "card-purchases.bin.tmp"));
        Buy("corn");
        Assert.StartsWith("corn Unknown", Assert.Single(ShopEvents), StringComparison.Ordinal);

        blockingDirectory.Delete();
        Buy("corn", PayButton);
        Assert.Equal(["paid corn"], ShopEvents);
    }

    /// <summary>The plug-in sends a text instead of a product, an additional error, or a value of the wrong type.</summary>
    [Theory]
    [InlineData("""{"callbackId":"onPurchaseCallback","data":"corn","error":""}""")]
    [InlineData("""{"callbackId":"onPurchaseCallback","data":"{\"productId\":\"com.farm.corn\"}","error":"no"}""")]
    [InlineData("""{"callbackId":"onPurchaseCallback","data":"{\"productId\":\"com.farm.corn\",\"isUsingSavedCard\":\"maybe\"}"}""")]
    public void AnInvalidCallbackEndsThePurchase(string callbackMessage)
    {
        OpenShop();
        ShopEvents.Clear();
        Shop.Buy("corn");
        WaitForPaymentSheet();
        NativeMessages.Send("CallbackManager", "InvokeCallback", callbackMessage);

        // The player then cancels the payment, but a second result of the same purchase is ignored.
        Host.PressKeys(Key.Escape);
        Host.Run(1);
        Assert.StartsWith("corn Unknown", Assert.Single(ShopEvents), StringComparison.Ordinal);
    }

    [Fact]
    public void TheLogContainsNoPersonalData()
    {
        var logLines = new List<string>();
        OpenShop(CreateSettings().SetLogAction(logLines.Add).Build());

        // The quotation mark in the ID must not end the hidden text too early.
        SendPlugInCallback("""{"productId":"p","email":"rosa@farm.example","id":"source \" 1","intentId":"intent 1"}""");
        Host.RunFrames(3);
        Assert.Contains(
            "StripeStore::OnPurchaseCallback: CallbackName: onPurchaseCallback, Data: "
            + """{"productId":"p","email":"[Redacted]","id":"[Redacted]","intentId":"[Redacted]"}, Error: """,
            logLines);
    }

    /// <summary>Sends the result of a purchase to the game, as the plug-in does.</summary>
    private static void SendPlugInCallback(string data) => NativeMessages.Send(
        "CallbackManager", "InvokeCallback", RecordJson.Write(new { callbackId = "onPurchaseCallback", data }));

    private void OpenShopWithoutRetries() => OpenShop(CreateSettings().SetMaxRetries(0).Build());

    /// <summary>Pays for corn. The server accepts the payments, but its responses are lost.</summary>
    private void BuyCornWithoutResponse(int purchaseCount = 1)
    {
        OpenShopWithoutRetries();
        Backend.Faults.Add(new Fault(FaultKind.Lost) { Address = PaymentPath });
        for (var i = 0; i < purchaseCount; i++)
        {
            Buy("corn", PayButton);
        }

        Backend.Faults.Clear();
    }

    /// <summary>
    /// Waits until the game has received the result of an earlier payment. Such a request does not contain a payment method.
    /// </summary>
    private void WaitForResultRequest()
    {
        WaitFor(() => GetSentBodies(PaymentPath).Last()["payment_source_id"] == null && !HasPendingRequests);
        Host.Run(1);
    }
}
