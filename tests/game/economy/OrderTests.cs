using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class OrderTests : IDisposable
{
    private readonly ManualFarm _farm = new();

    private OrdersData Orders => _farm.Player.orders;

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void ANewPlayerGetsFourOrdersAndMoreAfterTheLesson()
    {
        _farm.Orders.Init();
        _farm.Orders.Init();
        _farm.Host.Run(60);
        Assert.Equal([1, 2, 3, 4], Orders.activeOrders.Select(order => order.id));
        Assert.All(Orders.activeOrders, order => Assert.Equal(["tomato"], order.requirements.Keys));
        Assert.Equal(["cropavailable"], _farm.PlayedEffects);

        CompleteLessons();
        Orders.nextGenerationTime = Clock.UtcNow;
        _farm.Host.Run(12);
        Assert.Equal(6, Orders.activeOrders.Count);
    }

    [Fact]
    public void CustomersAreUniqueAndHaveTheirOwnStories()
    {
        var customers = CustomerVisualFactory.Instance.customerVisuals;
        _farm.Config.orders.words = customers.ToDictionary(
            static customer => customer.name.ToLowerInvariant(),
            static customer => new List<string> { $"I am {customer.name}" });
        for (var i = 0; i < OrderProvider.MaxOrders; i++)
        {
            _farm.Orders.generate();
        }

        Assert.Equal(OrderProvider.MaxOrders, Orders.activeOrders.DistinctBy(static order => order.customer).Count());
        Assert.Contains(Orders.activeOrders, static order => order.story.StartsWith("I am", StringComparison.Ordinal));
        Assert.All(Orders.activeOrders, order => Assert.Contains(order.story, (string[])["{0} is hungry.", $"I am {customers[order.customer].name}"]));
    }

    [Fact]
    public void ACustomerTellsAllStoriesBeforeRepeatingOneEvenAfterARestart()
    {
        var customers = CustomerVisualFactory.Instance.customerVisuals;
        _farm.Config.orders.words = customers.ToDictionary(
            static customer => customer.name.ToLowerInvariant(),
            static customer => Enumerable.Range(0, 4).Select(i => $"{customer.name} {i}").ToList());
        var allStories = new List<string>();
        for (var i = 0; i < 400; i++)
        {
            _farm.Orders.generate();
            allStories.Add(Orders.activeOrders[^1].story);
            Orders.activeOrders.Clear();
            PlayerUtils.Save();
            _farm.Player.orders = SavedGame.ReadPlayer()!.orders;
        }

        foreach (var stories in allStories.Where(static story => story != "{0} is hungry.").GroupBy(static story => story.Split(' ')[0]))
        {
            Assert.All(stories.Chunk(4), static round => Assert.Distinct(round));
        }
    }

    [Fact]
    public void ALongAbsenceCreatesOneOrderForEachCooldown()
    {
        CompleteLessons();
        var past = Clock.UtcNow - TimeSpan.FromDays(365);
        Orders.lastGivenOrderId = 50;
        AddOrders(2);
        Orders.nextGenerationTime = past;

        _farm.Orders.controlledGenerate();

        Assert.Equal(10, Orders.activeOrders.Count);
        Assert.Equal(past.AddSeconds(60 + (7 * 120)), Orders.nextGenerationTime);
        Assert.Null(_farm.Orders.getCooldownUntilNextOrNull());
    }

    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void AWrongClockDoesNotDelayOrders(int years)
    {
        CompleteLessons();
        Orders.lastGivenOrderId = 50;
        AddOrders(1);
        Orders.nextGenerationTime = Clock.UtcNow.AddSeconds(45);
        _farm.Host.Now = _farm.Host.Now.AddYears(years);
        _farm.Orders.controlledGenerate();
        if (years < 0)
        {
            Assert.Equal(TimeSpan.FromSeconds(30), _farm.Orders.getCooldownUntilNextOrNull());
            _farm.Host.Now = _farm.Host.Now.AddSeconds(30);
            _farm.Orders.controlledGenerate();
        }

        Assert.InRange(Orders.activeOrders.Count, 2, 10);
    }

    [Theory]
    [InlineData(8, 5, "OrderType_random")]
    [InlineData(8, 12, "OrderType_weighted")]
    [InlineData(8, 8, "OrderType_failsafe")]
    [InlineData(9, 12, "OrderType_failsafe")]
    public void TheOrderTypeDependsOnTheOpenOrdersAndTheOrderId(int open, int id, string type)
    {
        AddOrders(open);
        Orders.lastGivenOrderId = id;
        Assert.Equal(type, _farm.Orders.GetOrderType());
    }

    [Fact]
    public void AFullStorageStillCreatesOrders()
    {
        _farm.Player.xpLevel = 3;
        Orders.lastGivenOrderId = 11;
        foreach (var id in _farm.Config.products.Keys)
        {
            _farm.Player.products[id] = new ProductData { id = id, amount = int.MaxValue };
        }

        _farm.Orders.generate();
        Assert.Equal(12, Assert.Single(Orders.activeOrders).id);
    }

    [Fact]
    public void OrdersContainOnlyUnlockedProducts()
    {
        string[] GetUnlockedProducts(int level, int orderId)
        {
            _farm.Player.xpLevel = level;
            Orders.lastGivenOrderId = orderId;
            return _farm.Orders.getUnlockedItemTypes();
        }

        Assert.Equal(["tomato"], GetUnlockedProducts(level: 1, orderId: 4));
        Assert.Equal(["tomato", "wheat", "milk"], GetUnlockedProducts(level: 2, orderId: 5));
        Assert.Equal(["tomato", "milk"], GetUnlockedProducts(level: 3, orderId: 4)); // bread and eggs open with wheat
        Assert.Equal(["tomato", "wheat", "bread", "milk", "egg"], GetUnlockedProducts(level: 3, orderId: 5));
    }

    [Fact]
    public void AFailsafeOrderContainsOnlyProductsOfTheFarm()
    {
        Assert.Equal(["tomato"], _farm.Orders.getFailsafeItemTypes());

        _farm.Player.xpLevel = 3;
        _farm.AddBuilding();
        _farm.AddAnimalPen("chicken", 2);
        _farm.AddCrop("eggplant", level: 2, 4, 4);
        Assert.Equal(["eggplant"], _farm.Orders.getFailsafeItemTypes());

        _farm.AddCrop("wheat", level: 1, 4, 3);
        _farm.AddCrop("wheat", level: 2, 4, 2);
        Assert.Equal(["eggplant", "wheat", "bread", "egg"], _farm.Orders.getFailsafeItemTypes());
    }

    /// <summary>An unidentified seed may have grown into a crop that is not for sale yet.</summary>
    [Fact]
    public void AFailsafeOrderNeverContainsACropThatCannotBeBoughtYet()
    {
        _farm.AddCrop("wheat", level: 2);
        Assert.Equal(["tomato"], _farm.Orders.getFailsafeItemTypes());
        _farm.Player.xpLevel = 2;
        Assert.Equal(["wheat"], _farm.Orders.getFailsafeItemTypes());
    }

    [Fact]
    public void AnOrderAlwaysContainsAProduct()
    {
        foreach (var product in _farm.Config.products.Values)
        {
            product.includeChance = 0;
        }

        _farm.Player.xpLevel = 2;
        _farm.AddCrop("wheat", level: 2);
        _farm.Orders.generate();
        Assert.Equal(["wheat"], Orders.activeOrders[0].requirements.Keys);
    }

    [Fact]
    public void AWeightedOrderContainsProductsFromTheStorage()
    {
        _farm.Player.xpLevel = 3;
        Orders.lastGivenOrderId = 11;
        foreach (var product in _farm.Config.products.Keys)
        {
            _farm.SetProductAmount(product, 0);
        }

        // A million eggs have the same weight as the wheat that was needed for them.
        _farm.SetProductAmount("egg", 1_000_000);
        _farm.Orders.generate();
        Assert.Equal(["egg"], Orders.activeOrders[0].requirements.Keys);
    }

    [Fact]
    public void ADeliveryRemovesTheProductsAndGrantsTheReward()
    {
        AddOrders(10);
        Orders.lastGivenOrderId = 50;
        var next = Orders.nextGenerationTime = Clock.UtcNow.AddSeconds(5);
        _farm.SetProductAmount("tomato", 2);
        Assert.False(_farm.Orders.tryCompleteQuest(1));
        Assert.False(_farm.Orders.tryCompleteQuest(99));

        _farm.SetProductAmount("tomato", 7);
        Assert.True(_farm.Orders.tryCompleteQuest(1));
        Assert.Equal(next.AddSeconds(115), Orders.nextGenerationTime);
        Assert.True(_farm.Orders.tryCompleteQuest(2));
        Assert.Equal(next.AddSeconds(115), Orders.nextGenerationTime);

        Assert.Equal(1, ProductUtils.GetNumberOfProduct("tomato"));
        Assert.Equal(2, Orders.completedOrders);
        Assert.Equal(140, _farm.Player.softCurrency);
        Assert.Equal(18ul, _farm.Player.xpAfterCurrentLevel);

        var saved = SavedGame.ReadPlayer()!;
        Assert.Equal(140, saved.softCurrency);
        Assert.Equal(8, saved.orders.activeOrders.Count);
    }

    [Fact]
    public void AVideoCreatesOrdersImmediately()
    {
        Orders.lastGivenOrderId = 50;
        AddOrders(8);
        _farm.Orders.bulkGenerate(3);
        Assert.Equal(10, Orders.activeOrders.Count);
        Assert.Equal(Clock.UtcNow.AddSeconds(120), Orders.nextGenerationTime);
    }

    [Fact]
    public void TheTimeUntilTheListIsFullIsEstimated()
    {
        CompleteLessons();
        Orders.lastGivenOrderId = 50;
        AddOrders(7);
        Orders.nextGenerationTime = Clock.UtcNow.AddSeconds(5.9);
        Assert.Equal(5, _farm.Orders.getNextOrderCooldownForAnalytics());
        Assert.Equal(TimeSpan.FromSeconds(5.9 + (2 * 120)), _farm.Orders.getCooldownUntilFullOrNull());

        // Without the fifth lesson, no orders are created automatically.
        _farm.Config.tutorials![4].isCompleted = false;
        Assert.Null(_farm.Orders.getCooldownUntilFullOrNull());
    }

    [Theory]
    [InlineData(true, new[] { 12 })]
    [InlineData(false, new int[0])]
    public void OrdersOfTheOldestVersionAreMigrated(bool isReadable, int[] ids)
    {
        var storage = GameServices.GetDB();
        var quests = RecordJson.Write(new[] { CreateQuest(10, days: 1, "turnip"), CreateQuest(11, days: -1), CreateQuest(12, days: 1) });
        storage.SetString("QuestsProvider_activeQuests", isReadable ? quests : quests[5..], flush: false);
        storage.SetInt("QuestsProvider_lastGivenOrderId", 12, flush: false);
        _farm.Player.orders = null!;

        _farm.Orders.Init();

        Assert.Equal(ids, Orders.activeOrders.Select(order => order.id));
        Assert.All(Orders.activeOrders, static order =>
        {
            Assert.Equal("'s order", order.story);
            Assert.Equal(3, order.requirements["tomato"]);
        });
        Assert.Equal(12, Orders.lastGivenOrderId);
        Assert.Equal(2, Orders.version);
    }

    [Fact]
    public void OrdersOfTheFirstVersionGetATimeForTheNextOrder()
    {
        Orders.lastGivenOrderId = 50;
        AddOrders(1);
        Orders.version = 1;
        Orders.nextGenerationTime = default;
        CompleteLessons();
        _farm.Orders.Init();
        Assert.Single(Orders.activeOrders);
        Assert.Equal(2, Orders.version);
        Assert.Equal(Clock.UtcNow.AddSeconds(30), Orders.nextGenerationTime);
    }

    /// <summary>Only the position of a lesson in the data file matters, not its ID.</summary>
    [Theory]
    [InlineData(3, 4)]
    [InlineData(4, 10)]
    public void OrdersAreCreatedAutomaticallyAfterTheFifthLesson(int lesson, int expected)
    {
        _farm.Config.tutorials = [.. Enumerable.Range(0, 6).Select(i => new TutorialData { id = $"{i}", isCompleted = i == lesson })];
        _farm.Orders.Init();
        Orders.nextGenerationTime = Clock.UtcNow.AddDays(-1);
        _farm.Orders.controlledGenerate();
        Assert.Equal(expected, Orders.activeOrders.Count);
    }

    private static QuestData CreateQuest(int id, int days, string product = "tomato") =>
        new() { id = id, completionTime = Clock.UtcNow.AddDays(days), requirements = new() { [product] = 3 }, rewardGold = 5 };

    private void CompleteLessons() =>
        _farm.Config.tutorials = [.. Lessons.All.Select(static id => new TutorialData { id = id, isCompleted = true })];

    private void AddOrders(int count)
    {
        for (var id = 1; id <= count; id++)
        {
            Orders.activeOrders.Add(new OrderData { id = id, requirements = new() { ["tomato"] = 3 }, rewardGold = 20, rewardXp = 9 });
        }
    }
}
