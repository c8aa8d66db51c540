using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Views;

/// <summary>Tests touches of land, flying seeds and the harvester, and moving the camera.</summary>
public sealed class InputTests : IDisposable
{
    /// <summary>The distance of a seed that a tap narrowly misses, in world units.</summary>
    private static readonly Vector3 JustOutOfReach = new(1.3f, 0, 0);

    /// <summary>
    /// A farm of 11 × 7 tiles. Its nine bought tiles begin at (4, 2), and there is a tomato on (5, 3). The adjacent land is for sale, for
    /// example (5, 5).
    /// </summary>
    private readonly RunningFarm _farm = new(static config => config.grid.gridSize = new IntVector2(11, 7));

    public InputTests()
    {
        _farm.CompleteLessons();
        _farm.Host.Run(0.5);
    }

    /// <summary>The horizontal position of the camera, which is 0 in the centre of the farm.</summary>
    private static float CameraX => Camera.Main.Object.Position.X;

    public void Dispose() => _farm.Dispose();

    /// <summary>A short interruption of the first tap does not count as a second tap.</summary>
    [Fact]
    public void LandIsSelectedByTheFirstTapAndBoughtByTheSecond()
    {
        _farm.Player.softCurrency = 100;
        var land = _farm.Pool.grid.tiles[5, 5].tile.data;

        // A touchscreen loses contact with a dry finger and detects the touch again.
        foreach (var touchDuration in new[] { 0, 0.1 })
        {
            _farm.Host.Press(_farm.GetScreenPosition(5, 5));
            _farm.Host.Run(touchDuration);
            _farm.Host.Release(_farm.GetScreenPosition(5, 5));
        }

        _farm.Host.Run(0.1);
        Assert.True(land.isSelected);
        Assert.False(land.isBought);

        _farm.Tap(5, 5);
        Assert.False(land.isSelected);
        Assert.True(land.isBought);
        Assert.Equal(0, _farm.Player.softCurrency);
    }

    /// <summary>The player must not buy land without seeing its price.</summary>
    [Fact]
    public void SelectedLandAtTheEdgeScrollsIntoView()
    {
        _farm.Player.softCurrency = 1_000_000;
        var land = _farm.Pool.grid.tiles[8, 5].tile.data;
        land.isUnlocked = true;

        // Only a part of the land is visible.
        Camera.Main.Object.Position = Camera.Main.Object.Position with { X = 0.4f };
        Assert.InRange(_farm.GetScreenPosition(8, 5).X, Screen.Width - 90, Screen.Width);

        _farm.Tap(8, 5);
        _farm.Host.Run(1);
        Assert.True(land.isSelected);
        Assert.True(_farm.GetScreenPosition(8, 5).X < Screen.Width - 100);

        _farm.Tap(8, 5);
        Assert.True(land.isBought);
    }

    [Fact]
    public void LandIsDeselectedWhenSomethingElseIsTouched()
    {
        var land = _farm.Pool.grid.tiles[5, 5].tile.data;
        var harvester = ShowHarvesterButton();

        // The player touches other land, a plant, the background and the harvester.
        Action[] touches =
        [
            () => _farm.Tap(4, 5),
            () => _farm.Drag(5, 3, 5, 3),
            () => Swipe(-200),
            () => _farm.Host.Tap(harvester),
        ];
        foreach (var touch in touches)
        {
            _farm.Tap(5, 5);
            Assert.True(land.isSelected);
            touch();
            Assert.False(land.isSelected);
        }
    }

    [Fact]
    public void ASwipeScrollsTheFarmAndSelectsNothing()
    {
        var startPosition = _farm.GetScreenPosition(5, 5);
        _farm.Host.Press(startPosition);
        _farm.Host.RunFrames(2);
        var touchedPoint = Camera.Main.ScreenToWorld(startPosition);
        var endPosition = startPosition + new Vector2(-100, 40);
        _farm.Host.Move(endPosition);
        _farm.Host.RunFrames();
        Assert.Equal(touchedPoint.X, Camera.Main.ScreenToWorld(endPosition).X, 0.001f);

        _farm.Host.Release(endPosition);
        _farm.Host.RunFrames(2);
        Swipe(-900);
        Swipe(-900);

        // The camera stops at the edge of the farm.
        Assert.Equal(6, CameraX, 0.001f);
        Assert.DoesNotContain(_farm.Pool.GetGroup(GameMatcher.Tile).Entities, static tile => tile.tile.data.isSelected);
    }

    [Fact]
    public void ScrollingContinuesAfterASwipe()
    {
        _farm.Host.Drag(_farm.GetScreenPosition(5, 5), _farm.GetScreenPosition(5, 5) - new Vector2(300, 0), seconds: 0.1);
        var previousX = CameraX;
        _farm.Host.Run(0.3);
        Assert.InRange(CameraX - previousX, 0.1f, 1.5f);

        previousX = CameraX;
        _farm.Host.Run(1);
        Assert.Equal(previousX, CameraX, 0.01f);
    }

    [Fact]
    public void TheMouseWheelScrollsUpToTheLastUnlockedLand()
    {
        // All unlocked land is visible.
        TurnWheel(0, -2);
        Assert.Equal(0, CameraX, 0.01f);
        foreach (var land in _farm.Pool.grid.tiles)
        {
            land.tile.data.isUnlocked = true;
        }

        // Each notch scrolls by 1.6 units.
        TurnWheel(0, -2);
        Assert.Equal(2 * 1.6f, CameraX, 0.01f);

        // Scrolling ends where the land does.
        TurnWheel(-50, 0);
        Assert.Equal(-5.53f, CameraX, 0.01f);

        void TurnWheel(float x, float y)
        {
            HostInput.Add(new InputEvent(InputKind.Wheel, Point: new Vector2(540, 960), Wheel: new Vector2(x, y)));
            _farm.Host.Run(1);
        }
    }

    [Fact]
    public void TheCameraScrollsOnlyToPositionsOutsideTheView()
    {
        var camera = _farm.GameModule.Get<InputController>()!.cameraInputController;

        // The view is 10.8 units wide, so only the second and the last target are outside it. The camera stops at the edge of the farm.
        foreach (var (targetX, expectedX) in new[] { (3f, 0f), (-6f, -1.23f), (-5f, -1.23f), (50f, 6f) })
        {
            camera.ScrollIntoView(new Vector3(targetX, 0, 0), width: 1);
            _farm.Host.Run(1);
            Assert.Equal(expectedX, CameraX, 0.01f);
        }
    }

    [Fact]
    public void ItemsBesideTheScreenCanBeDraggedUnlessAMenuCoversThem()
    {
        const int SideWidth = 1000;
        Rendering.SetWindow(new Rect(-SideWidth, 0, Screen.Width + (2 * SideWidth), Screen.Height), 1);
        foreach (var row in (int[])[3, 4])
        {
            var land = _farm.Pool.grid.tiles[9, row].tile.data;
            land.isUnlocked = true;
            land.isBought = true;
        }

        _farm.AddCrop("tomato", level: 2, x: 9, y: 3);
        Assert.True(_farm.GetScreenPosition(9, 3).X > Screen.Width);

        var shadeStyle = new BoxStyle("") { Color = Color.Black, CoversWindow = true };
        var menu = Ui.Canvas("menu").Children(Ui.Box("shade", shadeStyle).Fill()).AddToScene();
        _farm.Host.RunFrames(2);
        _farm.Drag(9, 3, 9, 4);
        Assert.NotNull(_farm[9, 3]);

        menu.Destroy();
        _farm.Host.Run(1);
        _farm.Drag(9, 3, 9, 4);
        Assert.Null(_farm[9, 3]);
    }

    /// <summary>
    /// The camera does not move if the whole farm is visible, so only the movement of the finger shows that the player does not want to buy
    /// land.
    /// </summary>
    [Theory]
    [InlineData(30, 0)]
    [InlineData(0, 30)]
    [InlineData(400, 0)]
    public void DraggingAFullyVisibleFarmDeselectsLandAndBuysNone(float x, float y)
    {
        Rendering.SetWindow(1280, 800);
        _farm.Host.Run(1);
        _farm.Player.softCurrency = 100;
        var land = _farm.Pool.grid.tiles[5, 5].tile.data;
        var position = _farm.GetScreenPosition(5, 5);
        var initialX = CameraX;
        _farm.Tap(5, 5);
        Assert.True(land.isSelected);

        // The second drag must not select the land again.
        DragAndExpectNothing();
        DragAndExpectNothing();

        void DragAndExpectNothing()
        {
            _farm.Host.Drag(position, position + new Vector2(x, y), seconds: 0.1);
            _farm.Host.Run(1);
            Assert.False(land.isSelected);
            Assert.False(land.isBought);
            Assert.Equal(initialX, CameraX);
        }
    }

    [Fact]
    public void ScrollingFromSelectedLandBuysNothing()
    {
        _farm.Player.softCurrency = 100;
        _farm.Tap(5, 5);
        var position = _farm.GetScreenPosition(5, 5);
        _farm.Host.Drag(position, position + new Vector2(60, 0), seconds: 0.1);
        _farm.Host.Run(1);
        Assert.False(_farm.Pool.grid.tiles[5, 5].tile.data.isBought);
    }

    [Fact]
    public void TheBannerDoesNotChangeTheScrollPosition()
    {
        Swipe(-600);
        var scrollPosition = CameraX;
        Assert.InRange(scrollPosition, 2, 6);

        FarmCamera.ReserveBannerSpace(0.08f);
        _farm.Host.Run(1);
        Assert.Equal(scrollPosition, CameraX, 0.3f);
    }

    [Fact]
    public void LandIsCenteredIfItFitsOnlyWithTheBanner()
    {
        foreach (var land in _farm.Pool.grid.tiles)
        {
            land.tile.data.isBought = land.tile.position.x is >= 2 and <= 7;
        }

        // The land is slightly wider than this window.
        Rendering.SetWindow(new Rect(20, 0, 1040, 1920), 1);
        _farm.Host.Run(1);

        // A banner takes space from the farm, which becomes smaller.
        FarmCamera.ReserveBannerSpace(0.1f);
        _farm.Host.Run(1);

        var landCenter = (_farm.GetScreenPosition(2, 3).X + _farm.GetScreenPosition(7, 3).X) / 2;
        Assert.Equal(Screen.Width / 2f, landCenter, 1f);
    }

    [Fact]
    public void DraggingAnItemToTheEdgeScrollsTheFarm()
    {
        _farm.DragWithoutDropping(5, 3, 5, 3);
        _farm.Host.Move(new Vector2(Screen.Width - 20, 900));
        _farm.Host.Run(1);

        // The farm does not scroll to land that is not for sale.
        Assert.Equal(0, CameraX, 0.001f);

        UnlockLand();
        _farm.Host.Run(3);
        Assert.InRange(CameraX, 4, 6);
        Assert.True(_farm.GetScreenPosition(10, 3).X < Screen.Width - 100);
    }

    /// <summary>The player can release the mouse outside the window, over a part of the farm that is not visible.</summary>
    [Fact]
    public void AnItemThatIsDroppedOutsideTheWindowScrollsIntoView()
    {
        _farm.BuyAllTiles();
        var tomato = _farm[5, 3];
        var hiddenTile = _farm.GetFingerPosition(9, 3);
        Assert.True(hiddenTile.X > Screen.Width);

        _farm.Host.Press(_farm.GetScreenPosition(5, 3));
        _farm.Host.RunFrames();
        _farm.Host.Release(hiddenTile);
        _farm.Host.Run(1);
        Assert.Same(tomato, _farm[9, 3]);
        Assert.InRange(_farm.GetScreenPosition(9, 3).X, 0, Screen.Width - 100);
    }

    [Fact]
    public void ACaughtSeedGrowsOnAFreeTile()
    {
        var seed = CreateFlyingSeed();
        BoardItems.Remove(_farm[5, 3]!);
        _farm.Host.RunFrames();
        var seedPosition = Camera.Main.WorldToScreen(Vector2.Zero);
        _farm.Host.Press(seedPosition);
        _farm.Host.RunFrames(2);
        var plant = Assert.Single(_farm.Pool.GetGroup(GameMatcher.UnidentifiedCrop).Entities);

        // The plant is hidden until the seed has reached its tile.
        Assert.False(plant.view.controller.sceneObject.ActiveSelf);

        _farm.Host.Release(seedPosition);
        _farm.Host.Run(1);
        Assert.True(plant.view.controller.sceneObject.ActiveSelf);
        Assert.False(seed.IsEnabled);
    }

    [Fact]
    public void ATapCatchesASeedInFrontOfAPlantAndADragMovesThePlant()
    {
        var seed = CreateFlyingSeed();
        var plant = _farm[5, 3];
        _farm.Drag(5, 3, 5, 2);
        Assert.Same(plant, _farm[5, 2]);
        Assert.True(seed.hasFlyingSeed);

        _farm.Drag(5, 2, 5, 3);
        _farm.Tap(5, 3);
        _farm.Host.Run(1);
        Assert.Single(_farm.Pool.GetGroup(GameMatcher.UnidentifiedCrop).Entities);
        Assert.False(seed.IsEnabled);
    }

    /// <summary>If near misses counted as taps on the land, two quick taps at a seed would buy the land below it.</summary>
    [Fact]
    public void NarrowlyMissingASeedBuysNoLand()
    {
        _farm.Player.softCurrency = 100;
        var land = _farm.Pool.grid.tiles[5, 5];
        var seed = CreateFlyingSeed();
        seed.view.controller.position = land.view.controller.position + JustOutOfReach;
        _farm.Host.RunFrames();
        _farm.Tap(5, 5);
        _farm.Tap(5, 5);
        Assert.True(seed.hasFlyingSeed);
        Assert.False(land.tile.data.isBought);
    }

    /// <summary>
    /// A seed is often faster than the finger, which then taps the land behind it. Such taps hit different positions, but a player who
    /// wants to buy the land taps the same position again.
    /// </summary>
    /// <param name="distanceOfSecondTap">The distance of the second tap from the other two, in world units.</param>
    [Theory]
    [InlineData(0.8f, false)]
    [InlineData(0.1f, true)]
    public void ChasingASeedBuysNoLand(float distanceOfSecondTap, bool isBought)
    {
        _farm.Player.softCurrency = 100;
        var land = _farm.Pool.grid.tiles[5, 5];
        var landPosition = land.view.controller.position;
        CreateFlyingSeed().view.controller.position = landPosition + new Vector3(3, 0, 0);
        _farm.Host.RunFrames();
        foreach (var distance in new[] { 0, distanceOfSecondTap, 0 })
        {
            _farm.Host.Tap(Camera.Main.WorldToScreen(new Vector2(landPosition.X + distance, landPosition.Y)));
            _farm.Host.Run(0.2);
        }

        Assert.Equal(isBought, land.tile.data.isBought);
    }

    [Fact]
    public void APassingSeedDoesNotPreventBuyingLand()
    {
        _farm.Player.softCurrency = 100;
        var land = _farm.Pool.grid.tiles[5, 5];
        _farm.Tap(5, 5);
        CreateFlyingSeed().view.controller.position = land.view.controller.position + JustOutOfReach;
        _farm.Host.RunFrames();
        _farm.Tap(5, 5);
        Assert.True(land.tile.data.isBought);
    }

    [Fact]
    public void ASeedCannotBeCaughtWithoutAFreeTile()
    {
        SceneObject.Find("interface")!.Add(new FloatingTextManager { canvasTransform = SceneObject.Find("interface") });
        FillTiles();

        // The message appears in front of a plant as well as over free land.
        var seed = CreateFlyingSeed();
        _farm.Tap(5, 3);
        Assert.Equal("No free field!", SceneObject.Find("saying")!.GetInChildren<Label>()!.Text);

        _farm.Host.Run(3);
        seed.view.controller.position = _farm.Pool.grid.tiles[5, 5].view.controller.position;
        _farm.Host.RunFrames();
        _farm.Tap(5, 5);
        Assert.True(seed.hasFlyingSeed);
        Assert.False(_farm.Pool.grid.tiles[5, 5].tile.data.isSelected);
        Assert.Equal(0, _farm.Pool.GetGroup(GameMatcher.UnidentifiedCrop).Count);
        Assert.Equal("No free field!", SceneObject.Find("saying")!.GetInChildren<Label>()!.Text);
    }

    /// <summary>
    /// The player often touches buildings while seeds fly past. A full farm has no space for a seed, so every tap is meant for the building.
    /// </summary>
    /// <param name="distance">The distance between the seed and the tapped point, in world units.</param>
    [Theory]
    [InlineData(0, false, InputType.FLOATING_OBJ)]
    [InlineData(0.5f, false, InputType.GRID_DRAGGING)]
    [InlineData(0, true, InputType.GRID_DRAGGING)]
    public void ASeedInFrontOfABuildingIsCaughtOnlyByAPreciseTap(float distance, bool isFarmFull, InputType expectedInputType)
    {
        BoardItems.Remove(_farm[5, 3]!);
        _farm.Host.RunFrames();
        _farm.AddBuilding("bakery", x: 5, y: 3);
        if (isFarmFull)
        {
            FillTiles();
        }

        var tappedPosition = _farm.Pool.grid.tiles[5, 3].view.controller.position;
        CreateFlyingSeed().view.controller.position = tappedPosition + new Vector3(distance, 0, 0);
        _farm.Host.RunFrames();
        _farm.Tap(5, 3);
        Assert.Equal(expectedInputType, _farm.GameModule.Get<InputController>()!.currentInputType);
    }

    [Fact]
    public void AQuickDragWithinOneFrameMovesTheRightPlant()
    {
        var plant = _farm.AddCrop("tomato", level: 2, x: 4, y: 4);
        _farm.AddCrop("tomato", level: 4, x: 5, y: 4);
        _farm.Host.Press(_farm.GetScreenPosition(4, 4));
        _farm.Host.Move(_farm.GetScreenPosition(5, 4));
        _farm.Host.Release(_farm.GetScreenPosition(6, 4));
        _farm.Host.Run(0.5);
        Assert.Equal(new IntVector2(6, 4), plant.gridElement.origin);
    }

    /// <summary>The harvester also collects from plants between two positions of a fast finger.</summary>
    [Fact]
    public void TheHarvesterCollectsFromItemsAlongItsPath()
    {
        var harvester = ShowHarvesterButton();
        _farm.AddCrop("tomato", level: 3, x: 4, y: 3, fruitAmount: 2);
        _farm.AddCrop("wheat", level: 3, x: 5, y: 2, fruitAmount: 1);
        _farm.AddCrop("wheat", level: 3, x: 6, y: 4, fruitAmount: 5);
        _farm.AddCrop("wheat", level: 3, x: 4, y: 6, fruitAmount: 3);
        _farm.Host.Press(harvester);
        _farm.Host.RunFrames();
        Assert.Equal(InputStatus.HARVESTER, _farm.Pool.inputStatus.status);

        // The finger passes (6, 4) on its way to (7, 6), but not (4, 6).
        foreach (var (x, y) in ((int, int)[])[(4, 3), (5, 2), (7, 6)])
        {
            _farm.Host.Move(_farm.GetScreenPosition(x, y));
            _farm.Host.RunFrames(2);
        }

        Assert.NotNull(SceneObject.Find("HarvestIndicator"));
        _farm.Host.Release(_farm.GetScreenPosition(7, 6));
        _farm.Host.RunFrames(2);
        Assert.Null(SceneObject.Find("HarvestIndicator"));
        Assert.Equal(2, ProductUtils.GetNumberOfProduct("tomato"));
        Assert.Equal(6, ProductUtils.GetNumberOfProduct("wheat"));
        Assert.Equal(InputStatus.GRID_SELECTING, _farm.Pool.inputStatus.status);
    }

    [Theory]
    [InlineData(1, "collectX1")]
    [InlineData(2, "collectX2")]
    [InlineData(4, "collectX4")]
    [InlineData(8, "collectX4")]
    public void TheDraggedHarvesterShowsItsMultiplier(int multiplier, string expectedSpriteName)
    {
        _farm.Player.permanentHarvestMultiplier = multiplier;
        _farm.Host.Press(ShowHarvesterButton());
        _farm.Host.Move(_farm.GetScreenPosition(3, 4));
        _farm.Host.RunFrames(2);
        var sprite = SceneObject.Find("HarvestIndicator")!.GetInChildren<SpriteRenderer>()!.Sprite;
        Assert.Equal(UtilVisualFactory.Instance.GetSprite(expectedSpriteName), sprite);
    }

    /// <summary>A tap on the harvester only shows how to use it.</summary>
    [Fact]
    public void TappingTheHarvesterHarvestsNothing()
    {
        var harvester = ShowHarvesterButton();
        for (var x = 4; x <= 6; x++)
        {
            _farm.AddCrop("tomato", level: 3, x, 4, fruitAmount: 2);
        }

        _farm.Host.Tap(harvester);
        _farm.Host.Run(0.5);
        Assert.NotNull(SceneObject.Find("HarvestIndicator"));

        _farm.Host.Run(1);
        Assert.Null(SceneObject.Find("HarvestIndicator"));
        Assert.Equal(0, ProductUtils.GetNumberOfProduct("tomato"));
    }

    /// <summary>The harvester's button is in the area in which a dragged item would scroll the farm.</summary>
    [Fact]
    public void HoldingTheHarvesterDoesNotScrollTheFarm()
    {
        var harvester = ShowHarvesterButton();
        _farm.Host.Press(harvester);
        _farm.Host.Run(1);

        // The finger moves up at the edge of the screen, and then to the farm.
        foreach (var position in (Vector2[])[new(980, 700), new(300, 1000)])
        {
            _farm.Host.Move(position);
            _farm.Host.Run(0.1);
        }

        Assert.Equal(0, CameraX, 0.02f);
    }

    /// <summary>The farm scrolls slowly, so that the player can harvest at the same time.</summary>
    [Fact]
    public void TheHarvesterScrollsTheFarmOnlyAtTheEdge()
    {
        _farm.BuyAllTiles();
        _farm.Host.Press(ShowHarvesterButton());
        _farm.Host.RunFrames(2);
        _farm.Host.Move(new Vector2(Screen.Width - 80, 1000));
        _farm.Host.Run(2);
        Assert.Equal(0, CameraX);

        _farm.Host.Move(new Vector2(Screen.Width - 20, 1000));
        _farm.Host.Run(1);
        Assert.InRange(CameraX, 1, 3);

        _farm.Host.Run(2);
        Assert.InRange(CameraX, 4, 6);
    }

    /// <summary>Scrolling there would move tiles on the other side out of view before they are harvested.</summary>
    [Fact]
    public void TheHarvesterDoesNotScrollToLandThatIsOnlyForSale()
    {
        UnlockLand();
        _farm.Host.Press(ShowHarvesterButton());
        _farm.Host.RunFrames(2);
        _farm.Host.Move(new Vector2(Screen.Width - 20, 1000));
        _farm.Host.Run(2);
        Assert.Equal(0, CameraX);
    }

    /// <summary>Offers all land in the middle row for sale.</summary>
    private void UnlockLand()
    {
        for (var x = 0; x < 11; x++)
        {
            _farm.Pool.grid.tiles[x, 3].tile.data.isUnlocked = true;
        }
    }

    /// <summary>Swipes horizontally over the background. Negative distances go to the left.</summary>
    private void Swipe(float distance)
    {
        var from = new Vector2(distance < 0 ? 1000 : 80, 1500);
        _farm.Host.Drag(from, from + new Vector2(distance, 0));
        _farm.Host.Run(0.5);
    }

    /// <summary>Plants a tomato on each bought tile that is free.</summary>
    private void FillTiles()
    {
        for (var x = 4; x <= 6; x++)
        {
            for (var y = 2; y <= 4; y++)
            {
                _ = _farm[x, y] ?? _farm.AddCrop("tomato", level: 1, x, y);
            }
        }
    }

    /// <summary>Creates a flying seed in the centre of the farm, in front of the tile (5, 3).</summary>
    private Nexo.Entities.Entity CreateFlyingSeed()
    {
        var seed = _farm.Pool.CreateEntity()
            .AddFlyingSeed(newDirectionRight: true, newRotationDirection: true)
            .AddPrefab("FlyingSeed")
            .AddPosition(Vector3.Zero)
            .AddScale(new Vector3(0.45f));
        _farm.Host.RunFrames(2);
        return seed;
    }

    /// <summary>Opens the HUD with the harvester's button, and returns the button's screen position.</summary>
    private Vector2 ShowHarvesterButton()
    {
        var menus = Main.GetInstance().menuManager;
        menus.PresentMenu(MenuType.InGame);
        _farm.Host.RunFrames(3);
        var button = Ui.Box("harvester", new BoxStyle("")).Size(160, 160).BottomRight(20, 20)
            .With<HarvesterButton>(static component => component.collectorImage = SceneObject.Create("tool"));
        button.Object.SetParent(menus.activeMenu!.Object);
        _farm.Host.RunFrames();
        return Camera.Main.WorldToScreen(Vector2.Transform(button.UiTransform.Area.Center, button.Object.WorldMatrix));
    }
}
