using Nexo;
using Outside.Shop;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.IAP;
using Xunit;

namespace Framework.Tests.Store;

/// <summary>From the wish to buy to the closed payment.</summary>
public sealed class PurchaseTests : StoreTest
{
    private static readonly string[] Sold =
        ["ofac_iap_status iap_ok", "pays barn", "granted barn, 1 kept", "told barn", "closed barn", "revenue 499"];

    public PurchaseTests() => Host.RunFrames(5);

    [Fact]
    public void APaymentIsClosedWhenThePlayerHasHisGoodsAndIsReportedThen()
    {
        Buy(Barn);
        Assert.Equal(Sold, Steps);
        Assert.False(Handler.HasUnhandledPurchaseItem());
        Assert.Equal(
            [
                ("receipt", "the token"), ("signature", "the signature"), ("productId", Barn), ("productStoreId", Barn), ("productType", "NonConsumable"),
                ("localizedPriceString", "$ 4.99"), ("localizedTitle", "The barn"), ("localizedDescription", "All new"), ("isoCurrencyCode", "USD"),
                ("localizedPrice", "4.99"), ("transactionID", "order of barn 1"), ("isPlayPoints", "False"),
            ],
            Revenue!.Value.Parameters.Select(static entry => (entry.Key, entry.Value!)));
    }

    [Theory]
    [InlineData("sunset", StorePurchaseFailureReason.Sunset)]
    [InlineData("offline", StorePurchaseFailureReason.NoInternetConnection)]
    [InlineData("not there", StorePurchaseFailureReason.ProductUnavailable)]
    public void SomePurchasesAreRefusedBeforeAnybodyIsAsked(string why, StorePurchaseFailureReason expected)
    {
        StorePurchaseFailureReason? reason = null;
        Service<IStoreService>().AddPurchaseFailedHandler((_, given) => reason = given);
        SunsetActivation.State = why == "sunset" ? SunsetState.Phase1 : SunsetState.None;
        Reachability.IsDisconnected = why != "not there";
        Buy(why == "not there" ? why : Barn);
        Assert.Equal(expected, reason);
        Assert.Equal(["STORE_ERROR"], Steps);
    }

    [Theory]
    [InlineData("blocked")]
    [InlineData("fails")]
    [InlineData("throws")]
    public void WhoeverIsNotClearedBuysNothing(string verdict)
    {
        Screening = (answer, fail) =>
        {
            switch (verdict)
            {
                case "blocked":
                    answer(new ScreenData(true, BlockingFeatures.IAP));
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
    public void AScreeningThatTakesTooLongEndsThePurchaseAndItsLateAnswerDoesNothing()
    {
        var answer = static () => { };
        Screening = (allow, _) => answer = () => allow(new ScreenData(true, BlockingFeatures.Allowed));
        Buy(Barn);
        Host.Run(29);
        Assert.Empty(Steps);
        Host.Run(2);
        answer();
        Host.RunFrames(5);
        Assert.Equal(["ofac_iap_status did_timeout", "STORE_ERROR"], Steps);
    }

    [Theory]
    [InlineData(PurchaseFailureReason.UserCancelled, "PURCHASE_CANCELLED")]
    [InlineData(PurchaseFailureReason.DuplicateTransaction, "ALREADY_OWNED")]
    [InlineData(PurchaseFailureReason.PaymentDeclined, "STORE_ERROR")]
    public void TheGameLearnsWhyTheShopSaysNo(PurchaseFailureReason problem, string expected)
    {
        Shop.WhenBought = product => Shop.Fail(product, problem);
        Buy(Barn);
        Assert.Equal(expected, Steps[^1]);
        Assert.False(Store.isPurchasingProduct);
    }

    [Fact]
    public void WhatAHandlerCouldNotDoIsDeliveredAgainAndIsStillASale()
    {
        Service<IStoreService>().AddPurchaseCompleteHandler(static _ => throw new InvalidOperationException("The barn does not fit."));
        Buy(Barn);
        Assert.Equal(Sold[..4], Steps);

        // The failed one no longer counts as under way, so what is restored now is no sale.
        Restart();
        Assert.Equal(["told barn", "closed barn", "revenue 499"], Steps);
        Restart();
        Assert.Empty(Steps);
    }

    /// <summary>The reports end before the last messages of the shop arrive.</summary>
    [Theory]
    [InlineData(Seeds, false)]
    [InlineData(Barn, false)]
    [InlineData(Barn, true)]
    public void WhatIsPaidWhileTheProgramEndsIsGivenAndReportedAtTheNextStart(string product, bool isLaterRun)
    {
        Shop.WhenBought = static _ => { };
        Buy(product);
        Assert.Equal(["ofac_iap_status iap_ok", $"pays {product}"], Steps);
        if (isLaterRun)
        {
            // Only what is stored tells that the player has bought it.
            Restart();
        }

        Steps.Clear();
        Shop.Paid.Add(product);
        MainThread.Post(() => Shop.TellNext(product));
        GameLoop.Quit();
        Assert.Empty(Steps);

        GameLoop.Start(Host, static () => { });
        GameLoop.Resume();
        Restart();
        Assert.Equal([$"told {product}", $"closed {product}", "revenue 499"], Steps);
        Restart();
        Assert.Empty(Steps);
    }

    /// <summary>It was reported when it was sold, and the shop tells of it only when it is asked.</summary>
    [Fact]
    public void WhatIsRestoredWhileTheProgramEndsIsGivenAtOnce()
    {
        Shop.Owned.Add(Barn);
        Store.RestorePurchases(null);
        GameLoop.Quit();
        Assert.Equal(["told barn", "closed barn"], Steps);
    }

    /// <summary>Stores that take cards know no orders.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhatIsUsedUpIsGrantedOnceHoweverOftenItsPaymentIsDelivered(bool hasOrders)
    {
        Shop.HasOrders = hasOrders;
        Shop.WhenConfirmed = static () => throw new IOException("The process has died.");
        Buy(Seeds);
        Assert.Contains("granted seeds, 1 kept", Steps);
        Assert.DoesNotContain("closed seeds", Steps);

        Shop.WhenConfirmed = static () => { };
        Restart();
        Assert.Equal(["closed seeds", "revenue 499"], Steps);
        Assert.False(Handler.HasUnhandledPurchaseItem());

        // It was closed, and comes once more while the next one is on its way.
        Steps.Clear();
        Shop.WhenBought = _ => Shop.Tell(Seeds);
        Buy(Seeds);
        Assert.Equal(["closed seeds"], Steps[2..]);
        Shop.TellNext(Seeds);
        Assert.Equal(["granted seeds, 1 kept", "told seeds", "closed seeds", "revenue 499"], Steps[3..]);
    }

    [Fact]
    public void APaymentThatComesBeforeTheShopIsOpenIsClosedThen()
    {
        Shop.WhenOpened = open =>
        {
            Shop.Tell(Seeds);
            Steps.Add("opens");
            open();
        };
        Restart();
        Assert.Equal(["opens", "closed seeds"], Steps);
        Assert.True(Handler.HasUnhandledPurchaseItem());
    }

    [Fact]
    public void AShopThatFailsWhenItIsAskedEndsThePurchase()
    {
        Shop.WhenBought = static _ => throw new InvalidOperationException("The till is broken.");
        Buy(Barn);
        Assert.Equal("STORE_ERROR", Steps[^1]);
    }

    [Fact]
    public void PaymentsWithoutAnOrderAreNeverTakenForOneAnother()
    {
        Shop.HasOrders = false;
        Buy(Seeds);
        Buy(Seeds);
        Assert.Equal(2, Steps.Count(static step => step == "granted seeds, 1 kept"));
    }

    /// <summary>The process dies while the player pays; the shop knows whether he did.</summary>
    [Theory]
    [InlineData(true, "told barn, closed barn, revenue 499")]
    [InlineData(false, "")]
    public void APaymentThatTheGameDidNotSeeIsASaleInTheNextRun(bool isPaid, string expected)
    {
        Shop.WhenBought = product => Shop.Paid.AddRange(isPaid ? [product] : []);
        Buy(Barn);
        Restart();
        Assert.Equal(expected, string.Join(", ", Steps));
        Assert.Equal(isPaid, Handler.HasUnhandledPurchaseItem());

        // By now an unpaid one is forgotten, and the barn of another device is no sale.
        Steps.Clear();
        Shop.Owned.Add(Barn);
        Host.Run(11);
        Store.RestorePurchases((hasWorked, _) => Steps.Add($"restored {hasWorked}"));
        Assert.True(Store.isRestoringPurchases);
        Host.RunFrames(5);
        Assert.Equal(["told barn", "closed barn", "restored True"], Steps);
        Assert.Single(Handler.GetPurchaseItemList()!);
    }

    [Fact]
    public void APurchaseThatIsApprovedInALaterRunIsASaleAndLeavesTheList()
    {
        Shop.WhenBought = Shop.Defer;
        Buy(Barn);
        Assert.Equal("waits", Steps[^1]);
        Restart();
        Host.Run(11);
        Assert.Contains(Barn, Stored());

        Shop.Tell(Barn);
        Assert.Equal(["told barn", "closed barn", "revenue 499"], Steps);
        Assert.DoesNotContain(Barn, Stored());
        Assert.True(Handler.HasUnhandledPurchaseItem());

        static string Stored() => Preferences.GetText("deferred_storeproduct_key");
    }

    /// <summary>What lasts is sold once, so whatever attempts came to nothing before, the next report of it is restored.</summary>
    [Theory]
    [InlineData("dies while he pays")]
    [InlineData("does not answer")]
    [InlineData("is not allowed to at first")]
    public void AfterAnAttemptThatNobodyEndedTheSameThingIsSoldOnce(string player)
    {
        Shop.WhenBought = player == "is not allowed to at first" ? Shop.Defer : static _ => { };
        Buy(Barn);
        Buy(Barn);
        if (player == "dies while he pays")
        {
            Restart();
        }

        Shop.WhenBought = null;
        Buy(Barn);
        Assert.Equal("revenue 499", Steps[^1]);

        Steps.Clear();
        Shop.Owned.Add(Barn);
        Store.RestorePurchases(null);
        Host.RunFrames(5);
        Assert.Equal("closed barn", Steps[^1]);
    }

    [Theory]
    [InlineData("0.995", "revenue 100")]
    [InlineData("0.005", "revenue 0")]
    [InlineData("21474836.48", "closed barn")]
    public void PricesAreReportedInWholeCents(string price, string expected)
    {
        Shop.Price = decimal.Parse(price, System.Globalization.CultureInfo.InvariantCulture);
        Buy(Barn);
        Assert.Equal(expected, Steps[^1]);

        // Whatever became of the report, the purchase is over.
        Steps.Clear();
        Shop.Tell(Barn);
        Assert.Equal(["told barn", "closed barn"], Steps);
    }

    /// <summary>The last one to be committed leaves nothing behind, also when the process dies at once.</summary>
    [Fact]
    public void WhatIsCommittedStaysCommitted()
    {
        Shop.Tell(Barn);
        Assert.True(Handler.HasUnhandledPurchaseItem());
        Handler.CommitAll();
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
