using System.Text.Json.Nodes;
using MenuSystem;
using Outside;
using Outside.Shop;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests what the player receives for real money, whichever way the purchase takes.</summary>
public sealed class StoreTests : IDisposable
{
    private const int Gold = 100;
    private readonly TestShop _shop = new();
    private readonly PlayedGame _game;

    public StoreTests()
    {
        _game = new PlayedGame(prepare: _shop.Install);
        _game.Player.softCurrency = Gold;
    }

    private PlayerData Player => _game.Player;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(StoreConfig.RemoveAds, "ads")]
    [InlineData(StoreConfig.PermanentSeedBoost, "seeds")]
    [InlineData(StoreConfig.PermanentHarvestBoost, "harvest x2")]
    [InlineData(StoreConfig.PermanentHarvestBoostTier2, "harvest x4")]
    [InlineData(StoreConfig.StarterPack, "ads, seeds, starter pack, 2500 gold")]
    [InlineData(StoreConfig.BoosterPack, "harvest x4, time x2, booster pack")]
    public void APurchaseIsGrantedOnceAndLasts(string product, string expected)
    {
        Buy(product);
        Assert.Equal(expected, Bought());
        Assert.Equal(1, Player.metrics!.NumPurchasesMade);

        _shop.Owned.Add(product);
        GameServices.GetStore().RestorePurchases(null);
        _game.Host.RunFrames(2);
        _game.Restart(prepare: _shop.Install);
        Assert.Equal(expected, Bought());
        Assert.Equal(1, Player.metrics.NumPurchasesMade);
    }

    [Theory]
    [InlineData(StoreConfig.PermanentHarvestBoost, StoreConfig.BoosterPack)]
    [InlineData(StoreConfig.BoosterPack, StoreConfig.PermanentHarvestBoost)]
    public void TheBoosterPackRaisesABoughtHarvestBoost(string first, string second)
    {
        Buy(first);
        Buy(second);
        Assert.Equal("harvest x4, time x2, booster pack", Bought());
    }

    /// <summary>After the deletion, there is no record on the device that the player has requested this purchase.</summary>
    [Fact]
    public void APackThatIsApprovedAfterTheDataWereDeletedBringsItsGoldOnce()
    {
        _shop.Answer = ShopAnswer.Waiting;
        Buy(StoreConfig.StarterPack);
        GameServices.DeleteDataFromDevice();
        _game.Restart(prepare: _shop.Install);
        Player.softCurrency = Gold;

        _shop.Deliver(StoreConfig.StarterPack);
        _shop.Deliver(StoreConfig.StarterPack);
        Assert.Equal("ads, seeds, starter pack, 2500 gold", Bought());
        Assert.Equal(1, Player.metrics!.NumPurchasesMade);
    }

    [Fact]
    public void APackThatIsApprovedInALaterRunBringsItsGold()
    {
        _shop.Answer = ShopAnswer.Waiting;
        Buy(StoreConfig.StarterPack);
        Assert.Equal("", Bought());

        _game.Restart(prepare: _shop.Install);
        _shop.Deliver(StoreConfig.StarterPack);
        Assert.Equal("ads, seeds, starter pack, 2500 gold", Bought());
        Assert.Equal(1, Player.metrics!.NumPurchasesMade);
        Assert.True(GameServices.GetPurchaseHandlerService().HasUnhandledPurchaseItem());
    }

    [Fact]
    public void ThePlayerIsToldOfAnApprovalUntilHeHasReadIt()
    {
        _shop.Answer = ShopAnswer.Waiting;
        Buy(StoreConfig.StarterPack);
        _shop.Deliver(StoreConfig.StarterPack);
        Assert.Equal([true, true, false], [IsToldAfterAStart(reads: false), IsToldAfterAStart(reads: true), IsToldAfterAStart(reads: false)]);

        bool IsToldAfterAStart(bool reads)
        {
            _game.Restart(prepare: _shop.Install);
            _game.Host.Run(2);
            var isTold = _game.OpenMenu == MenuType.PurchaseInformation;
            if (reads)
            {
                _game.Menus.Pop();
                _game.Host.Run(1);
            }

            return isTold;
        }
    }

    [Fact]
    public void APackThatIsRestoredOnANewDeviceBringsNoGold()
    {
        _shop.Owned.Add(StoreConfig.StarterPack);
        GameServices.GetStore().RestorePurchases(null);
        _game.Host.RunFrames(2);
        Assert.Equal("ads, seeds, starter pack", Bought());
    }

    [Theory]
    [InlineData(StoreConfig.StarterPack, "ads, seeds, starter pack, 2500 gold")]
    [InlineData(TestShop.Gold, "1000 gold")]
    public void WhatIsPaidIsGrantedOnceWheneverTheProgramDies(string product, string expected)
    {
        _game.Restart(prepare: _shop.InstallWithGold);
        var moments = new List<(string Folder, string[] Paid)>();
        void Remember() => moments.Add((_game.CopyOfTheSavedGame(), [.. _shop.Paid]));
        _shop.OnPaid = Remember;
        GameServices.GetDB().AddListener("worlddatakey", (_, _) => Remember());
        GameServices.GetDB().AddListener("PurchaseHandlerPersistencyKey", (_, _) => Remember());
        Buy(product);
        Remember();
        _game.Host.Dispose();

        var found = new List<string>();
        foreach (var (folder, paid) in moments)
        {
            var shop = new TestShop { Paid = [.. paid], Orders = _shop.Orders };
            using var game = new PlayedGame(folder, shop.InstallWithGold);
            found.Add($"{Bought()}, {Player.metrics!.NumPurchasesMade} bought");
            Assert.Empty(shop.Paid);
            game.Restart(prepare: _shop.InstallWithGold);
            Assert.Equal(found[^1], $"{Bought()}, {Player.metrics!.NumPurchasesMade} bought");
        }

        Assert.Equal(", 0 bought", found[0]);
        Assert.InRange(found.Count, 5, 20);
        Assert.All(found[1..], state => Assert.Equal($"{expected}, 1 bought", state));
    }

    /// <summary>The purchase is approved while the player's data is being deleted. The player starts again afterwards.</summary>
    [Fact]
    public void WhatIsUsedUpComesOnceForEachOrderAlsoAfterTheDataWereDeleted()
    {
        _game.Restart(prepare: _shop.InstallWithGold);
        Buy(TestShop.Gold);
        Buy(TestShop.Gold);
        Assert.Equal("2000 gold", Bought());

        _shop.Answer = ShopAnswer.Waiting;
        Buy(TestShop.Gold);
        GameServices.DeleteDataFromDevice();
        _shop.Paid.Add(TestShop.Gold);
        _shop.Deliver(TestShop.Gold);
        _game.Restart(prepare: _shop.InstallWithGold);
        Assert.Empty(_shop.Paid);
        Assert.Equal(1, Player.metrics!.NumPurchasesMade);
        var gold = Player.softCurrency;

        _shop.Deliver(TestShop.Gold);
        _game.Restart(prepare: _shop.InstallWithGold);
        Assert.Equal((1, gold), (Player.metrics!.NumPurchasesMade, Player.softCurrency));
    }

    /// <summary>Both purchases remain in the list until the player has read the message about them.</summary>
    [Fact]
    public void TwoThingsThatWereApprovedTogetherBothCome()
    {
        _game.Restart(prepare: _shop.InstallWithGold);
        _shop.Answer = ShopAnswer.Waiting;
        Buy(TestShop.Gold);
        _shop.Deliver(TestShop.Gold);
        Buy(TestShop.Gold);
        _shop.Deliver(TestShop.Gold);
        Assert.Equal("2000 gold", Bought());
    }

    [Fact]
    public void ARestoredDoubleHarvestTakesNothingFromTheQuadrupleOne()
    {
        _shop.Owned.AddRange([StoreConfig.PermanentHarvestBoostTier2, StoreConfig.PermanentHarvestBoost]);
        GameServices.GetStore().RestorePurchases(null);
        _game.Host.RunFrames(2);
        Assert.Equal("harvest x4", Bought());
    }

    [Fact]
    public void AGiftThatCannotBeSavedGoesOnWaitingAtTheStudio()
    {
        using var game = PlayOnARefusingDisk();
        var gifts = game.World.Records<JsonObject>("gifts");
        var gift = new JsonObject { ["id"] = "1", ["product"] = GiftReceiver.GoldId, ["amount"] = 5, ["sourceType"] = "FARM", ["status"] = "WAITING" };
        gifts.Set("1", gift, GameServices.GetUserService().GetUserId());
        var hasCome = false;
        GameServices.GetGifts().RedeemGift(() => hasCome = true, static () => { }, ["FARM"]);
        game.Await(() => hasCome);
        game.AwaitAnswers();
        Assert.Equal("WAITING", (string?)gifts.Find("1")!["status"]);
    }

    /// <summary>The studio accepts each code only once.</summary>
    [Fact]
    public void WhatACodeBringsOutlivesTheDeathOfTheProgram()
    {
        _game.World.Records<object>("codes").Set("HAY", new { product = GiftReceiver.GoldId, amount = 5, isPublished = true });
        var hasCome = false;
        GameServices.GetGifts().RedeemPromoCode("HAY", () => hasCome = true, static () => { });
        _game.Await(() => hasCome);
        var folder = _game.CopyOfTheSavedGame();
        _game.Host.Dispose();
        using var game = new PlayedGame(folder, _shop.Install);
        Assert.Equal("5 gold", Bought());
    }

    [Fact]
    public void WhatCannotBeSavedIsNeitherSoldNorConfirmed()
    {
        using var game = PlayOnARefusingDisk();
        Assert.Equal([StoreError.STORE_ERROR], Buy(StoreConfig.StarterPack));
        Assert.Empty(_shop.Paid);
        Assert.Empty(Player.begunPurchases);

        _shop.Paid.Add(StoreConfig.RemoveAds);
        _shop.Deliver(StoreConfig.RemoveAds);
        Assert.Equal([StoreConfig.RemoveAds], _shop.Paid);
    }

    [Theory]
    [InlineData(ShopAnswer.Cancelled, StoreError.PURCHASE_CANCELLED)]
    [InlineData(ShopAnswer.AlreadyOwned, StoreError.ALREADY_OWNED)]
    [InlineData(ShopAnswer.Failed, StoreError.STORE_ERROR)]
    public void AFailedPurchaseBringsNothing(ShopAnswer answer, StoreError expected)
    {
        _shop.Answer = answer;
        Assert.Equal([expected], Buy(StoreConfig.StarterPack));
        Assert.Equal("", Bought());
    }

    [Fact]
    public void EachQuestionToTheShopIsAnsweredOnceToTheOneWhoAsked()
    {
        var answers = new List<string>();
        var store = GameServices.GetStore();
        var waiting = new Queue<Action>();
        _shop.WhenAnswered = waiting.Enqueue;
        Ask(StoreConfig.RemoveAds, "first", ShopAnswer.Cancelled);
        Ask(StoreConfig.PermanentSeedBoost, "other", ShopAnswer.Bought);
        Ask(StoreConfig.RemoveAds, "second", ShopAnswer.Waiting);
        store.RestorePurchases((_, _) => answers.Add("restored"));
        store.RestorePurchases((_, _) => answers.Add("restored again"));
        _game.Host.RunFrames(2);
        while (waiting.TryDequeue(out var answer))
        {
            answer();
        }

        Assert.Equal(["restored", "restored again", "first PURCHASE_CANCELLED", "other bought", "second waits"], answers);

        void Ask(string product, string who, ShopAnswer answer)
        {
            _shop.Answer = answer;
            store.PurchaseProductWithID(
                product,
                _ =>
                {
                    answers.Add($"{who} bought");
                    return true;
                },
                error => answers.Add($"{who} {error}"),
                () => answers.Add($"{who} waits"));
        }
    }

    [Fact]
    public void PricesAreThoseOfTheShop() =>
        Assert.Equal("€ 2.49", GameServices.GetStore().GetProductWithID(StoreConfig.RemoveAds)!.Value.priceText);

    [Fact]
    public void WithoutAShopNothingIsSold()
    {
        _game.Restart(prepare: static () => PlatformServices.Shop = new UnavailableShop());
        var answers = new List<bool>();
        GameServices.GetStore().FetchProducts(answers.Add);
        GameServices.GetStore().FetchProducts(answers.Add);
        _game.Host.RunFrames(2);
        Assert.Equal([false, false], answers);
        GameServices.GetStore().FetchProducts(null);
        _game.Host.RunFrames(2);
        Assert.Equal(2, answers.Count);
        Assert.Null(GameServices.GetStore().GetProductWithID(StoreConfig.RemoveAds));
        Assert.Equal([StoreError.PRODUCTS_NOT_FETCHED], Buy(StoreConfig.RemoveAds));
    }

    /// <summary>Starts a game that cannot be saved. A folder with the name of the preferences file simulates a disk that refuses to write.</summary>
    private PlayedGame PlayOnARefusingDisk()
    {
        var folder = Directory.CreateDirectory(Path.Combine(_game.Host.DataFolder, "refused")).FullName;
        Directory.CreateDirectory(Path.Combine(folder, "preferences"));
        _game.Host.Dispose();
        return new PlayedGame(folder, _shop.Install);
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
                return GameServices.GetPurchaseHandlerService().Commit(bought.id);
            },
            errors.Add,
            static () => { });
        _game.Host.RunFrames(2);
        return errors;
    }

    private string Bought()
    {
        var all = new Dictionary<string, bool>
        {
            ["ads"] = Player.hasRemoveAds,
            ["seeds"] = Player.hasPermanentSeedBoost && _game.Pool.seedBoost.timer == -1,
            [$"harvest x{Player.permanentHarvestMultiplier}"] = Player.permanentHarvestMultiplier > 1,
            [$"time x{Player.permanentTimeBoost}"] = Player.permanentTimeBoost > 1,
            ["starter pack"] = Player.hasStarterPack,
            ["booster pack"] = Player.hasBoosterPack,
            [$"{Player.softCurrency - Gold} gold"] = Player.softCurrency != Gold,
        };
        return string.Join(", ", all.Where(static grant => grant.Value).Select(static grant => grant.Key));
    }
}
