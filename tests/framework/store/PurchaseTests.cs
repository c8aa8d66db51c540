using Nexo;
using Outside.Shop;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.IAP;
using Xunit;

namespace Framework.Tests.Store;

/// <summary>Tests purchases from the player's request to the confirmed payment.</summary>
public sealed class PurchaseTests : StoreTest
{
    /// <summary>The steps from the screening of the player to the reported revenue.</summary>
    private static readonly string[] SuccessfulPurchaseSteps =
        ["ofac_iap_status iap_ok", "bought barn", "granted barn, 1 uncommitted", "delivered barn", "confirmed barn", "revenue 499"];

    public enum ScreeningOutcome
    {
        PurchasesBlocked,
        RequestFailed,
        ExceptionThrown,
    }

    public enum Interruption
    {
        GameKilled,
        NoResponse,
        Deferral,
    }

    public PurchaseTests() => WaitForShop();

    [Fact]
    public void APaymentIsConfirmedAndReportedAfterItsDelivery()
    {
        Buy(Barn);
        Assert.Equal(SuccessfulPurchaseSteps, Steps);
        Assert.False(PurchaseHandler.HasUnhandledPurchaseItem());
    }

    [Fact]
    public void TheRevenueIsReportedWithTheProductAndItsReceipt()
    {
        Buy(Barn);
        Assert.Equal(
            [
                ("receipt", "the token"),
                ("signature", "the signature"),
                ("productId", Barn),
                ("productStoreId", Barn),
                ("productType", "NonConsumable"),
                ("localizedPriceString", "$ 4.99"),
                ("localizedTitle", "The barn"),
                ("localizedDescription", "All new"),
                ("isoCurrencyCode", "USD"),
                ("localizedPrice", "4.99"),
                ("transactionID", "order of barn 1"),
                ("isPlayPoints", "False"),
            ],
            Revenue!.Value.Parameters.Select(static entry => (entry.Key, entry.Value!)));
    }

    [Theory]
    [InlineData(StorePurchaseFailureReason.Sunset)]
    [InlineData(StorePurchaseFailureReason.NoInternetConnection)]
    [InlineData(StorePurchaseFailureReason.ProductUnavailable)]
    public void ImpossiblePurchasesAreRefusedAtOnce(StorePurchaseFailureReason expectedReason)
    {
        StorePurchaseFailureReason? failureReason = null;
        GetService<IStoreService>().AddPurchaseFailedHandler((_, reason) => failureReason = reason);
        var isProductAvailable = expectedReason != StorePurchaseFailureReason.ProductUnavailable;
        SunsetActivation.State = expectedReason == StorePurchaseFailureReason.Sunset ? SunsetState.Phase1 : SunsetState.None;

        // After the sunset, the device is offline as well, but only the sunset is reported.
        Reachability.IsForcedOffline = isProductAvailable;
        Buy(isProductAvailable ? Barn : FakeShop.UnavailableProduct);
        Assert.Equal(expectedReason, failureReason);
        Assert.Equal(["STORE_ERROR"], Steps);
    }

    /// <summary>The game asks a server before each purchase whether the player may buy.</summary>
    [Theory]
    [InlineData(ScreeningOutcome.PurchasesBlocked)]
    [InlineData(ScreeningOutcome.RequestFailed)]
    [InlineData(ScreeningOutcome.ExceptionThrown)]
    public void APlayerWhoFailsTheScreeningCannotBuy(ScreeningOutcome outcome)
    {
        ScreenPlayer = (onResult, onFailure) =>
        {
            switch (outcome)
            {
                case ScreeningOutcome.PurchasesBlocked:
                    // The player may play, but not buy.
                    onResult(new ScreenData(allowed: true, BlockingFeatures.IAP));
                    break;
                case ScreeningOutcome.RequestFailed:
                    onFailure();
                    break;
                default:
                    throw new InvalidOperationException("The screening service has failed.");
            }
        };
        Buy(Barn);
        Assert.Equal(["ofac_iap_status iap_banned", "STORE_ERROR"], Steps);
    }

    /// <summary>The game waits 30 seconds for the screening. A later response must not start the purchase.</summary>
    [Fact]
    public void AScreeningThatTimesOutEndsThePurchase()
    {
        var sendResponse = static () => { };
        ScreenPlayer = (onResult, _) =>
            sendResponse = () => onResult(new ScreenData(allowed: true, BlockingFeatures.Allowed));
        Buy(Barn);
        Host.Run(29);
        Assert.Empty(Steps);
        Host.Run(2);
        sendResponse();
        WaitForShop();
        Assert.Equal(["ofac_iap_status did_timeout", "STORE_ERROR"], Steps);
    }

    [Theory]
    [InlineData(PurchaseFailureReason.UserCancelled, "PURCHASE_CANCELLED")]
    [InlineData(PurchaseFailureReason.DuplicateTransaction, "ALREADY_OWNED")]
    [InlineData(PurchaseFailureReason.PaymentDeclined, "STORE_ERROR")]
    public void TheGameReceivesTheReasonForAFailure(PurchaseFailureReason failureReason, string expectedError)
    {
        Shop.HandlePurchase = product => Shop.ReportFailure(product, failureReason);
        Buy(Barn);
        Assert.Equal(expectedError, Steps[^1]);
        Assert.False(Store.isPurchasingProduct);
    }

    [Fact]
    public void AFailedDeliveryIsRepeatedAndReported()
    {
        GetService<IStoreService>().AddPurchaseCompleteHandler(static _ => throw new InvalidOperationException("The barn does not fit."));
        Buy(Barn);

        // The purchase is delivered, but neither confirmed nor reported.
        Assert.Equal(SuccessfulPurchaseSteps[..4], Steps);

        // The next start delivers it again. This is the only time that the sale is reported.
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
    public void APaymentDuringTheShutdownIsDeliveredAtTheNextStart(string product, bool isPaidInLaterRun)
    {
        // The player has started to pay, but the shop does not respond yet.
        Shop.HandlePurchase = static _ => { };
        Buy(product);
        Assert.Equal(["ofac_iap_status iap_ok", $"bought {product}"], Steps);
        if (isPaidInLaterRun)
        {
            // Only the stored data shows that the player has bought the product.
            RestartGame();
        }

        Steps.Clear();
        Shop.UnconfirmedProducts.Add(product);
        MainThread.Post(() => Shop.ReportNewPurchase(product));
        GameLoop.Quit();
        Assert.Empty(Steps);

        // Start the program again.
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
    public void AConsumableIsNotGrantedAgainIfItsConfirmationFails(bool hasOrderIds)
    {
        Shop.HasOrderIds = hasOrderIds;
        Shop.HandleConfirmation = static () => throw new IOException("The process has died.");
        Buy(Seeds);
        Assert.Contains("granted seeds, 1 uncommitted", Steps);
        Assert.DoesNotContain("confirmed seeds", Steps);

        Shop.HandleConfirmation = static () => { };
        RestartGame();
        Assert.Equal(["confirmed seeds", "revenue 499"], Steps);
        Assert.False(PurchaseHandler.HasUnhandledPurchaseItem());
    }

    /// <summary>The first purchase is confirmed, but the shop reports it again during the next purchase.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ARepeatedReportIsNotTheNextPurchase(bool hasOrderIds)
    {
        Shop.HasOrderIds = hasOrderIds;
        Buy(Seeds);
        Steps.Clear();
        Shop.HandlePurchase = _ => Shop.ReportLatestPurchase(Seeds);
        Buy(Seeds);
        Assert.Equal(["ofac_iap_status iap_ok", "bought seeds", "confirmed seeds"], Steps);

        // Now the payment for the second purchase arrives.
        Steps.Clear();
        Shop.ReportNewPurchase(Seeds);
        Assert.Equal(["granted seeds, 1 uncommitted", "delivered seeds", "confirmed seeds", "revenue 499"], Steps);
    }

    /// <summary>The shop reports a payment before it has finished opening.</summary>
    [Fact]
    public void AnEarlyPaymentIsConfirmedWhenTheShopOpens()
    {
        Shop.HandleOpening = finishOpening =>
        {
            Shop.ReportLatestPurchase(Seeds);
            Steps.Add("shop opened");
            finishOpening();
        };
        RestartGame();
        Assert.Equal(["shop opened", "confirmed seeds"], Steps);
        Assert.True(PurchaseHandler.HasUnhandledPurchaseItem());
    }

    [Fact]
    public void AnExceptionOfTheShopEndsThePurchase()
    {
        Shop.HandlePurchase = static _ => throw new InvalidOperationException("The till is broken.");
        Buy(Barn);
        Assert.Equal("STORE_ERROR", Steps[^1]);
    }

    /// <summary>The second payment must not be mistaken for a repeated report of the first one.</summary>
    [Fact]
    public void PaymentsWithoutOrderIdsAreDistinguished()
    {
        Shop.HasOrderIds = false;
        Buy(Seeds);
        Buy(Seeds);
        Assert.Equal(2, Steps.Count(static step => step == "granted seeds, 1 uncommitted"));
    }

    [Fact]
    public void APaymentIsReportedAtTheNextStartAfterACrash()
    {
        KillGameDuringPurchase(isPaid: true);
        Assert.Equal(["delivered barn", "confirmed barn", "revenue 499"], Steps);
        Assert.True(PurchaseHandler.HasUnhandledPurchaseItem());
    }

    [Fact]
    public void AnUnpaidPurchaseIsNotReportedAfterACrash()
    {
        KillGameDuringPurchase(isPaid: false);
        Assert.Empty(Steps);
        Assert.False(PurchaseHandler.HasUnhandledPurchaseItem());
    }

    /// <summary>The game is killed during a purchase. If it was not paid, the restored barn was bought on another device.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ARestoredPurchaseAfterACrashIsNotASale(bool isPaid)
    {
        KillGameDuringPurchase(isPaid);
        Steps.Clear();
        Shop.OwnedProducts.Add(Barn);

        // The unfinished purchase expires after ten seconds.
        Host.Run(11);
        Store.RestorePurchases((isSuccessful, _) => Steps.Add($"restored: {isSuccessful}"));
        Assert.True(Store.isRestoringPurchases);
        WaitForShop();
        Assert.Equal(["delivered barn", "confirmed barn", "restored: True"], Steps);

        // The game has not committed the restored purchase yet.
        Assert.Single(PurchaseHandler.GetPurchaseItemList()!);
    }

    /// <summary>For example, a child's purchase waits until a parent approves it.</summary>
    [Fact]
    public void ADeferredPurchaseIsReportedWhenItIsApproved()
    {
        Shop.HandlePurchase = Shop.ReportDeferral;
        Buy(Barn);
        Assert.Equal("deferred", Steps[^1]);
        RestartGame();

        // Open purchases of earlier runs expire after ten seconds, except those that wait for approval.
        Host.Run(11);
        Assert.Contains(Barn, GetDeferredPurchases(), StringComparison.Ordinal);

        Shop.ReportLatestPurchase(Barn);
        Assert.Equal(["delivered barn", "confirmed barn", "revenue 499"], Steps);
        Assert.DoesNotContain(Barn, GetDeferredPurchases(), StringComparison.Ordinal);

        // The game has received the product, but has not committed the purchase yet.
        Assert.True(PurchaseHandler.HasUnhandledPurchaseItem());

        static string GetDeferredPurchases() => Preferences.GetText("deferred_storeproduct_key");
    }

    /// <summary>
    /// A durable product can be sold only once, so only one of the attempts is reported as a sale. Later reports only restore the product.
    /// </summary>
    [Theory]
    [InlineData(Interruption.GameKilled)]
    [InlineData(Interruption.NoResponse)]
    [InlineData(Interruption.Deferral)]
    public void AProductIsReportedOnceAfterUnfinishedAttempts(Interruption interruption)
    {
        Shop.HandlePurchase = interruption == Interruption.Deferral ? Shop.ReportDeferral : static _ => { };
        Buy(Barn);
        Buy(Barn);
        if (interruption == Interruption.GameKilled)
        {
            RestartGame();
        }

        Shop.HandlePurchase = null;
        Buy(Barn);
        Assert.Equal("revenue 499", Steps[^1]);

        // A restored purchase is confirmed, but no revenue is reported.
        Steps.Clear();
        Shop.OwnedProducts.Add(Barn);
        Store.RestorePurchases(null);
        WaitForShop();
        Assert.Equal("confirmed barn", Steps[^1]);
    }

    /// <summary>The last price is too high for a 32-bit number of cents, so its revenue is not reported.</summary>
    [Theory]
    [InlineData("0.995", "revenue 100")]
    [InlineData("0.005", "revenue 0")]
    [InlineData("21474836.48", "confirmed barn")]
    public void PricesAreReportedInWholeCents(string price, string expectedLastStep)
    {
        Shop.Price = decimal.Parse(price, System.Globalization.CultureInfo.InvariantCulture);
        Buy(Barn);
        Assert.Equal(expectedLastStep, Steps[^1]);

        // The purchase is finished even if its revenue could not be reported.
        Steps.Clear();
        Shop.ReportLatestPurchase(Barn);
        Assert.Equal(["delivered barn", "confirmed barn"], Steps);
    }

    /// <summary>
    /// The commit of the last purchase is saved at once, so it survives if the program is killed. The test copies the saved preferences,
    /// because a normal exit would save them again.
    /// </summary>
    [Fact]
    public void CommittedPurchasesStayCommitted()
    {
        Shop.ReportLatestPurchase(Barn);
        Assert.True(PurchaseHandler.HasUnhandledPurchaseItem());
        PurchaseHandler.CommitAll();
        var copiedFolder = Directory.CreateTempSubdirectory("orchado-").FullName;
        foreach (var file in Directory.GetFiles(Host.DataFolder, "preferences*"))
        {
            File.Copy(file, Path.Combine(copiedFolder, Path.GetFileName(file)));
        }

        using (new HeadlessHost(dataFolder: copiedFolder))
        {
            Assert.False(Preferences.Has("PurchaseHandlerPersistencyKey"));
        }

        Directory.Delete(copiedFolder, recursive: true);
    }

    /// <summary>Kills and restarts the game during the payment. Only the shop knows whether the player has paid.</summary>
    private void KillGameDuringPurchase(bool isPaid)
    {
        Shop.HandlePurchase = product =>
        {
            if (isPaid)
            {
                Shop.UnconfirmedProducts.Add(product);
            }
        };
        Buy(Barn);
        RestartGame();
    }
}
