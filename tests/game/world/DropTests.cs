/*
 * Places items on a farm, drops them with RunningFarm.Drop and checks the outcome in the grid, the
 * sounds, the messages, the player's products or the merge event. The indexer of the farm returns
 * the item that covers a cell, or null, so a building or pen is found at each of its four cells. A
 * new farm already has tomatoes on (2, 2) and (3, 3), which some tests use and others avoid. Tests
 * of messages must call EnableMessages before the drop and read the text with GetShownMessage
 * afterwards.
 */
using System.Globalization;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests what happens to an item when the player drops it.</summary>
public sealed class DropTests : IDisposable
{
    private readonly RunningFarm _farm = new();

    /// <summary>
    /// With all tiles bought, an item returns only because of other items or the edge of the board,
    /// unless a test locks a tile again.
    /// </summary>
    public DropTests() => _farm.BuyAllTiles();

    public void Dispose() => _farm.Dispose();

    /// <summary>
    /// Items of the same kind and level merge here, except decorations, seeds (level 1) and plants of the highest level (4). Other items of
    /// the same size swap their positions. If the sizes differ, the dropped item returns to its old position.
    /// </summary>
    [Theory]
    [InlineData("tomato 2", "tomato 2", "merges", "cropmerged")]
    [InlineData("tomato 1", "tomato 1", "swaps", null)]
    [InlineData("tomato 2", "tomato 3", "swaps", null)]
    [InlineData("tomato 4", "tomato 4", "swaps", null)]
    [InlineData("tomato 2", "wheat 2", "swaps", null)]
    [InlineData("tomato 2", "gnome", "swaps", null)]
    [InlineData("tomato 2", "pond", "returns", "cropplanted")]
    [InlineData("unidentified 1", "unidentified 1", "merges", "cropmerged")]
    [InlineData("bakery 1", "bakery 1", "merges", "cropmerged")]
    [InlineData("bakery 1", "cow 1", "swaps", null)]
    [InlineData("bakery 1", "gnome", "returns", "building_placed")]
    [InlineData("cow 1", "cow 1", "merges", "cow_merged")]
    [InlineData("chicken 1", "chicken 1", "merges", "chicken_merged")]
    [InlineData("chicken 1", "tomato 1", "returns", "chicken_placed")]
    [InlineData("pond", "pond", "swaps", null)]
    public void ADroppedItemMergesSwapsOrReturns(string droppedIdAndLevel, string targetIdAndLevel, string outcome, string? expectedSound)
    {
        // Items of 2 × 2 tiles fit at both positions without touching the two tomatoes of the new
        // farm.
        var droppedItem = AddItem(droppedIdAndLevel, 0, 0);
        var targetItem = AddItem(targetIdAndLevel, 4, 4);
        // Only sounds caused by the drop itself may count.
        _farm.Audio.PlayedEffects.Clear();
        _farm.Drop(droppedItem, 4, 4);

        // In a merge, the target survives and the dropped item is removed, which leaves its old
        // cell empty. For example, after "tomato 2" is dropped on "tomato 2", (0, 0) is null and
        // (4, 4) still holds the same target entity.
        var (expectedAtStart, expectedAtTarget) = outcome switch
        {
            "merges" => (null, targetItem),
            "swaps" => (targetItem, droppedItem),
            _ => (droppedItem, targetItem),
        };
        Assert.Same(expectedAtStart, _farm[0, 0]);
        Assert.Same(expectedAtTarget, _farm[4, 4]);
        Assert.Equal(outcome == "merges", !droppedItem.IsEnabled);

        // The first item of a level plays another sound, which is ignored here.
        Assert.Equal(expectedSound, _farm.Audio.PlayedEffects.Find(static sound => sound != "cropdiscovered"));

        // The grid is already up to date after the drop, but the items need time to move to their
        // new positions.
        _farm.Host.Run(0.2);
        // The centre depends on the size of the item. For a pen on (4, 4), it is the point where
        // its four tiles meet.
        var targetCenter = GridUtils.GetWorldCenterOfNodes(
            _farm.Pool.gridEntity!.gridConfig, new IntVector2(4, 4), expectedAtTarget.gridElement.size);
        Assert.Equal(targetCenter, expectedAtTarget.position.value);
        Assert.Equal(targetCenter, expectedAtTarget.view.controller.position);
    }

    /// <summary>A pen covers four tiles. The given position is that of its lower-left tile.</summary>
    [Theory]
    [InlineData(1, 1, "There is a tomato on (2, 2).")]
    [InlineData(6, 2, "The board ends at x = 6.")]
    [InlineData(4, 0, "The tile (5, 0) is not bought.")]
    [InlineData(5, 5, "There is a bakery on this tile.")]
    public void AnItemReturnsUnlessAllTilesBelowItAreFreeAndBought(int x, int y, string reason)
    {
        // At (1, 1), the pen would also cover (2, 2). At (6, 2), it would need a column 7, and at
        // (4, 0), it would need the locked tile (5, 0).
        var pen = _farm.AddAnimalPen("cow", x: 0, y: 0);
        var bakery = _farm.AddBuilding("bakery", x: 4, y: 4);
        _farm.Pool.grid.tiles[5, 0].tile.data.isBought = false;
        _farm.Drop(pen, x, y);
        // The reason is passed as the message, so a failed case explains which obstacle was
        // ignored.
        Assert.True(pen == _farm[0, 0], reason);
        Assert.Same(bakery, _farm[5, 5]);
    }

    [Fact]
    public void AnItemCanBeMovedByLessThanItsSize()
    {
        var pen = _farm.AddAnimalPen("cow", x: 0, y: 0);
        // The old and new areas share the cells (0, 1) and (1, 1). The pen must not block itself
        // there, and its old bottom row has to be cleared.
        _farm.Drop(pen, 0, 1);
        Assert.Null(_farm[0, 0]);
        Assert.Equal([pen, pen, pen, pen], [_farm[0, 1], _farm[1, 1], _farm[0, 2], _farm[1, 2]]);
    }

    /// <summary>Cows eat tomatoes, but not wheat.</summary>
    [Theory]
    [InlineData("tomato", false, "Tap them to feed them!")]
    [InlineData("tomato", true, "They have just eaten!")]
    [InlineData("wheat", false, "No room there!")]
    public void DroppingFoodOnAPenExplainsFeeding(string cropId, bool isFed, string expectedMessage)
    {
        EnableMessages();
        _farm.AddAnimalPen("cow", x: 4, y: 4).animal.data.isActive = isFed;
        // The food lands on the upper-right tile of the pen, so the pen must be recognised by any
        // tile it covers and not only by its origin.
        _farm.Drop(_farm.AddCrop(cropId, level: 2, x: 0, y: 0), 5, 5);
        Assert.Equal(expectedMessage, GetShownMessage());
    }

    [Theory]
    [InlineData(false, "Tap it for the recipes!")]
    [InlineData(true, "No room there!")]
    public void DroppingAPlantOnABakeryExplainsRecipes(bool isUnderConstruction, string expectedMessage)
    {
        EnableMessages();
        // A bakery under construction has no recipes to offer yet, so the general message is
        // expected.
        _farm.AddBuilding("bakery", x: 4, y: 4).building.data.isUnderConstruction = isUnderConstruction;
        _farm.Drop(_farm.AddCrop("tomato", level: 2, x: 0, y: 0), 5, 5);
        Assert.Equal(expectedMessage, GetShownMessage());
    }

    [Fact]
    public void BuildingsOfTheHighestLevelExplainWhyTheyDoNotMerge()
    {
        EnableMessages();
        var highestLevel = BuildingUtils.GetBuildingConfig("bakery").maxLevel;
        _farm.AddBuilding("bakery", x: 4, y: 4, highestLevel);
        var droppedBakery = _farm.AddBuilding("bakery", x: 0, y: 0, highestLevel);
        // From (3, 3), the dropped bakery reaches only the corner (4, 4) of the other one and also
        // covers a tomato. The message about the level is expected nevertheless.
        _farm.Drop(droppedBakery, 3, 3);
        Assert.Equal("That's as large as it gets!", GetShownMessage());
    }

    [Fact]
    public void WorkingBuildingsSwapInsteadOfMerging()
    {
        var idleBakery = _farm.AddBuilding("bakery", x: 0, y: 0);
        var workingBakery = _farm.AddBuilding("bakery", x: 4, y: 4);
        // An active recipe is what makes this bakery a working one.
        workingBakery.building.data.activeRecipe = _farm.Config.buildings["bakery"].recipes[0, 0];
        _farm.Drop(idleBakery, 4, 4);
        Assert.Same(workingBakery, _farm[0, 0]);
        Assert.Same(idleBakery, _farm[4, 4]);

        // The first drop has exchanged the two bakeries. Now the working one is dropped on the
        // idle one, because a merge must be refused in both directions.
        _farm.Drop(workingBakery, 4, 4);
        Assert.Same(workingBakery, _farm[4, 4]);
    }

    [Fact]
    public void MergingPlantsCollectsTheFruitOfBoth()
    {
        var targetPlant = _farm.AddCrop("tomato", level: 2, x: 4, y: 4, fruitAmount: 2);
        var droppedPlant = _farm.AddCrop("tomato", level: 2, x: 0, y: 0, fruitAmount: 3);
        _farm.Drop(droppedPlant, 4, 4);
        // The fruit goes to the player's products. The merged plant starts again without any.
        Assert.Equal(2 + 3, _farm.Player.products["tomato"].amount);
        Assert.Equal(0, targetPlant.crop.data.fruitAmount);
    }

    [Fact]
    public void MergedPlantsNoLongerCountForTheDailyChallenge()
    {
        // A new farm has two tomatoes of level 2.
        var today = Clock.Now.Date;
        var order = new DailyChallengeOrder { type = "tomato", level = 2 };
        _farm.Player.dailyChallenge = new DailyChallenge { startDate = today, endDate = today.AddDays(1), orders = [order] };
        // The challenge was assigned directly, so the button has to be updated by hand this once.
        // After the merge below, the drop itself must update it.
        UiUtils.UpdateDailyChallengeButton();
        Assert.True(IsPlantCheckedOff());

        // The merge uses up both tomatoes of level 2, so no plant matches the order any more.
        _farm.Drop(_farm[2, 2]!, 3, 3);
        Assert.False(IsPlantCheckedOff());

        // The order is the only one in the challenge, so its index is 0.
        static bool IsPlantCheckedOff() => UiUtils.uiContext.GetValue<bool>("dailychallenge.item.0.checkmark.enabled");
    }

    [Fact]
    public void OnlyMergesOfPlantsRaiseTheMergeEvent()
    {
        var eventCount = 0;
        MergeSystem.OnMerge += () => eventCount++;
        _farm.AddAnimalPen("cow", x: 0, y: 0);
        _farm.Drop(_farm.AddAnimalPen("cow", x: 2, y: 0), 0, 0);
        // Level 2 proves that the pens have merged, so the count of 0 is not caused by a failed
        // drop.
        Assert.Equal(2, _farm[0, 0]!.animal.data.level);
        Assert.Equal(0, eventCount);

        _farm.AddCrop("tomato", level: 2, x: 4, y: 4);
        _farm.Drop(_farm.AddCrop("tomato", level: 2, x: 5, y: 5), 4, 4);
        Assert.Equal(1, eventCount);
    }

    [Fact]
    public void MergingBuildingsOrPensCollectsTheProductsOfBoth()
    {
        // Builds two identical columns at x = 0 and x = 4, each with a bakery at the bottom and a
        // chicken pen above it. The left item of each pair is then dropped on the right one.
        foreach (var x in (int[])[0, 4])
        {
            var bakery = _farm.AddBuilding("bakery", x, y: 0).building.data;
            bakery.readyRecipe = _farm.Config.buildings["bakery"].recipes[0, 0];
            bakery.readyAmount = 1;
            _farm.AddAnimalPen("chicken", x, y: 4).animal.data.productAmount = 1;
        }

        _farm.Drop(_farm[0, 0]!, 4, 0);
        _farm.Drop(_farm[0, 4]!, 4, 4);
        // Each of the two bakeries and pens held one product, so 1 + 1 of each kind must arrive.
        Assert.Equal(2, ProductUtils.GetNumberOfProduct("bread"));
        Assert.Equal(2, ProductUtils.GetNumberOfProduct("egg"));
    }

    [Fact]
    public void AnItemThatIsSoldWhileItIsDroppedDisappears()
    {
        var plant = _farm.AddCrop("tomato", level: 2, x: 0, y: 0);
        // Imitates a sale during the drop: the cell is emptied and the entity is marked for
        // destruction. The drop must not put it back into the grid.
        GridUtils.Remove(_farm.Pool.gridEntity, new IntVector2(0, 0));
        plant.IsDestroy(true);
        _farm.Drop(plant, 4, 4);
        Assert.Null(_farm[4, 4]);
    }

    /// <summary>Creates the component that shows messages above items, which is otherwise part of the interface.</summary>
    private void EnableMessages()
    {
        var canvas = SceneObject.Find("interface")!;
        canvas.Add(new FloatingTextManager { canvasTransform = canvas });
        // Lets the new component start before the first message is needed.
        _farm.Host.RunFrames();
    }

    /// <summary>
    /// The scene object exists only once a message is shown, so a missing message makes the test
    /// fail here.
    /// </summary>
    private static string GetShownMessage() => SceneObject.Find("saying")!.GetInChildren<Label>()!.Text;

    /// <summary>Adds an item with the given ID and level, for example "tomato 2". Decorations have no level.</summary>
    private Entity AddItem(string idAndLevel, int x, int y)
    {
        var words = idAndLevel.Split(' ');
        var id = words[0];
        // "tomato 2" gives the ID "tomato" and level 2. A single word such as "gnome" gets level
        // 0, which the branch for decorations does not use.
        var level = words.Length > 1 ? int.Parse(words[1], CultureInfo.InvariantCulture) : 0;
        // An ID that is not listed is treated as a crop, so a new kind of building or animal needs
        // its own entry here.
        return id switch
        {
            "unidentified" => CropUtils.CreateUnidentifiedCropEntity(
                _farm.Pool, new IntVector2(x, y), CropUtils.CreateUnidentifiedCropData(level), isVisible: true),
            "bakery" => _farm.AddBuilding(id, x, y, level),
            "cow" or "chicken" => _farm.AddAnimalPen(id, x, y, level),
            "gnome" or "pond" => _farm.AddDecoration(id, x, y),
            _ => _farm.AddCrop(id, level, x, y),
        };
    }
}
