using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>Tests what happens to an item when the player drops it.</summary>
public sealed class DropTests : IDisposable
{
    private readonly RunningFarm _farm = new();

    public DropTests() => _farm.BuyAllTiles();

    public void Dispose() => _farm.Dispose();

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
    public void ADroppedItemMergesSwapsOrReturns(string dropped, string target, string outcome, string? sound)
    {
        var item = AddItem(dropped, 0, 0);
        var other = AddItem(target, 4, 4);
        _farm.Audio.PlayedEffects.Clear();
        _farm.Drop(item, 4, 4);

        var (expectedAtStart, expectedAtTarget) = outcome switch
        {
            "merges" => (null, other),
            "swaps" => (other, item),
            _ => (item, other),
        };
        Assert.Same(expectedAtStart, _farm[0, 0]);
        Assert.Same(expectedAtTarget, _farm[4, 4]);
        Assert.Equal(outcome == "merges", !item.IsEnabled);
        Assert.Equal(sound, _farm.Audio.PlayedEffects.Find(static played => played != "cropdiscovered"));

        _farm.Host.Run(0.2);
        var middle = GridUtils.GetWorldCenterOfNodes(_farm.Pool.gridEntity!.gridConfig, new IntVector2(4, 4), expectedAtTarget!.gridElement.size);
        Assert.Equal(middle, expectedAtTarget.position.value);
        Assert.Equal(middle, expectedAtTarget.view.controller.position);
    }

    [Fact]
    public void AnItemCanBeDroppedOnlyOnFreeBoughtTiles()
    {
        var pen = _farm.AddAnimalPen("cow", x: 0, y: 0);
        var bakery = _farm.AddBuilding("bakery", x: 4, y: 4);
        _farm.Pool.grid.tiles[5, 0].tile.data.isBought = false;

        _farm.Drop(pen, 1, 1);
        Assert.Same(pen, _farm[0, 0]);
        _farm.Drop(pen, 6, 2);
        Assert.Same(pen, _farm[0, 0]);

        _farm.Drop(pen, 4, 0);
        Assert.Same(pen, _farm[0, 0]);
        _farm.Drop(pen, 5, 5);
        Assert.Same(pen, _farm[0, 0]);

        _farm.Drop(pen, 0, 1);
        Assert.Null(_farm[0, 0]);
        Assert.Equal([pen, pen, pen, pen], [_farm[0, 1], _farm[1, 1], _farm[0, 2], _farm[1, 2]]);
        Assert.Same(bakery, _farm[5, 5]);
    }

    [Theory]
    [InlineData("tomato", false, "Tap them to feed them!")]
    [InlineData("tomato", true, "They have just eaten!")]
    [InlineData("wheat", false, "No room there!")]
    public void DroppingFoodOnAPenExplainsFeeding(string plant, bool isFed, string message)
    {
        SceneObject.Find("interface")!.Add(new FloatingTextManager { canvasTransform = SceneObject.Find("interface") });
        _farm.Host.RunFrames();
        _farm.AddAnimalPen("cow", x: 4, y: 4).animal.data.isActive = isFed;
        _farm.Drop(_farm.AddCrop(plant, level: 2, 0, 0), 5, 5);
        Assert.Equal(message, SceneObject.Find("saying")!.GetInChildren<Label>()!.Text);
    }

    [Theory]
    [InlineData(false, "Tap it for the recipes!")]
    [InlineData(true, "No room there!")]
    public void DroppingAPlantOnABakeryExplainsRecipes(bool isUnderConstruction, string message)
    {
        SceneObject.Find("interface")!.Add(new FloatingTextManager { canvasTransform = SceneObject.Find("interface") });
        _farm.Host.RunFrames();
        _farm.AddBuilding("bakery", x: 4, y: 4).building.data.isUnderConstruction = isUnderConstruction;
        _farm.Drop(_farm.AddCrop("tomato", level: 2, x: 0, y: 0), 5, 5);
        Assert.Equal(message, SceneObject.Find("saying")!.GetInChildren<Label>()!.Text);
    }

    [Fact]
    public void BuildingsOfTheHighestLevelExplainWhyTheyDoNotMerge()
    {
        SceneObject.Find("interface")!.Add(new FloatingTextManager { canvasTransform = SceneObject.Find("interface") });
        _farm.Host.RunFrames();
        var largest = BuildingUtils.GetBuildingConfig("bakery").maxLevel;
        _farm.AddBuilding("bakery", x: 4, y: 4).building.data.level = largest;
        var dropped = _farm.AddBuilding("bakery", x: 0, y: 0);
        dropped.building.data.level = largest;
        _farm.Drop(dropped, 3, 3);
        Assert.Equal("That's as large as it gets!", SceneObject.Find("saying")!.GetInChildren<Label>()!.Text);
    }

    [Fact]
    public void WorkingBuildingsSwapInsteadOfMerging()
    {
        var idle = _farm.AddBuilding("bakery", x: 0, y: 0);
        var crafting = _farm.AddBuilding("bakery", x: 4, y: 4);
        crafting.building.data.activeRecipe = _farm.Config.buildings["bakery"].recipes[0, 0];
        _farm.Drop(idle, 4, 4);
        Assert.Same(crafting, _farm[0, 0]);
        Assert.Same(idle, _farm[4, 4]);

        _farm.Drop(crafting, 4, 4);
        Assert.Same(crafting, _farm[4, 4]);
    }

    [Fact]
    public void MergingPlantsCollectsTheFruitOfBoth()
    {
        var merges = 0;
        MergeSystem.OnMerge += () => merges++;
        var target = _farm.AddCrop("tomato", level: 2, x: 4, y: 4, fruitAmount: 2);
        _farm.Drop(_farm.AddCrop("tomato", level: 2, x: 0, y: 0, fruitAmount: 3), 4, 4);
        Assert.Equal(5, _farm.Player.products["tomato"].amount);
        Assert.Equal(0, target.crop.data.fruitAmount);

        _farm.Drop(AddItem("cow 1", 0, 0), 5, 5);
        _farm.Drop(AddItem("cow 1", 2, 0), 0, 0);
        Assert.Equal(1, merges);
    }

    [Fact]
    public void MergingBuildingsOrPensCollectsTheProductsOfBoth()
    {
        foreach (var x in new[] { 0, 4 })
        {
            var oven = _farm.AddBuilding("bakery", x, 0).building.data;
            oven.readyRecipe = _farm.Config.buildings["bakery"].recipes[0, 0];
            oven.readyAmount = 1;
            _farm.AddAnimalPen("chicken", x, 4).animal.data.productAmount = 1;
        }

        _farm.Drop(_farm[0, 0]!, 4, 0);
        _farm.Drop(_farm[0, 4]!, 4, 4);
        Assert.Equal(2, ProductUtils.GetNumberOfProduct("bread"));
        Assert.Equal(2, ProductUtils.GetNumberOfProduct("egg"));
    }

    [Fact]
    public void AnItemThatIsSoldWhileItIsDroppedDisappears()
    {
        var plant = _farm.AddCrop("tomato", level: 2, x: 0, y: 0);
        GridUtils.Remove(_farm.Pool.gridEntity, new IntVector2(0, 0));
        plant.IsDestroy(true);
        _farm.Drop(plant, 4, 4);
        Assert.Null(_farm[4, 4]);
    }

    private Entity AddItem(string description, int x, int y)
    {
        var words = description.Split(' ');
        var id = words[0];
        var level = words.Length > 1 ? words[1][0] - '0' : 0;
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
