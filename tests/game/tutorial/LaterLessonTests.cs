using System.Numerics;
using Game.Tests.Menus;
using MenuSystem;
using Nexo;
using Nexo.Entities;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Tutorial;

/// <summary>Tests lessons that appear during the game and depend on the current state of the farm.</summary>
public sealed class LaterLessonTests : IDisposable
{
    private const int LandPrice = 50;
    private const string LandLesson = "Land1";
    private const string StorageLesson = "Storage1";
    private const string SpaceLesson = "BakeryRoom1";
    private const string MergeBuildingsLesson = "Building2";
    private const string UnidentifiedCropLesson = "Unknown1";
    private readonly HeadlessGame _game = new();
    private readonly TutorialPlayer _tutorialPlayer;

    public LaterLessonTests()
    {
        _tutorialPlayer = new TutorialPlayer(_game);
        _game.Player.xpLevel = _game.Config.buildings["bakery"].unlockLevel;
    }

    private static string? CurrentLessonId => TutorialPlayer.CurrentLesson?.id;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheLessonAboutLandDoesNotAppearWithoutEnoughGold()
    {
        _game.Player.softCurrency = LandPrice;
        StartLessons(LandLesson);

        // The lesson would appear after a minute, but an open menu delays it.
        _game.Menus.PresentMenu(MenuType.Storage);
        _game.Host.Run(65);
        _game.Player.softCurrency = LandPrice - 1;
        _game.Menus.Pop();
        _game.Host.Run(3);
        Assert.Null(CurrentLessonId);

        _game.Player.softCurrency = LandPrice;
        _game.Host.Run(3);
        Assert.Equal(LandLesson, CurrentLessonId);
    }

    /// <summary>The player may do anything between the selection of a lesson and its start.</summary>
    [Fact]
    public void ConditionsAreCheckedAgainWhenALessonStarts()
    {
        _game.Player.softCurrency = LandPrice;
        StartLessons(LandLesson);
        _game.RunUntil(static () => Main.tutorialController!.activeTutorial != null, 70);
        _game.Player.softCurrency = LandPrice - 1;
        _game.Host.Run(3);
        Assert.Null(CurrentLessonId);
        Assert.Null(Main.tutorialController!.activeTutorial);
        Assert.False(Main.GetInstance().inputDisabler!.ActiveSelf);
    }

    /// <summary>The player's next tap would close the lesson before they have read it.</summary>
    /// <param name="tapCount">The number of taps, one per second. They last longer than the usual delay of the lesson.</param>
    [Theory]
    [InlineData(LandLesson, 70)]
    [InlineData(SpaceLesson, 5)]
    public void ALessonDoesNotInterruptABusyPlayer(string lesson, int tapCount)
    {
        _game.Player.softCurrency = LandPrice;
        AddOrder("bread");
        StartLessons(lesson);
        var meadow = _game.GetScreenPosition(_game.CenterColumn + 4, 0);
        for (var i = 0; i < tapCount; i++)
        {
            _game.Host.Tap(meadow);
            _game.Host.Run(1);
            Assert.Null(Main.tutorialController!.activeTutorial);
        }

        _game.Host.Run(4);
        Assert.Equal(lesson, CurrentLessonId);
    }

    [Fact]
    public void TheLessonAboutBuyingABakeryIsSkippedIfThePlayerHasOne()
    {
        _game.AddBuilding("bakery", x: 5, y: 2).building.data.isUnderConstruction = true;
        AddOrder("bread");
        StartLessons(Lessons.Bakery, SpaceLesson);
        _game.Host.Run(5);
        Assert.Null(CurrentLessonId);
        Assert.True(Lessons.IsDone(Lessons.Bakery));
    }

    /// <summary>
    /// The lesson says "Tap a field", and nobody should have to do that twice, whichever field they choose. A double-click selects the field
    /// as well, but does not buy it.
    /// </summary>
    [Theory]
    [InlineData(true, 1)]
    [InlineData(true, 2)]
    [InlineData(false, 1)]
    public void ATapDuringTheLessonAboutLandSelectsATile(bool isHighlighted, int tapCount)
    {
        _game.Player.softCurrency = LandPrice;
        StartLessonAndWait(LandLesson);

        _game.Host.Run(1);
        var highlightCenter = (new Vector2(Screen.Width, Screen.Height) / 2) + TutorialPlayer.CurrentLesson!.highlightRects![^1].Center;
        var otherTileCenter = _game.GetScreenPosition(_game.CenterColumn - 2, _game.Config.grid.gridSize.y / 2);
        for (var i = 0; i < tapCount; i++)
        {
            _game.Host.Tap(isHighlighted ? highlightCenter : otherTileCenter);
            _game.Host.Run(0.1);
        }

        _game.Host.Run(0.5);
        Assert.Single(
            _game.Pool.GetGroup(GameMatcher.Tile).Entities,
            static tile => tile.tile.data is { isSelected: true, isUnlocked: true, isBought: false });
        Assert.Null(CurrentLessonId);
    }

    /// <summary>The player only wants to close the lesson, which has appeared while they were reading the price of a tile.</summary>
    [Fact]
    public void ADoubleClickThatClosesALessonDoesNotBuyLand()
    {
        _game.Player.softCurrency = LandPrice;

        // The lesson's speech bubble covers lower tiles.
        var land = _game.Pool.GetGroup(GameMatcher.Tile).Entities.Select(static entity => entity.tile)
            .Where(static tile => tile.data is { isUnlocked: true, isBought: false }).MaxBy(static tile => tile.position.y)!;
        _game.Tap(land.position.x, land.position.y);
        StartLessonAndWait(StorageLesson);

        _game.Host.Run(1);
        for (var i = 0; i < 2; i++)
        {
            _game.Tap(land.position.x, land.position.y);
            _game.Host.Run(0.1);
        }

        Assert.Null(CurrentLessonId);
        Assert.False(land.data.isBought);

        // The player still sees which tile they have clicked.
        Assert.True(land.data.isSelected);
    }

    /// <summary>The tap also closes the lesson, unless the lesson has only just appeared.</summary>
    [Fact]
    public void ThePlayerCanUseButtonsDuringALesson()
    {
        _game.Player.softCurrency = LandPrice;
        StartLessonAndWait(LandLesson);

        foreach (var (secondsBeforeTap, expectedLesson) in new[] { (0.1, LandLesson), (1, null) })
        {
            _game.Host.Run(secondsBeforeTap);
            _game.Host.Tap(UiUtils.uiContext.GetValue<SceneObject>("tutorialref.storageButton")!);
            _game.Host.Run(1);
            Assert.Equal(MenuType.Storage, _game.ActiveMenu);

            _game.Menus.Pop();
            _game.Host.Run(1);
            Assert.Equal(expectedLesson, CurrentLessonId);
        }
    }

    [Fact]
    public void AKeyThatClosesALessonDoesNothingElse()
    {
        _game.Player.softCurrency = LandPrice;
        StartLessonAndWait(LandLesson);

        // If the player closes a menu that covers the lesson, and presses the key twice, they have not read the lesson yet.
        _game.ShowMenu(MenuType.Shop);
        (string? Lesson, MenuType Menu)[] expectedAfterEachPress =
        [
            (LandLesson, MenuType.InGame), (LandLesson, MenuType.InGame), (null, MenuType.InGame), (null, MenuType.Settings),
        ];
        foreach (var (lesson, menu) in expectedAfterEachPress)
        {
            _game.Host.Run(0.4);
            _game.Host.PressKeys(Key.Escape);
            Assert.Equal(lesson, CurrentLessonId);
            Assert.Equal(menu, _game.ActiveMenu);
        }
    }

    [Theory]
    [InlineData(0.1)]
    [InlineData(1)]
    public void TappingACustomerOpensTheOrderDuringALesson(double secondsBeforeTap)
    {
        _game.Player.softCurrency = LandPrice;
        StartLessonAndWait(LandLesson);

        _game.Host.Run(secondsBeforeTap);
        var hud = _game.GetMenu<InGameMenu>();
        _game.Host.Tap(hud.OrderScrollRect.GetCurrentListItems()[0].Object);
        _game.Host.Run(1);
        Assert.True(hud.IsOrderTooltipOpen);
    }

    [Fact]
    public void TheSickleHarvestsDuringALesson()
    {
        _game.Player.softCurrency = LandPrice;
        StartLessonAndWait(LandLesson);

        var plant = _game.Pool.GetGroup(GameMatcher.Crop).Entities.First(static crop => crop.crop.data.level > 1);
        plant.crop.data.fruitAmount = 7;
        var cell = plant.gridElement.origin;
        _game.DragSickleTo(cell.x, cell.y);
        _game.Host.RunFrames(3);
        Assert.Equal(0, plant.crop.data.fruitAmount);
    }

    [Fact]
    public void ALessonScrollsToABakeryOutsideTheView()
    {
        _game.BuyAllTiles();
        var cell = new IntVector2(_game.CenterColumn + 8, 2);
        _game.AddBuilding("bakery", cell.x, cell.y).building.data.isUnderConstruction = false;
        StartLessonAndWait("Building1");

        _game.Host.Run(0.5);
        var point = _game.GetScreenPosition(cell.x, cell.y);
        Assert.InRange(point.X, 0, Screen.Width);
        Assert.Empty(EventSystem.RaycastAll(point));
    }

    /// <summary>The farm must not move while the player is touching it.</summary>
    [Fact]
    public void ALessonDoesNotScrollIfItsBuildingIsVisible()
    {
        Rendering.SetWindow(820, 1000);
        _game.BuyAllTiles();
        _game.AddBuilding("bakery", _game.CenterColumn - 4, 2).building.data.isUnderConstruction = false;
        _game.Host.Run(1);
        var initialPosition = Camera.Main.Object.Position;
        StartLessonAndWait("Building1");
        Assert.Equal(initialPosition, Camera.Main.Object.Position);
    }

    /// <summary>
    /// In a wide window, the UI element may be outside the portrait screen. The highlight follows it when the window is resized.
    /// </summary>
    [Theory]
    [InlineData(1920, 1080, 1400, 900)]
    [InlineData(600, 1000, 1920, 1080)]
    public void ALessonHighlightsAnElementAtEveryWindowSize(int width, int height, int laterWidth, int laterHeight)
    {
        var button = UiUtils.uiContext.GetValue<SceneObject>("tutorialref.storageButton")!.Get<UiTransform>()!;
        Rendering.SetWindow(width, height);
        StartLessonAndWait(StorageLesson, timeoutSeconds: 400);

        _game.Host.Run(1);
        Assert.True(IsHighlighted(button));

        Rendering.SetWindow(laterWidth, laterHeight);
        _game.Host.Run(2);
        Assert.True(IsHighlighted(button));
    }

    [Theory]
    [InlineData("Merge1", 1280, 800)]
    [InlineData("Building1", 1280, 800)]
    [InlineData("Animal1", 1280, 800)]
    [InlineData(MergeBuildingsLesson, 1280, 800)]
    [InlineData(MergeBuildingsLesson, 540, 960)]
    public void TheGuideDoesNotCoverHighlightedAreas(string lesson, int width, int height)
    {
        Rendering.SetWindow(width, height);
        _game.BuyAllTiles();
        AddPenOrBuilding("bakery", new IntVector2(_game.CenterColumn - 2, 4));
        AddPenOrBuilding("bakery", new IntVector2(_game.CenterColumn + 1, 4));
        AddPenOrBuilding("chicken", new IntVector2(_game.CenterColumn + 1, 2));
        StartLessonAndWait(lesson);

        _game.Host.Run(1);

        // Highlighted areas are relative to the centre of the screen.
        var middle = new Vector2(Screen.Width, Screen.Height) / 2;
        foreach (var element in new[] { "bubble", "ui/guide" }.Select(static name => SceneObject.Find(name)!.Get<UiTransform>()!))
        {
            var area = element.ToScreen(element.Area);

            // The guide's image is mirrored if she looks to the left, so its width may be negative.
            area = new Rect(MathF.Min(area.X, area.Right) - middle.X, area.Y - middle.Y, MathF.Abs(area.Width), area.Height);
            Assert.All(
                TutorialPlayer.CurrentLesson!.highlightRects!,
                highlight => Assert.True(area.Intersect(highlight) is { Width: 0 } or { Height: 0 }));
        }
    }

    /// <param name="elementName">The name of the UI element that is touched in its centre, with a plant behind it.</param>
    /// <param name="dragDistance">How far the finger moves down after the touch, in pixels.</param>
    [Theory]
    [InlineData("bubble", 0)]
    [InlineData("bubble", 300)]
    [InlineData("ui/guide", 0)]
    [InlineData("ui/guide", 300)]
    public void TouchingTheGuideDoesNotAffectPlantsBehindHer(string elementName, float dragDistance)
    {
        Rendering.SetWindow(1280, 800);
        _game.BuyAllTiles();
        AddPenOrBuilding("bakery", new IntVector2(_game.CenterColumn - 2, 4));
        AddPenOrBuilding("bakery", new IntVector2(_game.CenterColumn + 1, 4));
        StartLessonAndWait(MergeBuildingsLesson);

        _game.Host.Run(1);
        var element = SceneObject.Find(elementName)!.Get<UiTransform>()!;
        var point = element.ToScreen(element.Area).Center;
        var cell = InputUtils.GetTile(new Vector3(Camera.Main.ScreenToWorld(point), 0))!.tile.position;
        var plant = _game[cell.x, cell.y] ?? _game.AddCrop("tomato", level: 2, cell.x, cell.y);
        _game.Host.RunFrames(2);
        _game.Host.Drag(point, point - new Vector2(0, dragDistance));
        _game.Host.Run(1);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
        Assert.Equal(cell, plant.gridElement.origin);
        Assert.Null(CurrentLessonId);
    }

    /// <summary>
    /// If the player scrolls away during a highlight, the camera does not jump back to the bakery, and the screen does not stay dimmed.
    /// </summary>
    [Fact]
    public void HighlightsFollowTheFarmWhenThePlayerScrolls()
    {
        _game.BuyAllTiles();
        var cell = new IntVector2(_game.CenterColumn - 2, 4);
        AddPenOrBuilding("bakery", cell);
        StartLessonAndWait("Building1");

        TurnWheel(1);
        Assert.True(IsHighlighted(_game.GetScreenPosition(cell.x, cell.y)));

        TurnWheel(-8);
        Assert.True(_game.GetScreenPosition(cell.x, cell.y).X < 0);
        Assert.Null(TutorialPlayer.CurrentLesson!.highlightRects);
        Assert.False(TutorialPlayer.CurrentLesson.showAnimation);
        Assert.Equal(0, SceneObject.Find("TutorialPanel")!.Get<Image>()!.Color.A);

        TurnWheel(8);
        Assert.True(IsHighlighted(_game.GetScreenPosition(cell.x, cell.y)));

        void TurnWheel(float notches)
        {
            HostInput.Add(new InputEvent(InputKind.Wheel, Point: new Vector2(1050, 960), Wheel: new Vector2(0, notches)));
            _game.Host.Run(2);
        }
    }

    /// <summary>A window of a different shape may show another part of the farm.</summary>
    [Fact]
    public void ALessonHighlightsABakeryAfterTheWindowIsResized()
    {
        _game.BuyAllTiles();
        var cell = new IntVector2(_game.CenterColumn + 8, 2);
        _game.AddBuilding("bakery", cell.x, cell.y).building.data.isUnderConstruction = false;
        StartLessonAndWait("Building1");

        foreach (var (width, height) in new[] { (1920, 1080), (600, 1000) })
        {
            Rendering.SetWindow(width, height);
            _game.Host.Run(2);
            Assert.True(IsHighlighted(_game.GetScreenPosition(cell.x, cell.y)));
        }
    }

    /// <summary>When the banner disappears, the farm fills its space, so everything on the farm moves.</summary>
    [Fact]
    public void ALessonHighlightsABakeryAfterTheBannerDisappears()
    {
        _game.BuyAllTiles();
        var cell = new IntVector2(_game.CenterColumn + 8, 2);
        _game.AddBuilding("bakery", cell.x, cell.y).building.data.isUnderConstruction = false;
        StartLessonAndWait("Building1");

        GameServices.GetAdManager().HideBanner();
        _game.Host.Run(2);
        Assert.True(IsHighlighted(_game.GetScreenPosition(cell.x, cell.y)));
    }

    /// <summary>
    /// Only the lesson explains how to collect bread and eggs, so a player who has started to bake without help still needs it.
    /// </summary>
    [Theory]
    [InlineData("Building1", "bread")]
    [InlineData("Animal1", "egg")]
    public void TheLessonAboutCollectingAppearsUntilAProductWasCollected(string lesson, string product)
    {
        _game.BuyAllTiles();
        var bakery = _game.AddBuilding("bakery", _game.CenterColumn - 4, 2).building.data;
        bakery.activeRecipe = _game.Config.buildings["bakery"].recipes[0, 0];
        bakery.isUnderConstruction = false;
        bakery.activeAmount = 5;
        var pen = _game.AddAnimalPen("chicken", _game.CenterColumn + 4, 2).animal.data;
        pen.isUnderConstruction = false;
        pen.isActive = true;
        StartLessonAndWait(lesson);

        ProductUtils.AddProduct(product, 1);
        StartLessons(lesson);
        _game.Host.Run(3);
        Assert.True(Lessons.IsDone(lesson));
    }

    /// <summary>A bakery that is working cannot merge, and a pen that was fed would lose its food.</summary>
    [Theory]
    [InlineData("bakery", 1280, 800)]
    [InlineData("chicken", 540, 960)]
    [InlineData("bakery", 2560, 1080)]
    public void TheLessonAboutMergingShowsTwoIdleBuildings(string id, int width, int height)
    {
        Rendering.SetWindow(width, height);
        _game.BuyAllTiles();
        StartLessons(MergeBuildingsLesson, UnidentifiedCropLesson);

        // The pause between lessons ends after a minute, but neither lesson can start yet.
        Assert.Null(_tutorialPlayer.WaitForLesson(timeoutSeconds: 65));

        var firstCell = new IntVector2(_game.CenterColumn - 2, 0);
        var secondCell = new IntVector2(_game.CenterColumn + 1, 5);
        var building = AddPenOrBuilding(id, firstCell);
        AddPenOrBuilding(id, secondCell);
        SetWorking(building, isWorking: true);
        Assert.Null(_tutorialPlayer.WaitForLesson(timeoutSeconds: 3));

        SetWorking(building, isWorking: false);
        Assert.Equal(MergeBuildingsLesson, _tutorialPlayer.WaitForLesson(timeoutSeconds: 3)?.id);
        _game.Host.Run(1);
        foreach (var cell in new[] { firstCell, secondCell })
        {
            var position = _game.GetScreenPosition(cell.x, cell.y);
            Assert.True(IsHighlighted(position));

            // No UI element covers the building.
            Assert.Empty(EventSystem.RaycastAll(position));
        }

        _game.Drag((firstCell.x, firstCell.y), (secondCell.x, secondCell.y));
        _game.Host.Run(2);

        var discoveredLevel = id == "bakery" ? BuildingUtils.GetDiscoveredLevel(id) : AnimalUtils.GetDiscoveredLevel(id);
        Assert.Equal(2, discoveredLevel);
        Assert.True(Lessons.IsDone(MergeBuildingsLesson));
    }

    /// <summary>A busy player may have closed the only explanation without reading it.</summary>
    [Theory]
    [InlineData("Building1")]
    [InlineData("Animal1")]
    [InlineData(MergeBuildingsLesson)]
    public void ImportantLessonsAreRepeatedAtEachStartUntilTheyAreCompleted(string lesson)
    {
        _game.BuyAllTiles();
        AddPenOrBuilding("bakery", new IntVector2(_game.CenterColumn - 2, 0));
        AddPenOrBuilding("bakery", new IntVector2(_game.CenterColumn + 1, 5));
        AddPenOrBuilding("chicken", new IntVector2(_game.CenterColumn - 2, 5));
        StartLessonAndWait(lesson);

        _game.Host.Run(1);

        // The player closes the lesson without doing what it explains.
        _game.Host.Tap(_game.GetScreenPosition(_game.CenterColumn + 4, 0));
        Assert.Null(_tutorialPlayer.WaitForLesson(timeoutSeconds: 100));

        RestartTutorial();
        Assert.Equal(lesson, _tutorialPlayer.WaitForLesson(timeoutSeconds: 70)?.id);
    }

    /// <summary>A narrow window shows only one of the buildings, and a hand that starts outside it would explain nothing.</summary>
    [Fact]
    public void NothingIsHighlightedIfTheWindowDoesNotShowBothBuildings()
    {
        Rendering.SetWindow(1280, 800);
        _game.BuyAllTiles();
        AddPenOrBuilding("bakery", new IntVector2(_game.CenterColumn - 2, 0));
        AddPenOrBuilding("bakery", new IntVector2(_game.CenterColumn + 4, 0));
        StartLessonAndWait(MergeBuildingsLesson);

        _game.Host.Run(1);
        Assert.Equal(2, TutorialPlayer.CurrentLesson!.highlightRects?.Length);
        Rendering.SetWindow(540, 960);
        _game.Host.Run(2);
        Assert.Null(TutorialPlayer.CurrentLesson.highlightRects);
        Assert.False(TutorialPlayer.CurrentLesson.showAnimation);
        Assert.Equal(0, SceneObject.Find("TutorialPanel")!.Get<Image>()!.Color.A);
    }

    /// <summary>The player's finger was already moving to the bakery when the lesson appeared.</summary>
    [Fact]
    public void ABakeryThatHasStartedWorkIsNoLongerHighlighted()
    {
        _game.BuyAllTiles();
        var cell = new IntVector2(_game.CenterColumn - 2, 0);
        var bakery = AddPenOrBuilding("bakery", cell);
        AddPenOrBuilding("bakery", new IntVector2(_game.CenterColumn + 1, 5));
        StartLessonAndWait(MergeBuildingsLesson);

        _game.Tap(cell.x, cell.y);
        _game.Host.Run(1);
        SetWorking(bakery, isWorking: true);
        _game.Menus.Pop();
        _game.Host.Run(1);
        Assert.Equal(MergeBuildingsLesson, CurrentLessonId);
        Assert.False(IsHighlighted(_game.GetScreenPosition(cell.x, cell.y)));
    }

    [Fact]
    public void MergingPensCompletesTheLessonAboutMergingBuildings()
    {
        AnimalUtils.SetDiscoveredLevel("cow", 2);
        StartLessons(MergeBuildingsLesson);
        _game.Host.Run(3);
        Assert.True(Lessons.IsDone(MergeBuildingsLesson));
    }

    [Fact]
    public void FurtherOrdersForBreadDoNotCloseTheShop()
    {
        AddOrder("bread");
        StartLessons(Lessons.Bakery);
        _game.Host.Run(3);
        _game.Menus.PresentMenu(MenuType.Shop);
        _game.Host.Run(1);

        // Every order for bread calls this method, but only the first one may close the menus.
        OrderBalance.GetRequirementItemAmount("bread");
        Assert.Equal(MenuType.Shop, _game.ActiveMenu);
    }

    /// <summary>
    /// A bakery needs a square of four free tiles. A plant in the middle of the nine tiles of a small farm leaves no such square.
    /// </summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1280, 800)]
    [InlineData(2560, 1080)]
    public void ALessonMakesSpaceBeforeThePlayerBuysABakery(int width, int height)
    {
        Rendering.SetWindow(width, height);
        AddOrder("pizza");

        // The player looks at the meadow if the window allows it.
        _game.Host.Drag(new Vector2(1000, 700), new Vector2(60, 700));
        _game.Host.Run(1);
        StartLessons(Lessons.Bakery, SpaceLesson);
        Assert.Equal(SpaceLesson, _tutorialPlayer.WaitForLesson()?.id);
        Assert.All(
            [TutorialPlayer.CurrentLesson!.animationPosition, TutorialPlayer.CurrentLesson.endAnimationPosition],
            static handPosition => Assert.InRange(handPosition.X + (Screen.Width / 2f), Rendering.Window.X, Rendering.Window.Right));
        _tutorialPlayer.CompleteLesson(TutorialPlayer.CurrentLesson!);
        Assert.Equal(Lessons.Bakery, _tutorialPlayer.WaitForLesson()?.id);

        _tutorialPlayer.CompleteLesson(TutorialPlayer.CurrentLesson!);
        Assert.Equal(MenuType.Shop, _game.ActiveMenu);
        Assert.True(GridUtils.HasSpace(_game.Pool.gridEntity!, new IntVector2(2, 2)));
    }

    private static bool IsHighlighted(UiTransform part) =>
        IsHighlighted(Camera.Main.WorldToScreen(Vector2.Transform(part.Area.Center, part.Object.WorldMatrix)));

    private static bool IsHighlighted(Vector2 point) =>
        SceneObject.Find("TutorialPanel")!.Get<TutorialPanel>()!.IsHighlighted((int)point.X, (int)point.Y);

    private static void SetWorking(Entity item, bool isWorking)
    {
        if (item.hasBuilding)
        {
            item.building.data.activeRecipe = isWorking ? BuildingUtils.GetBuildingConfig(item.building.data.id).recipes[0, 0] : null;
        }
        else
        {
            item.animal.data.isActive = isWorking;
        }
    }

    private Entity AddPenOrBuilding(string id, IntVector2 cell) =>
        _game.Config.animals.ContainsKey(id) ? _game.AddAnimalPen(id, cell.x, cell.y) : _game.AddBuilding(id, cell.x, cell.y);

    private void AddOrder(string product) =>
        _game.Player.orders.activeOrders.Add(
            new OrderData { id = 99, requirements = new() { [product] = 1 }, rewardGold = 20, rewardXp = 9 });

    /// <summary>Starts the given lessons as if the player had completed all others.</summary>
    private void StartLessons(params string[] lessons)
    {
        if (lessons.Contains(LandLesson))
        {
            _game.PlantAllButTwoTiles();
        }

        Array.ForEach(_game.Config.tutorials!, lesson => lesson.isCompleted = !lessons.Contains(lesson.id));
        PlayerUtils.Save();
        RestartTutorial();
    }

    /// <summary>Continues with the lessons that the player has not completed, as each start of the game does.</summary>
    private void RestartTutorial()
    {
        ConfigUtils.InitTutorialData();
        Main.tutorialController = new TutorialController(_game.Config.tutorials!) { isEnabled = true };
    }

    /// <summary>Starts a lesson as if the player had completed all others, and waits until it appears.</summary>
    private void StartLessonAndWait(string lesson, double timeoutSeconds = 70)
    {
        StartLessons(lesson);
        Assert.Equal(lesson, _tutorialPlayer.WaitForLesson(timeoutSeconds)?.id);
    }
}
