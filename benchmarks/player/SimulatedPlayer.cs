using Game;
using MenuSystem;
using Nexo;
using Play;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>
/// Plays the whole game like a sensible player, without a window or network: one action after another, each taking as long as a real player
/// would need.
/// </summary>
internal sealed partial class SimulatedPlayer : IDisposable
{
    /// <summary>The duration of a frame. Long frames make the simulation faster: a month takes half a minute.</summary>
    private const double FrameSeconds = 0.25;

    private readonly HeadlessHost _host;
    private readonly double _durationFactor;

    /// <param name="seed">The random seed.</param>
    /// <param name="durationFactor">The factor for the duration of all actions: 1 for a fast player, 2 for a slow one.</param>
    public SimulatedPlayer(int seed, double durationFactor)
    {
        _durationFactor = durationFactor;
        _host = new HeadlessHost(
            static () =>
            {
                // Startup would otherwise wait for responses from servers.
                Reachability.IsForcedOffline = true;
                FirstScene.Build();
            },
            seed: seed)
        { FrameDuration = FrameSeconds };
        NewPlayer.AcceptTerms(_host);
        while (Main.tutorialController == null || !SavedGame.HasFarm)
        {
            _host.RunFrames();
        }
    }

    public PlayHistory History { get; } = new();

    public DateTimeOffset Now => _host.Now;

    private static PlayerData Player => PlayerUtils.game.player;

    private static ConfigData Config => ConfigUtils.config;

    private static Pool Pool => Pools.sharedInstance.game!;

    private static MenuManager Menus => Main.GetInstance().menuManager;

    private static bool HasActiveLesson => Main.tutorialController?.activeTutorial != null;

    /// <summary>Plays for the given time.</summary>
    public void Play(TimeSpan duration)
    {
        var end = _host.Now + duration;
        while (_host.Now < end)
        {
            var actionStart = _host.Now;
            if (!PerformNextAction())
            {
                _host.Run(seconds: 1);
            }

            History.RecordProgress(_host.Now - actionStart);
        }
    }

    /// <summary>
    /// Plays the first visit of the day, for the given time. Records how many plants bore their maximum amount of fruit after the night,
    /// and the number of merges during the visit.
    /// </summary>
    public void PlayAfterNight(TimeSpan duration)
    {
        var plants = Array.ConvertAll(Crops, static entity => entity.crop.data);
        var percentFull = plants.Average(static plant => plant.fruitAmount == Config.crops[plant.id].capacity[plant.level - 1] ? 100 : 0);
        var possibleMergeCount = HasPair ? 1 : 0;
        var mergesBefore = History.MergeCount;
        Play(duration);
        var mergeCount = History.MergeCount - mergesBefore;

        // A possible merge counts even if the player does not get round to it.
        History.Mornings.Add((percentFull, Math.Max(possibleMergeCount, mergeCount)));
    }

    /// <summary>Moves the game's clock forward to the given time, as if the player had been away until then.</summary>
    public void PauseUntil(DateTimeOffset time)
    {
        if (time > _host.Now)
        {
            _host.PauseFor(time - _host.Now);
        }
    }

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// Performs the first action in the player's order of priority that is possible now. Returns false if there is nothing to do.
    /// </summary>
    private bool PerformNextAction()
    {
        if (HasActiveLesson)
        {
            FollowLesson();
            return true;
        }

        return CloseMenu()
            || CatchSeed()
            || CompleteOrder()
            || CompleteDailyChallenge()
            || Harvest()
            || FeedAnimal()
            || StartRecipe()
            || BuyBuildingOrPen()
            || BuyDecoration()
            || BuyLand()
            || Plant()
            || Merge();
    }

    /// <summary>Runs the game for as long as the player needs for an action.</summary>
    /// <param name="seconds">The time that a fast player needs.</param>
    private void SpendTime(double seconds) => _host.Run(seconds * _durationFactor);

    /// <summary>
    /// Waits as long as a player needs to read the current lesson, and then performs the gesture that the lesson's animated hand shows.
    /// </summary>
    private void FollowLesson()
    {
        if (SceneObject.Find("TutorialPanel") == null)
        {
            // The lesson may be waiting until a menu is closed.
            if (!CloseMenu())
            {
                _host.RunFrames();
            }

            return;
        }

        const double ReactionSeconds = 1.5;
        const double ReadingSecondsPerCharacter = 0.05;
        var lesson = Main.tutorialController!.activeTutorial!;
        SpendTime(ReactionSeconds + (lesson.popupText!.Length * ReadingSecondsPerCharacter));
        _host.PerformGesture(lesson);
    }

    /// <summary>Closes the open menu after waiting about as long as a player would look at it. Returns false if no menu is open.</summary>
    private bool CloseMenu()
    {
        var menu = Menus.activeMenu;
        if (menu == null || menu.type == MenuType.InGame)
        {
            return false;
        }

        SpendTime(seconds: 1.5);
        if (menu is WindowMenu { CloseButton: { IsActive: true } closeButton })
        {
            // Use the close button, because the last button of some menus costs money.
            _host.Tap(closeButton.Object);
        }
        else if (menu.Object.GetAllInChildren<Button>() is [.., var lastButton])
        {
            _host.Tap(lastButton.Object);
        }

        return true;
    }
}
