using System.Numerics;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Views;

/// <summary>Tests how items and tiles on the farm look.</summary>
public sealed class ViewTests : IDisposable
{
    private readonly RunningFarm _farm = new();

    public ViewTests()
    {
        _farm.BuyAllTiles();
        _farm.CompleteLessons();
        _farm.Host.Run(0.5);
    }

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void ViewsOfRemovedItemsAreReused()
    {
        var first = _farm.AddCrop("tomato", level: 2, x: 0, y: 0);
        _farm.Host.RunFrames();
        var view = first.view.controller.sceneObject;
        BoardItems.Remove(first);
        _farm.Host.RunFrames();
        Assert.False(view.ActiveSelf);
        Assert.Equal(Vector3.Zero, view.Position);
        Assert.Equal(Vector3.One, view.LocalScale);
        Assert.Equal(0, first.RetainCount);

        var next = _farm.AddCrop("wheat", level: 2, x: 1, y: 1);
        _farm.Host.Run(0.5);
        Assert.Same(view, next.view.controller.sceneObject);
        Assert.Equal(next, view.GetEntityLink()!.entity);
        Assert.Equal(next.position.value, view.Position);
    }

    [Fact]
    public void AnItemIsDrawnInFrontOfTheRowBehindIt()
    {
        var back = _farm.AddCrop("tomato", level: 2, x: 0, y: 5);
        var front = _farm.AddAnimalPen("cow", x: 0, y: 3);
        _farm.Host.RunFrames(2);
        int[] GetSortingOrders(Entity item) => [.. item.view.controller.sceneObject.GetAllInChildren<Renderer>().Select(static part => part.SortingOrder)];
        Assert.True(GetSortingOrders(back).Max() < GetSortingOrders(front).Min());

        _farm.Drop(back, 1, 2);
        _farm.Host.RunFrames(2);
        Assert.True(GetSortingOrders(front).Max() < GetSortingOrders(back).Min());
    }

    [Theory]
    [InlineData(true, "Foreground")]
    [InlineData(false, "Default")]
    public void TextsMoveToAnotherLayerTogetherWithTheirSprites(bool hasSprite, string layer)
    {
        var view = WorldObject.Empty("view").With<ViewController>().Children(
            hasSprite ? WorldObject.Sprite("world/tile") : null,
            WorldObject.Text("5", TextStyle.Plain).StoreIn(out WorldLabel text)).AddToScene();
        view.Get<ViewController>()!.MoveToSortingLayer("Foreground");
        Assert.Equal(layer, text.SortingLayer);
    }

    [Theory]
    [InlineData("tomato", 3, 0, false, "crops/tomato-3", false)]
    [InlineData("tomato", 3, 2, false, "crops/tomato-3", true)]
    [InlineData("tomato", 3, 9, false, "crops/tomato-3", true)]
    [InlineData("tomato", 1, 0, false, "crops/tomato-1", false)]
    [InlineData("tomato", 1, 0, true, "crops/tomato-1-boosted", false)]
    [InlineData("?", 1, 0, false, "crops/unidentified-3", false)]
    public void ACropShowsItsLevelAndWhetherItIsFull(string id, int level, int fruit, bool isBoosted, string spriteName, bool hasSparkles)
    {
        var crop = _farm.AddCrop(id == "?" ? "tomato" : id, level, 0, 0, fruit);
        crop.crop.data.hasSeedBoost = isBoosted;
        crop.isUnidentifiedSeed = id == "?";
        _farm.Host.RunFrames(2);
        var view = crop.FindView<CropViewController>()!;
        Assert.Equal(spriteName, view.visual.Sprite!.Name);
        Assert.Equal(hasSparkles, view.readyParticle.ActiveSelf);
    }

    [Fact]
    public void AFullPlantPulsatesUntilItIsHarvested()
    {
        var crop = _farm.AddCrop("tomato", level: 3, x: 0, y: 0, fruitAmount: CropUtils.GetCropConfig("tomato").capacity[2]);
        var view = GetView<CropViewController>(crop);
        Assert.Contains(Sizes(), static size => MathF.Abs(size - 1) > 0.03f);

        crop.isHarvest = true;
        _farm.Host.Run(0.5);
        Assert.All(Sizes(), static size => Assert.Equal(1, size));

        List<float> Sizes()
        {
            var sizes = new List<float>();
            for (var i = 0; i < 20; i++)
            {
                _farm.Host.Run(0.1);
                sizes.Add(view.visual.Object.LocalScale.X);
            }

            return sizes;
        }
    }

    /// <summary>The item's position changes at once. Only its image moves with an animation.</summary>
    [Fact]
    public void ADroppedItemMovesDownWithAnAnimation()
    {
        var view = _farm[3, 3]!.FindView<CropViewController>()!;
        var restPosition = view.body.Object.LocalPosition;
        _farm.DragWithoutDropping(3, 3, 5, 5);
        _farm.Host.Release(_farm.GetFingerPosition(5, 5) + new Vector2(30, 30));
        _farm.Host.RunFrames(2);
        Assert.Equal(_farm.Pool.grid.tiles[5, 5].position.value, view.position);
        Assert.NotEqual(restPosition, view.body.Object.LocalPosition);

        _farm.Host.Run(1);
        Assert.Equal(restPosition, view.body.Object.LocalPosition);
        Assert.Equal(Vector3.One, view.body.Object.LocalScale);
    }

    [Theory]
    [InlineData(false, false, false, "")]
    [InlineData(true, false, false, "world/tile-locked 1.2k")]
    [InlineData(true, false, true, "world/tile-buy Buy 1.2k")]
    [InlineData(true, true, false, "field")]
    public void ATileShowsWhetherItCanBeBought(bool isUnlocked, bool isBought, bool isSelected, string expected)
    {
        var tile = _farm.Pool.grid.tiles[0, 0];
        tile.tile.data.isUnlocked = isUnlocked;
        tile.tile.data.isBought = isBought;
        tile.tile.data.isSelected = isSelected;
        tile.tile.data.price = 1200;
        var view = tile.FindView<TileViewController>()!;
        view.UpdateVisual();
        var sprite = view.visual.IsActive ? view.visual.Sprite!.Name : "";
        var texts = view.Object.GetAllInChildren<WorldLabel>().Select(static label => label.Text);

        // Bought tiles have one of several images.
        var isField = isBought && sprite.StartsWith("world/tile", StringComparison.Ordinal);
        Assert.Equal(expected, isField ? "field" : string.Join(' ', texts.Prepend(sprite)));
    }

    [Fact]
    public void TilesHaveRandomImagesThatChangeWithEachUpdate()
    {
        var views = _farm.Pool.GetGroup(GameMatcher.Tile).Entities.Select(static tile => tile.FindView<TileViewController>()!).ToArray();
        string[] GetSpriteNames() => [.. views.Select(static view => view.visual.Sprite!.Name)];
        GridUtils.UpdateAllTileVisuals();
        var spriteNames = GetSpriteNames();
        GridUtils.UpdateAllTileVisuals();
        Assert.NotEqual(spriteNames, GetSpriteNames());
        Assert.Equal(TileVisualFactory.Instance.GetNumberOfTileImage(), spriteNames.Distinct().Count());
    }

    [Fact]
    public void APenHasOneAnimalPerLevelWhichSleepsUntilItIsFed()
    {
        var pen = _farm.AddAnimalPen("cow", x: 0, y: 0, level: 2);
        var view = GetView<AnimalViewController>(pen);
        var cows = view.Object.GetAllInChildren<AnimalLayerController>();
        Assert.Equal(["Cow2", "Cow2"], cows.Select(static cow => cow.Object.Name));
        AssertCows(state: "sleep", isDreaming: true);

        // One of the cows is mirrored, but the symbol of its dream must not be.
        Assert.Equal([1, 1], cows.Select(static cow => MathF.Sign(cow.fourthlayer[0].Object.WorldMatrix.M11)));

        // The sign for milk would cover half of these symbols.
        pen.animal.data.productAmount = 1;
        view.UpdateVisual();
        _farm.Host.RunFrames(2);
        AssertCows(state: "sleep", isDreaming: false);

        pen.animal.data.isActive = true;
        view.UpdateVisual();
        _farm.Host.RunFrames(2);
        AssertCows(state: "idle", isDreaming: false);

        void AssertCows(string state, bool isDreaming) => Assert.All(view.Object.GetAllInChildren<AnimalLayerController>(), cow =>
        {
            Assert.Equal(state, cow.GetAnimator().State);
            Assert.Equal(isDreaming, cow.fourthlayer[0].IsActive);
        });
    }

    [Fact]
    public void APenShowsItsProductUntilItIsEmptied()
    {
        var pen = _farm.AddAnimalPen("cow", x: 0, y: 0);
        pen.animal.data.productAmount = 1;
        var view = GetView<AnimalViewController>(pen);
        Assert.True(view.readyContainer.ActiveSelf);

        pen.isHarvest = true;
        _farm.Host.RunFrames(2);
        Assert.False(view.readyContainer.ActiveSelf);
    }

    [Fact]
    public void ANewPenDoesNotShowTheProductsOfASoldPen()
    {
        var sold = _farm.AddAnimalPen("cow", x: 0, y: 0);
        sold.animal.data.productAmount = 1;
        var view = GetView<AnimalViewController>(sold);
        BoardItems.Remove(sold);
        _farm.Host.RunFrames();

        var next = _farm.AddAnimalPen("chicken", x: 0, y: 0);
        next.animal.data.isUnderConstruction = true;
        Assert.Same(view, GetView<AnimalViewController>(next));
        Assert.False(view.readyContainer.ActiveSelf);
    }

    [Fact]
    public void ConstructionShowsTheRemainingTime()
    {
        var pen = _farm.AddAnimalPen("cow", x: 0, y: 0);
        var bakery = _farm.AddBuilding("bakery", x: 4, y: 4);
        pen.animal.data.isUnderConstruction = true;
        bakery.building.data.isUnderConstruction = true;
        var penTime = ConfigUtils.config.animals["cow"].constructionTime;
        var bakeryTime = ConfigUtils.config.buildings["bakery"].constructionTime;
        var penView = GetView<AnimalViewController>(pen);
        var bakeryView = GetView<BuildingViewController>(bakery);
        Assert.Equal(UiUtils.FormatTime(TimeSpan.FromSeconds(penTime - 1)), penView.constructionProgressText.Text);
        Assert.Equal(UiUtils.FormatTime(TimeSpan.FromSeconds(bakeryTime - 1)), bakeryView.constructionProgressText.Text);
        Assert.False(penView.fenceBase.IsActive);

        _farm.Host.Run(Math.Max(penTime, bakeryTime) + 1);
        Assert.True(penView.fenceBase.IsActive);
        Assert.False(penView.constructionImage.IsActive);
        Assert.False(bakeryView.visual.IsActive);
        Assert.NotNull(bakeryView.Object.GetInChildren<BakeryAnimationController>());
    }

    [Fact]
    public void ABuildingShowsItsProgressAndThenTheProduct()
    {
        var bakery = _farm.AddBuilding("bakery", x: 0, y: 0);
        var recipe = new RecipeData { id = 1, inputId = ["wheat"], inputAmount = [1], outputId = ["bread"], outputAmount = [3], requiredTime = 10 };
        bakery.building.data.activeRecipe = recipe;
        bakery.building.data.activeAmount = 2;
        bakery.building.data.timer = 3.5f;
        var view = GetView<BuildingViewController>(bakery);
        var animator = view.Object.GetInChildren<BakeryAnimationController>()!.animator;
        Assert.Equal("00:16", view.progressText.Text);
        Assert.Equal("working", animator.State);
        Assert.False(view.readyContainer.ActiveSelf);
        Assert.Equal(14 / 30f, view.progress.Object.LocalScale.X, 0.01f);

        _farm.Host.Run(17);
        Assert.Equal("products/bread", view.readyProduct.Sprite!.Name);
        Assert.Equal("ready", animator.State);
        Assert.False(view.progressContainer.ActiveSelf);
        Assert.True(view.readyContainer.ActiveSelf);

        bakery.isHarvest = true;
        _farm.Host.RunFrames(2);
        Assert.Equal("idle", animator.State);
        Assert.False(view.readyContainer.ActiveSelf);
    }

    [Fact]
    public void ABuildingAndItsPanelShowTheSameTime()
    {
        var bakery = _farm.AddBuilding("bakery", x: 0, y: 0);
        var view = GetView<BuildingViewController>(bakery);
        var recipe = ConfigUtils.config.buildings["bakery"].recipes[0, 0];
        bakery.building.data.activeRecipe = recipe;
        bakery.building.data.activeAmount = recipe.outputAmount[0];
        UiUtils.Building.SetCurrentBuilding(bakery);
        foreach (var timer in (float[])[1, 2.00001f, 2.99999f])
        {
            bakery.building.data.timer = timer;
            view.UpdateVisual();
            UiUtils.Building.UpdateBuildingMenu(bakery);
            UiUtils.Building.UpdateBuildingMenuTimer(bakery, recipe);
            Assert.Equal(UiUtils.uiContext.GetValue("building.popup.list.item.0.timer"), view.progressText.Text);
        }
    }

    [Theory]
    [InlineData(3, false)]
    [InlineData(4, true)]
    public void TheJuiceryHasAPipeFromLevelFour(int level, bool hasPipe)
    {
        _farm.Config.buildings["juicery"] = _farm.Config.buildings["bakery"] with { id = "juicery" };
        var view = GetView<BuildingViewController>(_farm.AddBuilding("juicery", x: 0, y: 0, level));
        Assert.Equal(hasPipe, view.Object.GetInChildren<JuiceryAnimationController>()!.pipe.IsActive);
    }

    [Theory]
    [InlineData(7, 7)]
    [InlineData(5, 9)]
    [InlineData(13, 5)]
    public void AllRowsFitBetweenTheBarsOfTheHudAndOnTheIsland(int columns, int rows)
    {
        using var farm = new RunningFarm(config => config.grid.gridSize = new IntVector2(columns, rows));
        var top = farm.GetScreenPosition(0, rows - 1) + (farm.GetScreenPosition(0, rows - 1) - farm.GetScreenPosition(0, rows - 2)) / 2;
        var bottom = farm.GetScreenPosition(0, 0) - (farm.GetScreenPosition(0, 1) - farm.GetScreenPosition(0, 0)) / 2;
        Assert.True(top.Y - bottom.Y <= 1250);

        var land = farm.Pool.gridEntity!.FindView<GridViewController>()!.island;
        Assert.True(land.Size!.Value.X > columns * 2);
        Assert.True(land.Size.Value.Y > rows * 2);
    }

    /// <summary>The farm is closed while animations are repeating and objects are moving.</summary>
    [Fact]
    public void TheFarmCanBeClosedDuringAnimations()
    {
        _ = _farm.AddCrop("tomato", level: 3, x: 0, y: 0, fruitAmount: CropUtils.GetCropConfig("tomato").capacity[2]);
        _farm.AddAnimalPen("cow", x: 0, y: 3).animal.data.productAmount = 1;
        _farm.Host.Run(0.7);
        var seed = _farm.Pool.CreateEntity().AddFlyingSeed(true, true).AddPrefab("FlyingSeed").AddPosition(new Vector3(0, 9, 0));
        _farm.DragWithoutDropping(3, 3, 5, 5);
        new FloatingInputController().ActivateFlyingSeed(seed);
        AnimationUtils.CreateCoinCollectionAnimation(50, Vector3.Zero);
        _farm.Host.RunFrames(2);
        _farm.Log.Clear();
        _farm.GameModule.Destroy();
        _farm.Host.Run(5);
        Assert.DoesNotContain(_farm.Log, static line => line.Contains("Exception", StringComparison.Ordinal));
        Assert.DoesNotContain(Scene.FindAll<PooledObjectMonoExtension>(), static part => Tweens.IsTweening(part.Object));

        _farm.GameModule = _farm.CreateGameModule();
        var caught = Assert.Single(_farm.Pool.GetGroup(GameMatcher.UnidentifiedCrop).Entities);
        Assert.True(GetView<UnidentifiedCropViewController>(caught).Object.ActiveSelf);
        Assert.NotNull(_farm[3, 3]);
    }

    private T GetView<T>(Entity item)
        where T : class, IViewController
    {
        _farm.Host.Run(0.5);
        return item.FindView<T>()!;
    }
}
