using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Economy;

public sealed class OrderTests : IDisposable
{
    /// <summary>
    /// The ID of a late order. The next order arrives after 20, 30, 60 or 120 seconds if 0, 1, 2 or more orders are open.
    /// </summary>
    private const int LateOrderId = 50;

    private readonly ManualFarm _farm = new();

    private OrdersData Orders => _farm.Player.orders;

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void ANewPlayerGetsFourOrdersAndMoreAfterTheLesson()
    {
        // Neither another initialisation nor the passing time creates more orders.
        _farm.Orders.Init();
        _farm.Orders.Init();
        _farm.Host.Run(60);
        Assert.Equal([1, 2, 3, 4], Orders.activeOrders.Select(static order => order.id));
        Assert.All(Orders.activeOrders, static order => Assert.Equal(["tomato"], order.requirements.Keys));
        Assert.Equal(["cropavailable"], _farm.PlayedEffects);

        // After the lesson, the next order is due immediately, and another one after 10 seconds.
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
        Assert.All(Orders.activeOrders, order =>
        {
            // The first story is for all customers.
            string[] possibleStories = ["{0} is hungry.", $"I am {customers[order.customer].name}"];
            Assert.Contains(order.story, possibleStories);
        });
    }

    [Fact]
    public void ACustomerTellsAllStoriesBeforeRepeatingOneEvenAfterARestart()
    {
        const int StoriesPerCustomer = 4;
        var customers = CustomerVisualFactory.Instance.customerVisuals;
        _farm.Config.orders.words = customers.ToDictionary(
            static customer => customer.name.ToLowerInvariant(),
            static customer => Enumerable.Range(0, StoriesPerCustomer).Select(i => $"{customer.name} {i}").ToList());
        var toldStories = new List<string>();
        for (var i = 0; i < 400; i++)
        {
            _farm.Orders.generate();
            toldStories.Add(Orders.activeOrders[^1].story);
            Orders.activeOrders.Clear();

            // The game saves the orders and loads them again.
            PlayerUtils.Save();
            _farm.Player.orders = SavedGame.ReadPlayer()!.orders;
        }

        // The test ignores the story that all customers can tell.
        var storiesByCustomer = toldStories
            .Where(static story => story != "{0} is hungry.")
            .GroupBy(static story => story.Split(' ')[0]);
        Assert.All(storiesByCustomer, static stories =>
            Assert.All(stories.Chunk(StoriesPerCustomer), static chunk => Assert.Distinct(chunk)));
    }

    [Fact]
    public void ALongAbsenceCreatesOneOrderForEachCooldown()
    {
        CompleteLessons();
        var oneYearAgo = Clock.UtcNow - TimeSpan.FromDays(365);
        Orders.lastGivenOrderId = LateOrderId;
        AddOrders(2);
        Orders.nextGenerationTime = oneYearAgo;

        _farm.Orders.controlledGenerate();

        // Eight orders were created. The first cooldown was shorter, because only two orders were open.
        Assert.Equal(10, Orders.activeOrders.Count);
        Assert.Equal(oneYearAgo.AddSeconds(60 + (7 * 120)), Orders.nextGenerationTime);
        Assert.Null(_farm.Orders.getCooldownUntilNextOrNull());
    }

    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void AWrongClockDoesNotDelayOrders(int yearsOff)
    {
        CompleteLessons();
        Orders.lastGivenOrderId = LateOrderId;
        AddOrders(1);
        Orders.nextGenerationTime = Clock.UtcNow.AddSeconds(45);
        _farm.Host.Now = _farm.Host.Now.AddYears(yearsOff);
        _farm.Orders.controlledGenerate();
        if (yearsOff < 0)
        {
            // If the clock was set back, the next order would be due in a year. It comes after the usual cooldown instead.
            Assert.Equal(TimeSpan.FromSeconds(30), _farm.Orders.getCooldownUntilNextOrNull());
            _farm.Host.Now = _farm.Host.Now.AddSeconds(30);
            _farm.Orders.controlledGenerate();
        }

        Assert.InRange(Orders.activeOrders.Count, 2, 10);
    }

    /// <summary>
    /// Every third order prefers products of which the player has many. Every fourth one, and the one that fills the list, contains only
    /// products that the player can make.
    /// </summary>
    [Theory]
    [InlineData(8, 5, "OrderType_random")]
    [InlineData(8, 12, "OrderType_weighted")] // Both rules apply. The first one takes precedence.
    [InlineData(8, 8, "OrderType_failsafe")]
    [InlineData(9, 12, "OrderType_failsafe")]
    public void TheOrderTypeDependsOnTheOpenOrdersAndTheOrderId(int openOrderCount, int lastOrderId, string expectedType)
    {
        AddOrders(openOrderCount);
        Orders.lastGivenOrderId = lastOrderId;
        Assert.Equal(expectedType, _farm.Orders.GetOrderType());
    }

    [Fact]
    public void AFullStorageStillCreatesOrders()
    {
        _farm.Player.xpLevel = 3;

        // For every third order, such as order 12, the game adds up the stored amounts. The sum must not overflow.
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
        Assert.Equal(["tomato", "milk"], GetUnlockedProducts(level: 3, orderId: 4)); // Bread and eggs are unlocked together with wheat.
        Assert.Equal(["tomato", "wheat", "bread", "milk", "egg"], GetUnlockedProducts(level: 3, orderId: 5));
    }

    [Fact]
    public void AFailsafeOrderContainsOnlyProductsOfTheFarm()
    {
        Assert.Equal(["tomato"], _farm.Orders.getFailsafeItemTypes());

        // Without wheat, neither the bakery nor the chickens can produce anything.
        _farm.Player.xpLevel = 3;
        _farm.AddBuilding();
        _farm.AddAnimalPen("chicken", x: 2);
        _farm.AddCrop("eggplant", level: 2, x: 4, y: 4);
        Assert.Equal(["eggplant"], _farm.Orders.getFailsafeItemTypes());

        _farm.AddCrop("wheat", level: 1, x: 4, y: 3);
        _farm.AddCrop("wheat", level: 2, x: 4, y: 2);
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

        // Every third order, such as order 12, prefers products of which the player has many.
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

    /// <summary>Each of the orders requires three tomatoes, for 20 gold and 9 experience points.</summary>
    [Fact]
    public void ADeliveryRemovesTheProductsAndGrantsTheReward()
    {
        AddOrders(10);
        _farm.Player.softCurrency = 0;
        _farm.SetProductAmount("tomato", 2);
        Assert.False(_farm.Orders.tryCompleteQuest(1));

        const int UnknownOrderId = 99;
        _farm.SetProductAmount("tomato", 7);
        Assert.False(_farm.Orders.tryCompleteQuest(UnknownOrderId));
        Assert.True(_farm.Orders.tryCompleteQuest(1));
        Assert.True(_farm.Orders.tryCompleteQuest(2));
        Assert.Equal(7 - (2 * 3), ProductUtils.GetNumberOfProduct("tomato"));
        Assert.Equal(2, Orders.completedOrders);
        Assert.Equal(2 * 20, _farm.Player.softCurrency);
        Assert.Equal(2 * 9ul, _farm.Player.xpAfterCurrentLevel);

        var savedPlayer = SavedGame.ReadPlayer()!;
        Assert.Equal(2 * 20, savedPlayer.softCurrency);
        Assert.Equal(10 - 2, savedPlayer.orders.activeOrders.Count);
    }

    [Fact]
    public void OnlyADeliveryFromAFullListRestartsTheCooldown()
    {
        AddOrders(OrderProvider.MaxOrders);
        Orders.lastGivenOrderId = LateOrderId;
        Orders.nextGenerationTime = Clock.UtcNow.AddSeconds(5);
        _farm.SetProductAmount("tomato", 6);
        Assert.True(_farm.Orders.tryCompleteQuest(1));
        var fullCooldownEnd = Clock.UtcNow.AddSeconds(120);
        Assert.Equal(fullCooldownEnd, Orders.nextGenerationTime);

        Assert.True(_farm.Orders.tryCompleteQuest(2));
        Assert.Equal(fullCooldownEnd, Orders.nextGenerationTime);
    }

    [Fact]
    public void AVideoCreatesOrdersImmediately()
    {
        Orders.lastGivenOrderId = LateOrderId;
        AddOrders(8);
        _farm.Orders.bulkGenerate(3);

        // There is space for only two of the three orders.
        Assert.Equal(10, Orders.activeOrders.Count);
        Assert.Equal(Clock.UtcNow.AddSeconds(120), Orders.nextGenerationTime);
    }

    [Fact]
    public void TheTimeUntilTheListIsFullIsEstimated()
    {
        CompleteLessons();
        Orders.lastGivenOrderId = LateOrderId;
        AddOrders(7);
        Orders.nextGenerationTime = Clock.UtcNow.AddSeconds(5.9);
        Assert.Equal(5, _farm.Orders.getNextOrderCooldownForAnalytics());

        // Three orders are missing. The next one arrives in 5.9 seconds.
        Assert.Equal(TimeSpan.FromSeconds(5.9 + (2 * 120)), _farm.Orders.getCooldownUntilFullOrNull());

        // Without the fifth lesson, no orders are created automatically.
        _farm.Config.tutorials![4].isCompleted = false;
        Assert.Null(_farm.Orders.getCooldownUntilFullOrNull());
    }

    /// <summary>
    /// Three orders are stored. The first one needs an unknown product, and the second one has expired, so only the third one is kept. If
    /// the data is damaged, no order is kept.
    /// </summary>
    [Theory]
    [InlineData(true, new[] { 12 })]
    [InlineData(false, new int[0])]
    public void OrdersOfTheOldestVersionAreMigrated(bool isReadable, int[] expectedOrderIds)
    {
        var storage = GameServices.GetDB();
        var json = RecordJson.Write(new[] { CreateQuest(10, days: 1, "turnip"), CreateQuest(11, days: -1), CreateQuest(12, days: 1) });
        var damagedJson = json[5..];
        storage.SetString("QuestsProvider_activeQuests", isReadable ? json : damagedJson, flush: false);
        storage.SetInt("QuestsProvider_lastGivenOrderId", 12, flush: false);
        _farm.Player.orders = null!;

        _farm.Orders.Init();

        Assert.Equal(expectedOrderIds, Orders.activeOrders.Select(static order => order.id));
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
        Orders.lastGivenOrderId = LateOrderId;
        AddOrders(1);
        Orders.version = 1;
        Orders.nextGenerationTime = default;
        CompleteLessons();
        _farm.Orders.Init();
        Assert.Single(Orders.activeOrders);
        Assert.Equal(2, Orders.version);
        Assert.Equal(Clock.UtcNow.AddSeconds(30), Orders.nextGenerationTime);
    }

    /// <summary>
    /// A new player has four orders. Automatically created orders fill the list to ten within a day. Only the position of a lesson in the
    /// data file matters, not its ID.
    /// </summary>
    [Theory]
    [InlineData(3, 4)]
    [InlineData(4, 10)]
    public void OrdersAreCreatedAutomaticallyAfterTheFifthLesson(int completedLessonIndex, int expectedOrderCount)
    {
        var lessons = Enumerable.Range(0, 6).Select(i => new TutorialData { id = $"{i}", isCompleted = i == completedLessonIndex });
        _farm.Config.tutorials = [.. lessons];
        _farm.Orders.Init();
        Orders.nextGenerationTime = Clock.UtcNow.AddDays(-1);
        _farm.Orders.controlledGenerate();
        Assert.Equal(expectedOrderCount, Orders.activeOrders.Count);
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
