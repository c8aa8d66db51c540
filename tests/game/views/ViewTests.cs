/*
 * Checks that the views of crops, pens, buildings and tiles follow the data of their entities. The
 * constructor prepares a running farm with all tiles bought and the lessons completed, and most
 * tests then add items or write to their data. Views catch up when the farm runs or UpdateVisual
 * is called, so a test does one of these before it reads sprites, texts, scales or animation
 * states. GetView itself advances the farm by half a second, which counts in tests with timers.
 * Views are reused after their item is removed, so some tests check that nothing of the previous
 * owner remains.
 */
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
        // Lets the farm process the purchases and the completed lessons, so that a test starts
        // from a settled state.
        _farm.Host.Run(0.5);
    }

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void ViewsOfRemovedItemsAreReused()
    {
        var removedCrop = _farm.AddCrop("tomato", level: 2, x: 0, y: 0);
        _farm.Host.RunFrames();
        // The scene object is read before the removal, while the entity still has its view.
        var view = removedCrop.view.controller.sceneObject;
        BoardItems.Remove(removedCrop);
        _farm.Host.RunFrames();
        Assert.False(view.ActiveSelf);
        Assert.Equal(Vector3.Zero, view.Position);
        Assert.Equal(Vector3.One, view.LocalScale);
        // A count above zero would mean that something still holds on to the removed entity.
        Assert.Equal(0, removedCrop.RetainCount);

        // A different kind of crop shows that the view is shared between kinds and not kept for
        // tomatoes.
        var newCrop = _farm.AddCrop("wheat", level: 2, x: 1, y: 1);
        _farm.Host.Run(0.5);
        Assert.Same(view, newCrop.view.controller.sceneObject);
        Assert.Equal(newCrop, view.GetEntityLink()!.entity);
        Assert.Equal(newCrop.position.value, view.Position);
    }

    [Fact]
    public void AnItemIsDrawnInFrontOfTheRowBehindIt()
    {
        var crop = _farm.AddCrop("tomato", level: 2, x: 0, y: 5);
        var pen = _farm.AddAnimalPen("cow", x: 0, y: 3);
        _farm.Host.RunFrames(2);
        AssertIsDrawnInFrontOf(pen, crop);

        // Rows with a smaller y are nearer to the viewer. The crop moves from row 5, behind the
        // pen on row 3, to row 2, so the expected order is reversed.
        _farm.Drop(crop, 1, 2);
        _farm.Host.RunFrames(2);
        AssertIsDrawnInFrontOf(crop, pen);

        // Comparing the highest order at the back with the lowest at the front ensures that the
        // items' parts do not interleave. Orders 1 to 4 behind 3 to 6 would fail, for example.
        static void AssertIsDrawnInFrontOf(Entity frontItem, Entity backItem) =>
            Assert.True(GetSortingOrders(backItem).Max() < GetSortingOrders(frontItem).Min());

        static IEnumerable<int> GetSortingOrders(Entity item) =>
            item.view.controller.sceneObject.GetAllInChildren<Renderer>().Select(static renderer => renderer.SortingOrder);
    }

    /// <summary>A text without a sprite stays in its layer.</summary>
    [Theory]
    [InlineData(true, "Foreground")]
    [InlineData(false, "Default")]
    public void TextsMoveToAnotherLayerTogetherWithTheirSprites(bool hasSprite, string expectedLayer)
    {
        var view = WorldObject.Empty("view").With<ViewController>().Children(
            hasSprite ? WorldObject.Sprite("world/tile") : null,
            WorldObject.Text("5", TextStyle.Plain).StoreIn(out WorldLabel label)).AddToScene();
        view.Get<ViewController>()!.MoveToSortingLayer("Foreground");
        Assert.Equal(expectedLayer, label.SortingLayer);
    }

    /// <summary>On level 3, a tomato plant holds up to nine fruits. A crop sparkles as soon as it bears any.</summary>
    [Theory]
    [InlineData(3, 0, false, "crops/tomato-3", false)]
    [InlineData(3, 2, false, "crops/tomato-3", true)]
    [InlineData(3, 9, false, "crops/tomato-3", true)]
    [InlineData(1, 0, false, "crops/tomato-1", false)]
    [InlineData(1, 0, true, "crops/tomato-1-boosted", false)]
    public void ACropShowsItsLevelAndWhetherItBearsFruit(
        int level, int fruitAmount, bool hasSeedBoost, string expectedSprite, bool hasSparkles)
    {
        var crop = _farm.AddCrop("tomato", level, x: 0, y: 0, fruitAmount);
        // Set after the crop has been added. The half second in GetView gives the view time to
        // pick up the change.
        crop.crop.data.hasSeedBoost = hasSeedBoost;
        var view = GetView<CropViewController>(crop);
        Assert.Equal(expectedSprite, view.visual.Sprite!.Name);
        Assert.Equal(hasSparkles, view.readyParticle.ActiveSelf);
    }

    [Fact]
    public void AnUnidentifiedSeedDoesNotShowItsKind()
    {
        var seed = _farm.AddCrop("tomato", level: 1, x: 0, y: 0);
        seed.isUnidentifiedSeed = true;
        // The expected name reveals neither the kind nor the level, which is 1 here.
        Assert.Equal("crops/unidentified-3", GetView<CropViewController>(seed).visual.Sprite!.Name);
    }

    [Fact]
    public void AFullPlantPulsatesUntilItIsHarvested()
    {
        const int Level = 3;
        // The capacities are indexed from zero, so level 3 reads capacity[2], and the plant starts
        // exactly full.
        var crop = _farm.AddCrop("tomato", Level, x: 0, y: 0, fruitAmount: CropUtils.GetCropConfig("tomato").capacity[Level - 1]);
        var view = GetView<CropViewController>(crop);
        // One sample that is more than 3% off the normal size is enough, because a pulse also
        // passes through scale 1.
        Assert.Contains(RecordScales(), static scale => MathF.Abs(scale - 1) > 0.03f);

        crop.isHarvest = true;
        // Gives the pulse time to end. Afterwards each sample must be exactly 1, so a scale that
        // stops slightly off would fail.
        _farm.Host.Run(0.5);
        Assert.All(RecordScales(), static scale => Assert.Equal(1, scale));

        // Takes 20 samples at intervals of 0.1 seconds. Each call therefore moves the farm on by
        // two seconds.
        List<float> RecordScales()
        {
            var scales = new List<float>();
            for (var i = 0; i < 20; i++)
            {
                _farm.Host.Run(0.1);
                scales.Add(view.visual.Object.LocalScale.X);
            }

            return scales;
        }
    }

    /// <summary>The item's position changes at once. Only its image moves with an animation.</summary>
    [Fact]
    public void ADroppedItemMovesDownWithAnAnimation()
    {
        var view = _farm[3, 3]!.FindView<CropViewController>()!;
        // This position is relative to the view, so it stays comparable after the item has moved
        // to another tile.
        var normalPosition = view.body.Object.LocalPosition;
        _farm.DragWithoutDropping(3, 3, 5, 5);
        // Releasing the finger away from the center leaves the image a distance to travel, which
        // the check after two frames can detect.
        var distanceFromTileCenter = new Vector2(30, 30);
        _farm.Host.Release(_farm.GetFingerPosition(5, 5) + distanceFromTileCenter);
        _farm.Host.RunFrames(2);
        Assert.Equal(_farm.Pool.grid.tiles[5, 5].position.value, view.position);
        Assert.NotEqual(normalPosition, view.body.Object.LocalPosition);

        _farm.Host.Run(1);
        Assert.Equal(normalPosition, view.body.Object.LocalPosition);
        Assert.Equal(Vector3.One, view.body.Object.LocalScale);
    }

    [Theory]
    [InlineData(false, false, "")]
    [InlineData(true, false, "world/tile-locked 1.2k")]
    [InlineData(true, true, "world/tile-buy Buy 1.2k")]
    public void ATileShowsWhetherItCanBeBought(bool isUnlocked, bool isSelected, string expectedSpriteAndTexts)
    {
        var (tile, view) = GetTile(0, 0);
        tile.isUnlocked = isUnlocked;
        tile.isBought = false;
        tile.isSelected = isSelected;
        tile.price = 1200;
        view.UpdateVisual();
        // The sprite name and the texts become one string, so a superfluous label fails the test
        // as well. For a locked tile, the image is inactive and there are no labels, which leaves
        // an empty string. A selected tile gives its sprite, "Buy" and the price 1200 as "1.2k".
        var spriteName = view.visual.IsActive ? view.visual.Sprite!.Name : "";
        var texts = view.Object.GetAllInChildren<WorldLabel>().Select(static label => label.Text);
        Assert.Equal(expectedSpriteAndTexts, string.Join(' ', texts.Prepend(spriteName)));
    }

    [Fact]
    public void ABoughtTileShowsOnlyLand()
    {
        var (tile, view) = GetTile(0, 0);
        tile.isUnlocked = true;
        tile.isBought = true;
        view.UpdateVisual();
        // The image of a bought tile is chosen at random, so only the beginning of its name can be
        // compared.
        Assert.StartsWith("world/tile", view.visual.Sprite!.Name, StringComparison.Ordinal);
        Assert.Empty(view.Object.GetAllInChildren<WorldLabel>());
    }

    [Fact]
    public void TilesHaveRandomImagesThatChangeWithEachUpdate()
    {
        var views = Array.ConvertAll(
            _farm.Pool.GetGroup(GameMatcher.Tile).Entities, static tile => tile.FindView<TileViewController>()!);
        GridUtils.UpdateAllTileVisuals();
        var spriteNames = GetSpriteNames();
        // Equal counts mean that each available image appears on at least one tile. This relies on
        // the farm having enough tiles for the random choice to cover them all.
        Assert.Equal(TileVisualFactory.Instance.GetNumberOfTileImage(), spriteNames.Distinct().Count());

        GridUtils.UpdateAllTileVisuals();
        // The arrays are compared element by element, so a single tile with a new image is enough.
        Assert.NotEqual(spriteNames, GetSpriteNames());

        string[] GetSpriteNames() => Array.ConvertAll(views, static view => view.visual.Sprite!.Name);
    }

    [Fact]
    public void APenHasOneAnimalPerLevelWhichSleepsUntilItIsFed()
    {
        var pen = _farm.AddAnimalPen("cow", x: 0, y: 0, level: 2);
        var view = GetView<AnimalViewController>(pen);
        var cows = view.Object.GetAllInChildren<AnimalLayerController>();
        Assert.Equal(["Cow2", "Cow2"], cows.Select(static cow => cow.Object.Name));
        AssertCows(state: "sleep", isDreaming: true);

        // One of the cows is mirrored, but the dream symbol above it must not be.
        Assert.Equal([1, 1], cows.Select(static cow => MathF.Sign(cow.fourthlayer[0].Object.WorldMatrix.M11)));

        // A finished product has a sign of its own, which would cover half of the dream symbols.
        pen.animal.data.productAmount = 1;
        // UpdateVisual applies the new data, and the two frames after it let the animators reach
        // their new state.
        view.UpdateVisual();
        _farm.Host.RunFrames(2);
        AssertCows(state: "sleep", isDreaming: false);

        // The product is still there, so this also covers a fed pen with a finished product: the
        // cows are awake and do not dream.
        pen.animal.data.isActive = true;
        view.UpdateVisual();
        _farm.Host.RunFrames(2);
        AssertCows(state: "idle", isDreaming: false);

        // Looks up the animals again on each call, so the check does not depend on UpdateVisual
        // keeping the same objects.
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
        // The harvest flag is handled while the farm runs, so the sign disappears after these
        // frames and not with the assignment.
        _farm.Host.RunFrames(2);
        Assert.False(view.readyContainer.ActiveSelf);
    }

    [Fact]
    public void ANewPenDoesNotShowTheProductsOfASoldPen()
    {
        var soldPen = _farm.AddAnimalPen("cow", x: 0, y: 0);
        soldPen.animal.data.productAmount = 1;
        // The half second in GetView lets the first pen show its product, so there is something to
        // clear when the view is reused.
        var view = GetView<AnimalViewController>(soldPen);
        BoardItems.Remove(soldPen);
        _farm.Host.RunFrames();

        var newPen = _farm.AddAnimalPen("chicken", x: 0, y: 0);
        newPen.animal.data.isUnderConstruction = true;
        // Without the same view, the check of the container below would say nothing about
        // leftovers.
        Assert.Same(view, GetView<AnimalViewController>(newPen));
        Assert.False(view.readyContainer.ActiveSelf);
    }

    [Fact]
    public void ConstructionShowsTheRemainingTime()
    {
        var pen = _farm.AddAnimalPen("cow", x: 0, y: 0);
        var bakery = _farm.AddBuilding("bakery", x: 4, y: 4);
        pen.animal.data.isUnderConstruction = true;
        bakery.building.data.isUnderConstruction = true;
        var constructionTime = ConfigUtils.config.buildings["bakery"].constructionTime;
        // Both items must take equally long, because one expected text is used for both below.
        Assert.Equal(constructionTime, ConfigUtils.config.animals["cow"].constructionTime);

        // Each GetView call runs the farm for half a second.
        var penView = GetView<AnimalViewController>(pen);
        var bakeryView = GetView<BuildingViewController>(bakery);
        // Both texts are read after two GetView calls of half a second each, so one second has
        // passed for the pen and the bakery alike.
        var expectedText = UiUtils.FormatTime(TimeSpan.FromSeconds(constructionTime - 1));
        Assert.Equal(expectedText, penView.constructionProgressText.Text);
        Assert.Equal(expectedText, bakeryView.constructionProgressText.Text);
        Assert.False(penView.fenceBase.IsActive);

        // Only constructionTime - 1 seconds remain, so this goes two seconds beyond the end.
        _farm.Host.Run(constructionTime + 1);
        Assert.True(penView.fenceBase.IsActive);
        Assert.False(penView.constructionImage.IsActive);
        // The finished bakery hides its plain image and is shown by an animated child object
        // instead.
        Assert.False(bakeryView.visual.IsActive);
        Assert.NotNull(bakeryView.Object.GetInChildren<BakeryAnimationController>());
    }

    [Fact]
    public void ABuildingShowsItsProgressAndThenTheProduct()
    {
        var bakery = _farm.AddBuilding("bakery", x: 0, y: 0);

        // The recipe makes three loaves, which take 10 seconds each. The first one is finished, and the second one has been in the oven for
        // 3.5 seconds. GetView runs the farm for another half second.
        bakery.building.data.activeRecipe = ConfigUtils.config.buildings["bakery"].recipes[0, 0];
        // Counts the loaves that are not finished yet, including the one in the oven.
        bakery.building.data.activeAmount = 2;
        bakery.building.data.timer = 3.5f;
        var view = GetView<BuildingViewController>(bakery);
        var animator = view.Object.GetInChildren<BakeryAnimationController>()!.animator;
        // The timer stands at 3.5 + 0.5 = 4 seconds. Two loaves of 10 seconds each minus these 4
        // seconds leave 16.
        Assert.Equal("00:16", view.progressText.Text);
        Assert.Equal("working", animator.State);
        Assert.False(view.readyContainer.ActiveSelf);
        // Progress covers the whole batch: 10 seconds for the finished loaf plus 4 for the current
        // one, out of 30. The tolerance absorbs small differences in the simulated time.
        Assert.Equal(14 / 30f, view.progress.Object.LocalScale.X, 0.01f);

        // One second more than the 16 that remain, so the last loaf is finished as well.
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
        // The full output amount means that no portion is finished yet, so the elapsed time below
        // belongs to the first one.
        bakery.building.data.activeAmount = recipe.outputAmount[0];
        UiUtils.Building.SetCurrentBuilding(bakery);

        // Close to a whole second, rounding errors could lead to different times.
        foreach (var elapsedSeconds in (float[])[1, 2.00001f, 2.99999f])
        {
            // The farm does not run inside the loop, so the timer keeps exactly this value while
            // the view and the panel are updated from it.
            bakery.building.data.timer = elapsedSeconds;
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
        // Copies the bakery's settings under the new ID. The entry has to exist before AddBuilding
        // asks for a juicery.
        _farm.Config.buildings["juicery"] = _farm.Config.buildings["bakery"] with { id = "juicery" };
        var view = GetView<BuildingViewController>(_farm.AddBuilding("juicery", x: 0, y: 0, level));
        Assert.Equal(hasPipe, view.Object.GetInChildren<JuiceryAnimationController>()!.pipe.IsActive);
    }

    [Theory]
    [InlineData(7, 7)]
    [InlineData(5, 9)]
    [InlineData(13, 5)]
    public void AllRowsFitBetweenTheBarsOfTheHudAndOnTheIsland(int columnCount, int rowCount)
    {
        const int HeightBetweenBars = 1250;
        const int TileSize = 2;
        // The grid size has to be set in the configuration before a farm starts, so this test
        // cannot use the shared one.
        using var farm = new RunningFarm(config => config.grid.gridSize = new IntVector2(columnCount, rowCount));
        var bottomRowY = farm.GetScreenPosition(0, 0).Y;
        var topRowY = farm.GetScreenPosition(0, rowCount - 1).Y;
        var rowHeight = farm.GetScreenPosition(0, 1).Y - bottomRowY;
        // The distance from the first to the last row spans one row less than there are. With nine
        // rows it covers eight, and adding one row height gives the full board.
        Assert.True(topRowY - bottomRowY + rowHeight <= HeightBetweenBars);

        var islandSize = farm.Pool.gridEntity!.FindView<GridViewController>()!.island.Size!.Value;
        // The island must be larger than the board, not just equal to it. Seven columns of size 2
        // need a width above 14.
        Assert.True(islandSize.X > columnCount * TileSize);
        Assert.True(islandSize.Y > rowCount * TileSize);
    }

    /// <summary>
    /// The farm is closed while animations are repeating and objects are moving. When it opens again, the seed that the player has just
    /// caught and the plant that they were dragging are still there.
    /// </summary>
    [Fact]
    public void TheFarmCanBeClosedDuringAnimations()
    {
        // A full plant pulsates, so its animation is still repeating when the farm closes.
        _ = _farm.AddCrop("tomato", level: 3, x: 0, y: 0, fruitAmount: CropUtils.GetCropConfig("tomato").capacity[2]);
        _farm.AddAnimalPen("cow", x: 0, y: 3).animal.data.productAmount = 1;
        _farm.Host.Run(0.7);
        var flyingSeed = _farm.Pool.CreateEntity().AddFlyingSeed(newDirectionRight: true, newRotationDirection: true);
        flyingSeed.AddPrefab("FlyingSeed").AddPosition(new Vector3(0, 9, 0));
        // The finger is not released, so the plant is still being dragged when the farm closes.
        _farm.DragWithoutDropping(3, 3, 5, 5);
        new FloatingInputController().ActivateFlyingSeed(flyingSeed);
        AnimationUtils.CreateCoinCollectionAnimation(50, Vector3.Zero);
        // Two frames start the new animations but are too short to finish them.
        _farm.Host.RunFrames(2);
        // Drops earlier messages so that only those from closing the farm and the time after it
        // are checked.
        _farm.Log.Clear();
        _farm.GameModule.Destroy();
        // An animation that survived the closing would now act on destroyed objects, and the
        // resulting exception would appear in the log.
        _farm.Host.Run(5);
        Assert.DoesNotContain(_farm.Log, static line => line.Contains("Exception", StringComparison.Ordinal));
        Assert.DoesNotContain(Scene.FindAll<PooledObjectMonoExtension>(), static pooledObject => Tweens.IsTweening(pooledObject.Object));

        _farm.GameModule = _farm.CreateGameModule();
        // The caught seed comes back as an unidentified crop. Single also fails if it was lost or
        // saved twice.
        var caughtSeed = Assert.Single(_farm.Pool.GetGroup(GameMatcher.UnidentifiedCrop).Entities);
        Assert.True(GetView<UnidentifiedCropViewController>(caughtSeed).Object.ActiveSelf);
        // The dragged plant returns to the tile where the drag began, not to (5, 5) under the
        // finger.
        Assert.NotNull(_farm[3, 3]);
    }

    /// <summary>
    /// Runs the farm before the lookup, so that a new item has its view and changed data is shown.
    /// Tests that check times must add half a second for each call. An item without a view of type
    /// T yields null despite the return type.
    /// </summary>
    private T GetView<T>(Entity item)
        where T : class, IViewController
    {
        _farm.Host.Run(0.5);
        return item.FindView<T>()!;
    }

    /// <summary>
    /// Does not run the farm, unlike GetView. The returned data is the object that the view reads,
    /// so a test can write to it and then call UpdateVisual to see the result.
    /// </summary>
    private (TileData Tile, TileViewController View) GetTile(int x, int y)
    {
        var entity = _farm.Pool.grid.tiles[x, y];
        return (entity.tile.data, entity.FindView<TileViewController>()!);
    }
}
