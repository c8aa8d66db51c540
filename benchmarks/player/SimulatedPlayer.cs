using Game;
using MenuSystem;
using Nexo;
using Play;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>
/// Plays the whole game like a sensible person, without a window or network: one action after another, each taking as long as a real player
/// would need.
/// </summary>
internal sealed partial class SimulatedPlayer : IDisposable
{
    private readonly HeadlessHost _host;
    private readonly double _pace;

    /// <param name="seed">The random seed.</param>
    /// <param name="pace">The factor for the duration of all actions: 1 for a fast player, 2 for a slow one.</param>
    /// <param name="step">The duration of a frame in seconds. Long frames make the simulation faster: a month takes half a minute.</param>
    public SimulatedPlayer(int seed, double pace = 1, double step = 0.25)
    {
        _pace = pace;
        _host = new HeadlessHost(
            static () =>
            {
                Reachability.IsDisconnected = true;
                FirstScene.Build();
            },
            seed: seed) { FrameDuration = step };
        NewPlayer.AcceptTerms(_host);
        while (Main.tutorialController == null || !SavedGame.HasFarm)
        {
            _host.RunFrames();
        }
    }

    public Diary Diary { get; } = new();

    public DateTimeOffset Now => _host.Now;

    private static PlayerData Player => PlayerUtils.game.player;

    private static ConfigData Config => ConfigUtils.config;

    private static Pool Pool => Pools.sharedInstance.game!;

    private static MenuManager Menus => Main.GetInstance().menuManager;

    private static bool IsLearning => Main.tutorialController?.activeTutorial != null;

    /// <summary>Plays for the given time.</summary>
    public void Play(TimeSpan time)
    {
        for (var end = _host.Now + time; _host.Now < end;)
        {
            var before = _host.Now;
            if (!Act())
            {
                _host.Run(1);
            }

            Diary.Note(_host.Now - before);
        }
    }

    /// <summary>Plays after a night, and records how full the plants were and how much could be merged.</summary>
    public void PlayInTheMorning(TimeSpan time)
    {
        var crops = Array.ConvertAll(Crops, static e => e.crop.data);
        var full = crops.Average(static crop => crop.fruitAmount == Config.crops[crop.id].capacity[crop.level - 1] ? 100 : 0);
        var (merges, pairs) = (Diary.Merges, HasPair ? 1 : 0);
        Play(time);
        Diary.Mornings.Add((full, Math.Max(pairs, Diary.Merges - merges)));
    }

    /// <summary>Pauses the game until the given time.</summary>
    public void LeaveUntil(DateTimeOffset moment)
    {
        if (moment > _host.Now)
        {
            _host.PauseFor(moment - _host.Now);
        }
    }

    public void Dispose() => _host.Dispose();

    /// <summary>Performs the most urgent action. Returns false if there is nothing to do.</summary>
    private bool Act() =>
        IsLearning ? FollowLesson()
        : CloseMenu() || CatchSeed() || Deliver() || MeetChallenge() || Harvest() || Feed() || Craft()
            || Build() || Decorate() || BuyLand() || Plant() || Merge();

    private void Spend(double seconds) => _host.Run(seconds * _pace);

    /// <summary>Reads a lesson and performs the gesture that its animated hand shows.</summary>
    private bool FollowLesson()
    {
        var lessons = Main.tutorialController!;
        if (SceneObject.Find("TutorialPanel") == null)
        {
            // The lesson may be waiting until a menu is closed.
            if (!CloseMenu())
            {
                _host.RunFrames();
            }

            return true;
        }

        var lesson = lessons.activeTutorial!;
        Spend(1.5 + (lesson.popupText!.Length * 0.05));
        _host.Obey(lesson);
        return true;
    }

    /// <summary>Looks at an open menu and closes it. Returns false if none is open.</summary>
    private bool CloseMenu()
    {
        if (Menus.activeMenu is not { type: not MenuType.InGame } menu)
        {
            return false;
        }

        Spend(1.5);
        if (menu is WindowMenu { CloseButton: { IsActive: true } cross })
        {
            // Use the close button, because the last button of some menus costs money.
            _host.Tap(cross.Object);
        }
        else if (menu.Object.GetAllInChildren<Button>() is [.., var close])
        {
            _host.Tap(close.Object);
        }

        return true;
    }
}
