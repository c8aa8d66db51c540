using Backend;
using Nexo;
using Xunit;

namespace Framework.Tests.Store.Cards;

/// <summary>Tests all results of card payments, using the payment sheet of the plug-in.</summary>
public sealed class CardPurchaseTests : CardTest
{
    private const string PayButton = "Pay $4.99";
    private const string PaymentRequiredMessage = "Request failed with status code 402";

    [Theory]
    [InlineData(
        "Cancel",
        null,
        "corn UserCancelled: The player has cancelled the payment.",
        20000,
        "purchase_callback stripe_store cancel",
        "cancelled")]
    [InlineData("Barn Credit 0002", PayButton, "corn PaymentDeclined: The bank has declined the payment.", 20001, "failed 20001 The bank has declined the payment.")]
    [InlineData("Mill Debit 0024", PayButton, "corn PaymentDeclined: Debit cards are not accepted.", 29024, "failed 29024 Debit cards are not")]
    [InlineData("Meadow Bank 0341", PayButton, $"corn PaymentDeclined: {PaymentRequiredMessage}", 20001, $"failed Failed {PaymentRequiredMessage}")]
    [InlineData("Meadow Bank 4242", PayButton, "paid corn", 0, "completed")]
    [InlineData("Phone wallet ", PayButton, "paid corn", 0, "completed")]
    [InlineData("Barn Credit 3155", PayButton, "paid corn", 0, "completed")]
    public void EachOutcomeOfThePaymentSheetIsReportedOnce(
        string firstTap, string? secondTap, string report, int code, params string[] events)
    {
        OpenShop();
        Buy("corn", secondTap == null ? [firstTap] : [firstTap, secondTap]);
        WaitFor(() => TrackedEvents.Count() == 4 + events.Length);

        Assert.Equal([report], ShopEvents);
        Assert.Equal(
            code == 0 ? [] : [$"{code} {CornProductId}: {report[(report.IndexOf(':', StringComparison.Ordinal) + 2)..]}"],
            ReportedFailures);
        string[] startEvents = ["initiated", "initiated_detail", "store_purchase_started", "purchase_callback complete"];
        Assert.All(
            startEvents.Concat(events),
            expected => Assert.Contains(TrackedEvents, text => $"{text} ".StartsWith($"{expected} ", StringComparison.Ordinal)));
        Assert.Equal(code is 0 or 20000 ? 0 : 1, Backend.Records<object>("failed card payments").All().Count);
        Assert.All(GetSentBodies("/purchases"), static order => Assert.False((bool)order["save_card"]!));
    }

    [Fact]
    public void EnteringAnEmailAddressDoesNotPay()
    {
        OpenShop();
        Shop.Buy("corn");
        WaitFor(() => SceneObject.Find("Cancel") != null);
        Host.Run(0.5);
        Host.Tap(SceneObject.Find("e-mail address (optional)")!);
        Host.Type("rosa@farm.example ");
        Host.PressKeys(Key.Enter);
        Host.Run(1);
        Assert.Empty(GetSentBodies("/purchases"));
        Host.Tap(SceneObject.Find(PayButton)!);
        WaitFor(() => ShopEvents.Contains("paid corn"));
        Assert.Equal("rosa@farm.example", (string?)GetSentBodies("/purchases").Single()["receipt_email"]);
    }

    [Fact]
    public void ASavedCardCanBeUsedAgain()
    {
        OpenShop();
        Buy("corn", "Save this card for next time", PayButton);
        Shop.Confirm("corn");
        Buy("corn", "Meadow Bank 4242, kept", PayButton);

        Assert.Equal(["paid corn"], ShopEvents);
        var first = GetSentBodies("/purchases").First();
        var second = GetSentBodies("/purchases").Last();
        Assert.True((bool)first["save_card"]!);
        Assert.Null((string?)first["card_to_charge"]);
        Assert.False((bool)second["save_card"]!);
        Assert.Null((string?)second["payment_source_id"]);
    }

    [Fact]
    public void AFreeProductNeedsNoCard()
    {
        OpenShop();
        Buy("leaf", "Get it for free");
        Assert.Equal(["paid leaf"], ShopEvents);
    }

    [Theory]
    [InlineData("Screen", 20101, "Screen error: no. Disallowing purchase.")]
    [InlineData("Authorization", 20102, "Authorization error: no. Disallowing purchase.")]
    [InlineData("Availability", 20103, "Availability error: no. Disallowing purchase.")]
    [InlineData(null, 20100, "Could not initialize purchase.")]
    public void TheServerCanRefuseAPurchase(string? check, int code, string reason)
    {
        OpenShop(CreateSettings().SetMaxRetries(0).Build());
        if (check == null)
        {
            Backend.Faults.Add(new Fault(FaultKind.Broken) { Address = "/transactions" });
        }
        else
        {
            Backend.Records<object>("card gate").Set("here", new Dictionary<string, string> { [check] = "no" });
        }

        Buy("corn");
        Assert.Equal([$"corn PurchasingUnavailable: {reason}"], ShopEvents);
        Assert.Equal([$"{code} {CornProductId}: {reason}"], ReportedFailures);
    }

    /// <summary>
    /// The backend has charged the player, but its response is lost. Sending the same request again returns the payment without a second
    /// charge.
    /// </summary>
    [Theory]
    [InlineData("Meadow Bank 4242")]
    [InlineData("Barn Credit 3155")]
    public void ALostResponseDoesNotChargeThePlayerTwice(string card)
    {
        OpenShop(CreateSettings().SetMaxRetries(0).Build());
        Backend.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases", Times = 1 });
        Buy("corn", card, PayButton);

        Assert.Equal(["paid corn"], ShopEvents);
        Assert.Equal(2, GetSentBodies("/purchases").Count());
        Assert.Single(Backend.Records<object>("card payments").All());
    }

    /// <summary>The bank has received the money, but its response is lost, and the second request fails as well.</summary>
    [Theory]
    [InlineData(null)]
    [InlineData(401)]
    [InlineData(403)]
    [InlineData(408)]
    [InlineData(429)]
    [InlineData(500)]
    public void ABankPaymentWithALostResponseIsReportedAtTheNextStart(int? status)
    {
        OpenShop(CreateSettings().SetMaxRetries(0).Build());
        Backend.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases", Times = status == null ? 2 : 1 });
        if (status != null)
        {
            Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/purchases", Status = status.Value });
        }

        Buy("corn", "Barn Credit 3155", PayButton);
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
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/purchases", Status = 200, Body = """{"status":false}""" });
        Buy("corn", "Barn Credit 3155", PayButton);
        Assert.Equal(["corn PaymentDeclined: The payment has failed."], ShopEvents);
        Buy("corn", "Meadow Bank 4242", PayButton);
        Assert.Equal(["corn PaymentDeclined: Request failed with status code 200"], ShopEvents);
    }

    [Fact]
    public void APaymentIsReportedAtEachStartUntilItIsConfirmed()
    {
        OpenShop();
        Buy("corn", PayButton);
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
        OpenShop(CreateSettings().SetMaxRetries(0).Build());
        Backend.Faults.Add(new Fault(isPaid ? FaultKind.Lost : FaultKind.Refusing) { Address = "/purchases" });
        Buy("corn", PayButton);
        Assert.StartsWith("corn PaymentDeclined", Assert.Single(ShopEvents), StringComparison.Ordinal);

        Backend.Faults.Clear();
        OpenShop();
        WaitFor(() => GetSentBodies("/purchases").Last()["payment_source_id"] == null);
        Host.Run(1);
        WaitFor(() => ShopEvents.Count == (isPaid ? 2 : 1));
        Assert.Equal(isPaid ? 1 : 0, Backend.Records<object>("card payments").All().Count);
    }

    /// <summary>The bank decides later, after the player has left. Until then, the backend does not know the payment.</summary>
    [Theory]
    [InlineData(23, true)]
    [InlineData(25, false)]
    public void AnUndecidedPaymentIsTrackedForOneDay(int hours, bool isReported)
    {
        OpenShop(CreateSettings().SetMaxRetries(0).Build());
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/purchases", Status = 402 });
        Buy("corn", PayButton);
        Backend.Faults.Clear();
        var order = GetSentBodies("/purchases").First().ToJsonString();
        Host.Now += TimeSpan.FromHours(hours);
        var purchaseList = Path.Combine(Host.DataFolder, "card-purchases.bin");
        var length = new FileInfo(purchaseList).Length;
        OpenShop();
        WaitFor(() => GetSentBodies("/purchases").Last()["payment_source_id"] == null);
        Host.Run(1);
        WaitFor(() => isReported || new FileInfo(purchaseList).Length < length);
        Assert.Equal(["open"], ShopEvents);

        using var message = new HttpRequestMessage(HttpMethod.Post, "https://api-global.quenza.example/iap/v3/purchases");
        message.Content = new StringContent(order);
        message.Headers.TryAddWithoutValidation("authorization", Token);
        Assert.True(WaitFor(WebGateway.Client.SendAsync(message)).IsSuccessStatusCode);
        OpenShop();
        Host.Run(1);
        WaitFor(() => ShopEvents.Contains("paid corn") == isReported);
    }

    /// <summary>A backup program has locked the list in which the game stores started purchases.</summary>
    [Theory]
    [InlineData("card-purchases.bin")]
    [InlineData("card-purchases.bin.signature")]
    public void ALockedPurchaseListLosesNoPayment(string file)
    {
        OpenShop(CreateSettings().SetMaxRetries(0).Build());
        Backend.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases" });
        Buy("corn", PayButton);
        Backend.Faults.Clear();
        LockedFile.Wait = static _ => { };
        using (LockFile())
        {
            Buy("leaf");
            Assert.StartsWith("leaf Unknown", Assert.Single(ShopEvents), StringComparison.Ordinal);
        }

        Shop.Buy("leaf");
        WaitFor(() => SceneObject.Find("Cancel") != null);
        Host.Run(0.5);
        ShopEvents.Clear();
        using (LockFile())
        {
            Host.Tap(SceneObject.Find("Get it for free")!);
            WaitFor(() => ShopEvents.Count > 0);
            Assert.Equal(["paid leaf"], ShopEvents);
        }

        OpenShop();
        WaitFor(() => ShopEvents.Count == 3);
        Assert.Equal(["open", "paid corn", "paid leaf"], ShopEvents.Order());

        FileStream LockFile() => new(Path.Combine(Host.DataFolder, file), FileMode.Open, FileAccess.Read, FileShare.None);
    }

    /// <summary>
    /// An expired session or a busy server does not mean that the player has not paid, so the game must not delete the purchase.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData(408)]
    [InlineData(429)]
    [InlineData(500)]
    public void APaymentSurvivesAnExpiredSessionOrABusyServer(int? status)
    {
        OpenShop(CreateSettings().SetMaxRetries(0).Build());
        Backend.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases" });
        Buy("corn", PayButton);
        Backend.Faults.Clear();
        if (status != null)
        {
            Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/purchases", Status = status.Value });
        }

        // After a day, a refusal would mean that the player has not paid.
        Host.Now += TimeSpan.FromHours(25);
        OpenShop(CreateSettings().SetToken(status == null ? "JWT.expired" : Token).SetMaxRetries(0).Build());
        WaitFor(() => GetSentBodies("/purchases").Last()["payment_source_id"] == null);
        Host.Run(1);
        Backend.Faults.Clear();
        OpenShop();
        WaitFor(() => ShopEvents.Contains("paid corn"));
    }

    [Fact]
    public void TwoPaymentsAreReportedTwice()
    {
        OpenShop(CreateSettings().SetMaxRetries(0).Build());
        Backend.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases" });
        Buy("corn", PayButton);
        Buy("corn", PayButton);
        Backend.Faults.Clear();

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
        OpenShop(CreateSettings().SetMaxRetries(0).Build());
        Backend.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases" });
        Buy("corn", PayButton);
        Buy("corn", PayButton);
        Backend.Faults.Clear();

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
        var request = (string)GetSentBodies("/purchases").Single()["request_id"]!;
        NativeMessages.Send(
            "CallbackManager",
            "InvokeCallback",
            new CallbackMessage($$"""{"productId":"{{CornProductId}}","requestId":"{{request}}"}""").ToString());
        WaitFor(() => TransactionIds.Count == 2);
        Shop.Confirm("corn");
        Buy("corn", PayButton);
        Assert.Equal(["paid corn"], ShopEvents);
    }

    /// <summary>The player buys again while the backend is still processing the request about an earlier purchase.</summary>
    [Fact]
    public void APurchaseDuringRecoveryIsReportedOnce()
    {
        OpenShop(CreateSettings().SetMaxRetries(0).Build());
        Backend.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases" });
        Buy("corn", PayButton);
        Backend.Faults.Clear();

        Backend.Faults.Add(new Fault(FaultKind.Slow) { Address = "/purchases", Times = 1 });
        OpenShop();
        Buy("corn", PayButton);
        Assert.Single(TransactionIds);
        WaitFor(() => Backend.Faults.All.Count == 0);
        Host.Run(4);
        WaitFor(() => TransactionIds.Count > 1);
        Host.RunFrames(5);
        Assert.Equal(2, TransactionIds.Count);
        Assert.NotEqual(TransactionIds[0], TransactionIds[1]);
    }

    /// <summary>If the disk is full, the game cannot store the purchase, so it could not recover the payment after a crash.</summary>
    [Fact]
    public void NothingIsSoldIfThePurchaseCannotBeStored()
    {
        OpenShop();
        var file = Directory.CreateDirectory(Path.Combine(Host.DataFolder, "card-purchases.bin.tmp"));
        Buy("corn");
        Assert.StartsWith("corn Unknown", Assert.Single(ShopEvents), StringComparison.Ordinal);

        file.Delete();
        Buy("corn", PayButton);
        Assert.Equal(["paid corn"], ShopEvents);
    }

    [Theory]
    [InlineData("""{"callbackId":"onPurchaseCallback","data":"corn","error":""}""")]
    [InlineData("""{"callbackId":"onPurchaseCallback","data":"{\"productId\":\"com.farm.corn\"}","error":"no"}""")]
    [InlineData("""{"callbackId":"onPurchaseCallback","data":"{\"productId\":\"com.farm.corn\",\"isUsingSavedCard\":\"maybe\"}"}""")]
    public void AnInvalidCallbackEndsThePurchase(string callback)
    {
        OpenShop();
        ShopEvents.Clear();
        Shop.Buy("corn");
        WaitFor(() => SceneObject.Find("Cancel") != null);
        NativeMessages.Send("CallbackManager", "InvokeCallback", callback);
        Host.PressKeys(Key.Escape);
        Host.Run(1);
        Assert.StartsWith("corn Unknown", Assert.Single(ShopEvents), StringComparison.Ordinal);
    }

    [Fact]
    public void TheLogContainsNoPersonalData()
    {
        var lines = new List<string>();
        OpenShop(CreateSettings().SetLogAction(lines.Add).Build());
        NativeMessages.Send("CallbackManager", "InvokeCallback", new CallbackMessage(
            """{"productId":"p","email":"rosa@farm.example","id":"source \" 1","intentId":"intent 1"}""").ToString());
        Host.RunFrames(3);
        Assert.Contains(
            "StripeStore::OnPurchaseCallback: CallbackName: onPurchaseCallback, Data: "
            + """{"productId":"p","email":"[Redacted]","id":"[Redacted]","intentId":"[Redacted]"}, Error: """,
            lines);
    }

    private sealed record CallbackMessage(string Data)
    {
        public override string ToString() => RecordJson.Write(new { callbackId = "onPurchaseCallback", data = Data });
    }
}
