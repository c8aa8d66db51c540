using System.Diagnostics;
using Nexo;

namespace Play;

/// <summary>What a player does with the program, each with a fresh data folder, and what he must see.</summary>
internal sealed partial class Steps(string screen, string folder, string pictures)
{
    private static readonly Rect Field = new(0.1f, 0.35f, 0.8f, 0.35f);

    public static readonly (string Name, Action<Steps> Play)[] All =
    [
        ("The first window is as wide as the display allows and shows the game", steps => steps.Open()),
        ("A new player accepts the terms with the mouse", steps => steps.AcceptTerms()),
        ("A plant follows the mouse", steps => steps.DragPlant()),
        ("A new player learns everything with the mouse, also when the window changes", steps => steps.Learn()),
        ("A new player learns everything in the window in which the game opens", steps => steps.LearnInFirstWindow()),
        ("What was harvested is there after the next start", steps => steps.Harvest()),
        ("Every menu of a grown farm opens, and a tile is bought", steps => steps.VisitMenus()),
        ("Every menu opens in a wide window", steps => steps.VisitMenusInWideWindow()),
        ("The panel of the shop outlives a minimised and a smaller window, and what is bought stays", steps => steps.BuyRemovalOfAds()),
        ("A slow hand on a grown farm moves only what it holds", steps => steps.Hesitate()),
        ("One merge follows the other while discoveries are shown", steps => steps.MergeOn()),
        ("Escape puts an open order away, and then opens the settings", steps => steps.PutOrderAway()),
        ("A double click that closes a menu opens nothing behind it", steps => steps.CloseByDoubleClick()),
        ("The keyboard alone opens a menu and leads through it", steps => steps.UseKeyboard()),
        ("A wide window shows more of the island and the water around it", steps => steps.Widen()),
        ("A minimised game rests and comes back", steps => steps.Minimise()),
        ("Under Wayland a game that nobody sees rests, and comes back by itself and by a second start", steps => steps.RestUnderWayland()),
        ("What was in the hand when the window went can be picked up at once", steps => steps.TakeUpAgain()),
        ("What covers the farm rests with the window, and the farm comes back", steps => steps.CoverFarm()),
        ("What was harvested stays also where no server answers", steps => steps.HarvestAlone()),
        ("Developers sign a player in while the farm goes on", steps => steps.SignIn()),
        ("What was paid by card is there after the program was killed", steps => steps.PayByCard()),
        ("A second start brings the first window to the front, with its link", steps => steps.StartTwice()),
        ("A second start brings the game from another desktop", steps => steps.Fetch()),
        ("Without OpenGL the window opens at the same place", steps => steps.OpenWithoutOpenGL()),
        ("A link leads into the web store, at the start and while the farm runs", steps => steps.VisitStore()),
        ("The developers' console opens for nobody else", steps => steps.AskForConsole()),
        ("Closing the window ends the program well", steps => steps.Close()),
        ("Loudspeakers that hang keep no window open", steps => steps.CloseBesideHangingLoudspeakers()),
        ("The system can end the program well", steps => steps.Terminate()),
        ("After a crash the program starts again", steps => steps.Crash()),
        ("Without a screen it says so", steps => steps.StartBlind()),
        ("A terminal gets its answer without a box", steps => steps.Ask()),
        ("A folder that cannot be used is named in a box", steps => steps.RefuseFolder()),
        ("A file that another program holds is named in a box", steps => steps.RefuseHeldFile()),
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
        game.WaitFor("the question", () => game.Output.Contains("The dialog TOSDialog is open", StringComparison.Ordinal));
        Thread.Sleep(1000);
        Keep("terms", game.Look());
        Check(!game.Output.Contains("can be played", StringComparison.Ordinal), "the farm does not wait for the answer");
        game.Click(NewPlayer.Accept.X, NewPlayer.Accept.Y);
        game.WaitFor("the farm", () => game.Output.Contains("can be played", StringComparison.Ordinal));
        Check(game.Output.Split('\n').Length < 10, $"a start without a fault fills the terminal: {game.Output}");
    }

    private void Widen()
    {
        // A small farm would be seen from nearer there.
        GrownFarm.Store(folder);
        using var game = StartGrownFarm(out var portrait);
        game.Resize(1200, 700);
        var wide = Keep("wide", game.Look());
        Check(wide.Width == 1200 && wide.Height == 700, $"the picture is {wide.Width} x {wide.Height}");
        Check(Picture.AreAlike(wide.At(0.5, 0.77), portrait.At(0.5, 0.77)), "the middle shows something else");
        foreach (var (x, y) in ((double, double)[])[(0.01, 0.01), (0.99, 0.01), (0.01, 0.99), (0.99, 0.99)])
        {
            Check(IsWater(wide.At(x, y)), $"there is no water at {x}, {y} but {wide.At(x, y)}");
        }

        Check(new[] { 0.03, 0.97 }.All(x => IsMeadow(wide.At(x, 0.18))), "there is no meadow at the sides");
    }

    private void Minimise()
    {
        using var game = Start();
        game.WaitFor("the farm", () => game.Output.Contains("can be played", StringComparison.Ordinal));
        game.Minimise();
        game.WaitForRest();
        game.Activate();
        Check(game.Look().Change(game.Look()) > 0, "nothing moves any more");

        game.Minimise();
        using var second = new PlayedProgram(screen, folder);
        second.WaitForEnd();
        Check(game.Look().Change(game.Look()) > 0, "a second start does not bring it back");
    }

    private void RestUnderWayland()
    {
        using var desktop = new WaylandDesktop(screen);
        using var game = desktop.Start(folder);
        game.WaitFor("the farm", () => game.Output.Contains("can be played", StringComparison.Ordinal));
        desktop.TurnTo(2);
        game.WaitForRest();
        desktop.TurnTo(1);
        Check(Keep("wayland", game.LookAtScreen()).Change(game.LookAtScreen()) > 0, "nothing moves any more");

        desktop.TurnTo(2);
        game.WaitForRest();
        using var second = desktop.Start(folder);
        second.WaitForEnd();
        Check(Keep("wayland-second", game.LookAtScreen()).Change(game.LookAtScreen()) > 0, "a second start does not bring it back");
    }

    private void CoverFarm()
    {
        using var game = StartDeveloperPage("House style");
        game.GoTo("Simulated overlay");
        var farm = game.Look();
        game.PressKey("Return");
        game.WaitFor("the cover", () => game.Look().Change(farm) > 0.2);
        var covered = Keep("cover", game.Look());
        var seconds = covered.Change(game.Look());
        Check(seconds < 0.05, $"{seconds:P0} of the picture move below the cover");

        game.Minimise();
        game.WaitForRest();
        game.Activate();
        game.Resize(450, 800);
        Keep("cover-small", game.Look());
        game.PressKey("Escape");
        game.WaitFor("the answer", () => game.Log.Contains("The simulated overlay was closed.", StringComparison.Ordinal));
        Check(game.Look().Change(game.Look()) > 0, "nothing moves any more");
    }

    private void HarvestAlone()
    {
        // Nobody listens at this port.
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
        game.WaitFor("the session", () => game.Log.Contains("is signed in.", StringComparison.Ordinal));
        Check(Keep("session", game.Look()).Change(game.Look()) > 0, "nothing moves any more");
    }

    private void PayByCard()
    {
        (double X, double Y) pay = (0.655, 0.74);
        using (var game = StartDeveloperPage("Cards"))
        {
            game.GoTo("Kill the game after payment");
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
        next.WaitFor("the goods", () => next.Log.Contains("Chest of gold is paid and in the barn.", StringComparison.Ordinal));
    }

    private static void OpenCardStore(PlayedProgram game)
    {
        game.GoTo("Open the store");
        game.PressKey("Return");
        game.WaitFor("the card store", () => game.Log.Contains("The store is open.", StringComparison.Ordinal));
        Thread.Sleep(500);
    }

    private PlayedProgram StartDeveloperPage(string name, params string[] arguments)
    {
        var game = new PlayedProgram(screen, folder, ["--developer", .. arguments]).WaitForPicture();
        game.WaitFor("the farm", () => game.Output.Contains("can be played", StringComparison.Ordinal));
        Thread.Sleep(1000);
        var farm = game.Look();
        game.PressKey("F12");
        game.WaitFor("the panel", () => game.Look().Change(farm) > 0.3);
        game.GoTo(name);
        game.PressKey("Return");
        return game;
    }

    private void AskForConsole()
    {
        // On a new farm a lesson may begin meanwhile.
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
        first.WaitFor("the link", () => first.Log.Contains("orchado:shop", StringComparison.Ordinal));
        Check(Keep("front", first.Look()).Change(covered) > 0.3, "the first window is still covered");
    }

    private void Fetch()
    {
        using var game = Start();
        var place = game.Place;
        try
        {
            game.TurnTo(1);
            game.WaitForRest();
            using var second = new PlayedProgram(screen, folder);
            Check(second.WaitForEnd() == 0, $"the second start failed: {second.Output}");
            Check(Keep("fetched", game.LookAtScreen()).Colours > 100, "the game has not come");
            Check(game.Place == place, $"it has moved from {place} to {game.Place}");
        }
        finally
        {
            game.TurnTo(0);
        }
    }

    private void OpenWithoutOpenGL()
    {
        using var game = Start();
        using var plainScreen = new VirtualScreen("-extension", "GLX");
        using var plainGame = new PlayedProgram(plainScreen.Name, Directory.CreateDirectory(Path.Combine(folder, "plain")).FullName).WaitForPicture();
        Keep("plain", plainGame.LookAtScreen());
        Check(plainGame.Place == game.Place, $"it opens at {plainGame.Place}, and else at {game.Place}");
    }

    private void VisitStore()
    {
        const string Link = "https://store.vrelworks.example/store-open/5120347?qv=spring&duuid=1";
        using var game = StartDeveloperPage("Web store", Link);
        game.WaitFor("the first link", () => game.Log.Contains("A link was received", StringComparison.Ordinal));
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
        var code = game.WaitForEnd();
        Check(code == 0, $"it ended with {code}: {game.Output}");
    }

    private void CloseBesideHangingLoudspeakers()
    {
        var start = new ProcessStartInfo(PlayedProgram.ProgramFile) { Environment = { ["SDL_AUDIO_DUMMY_TIMESCALE"] = "100000" } };
        using var game = new PlayedProgram(screen, folder, start).WaitForPicture();
        game.Close();
        var code = game.WaitForEnd();
        Check(code == 0, $"it ended with {code}: {game.Output}");
    }

    private void Terminate()
    {
        using var game = Start();
        game.Minimise();
        game.Signal("TERM");
        var code = game.WaitForEnd();
        Check(code == 0, $"it ended with {code}: {game.Output}");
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
        Check(game.WaitForEnd() == 1, "it did not fail");
        Check(game.Output.Contains("needs a screen", StringComparison.Ordinal), $"it said: {game.Output}");
    }

    private void Ask()
    {
        (string Question, string Answer, int Code)[] talk =
        [
            ("--help", "--data FOLDER", 0),
            ("--version", "Orchado 1.", 0),
            ("--fast", "--fast", 1),
            ("--data", "behind --data", 1),
            ("help", "'help'", 1),
        ];
        foreach (var (question, answer, expected) in talk)
        {
            using var game = new PlayedProgram(screen, folder, question);
            var code = game.WaitForEnd();
            Check(code == expected && game.Output.Contains(answer, StringComparison.Ordinal), $"{question} ends with {code}: {game.Output}");
        }
    }

    private void RefuseFolder()
    {
        var file = Path.Combine(folder, "farm");
        File.WriteAllText(file, "");
        FailInBox("box", file, file);
    }

    /// <summary>A folder in the place of the preferences stands for a program that holds them while a deletion is to be finished.</summary>
    private void RefuseHeldFile()
    {
        var held = Directory.CreateDirectory(Path.Combine(folder, "held", "preferences"));
        File.WriteAllText(Path.Combine(held.Parent!.FullName, "erase pending"), "");
        FailInBox("box-held", held.Parent.FullName, $"another program uses the file {held.FullName}");
    }

    private void FailInBox(string picture, string data, string reason)
    {
        using var game = new PlayedProgram(screen, folder, "--data", data);
        game.WaitFor("a box with a sentence", () => game.LookAtScreen().Colours > 10);
        Keep(picture, game.LookAtScreen());
        game.PressKey("Return");
        Check(game.WaitForEnd() == 1, "it did not fail");
        Check(game.Output.Contains(reason, StringComparison.Ordinal), $"it said: {game.Output}");
    }

    /// <summary>The place of a ripe tomato, once the farm has come to rest after its start.</summary>
    private static (double X, double Y) FindTomato(PlayedProgram game)
    {
        game.WaitFor("the farm", () => game.Output.Contains("can be played", StringComparison.Ordinal));
        (double X, double Y) place = default;

        // The hand of a lesson passes over it again and again, so the same place need not be seen twice in a row.
        var seen = new HashSet<(double X, double Y)>();
        game.WaitFor("a tomato", () => game.Look().TryFind(IsRed, Field, out place) && !seen.Add(place));
        return place;
    }

    /// <summary>Water is water under a veil too.</summary>
    private static bool IsWater(Color color) => color.B > color.G && color.G > color.R;

    private static bool IsMeadow(Color color) => color.G > color.R && color.R > color.B;

    /// <summary>The blue of the frame around what has the focus.</summary>
    private static bool IsFocus(Color color) => Picture.AreAlike(color, Color.Parse("#1d7fd6"));

    private static bool IsRed(Color color) => color.R > 0.45f && color.G < color.R / 2 && color.B < color.R / 2;

    private static void Check(bool isAsExpected, string otherwise)
    {
        if (!isAsExpected)
        {
            throw new InvalidOperationException(otherwise);
        }
    }

    private PlayedProgram Start() => new PlayedProgram(screen, folder).WaitForPicture();

    private Picture Keep(string name, Picture picture)
    {
        picture.Save(Path.Combine(pictures, $"{name}.png"));
        return picture;
    }
}
