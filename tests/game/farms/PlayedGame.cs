using System.Diagnostics;
using System.Numerics;
using Backend;
using MenuSystem;
using Nexo;
using Nexo.Tests;
using Outside;
using Outside.Advertising;
using Outside.Shop;
using Play;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Advertising;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

/// <summary>
/// The whole game without a window, from its first scene on: with all services, menus and the shipped data, in a world of its own, played by
/// touches. It begins when the farm stands.
/// </summary>
internal sealed class PlayedGame : Farm
{
    private const double LongestStart = 30;
    private readonly bool _hasLessons;
    private readonly AdOutcome _loading;
    private PendingRequestTracker? _road;

    /// <param name="folder">Where the game is saved; a folder of its own if none is given.</param>
    /// <param name="prepare">Changes the surroundings before the game starts, such as the shop, which does not open by itself.</param>
    /// <param name="lessons">Whether the player is led through the first steps; otherwise everything is open from the start.</param>
    /// <param name="hasAds">Whether there is anything to show. Nobody sits before the ads: they end at once, as if they had been watched.</param>
    public PlayedGame(string? folder = null, Action? prepare = null, bool lessons = false, bool hasAds = false)
        : base(folder)
    {
        (_hasLessons, _loading) = (lessons, hasAds ? AdOutcome.Succeeded : AdOutcome.NoResponse);
        Start(prepare, null);
    }

    public List<string> Errors { get; } = [];

    /// <summary>The servers, which outlive a restart.</summary>
    public BackendState World { get; } = new(new BackendSettings
    {
        Clock = new GameClock(),
        AppIds = ["5120347"],
        Secret = Secrets.Get,
        Experiments = Resources.ReadText("Data/experiments")!,
        Products = Resources.ReadText("Data/StandaloneCatalogProduction")!,
        Pages = static language => Resources.ReadText($"texts/pages/{language}"),
        HasControls = true,
    });

    /// <summary>Whether requests to the servers are on their way.</summary>
    public bool IsAsking => _road!.IsBusy;

    public MenuManager Menus => Main.GetInstance().menuManager;

    public MenuType? OpenMenu => Menus.activeMenu?.type;

    /// <summary>The column on which the view begins.</summary>
    public int Middle => Config.grid.gridSize.x / 2;

    /// <summary>Where a cell is on the screen now.</summary>
    public Vector2 PointOf(int x, int y)
    {
        var place = Pool.grid.tiles[x, y].view.controller.position;
        return Camera.Main.WorldToScreen(new Vector2(place.X, place.Y));
    }

    public void Tap(int x, int y) => Host.Tap(PointOf(x, y));

    /// <summary>Drags from one cell to another.</summary>
    public void Drag((int X, int Y) from, (int X, int Y) to) => Host.Drag(PointOf(from.X, from.Y), PointOf(to.X, to.Y));

    /// <summary>Takes the sickle and draws it to a cell.</summary>
    public void Sweep(int x, int y)
    {
        var sickle = SceneObject.Find("harvester")!;
        var grip = Vector2.Transform(sickle.Get<Rectangle>()!.Area.Center, sickle.WorldMatrix);
        Host.Drag(Camera.Main.WorldToScreen(grip), PointOf(x, y));
    }

    /// <summary>Plays on until something is so; fails when it takes too long.</summary>
    public void RunUntil(Func<bool> isReached, double seconds = 10)
    {
        for (var left = seconds; !isReached(); left -= Host.FrameDuration)
        {
            if (left < 0)
            {
                throw new TimeoutException($"It has not happened in {seconds} seconds. Last log lines: {string.Join('\n', Log.TakeLast(10))}");
            }

            Host.RunFrames();
        }
    }

    /// <summary>Lets a video for a reward arrive.</summary>
    public void AwaitVideo()
    {
        var ads = GameServices.GetAdManager();
        ads.PrepareRewardedVideo();
        WaitWhile(() => !ads.CanShowRewardedVideo());
        Assert.True(ads.CanShowRewardedVideo());
    }

    /// <summary>Lets the servers keep up with a game that passes hours in a moment. One answer may lead to the next question.</summary>
    public void AwaitAnswers()
    {
        var quiet = 0;
        WaitWhile(() => (quiet = IsAsking ? 0 : quiet + 1) < 5);
    }

    /// <summary>Lets something appear for which only an answer of a server is missing.</summary>
    public void Await(string name) => Await(() => SceneObject.Find(name) != null);

    /// <summary>Lets something happen for which only an answer of a server is missing. The game's time stands still, so what waits for a timer never comes.</summary>
    public void Await(Func<bool> hasHappened)
    {
        WaitWhile(() => !hasHappened());
        Assert.True(hasHappened());
    }

    /// <summary>Plants something on every field but two.</summary>
    public void FillFields()
    {
        var fields = Pool.GetGroup(GameMatcher.Tile).Entities.Count(static e => e.tile.data.isBought);
        for (var free = fields - Pool.GetGroup(GameMatcher.Crop).Count; free > 2; free--)
        {
            CropUtils.BuyCrop("tomato", 1, false);
        }
    }

    /// <summary>Quits as closing the window does, and starts again after a while.</summary>
    public void Restart(TimeSpan away = default, Action? prepare = null)
    {
        var now = Host.Now + away;
        Host.Dispose();
        Start(prepare, now);
    }

    /// <summary>What a crash at this moment would leave, in a folder of its own within that of the game.</summary>
    public string CopyOfTheSavedGame()
    {
        var copy = Directory.CreateDirectory(Path.Combine(Folder, $"{Guid.NewGuid()}")).FullName;
        try
        {
            foreach (var file in Directory.GetFiles(Folder, "preferences*"))
            {
                File.Copy(file, Path.Combine(copy, Path.GetFileName(file)));
            }

            return copy;
        }
        catch (FileNotFoundException)
        {
            // Another thread has just put a new file in the place of the old one.
            return CopyOfTheSavedGame();
        }
    }

    public override void Dispose()
    {
        base.Dispose();
        World.Dispose();
    }

    private void Start(Action? prepare, DateTimeOffset? now)
    {
        Host = new HeadlessHost(
            () =>
            {
                EngineConsole.PrintFilter = static (_, kind) => kind is not (MessageKind.Log or MessageKind.Warning);
                EngineConsole.MessageLogged += Note;
                WebGateway.Handler = _road = new PendingRequestTracker(World.CreateHandler());
                PlatformServices.Shop = new SilentShop();
                PlatformServices.Ads.Settings = new AdSimulationSettings { Load = _loading, LoadSeconds = 0, Viewer = AdViewer.WatchesToEnd };
                prepare?.Invoke();
                FirstScene.Build();
                if (!_hasLessons)
                {
                    SceneObject.Create("old hand").Add<OldHand>();
                }
            },
            Folder);
        Host.Now = now ?? Host.Now;
        NewPlayer.AcceptTerms(Host);
        AwaitServers();
        RunUntil(static () => SavedGame.HasFarm, LongestStart);
        AwaitServers();
        Host.RunFrames(3);
        EngineConsole.PrintFilter = null;
    }

    /// <summary>
    /// The servers work in real time, of which a game passes minutes in a moment: its requests would run out of time. So it hardly moves on,
    /// unless they are as slow as the test wants them.
    /// </summary>
    private void AwaitServers()
    {
        WaitWhile(static () => !ServiceLocator.Instance.HasService<IPallixPrefetchService>());
        var isBeforeFarm = Main.tutorialController == null;
        var (hasEnded, isSlow) = (false, World.Faults.All.Count > 0);
        ServiceLocator.Instance.GetService<IQdkService>().WhenLoggedIn(_ => hasEnded = true, true);
        var prefetch = ServiceLocator.Instance.GetService<IPallixPrefetchService>();
        bool IsBusy() => !hasEnded || prefetch.InProgress || !(isBeforeFarm || isSlow || AdsHaveStarted());
        WaitWhile(() => IsBusy() && isBeforeFarm == (Main.tutorialController == null), isSlow ? 0.01 : 1e-6);
    }

    /// <summary>Runs frames for a while of real time, in which the game hardly moves on.</summary>
    private void WaitWhile(Func<bool> isBusy, double secondsPerFrame = 1e-6)
    {
        var step = Host.FrameDuration;
        Host.FrameDuration = secondsPerFrame;
        for (var watch = Stopwatch.StartNew(); isBusy() && watch.Elapsed.TotalSeconds < LongestStart; Thread.Yield())
        {
            Host.RunFrames();
        }

        Host.FrameDuration = step;
    }

    private static bool AdsHaveStarted() => PlatformServices.Ads.Settings.Start != AdOutcome.Succeeded
        || (ServiceLocator.Instance.HasService<IAdvertisingService>() && GameServices.GetAdService().HasReportedInitialization);

    private void Note(string message, string details, MessageKind kind)
    {
        Log.Enqueue(message);
        if (kind is MessageKind.Error or MessageKind.Exception)
        {
            Errors.Add($"{message}\n{details}");
        }
    }

    /// <summary>Knows all lessons from the frame on in which the farm stands. One that has begun would block it for good.</summary>
    private sealed class OldHand : Component
    {
        protected override void OnLateUpdate()
        {
            if (Main.tutorialController is { } lessons)
            {
                lessons.Disable();
                Array.ForEach(ConfigUtils.config.tutorials!, static lesson => lesson.isCompleted = true);
                Main.tutorialController = new TutorialController(ConfigUtils.config.tutorials!);
                Object.Destroy();
            }
        }
    }

    private sealed class SilentShop : IShop
    {
        public void Open(IReadOnlyList<ShopArticle> wanted, IShopListener customer)
        {
        }
    }

    /// <summary>The clock of whichever host runs the game at the moment. The servers do not follow a developer who sets it ahead.</summary>
    private sealed class GameClock : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => Clock.Source.GetUtcNow() - Clock.SkippedTime;

        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
            Clock.Source.CreateTimer(callback, state, dueTime, period);
    }
}
