using Nexo;
using Outside.Shop;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.IAP;
using Xunit;

namespace Framework.Tests.Store;

/// <summary>Tests purchases from the player's request to the confirmed payment.</summary>
public sealed class PurchaseTests : StoreTest
{
    private static readonly string[] SuccessfulPurchaseSteps =
        ["ofac_iap_status iap_ok", "bought barn", "granted barn, 1 uncommitted", "delivered barn", "confirmed barn", "revenue 499"];

    public PurchaseTests() => Host.RunFrames(5);

    [Fact]
    public void APaymentIsConfirmedAndReportedAfterItsDelivery()
    {
        Buy(Barn);
        Assert.Equal(SuccessfulPurchaseSteps, Steps);
        Assert.False(PurchaseHandler.HasUnhandledPurchaseItem());
        Assert.Equal(
            [
                ("receipt", "the token"), ("signature", "the signature"), ("productId", Barn), ("productStoreId", Barn), (
                    "productType", "NonConsumable"),
                ("localizedPriceString", "$ 4.99"), ("localizedTitle", "The barn"), ("localizedDescription", "All new"), (
                    "isoCurrencyCode", "USD"),
                ("localizedPrice", "4.99"), ("transactionID", "order of barn 1"), ("isPlayPoints", "False"),
            ],
            Revenue!.Value.Parameters.Select(static entry => (entry.Key, entry.Value!)));
    }

    [Theory]
    [InlineData("sunset", StorePurchaseFailureReason.Sunset)]
    [InlineData("offline", StorePurchaseFailureReason.NoInternetConnection)]
    [InlineData("not there", StorePurchaseFailureReason.ProductUnavailable)]
    public void ImpossiblePurchasesAreRefusedAtOnce(string problem, StorePurchaseFailureReason expected)
    {
        StorePurchaseFailureReason? reason = null;
        GetService<IStoreService>().AddPurchaseFailedHandler((_, receivedReason) => reason = receivedReason);
        SunsetActivation.State = problem == "sunset" ? SunsetState.Phase1 : SunsetState.None;
        Reachability.IsDisconnected = problem != "not there";
        Buy(problem == "not there" ? problem : Barn);
        Assert.Equal(expected, reason);
        Assert.Equal(["STORE_ERROR"], Steps);
    }

    [Theory]
    [InlineData("blocked")]
    [InlineData("fails")]
    [InlineData("throws")]
    public void APlayerWhoFailsTheScreeningCannotBuy(string result)
    {
        ScreenPlayer = (respond, fail) =>
        {
            switch (result)
            {
                case "blocked":
                    respond(new ScreenData(allowed: true, BlockingFeatures.IAP));
                    break;
                case "fails":
                    fail();
                    break;
                default:
                    throw new InvalidOperationException("Nobody can be asked.");
            }
        };
        Buy(Barn);
        Assert.Equal(["ofac_iap_status iap_banned", "STORE_ERROR"], Steps);
    }

    [Fact]
    public void AScreeningThatTimesOutEndsThePurchase()
    {
        var respond = static () => { };
        ScreenPlayer = (allow, _) => respond = () => allow(new ScreenData(allowed: true, BlockingFeatures.Allowed));
        Buy(Barn);
        Host.Run(29);
        Assert.Empty(Steps);
        Host.Run(2);
        respond();
        Host.RunFrames(5);
        Assert.Equal(["ofac_iap_status did_timeout", "STORE_ERROR"], Steps);
    }

    [Theory]
    [InlineData(PurchaseFailureReason.UserCancelled, "PURCHASE_CANCELLED")]
    [InlineData(PurchaseFailureReason.DuplicateTransaction, "ALREADY_OWNED")]
    [InlineData(PurchaseFailureReason.PaymentDeclined, "STORE_ERROR")]
    public void TheGameReceivesTheReasonForAFailure(PurchaseFailureReason problem, string expected)
    {
        Shop.HandlePurchase = product => Shop.ReportFailure(product, problem);
        Buy(Barn);
        Assert.Equal(expected, Steps[^1]);
        Assert.False(Store.isPurchasingProduct);
    }

    [Fact]
    public void AFailedDeliveryIsRepeatedAndReported()
    {
        GetService<IStoreService>().AddPurchaseCompleteHandler(static _ => throw new InvalidOperationException("The barn does not fit."));
        Buy(Barn);
        Assert.Equal(SuccessfulPurchaseSteps[..4], Steps);

        // The failed purchase no longer counts as started, so a restored purchase is not reported as a sale.
        RestartGame();
        Assert.Equal(["delivered barn", "confirmed barn", "revenue 499"], Steps);
        RestartGame();
        Assert.Empty(Steps);
    }

    /// <summary>The shop may report a payment after analytics has stopped. The sale is then reported at the next start.</summary>
    [Theory]
    [InlineData(Seeds, false)]
    [InlineData(Barn, false)]
    [InlineData(Barn, true)]
    public void APaymentDuringTheShutdownIsDeliveredAtTheNextStart(string product, bool isLaterRun)
    {
        Shop.HandlePurchase = static _ => { };
        Buy(product);
        Assert.Equal(["ofac_iap_status iap_ok", $"bought {product}"], Steps);
        if (isLaterRun)
        {
            // Only the stored data shows that the player has bought the product.
            RestartGame();
        }

        Steps.Clear();
        Shop.UnconfirmedProducts.Add(product);
        MainThread.Post(() => Shop.ReportNewPurchase(product));
        GameLoop.Quit();
        Assert.Empty(Steps);

        GameLoop.Start(Host, static () => { });
        GameLoop.Resume();
        RestartGame();
        Assert.Equal([$"delivered {product}", $"confirmed {product}", "revenue 499"], Steps);
        RestartGame();
        Assert.Empty(Steps);
    }

    /// <summary>The purchase was reported when it was made. The shop reports it again only because the game restores purchases.</summary>
    [Fact]
    public void ARestoredPurchaseDuringTheShutdownIsDeliveredAtOnce()
    {
        Shop.OwnedProducts.Add(Barn);
        Store.RestorePurchases(null);
        GameLoop.Quit();
        Assert.Equal(["delivered barn", "confirmed barn"], Steps);
    }

    /// <summary>Card stores have no order IDs, so the game must recognise repeated reports without them.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AConsumableIsGrantedOncePerPayment(bool hasOrders)
    {
        Shop.HasOrderIds = hasOrders;
        Shop.HandleConfirmation = static () => throw new IOException("The process has died.");
        Buy(Seeds);
        Assert.Contains("granted seeds, 1 uncommitted", Steps);
        Assert.DoesNotContain("confirmed seeds", Steps);

        Shop.HandleConfirmation = static () => { };
        RestartGame();
        Assert.Equal(["confirmed seeds", "revenue 499"], Steps);
        Assert.False(PurchaseHandler.HasUnhandledPurchaseItem());

        // The first purchase is confirmed, but the shop reports it again during the next purchase.
        Steps.Clear();
        Shop.HandlePurchase = _ => Shop.ReportLatestPurchase(Seeds);
        Buy(Seeds);
        Assert.Equal(["confirmed seeds"], Steps[2..]);
        Shop.ReportNewPurchase(Seeds);
        Assert.Equal(["granted seeds, 1 uncommitted", "delivered seeds", "confirmed seeds", "revenue 499"], Steps[3..]);
    }

    [Fact]
    public void AnEarlyPaymentIsConfirmedWhenTheShopOpens()
    {
        Shop.HandleOpening = open =>
        {
            Shop.ReportLatestPurchase(Seeds);
            Steps.Add("opens");
            open();
        };
        RestartGame();
        Assert.Equal(["opens", "confirmed seeds"], Steps);
        Assert.True(PurchaseHandler.HasUnhandledPurchaseItem());
    }

    [Fact]
    public void AnExceptionOfTheShopEndsThePurchase()
    {
        Shop.HandlePurchase = static _ => throw new InvalidOperationException("The till is broken.");
        Buy(Barn);
        Assert.Equal("STORE_ERROR", Steps[^1]);
    }

    [Fact]
    public void PaymentsWithoutOrderIdsAreDistinguished()
    {
        Shop.HasOrderIds = false;
        Buy(Seeds);
        Buy(Seeds);
        Assert.Equal(2, Steps.Count(static step => step == "granted seeds, 1 uncommitted"));
    }

    /// <summary>The game is killed during the payment. Only the shop knows whether the player has paid.</summary>
    [Theory]
    [InlineData(true, "delivered barn, confirmed barn, revenue 499")]
    [InlineData(false, "")]
    public void AnUnseenPaymentIsReportedInTheNextRun(bool isPaid, string expected)
    {
        Shop.HandlePurchase = product => Shop.UnconfirmedProducts.AddRange(isPaid ? [product] : []);
        Buy(Barn);
        RestartGame();
        Assert.Equal(expected, string.Join(", ", Steps));
        Assert.Equal(isPaid, PurchaseHandler.HasUnhandledPurchaseItem());

        // The unpaid purchase has expired by now. Restoring the barn from another device is not a sale.
        Steps.Clear();
        Shop.OwnedProducts.Add(Barn);
        Host.Run(11);
        Store.RestorePurchases((hasWorked, _) => Steps.Add($"restored {hasWorked}"));
        Assert.True(Store.isRestoringPurchases);
        Host.RunFrames(5);
        Assert.Equal(["delivered barn", "confirmed barn", "restored True"], Steps);
        Assert.Single(PurchaseHandler.GetPurchaseItemList()!);
    }

    [Fact]
    public void ADeferredPurchaseIsReportedWhenItIsApproved()
    {
        Shop.HandlePurchase = Shop.ReportDeferral;
        Buy(Barn);
        Assert.Equal("deferred", Steps[^1]);
        RestartGame();

        // Open purchases of earlier runs expire after ten seconds, except those that wait for approval.
        Host.Run(11);
        Assert.Contains(Barn, GetStoredIds());

        Shop.ReportLatestPurchase(Barn);
        Assert.Equal(["delivered barn", "confirmed barn", "revenue 499"], Steps);
        Assert.DoesNotContain(Barn, GetStoredIds());

        // The game has received the product, but has not committed the purchase yet.
        Assert.True(PurchaseHandler.HasUnhandledPurchaseItem());

        static string GetStoredIds() => Preferences.GetText("deferred_storeproduct_key");
    }

    /// <summary>
    /// A durable product is sold once. After unfinished attempts and one sale, the next report of the product is a restored purchase.
    /// </summary>
    [Theory]
    [InlineData("the game is killed")]
    [InlineData("the shop does not respond")]
    [InlineData("the purchase is deferred")]
    public void AProductIsReportedOnceAfterUnfinishedAttempts(string interruption)
    {
        Shop.HandlePurchase = interruption == "the purchase is deferred" ? Shop.ReportDeferral : static _ => { };
        Buy(Barn);
        Buy(Barn);
        if (interruption == "the game is killed")
        {
            RestartGame();
        }

        Shop.HandlePurchase = null;
        Buy(Barn);
        Assert.Equal("revenue 499", Steps[^1]);

        Steps.Clear();
        Shop.OwnedProducts.Add(Barn);
        Store.RestorePurchases(null);
        Host.RunFrames(5);
        Assert.Equal("confirmed barn", Steps[^1]);
    }

    [Theory]
    [InlineData("0.995", "revenue 100")]
    [InlineData("0.005", "revenue 0")]
    [InlineData("21474836.48", "confirmed barn")]
    public void PricesAreReportedInWholeCents(string price, string expected)
    {
        Shop.Price = decimal.Parse(price, System.Globalization.CultureInfo.InvariantCulture);
        Buy(Barn);
        Assert.Equal(expected, Steps[^1]);

        // The purchase is finished even if its revenue could not be reported.
        Steps.Clear();
        Shop.ReportLatestPurchase(Barn);
        Assert.Equal(["delivered barn", "confirmed barn"], Steps);
    }

    /// <summary>The commit of the last purchase is saved at once, so it survives if the program is killed.</summary>
    [Fact]
    public void CommittedPurchasesStayCommitted()
    {
        Shop.ReportLatestPurchase(Barn);
        Assert.True(PurchaseHandler.HasUnhandledPurchaseItem());
        PurchaseHandler.CommitAll();
        var copy = Directory.CreateTempSubdirectory("orchado-").FullName;
        foreach (var file in Directory.GetFiles(Host.DataFolder, "preferences*"))
        {
            File.Copy(file, Path.Combine(copy, Path.GetFileName(file)));
        }

        using (new HeadlessHost(dataFolder: copy))
        {
            Assert.False(Preferences.Has("PurchaseHandlerPersistencyKey"));
        }

        Directory.Delete(copy, recursive: true);
    }
}
