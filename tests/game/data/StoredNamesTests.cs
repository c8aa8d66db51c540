/*
 * Compares names in the current code with names written down here, because stored farms refer to
 * items by ID and to values by member name. One test builds the list of item IDs from the
 * configuration, the other loads a sample record and writes it again to see which members survive.
 * Both pass their lists to AssertSameNames, which reports removed and new names separately because
 * they have different consequences. Values in the sample records are not compared.
 */
using Newtonsoft.Json.Linq;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Data;

/// <summary>Guards the IDs and member names that stored farms and earlier releases use.</summary>
public sealed class StoredNamesTests
{
    /// <summary>The IDs of all items that a farm can contain, each followed by its highest level if it has levels.</summary>
    private const string ItemIds = """
        tomato 11, wheat 11, eggplant 11, cucumber 11, pepper 11, pumpkin 11, grape 11, carrot 11, blueberry 11, cabbage 11, corn 11, potato 11,
        strawberry 11, watermelon 11, chicken 5, cow 5, bakery 5, juicery 5, unidentified 2
        scarecrow, flower_bed, signpost, mailbox, wheelbarrow, bench, lantern, haystack, gnome, bird_bath, beehive, well, topiary, duck_pond, windmill,
        fountain, golden_tomato
        tomato, wheat, eggplant, cucumber, pepper, pumpkin, grape, carrot, blueberry, cabbage, corn, potato, strawberry, watermelon, bread, pizza, moussaka,
        sandwich, taco, pumpkin_pie, raisin_bun, carrot_cake, muffin, dumplings, popcorn, fries, strawberry_cake, popsicle, tomato_juice, wheat_juice,
        eggplant_juice, cucumber_juice, pepper_juice, pumpkin_juice, grape_juice, carrot_juice, blueberry_juice, cabbage_juice, corn_juice, potato_juice,
        strawberry_juice, watermelon_juice, egg, milk
        """;

    /// <summary>
    /// The level is part of the name, so a changed maximum shows up as one removed and one new
    /// name: "cow 5" would be missing and "cow 6" would be new. It also keeps the crop "tomato 11"
    /// apart from the product "tomato".
    /// </summary>
    [Fact]
    public void ItemIdsHaveNotChanged()
    {
        var config = ConfigFactory.Create(null);
        // Line breaks separate names as well, because some lines of the list end without a comma.
        // Where a line does end with one, the empty piece between comma and line break is removed.
        AssertSameNames(ItemIds.Split([',', '\n'], StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries),
        [
            .. config.crops.Values.Select(static crop => $"{crop.id} {crop.maxLevel}"),
            .. config.animals.Values.Select(static animal => $"{animal.id} {animal.maxLevel}"),
            .. config.buildings.Values.Select(static building => $"{building.id} {building.maxLevel}"),
            $"unidentified {config.unidentifiedCrop.maxLevel}",
            .. config.decoration.Keys,
            .. config.products.Keys,
        ]);
    }

    /// <summary>Each stored record contains a value for every member.</summary>
    [Theory]
    [InlineData(typeof(PlayerData), """
        {"softCurrency": 53734, "xpLevel": 40, "xpAfterCurrentLevel": 1940, "crops": {"tomato": {"id": "tomato", "discoveredLevel": 7}},
        "buildings": {"bakery": {"id": "bakery", "discoveredLevel": 2}}, "animals": {"cow": {"id": "cow", "discoveredLevel": 2}},
        "products": {"tomato": {"id": "tomato", "sourceType": null, "amount": 11}}, "tutorialData": {"Harvest1": true},
        "orders": {"activeOrders": [{"id": 1, "requirements": {"tomato": 9}, "customer": 13, "rewardGold": 18, "rewardXp": 5, "story": "It is urgent."}],
        "lastGivenOrderId": 3003, "nextGenerationTime": "2026-12-29T04:42:48Z", "completedOrders": 412, "version": 2, "nextStories": {"anybody": 3}},
        "harvestAccelerateTimer": 30.5, "seedBoostTimer": -1.0, "hasRemoveAds": true, "hasPermanentSeedBoost": true, "hasPermanentHarvestBoost": true,
        "permanentHarvestMultiplier": 2, "permanentTimeBoost": 2, "hasStarterPack": true, "hasBoosterPack": true,
        "metrics": {"FirstSession": "2026-12-29T04:41:10Z", "NumPurchasesMade": 1, "EventSentDay7": true, "EventSentDay30": true,
        "EventSentFirstPurchase": true, "EventSentSecondPurchase": true, "EventSentThirdPurchase": true, "EventSentFourthPurchase": true,
        "EventSentTutorialComplete": true}, "dailyChallenge": {"startDate": "2026-12-29T00:00:00Z", "endDate": "2026-12-30T00:00:00Z", "isCompleted": true,
        "orders": [{"type": "watermelon", "level": 5}]}, "isLevelBonusDue": true, "begunPurchases": ["pack"], "takenGifts": ["PRACTICE.1"]}
        """)]
    [InlineData(typeof(WorldData), """
        {"tiles": [{"position": {"x": 1, "y": 2}, "price": 100, "isUnlocked": true, "isBought": true, "isSelected": true}],
        "crops": [{"id": "tomato", "level": 2, "timer": 0.5, "fruitAmount": 5, "gridPosition": {"x": 15, "y": 3}, "hasSeedBoost": true}],
        "unidentifiedCrops": [{"id": "unidentified", "level": 1, "gridPosition": {"x": 7, "y": 5}}],
        "buildings": [{"id": "bakery", "level": 2, "gridPosition": {"x": 13, "y": 4},
        "activeRecipe": {"id": 101, "inputId": ["wheat"], "outputId": ["bread"], "inputAmount": [20], "outputAmount": [5], "requiredTime": 10},
        "readyRecipe": {"id": 101, "inputId": ["wheat"], "outputId": ["bread"], "inputAmount": [20], "outputAmount": [5], "requiredTime": 10},
        "readyAmount": 5, "activeAmount": 3, "timer": 1.5, "isUnderConstruction": true}], "decorations": [{"id": "gnome", "gridPosition": {"x": 13, "y": 1}}],
        "animals": [{"id": "cow", "level": 2, "gridPosition": {"x": 7, "y": 1}, "productAmount": 2, "isActive": true, "productTimer": 21.5,
        "generalTimer": 45.5, "isUnderConstruction": true}], "savedTime": "2026-12-29T04:42:11Z"}
        """)]
    public void MembersOfStoredRecordsHaveNotChanged(Type type, string storedJson)
    {
        // The type needs a public constructor without parameters. The record starts with its
        // default values, and the sample then fills it.
        var record = Activator.CreateInstance(type)!;
        // The sample has to contain at least one entry in each list and dictionary. An empty one
        // would be written without the members of its entries, and a renamed member in there would
        // go unnoticed.
        RecordJson.Populate(record, storedJson);
        // A member that the type no longer has is missing when the record is written, and a new
        // one appears only there. Either difference fails the test.
        AssertSameNames(GetMemberPaths(storedJson), GetMemberPaths(RecordJson.Write(record)));

        // A path contains the names and positions of all levels above: {"tiles": [{"price": 100}]}
        // gives "tiles" and "tiles[0].price". A member that moves to another object therefore
        // counts as changed even if it keeps its name. Dictionary keys are part of the paths too,
        // as in "crops.tomato.level" for a crop stored under "tomato".
        static string[] GetMemberPaths(string json) => [.. JObject.Parse(json).Descendants().OfType<JProperty>().Select(static member => member.Path)];
    }

    /// <summary>
    /// The names are compared as sets, so neither their order nor duplicates matter. Except is used
    /// in both directions for the message: what is only expected has been removed, and what is only
    /// actual is new.
    /// </summary>
    private static void AssertSameNames(string[] expected, string[] actual) => Assert.True(
        expected.ToHashSet().SetEquals(actual),
        $"""
        Removed names: {string.Join(", ", expected.Except(actual))}. Players lose their values unless these are migrated.
        New names: {string.Join(", ", actual.Except(expected))}. Earlier releases lose their values unless Application.DataVersion has increased.
        Update the expected names in this test afterwards.
        """);
}
