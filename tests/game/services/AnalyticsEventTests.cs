/*
 * Sends analytics events through the game's own helpers and compares the recorded parameters with
 * expected text. Events that depend only on their arguments are rows of one theory. The harvest
 * and session events instead summarise state that builds up in SessionUtils, so their tests first
 * harvest crops or spend currency and then send the event.
 */
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Services;

/// <summary>Tests the values in the analytics events that the farm reports.</summary>
public sealed class AnalyticsEventTests : IDisposable
{
    /// <summary>
    /// The test framework creates a new instance of the class for each test case, so no case sees
    /// the events of another.
    /// </summary>
    private readonly ManualFarm _farm = new();

    public void Dispose() => _farm.Dispose();

    /// <summary>
    /// Each row has the event's name, the call that sends it and its parameters in the order in
    /// which they are reported. A sale with amount 0 is expected as "destroy". An empty item ID
    /// leaves the item keys out of "econ_earn", whereas "econ_spend" keeps them with empty values.
    /// </summary>
    public static TheoryData<string, Action, string> EventCases => new()
    {
        {
            "econ_earn", () => AnalyticsUtils.SendEconEarnEvent("sell", "tomato", itemLevel: 3, amount: 7),
            "type sell, amount 7, item_fid tomato, item_level 3"
        },
        {
            "econ_earn", () => AnalyticsUtils.SendEconEarnEvent("sell", "tomato", itemLevel: 3, amount: 0),
            "type destroy, amount 0, item_fid tomato, item_level 3"
        },
        {
            "econ_earn", () => AnalyticsUtils.SendEconEarnEvent("order_complete", itemId: "", itemLevel: 0, amount: 7),
            "type order_complete, amount 7"
        },
        { "econ_spend", () => AnalyticsUtils.SendEconSpendEvent("expand_grid", 50), "type expand_grid, item_fid , item_level , amount 50" },
        { "tutorial_funnel", () => AnalyticsUtils.SendTutorialEvent(2, "Merge1", "game"), "step 2, id Merge1, type game_tutorial" },
        {
            "new_order",
            () => AnalyticsUtils.SendNewOrderEvent(orderId: 4, rewardGold: 30, rewardXp: 2, new() { ["tomato"] = 5, ["egg"] = 1 }),
            "order_id 4, gold_reward 30, xp_reward 2, tomato 5, egg 1"
        },
        {
            "daily_challenges", () => AnalyticsUtils.SendDailyChallengeEvent("collect", CreateChallenge()),
            "type collect, amount 66, cooldown 3600, plant_1 tomato, plant_1_level 3, plant_2 wheat, plant_2_level 2"
        },
    };

    /// <summary>
    /// The rows contain delegates, which cannot be serialized for test discovery, so they are
    /// enumerated only when the test runs.
    /// </summary>
    [Theory]
    [MemberData(nameof(EventCases), DisableDiscoveryEnumeration = true)]
    public void EventsContainTheirValues(string name, Action send, string expected)
    {
        send();
        Assert.Equal(expected, string.Join(", ", _farm.Events[name].Select(static value => $"{value.Key} {value.Value}")));
    }

    [Fact]
    public void AHarvestIsReportedWithItsProducts()
    {
        // Each use of the sickle begins a new harvest, which is not reported if it is empty.
        CropUtils.HarvestCrop(_farm.AddCrop("tomato", level: 2, fruitAmount: 1));
        // Drops the tomato harvested just before, so the harvest is empty when it is sent.
        SessionUtils.InitHarvestData();
        AnalyticsUtils.SendHarvestEvent();
        Assert.DoesNotContain(_farm.Events.Events, static reported => reported.Name == "harvest");

        // One plant is full, and the other one is half full.
        var capacity = CropUtils.GetCropConfig("tomato").capacity[1];
        // Capacities are indexed by level - 1, so index 1 belongs to level 2. The expected
        // ripeness is the mean of both plants: (1 + 0.5) / 2 = 0.75.
        CropUtils.HarvestCrop(_farm.AddCrop("tomato", level: 2, x: 1, fruitAmount: capacity));
        CropUtils.HarvestCrop(_farm.AddCrop("wheat", level: 2, x: 2, fruitAmount: CropUtils.GetCropConfig("wheat").capacity[1] / 2));
        AnalyticsUtils.SendHarvestEvent();
        var harvest = _farm.Events["harvest"];
        Assert.Equal($"{capacity}", harvest["tomato"]);
        // A product that was not harvested is still reported, with 0.
        Assert.Equal("0", harvest["watermelon"]);
        Assert.Equal("0.75", harvest["ripeness"]);
    }

    [Fact]
    public void TheEndOfASessionIsReportedWithItsStatistics()
    {
        _farm.AddCrop("tomato", level: 1);
        // The session must begin before the duration and the spending are added, because the event
        // reports what has accumulated since.
        SessionUtils.InitSessionData();
        SessionUtils.IncreaseDuration(2.5f);
        PlayerUtils.SpendSoftCurrency(30);
        _farm.SetProductAmount("tomato", 12);
        AnalyticsUtils.SendEndEvent("endg");
        var endEvent = _farm.Events["endgame"];
        Assert.Equal("endg", endEvent["type"]);
        Assert.Equal("2.5", endEvent["duration"]);
        Assert.Equal("30", endEvent["gold_spent"]);

        // "cpm" is how many times per minute the plants bear fruit, which is 0 for a seed. "inv" is the amount in the storage.
        Assert.Equal("0", endEvent["cpm_tomato"]);
        Assert.Equal("12", endEvent["inv_tomato"]);
    }

    /// <summary>
    /// Called when the event is sent, not when the rows are built, so the end is one hour after the
    /// farm's current time and the cooldown is 3600 seconds.
    /// </summary>
    private static DailyChallenge CreateChallenge() => new()
    {
        endDate = Nexo.Clock.Now.AddHours(1),
        orders = [new DailyChallengeOrder { type = "tomato", level = 3 }, new DailyChallengeOrder { type = "wheat", level = 2 }],
    };
}
