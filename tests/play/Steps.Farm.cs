/*
 * Plays the farm itself with a simulated mouse: plants are dragged, ripe ones are cut with the
 * sickle, and the lessons are worked through. A scenario starts the game in its data folder, sends
 * input, waits until the game shows a reaction, and passes what it sees in screenshots, the log or
 * the saved data to Require, which throws if it is wrong. Positions are fractions of the window,
 * so they survive a resize but depend on the layout of the farm. Scenarios that need a grown farm
 * call AdvancedFarm.Save before they start the game, because the game reads that folder when it
 * starts.
 */
using System.Diagnostics;
using MenuSystem;
using Nexo;
using Vrelworks.Orchado;

namespace Play;

/// <content>Steps on the farm. After each click or drag, wait for its effect.</content>
internal sealed partial class Steps
{
    /// <summary>
    /// Drop target below FarmArea, which ends at y = 0.7, and inside the rectangle that DragPlant
    /// searches, which spans y from 0.65 to 0.8.
    /// </summary>
    private static readonly (double X, double Y) Meadow = (0.5, 0.78);

    private void DragPlant()
    {
        using var game = StartGame();
        var plant = FindTomato(game);
        game.PressMouse(plant.X, plant.Y);
        game.DragTo(Meadow.X, Meadow.Y);
        // The mouse button is still down here, so the screenshot shows the plant in the hand and
        // not where it lands after the release.
        var screenshot = SaveScreenshot("drag", game.TakeScreenshot());
        // HasSpot tolerates a few stray pixels. In a window 800 pixels high it looks 20 pixels to
        // each side and needs more than 20 red ones.
        Require(!screenshot.HasSpot(IsRed, plant.X, plant.Y), "the plant is still on its tile");
        Require(screenshot.TryFindSpot(IsRed, new Rect(0.35f, 0.65f, 0.3f, 0.15f), out _), "the plant is not where the mouse is");
        game.ReleaseMouse();
    }

    private void PickUpAfterMinimising()
    {
        using var game = StartGame();
        var plant = FindTomato(game);
        game.PressMouse(plant.X, plant.Y);
        game.DragTo(Meadow.X, Meadow.Y);
        game.Minimise();
        Thread.Sleep(500);
        // The button goes up while the window is minimised, so the game has to end the drag
        // without seeing a normal drop.
        game.ReleaseMouse();
        game.Activate();
        // The second attempt makes sense only once the plant is back on its tile. Otherwise the
        // press would hit an empty tile and the check below would pass without a plant in the
        // hand.
        game.WaitFor("the plant on its tile", () => game.TakeScreenshot().HasSpot(IsRed, plant.X, plant.Y));
        game.PressMouse(plant.X, plant.Y);
        game.DragTo(Meadow.X, Meadow.Y);
        Require(!SaveScreenshot("again", game.TakeScreenshot()).HasSpot(IsRed, plant.X, plant.Y), "the plant cannot be picked up");
        game.ReleaseMouse();
    }

    /// <summary>
    /// Each action completes one lesson and thereby brings up the next, so the order of the blocks
    /// is the order of the lessons. The window is resized in the middle, and the later clicks still
    /// use the same fractions.
    /// </summary>
    private void CompleteLessons()
    {
        (double X, double Y) firstPlant = (0.5, 0.555);
        (double X, double Y) secondPlant = (0.34, 0.64);
        (double X, double Y) closeButton = (0.5, 0.643);
        (double X, double Y) order = (0.115, 0.183);
        (double X, double Y) deliverButton = (0.235, 0.515);
        (double X, double Y) seedButton = (0.254, 0.92);
        using var game = StartGame();
        WaitForLesson(game, Lessons.Harvest);
        game.PressMouse(Sickle.X, Sickle.Y);
        // Both plants are cut in a single stroke, with the button held from the sickle to the last
        // plant.
        game.DragTo(secondPlant.X, secondPlant.Y);
        game.DragTo(firstPlant.X, firstPlant.Y);
        game.ReleaseMouse();

        WaitForLesson(game, Lessons.Merge);
        // The hand must have been seen once, or its absence in HoldPlantDuringLesson would prove
        // nothing.
        game.WaitFor("the animated hand of the lesson", () => game.TakeScreenshot().TryFindSpot(IsSleeve, FarmArea, out _));
        game.Resize(450, 800);
        HoldPlantDuringLesson(game, secondPlant);
        game.DragTo(firstPlant.X, firstPlant.Y);
        game.ReleaseMouse();
        game.WaitFor("the discovery", () => game.CurrentMenu == MenuType.ItemDiscovered);
        game.Click(closeButton.X, closeButton.Y);

        WaitForLesson(game, Lessons.Order);
        game.Click(order.X, order.Y);
        WaitForLesson(game, Lessons.Delivery);
        game.Click(deliverButton.X, deliverButton.Y);
        WaitForLesson(game, Lessons.Seed);
        game.Click(seedButton.X, seedButton.Y);
        WaitForLesson(game, "Goodbye1");
        // EndLessons later waits for this same log entry, which shows that the banner was only
        // held back and not missing altogether.
        Require(!game.Log.Contains("[Banner]", StringComparison.Ordinal), "the banner appears during a lesson");
        EndLessons(game);
    }

    /// <summary>
    /// Waits for the game to report the lesson, then half a second more so that the lesson is drawn
    /// before the screenshot and the next input.
    /// </summary>
    private void WaitForLesson(GameProcess game, string lesson)
    {
        game.WaitFor($"the lesson '{lesson}'", () => game.CurrentLesson == lesson);
        Thread.Sleep(500);
        SaveScreenshot($"lesson-{lesson}", game.TakeScreenshot());
    }

    /// <summary>Drags a plant and checks that it is visible and that the lesson stops showing its animated hand.</summary>
    private void HoldPlantDuringLesson(GameProcess game, (double X, double Y) plant)
    {
        (double X, double Y) grass = (0.6, 0.75);
        // The button stays down when this method returns. The caller must finish the drag and
        // release the mouse.
        game.PressMouse(plant.X, plant.Y);
        game.DragTo(grass.X, grass.Y);
        Thread.Sleep(1500);
        var screenshot = SaveScreenshot("held", game.TakeScreenshot());
        // The limits accept only a bright red: a plant dimmed from 0.9 to 0.6 would fail. The spot
        // is looked for slightly above the mouse position.
        Require(
            screenshot.HasSpot(static color => color is { R: > 0.8f, G: < 0.4f }, grass.X, grass.Y - 0.04),
            "the dragged plant is darkened");
        Require(!screenshot.TryFindSpot(IsSleeve, FarmArea, out _), "the hand of the lesson is still shown");
    }

    private void EndLessons(GameProcess game)
    {
        var meadow = new Rect(0.2f, 0.72f, 0.6f, 0.08f);
        // Measured before the click, while the overlay still darkens the meadow. The wait below
        // needs 1.3 times this value, so 0.4 would have to rise above 0.52.
        var dimmedBrightness = game.TakeScreenshot().GetBrightness(meadow);

        // Any click closes the last lesson.
        game.Click(0.5, 0.8);
        game.WaitFor("the farm without a dark overlay", () => game.TakeScreenshot().GetBrightness(meadow) > 1.3 * dimmedBrightness);
        game.WaitForLog("the banner", "[Banner]");
        SaveScreenshot("over", game.TakeScreenshot());
    }

    /// <summary>Plays all lessons in the window that opens for a new player, by doing only what the animated hand shows.</summary>
    private void CompleteLessonsInFirstWindow()
    {
        var lessons = WideWindow.FindLessons();
        // A subfolder is used because the runner has already accepted the terms in the scenario's
        // own folder, and this player must still see the dialog.
        using var game = new GameProcess(screen, Path.Combine(folder, "new")).WaitForFirstFrame();
        WaitForTerms(game);
        game.Click(NewPlayer.AcceptButton.X, NewPlayer.AcceptButton.Y);
        foreach (var (lesson, from, to) in lessons)
        {
            game.WaitFor($"the lesson '{lesson}'", () => game.CurrentLesson == lesson);
            Thread.Sleep(700);
            SaveScreenshot($"wide-{lesson}", game.TakeScreenshot());
            game.PressMouse(from.X, from.Y);
            // Without an end position the press and the release happen at the same place, which
            // makes a plain click.
            if (to is { } end)
            {
                game.DragTo(end.X, end.Y);
            }

            game.ReleaseMouse();
            // Merging opens the discovery menu over the farm. It has to be closed by a click on
            // the water before the next lesson can be played.
            if (lesson == Lessons.Merge)
            {
                game.WaitFor("the discovery", () => game.CurrentMenu == MenuType.ItemDiscovered);
                Thread.Sleep(1500);
                game.Click(WideWindow.WaterPosition.X, WideWindow.WaterPosition.Y);
            }
        }

        game.WaitFor("the last lesson", () => game.CurrentLesson == Lessons.Goodbye);
        SaveScreenshot("wide-over", game.TakeScreenshot());
    }

    /// <summary>
    /// Also run by HarvestOffline, so it must not rely on a server. It checks the harvest twice: in
    /// the saved data after the exit, and by starting the game again.
    /// </summary>
    private void Harvest()
    {
        using var game = StartGame();
        (double X, double Y) firstPlant = (0.5, 0.555);
        (double X, double Y) secondPlant = (0.34, 0.64);
        var tomato = FindTomato(game);

        // Otherwise, the lesson would start in the middle of the harvest.
        game.WaitFor("the first lesson", () => game.CurrentLesson == Lessons.Harvest);
        game.PressMouse(Sickle.X, Sickle.Y);
        game.DragTo(secondPlant.X, secondPlant.Y);
        game.DragTo(tomato.X, tomato.Y);
        game.DragTo(firstPlant.X, firstPlant.Y);

        SaveScreenshot("harvest", game.TakeScreenshot());
        game.ReleaseMouse();
        Thread.Sleep(1000);
        game.Close();
        game.WaitForExit();
        // The folder is read only after the game has exited, and the host is disposed before the
        // restart, so these users of the folder follow one another.
        using (new HeadlessHost(dataFolder: folder))
        {
            // This compares raw text, so the tomato has to be the first product: {"tomato":2}
            // matches, but {"wheat":1,"tomato":2} does not.
            Require(
                Preferences.GetText("player").Contains("\"products\":{\"tomato\"", StringComparison.Ordinal),
                "there is no tomato in the storage");
        }

        using var restartedGame = StartGame();
        FindTomato(restartedGame);
        SaveScreenshot("restarted", restartedGame.TakeScreenshot());
    }

    private void HarvestBeforeSessionEnds()
    {
        (double X, double Y) plant = (0.5, 0.7);
        AdvancedFarm.Save(folder);
        var productCount = AdvancedFarm.CountProducts(folder);
        // The scenario needs a screen of its own, because ending the session on the shared one
        // would disturb the scenarios that follow.
        using var session = new VirtualScreen();
        using var game = new GameProcess(session.DisplayName, folder).WaitForFirstFrame();
        game.WaitForFarm();
        Thread.Sleep(1000);
        game.PressMouse(Sickle.X, Sickle.Y);
        Thread.Sleep(1000);
        game.DragTo(plant.X, plant.Y);
        game.ReleaseMouse();
        Thread.Sleep(1000);
        SaveScreenshot("session-end", game.TakeScreenshot());
        // The game is not asked to close. The end of its session is the only signal it gets to
        // save the harvest.
        session.EndSession();
        game.WaitForExit();
        Require(AdvancedFarm.CountProducts(folder) > productCount, "the harvest is lost");
    }

    private void DragSlowly()
    {
        (double X, double Y) plant = (0.5, 0.435);
        (double X, double Y) otherPlant = (0.5, 0.7);
        AdvancedFarm.Save(folder);
        using var game = StartWithAdvancedFarm(out var originalFarm);
        game.PressMouse(Sickle.X, Sickle.Y);
        // The pause with the button held is what makes the drag slow.
        Thread.Sleep(1000);
        game.DragTo(otherPlant.X, otherPlant.Y);
        game.ReleaseMouse();
        Thread.Sleep(500);
        var harvestedFarm = SaveScreenshot("harvested", game.TakeScreenshot());
        // Harvested plants may change part of the area, but a farm that has moved would change
        // more than half of the sampled points.
        Require(harvestedFarm.GetDifference(originalFarm, FarmArea) < 0.5, "the sickle has moved the farm");

        game.PressMouse(plant.X, plant.Y);
        game.DragTo(otherPlant.X, otherPlant.Y);
        Thread.Sleep(500);
        var farmDuringDrag = SaveScreenshot("carried", game.TakeScreenshot());
        // The ratio reveals an overlay over the farm during the drag. With an original brightness
        // of 0.5, values between 0.465 and 0.55 are accepted.
        var relativeBrightness = farmDuringDrag.GetBrightness(FarmArea) / originalFarm.GetBrightness(FarmArea);
        Require(relativeBrightness is > 0.93 and < 1.1, $"the farm has {relativeBrightness:P0} of its brightness");
        game.ReleaseMouse();
    }

    /// <summary>Returns whether a colour is the orange of the sleeve of the lessons' animated hand.</summary>
    private static bool IsSleeve(Color color) => color is { R: > 0.95f, G: > 0.55f and < 0.7f, B: < 0.35f };

    /// <summary>Starts the game with a farm that was saved by <see cref="AdvancedFarm"/>, and takes a screenshot of the farm.</summary>
    private GameProcess StartWithAdvancedFarm(out Screenshot farm, bool isWide = false)
    {
        // The caller must have saved the farm to the folder first, and has to dispose the returned
        // game. The wide variant passes a stored window size.
        var game = isWide
            ? new GameProcess(screen, folder, new ProcessStartInfo(GameProcess.ProgramFile), WideWindow.StoredSize).WaitForFirstFrame()
            : StartGame();
        game.WaitForFarm();
        Thread.Sleep(1000);
        farm = SaveScreenshot("grown", game.TakeScreenshot());
        return game;
    }
}
