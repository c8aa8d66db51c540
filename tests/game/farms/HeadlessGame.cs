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
/// The whole game without a window: all services, the menus, the shipped data and its own backend, controlled by simulated touches. The
/// constructor returns when the farm has loaded.
/// </summary>
internal sealed class HeadlessGame : TestFarm
{
    private const double StartTimeoutSeconds = 30;

    /// <summary>A frame duration, in seconds, that is so short that game time barely advances.</summary>
    private const double MinFrameDuration = 1e-6;

    private readonly bool _hasTutorial;
    private readonly AdOutcome _adLoadOutcome;
    private PendingRequestTracker? _requestTracker;

    /// <param name="folder">The folder in which the game is saved, or null for a temporary folder.</param>
    /// <param name="configure">Changes the platform services before the game starts. Without a change, the shop never opens.</param>
    /// <param name="hasTutorial">Whether the game starts with the tutorial. Otherwise, all lessons are completed.</param>
    /// <param name="hasAds">Whether advertisements are available. They end at once, as if the player had watched them.</param>
    public HeadlessGame(string? folder = null, Action? configure = null, bool hasTutorial = false, bool hasAds = false)
        : base(folder)
    {
        _hasTutorial = hasTutorial;
        _adLoadOutcome = hasAds ? AdOutcome.Succeeded : AdOutcome.NoResponse;
        Start(configure, startTime: null);
    }

    public List<string> Errors { get; } = [];

    /// <summary>The backend, which keeps running while the game restarts.</summary>
    public BackendState Backend { get; } = new(new BackendSettings
    {
        Clock = new HostClock(),
        AppIds = ["5120347"],
        GetSecret = Secrets.Get,
        Experiments = Resources.ReadText("Data/experiments")!,
        Products = Resources.ReadText("Data/StandaloneCatalogProduction")!,
        FindPageTexts = static language => Resources.ReadText($"texts/pages/{language}"),
        HasDeveloperAccess = true,
    });

    /// <summary>Whether requests to the backend are pending.</summary>
    public bool HasPendingRequests => _requestTracker!.IsBusy;

    public MenuManager Menus => Main.GetInstance().menuManager;

    public MenuType? ActiveMenu => Menus.activeMenu?.type;

    /// <summary>The middle column of the grid, on which the camera is centred at startup.</summary>
    public int CenterColumn => Config.grid.gridSize.x / 2;

    /// <summary>Returns the current screen position of a cell.</summary>
    public Vector2 GetScreenPosition(int x, int y)
    {
        var position = Pool.grid.tiles[x, y].view.controller.position;
        return Camera.Main.WorldToScreen(new Vector2(position.X, position.Y));
    }

    public void Tap(int x, int y) => Host.Tap(GetScreenPosition(x, y));

    /// <summary>Drags from one cell to another.</summary>
    public void Drag((int X, int Y) from, (int X, int Y) to) => Host.Drag(GetScreenPosition(from.X, from.Y), GetScreenPosition(to.X, to.Y));

    /// <summary>Drags the sickle to a cell, which harvests the item there.</summary>
    public void DragSickleTo(int x, int y)
    {
        var sickle = SceneObject.Find("harvester")!;
        var sickleCenter = Vector2.Transform(sickle.Get<UiTransform>()!.Area.Center, sickle.WorldMatrix);
        Host.Drag(Camera.Main.WorldToScreen(sickleCenter), GetScreenPosition(x, y));
    }

    /// <summary>
    /// Runs frames until the condition is met. Throws a <see cref="TimeoutException"/> if that takes too long in game time.
    /// </summary>
    public void RunUntil(Func<bool> condition, double timeoutSeconds = 10)
    {
        for (var remainingSeconds = timeoutSeconds; !condition(); remainingSeconds -= Host.FrameDuration)
        {
            if (remainingSeconds < 0)
            {
                var lastLogLines = string.Join('\n', Log.TakeLast(10));
                throw new TimeoutException($"The condition was not met within {timeoutSeconds} seconds. Last log lines: {lastLogLines}");
            }

            Host.RunFrames();
        }
    }

    /// <summary>Loads a rewarded video and waits until it can be shown.</summary>
    public void WaitForRewardedVideo()
    {
        var ads = GameServices.GetAdManager();
        ads.PrepareRewardedVideo();
        WaitWhile(() => !ads.CanShowRewardedVideo());
        Assert.True(ads.CanShowRewardedVideo());
    }

    /// <summary>
    /// Waits until no request to the backend is pending. Checks several frames in a row, because a response may cause another request.
    /// </summary>
    /// <remarks>Needed after a test has skipped hours of game time, because the backend works in real time.</remarks>
    public void WaitForPendingRequests()
    {
        const int RequiredIdleFrames = 5;
        var idleFrames = 0;
        WaitWhile(IsStillBusy);

        bool IsStillBusy()
        {
            idleFrames = HasPendingRequests ? 0 : idleFrames + 1;
            return idleFrames < RequiredIdleFrames;
        }
    }

    /// <summary>Waits until an object appears that depends on a response from the backend.</summary>
    public void WaitFor(string name) => WaitFor(() => SceneObject.Find(name) != null);

    /// <summary>
    /// Waits until a condition is met that depends on a response from the backend. Game time stands still, so timers do not elapse.
    /// </summary>
    public void WaitFor(Func<bool> condition)
    {
        WaitWhile(() => !condition());
        Assert.True(condition());
    }

    /// <summary>Plants tomatoes until only two of the bought tiles are free.</summary>
    public void PlantAllButTwoTiles()
    {
        var boughtTileCount = Pool.GetGroup(GameMatcher.Tile).Entities.Count(static tile => tile.tile.data.isBought);
        for (var freeTileCount = boughtTileCount - Pool.GetGroup(GameMatcher.Crop).Count; freeTileCount > 2; freeTileCount--)
        {
            CropUtils.BuyCrop("tomato", level: 1, spendCoin: false);
        }
    }

    /// <summary>Quits the game as if the player had closed the window, and starts it again after the given time.</summary>
    public void Restart(TimeSpan timeAway = default, Action? configure = null)
    {
        var now = Host.Now + timeAway;
        Host.Dispose();
        Start(configure, now);
    }

    /// <summary>
    /// Copies the saved game as a crash would leave it at this moment. Returns the path of the copy, a new folder inside the game's folder.
    /// </summary>
    public string CopySavedGame()
    {
        var copyFolder = Directory.CreateDirectory(Path.Combine(Folder, $"{Guid.NewGuid()}")).FullName;
        try
        {
            foreach (var file in Directory.GetFiles(Folder, "preferences*"))
            {
                File.Copy(file, Path.Combine(copyFolder, Path.GetFileName(file)));
            }

            return copyFolder;
        }
        catch (FileNotFoundException)
        {
            // Try again, because another thread has just replaced a file.
            return CopySavedGame();
        }
    }

    public override void Dispose()
    {
        base.Dispose();
        Backend.Dispose();
    }

    private void Start(Action? configure, DateTimeOffset? startTime)
    {
        Host = new HeadlessHost(
            () =>
            {
                EngineConsole.PrintFilter = static (_, kind) => kind is not (MessageKind.Log or MessageKind.Warning);
                EngineConsole.MessageLogged += RecordMessage;
                _requestTracker = new PendingRequestTracker(Backend.CreateHandler());
                SharedHttp.Handler = _requestTracker;
                PlatformServices.Shop = new UnresponsiveShop();
                PlatformServices.Ads.Settings = new AdSimulationSettings
                {
                    Load = _adLoadOutcome,
                    LoadSeconds = 0,
                    Viewer = AdViewerBehavior.WatchesToEnd,
                };
                configure?.Invoke();
                FirstScene.Build();
                if (!_hasTutorial)
                {
                    SceneObject.Create("tutorial skipper").Add<TutorialSkipper>();
                }
            },
            Folder);
        Host.Now = startTime ?? Host.Now;
        NewPlayer.AcceptTerms(Host);
        WaitForStartupRequests();
        RunUntil(HasFarmOrWait, StartTimeoutSeconds);
        WaitForStartupRequests();
        Host.RunFrames(3);
        EngineConsole.PrintFilter = null;

        bool HasFarmOrWait()
        {
            if (Backend.Faults.All.Count == 0)
            {
                // The backend responds in real time. On a busy computer, a request would otherwise time out in game time.
                WaitWhile(() => HasPendingRequests && !SavedGame.HasFarm);
            }

            return SavedGame.HasFarm;
        }
    }

    /// <summary>
    /// Waits in real time until the game has signed in and finished its first requests. Game time barely advances, because these requests
    /// would time out otherwise. It advances faster only if the test simulates backend faults.
    /// </summary>
    private void WaitForStartupRequests()
    {
        WaitWhile(static () => !ServiceLocator.Instance.HasService<IPallixPrefetchService>());
        var prefetch = ServiceLocator.Instance.GetService<IPallixPrefetchService>();
        var hadFarm = HasFarm();
        var hasFaults = Backend.Faults.All.Count > 0;

        var hasLoggedIn = false;
        ServiceLocator.Instance.GetService<IQdkService>()
            .WhenLoggedIn(_ => hasLoggedIn = true, invokeImmediatelyOnPreviousLoginError: true);

        // If the farm appears before these requests have finished, the wait ends, and the caller waits again.
        WaitWhile(() => IsStarting() && HasFarm() == hadFarm, hasFaults ? 0.01 : MinFrameDuration);

        static bool HasFarm() => Main.tutorialController != null;

        bool IsStarting()
        {
            var waitsForAds = hadFarm && !hasFaults && !HaveAdsStarted();
            return !hasLoggedIn || prefetch.InProgress || waitsForAds;
        }
    }

    /// <summary>
    /// Runs frames in real time until the condition is false or the startup timeout has expired. Game time barely advances.
    /// </summary>
    private void WaitWhile(Func<bool> condition, double secondsPerFrame = MinFrameDuration)
    {
        var frameDuration = Host.FrameDuration;
        Host.FrameDuration = secondsPerFrame;
        var stopwatch = Stopwatch.StartNew();
        while (condition() && stopwatch.Elapsed.TotalSeconds < StartTimeoutSeconds)
        {
            Host.RunFrames();
            Thread.Yield();
        }

        Host.FrameDuration = frameDuration;
    }

    private static bool HaveAdsStarted() => PlatformServices.Ads.Settings.Start != AdOutcome.Succeeded
        || (ServiceLocator.Instance.HasService<IAdvertisingService>() && GameServices.GetAdService().HasReportedInitialization);

    private void RecordMessage(string message, string details, MessageKind kind)
    {
        Log.Enqueue(message);
        if (kind is MessageKind.Error or MessageKind.Exception)
        {
            Errors.Add($"{message}\n{details}");
        }
    }

    /// <summary>
    /// Completes all lessons in the first frame of the farm, because a lesson that has started would block the farm permanently.
    /// </summary>
    private sealed class TutorialSkipper : Component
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

    private sealed class UnresponsiveShop : IShop
    {
        public void Open(IReadOnlyList<ShopProductDefinition> definitions, IShopListener listener)
        {
        }
    }

    /// <summary>The clock of the host that is running the game, excluding any time that a developer has skipped.</summary>
    private sealed class HostClock : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => Clock.Source.GetUtcNow() - Clock.SkippedTime;

        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
            Clock.Source.CreateTimer(callback, state, dueTime, period);
    }
}
