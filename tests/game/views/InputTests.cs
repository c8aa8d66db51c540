using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Views;

/// <summary>Tests touches of land, flying seeds and the harvester, and moving the camera.</summary>
public sealed class InputTests : IDisposable
{
    private readonly RunningFarm _farm = new(static config => config.grid.gridSize = new IntVector2(11, 7));

    public InputTests()
    {
        _farm.FinishLessons();
        _farm.Host.Run(0.5);
    }

    private static float CameraX => Camera.Main.Object.Position.X;

    public void Dispose() => _farm.Dispose();

    [Fact]
    public void LandIsOfferedAtTheFirstTapAndBoughtAtTheSecond()
    {
        _farm.Player.softCurrency = 100;
        var land = _farm.Pool.grid.tiles[5, 5].tile.data;

        // A touchscreen loses contact with a dry finger and detects the touch again.
        for (var i = 0; i < 2; i++)
        {
            _farm.Host.Press(_farm.PointOf(5, 5));
            _farm.Host.Run(i * 0.1);
            _farm.Host.Release(_farm.PointOf(5, 5));
        }

        _farm.Host.Run(0.1);
        Assert.Equal((true, false), (land.isSelected, land.isBought));
        _farm.Tap(5, 5);
        Assert.Equal((false, true, 0), (land.isSelected, land.isBought, _farm.Player.softCurrency));
    }

    /// <summary>The player must not buy land without seeing its price.</summary>
    [Fact]
    public void LandThatIsOfferedAtTheEdgeComesIntoView()
    {
        _farm.Player.softCurrency = 1_000_000;
        var land = _farm.Pool.grid.tiles[8, 5].tile.data;
        land.isUnlocked = true;
        Camera.Main.Object.Position = Camera.Main.Object.Position with { X = 0.4f };
        Assert.InRange(_farm.PointOf(8, 5).X, Screen.Width - 90, Screen.Width);
        _farm.Tap(8, 5);
        _farm.Host.Run(1);
        Assert.True(land.isSelected);
        Assert.True(_farm.PointOf(8, 5).X < Screen.Width - 100);
        _farm.Tap(8, 5);
        Assert.True(land.isBought);
    }

    [Fact]
    public void AnOfferEndsWhenSomethingElseIsTouched()
    {
        var land = _farm.Pool.grid.tiles[5, 5].tile.data;
        var harvester = StartHarvester();
        foreach (var touch in (Action[])[() => _farm.Tap(4, 5), () => _farm.Drag(5, 3, 5, 3), () => Pan(-200), () => _farm.Host.Tap(harvester)])
        {
            _farm.Tap(5, 5);
            Assert.True(land.isSelected);
            touch();
            Assert.False(land.isSelected);
        }
    }

    [Fact]
    public void ASwipeMovesTheViewWithTheFingerUpToTheEndOfTheFarmAndOffersNothing()
    {
        var from = _farm.PointOf(5, 5);
        _farm.Host.Press(from);
        _farm.Host.RunFrames(2);
        var grabbed = Camera.Main.ScreenToWorld(from);
        _farm.Host.Move(from + new Vector2(-100, 40));
        _farm.Host.RunFrames();
        Assert.Equal(grabbed.X, Camera.Main.ScreenToWorld(from + new Vector2(-100, 40)).X, 0.001f);

        _farm.Host.Release(from + new Vector2(-100, 40));
        _farm.Host.RunFrames(2);
        Pan(-900);
        Pan(-900);
        Assert.Equal(6, CameraX, 0.001f);
        Assert.DoesNotContain(_farm.Pool.GetGroup(GameMatcher.Tile).Entities, static tile => tile.tile.data.isSelected);
    }

    [Fact]
    public void TheViewGlidesOnAfterASwipe()
    {
        _farm.Host.Drag(_farm.PointOf(5, 5), _farm.PointOf(5, 5) - new Vector2(300, 0), 0.1);
        var x = CameraX;
        _farm.Host.Run(0.3);
        Assert.InRange(CameraX - x, 0.1f, 1.5f);
        x = CameraX;
        _farm.Host.Run(1);
        Assert.Equal(x, CameraX, 0.01f);
    }

    [Fact]
    public void TheWheelMovesTheViewAsFarAsThereIsLandToSee()
    {
        Turn(0, -2);
        Assert.Equal(0, CameraX, 0.01f);
        foreach (var land in _farm.Pool.grid.tiles)
        {
            land.tile.data.isUnlocked = true;
        }

        Turn(0, -2);
        Assert.Equal(3.2f, CameraX, 0.01f);
        Turn(-50, 0);
        Assert.Equal(-5.53f, CameraX, 0.01f);

        void Turn(float x, float y)
        {
            HostInput.Add(new InputEvent(InputKind.Wheel, Point: new Vector2(540, 960), Wheel: new Vector2(x, y)));
            _farm.Host.Run(1);
        }
    }

    [Fact]
    public void TheViewGoesOnlyToWhatIsOutOfSight()
    {
        var view = _farm.Module.Get<InputController>()!.cameraInputController;
        foreach (var (place, seen) in new[] { (3f, 0f), (-6f, -1.23f), (-5f, -1.23f), (50f, 6f) })
        {
            view.ScrollIntoView(new Vector3(place, 0, 0), width: 1);
            _farm.Host.Run(1);
            Assert.Equal(seen, CameraX, 0.01f);
        }
    }

    [Fact]
    public void WhatAWideWindowShowsBesideTheScreenIsTouchedUnlessAMenuLiesOverIt()
    {
        Drawing.SetWindow(new Rect(-1000, 0, 3080, 1920), 1);
        foreach (var y in (int[])[3, 4])
        {
            var land = _farm.Pool.grid.tiles[9, y].tile.data;
            land.isUnlocked = land.isBought = true;
        }

        _farm.Plant("tomato", 2, 9, 3);
        Assert.True(_farm.PointOf(9, 3).X > Screen.Width);
        var shade = Ui.Canvas("menu").Children(Ui.Box("shade", new BoxStyle("") { Color = Color.Black, CoversWindow = true }).Fill()).AddToScene();
        _farm.Host.RunFrames(2);
        _farm.Drag(9, 3, 9, 4);
        Assert.NotNull(_farm[9, 3]);

        shade.Destroy();
        _farm.Host.Run(1);
        _farm.Drag(9, 3, 9, 4);
        Assert.Null(_farm[9, 3]);
    }

    /// <summary>The camera does not move in this case, so only the movement of the finger shows that the player does not want to buy land.</summary>
    [Theory]
    [InlineData(30, 0)]
    [InlineData(0, 30)]
    [InlineData(400, 0)]
    public void AFarmThatAWideWindowShowsAsAWholeStaysUnderADragWhichBuysAndSelectsNothing(float x, float y)
    {
        Drawing.SetWindow(1280, 800);
        _farm.Host.Run(1);
        _farm.Player.softCurrency = 100;
        var land = _farm.Pool.grid.tiles[5, 5].tile.data;
        var (place, view) = (_farm.PointOf(5, 5), CameraX);
        _farm.Tap(5, 5);
        Assert.True(land.isSelected);
        for (var i = 0; i < 2; i++)
        {
            _farm.Host.Drag(place, place + new Vector2(x, y), 0.1);
            _farm.Host.Run(1);
            Assert.Equal((false, false, view), (land.isSelected, land.isBought, CameraX));
        }
    }

    [Fact]
    public void WhoeverTakesHoldOfOfferedLandToMoveTheViewBuysNothing()
    {
        _farm.Player.softCurrency = 100;
        _farm.Tap(5, 5);
        var place = _farm.PointOf(5, 5);
        _farm.Host.Drag(place, place + new Vector2(60, 0), 0.1);
        _farm.Host.Run(1);
        Assert.False(_farm.Pool.grid.tiles[5, 5].tile.data.isBought);
    }

    [Fact]
    public void WhoeverLooksAtFarLandStaysThereWhenTheBannerGoes()
    {
        Pan(-600);
        var place = CameraX;
        Assert.InRange(place, 2, 6);
        FarmCamera.ReserveBannerSpace(0.08f);
        _farm.Host.Run(1);
        Assert.Equal(place, CameraX, 0.3f);
    }

    [Fact]
    public void LandThatFitsOnlyAboveTheBannerIsInTheMiddleWhenItComes()
    {
        foreach (var land in _farm.Pool.grid.tiles)
        {
            land.tile.data.isBought = land.tile.position.x is >= 2 and <= 7;
        }

        Drawing.SetWindow(new Rect(20, 0, 1040, 1920), 1);
        _farm.Host.Run(1);
        FarmCamera.ReserveBannerSpace(0.1f);
        _farm.Host.Run(1);
        Assert.Equal(Screen.Width / 2f, (_farm.PointOf(2, 3).X + _farm.PointOf(7, 3).X) / 2, 1f);
    }

    [Fact]
    public void AnItemHeldAtTheEdgeScrollsTheFarmAsFarAsThereIsLand()
    {
        _farm.Hold(5, 3, 5, 3);
        _farm.Host.Move(new Vector2(1060, 900));
        _farm.Host.Run(1);
        Assert.Equal(0, CameraX, 0.001f);

        OpenLand();
        _farm.Host.Run(3);
        Assert.InRange(CameraX, 4, 6);
        Assert.True(_farm.PointOf(10, 3).X < Screen.Width - 100);
    }

    [Fact]
    public void ASeedIsCaughtAndGrowsOnAFreeField()
    {
        var seed = Seed();
        BoardItems.Remove(_farm[5, 3]!);
        _farm.Host.RunFrames();
        _farm.Host.Press(Camera.Main.WorldToScreen(Vector2.Zero));
        _farm.Host.RunFrames(2);
        var plant = Assert.Single(_farm.Pool.GetGroup(GameMatcher.UnidentifiedCrop).Entities);
        Assert.False(plant.view.controller.sceneObject.ActiveSelf);

        _farm.Host.Release(Camera.Main.WorldToScreen(Vector2.Zero));
        _farm.Host.Run(1);
        Assert.True(plant.view.controller.sceneObject.ActiveSelf);
        Assert.False(seed.IsEnabled);
    }

    [Fact]
    public void InFrontOfAPlantASeedIsCaughtByATapAndADragTakesThePlant()
    {
        var (seed, plant) = (Seed(), _farm[5, 3]);
        _farm.Drag(5, 3, 5, 2);
        Assert.Same(plant, _farm[5, 2]);
        Assert.True(seed.hasFlyingSeed);

        _farm.Drag(5, 2, 5, 3);
        _farm.Tap(5, 3);
        _farm.Host.Run(1);
        Assert.Single(_farm.Pool.GetGroup(GameMatcher.UnidentifiedCrop).Entities);
        Assert.False(seed.IsEnabled);
    }

    /// <summary>Two more quick taps would buy the land below the seed.</summary>
    [Fact]
    public void WhoeverJustMissesASeedBuysNoLand()
    {
        _farm.Player.softCurrency = 100;
        var land = _farm.Pool.grid.tiles[5, 5];
        var seed = Seed();
        seed.view.controller.position = land.view.controller.position + new Vector3(1.3f, 0, 0);
        _farm.Host.RunFrames();
        _farm.Tap(5, 5);
        _farm.Tap(5, 5);
        Assert.Equal((true, false), (seed.hasFlyingSeed, land.tile.data.isBought));
    }

    /// <summary>A seed is often faster than the finger, which then taps the land behind it.</summary>
    [Theory]
    [InlineData(0.8f, false)]
    [InlineData(0.1f, true)]
    public void WhoeverRunsAfterASeedBuysNoLand(float step, bool isBought)
    {
        _farm.Player.softCurrency = 100;
        var land = _farm.Pool.grid.tiles[5, 5];
        var place = land.view.controller.position;
        Seed().view.controller.position = place + new Vector3(3, 0, 0);
        _farm.Host.RunFrames();
        foreach (var x in new[] { 0, step, 0 })
        {
            _farm.Host.Tap(Camera.Main.WorldToScreen(new Vector2(place.X + x, place.Y)));
            _farm.Host.Run(0.2);
        }

        Assert.Equal(isBought, land.tile.data.isBought);
    }

    [Fact]
    public void ASeedThatComesByLeavesLandForSale()
    {
        _farm.Player.softCurrency = 100;
        var land = _farm.Pool.grid.tiles[5, 5];
        _farm.Tap(5, 5);
        Seed().view.controller.position = land.view.controller.position + new Vector3(1.3f, 0, 0);
        _farm.Host.RunFrames();
        _farm.Tap(5, 5);
        Assert.True(land.tile.data.isBought);
    }

    [Fact]
    public void ASeedFliesOnWhenThereIsNoRoomForItAndSaysSo()
    {
        SceneObject.Find("interface")!.Add(new FloatingTextManager { canvasTransform = SceneObject.Find("interface") });
        FillFields();

        // The message appears in front of a plant as well as over free land.
        var seed = Seed();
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

    /// <summary>The player touches buildings often, and a seed may fly past at any time.</summary>
    [Theory]
    [InlineData(0, false, InputType.FLOATING_OBJ)]
    [InlineData(0.5f, false, InputType.GRID_DRAGGING)]
    [InlineData(0, true, InputType.GRID_DRAGGING)]
    public void ASeedThatFliesBeforeABuildingIsCaughtOnlyOnPurpose(float distance, bool isFull, InputType meant)
    {
        BoardItems.Remove(_farm[5, 3]!);
        _farm.Host.RunFrames();
        _farm.Build("bakery", 5, 3);
        if (isFull)
        {
            FillFields();
        }

        Seed().view.controller.position = new Vector3(distance, 0, 0);
        _farm.Host.RunFrames();
        _farm.Tap(5, 3);
        Assert.Equal(meant, _farm.Module.Get<InputController>()!.currentInputType);
    }

    [Fact]
    public void AQuickDragOnASlowMachineMovesThePlantThatWasGrabbed()
    {
        var plant = _farm.Plant("tomato", 2, 4, 4);
        _farm.Plant("tomato", 4, 5, 4);
        _farm.Host.Press(_farm.PointOf(4, 4));
        _farm.Host.Move(_farm.PointOf(5, 4));
        _farm.Host.Release(_farm.PointOf(6, 4));
        _farm.Host.Run(0.5);
        Assert.Equal(new IntVector2(6, 4), plant.gridElement.origin);
    }

    /// <summary>This includes plants between two positions of a fast finger.</summary>
    [Fact]
    public void TheHarvesterTakesInWhatItPassesOver()
    {
        var harvester = StartHarvester();
        _farm.Plant("tomato", 3, 4, 3, fruit: 2);
        _farm.Plant("wheat", 3, 5, 2, fruit: 1);
        _farm.Plant("wheat", 3, 6, 4, fruit: 5);
        _farm.Plant("wheat", 3, 4, 6, fruit: 3);
        _farm.Host.Press(harvester);
        _farm.Host.RunFrames();
        Assert.Equal(InputStatus.HARVESTER, _farm.Pool.inputStatus.status);
        foreach (var (x, y) in ((int, int)[])[(4, 3), (5, 2), (7, 6)])
        {
            _farm.Host.Move(_farm.PointOf(x, y));
            _farm.Host.RunFrames(2);
        }

        Assert.NotNull(SceneObject.Find("HarvestIndicator"));
        _farm.Host.Release(_farm.PointOf(7, 6));
        _farm.Host.RunFrames(2);
        Assert.Null(SceneObject.Find("HarvestIndicator"));
        Assert.Equal((2, 6), (ProductUtils.GetNumberOfProduct("tomato"), ProductUtils.GetNumberOfProduct("wheat")));
        Assert.Equal(InputStatus.GRID_SELECTING, _farm.Pool.inputStatus.status);
    }

    [Theory]
    [InlineData(1, "collectX1")]
    [InlineData(2, "collectX2")]
    [InlineData(4, "collectX4")]
    [InlineData(8, "collectX4")]
    public void TheToolInTheHandShowsByHowMuchItMultiplies(int multiplier, string picture)
    {
        _farm.Player.permanentHarvestMultiplier = multiplier;
        _farm.Host.Press(StartHarvester());
        _farm.Host.Move(_farm.PointOf(3, 4));
        _farm.Host.RunFrames(2);
        Assert.Equal(UtilVisualFactory.Instance.GetSprite(picture), SceneObject.Find("HarvestIndicator")!.GetInChildren<SpriteRenderer>()!.Sprite);
    }

    /// <summary>A tap on the harvester only shows how to use it.</summary>
    [Fact]
    public void AMereTapOnTheHarvesterHarvestsNothing()
    {
        var harvester = StartHarvester();
        for (var x = 4; x <= 6; x++)
        {
            _farm.Plant("tomato", 3, x, 4, fruit: 2);
        }

        _farm.Host.Tap(harvester);
        _farm.Host.Run(0.5);
        Assert.NotNull(SceneObject.Find("HarvestIndicator"));
        _farm.Host.Run(1);
        Assert.Null(SceneObject.Find("HarvestIndicator"));
        Assert.Equal(0, ProductUtils.GetNumberOfProduct("tomato"));
    }

    /// <summary>The harvester's button is in the area in which a dragged item scrolls the farm.</summary>
    [Fact]
    public void WhoTakesTheHarvesterAndHesitatesFindsTheFarmWhereItWas()
    {
        var harvester = StartHarvester();
        _farm.Host.Press(harvester);
        _farm.Host.Run(1);
        foreach (var way in (Vector2[])[new(980, 700), new(300, 1000)])
        {
            _farm.Host.Move(way);
            _farm.Host.Run(0.1);
        }

        Assert.Equal(0, CameraX, 0.02f);
    }

    /// <summary>The farm scrolls slowly enough to harvest on the way.</summary>
    [Fact]
    public void TheHarvesterScrollsTheFarmOnlyAtTheVeryEdge()
    {
        _farm.BuyAllTiles();
        _farm.Host.Press(StartHarvester());
        _farm.Host.RunFrames(2);
        _farm.Host.Move(new Vector2(1000, 1000));
        _farm.Host.Run(2);
        Assert.Equal(0, CameraX);
        _farm.Host.Move(new Vector2(1060, 1000));
        _farm.Host.Run(1);
        Assert.InRange(CameraX, 1, 3);
        _farm.Host.Run(2);
        Assert.InRange(CameraX, 4, 6);
    }

    /// <summary>Otherwise, tiles on the other side would move out of view before they are harvested.</summary>
    [Fact]
    public void TheHarvesterDoesNotScrollToLandThatIsOnlyForSale()
    {
        OpenLand();
        _farm.Host.Press(StartHarvester());
        _farm.Host.RunFrames(2);
        _farm.Host.Move(new Vector2(1060, 1000));
        _farm.Host.Run(2);
        Assert.Equal(0, CameraX);
    }

    private void OpenLand()
    {
        for (var x = 0; x < 11; x++)
        {
            _farm.Pool.grid.tiles[x, 3].tile.data.isUnlocked = true;
        }
    }

    private void Pan(float way)
    {
        var from = new Vector2(way < 0 ? 1000 : 80, 1500);
        _farm.Host.Drag(from, from + new Vector2(way, 0));
        _farm.Host.Run(0.5);
    }

    private void FillFields()
    {
        for (var x = 4; x <= 6; x++)
        {
            for (var y = 2; y <= 4; y++)
            {
                _ = _farm[x, y] ?? _farm.Plant("tomato", 1, x, y);
            }
        }
    }

    private Nexo.Entities.Entity Seed()
    {
        var seed = _farm.Pool.CreateEntity().AddFlyingSeed(true, true).AddPrefab("FlyingSeed").AddPosition(Vector3.Zero).AddScale(new Vector3(0.45f));
        _farm.Host.RunFrames(2);
        return seed;
    }

    /// <summary>Opens the HUD with the harvester's button, and returns the button's screen position.</summary>
    private Vector2 StartHarvester()
    {
        var menus = Main.GetInstance().menuManager;
        menus.PresentMenu(MenuType.InGame);
        _farm.Host.RunFrames(3);
        var tool = Ui.Box("harvester", new BoxStyle("")).Size(160, 160).BottomRight(20, 20).With<HarvesterButton>(static button => button.collectorImage = SceneObject.Create("tool"));
        tool.Object.SetParent(menus.activeMenu!.Object);
        _farm.Host.RunFrames();
        return Camera.Main.WorldToScreen(Vector2.Transform(tool.Rectangle.Area.Center, tool.Object.WorldMatrix));
    }
}
