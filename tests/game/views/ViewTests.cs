using System.Numerics;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Views;

/// <summary>What the player sees of the things on the farm.</summary>
public sealed class ViewTests : IDisposable
{
    private readonly RunningFarm _farm = new();

    public ViewTests()
    {
        _farm.BuyAllTiles();
        _farm.FinishLessons();
        _farm.Host.Run(0.5);
    }

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void WhatLeavesTheFarmIsUsedAgainForWhatComesNext()
    {
        var first = _farm.Plant("tomato", 2, 0, 0);
        _farm.Host.RunFrames();
        var shown = first.view.controller.sceneObject;
        BoardItems.Remove(first);
        _farm.Host.RunFrames();
        Assert.Equal((false, Vector3.Zero, Vector3.One, 0), (shown.ActiveSelf, shown.Position, shown.LocalScale, first.RetainCount));

        var next = _farm.Plant("wheat", 2, 1, 1);
        _farm.Host.Run(0.5);
        Assert.Same(shown, next.view.controller.sceneObject);
        Assert.Equal(next, shown.GetEntityLink()!.entity);
        Assert.Equal(next.position.value, shown.Position);
    }

    [Fact]
    public void AnItemIsDrawnInFrontOfTheRowBehindIt()
    {
        var (back, front) = (_farm.Plant("tomato", 2, 0, 5), _farm.Fence("cow", 0, 3));
        _farm.Host.RunFrames(2);
        int[] Orders(Entity item) => [.. item.view.controller.sceneObject.GetAllInChildren<Renderer>().Select(static part => part.SortingOrder)];
        Assert.True(Orders(back).Max() < Orders(front).Min());

        _farm.Drop(back, 1, 2);
        _farm.Host.RunFrames(2);
        Assert.True(Orders(front).Max() < Orders(back).Min());
    }

    [Theory]
    [InlineData(true, "Foreground")]
    [InlineData(false, "Default")]
    public void TextsAreLiftedWithThePicturesTheyBelongTo(bool hasPicture, string layer)
    {
        var view = WorldObject.Empty("view").With<ViewController>().Children(
            hasPicture ? WorldObject.Sprite("world/tile") : null,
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
    public void ACropShowsItsLevelAndWhetherItIsFull(string id, int level, int fruit, bool isBoosted, string picture, bool sparkles)
    {
        var crop = _farm.Plant(id == "?" ? "tomato" : id, level, 0, 0, fruit);
        crop.crop.data.hasSeedBoost = isBoosted;
        crop.isUnidentifiedSeed = id == "?";
        _farm.Host.RunFrames(2);
        var view = crop.FindView<CropViewController>()!;
        Assert.Equal((picture, sparkles), (view.visual.Sprite!.Name, view.readyParticle.ActiveSelf));
    }

    [Fact]
    public void AFullPlantBreathesUntilItIsHarvested()
    {
        var crop = _farm.Plant("tomato", 3, 0, 0, fruit: CropUtils.GetCropConfig("tomato").capacity[2]);
        var view = Shown<CropViewController>(crop);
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

    /// <summary>The rules move an item at once; only what one sees comes down softly.</summary>
    [Fact]
    public void ADroppedItemComesDownFromTheHandAndThenRests()
    {
        var view = _farm[3, 3]!.FindView<CropViewController>()!;
        var rest = view.body.Object.LocalPosition;
        _farm.Hold(3, 3, 5, 5);
        _farm.Host.Release(_farm.FingerOver(5, 5) + new Vector2(30, 30));
        _farm.Host.RunFrames(2);
        Assert.Equal(_farm.Pool.grid.tiles[5, 5].position.value, view.position);
        Assert.NotEqual(rest, view.body.Object.LocalPosition);

        _farm.Host.Run(1);
        Assert.Equal((rest, Vector3.One), (view.body.Object.LocalPosition, view.body.Object.LocalScale));
    }

    [Theory]
    [InlineData(false, false, false, "")]
    [InlineData(true, false, false, "world/tile-locked 1.2k")]
    [InlineData(true, false, true, "world/tile-buy Buy 1.2k")]
    [InlineData(true, true, false, "field")]
    public void ATileShowsWhetherItCanBeBought(bool isUnlocked, bool isBought, bool isSelected, string shown)
    {
        var tile = _farm.Pool.grid.tiles[0, 0];
        (tile.tile.data.isUnlocked, tile.tile.data.isBought, tile.tile.data.isSelected, tile.tile.data.price) = (isUnlocked, isBought, isSelected, 1200);
        var view = tile.FindView<TileViewController>()!;
        view.UpdateVisual();
        var picture = view.visual.IsActive ? view.visual.Sprite!.Name : "";
        var texts = view.Object.GetAllInChildren<WorldLabel>().Select(static label => label.Text);
        Assert.Equal(shown, isBought && picture.StartsWith("world/tile", StringComparison.Ordinal) ? "field" : string.Join(' ', texts.Prepend(picture)));
    }

    [Fact]
    public void FieldsAreNotAllAlikeAndChangeWheneverTheyAreShown()
    {
        var views = _farm.Pool.GetGroup(GameMatcher.Tile).Entities.Select(static tile => tile.FindView<TileViewController>()!).ToArray();
        string[] Pictures() => [.. views.Select(static view => view.visual.Sprite!.Name)];
        GridUtils.UpdateAllTileVisuals();
        var pictures = Pictures();
        GridUtils.UpdateAllTileVisuals();
        Assert.NotEqual(pictures, Pictures());
        Assert.Equal(TileVisualFactory.Instance.GetNumberOfTileImage(), pictures.Distinct().Count());
    }

    [Fact]
    public void APenHasAsManyAnimalsAsLevelsAndTheySleepUntilTheyAreFed()
    {
        var pen = _farm.Fence("cow", 0, 0, level: 2);
        var view = Shown<AnimalViewController>(pen);
        var cows = view.Object.GetAllInChildren<AnimalLayerController>();
        Assert.Equal(["Cow2", "Cow2"], cows.Select(static cow => cow.Object.Name));
        Assert.All(cows, static cow => Assert.Equal(("sleep", true), (cow.GetAnimator().State, cow.fourthlayer[0].IsActive)));

        // One stands mirrored, but what it dreams reads like the others' dreams.
        Assert.Equal([1, 1], cows.Select(static cow => MathF.Sign(cow.fourthlayer[0].Object.WorldMatrix.M11)));

        // The sign with their milk would hide the dreams by half.
        pen.animal.data.productAmount = 1;
        view.UpdateVisual();
        _farm.Host.RunFrames(2);
        Assert.All(view.Object.GetAllInChildren<AnimalLayerController>(), static cow => Assert.Equal(("sleep", false), (cow.GetAnimator().State, cow.fourthlayer[0].IsActive)));

        pen.animal.data.isActive = true;
        view.UpdateVisual();
        _farm.Host.RunFrames(2);
        Assert.All(view.Object.GetAllInChildren<AnimalLayerController>(), static cow => Assert.Equal(("idle", false), (cow.GetAnimator().State, cow.fourthlayer[0].IsActive)));
    }

    [Fact]
    public void APenShowsItsProductUntilItIsEmptied()
    {
        var pen = _farm.Fence("cow", 0, 0);
        pen.animal.data.productAmount = 1;
        var view = Shown<AnimalViewController>(pen);
        Assert.True(view.readyContainer.ActiveSelf);
        pen.isHarvest = true;
        _farm.Host.RunFrames(2);
        Assert.False(view.readyContainer.ActiveSelf);
    }

    [Fact]
    public void ANewPenDoesNotShowWhatWasLeftInASoldOne()
    {
        var sold = _farm.Fence("cow", 0, 0);
        sold.animal.data.productAmount = 1;
        var shown = Shown<AnimalViewController>(sold);
        BoardItems.Remove(sold);
        _farm.Host.RunFrames();

        var next = _farm.Fence("chicken", 0, 0);
        next.animal.data.isUnderConstruction = true;
        Assert.Same(shown, Shown<AnimalViewController>(next));
        Assert.False(shown.readyContainer.ActiveSelf);
    }

    [Fact]
    public void ConstructionCountsDownUntilTheItemStands()
    {
        var (pen, bakery) = (_farm.Fence("cow", 0, 0), _farm.Build("bakery", 4, 4));
        (pen.animal.data.isUnderConstruction, bakery.building.data.isUnderConstruction) = (true, true);
        var penTime = ConfigUtils.config.animals["cow"].constructionTime;
        var bakeryTime = ConfigUtils.config.buildings["bakery"].constructionTime;
        var (penView, bakeryView) = (Shown<AnimalViewController>(pen), Shown<BuildingViewController>(bakery));
        Assert.Equal(
            (UiUtils.FormatTime(TimeSpan.FromSeconds(penTime - 1)), UiUtils.FormatTime(TimeSpan.FromSeconds(bakeryTime - 1))),
            (penView.constructionProgressText.Text, bakeryView.constructionProgressText.Text));
        Assert.False(penView.fenceBase.IsActive);

        _farm.Host.Run(Math.Max(penTime, bakeryTime) + 1);
        Assert.True(penView.fenceBase.IsActive);
        Assert.False(penView.constructionImage.IsActive);
        Assert.False(bakeryView.visual.IsActive);
        Assert.NotNull(bakeryView.Object.GetInChildren<BakeryAnimationController>());
    }

    [Fact]
    public void ABuildingShowsItsWorkAndThenWhatIsReady()
    {
        var bakery = _farm.Build("bakery", 0, 0);
        var recipe = new RecipeData { id = 1, inputId = ["wheat"], inputAmount = [1], outputId = ["bread"], outputAmount = [3], requiredTime = 10 };
        (bakery.building.data.activeRecipe, bakery.building.data.activeAmount, bakery.building.data.timer) = (recipe, 2, 3.5f);
        var view = Shown<BuildingViewController>(bakery);
        var animator = view.Object.GetInChildren<BakeryAnimationController>()!.animator;
        Assert.Equal(("00:16", "working", false), (view.progressText.Text, animator.State, view.readyContainer.ActiveSelf));
        Assert.Equal(14 / 30f, view.progress.Object.LocalScale.X, 0.01f);

        _farm.Host.Run(17);
        Assert.Equal(("products/bread", "ready", false), (view.readyProduct.Sprite!.Name, animator.State, view.progressContainer.ActiveSelf));
        Assert.True(view.readyContainer.ActiveSelf);

        bakery.isHarvest = true;
        _farm.Host.RunFrames(2);
        Assert.Equal(("idle", false), (animator.State, view.readyContainer.ActiveSelf));
    }

    [Fact]
    public void ABuildingCountsDownAsItsPanelDoes()
    {
        var bakery = _farm.Build("bakery", 0, 0);
        var view = Shown<BuildingViewController>(bakery);
        var recipe = ConfigUtils.config.buildings["bakery"].recipes[0, 0];
        (bakery.building.data.activeRecipe, bakery.building.data.activeAmount) = (recipe, recipe.outputAmount[0]);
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
    public void TheJuiceryHasAPipeFromItsFourthLevelOn(int level, bool hasPipe)
    {
        _farm.Config.buildings["juicery"] = _farm.Config.buildings["bakery"] with { id = "juicery" };
        var view = Shown<BuildingViewController>(_farm.Build("juicery", 0, 0, level));
        Assert.Equal(hasPipe, view.Object.GetInChildren<JuiceryAnimationController>()!.pipe.IsActive);
    }

    [Theory]
    [InlineData(7, 7)]
    [InlineData(5, 9)]
    [InlineData(13, 5)]
    public void AllRowsLieBetweenTheBarsOfTheDisplayAndOnTheIsland(int columns, int rows)
    {
        using var farm = new RunningFarm(config => config.grid.gridSize = new IntVector2(columns, rows));
        var top = farm.PointOf(0, rows - 1) + (farm.PointOf(0, rows - 1) - farm.PointOf(0, rows - 2)) / 2;
        var bottom = farm.PointOf(0, 0) - (farm.PointOf(0, 1) - farm.PointOf(0, 0)) / 2;
        Assert.True(top.Y - bottom.Y <= 1250);
        var land = farm.Pool.gridEntity!.FindView<GridViewController>()!.island;
        Assert.True(land.Size!.Value.X > columns * 2 && land.Size.Value.Y > rows * 2);
    }

    /// <summary>Motions that repeat themselves, and things that are on their way when the farm ends.</summary>
    [Fact]
    public void TheFarmEndsInTheMiddleOfEveryMotion()
    {
        _ = _farm.Plant("tomato", 3, 0, 0, fruit: CropUtils.GetCropConfig("tomato").capacity[2]);
        _farm.Fence("cow", 0, 3).animal.data.productAmount = 1;
        _farm.Host.Run(0.7);
        var seed = _farm.Pool.CreateEntity().AddFlyingSeed(true, true).AddPrefab("FlyingSeed").AddPosition(new Vector3(0, 9, 0));
        _farm.Hold(3, 3, 5, 5);
        new FloatingInputController().ActivateFlyingSeed(seed);
        AnimationUtils.CreateCoinCollectionAnimation(50, Vector3.Zero);
        _farm.Host.RunFrames(2);
        _farm.Log.Clear();
        _farm.Module.Destroy();
        _farm.Host.Run(5);
        Assert.DoesNotContain(_farm.Log, static line => line.Contains("Exception", StringComparison.Ordinal));
        Assert.DoesNotContain(Scene.FindAll<PooledObjectMonoExtension>(), static part => Tweens.IsTweening(part.Object));

        _farm.Module = _farm.StartModule();
        var caught = Assert.Single(_farm.Pool.GetGroup(GameMatcher.UnidentifiedCrop).Entities);
        Assert.True(Shown<UnidentifiedCropViewController>(caught).Object.ActiveSelf);
        Assert.NotNull(_farm[3, 3]);
    }

    private T Shown<T>(Entity item)
        where T : class, IViewController
    {
        _farm.Host.Run(0.5);
        return item.FindView<T>()!;
    }
}
