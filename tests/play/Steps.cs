/*
 * Lists the scenarios and holds those about windows, starts, exits, payments and error dialogs,
 * together with the helpers that all scenarios share. The runner goes through the table, creates
 * one instance with a fresh data folder for each attempt, and takes any exception as a failure,
 * after which it tries once more. Scenarios therefore return nothing and report problems through
 * Require or a failed wait. The virtual screen and the screenshot folder are shared by all
 * attempts, so a scenario that changes the screen or the environment has to restore it.
 */
using System.Diagnostics;
using Nexo;

namespace Play;

/// <summary>
/// Scenarios that are played with the real program. Each has its own data folder, and throws an exception if the result is wrong.
/// </summary>
internal sealed partial class Steps(string screen, string folder, string screenshotFolder)
{
    /// <summary>
    /// Every stroke with the sickle starts by pressing the mouse here, in the lower right corner of
    /// the window.
    /// </summary>
    private static readonly (double X, double Y) Sickle = (0.906, 0.927);

    /// <summary>The part of the window that shows the middle of the farm.</summary>
    private static readonly Rect FarmArea = new(0.1f, 0.35f, 0.8f, 0.35f);

    /// <summary>
    /// The runner plays the entries in this order and selects them by a part of their name,
    /// ignoring case. A new scenario is not played until it has an entry here. The entries take the
    /// instance as an argument because each attempt has its own.
    /// </summary>
    public static readonly (string Name, Action<Steps> Play)[] All =
    [
        ("The first window is as wide as the display allows and shows the game", steps => steps.ShowFirstWindow()),
        ("A new player accepts the terms with the mouse", steps => steps.AcceptTerms()),
        ("A plant follows the mouse", steps => steps.DragPlant()),
        ("A new player completes all lessons with the mouse, even if the window is resized", steps => steps.CompleteLessons()),
        ("A new player completes all lessons in the window that opens at first", steps => steps.CompleteLessonsInFirstWindow()),
        ("Harvested products are still there after a restart", steps => steps.Harvest()),
        ("Harvested products are kept if the desktop session ends", steps => steps.HarvestBeforeSessionEnds()),
        ("Every menu of an advanced farm opens, and a tile is bought", steps => steps.OpenAllMenus()),
        ("Every menu opens in a wide window", steps => steps.OpenAllMenusInWideWindow()),
        ("The payment panel survives minimising and resizing, and the purchase is kept", steps => steps.BuyRemovalOfAds()),
        ("Dragging slowly on an advanced farm moves only the dragged item", steps => steps.DragSlowly()),
        ("Plants can be merged while discoveries are shown", steps => steps.MergeDuringDiscovery()),
        ("Escape closes an open order, and then opens the settings", steps => steps.CloseOrder()),
        ("A double click that closes a menu opens nothing behind the menu", steps => steps.CloseByDoubleClick()),
        ("A menu can be opened and used with the keyboard alone", steps => steps.UseKeyboard()),
        ("A wide window shows more of the island and the water around it", steps => steps.ResizeToWideWindow()),
        ("A minimised game is idle and continues when it is restored", steps => steps.MinimiseAndRestore()),
        ("Under Wayland, a hidden game is idle and continues when it is shown or started again", steps => steps.HideAndShowUnderWayland()),
        ("An item that was being dragged when the window was minimised can be picked up again", steps => steps.PickUpAfterMinimising()),
        ("An overlay over the farm pauses with the window, and the farm continues afterwards", steps => steps.PauseBehindOverlay()),
        ("Harvested products are kept even if no server responds", steps => steps.HarvestOffline()),
        ("Developers can sign a player in while the farm is running", steps => steps.SignIn()),
        ("A purchase by card is delivered even if the program was killed", steps => steps.CrashAfterCardPayment()),
        ("A second start brings the first window to the front and passes its link on", steps => steps.StartTwiceWithLink()),
        ("A second start brings the game from another desktop", steps => steps.BringBackFromOtherDesktop()),
        ("Without OpenGL, the window opens at the same position", steps => steps.OpenWithoutOpenGL()),
        ("A link opens the web store, both at the start and while the farm is running", steps => steps.OpenWebStore()),
        ("The developer console opens for developers only", steps => steps.TryOpenDeveloperPanel()),
        ("Closing the window ends the program without an error", steps => steps.CloseWindow()),
        ("The window closes even if the sound system hangs", steps => steps.CloseWindowWhileSoundHangs()),
        ("The system can end the program without an error", steps => steps.Terminate()),
        ("The program starts again after a crash", steps => steps.RestartAfterCrash()),
        ("Without a screen, the program prints the reason and ends", steps => steps.StartWithoutScreen()),
        ("Command-line options print their result to the terminal instead of a dialog", steps => steps.UseCommandLineOptions()),
        ("A dialog names a data folder that cannot be used", steps => steps.UseInvalidFolder()),
        ("A dialog names a file that is locked by another program", steps => steps.UseLockedFile()),
    ];

    private void ShowFirstWindow()
    {
        // The runner has already accepted the terms in the outer folder. An unused subfolder makes
        // the program start as it does for a new player.
        var dataFolder = Path.Combine(folder, "new");
        using var game = new GameProcess(screen, dataFolder).WaitForFirstFrame();
        var screenshot = SaveScreenshot("open", game.TakeScreenshot());
        const double ExpectedAspectRatio = 1.6;
        var aspectRatio = screenshot.Width / (double)screenshot.Height;
        // The tolerance allows for rounding to whole pixels: 1200 x 750 gives exactly 1.6, while
        // 1200 x 760 gives 1.579 and fails.
        Require(Math.Abs(aspectRatio - ExpectedAspectRatio) < 0.01, $"the window is {screenshot.Width} x {screenshot.Height}");
        // The window must fill more than four fifths of the screen but not all of it. On a screen
        // 1000 pixels wide, 801 to 999 would pass.
        Require(screenshot.Width is > VirtualScreen.Width * 4 / 5 and < VirtualScreen.Width, $"the window is {screenshot.Width} wide");
        Require(screenshot.ColorCount > 200, $"there are only {screenshot.ColorCount} colours");
        // Compares the first screenshot with a new one, so a single changed pixel is enough to
        // show that the game is still drawing.
        Require(screenshot.GetDifference(game.TakeScreenshot()) > 0, "nothing moves");
        Require(Directory.GetFiles(Path.Combine(dataFolder, "logs")).Length == 1, "there is no log");
    }

    private void AcceptTerms()
    {
        using var game = new GameProcess(screen, Path.Combine(folder, "new")).WaitForFirstFrame();
        WaitForTerms(game);
        SaveScreenshot("terms", game.TakeScreenshot());
        // Checked before the click, because the message is expected only after the terms have been
        // accepted.
        Require(!game.Output.Contains("can be played", StringComparison.Ordinal), "the farm does not wait until the terms are accepted");
        game.Click(NewPlayer.AcceptButton.X, NewPlayer.AcceptButton.Y);
        game.WaitForFarm();
        // A line break at the end adds an empty piece to the split, so at most eight complete
        // lines pass.
        Require(game.Output.Split('\n').Length < 10, $"a normal start prints too many lines to the terminal: {game.Output}");
    }

    private static void WaitForTerms(GameProcess game)
    {
        // The dialog is recognised by a line in the terminal output, so that text must stay the
        // same in the program.
        game.WaitFor("the dialog with the terms", () => game.Output.Contains("The dialog TOSDialog is open", StringComparison.Ordinal));

        // Wait until the dialog has finished its opening animation.
        Thread.Sleep(1000);
    }

    private void ResizeToWideWindow()
    {
        // The camera is closer to a small farm, so the positions below are only valid for a large one.
        AdvancedFarm.Save(folder);
        // This screenshot in the normal window size is the reference for the middle of the wide
        // one.
        using var game = StartWithAdvancedFarm(out var narrowScreenshot);
        game.Resize(1200, 700);
        var wideScreenshot = SaveScreenshot("wide", game.TakeScreenshot());
        Require(wideScreenshot is { Width: 1200, Height: 700 }, $"the screenshot is {wideScreenshot.Width} x {wideScreenshot.Height}");
        // The same point in the middle must keep its colour. This shows that the extra width adds
        // space at the sides and does not shift or stretch the view.
        Require(
            Screenshot.AreSimilar(wideScreenshot.GetColor(0.5, 0.77), narrowScreenshot.GetColor(0.5, 0.77)),
            "the middle shows something else");
        (double X, double Y)[] corners = [(0.01, 0.01), (0.99, 0.01), (0.01, 0.99), (0.99, 0.99)];
        // The points lie one percent inside the window, one in each corner.
        foreach (var (x, y) in corners)
        {
            var color = wideScreenshot.GetColor(x, y);
            Require(IsWater(color), $"the colour at {x}, {y} is {color}, which is not water");
        }

        Require(
            IsMeadow(wideScreenshot.GetColor(0.03, 0.18)) && IsMeadow(wideScreenshot.GetColor(0.97, 0.18)),
            "there is no meadow at the sides");
    }

    /// <summary>
    /// Restores the window in two ways: by activating it, and by starting the program again with
    /// the same folder. The second process is expected to hand over to the first and end by itself.
    /// </summary>
    private void MinimiseAndRestore()
    {
        using var game = StartGame();
        game.WaitForFarm();
        game.Minimise();
        // Without this wait, the movement seen later could come from a game that had never paused.
        game.WaitUntilIdle();
        game.Activate();
        RequireMovement(game, "nothing moves any more");

        game.Minimise();
        using var secondStart = new GameProcess(screen, folder);
        secondStart.WaitForExit();
        RequireMovement(game, "a second start does not restore the window");
    }

    /// <summary>
    /// Does the same as MinimiseAndRestore, but hides the game by switching to an empty workspace
    /// of a Wayland desktop that runs on the virtual screen.
    /// </summary>
    private void HideAndShowUnderWayland()
    {
        const int GameWorkspace = 1;
        const int EmptyWorkspace = 2;
        using var desktop = new WaylandDesktop(screen);
        using var game = desktop.Start(folder);
        game.WaitForFarm();
        desktop.SwitchWorkspace(EmptyWorkspace);
        game.WaitUntilIdle();
        desktop.SwitchWorkspace(GameWorkspace);
        // Taken of the whole screen, so it shows whether the game is really visible on the current
        // workspace.
        var screenshotAfterReturn = SaveScreenshot("wayland", game.TakeScreenshotOfScreen());
        Require(screenshotAfterReturn.GetDifference(game.TakeScreenshotOfScreen()) > 0, "nothing moves any more");

        desktop.SwitchWorkspace(EmptyWorkspace);
        // The game has to be idle again before the second start, or the movement afterwards would
        // not prove that this start woke it.
        game.WaitUntilIdle();
        using var secondStart = desktop.Start(folder);
        secondStart.WaitForExit();
        var screenshotAfterSecondStart = SaveScreenshot("wayland-second", game.TakeScreenshotOfScreen());
        Require(
            screenshotAfterSecondStart.GetDifference(game.TakeScreenshotOfScreen()) > 0,
            "a second start does not restore the window");
    }

    private void PauseBehindOverlay()
    {
        using var game = StartDeveloperPage("House style");
        game.FocusControl("Simulated overlay");
        // Taken after the control has the focus, so the difference below comes from the overlay
        // and not from the focus frame.
        var farmScreenshot = game.TakeScreenshot();
        game.PressKey("Return");
        game.WaitFor("the overlay", () => game.TakeScreenshot().GetDifference(farmScreenshot) > 0.2);
        var overlayScreenshot = SaveScreenshot("overlay", game.TakeScreenshot());
        var changedShare = overlayScreenshot.GetDifference(game.TakeScreenshot());
        // A small share may still change, as the overlay itself can move. A running farm behind it
        // would change more.
        Require(changedShare < 0.05, $"{changedShare:P0} of the screenshot changes while the farm should be paused");

        // The overlay also pauses while the window is minimised, and adapts to a smaller window.
        game.Minimise();
        game.WaitUntilIdle();
        game.Activate();
        game.Resize(450, 800);
        SaveScreenshot("overlay-small", game.TakeScreenshot());
        game.PressKey("Escape");
        game.WaitForLog("the end of the overlay", "The simulated overlay was closed.");
        RequireMovement(game, "nothing moves any more");
    }

    /// <summary>
    /// Repeats the whole harvest scenario with a server address that refuses connections. The
    /// variable is set in this process, and the games started from it inherit it.
    /// </summary>
    private void HarvestOffline()
    {
        // No server listens on this port.
        Environment.SetEnvironmentVariable("ORCHADO_SERVERS", "http://127.0.0.1:9");
        try
        {
            Harvest();
        }
        finally
        {
            // Null removes the variable. Without this, every later scenario would also run without
            // a server.
            Environment.SetEnvironmentVariable("ORCHADO_SERVERS", null);
        }
    }

    private void SignIn()
    {
        using var game = StartDeveloperPage("Session");
        game.FocusControl("Sign in");
        game.PressKey("Return");
        game.WaitForLog("the session", "is signed in.");
        SaveScreenshot("session", game.TakeScreenshot());
        RequireMovement(game, "nothing moves any more");
    }

    /// <summary>
    /// The first game ends itself between the payment and the delivery. The second one uses the
    /// same folder and has to find the paid purchase there and deliver it.
    /// </summary>
    private void CrashAfterCardPayment()
    {
        (double X, double Y) payButton = (0.655, 0.775);
        using (var game = StartDeveloperPage("Cards"))
        {
            // This must be switched on before the store opens, because the payment below is what
            // triggers the end of the process.
            game.FocusControl("Kill the game after payment");
            game.PressKey("Return");
            OpenCardStore(game);
            game.FocusControl("Chest of gold, $9.99");
            // The focus already lies on the offer, so the next difference is due to the payment
            // sheet.
            var storeScreenshot = game.TakeScreenshot();
            game.PressKey("Return");
            game.WaitFor("the payment sheet", () => game.TakeScreenshot().GetDifference(storeScreenshot) > 0.3);
            SaveScreenshot("payment", game.TakeScreenshot());
            game.Click(payButton.X, payButton.Y);
            // The scenario does not close the game. It waits until the process has gone by itself.
            game.WaitForExit();
        }

        using var nextGame = StartDeveloperPage("Cards");
        OpenCardStore(nextGame);
        // The log read here belongs to the new process, so the entry cannot come from the first
        // game.
        nextGame.WaitForLog("the goods", "Chest of gold is paid and delivered.");
    }

    /// <summary>
    /// Expects the developer page with the cards to be open. The log entry comes first, and the
    /// pause then lets the store appear before a control in it is focused.
    /// </summary>
    private static void OpenCardStore(GameProcess game)
    {
        game.FocusControl("Open the store");
        game.PressKey("Return");
        game.WaitForLog("the card store", "The store is open.");
        Thread.Sleep(500);
    }

    /// <summary>
    /// Starts the game in developer mode, opens the console with F12 and selects a page by
    /// keyboard. Further arguments, such as a link, follow the developer option. The caller has to
    /// dispose the returned game.
    /// </summary>
    private GameProcess StartDeveloperPage(string pageName, params string[] arguments)
    {
        var game = new GameProcess(screen, folder, ["--developer", .. arguments]).WaitForFirstFrame();
        game.WaitForFarm();
        Thread.Sleep(1000);
        var farm = game.TakeScreenshot();
        game.PressKey("F12");
        // TryOpenDeveloperPanel uses the same limit of 0.3 to prove the opposite, so the two
        // values belong together.
        game.WaitFor("the developer console", () => game.TakeScreenshot().GetDifference(farm) > 0.3);
        game.FocusControl(pageName);
        game.PressKey("Return");
        return game;
    }

    private void TryOpenDeveloperPanel()
    {
        // On a new farm, a lesson could start and change the screen.
        AdvancedFarm.Save(folder);
        using var game = StartWithAdvancedFarm(out var farm);
        game.PressKey("F12");
        // There is no event to wait for when nothing should happen, so the console simply gets a
        // second in which it could appear.
        Thread.Sleep(1000);
        Require(SaveScreenshot("no-console", game.TakeScreenshot()).GetDifference(farm) < 0.3, "the console opens");
    }

    private void StartTwiceWithLink()
    {
        using var game = StartGame();
        // The other game has its own folder. With the same folder, its start would be passed on to
        // the first game instead of opening a second window.
        using var otherGame = new GameProcess(screen, Path.Combine(folder, "other")).WaitForFirstFrame();

        // The large window of another game covers the first one.
        otherGame.Resize(1300, 1000);
        // Taken while the first window is covered. If the second start brings it to the front, the
        // new screenshot has to differ clearly from this one.
        var coveredScreenshot = game.TakeScreenshot();
        using var secondStart = new GameProcess(screen, folder, "orchado:shop?from=mail");
        // The second process must end with exit code 0, because it only passes its link on and
        // leaves the rest to the running game.
        Require(secondStart.WaitForExit() == 0, $"the second start failed: {secondStart.Output}");
        game.WaitForLog("the link", "orchado:shop");
        Require(SaveScreenshot("front", game.TakeScreenshot()).GetDifference(coveredScreenshot) > 0.3, "the first window is still covered");
    }

    private void BringBackFromOtherDesktop()
    {
        using var game = StartGame();
        var windowArea = game.WindowArea;
        try
        {
            game.SwitchDesktop(1);
            // Shows that the game has noticed that its desktop is hidden before the second start
            // calls it back.
            game.WaitUntilIdle();
            using var secondStart = new GameProcess(screen, folder);
            Require(secondStart.WaitForExit() == 0, $"the second start failed: {secondStart.Output}");
            // The whole screen is captured, because the point is whether the window is visible on
            // the current desktop. An empty desktop would have few colours.
            Require(SaveScreenshot("fetched", game.TakeScreenshotOfScreen()).ColorCount > 100, "the game does not appear on this desktop");
            Require(game.WindowArea == windowArea, $"the window has moved from {windowArea} to {game.WindowArea}");
        }
        finally
        {
            // The screen is shared with the following scenarios, so the first desktop is shown
            // again even if a check fails.
            game.SwitchDesktop(0);
        }
    }

    private void OpenWithoutOpenGL()
    {
        using var game = StartGame();
        // The X server of this second screen runs without the GLX extension, so the game has to
        // draw without OpenGL there.
        using var screenWithoutOpenGL = new VirtualScreen("-extension", "GLX");
        // Both games run at the same time, so the second one needs its own folder to count as a
        // first start and not as a repeated one.
        var otherFolder = Directory.CreateDirectory(Path.Combine(folder, "plain")).FullName;
        using var gameWithoutOpenGL = new GameProcess(screenWithoutOpenGL.DisplayName, otherFolder).WaitForFirstFrame();
        SaveScreenshot("plain", gameWithoutOpenGL.TakeScreenshotOfScreen());
        Require(
            gameWithoutOpenGL.WindowArea == game.WindowArea,
            $"the window opens at {gameWithoutOpenGL.WindowArea}, but with OpenGL at {game.WindowArea}");
    }

    private void OpenWebStore()
    {
        const string StoreLink = "https://store.vrelworks.example/store-open/5120347?qv=spring&duuid=1";
        // The first link is a command-line argument and tests the start. The second one is sent
        // further below, while the farm is running.
        using var game = StartDeveloperPage("Web store", StoreLink);
        game.WaitForLog("the first link", "A link was received");
        Thread.Sleep(2000);
        // This picture serves twice: more than 0.3 difference means that the store is closed, and
        // less than 0.1 that the second link has opened it again.
        var storeScreenshot = SaveScreenshot("web-store", game.TakeScreenshotWithoutMovement());
        game.PressKey("Escape");
        game.WaitFor("the farm", () => game.TakeScreenshot().GetDifference(storeScreenshot) > 0.3);

        using var secondStart = new GameProcess(screen, folder, StoreLink);
        Require(secondStart.WaitForExit() == 0, $"the second start failed: {secondStart.Output}");
        game.WaitFor("the store", () => game.TakeScreenshot().GetDifference(storeScreenshot) < 0.1);
    }

    /// <summary>
    /// Closes the window right after the first frame, without waiting for the farm, so the exit
    /// must also work while the game is still loading.
    /// </summary>
    private void CloseWindow()
    {
        using var game = StartGame();
        game.Close();
        CheckExitWithoutError(game);
    }

    private void CloseWindowWhileSoundHangs()
    {
        // Slows the dummy sound driver of SDL down so far that it seems to hang. The variable is
        // set only for this process, so nothing has to be restored.
        var start = new ProcessStartInfo(GameProcess.ProgramFile) { Environment = { ["SDL_AUDIO_DUMMY_TIMESCALE"] = "100000" } };
        using var game = new GameProcess(screen, folder, start).WaitForFirstFrame();
        game.Close();
        CheckExitWithoutError(game);
    }

    private void Terminate()
    {
        using var game = StartGame();
        // The signal reaches a minimised game, so it must be handled even while nothing is drawn.
        game.Minimise();
        game.SendSignal("TERM");
        CheckExitWithoutError(game);
    }

    /// <summary>
    /// Includes the terminal output in the message, because it usually holds the reason for a wrong
    /// exit code.
    /// </summary>
    private static void CheckExitWithoutError(GameProcess game)
    {
        var exitCode = game.WaitForExit();
        Require(exitCode == 0, $"the exit code is {exitCode}: {game.Output}");
    }

    private void RestartAfterCrash()
    {
        using (var game = StartGame())
        {
            // A process cannot catch KILL, so it leaves its files behind as they are, and its exit
            // code says nothing here.
            game.SendSignal("KILL");
            game.WaitForExit();
        }

        // There is no further check: the scenario succeeds when StartGame sees the first frame
        // despite what the killed process left behind.
        using var restartedGame = StartGame();
    }

    private void StartWithoutScreen()
    {
        // The empty display name stands for a missing screen, so the program has to report the
        // problem in the terminal and not in a window.
        using var game = new GameProcess("", folder);
        Require(game.WaitForExit() == 1, "the exit code is not 1");
        Require(game.Output.Contains("needs a screen", StringComparison.Ordinal), $"the output is: {game.Output}");
    }

    private void UseCommandLineOptions()
    {
        (string Option, string ExpectedOutput, int ExpectedExitCode)[] cases =
        [
            ("--help", "--data FOLDER", 0),
            ("--version", "Orchado 1.", 0),
            ("--fast", "--fast", 1),
            ("--data", "--data needs a folder", 1),
            ("help", "'help'", 1),
        ];
        // Each case runs in a process of its own. The expected text only has to occur somewhere in
        // the output, so wrong options are checked by whether the message names them.
        foreach (var (option, expectedOutput, expectedExitCode) in cases)
        {
            using var game = new GameProcess(screen, folder, option);
            var exitCode = game.WaitForExit();
            var isExpected = exitCode == expectedExitCode && game.Output.Contains(expectedOutput, StringComparison.Ordinal);
            Require(isExpected, $"{option} ends with exit code {exitCode}: {game.Output}");
        }
    }

    private void UseInvalidFolder()
    {
        var file = Path.Combine(folder, "farm");
        // An ordinary file takes the place of the data folder, so the program cannot create or
        // open a folder at this path.
        File.WriteAllText(file, "");
        ExpectErrorDialog("box", file, file);
    }

    /// <summary>
    /// Creates a folder in place of the preferences file. While a deletion of data is pending, this causes the same error as a file that
    /// another program has locked.
    /// </summary>
    private void UseLockedFile()
    {
        var lockedFile = Directory.CreateDirectory(Path.Combine(folder, "held", "preferences"));
        var dataFolder = lockedFile.Parent!.FullName;
        // The marker makes a deletion pending, which the program tries to carry out at the start.
        // It then meets a folder where it expects the preferences file.
        File.WriteAllText(Path.Combine(dataFolder, "erase pending"), "");
        ExpectErrorDialog("box-held", dataFolder, $"another program is using the file {lockedFile.FullName}");
    }

    private void ExpectErrorDialog(string screenshot, string dataFolder, string expectedReason)
    {
        // The option names the folder under test, which differs from the scenario's own folder.
        using var game = new GameProcess(screen, folder, "--data", dataFolder);
        // A screen without a window has very few colours, so more than ten mean that the dialog
        // and its text are drawn.
        game.WaitFor("a dialog with a text", () => game.TakeScreenshotOfScreen().ColorCount > 10);
        SaveScreenshot(screenshot, game.TakeScreenshotOfScreen());
        game.PressKey("Return");
        // Return closes the dialog, and the program must then end with an error code instead of
        // going on to the farm.
        Require(game.WaitForExit() == 1, "the exit code is not 1");
        Require(game.Output.Contains(expectedReason, StringComparison.Ordinal), $"the output is: {game.Output}");
    }

    /// <summary>Returns the position of a ripe tomato after the farm has finished its start animation.</summary>
    private static (double X, double Y) FindTomato(GameProcess game)
    {
        game.WaitForFarm();
        (double X, double Y) position = default;

        // The hand of a lesson repeatedly covers the tomato, so it may not be found in two successive screenshots.
        var foundPositions = new HashSet<(double X, double Y)>();
        // Add returns false for a known position, so the wait ends once a place is found for the
        // second time. With the results A, B, A it ends at the third. The search moves over a
        // fixed grid, so the same plant gives exactly equal numbers, and a failed search adds
        // nothing.
        game.WaitFor("a tomato", () => game.TakeScreenshot().TryFindSpot(IsRed, FarmArea, out position) && !foundPositions.Add(position));
        return position;
    }

    /// <summary>Returns whether a colour is water, even if darkened by an overlay.</summary>
    private static bool IsWater(Color color) => color.B > color.G && color.G > color.R;

    /// <summary>
    /// The order green, red, blue cannot be confused with IsWater, which needs blue to be the
    /// strongest.
    /// </summary>
    private static bool IsMeadow(Color color) => color.G > color.R && color.R > color.B;

    /// <summary>Returns whether a colour is the blue of the keyboard focus frame.</summary>
    private static bool IsFocus(Color color) => Screenshot.AreSimilar(color, Color.Parse("#1d7fd6"));

    /// <summary>
    /// Green and blue must stay below half of the red: (0.8, 0.3, 0.2) passes, (0.8, 0.5, 0.2) does
    /// not. The orange sleeve of the lessons' hand has too much green to count.
    /// </summary>
    private static bool IsRed(Color color) => color.R > 0.45f && color.G < color.R / 2 && color.B < color.R / 2;

    /// <summary>
    /// The runner catches the exception and prints its message after the scenario's name, so the
    /// text should describe what went wrong and not what was expected.
    /// </summary>
    private static void Require(bool condition, string failureMessage)
    {
        if (!condition)
        {
            throw new InvalidOperationException(failureMessage);
        }
    }

    /// <summary>Requires that two successive screenshots differ, because the farm is never completely still.</summary>
    private static void RequireMovement(GameProcess game, string failureMessage) =>
        Require(game.TakeScreenshot().GetDifference(game.TakeScreenshot()) > 0, failureMessage);

    /// <summary>
    /// Uses the same folder at each call, so a second call within a scenario continues with the
    /// data of the first game. The caller has to dispose the game.
    /// </summary>
    private GameProcess StartGame() => new GameProcess(screen, folder).WaitForFirstFrame();

    /// <summary>
    /// Returns its argument so that a check can follow in the same expression. Names are shared by
    /// all scenarios, and a later picture replaces an earlier one of the same name, as in a second
    /// try.
    /// </summary>
    private Screenshot SaveScreenshot(string name, Screenshot screenshot)
    {
        screenshot.Save(Path.Combine(screenshotFolder, $"{name}.png"));
        return screenshot;
    }
}
