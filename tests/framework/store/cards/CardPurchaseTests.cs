using Backend;
using Nexo;
using Xunit;

namespace Framework.Tests.Store.Cards;

/// <summary>Every way out of a purchase by card, walked on the sheet of the payment plug-in.</summary>
public sealed class CardPurchaseTests : CardTest
{
    private const string Pay = "Pay $4.99";
    private const string Refused = "Request failed with status code 402";

    [Theory]
    [InlineData(
        "Cancel",
        null,
        "corn UserCancelled: The player has cancelled the payment.",
        20000,
        "purchase_callback stripe_store cancel",
        "cancelled")]
    [InlineData("Barn Credit 0002", Pay, "corn PaymentDeclined: The bank has declined the payment.", 20001, "failed 20001 The bank has declined the payment.")]
    [InlineData("Mill Debit 0024", Pay, "corn PaymentDeclined: Debit cards are not accepted.", 29024, "failed 29024 Debit cards are not")]
    [InlineData("Meadow Bank 0341", Pay, $"corn PaymentDeclined: {Refused}", 20001, $"failed Failed {Refused}")]
    [InlineData("Meadow Bank 4242", Pay, "paid corn", 0, "completed")]
    [InlineData("Phone wallet ", Pay, "paid corn", 0, "completed")]
    [InlineData("Barn Credit 3155", Pay, "paid corn", 0, "completed")]
    public void EachWayOutOfTheSheetEndsInOneReport(string first, string? second, string report, int code, params string[] events)
    {
        Open();
        Buy("corn", second == null ? [first] : [first, second]);
        Await(() => Events.Count() == 4 + events.Length);

        Assert.Equal([report], Heard);
        Assert.Equal(code == 0 ? [] : [$"{code} {Corn}: {report[(report.IndexOf(':', StringComparison.Ordinal) + 2)..]}"], Failures);
        string[] begin = ["initiated", "initiated_detail", "store_purchase_started", "purchase_callback complete"];
        Assert.All(
            begin.Concat(events),
            expected => Assert.Contains(Events, text => text == expected || text.StartsWith($"{expected} ", StringComparison.Ordinal)));
        Assert.Equal(code is 0 or 20000 ? 0 : 1, World.Records<object>("failed card payments").All().Count);
        Assert.All(Sent("/purchases"), static order => Assert.False((bool)order["save_card"]!));
    }

    [Fact]
    public void WhoeverHasTypedHisAddressHasNotPaidYet()
    {
        Open();
        Shop.Buy("corn");
        Await(() => SceneObject.Find("Cancel") != null);
        Host.Run(0.5);
        Host.Tap(SceneObject.Find("e-mail address (optional)")!);
        Host.Type("rosa@farm.example ");
        Host.PressKeys(Key.Enter);
        Host.Run(1);
        Assert.Empty(Sent("/purchases"));
        Host.Tap(SceneObject.Find(Pay)!);
        Await(() => Heard.Contains("paid corn"));
        Assert.Equal("rosa@farm.example", (string?)Sent("/purchases").Single()["receipt_email"]);
    }

    [Fact]
    public void ACardThatIsKeptPaysTheNextTime()
    {
        Open();
        Buy("corn", "Save this card for next time", Pay);
        Shop.Confirm("corn");
        Buy("corn", "Meadow Bank 4242, kept", Pay);

        Assert.Equal(["paid corn"], Heard);
        var (first, second) = (Sent("/purchases").First(), Sent("/purchases").Last());
        Assert.Equal((true, null), ((bool)first["save_card"]!, (string?)first["card_to_charge"]));
        Assert.Equal((false, null), ((bool)second["save_card"]!, (string?)second["payment_source_id"]));
    }

    [Fact]
    public void WhatCostsNothingNeedsNoCard()
    {
        Open();
        Buy("leaf", "Get it for free");
        Assert.Equal(["paid leaf"], Heard);
    }

    [Theory]
    [InlineData("Screen", 20101, "Screen error: no. Disallowing purchase.")]
    [InlineData("Authorization", 20102, "Authorization error: no. Disallowing purchase.")]
    [InlineData("Availability", 20103, "Availability error: no. Disallowing purchase.")]
    [InlineData(null, 20100, "Could not initialize purchase.")]
    public void TheServerDecidesWhetherAPurchaseMayBegin(string? check, int code, string reason)
    {
        Open(Settings().SetMaxRetries(0).Build());
        if (check == null)
        {
            World.Faults.Add(new Fault(FaultKind.Broken) { Address = "/transactions" });
        }
        else
        {
            World.Records<object>("card gate").Set("here", new Dictionary<string, string> { [check] = "no" });
        }

        Buy("corn");
        Assert.Equal([$"corn PurchasingUnavailable: {reason}"], Heard);
        Assert.Equal([$"{code} {Corn}: {reason}"], Failures);
    }

    /// <summary>The server has charged the player, and his answer is lost: the same question finds it out, and nobody pays twice.</summary>
    [Theory]
    [InlineData("Meadow Bank 4242")]
    [InlineData("Barn Credit 3155")]
    public void ALostAnswerCostsNobodyHisMoney(string card)
    {
        Open(Settings().SetMaxRetries(0).Build());
        World.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases", Times = 1 });
        Buy("corn", card, Pay);

        Assert.Equal(["paid corn"], Heard);
        Assert.Equal(2, Sent("/purchases").Count());
        Assert.Single(World.Records<object>("card payments").All());
    }

    /// <summary>The bank has the money, its answer is lost, and the second question finds nobody who knows.</summary>
    [Theory]
    [InlineData(null)]
    [InlineData(401)]
    [InlineData(403)]
    [InlineData(408)]
    [InlineData(429)]
    [InlineData(500)]
    public void WhatABankHasTakenIsToldAtTheNextStart(int? status)
    {
        Open(Settings().SetMaxRetries(0).Build());
        World.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases", Times = status == null ? 2 : 1 });
        if (status != null)
        {
            World.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/purchases", Status = status.Value });
        }

        Buy("corn", "Barn Credit 3155", Pay);
        Assert.Equal(["corn Unknown: The payment has failed."], Heard);
        World.Faults.Clear();
        Open();
        Await(() => Heard.Contains("paid corn"));
        Assert.Single(World.Records<object>("card payments").All());
    }

    [Fact]
    public void ABankThatSaysNoInAGoodAnswerHasTakenNothing()
    {
        Open();
        World.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/purchases", Status = 200, Body = """{"status":false}""" });
        Buy("corn", "Barn Credit 3155", Pay);
        Assert.Equal(["corn PaymentDeclined: The payment has failed."], Heard);
        Buy("corn", "Meadow Bank 4242", Pay);
        Assert.Equal(["corn PaymentDeclined: Request failed with status code 200"], Heard);
    }

    [Fact]
    public void APaidThingIsToldAtEachStartUntilTheGameHasConfirmedIt()
    {
        Open();
        Buy("corn", Pay);
        Buy("corn");
        Assert.Equal(["corn ExistingPurchasePending: "], Heard);

        Open();
        Await(() => Transactions.Count == 2);
        Assert.Equal(["open", "paid corn"], Heard);
        Assert.Equal(Transactions[0], Transactions[1]);

        Shop.Confirm("corn");
        Open();
        Host.Run(1);
        Assert.Equal(["open"], Heard);
    }

    /// <summary>The process dies after the payment, before anybody in it knows. The next one asks without anything to pay with.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AfterAKilledProcessTheServerSaysWhetherSomethingWasPaid(bool isPaid)
    {
        Open(Settings().SetMaxRetries(0).Build());
        World.Faults.Add(new Fault(isPaid ? FaultKind.Lost : FaultKind.Refusing) { Address = "/purchases" });
        Buy("corn", Pay);
        Assert.StartsWith("corn PaymentDeclined", Assert.Single(Heard), StringComparison.Ordinal);

        World.Faults.Clear();
        Open();
        Await(() => Sent("/purchases").Last()["payment_source_id"] == null);
        Host.Run(1);
        Await(() => Heard.Count == (isPaid ? 2 : 1));
        Assert.Equal(isPaid ? 1 : 0, World.Records<object>("card payments").All().Count);
    }

    /// <summary>The bank takes its time, and the player leaves. Until it has decided, the server knows of no payment.</summary>
    [Theory]
    [InlineData(23, true)]
    [InlineData(25, false)]
    public void ABankMayDecideForADay(int hours, bool isTold)
    {
        Open(Settings().SetMaxRetries(0).Build());
        World.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/purchases", Status = 402 });
        Buy("corn", Pay);
        World.Faults.Clear();
        var order = Sent("/purchases").First().ToJsonString();
        Host.Now += TimeSpan.FromHours(hours);
        var list = Path.Combine(Host.DataFolder, "card-purchases.bin");
        var length = new FileInfo(list).Length;
        Open();
        Await(() => Sent("/purchases").Last()["payment_source_id"] == null);
        Host.Run(1);
        Await(() => isTold || new FileInfo(list).Length < length);
        Assert.Equal(["open"], Heard);

        using var message = new HttpRequestMessage(HttpMethod.Post, "https://api-global.quenza.example/iap/v3/purchases") { Content = new StringContent(order) };
        message.Headers.TryAddWithoutValidation("authorization", Token);
        Assert.True(Await(WebGateway.Client.SendAsync(message)).IsSuccessStatusCode);
        Open();
        Host.Run(1);
        Await(() => Heard.Contains("paid corn") == isTold);
    }

    /// <summary>A backup has the list open in which the game looks up what was paid.</summary>
    [Theory]
    [InlineData("card-purchases.bin")]
    [InlineData("card-purchases.bin.signature")]
    public void AListThatIsInUseForgetsNobodysPayment(string file)
    {
        Open(Settings().SetMaxRetries(0).Build());
        World.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases" });
        Buy("corn", Pay);
        World.Faults.Clear();
        LockedFile.Wait = static _ => { };
        using (Hold())
        {
            Buy("leaf");
            Assert.StartsWith("leaf Unknown", Assert.Single(Heard), StringComparison.Ordinal);
        }

        Shop.Buy("leaf");
        Await(() => SceneObject.Find("Cancel") != null);
        Host.Run(0.5);
        Heard.Clear();
        using (Hold())
        {
            Host.Tap(SceneObject.Find("Get it for free")!);
            Await(() => Heard.Count > 0);
            Assert.Equal(["paid leaf"], Heard);
        }

        Open();
        Await(() => Heard.Count == 3);
        Assert.Equal(["open", "paid corn", "paid leaf"], Heard.Order());

        FileStream Hold() => new(Path.Combine(Host.DataFolder, file), FileMode.Open, FileAccess.Read, FileShare.None);
    }

    /// <summary>A server that does not let somebody in, or has no time, has not said that he has paid nothing.</summary>
    [Theory]
    [InlineData(null)]
    [InlineData(408)]
    [InlineData(429)]
    [InlineData(500)]
    public void WhatWasPaidOutlivesAStartWithAnExpiredSessionOrABusyServer(int? status)
    {
        Open(Settings().SetMaxRetries(0).Build());
        World.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases" });
        Buy("corn", Pay);
        World.Faults.Clear();
        if (status != null)
        {
            World.Faults.Add(new Fault(FaultKind.Refusing) { Address = "/purchases", Status = status.Value });
        }

        // Now a refusal would end the wait for the bank.
        Host.Now += TimeSpan.FromHours(25);
        Open(Settings().SetToken(status == null ? "JWT.expired" : Token).SetMaxRetries(0).Build());
        Await(() => Sent("/purchases").Last()["payment_source_id"] == null);
        Host.Run(1);
        World.Faults.Clear();
        Open();
        Await(() => Heard.Contains("paid corn"));
    }

    [Fact]
    public void ThingsThatWerePaidTwiceAreToldTwiceAndThenNoMore()
    {
        Open(Settings().SetMaxRetries(0).Build());
        World.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases" });
        Buy("corn", Pay);
        Buy("corn", Pay);
        World.Faults.Clear();

        Open();
        Await(() => Transactions.Count == 2);
        Shop.Confirm("corn");
        Shop.Confirm("corn");
        Open();
        Host.Run(1);
        Assert.Equal(["open"], Heard);
    }

    [Fact]
    public void OfTwoPaymentsOnlyTheConfirmedOneIsOver()
    {
        Open(Settings().SetMaxRetries(0).Build());
        World.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases" });
        Buy("corn", Pay);
        Buy("corn", Pay);
        World.Faults.Clear();

        Open();
        Await(() => Transactions.Count == 2);
        Shop.Confirm("corn");
        Open();
        Await(() => Transactions.Count == 3);
        Assert.Equal(Transactions[1], Transactions[2]);
    }

    /// <summary>A payment is one purchase, however often the plug-in speaks of it.</summary>
    [Fact]
    public void APaymentThatIsToldTwiceDoesNotBlockTheNextPurchase()
    {
        Open();
        Buy("corn", Pay);
        var request = (string)Sent("/purchases").Single()["request_id"]!;
        NativeMessages.Send("CallbackManager", "InvokeCallback", new CallbackText($$"""{"productId":"{{Corn}}","requestId":"{{request}}"}""").ToString());
        Await(() => Transactions.Count == 2);
        Shop.Confirm("corn");
        Buy("corn", Pay);
        Assert.Equal(["paid corn"], Heard);
    }

    /// <summary>The server takes its time to say what became of an earlier purchase, and the player buys once more.</summary>
    [Fact]
    public void WhatIsBoughtWhileAnEarlierPurchaseIsLookedForIsToldOnce()
    {
        Open(Settings().SetMaxRetries(0).Build());
        World.Faults.Add(new Fault(FaultKind.Lost) { Address = "/purchases" });
        Buy("corn", Pay);
        World.Faults.Clear();

        World.Faults.Add(new Fault(FaultKind.Slow) { Address = "/purchases", Times = 1 });
        Open();
        Buy("corn", Pay);
        Assert.Single(Transactions);
        Await(() => World.Faults.All.Count == 0);
        Host.Run(4);
        Await(() => Transactions.Count > 1);
        Host.RunFrames(5);
        Assert.Equal(2, Transactions.Count);
        Assert.NotEqual(Transactions[0], Transactions[1]);
    }

    /// <summary>On a full disk nobody would know after a crash that the player has paid.</summary>
    [Fact]
    public void WhatCannotBeWrittenDownIsNotSoldBeforeItCan()
    {
        Open();
        var file = Directory.CreateDirectory(Path.Combine(Host.DataFolder, "card-purchases.bin.tmp"));
        Buy("corn");
        Assert.StartsWith("corn Unknown", Assert.Single(Heard), StringComparison.Ordinal);

        file.Delete();
        Buy("corn", Pay);
        Assert.Equal(["paid corn"], Heard);
    }

    [Theory]
    [InlineData("""{"callbackId":"onPurchaseCallback","data":"corn","error":""}""")]
    [InlineData("""{"callbackId":"onPurchaseCallback","data":"{\"productId\":\"com.farm.corn\"}","error":"no"}""")]
    [InlineData("""{"callbackId":"onPurchaseCallback","data":"{\"productId\":\"com.farm.corn\",\"isUsingSavedCard\":\"maybe\"}"}""")]
    public void ACallbackThatNobodyUnderstandsEndsThePurchase(string callback)
    {
        Open();
        Heard.Clear();
        Shop.Buy("corn");
        Await(() => SceneObject.Find("Cancel") != null);
        NativeMessages.Send("CallbackManager", "InvokeCallback", callback);
        Host.PressKeys(Key.Back);
        Host.Run(1);
        Assert.StartsWith("corn Unknown", Assert.Single(Heard), StringComparison.Ordinal);
    }

    [Fact]
    public void TheLogTellsNothingPersonal()
    {
        var lines = new List<string>();
        Open(Settings().SetLogAction(lines.Add).Build());
        NativeMessages.Send("CallbackManager", "InvokeCallback", new CallbackText(
            """{"productId":"p","email":"rosa@farm.example","id":"source \" 1","intentId":"intent 1"}""").ToString());
        Host.RunFrames(3);
        Assert.Contains(
            "StripeStore::OnPurchaseCallback: CallbackName: onPurchaseCallback, Data: "
            + """{"productId":"p","email":"[Redacted]","id":"[Redacted]","intentId":"[Redacted]"}, Error: """,
            lines);
    }

    private sealed record CallbackText(string Data)
    {
        public override string ToString() => RecordJson.Write(new { callbackId = "onPurchaseCallback", data = Data });
    }
}
