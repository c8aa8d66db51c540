/*
 * Checks purchases, gifts and codes by running a headless game against a simulated shop and
 * comparing short texts that describe what the player owns. The constructor starts a game with 100
 * gold for each test case. Tests then choose how the shop ends a purchase, call Buy, or report and
 * restore purchases directly, and read the outcome through GetGrantedItems. Restarts, copied saves
 * and a folder that refuses writes show whether the game grants a product once, and confirms it
 * only after it could be saved. Shop and store answers arrive over frames, so frames must run
 * between an action and its assertion.
 */
using System.Text.Json.Nodes;
using MenuSystem;
using Outside;
using Outside.Shop;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests what the player receives for real money, including approved, restored and interrupted purchases.</summary>
public sealed class StoreTests : IDisposable
{
    /// <summary>
    /// GetGrantedItems subtracts this amount, so a player who holds 2600 gold is listed with "2500
    /// gold". A test that gets a new player must set the gold to this value again before it uses
    /// that text.
    /// </summary>
    private const int InitialGold = 100;
    private readonly TestShop _shop = new();
    private readonly HeadlessGame _game;

    public StoreTests()
    {
        // Field initializers run before this body, so the shop exists when its Install method is
        // passed on. A restart needs the configuration again, which is why the tests repeat it.
        _game = new HeadlessGame(configure: _shop.Install);
        _game.Player.softCurrency = InitialGold;
    }

    /// <summary>
    /// Looked up at each use because a restart creates a new player object; a reference kept from
    /// before would show old data. Tests that start a second HeadlessGame still read the player
    /// through _game, so their assertions rely on this property following the running game.
    /// </summary>
    private PlayerData Player => _game.Player;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The purchase is made once, then offered again by a restore, and finally the game is loaded
    /// anew. If a repeat were granted, the starter pack would show 5000 gold or two purchases.
    /// </summary>
    [Theory]
    [InlineData(StoreConfig.RemoveAds, "ads")]
    [InlineData(StoreConfig.PermanentSeedBoost, "seeds")]
    [InlineData(StoreConfig.PermanentHarvestBoost, "harvest x2")]
    [InlineData(StoreConfig.PermanentHarvestBoostTier2, "harvest x4")]
    [InlineData(StoreConfig.StarterPack, "ads, seeds, starter pack, 2500 gold")]
    [InlineData(StoreConfig.BoosterPack, "harvest x4, time x2, booster pack")]
    public void APurchaseIsGrantedOnceAndIsPermanent(string product, string expectedItems)
    {
        Buy(product);
        Assert.Equal(expectedItems, GetGrantedItems());
        Assert.Equal(1, Player.metrics!.NumPurchasesMade);

        _shop.EarlierPurchases.Add(product);
        GameServices.GetStore().RestorePurchases(null);
        // The restore answers on a later frame. Without these frames, the restart would come
        // before the restored products arrive.
        _game.Host.RunFrames(2);
        _game.Restart(configure: _shop.Install);
        Assert.Equal(expectedItems, GetGrantedItems());
        Assert.Equal(1, Player.metrics.NumPurchasesMade);
    }

    [Theory]
    [InlineData(StoreConfig.PermanentHarvestBoost, StoreConfig.BoosterPack)]
    [InlineData(StoreConfig.BoosterPack, StoreConfig.PermanentHarvestBoost)]
    public void TheBoosterPackIncreasesABoughtHarvestBoost(string first, string second)
    {
        Buy(first);
        Buy(second);
        // In one order the pack must raise the multiplier from 2 to 4; in the other, the later and
        // smaller boost must not lower it from 4 to 2.
        Assert.Equal("harvest x4, time x2, booster pack", GetGrantedItems());
    }

    /// <summary>After the deletion, there is no record on the device that the player has requested this purchase.</summary>
    [Fact]
    public void APackThatIsApprovedAfterTheDataWasDeletedGrantsItsGoldOnce()
    {
        _shop.NextOutcome = PurchaseOutcome.Deferred;
        Buy(StoreConfig.StarterPack);
        GameServices.DeleteDataFromDevice();
        _game.Restart(configure: _shop.Install);
        // The player created after the deletion starts with the configured gold, not with
        // InitialGold, which would distort the amount in GetGrantedItems.
        Player.softCurrency = InitialGold;

        _shop.ReportPurchase(StoreConfig.StarterPack);
        // The second report must change nothing; otherwise the gold would be 5000 and the count 2.
        _shop.ReportPurchase(StoreConfig.StarterPack);
        Assert.Equal("ads, seeds, starter pack, 2500 gold", GetGrantedItems());
        Assert.Equal(1, Player.metrics!.NumPurchasesMade);
    }

    [Fact]
    public void APackThatIsApprovedInALaterRunGrantsItsGold()
    {
        _shop.NextOutcome = PurchaseOutcome.Deferred;
        Buy(StoreConfig.StarterPack);
        Assert.Equal("", GetGrantedItems());

        _game.Restart(configure: _shop.Install);
        _shop.ReportPurchase(StoreConfig.StarterPack);
        Assert.Equal("ads, seeds, starter pack, 2500 gold", GetGrantedItems());
        Assert.Equal(1, Player.metrics!.NumPurchasesMade);
        // The purchase is already granted here, yet its record stays until the player has closed
        // the message about it.
        Assert.True(GameServices.GetPurchaseHandlerService().HasUnhandledPurchaseItem());
    }

    [Fact]
    public void AnApprovalIsReportedUntilThePlayerHasReadIt()
    {
        _shop.NextOutcome = PurchaseOutcome.Deferred;
        Buy(StoreConfig.StarterPack);
        _shop.ReportPurchase(StoreConfig.StarterPack);
        // The message stays open in the first run, so it must return in the second. Closing it
        // there must keep it away in the third.
        Assert.True(RestartAndCheckForMessage(closeMessage: false));
        Assert.True(RestartAndCheckForMessage(closeMessage: true));
        Assert.False(RestartAndCheckForMessage(closeMessage: false));

        bool RestartAndCheckForMessage(bool closeMessage)
        {
            _game.Restart(configure: _shop.Install);
            _game.Host.Run(2);
            // Read before the menu is popped, because the result tells whether the message
            // appeared, not whether it is still open.
            var isReported = _game.ActiveMenu == MenuType.PurchaseInformation;
            if (closeMessage)
            {
                _game.Menus.Pop();
                _game.Host.Run(1);
            }

            return isReported;
        }
    }

    [Fact]
    public void RestoringAPackOnANewDeviceGrantsNoGold()
    {
        _shop.EarlierPurchases.Add(StoreConfig.StarterPack);
        GameServices.GetStore().RestorePurchases(null);
        _game.Host.RunFrames(2);
        // The permanent parts of the pack come back, but its 2500 gold is left out, since the
        // player could otherwise collect it again on another device.
        Assert.Equal("ads, seeds, starter pack", GetGrantedItems());
    }

    /// <summary>The test copies the saved game whenever it changes, and starts the game from each copy as after a crash.</summary>
    [Theory]
    [InlineData(StoreConfig.StarterPack, "ads, seeds, starter pack, 2500 gold")]
    [InlineData(TestShop.GoldId, "1000 gold")]
    public void APaidProductIsGrantedOnceWheneverTheProgramCrashes(string product, string expectedItems)
    {
        // The constructor installed the shop without the consumable, which the second case buys.
        _game.Restart(configure: _shop.InstallWithConsumable);
        var snapshots = new List<(string Folder, string[] PaidProducts)>();
        // Captures the moment when the player has paid but the game has not yet been told.
        _shop.OnPaid = TakeSnapshot;

        // The game writes these two records during a purchase.
        GameServices.GetDB().AddListener("worlddatakey", (_, _) => TakeSnapshot());
        GameServices.GetDB().AddListener("PurchaseHandlerPersistencyKey", (_, _) => TakeSnapshot());
        Buy(product);
        // Adds the state after the completed purchase, which must also survive a new start without
        // a second grant.
        TakeSnapshot();
        _game.Host.Dispose();

        var resultsAfterCrash = new List<string>();
        foreach (var (folder, paidProducts) in snapshots)
        {
            // The new shop knows just what was paid and unconfirmed at the time of the copy, so
            // the game has to find such purchases at its start and finish them.
            var shop = new TestShop { UnconfirmedPurchases = [.. paidProducts], PurchaseCount = _shop.PurchaseCount };
            using var game = new HeadlessGame(folder, shop.InstallWithConsumable);
            resultsAfterCrash.Add(DescribePlayer());
            Assert.Empty(shop.UnconfirmedPurchases);

            // Another start must not grant the product again, even though the first one may just
            // have completed it.
            game.Restart(configure: _shop.InstallWithConsumable);
            Assert.Equal(resultsAfterCrash[^1], DescribePlayer());
        }

        // Only the first crash occurs before the payment.
        Assert.Equal(", 0 bought", resultsAfterCrash[0]);
        // The payment and the last explicit call give two copies, so at least three must come from
        // the listeners. This fails if the records are renamed and the listeners stop firing,
        // which would leave crashes untested.
        Assert.InRange(resultsAfterCrash.Count, 5, 20);
        Assert.All(resultsAfterCrash[1..], result => Assert.Equal($"{expectedItems}, 1 bought", result));

        // The list is copied because the shop changes it when the game confirms a purchase; a
        // shared list would show the final state in all snapshots.
        void TakeSnapshot() => snapshots.Add((_game.CopySavedGame(), [.. _shop.UnconfirmedPurchases]));
        string DescribePlayer() => $"{GetGrantedItems()}, {Player.metrics!.NumPurchasesMade} bought";
    }

    /// <summary>The purchase is approved while the player's data is being deleted. The player starts again afterwards.</summary>
    [Fact]
    public void AConsumableIsGrantedOncePerOrderEvenAfterTheDataWasDeleted()
    {
        _game.Restart(configure: _shop.InstallWithConsumable);
        Buy(TestShop.GoldId);
        Buy(TestShop.GoldId);
        Assert.Equal("2000 gold", GetGrantedItems());

        _shop.NextOutcome = PurchaseOutcome.Deferred;
        Buy(TestShop.GoldId);
        GameServices.DeleteDataFromDevice();
        // A deferred purchase is not yet paid, so the test records the payment itself before it
        // reports the approval.
        _shop.UnconfirmedPurchases.Add(TestShop.GoldId);
        _shop.ReportPurchase(TestShop.GoldId);
        _game.Restart(configure: _shop.InstallWithConsumable);
        Assert.Empty(_shop.UnconfirmedPurchases);
        // The two earlier purchases were counted in the deleted data, so the new player has only
        // the approved one.
        Assert.Equal(1, Player.metrics!.NumPurchasesMade);

        // A repeated report of the same order grants nothing.
        var goldBefore = Player.softCurrency;
        _shop.ReportPurchase(TestShop.GoldId);
        _game.Restart(configure: _shop.InstallWithConsumable);
        Assert.Equal(1, Player.metrics!.NumPurchasesMade);
        // Compared with the amount just before, because this player did not start with
        // InitialGold.
        Assert.Equal(goldBefore, Player.softCurrency);
    }

    /// <summary>
    /// An approved purchase is stored until the player has read the message about it. A second one must not replace the first.
    /// </summary>
    [Fact]
    public void TwoPurchasesThatAreApprovedTogetherAreBothGranted()
    {
        _game.Restart(configure: _shop.InstallWithConsumable);
        _shop.NextOutcome = PurchaseOutcome.Deferred;
        Buy(TestShop.GoldId);
        _shop.ReportPurchase(TestShop.GoldId);
        // The message about the first purchase has not been closed, so its record still exists
        // when the second approval arrives.
        Buy(TestShop.GoldId);
        _shop.ReportPurchase(TestShop.GoldId);
        Assert.Equal("2000 gold", GetGrantedItems());
    }

    [Fact]
    public void RestoringADoubleHarvestKeepsTheQuadrupleHarvest()
    {
        // The smaller boost is listed last, so a restore that simply overwrote the multiplier
        // would end at 2.
        _shop.EarlierPurchases.AddRange([StoreConfig.PermanentHarvestBoostTier2, StoreConfig.PermanentHarvestBoost]);
        GameServices.GetStore().RestorePurchases(null);
        _game.Host.RunFrames(2);
        Assert.Equal("harvest x4", GetGrantedItems());
    }

    [Fact]
    public void AGiftThatCannotBeSavedIsNotConfirmed()
    {
        using var game = StartOnReadOnlyDisk();
        var gifts = game.Backend.Records<JsonObject>("gifts");
        var gift = new JsonObject
        {
            ["id"] = "1",
            ["product"] = GiftReceiver.GoldId,
            ["amount"] = 5,
            ["sourceType"] = "FARM",
            ["status"] = "WAITING",
        };
        gifts.Set("1", gift, GameServices.GetUserService().GetUserId());
        var isReceived = false;
        GameServices.GetGiftService().RedeemGift(() => isReceived = true, static () => { }, ["FARM"]);
        game.WaitFor(() => isReceived);
        // A confirmation sent after the callback would otherwise arrive after the assertion and go
        // unnoticed.
        game.WaitForPendingRequests();
        Assert.Equal("WAITING", (string?)gifts.Find("1")!["status"]);
    }

    /// <summary>The studio accepts each code only once, so the player could not request a lost reward again.</summary>
    [Fact]
    public void TheRewardOfACodeSurvivesACrash()
    {
        _game.Backend.Records<object>("codes").Set("HAY", new { product = GiftReceiver.GoldId, amount = 5, isPublished = true });
        var isReceived = false;
        GameServices.GetGiftService().RedeemPromoCode("HAY", () => isReceived = true, static () => { });
        _game.WaitFor(() => isReceived);
        // Copied as soon as the reward is reported, so it must be on the disk by then. The new
        // game loads the 100 gold of the constructor plus 5.
        var folder = _game.CopySavedGame();
        _game.Host.Dispose();
        using var game = new HeadlessGame(folder, _shop.Install);
        Assert.Equal("5 gold", GetGrantedItems());
    }

    [Fact]
    public void PurchasesThatCannotBeSavedAreNeitherStartedNorConfirmed()
    {
        using var game = StartOnReadOnlyDisk();
        Assert.Equal([StoreError.STORE_ERROR], Buy(StoreConfig.StarterPack));
        // The purchase must stop before the shop takes any money, and leave no record of a begun
        // purchase behind.
        Assert.Empty(_shop.UnconfirmedPurchases);
        Assert.Empty(Player.begunPurchases);

        _shop.UnconfirmedPurchases.Add(StoreConfig.RemoveAds);
        _shop.ReportPurchase(StoreConfig.RemoveAds);
        // The payment stays unconfirmed, so the shop can report it again when saving works.
        Assert.Equal([StoreConfig.RemoveAds], _shop.UnconfirmedPurchases);
    }

    [Theory]
    [InlineData(PurchaseOutcome.Cancelled, StoreError.PURCHASE_CANCELLED)]
    [InlineData(PurchaseOutcome.AlreadyOwned, StoreError.ALREADY_OWNED)]
    [InlineData(PurchaseOutcome.Failed, StoreError.STORE_ERROR)]
    public void AFailedPurchaseGrantsNothing(PurchaseOutcome outcome, StoreError expectedError)
    {
        _shop.NextOutcome = outcome;
        Assert.Equal([expectedError], Buy(StoreConfig.StarterPack));
        Assert.Equal("", GetGrantedItems());
    }

    [Fact]
    public void EachRequestToTheShopReceivesItsOwnResponseOnce()
    {
        var responses = new List<string>();
        var store = GameServices.GetStore();
        var pendingCompletions = new Queue<Action>();
        // Holds back the shop's answers, so that three purchases are open at the same time, two of
        // them for the same product.
        _shop.ScheduleCompletion = pendingCompletions.Enqueue;
        Purchase(StoreConfig.RemoveAds, "first", PurchaseOutcome.Cancelled);
        Purchase(StoreConfig.PermanentSeedBoost, "other", PurchaseOutcome.Bought);
        Purchase(StoreConfig.RemoveAds, "second", PurchaseOutcome.Deferred);
        store.RestorePurchases((_, _) => responses.Add("restored"));
        store.RestorePurchases((_, _) => responses.Add("restored again"));
        _game.Host.RunFrames(2);
        while (pendingCompletions.TryDequeue(out var complete))
        {
            complete();
        }

        // Restored purchases are reported at once. The other purchases wait for the shop.
        Assert.Equal(["restored", "restored again", "first PURCHASE_CANCELLED", "other bought", "second waits"], responses);

        void Purchase(string product, string caller, PurchaseOutcome outcome)
        {
            // The outcome belongs to the request that follows, so it can change while earlier
            // requests still wait for their answers.
            _shop.NextOutcome = outcome;
            store.PurchaseProductWithID(
                product,
                _ =>
                {
                    responses.Add($"{caller} bought");
                    return true;
                },
                error => responses.Add($"{caller} {error}"),
                () => responses.Add($"{caller} waits"));
        }
    }

    [Fact]
    public void PricesComeFromTheShop() =>
        Assert.Equal("€ 2.49", GameServices.GetStore().GetProductWithID(StoreConfig.RemoveAds)!.Value.priceText);

    [Fact]
    public void WithoutAShopNothingIsSold()
    {
        _game.Restart(configure: static () => PlatformServices.Shop = new UnavailableShop());
        var results = new List<bool>();
        GameServices.GetStore().FetchProducts(results.Add);
        GameServices.GetStore().FetchProducts(results.Add);
        _game.Host.RunFrames(2);
        // Both callbacks must be answered, although the second request was made while the first
        // was still open.
        Assert.Equal([false, false], results);

        // A request without a callback gets no response.
        GameServices.GetStore().FetchProducts(null);
        _game.Host.RunFrames(2);
        Assert.Equal(2, results.Count);
        Assert.Null(GameServices.GetStore().GetProductWithID(StoreConfig.RemoveAds));
        Assert.Equal([StoreError.PRODUCTS_NOT_FETCHED], Buy(StoreConfig.RemoveAds));
    }

    /// <summary>
    /// Starts a game that cannot be saved. A folder with the name of the preferences file simulates a disk that refuses to write.
    /// </summary>
    private HeadlessGame StartOnReadOnlyDisk()
    {
        var folder = Directory.CreateDirectory(Path.Combine(_game.Host.DataFolder, "refused")).FullName;
        Directory.CreateDirectory(Path.Combine(folder, "preferences"));
        // The first game must end before another one starts on the new folder.
        _game.Host.Dispose();
        return new HeadlessGame(folder, _shop.Install);
    }

    /// <summary>Buys a product as the menus do, and returns the errors that were reported.</summary>
    private List<StoreError> Buy(string product)
    {
        var errors = new List<StoreError>();
        GameServices.GetStoreManager().Purchase(
            product,
            static bought =>
            {
                GameServices.GetStoreManager().BuyProduct(bought.id);
                // The product is granted first and then committed. The store receives the result
                // of the commit, so a purchase that could not be saved is not treated as complete.
                return GameServices.GetPurchaseHandlerService().Commit(bought.id);
            },
            errors.Add,
            static () => { });
        // Lets the shop's answer arrive. An empty list does not prove a grant, because a deferred
        // purchase reports no error either.
        _game.Host.RunFrames(2);
        return errors;
    }

    /// <summary>Lists everything that the player has bought, and the gold that they have received.</summary>
    private string GetGrantedItems()
    {
        const int Permanent = -1;
        // Each name is paired with whether it applies, and the expected texts of the tests follow
        // this order. Seeds need both the saved flag and a boost that runs without end in the
        // current game, so a flag that was loaded but not applied is noticed. Unchanged gold gives
        // the name "0 gold" with false and is left out.
        var items = new Dictionary<string, bool>
        {
            ["ads"] = Player.hasRemoveAds,
            ["seeds"] = Player.hasPermanentSeedBoost && _game.Pool.seedBoost.timer == Permanent,
            [$"harvest x{Player.permanentHarvestMultiplier}"] = Player.permanentHarvestMultiplier > 1,
            [$"time x{Player.permanentTimeBoost}"] = Player.permanentTimeBoost > 1,
            ["starter pack"] = Player.hasStarterPack,
            ["booster pack"] = Player.hasBoosterPack,
            [$"{Player.softCurrency - InitialGold} gold"] = Player.softCurrency != InitialGold,
        };
        return string.Join(", ", items.Where(static item => item.Value).Select(static item => item.Key));
    }
}
