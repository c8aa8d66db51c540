using System.Diagnostics;
using Nexo;

namespace Play;

/// <summary>
/// The steps that are played with the real program. Each has its own data folder, and throws an exception if the result is wrong.
/// </summary>
internal sealed partial class Steps(string screen, string folder, string pictures)
{
    private static readonly (double X, double Y) Sickle = (0.906, 0.927);

    /// <summary>The part of the window that shows the middle of the farm.</summary>
    private static readonly Rect Field = new(0.1f, 0.35f, 0.8f, 0.35f);

    public static readonly (string Name, Action<Steps> Play)[] All =
    [
        ("The first window is as wide as the display allows and shows the game", steps => steps.Open()),
        ("A new player accepts the terms with the mouse", steps => steps.AcceptTerms()),
        ("A plant follows the mouse", steps => steps.DragPlant()),
        ("A new player completes all lessons with the mouse, even if the window is resized", steps => steps.Learn()),
        ("A new player completes all lessons in the window that opens at first", steps => steps.LearnInFirstWindow()),
        ("Harvested products are still there after a restart", steps => steps.Harvest()),
        ("Every menu of an advanced farm opens, and a tile is bought", steps => steps.VisitMenus()),
        ("Every menu opens in a wide window", steps => steps.VisitMenusInWideWindow()),
        ("The payment panel survives minimising and resizing, and the purchase is kept", steps => steps.BuyRemovalOfAds()),
        ("Dragging slowly on an advanced farm moves only the dragged item", steps => steps.Hesitate()),
        ("Plants can be merged while discoveries are shown", steps => steps.MergeOn()),
        ("Escape closes an open order, and then opens the settings", steps => steps.PutOrderAway()),
        ("A double click that closes a menu opens nothing behind the menu", steps => steps.CloseByDoubleClick()),
        ("A menu can be opened and used with the keyboard alone", steps => steps.UseKeyboard()),
        ("A wide window shows more of the island and the water around it", steps => steps.Widen()),
        ("A minimised game is idle and continues when it is restored", steps => steps.Minimise()),
        ("Under Wayland, a hidden game is idle and continues when it is shown or started again", steps => steps.RestUnderWayland()),
        ("An item that was being dragged when the window was minimised can be picked up again", steps => steps.TakeUpAgain()),
        ("An overlay over the farm pauses with the window, and the farm continues afterwards", steps => steps.CoverFarm()),
        ("Harvested products are kept even if no server responds", steps => steps.HarvestAlone()),
        ("Developers can sign a player in while the farm is running", steps => steps.SignIn()),
        ("A purchase by card is delivered even if the program was killed", steps => steps.PayByCard()),
        ("A second start brings the first window to the front and passes its link on", steps => steps.StartTwice()),
        ("A second start brings the game from another desktop", steps => steps.Fetch()),
        ("Without OpenGL, the window opens at the same position", steps => steps.OpenWithoutOpenGL()),
        ("A link opens the web store, both at the start and while the farm is running", steps => steps.VisitStore()),
        ("The developer console opens for developers only", steps => steps.AskForConsole()),
        ("Closing the window ends the program without an error", steps => steps.Close()),
        ("The window closes even if the sound system hangs", steps => steps.CloseBesideHangingLoudspeakers()),
        ("The system can end the program without an error", steps => steps.Terminate()),
        ("The program starts again after a crash", steps => steps.Crash()),
        ("Without a screen, the program prints the reason and ends", steps => steps.StartBlind()),
        ("Command-line options print their result to the terminal instead of a dialog", steps => steps.Ask()),
        ("A dialog names a data folder that cannot be used", steps => steps.RefuseFolder()),
        ("A dialog names a file that is locked by another program", steps => steps.RefuseHeldFile()),
    ];

    private void Open()
    {
        var farm = Path.Combine(folder, "new");
        using var game = new PlayedProgram(screen, farm).WaitForPicture();
        var picture = Keep("open", game.Look());
        Check(Math.Abs((picture.Width / (double)picture.Height) - 1.6) < 0.01, $"the window is {picture.Width} x {picture.Height}");
        Check(picture.Width is > VirtualScreen.Width * 4 / 5 and < VirtualScreen.Width, $"the window is {picture.Width} wide");
        Check(picture.Colours > 200, $"there are only {picture.Colours} colours");
        Check(picture.Change(game.Look()) > 0, "nothing moves");
        Check(Directory.GetFiles(Path.Combine(farm, "logs")).Length == 1, "there is no log");
    }

    private void AcceptTerms()
    {
        using var game = new PlayedProgram(screen, Path.Combine(folder, "new")).WaitForPicture();
        WaitForTerms(game);
        Keep("terms", game.Look());
        Check(!game.Output.Contains("can be played", StringComparison.Ordinal), "the farm does not wait until the terms are accepted");
        game.Click(NewPlayer.Accept.X, NewPlayer.Accept.Y);
        game.WaitForFarm();
        Check(game.Output.Split('\n').Length < 10, $"a normal start prints too many lines to the terminal: {game.Output}");
    }

    private static void WaitForTerms(PlayedProgram game)
    {
        game.WaitFor("the dialog with the terms", () => game.Output.Contains("The dialog TOSDialog is open", StringComparison.Ordinal));

        // Wait until the dialog has finished its opening animation.
        Thread.Sleep(1000);
    }

    private void Widen()
    {
        // The camera would be closer to a small farm.
        GrownFarm.Store(folder);
        using var game = StartGrownFarm(out var portrait);
        game.Resize(1200, 700);
        var wide = Keep("wide", game.Look());
        Check(wide.Width == 1200 && wide.Height == 700, $"the screenshot is {wide.Width} x {wide.Height}");
        Check(Picture.AreAlike(wide.At(0.5, 0.77), portrait.At(0.5, 0.77)), "the middle shows something else");
        (double X, double Y)[] corners = [(0.01, 0.01), (0.99, 0.01), (0.01, 0.99), (0.99, 0.99)];
        foreach (var (x, y) in corners)
        {
            Check(IsWater(wide.At(x, y)), $"the colour at {x}, {y} is {wide.At(x, y)}, which is not water");
        }

        Check(IsMeadow(wide.At(0.03, 0.18)) && IsMeadow(wide.At(0.97, 0.18)), "there is no meadow at the sides");
    }

    private void Minimise()
    {
        using var game = Start();
        game.WaitForFarm();
        game.Minimise();
        game.WaitForRest();
        game.Activate();
        Check(game.Look().Change(game.Look()) > 0, "nothing moves any more");

        game.Minimise();
        using var second = new PlayedProgram(screen, folder);
        second.WaitForEnd();
        Check(game.Look().Change(game.Look()) > 0, "a second start does not restore the window");
    }

    private void RestUnderWayland()
    {
        using var desktop = new WaylandDesktop(screen);
        using var game = desktop.Start(folder);
        game.WaitForFarm();
        desktop.TurnTo(2);
        game.WaitForRest();
        desktop.TurnTo(1);
        Check(Keep("wayland", game.LookAtScreen()).Change(game.LookAtScreen()) > 0, "nothing moves any more");

        desktop.TurnTo(2);
        game.WaitForRest();
        using var second = desktop.Start(folder);
        second.WaitForEnd();
        Check(Keep("wayland-second", game.LookAtScreen()).Change(game.LookAtScreen()) > 0, "a second start does not restore the window");
    }

    private void CoverFarm()
    {
        using var game = StartDeveloperPage("House style");
        game.GoTo("Practice cover");
        var farm = game.Look();
        game.PressKey("Return");
        game.WaitFor("the overlay", () => game.Look().Change(farm) > 0.2);
        var covered = Keep("cover", game.Look());
        var movingPart = covered.Change(game.Look());
        Check(movingPart < 0.05, $"{movingPart:P0} of the screenshot move behind the overlay");

        game.Minimise();
        game.WaitForRest();
        game.Activate();
        game.Resize(450, 800);
        Keep("cover-small", game.Look());
        game.PressKey("Escape");
        game.WaitForLog("the end of the overlay", "The practice cover was closed.");
        Check(game.Look().Change(game.Look()) > 0, "nothing moves any more");
    }

    private void HarvestAlone()
    {
        // No server listens on this port.
        Environment.SetEnvironmentVariable("ORCHADO_SERVERS", "http://127.0.0.1:9");
        try
        {
            Harvest();
        }
        finally
        {
            Environment.SetEnvironmentVariable("ORCHADO_SERVERS", null);
        }
    }

    private void SignIn()
    {
        using var game = StartDeveloperPage("Session");
        game.GoTo("Sign in");
        game.PressKey("Return");
        game.WaitForLog("the session", "is signed in.");
        Check(Keep("session", game.Look()).Change(game.Look()) > 0, "nothing moves any more");
    }

    private void PayByCard()
    {
        (double X, double Y) pay = (0.655, 0.74);
        using (var game = StartDeveloperPage("Cards"))
        {
            game.GoTo("The game dies when he has paid");
            game.PressKey("Return");
            OpenCardStore(game);
            game.GoTo("Chest of gold, $9.99");
            var page = game.Look();
            game.PressKey("Return");
            game.WaitFor("the payment sheet", () => game.Look().Change(page) > 0.3);
            Keep("payment", game.Look());
            game.Click(pay.X, pay.Y);
            game.WaitForEnd();
        }

        using var next = StartDeveloperPage("Cards");
        OpenCardStore(next);
        next.WaitForLog("the goods", "Chest of gold is paid and in the barn.");
    }

    private static void OpenCardStore(PlayedProgram game)
    {
        game.GoTo("Open the store");
        game.PressKey("Return");
        game.WaitForLog("the card store", "The store is open.");
        Thread.Sleep(500);
    }

    private PlayedProgram StartDeveloperPage(string name, params string[] arguments)
    {
        var game = new PlayedProgram(screen, folder, ["--developer", .. arguments]).WaitForPicture();
        game.WaitForFarm();
        Thread.Sleep(1000);
        var farm = game.Look();
        game.PressKey("F12");
        game.WaitFor("the developer panel", () => game.Look().Change(farm) > 0.3);
        game.GoTo(name);
        game.PressKey("Return");
        return game;
    }

    private void AskForConsole()
    {
        // On a new farm, a lesson could start and change the screen.
        GrownFarm.Store(folder);
        using var game = StartGrownFarm(out var farm);
        game.PressKey("F12");
        Thread.Sleep(1000);
        Check(Keep("no-console", game.Look()).Change(farm) < 0.3, "the console opens");
    }

    private void StartTwice()
    {
        using var first = Start();
        using var other = new PlayedProgram(screen, Path.Combine(folder, "other")).WaitForPicture();
        other.Resize(1300, 1000);
        var covered = first.Look();
        using var second = new PlayedProgram(screen, folder, "orchado:shop?from=mail");
        Check(second.WaitForEnd() == 0, $"the second start failed: {second.Output}");
        first.WaitForLog("the link", "orchado:shop");
        Check(Keep("front", first.Look()).Change(covered) > 0.3, "the first window is still covered");
    }

    private void Fetch()
    {
        using var game = Start();
        var windowArea = game.Place;
        try
        {
            game.TurnTo(1);
            game.WaitForRest();
            using var second = new PlayedProgram(screen, folder);
            Check(second.WaitForEnd() == 0, $"the second start failed: {second.Output}");
            Check(Keep("fetched", game.LookAtScreen()).Colours > 100, "the game does not appear on this desktop");
            Check(game.Place == windowArea, $"the window has moved from {windowArea} to {game.Place}");
        }
        finally
        {
            game.TurnTo(0);
        }
    }

    private void OpenWithoutOpenGL()
    {
        using var game = Start();
        using var screenWithoutOpenGL = new VirtualScreen("-extension", "GLX");
        var otherFolder = Directory.CreateDirectory(Path.Combine(folder, "plain")).FullName;
        using var gameWithoutOpenGL = new PlayedProgram(screenWithoutOpenGL.Name, otherFolder).WaitForPicture();
        Keep("plain", gameWithoutOpenGL.LookAtScreen());
        Check(gameWithoutOpenGL.Place == game.Place, $"the window opens at {gameWithoutOpenGL.Place}, but with OpenGL at {game.Place}");
    }

    private void VisitStore()
    {
        const string Link = "https://store.vrelworks.example/store-open/5120347?qv=spring&duuid=1";
        using var game = StartDeveloperPage("Web store", Link);
        game.WaitForLog("the first link", "A link has come");
        Thread.Sleep(2000);
        var store = Keep("web-store", game.LookAtRest());
        game.PressKey("Escape");
        game.WaitFor("the farm", () => game.Look().Change(store) > 0.3);

        using var second = new PlayedProgram(screen, folder, Link);
        Check(second.WaitForEnd() == 0, $"the second start failed: {second.Output}");
        game.WaitFor("the store", () => game.Look().Change(store) < 0.1);
    }

    private void Close()
    {
        using var game = Start();
        game.Close();
        CheckExitWithoutError(game);
    }

    private void CloseBesideHangingLoudspeakers()
    {
        var start = new ProcessStartInfo(PlayedProgram.ProgramFile) { Environment = { ["SDL_AUDIO_DUMMY_TIMESCALE"] = "100000" } };
        using var game = new PlayedProgram(screen, folder, start).WaitForPicture();
        game.Close();
        CheckExitWithoutError(game);
    }

    private void Terminate()
    {
        using var game = Start();
        game.Minimise();
        game.Signal("TERM");
        CheckExitWithoutError(game);
    }

    private static void CheckExitWithoutError(PlayedProgram game)
    {
        var exitCode = game.WaitForEnd();
        Check(exitCode == 0, $"the exit code is {exitCode}: {game.Output}");
    }

    private void Crash()
    {
        using (var game = Start())
        {
            game.Signal("KILL");
            game.WaitForEnd();
        }

        using var again = Start();
    }

    private void StartBlind()
    {
        using var game = new PlayedProgram("", folder);
        Check(game.WaitForEnd() == 1, "the exit code is not 1");
        Check(game.Output.Contains("needs a screen", StringComparison.Ordinal), $"the output is: {game.Output}");
    }

    private void Ask()
    {
        (string Option, string ExpectedOutput, int ExpectedExitCode)[] cases =
        [
            ("--help", "--data FOLDER", 0),
            ("--version", "Orchado 1.", 0),
            ("--fast", "--fast", 1),
            ("--data", "behind --data", 1),
            ("help", "'help'", 1),
        ];
        foreach (var (option, expectedOutput, expectedExitCode) in cases)
        {
            using var game = new PlayedProgram(screen, folder, option);
            var exitCode = game.WaitForEnd();
            var isExpected = exitCode == expectedExitCode && game.Output.Contains(expectedOutput, StringComparison.Ordinal);
            Check(isExpected, $"{option} ends with exit code {exitCode}: {game.Output}");
        }
    }

    private void RefuseFolder()
    {
        var file = Path.Combine(folder, "farm");
        File.WriteAllText(file, "");
        FailInBox("box", file, file);
    }

    /// <summary>
    /// Creates a folder in place of the preferences file, which fails like a file locked by another program while a deletion of data is
    /// pending.
    /// </summary>
    private void RefuseHeldFile()
    {
        var lockedFile = Directory.CreateDirectory(Path.Combine(folder, "held", "preferences"));
        var dataFolder = lockedFile.Parent!.FullName;
        File.WriteAllText(Path.Combine(dataFolder, "erase pending"), "");
        FailInBox("box-held", dataFolder, $"another program uses the file {lockedFile.FullName}");
    }

    private void FailInBox(string screenshot, string dataFolder, string expectedReason)
    {
        using var game = new PlayedProgram(screen, folder, "--data", dataFolder);
        game.WaitFor("a dialog with a text", () => game.LookAtScreen().Colours > 10);
        Keep(screenshot, game.LookAtScreen());
        game.PressKey("Return");
        Check(game.WaitForEnd() == 1, "the exit code is not 1");
        Check(game.Output.Contains(expectedReason, StringComparison.Ordinal), $"the output is: {game.Output}");
    }

    /// <summary>Returns the position of a ripe tomato after the farm has finished its start animation.</summary>
    private static (double X, double Y) FindTomato(PlayedProgram game)
    {
        game.WaitForFarm();
        (double X, double Y) position = default;

        // The hand of a lesson repeatedly covers the tomato, so it may not be found in two successive screenshots.
        var foundPositions = new HashSet<(double X, double Y)>();
        game.WaitFor("a tomato", () => game.Look().TryFind(IsRed, Field, out position) && !foundPositions.Add(position));
        return position;
    }

    /// <summary>Returns whether a colour is water, even if darkened by an overlay.</summary>
    private static bool IsWater(Color color) => color.B > color.G && color.G > color.R;

    private static bool IsMeadow(Color color) => color.G > color.R && color.R > color.B;

    /// <summary>Returns whether a colour is the blue of the keyboard focus frame.</summary>
    private static bool IsFocus(Color color) => Picture.AreAlike(color, Color.Parse("#1d7fd6"));

    private static bool IsRed(Color color) => color.R > 0.45f && color.G < color.R / 2 && color.B < color.R / 2;

    private static void Check(bool condition, string failureMessage)
    {
        if (!condition)
        {
            throw new InvalidOperationException(failureMessage);
        }
    }

    private PlayedProgram Start() => new PlayedProgram(screen, folder).WaitForPicture();

    private Picture Keep(string name, Picture picture)
    {
        picture.Save(Path.Combine(pictures, $"{name}.png"));
        return picture;
    }
}
