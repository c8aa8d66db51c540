/*
 * Drives a headless game through the first lessons and checks the state they leave behind: crops,
 * gold, saved progress, open orders and what is on screen. Each test starts its own HeadlessGame
 * with the tutorial. Tests that play lessons wrap it in a TutorialPlayer, use
 * CompleteLessonsBefore to play up to the lesson of interest, then wait for that lesson and
 * disturb it or complete it. Time, PlayerUtils, Camera.Main and TutorialPlayer.CurrentLesson are
 * static, so a game must exist before a test reads them. Positions come in two systems, screen
 * coordinates and offsets from the screen's centre, and ScreenCenter converts between them.
 */
using System.Numerics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Tutorial;

/// <summary>Tests the shipped tutorial with a new player, from the first frame to the end of the first lessons.</summary>
public sealed class FirstStepsTests
{
    /// <summary>
    /// The order matters. CompleteLessonsBefore uses the index of a lesson as the number of lessons
    /// to play first, so "Order1" at index 2 means that Harvest1 and Merge1 are completed.
    /// InterruptionCases and the expected results also rely on Goodbye1 being last.
    /// </summary>
    private static readonly string[] FirstLessons = ["Harvest1", "Merge1", "Order1", "Order2", "Plant1", "Goodbye1"];

    /// <summary>
    /// Half of the 1080 × 1920 units of the screen. Add it to a lesson's position to get a point
    /// that can be touched, or subtract it to compare a screen point with a highlighted area. Tests
    /// use it after resizing the window too, so it relies on the screen keeping these units at any
    /// window size.
    /// </summary>
    private static readonly Vector2 ScreenCenter = new(540, 960);

    [Fact]
    public void FollowingTheHandCompletesTheTutorial()
    {
        using var game = new HeadlessGame(hasTutorial: true);
        Assert.Equal(FirstLessons, new TutorialPlayer(game).CompleteLessons());
        Assert.Empty(game.Errors);
        Assert.True(Lessons.IsDone(Lessons.Seed));

        // Following the hand takes less than a minute.
        Assert.InRange(Time.RealTime, 0, 60);
    }

    [Fact]
    public void TheKeyboardPressesTheButtonThatALessonHighlights()
    {
        using var game = new HeadlessGame(hasTutorial: true);
        var tutorialPlayer = new TutorialPlayer(game);
        CompleteLessonsBefore("Order1", tutorialPlayer);
        // Counted before the three lessons, so that the check at the end covers them together:
        // exactly one crop may be added.
        var plantCount = game.Pool.GetGroup(GameMatcher.Crop).Count;
        foreach (var lesson in new[] { "Order1", "Order2", "Plant1" })
        {
            Assert.Equal(lesson, tutorialPlayer.WaitForLesson()?.id);
            // Tab moves the focus and Enter presses the focused button. No position is given, so
            // the next lesson in the list is reached only if the focus lands on the button that
            // the current lesson wants.
            game.Host.PressKeys(Key.Tab, Key.Enter);
        }

        Assert.Equal("Goodbye1", tutorialPlayer.WaitForLesson()?.id);
        Assert.Equal(plantCount + 1, game.Pool.GetGroup(GameMatcher.Crop).Count);
    }

    [Fact]
    public void TheBannerAppearsAfterTheLastLesson()
    {
        using var game = new HeadlessGame(hasTutorial: true, hasAds: true);
        var tutorialPlayer = new TutorialPlayer(game);
        CompleteLessonsBefore("Goodbye1", tutorialPlayer);
        Assert.Equal("Goodbye1", tutorialPlayer.WaitForLesson()?.id);

        // The lesson stays open during these two seconds, which shows that the banner waits for
        // its completion and not just for its appearance.
        game.Host.Run(2);
        Assert.Equal(0, GameServices.GetAdManager().BannerHeight);
        tutorialPlayer.CompleteLessons(maxCount: 1);
        game.Host.Run(1);
        Assert.True(GameServices.GetAdManager().BannerHeight > 0);
    }

    [Fact]
    public void TheLastLessonDoesNotInterruptBuyingSeeds()
    {
        using var game = new HeadlessGame(hasTutorial: true);
        var tutorialPlayer = new TutorialPlayer(game);
        CompleteLessonsBefore("Goodbye1", tutorialPlayer);

        // The last lesson is about to appear, but the player continues to buy seeds.
        game.Host.Run(0.6);
        // The first item of the catalogue, which the loop taps, must be the tomato seed for this
        // price to match.
        var seedPrice = CropUtils.GetCropConfig("tomato").purchaseCost[0];
        var goldBefore = PlayerUtils.game.player.softCurrency;
        for (var boughtSeedCount = 1; boughtSeedCount <= 3; boughtSeedCount++)
        {
            game.Host.Tap(((InGameMenu)game.Menus.activeMenu!).CatalogueScrollRect.GetCurrentListItems()[0].Object);
            game.Host.Run(1);
            // Checked after every tap, so a single tap that the lesson swallows is noticed. At a
            // price of 5 and 100 gold, the expected amounts would be 95, 90 and 85.
            Assert.Equal(goldBefore - (boughtSeedCount * seedPrice), PlayerUtils.game.player.softCurrency);
        }
    }

    /// <summary>
    /// Gives 5 × 2 × 2 = 20 cases. The last lesson is left out because the test expects the second
    /// run to end with it, which is impossible once it has been completed.
    /// </summary>
    public static MatrixTheoryData<string, bool, bool> InterruptionCases => new(FirstLessons.SkipLast(1), [false, true], [false, true]);

    /// <param name="lesson">The lesson during which the game ends.</param>
    /// <param name="isLessonCompleted">Whether the game ends right after the player has completed the lesson, rather than before.</param>
    /// <param name="isCrash">Whether the game ends without saving.</param>
    [Theory]
    [MemberData(nameof(InterruptionCases))]
    public void TheTutorialContinuesAfterClosingTheGameInAnyLesson(string lesson, bool isLessonCompleted, bool isCrash)
    {
        var folder = Directory.CreateTempSubdirectory("lessons-").FullName;
        var firstRun = new HeadlessGame(folder, hasTutorial: true);
        var tutorialPlayer = new TutorialPlayer(firstRun);
        CompleteLessonsBefore(lesson, tutorialPlayer);
        // The wait comes first in the condition, so it also happens when the lesson is not to be
        // completed. The game then ends with the lesson on screen.
        if (tutorialPlayer.WaitForLesson() is { } currentLesson && isLessonCompleted)
        {
            tutorialPlayer.CompleteLesson(currentLesson, secondsAfter: 0);
        }

        // The copy must be made before the first run is disposed, because disposing is the regular
        // end of the game, which a crash would not reach. Without a crash, the second run opens
        // the same folder, so the first must have ended by then.
        var savedFolder = isCrash ? firstRun.CopySavedGame() : folder;
        firstRun.Dispose();
        using (var secondRun = new HeadlessGame(savedFolder, hasTutorial: true))
        {
            Assert.Equal("Goodbye1", new TutorialPlayer(secondRun).CompleteLessons()[^1]);
            // Looks at all first lessons, including those from the first run, whose progress can
            // only come from the saved game.
            Assert.All(FirstLessons, firstLesson => Assert.True(secondRun.Player.tutorialData![firstLesson]));
        }

        Directory.Delete(folder, recursive: true);
    }

    [Theory]
    [InlineData("Merge1")]
    [InlineData("Order1")]
    [InlineData("Order2")]
    [InlineData("Plant1")]
    public void MissingRequirementsOfALessonAreAdded(string lesson)
    {
        using var game = new HeadlessGame(hasTutorial: true);
        var tutorialPlayer = new TutorialPlayer(game);
        CompleteLessonsBefore(lesson, tutorialPlayer);
        // Takes away the gold, products and orders that lessons could build on, just before the
        // given lesson starts. Reaching Goodbye1 afterwards shows that the tutorial has supplied
        // what was missing.
        game.Player.softCurrency = 0;
        game.Player.products.Clear();
        game.Player.orders.activeOrders.Clear();
        if (lesson == "Merge1")
        {
            var plant = CropUtils.GetCrop("tomato", level: 2)!;
            // The cell is freed separately from marking the entity for destruction, and needs the
            // grid and origin that the plant's gridElement still holds.
            GridUtils.Remove(plant.gridElement.gridEntity, plant.gridElement.origin);
            plant.IsDestroy(true);
        }

        Assert.Equal("Goodbye1", tutorialPlayer.CompleteLessons()[^1]);
        Assert.Empty(game.Errors);
    }

    /// <summary>Normally, the list would scroll to the seeds of a new level, away from the seed that the player must tap.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheSeedOfTheLessonIsVisibleEvenIfANewLevelUnlocksSeeds(bool hasLessonStarted)
    {
        using var game = new HeadlessGame(hasTutorial: true);
        var tutorialPlayer = new TutorialPlayer(game);
        CompleteLessonsBefore("Plant1", tutorialPlayer);
        // With true, the level rises while the lesson is on screen. With false, it rises before
        // the test has waited for the lesson, so the list must show the right seed when the lesson
        // starts.
        if (hasLessonStarted)
        {
            Assert.Equal("Plant1", tutorialPlayer.WaitForLesson()?.id);
        }

        // Several menus report the new level. The last button of each menu closes it.
        PlayerUtils.AddXp(1000);
        game.Host.Run(3);
        while (game.ActiveMenu != MenuType.InGame)
        {
            game.Host.Tap(game.Menus.activeMenu!.Object.GetAllInChildren<Button>()[^1].Object);
            game.Host.Run(1);
        }

        // A seed outside the visible part of the list could not be tapped.
        Assert.Equal("Plant1", tutorialPlayer.WaitForLesson()?.id);
        var plantCount = game.Pool.GetGroup(GameMatcher.Crop).Count;
        tutorialPlayer.CompleteLesson(TutorialPlayer.CurrentLesson!, secondsAfter: 1);
        Assert.Equal(plantCount + 1, game.Pool.GetGroup(GameMatcher.Crop).Count);
        Assert.Equal(["Goodbye1"], tutorialPlayer.CompleteLessons(maxCount: 1));
    }

    [Fact]
    public void AnOrderThatWasTappedAgainIsOpenWhenItsLessonStarts()
    {
        using var game = new HeadlessGame(hasTutorial: true);
        var tutorialPlayer = new TutorialPlayer(game);
        CompleteLessonsBefore("Order1", tutorialPlayer);
        var orderLesson = tutorialPlayer.WaitForLesson()!;
        // No time passes after the first tap, so the second one arrives before the test has waited
        // for Order2.
        tutorialPlayer.CompleteLesson(orderLesson, secondsAfter: 0);

        // The second tap would close the order again.
        var card = GetElement("orders").GetInChildren<ListItemButton>()!.Object;
        // The card's position is in world units, so the point 0.6 units above it has to be
        // converted before it can be tapped.
        game.Host.Tap(Camera.Main.WorldToScreen(new Vector2(card.Position.X, card.Position.Y + 0.6f)));
        Assert.Equal(["Order2", "Plant1", "Goodbye1"], tutorialPlayer.CompleteLessons());
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    public void TheTutorialCanBeCompletedAfterRandomInput(int seed)
    {
        using var game = new HeadlessGame(hasTutorial: true);
        // A fixed seed repeats the same taps, drags and pauses, so a failing case can be run
        // again.
        var random = new Random(seed);
        var tutorialPlayer = new TutorialPlayer(game);
        for (var i = 0; i < 400; i++)
        {
            SendRandomInput(game.Host, random);
        }

        // The returned list is ignored because the random input may already have completed some
        // lessons. The check below reads the stored progress instead.
        tutorialPlayer.CompleteLessons();
        Assert.All(Lessons.All.SkipLast(1), static lesson => Assert.True(Lessons.IsDone(lesson), lesson));
        Assert.Empty(game.Errors);
    }

    /// <summary>The last of the first lessons waits until the player has finished reading an order.</summary>
    [Fact]
    public void EscapeClosesAnOrderForWhichALessonWaits()
    {
        using var game = new HeadlessGame(hasTutorial: true);
        CompleteLessonsBefore("Goodbye1", new TutorialPlayer(game));
        var display = game.Menus.Object.GetInChildren<InGameMenu>()!;
        game.Host.Tap(display.OrderScrollRect.GetCurrentListItems()[0].Object);
        // Gives the lesson three seconds in which it would appear if the open order did not hold
        // it back.
        game.Host.Run(3);
        Assert.True(display.IsOrderTooltipOpen);
        Assert.Null(TutorialPlayer.CurrentLesson);

        game.Host.PressKeys(Key.Escape);
        Assert.False(display.IsOrderTooltipOpen);
        game.Host.Run(1);
        Assert.Equal("Goodbye1", TutorialPlayer.CurrentLesson?.id);
    }

    [Fact]
    public void ADraggedItemIsNotDarkenedAndHidesTheHandOfTheLesson()
    {
        using var game = new HeadlessGame(hasTutorial: true);
        var tutorialPlayer = new TutorialPlayer(game);
        CompleteLessonsBefore("Merge1", tutorialPlayer);
        var lesson = tutorialPlayer.WaitForLesson()!;
        Assert.NotNull(SceneObject.Find("finger"));

        var dragPosition = new Vector2(250, 800);
        game.Host.Press(lesson.animationPosition + ScreenCenter);
        // Lets the game process the press on the plant before the finger moves, so that the
        // movement counts as a drag.
        game.Host.RunFrames(2);
        game.Host.Move(dragPosition);
        game.Host.Run(2);
        Assert.Null(SceneObject.Find("finger"));

        // The plant above the finger has bright red tomatoes.
        const int Size = 200;
        var image = game.Host.RenderImage();
        var left = (int)dragPosition.X - (Size / 2);
        var bottom = (int)dragPosition.Y;
        // Walks row by row through a square of 200 × 200 pixels above the finger, centred on it
        // horizontally. With the finger at (250, 800), i = 0 is pixel (150, 800), i = 201 is (151,
        // 801) and the last one is (349, 999).
        var pixels = Enumerable.Range(0, Size * Size).Select(i => image.GetPixel(left + (i % Size), bottom + (i / Size)));
        // The high limit for red is what detects darkening: even full red dimmed by a fifth would
        // only reach 0.8.
        Assert.Contains(pixels, static color => color is { R: > 0.85f, G: < 0.4f });

        game.Host.Release(dragPosition);
        game.Host.Run(2);
        Assert.NotNull(SceneObject.Find("finger"));
    }

    [Fact]
    public void TheHandDoesNotCoverTheButtonThatItPointsAt()
    {
        using var game = new HeadlessGame(hasTutorial: true);
        var tutorialPlayer = new TutorialPlayer(game);
        CompleteLessonsBefore("Order1", tutorialPlayer);
        // Ends at the first lesson that uses another animation, or when no lesson appears in time.
        while (tutorialPlayer.WaitForLesson() is { animation: "pointing_finger" } lesson)
        {
            var shownArea = lesson.id == Lessons.Delivery ? GetArea("deliverButton") : Assert.Single(lesson.highlightRects!);
            var handPosition = lesson.animationPosition;

            // The hand may overlap the edge of the button.
            var innerArea = new Rect(shownArea.X + 10, shownArea.Y + 10, shownArea.Width - 20, shownArea.Height - 20);
            Assert.False(innerArea.Contains(handPosition), $"The hand of {lesson.id} covers the button.");

            tutorialPlayer.CompleteLesson(lesson);
            // A tap that went through the button to the farm could have selected a tile.
            Assert.DoesNotContain(game.Pool.GetGroup(GameMatcher.Tile).Entities, static tile => tile.tile.data.isSelected);
        }
    }

    [Fact]
    public void LaterLessonsAppearWhenTheyApplyAndWithPausesBetweenThem()
    {
        using var game = new HeadlessGame(hasTutorial: true);
        var tutorialPlayer = new TutorialPlayer(game);
        tutorialPlayer.CompleteLessons();

        // The player needs land and can afford it, and has reached the next level.
        PlayerUtils.EarnSoftCurrency(500);
        game.PlantAllButTwoTiles();
        PlayerUtils.AddXp((ulong)game.Config.orders.xpForNextLevel[1]);
        var startTimes = new Dictionary<string, float>();
        while (Time.RealTime < 400)
        {
            if (tutorialPlayer.WaitForLesson() is { } lesson)
            {
                // Add throws if the key exists, so a lesson that appears twice fails the test.
                startTimes.Add(lesson.id, Time.RealTime);
                tutorialPlayer.CompleteLesson(lesson);
            }
        }

        Assert.Contains("Storage1", startTimes.Keys);
        Assert.Contains("Land1", startTimes.Keys);

        // Animals are not unlocked yet.
        Assert.DoesNotContain("Animal1", startTimes.Keys);
        // Pairs each start time with the next one, relying on Values to keep the order of
        // insertion. Starts at 70, 140 and 215 seconds give pauses of 70 and 75, which include the
        // time spent on the earlier lesson. The two lessons required above guarantee at least one
        // pause.
        var pauses = startTimes.Values.Zip(startTimes.Values.Skip(1), static (startTime, nextStartTime) => nextStartTime - startTime);
        Assert.All(pauses, static pause => Assert.True(pause > 60));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void TheFirstLessonsAdaptToAResizedWindow()
    {
        using var game = new HeadlessGame(hasTutorial: true);
        var tutorialPlayer = new TutorialPlayer(game);

        // The window gets another size during each of the first three lessons.
        foreach (var (width, height) in new[] { (1920, 1080), (600, 1000), (1400, 900) })
        {
            var lesson = tutorialPlayer.WaitForLesson()!;
            Rendering.SetWindow(width, height);
            game.Host.Run(1);
            // Compares references, so the resize must neither end the lesson nor replace it.
            Assert.Same(lesson, TutorialPlayer.CurrentLesson);

            // The plants of these two lessons are in the middle of the farm.
            if (lesson.id is Lessons.Harvest or Lessons.Merge)
            {
                var farmCenter = game.GetScreenPosition(game.CenterColumn, game.Config.grid.gridSize.y / 2);
                var panel = SceneObject.Find("TutorialPanel")!.Get<TutorialPanel>()!;
                Assert.True(panel.IsHighlighted((int)farmCenter.X, (int)farmCenter.Y));
            }

            // Highlighted areas are relative to the centre of the screen.
            var speechBubble = SceneObject.Find("bubble")!.Get<UiTransform>()!;
            var bubbleArea = speechBubble.ToScreen(speechBubble.Area);
            bubbleArea = bubbleArea with { X = bubbleArea.X - ScreenCenter.X, Y = bubbleArea.Y - ScreenCenter.Y };
            // An intersection without width or height means that the bubble at most touches the
            // edge of the area.
            Assert.All(lesson.highlightRects!, area => Assert.True(bubbleArea.Intersect(area) is { Width: 0 } or { Height: 0 }));

            tutorialPlayer.CompleteLesson(lesson);
            game.Host.Run(0.5);
            Assert.NotSame(lesson, TutorialPlayer.CurrentLesson);
        }
    }

    [Fact]
    public void EveryShippedLessonIsValid()
    {
        using var game = new HeadlessGame(hasTutorial: true);
        var lessons = game.Config.tutorials!;
        Assert.Equal(lessons.Select(static lesson => lesson.id), game.Player.tutorialData!.Keys);
        // Steps must count up from 1 without gaps or duplicates, in the order of the
        // configuration.
        Assert.Equal(Enumerable.Range(1, lessons.Length), lessons.Select(static lesson => lesson.step));
        Assert.All(lessons, static lesson =>
        {
            Assert.True(lesson.dismissWhen is "tap_anywhere" or "tap_highlight" or "finger_down" or "button_click" or "merge" or "harvest");
            Assert.False(string.IsNullOrEmpty(lesson.popupText));
            Assert.All(lesson.highlightRects ?? [], static area =>
            {
                // The area is relative to the centre of the screen, which measures 1080 × 1920 units.
                Assert.True(area is { Width: >= 24, Height: >= 24 }, $"{area} is too small");
                // Half the screen is 540 × 960 units, so an area may extend less than 20 units
                // beyond each edge.
                Assert.True(area is { X: > -560, Right: < 560, Y: > -980, Top: < 980 }, $"{area} is not in view");
            });
        });
    }

    /// <summary>Completes all lessons that come before the given one.</summary>
    private static void CompleteLessonsBefore(string lesson, TutorialPlayer tutorialPlayer) =>
        tutorialPlayer.CompleteLessons(maxCount: Array.IndexOf(FirstLessons, lesson));

    /// <summary>Returns the area of a UI element, relative to the centre of the screen.</summary>
    private static Rect GetArea(string name)
    {
        // The centre goes from the element's own coordinates through world space to the screen,
        // then becomes an offset from the middle. The size is taken over unconverted, so the
        // result fits only elements whose units are as large as those of the screen.
        var transform = GetElement(name).Get<UiTransform>()!;
        var center = Camera.Main.WorldToScreen(Vector2.Transform(transform.Area.Center, transform.Object.WorldMatrix)) - ScreenCenter;
        return new Rect(center.X - (transform.Size.X / 2), center.Y - (transform.Size.Y / 2), transform.Size.X, transform.Size.Y);
    }

    private static SceneObject GetElement(string name) => UiUtils.uiContext.GetValue<SceneObject>($"tutorialref.{name}")!;

    private static void SendRandomInput(HeadlessHost host, Random random)
    {
        // Next excludes its upper bound, so positions run from 0 to one less than the width or
        // height and stay on the screen.
        Vector2 GetRandomPosition() => new(random.Next(Screen.Width), random.Next(Screen.Height));
        if (random.Next(3) == 0)
        {
            host.Drag(GetRandomPosition(), GetRandomPosition(), seconds: 0.2);
        }
        else
        {
            host.Tap(GetRandomPosition());
        }

        // Waits for less than half a second, a quarter on average, so inputs often arrive while
        // the game still reacts to the previous one.
        host.Run(random.NextDouble() / 2);
    }
}
