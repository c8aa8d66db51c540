using Game;
using MenuSystem;
using Nexo;
using Play;
using Nexo.Entities;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>
/// Plays the whole game without a window and without a network as a sensible person does: one thing after another, each in the time that a hand needs for it.
/// </summary>
internal sealed partial class SimulatedPlayer : IDisposable
{
    private readonly HeadlessHost _host;
    private readonly double _pace;

    /// <param name="seed">Decides all that is left to chance.</param>
    /// <param name="pace">How long everything takes: 1 is brisk, 2 is leisurely.</param>
    /// <param name="step">Seconds of a frame; a coarse one plays a month in half a minute.</param>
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

    /// <summary>Plays for a while.</summary>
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

    /// <summary>Plays after a night away, and notes what has become of the farm.</summary>
    public void PlayInTheMorning(TimeSpan time)
    {
        var crops = Array.ConvertAll(Crops, static e => e.crop.data);
        var full = crops.Average(static crop => crop.fruitAmount == Config.crops[crop.id].capacity[crop.level - 1] ? 100 : 0);
        var (merges, pairs) = (Diary.Merges, HasPair ? 1 : 0);
        Play(time);
        Diary.Mornings.Add((full, Math.Max(pairs, Diary.Merges - merges)));
    }

    /// <summary>Puts the game away until a moment.</summary>
    public void LeaveUntil(DateTimeOffset moment)
    {
        if (moment > _host.Now)
        {
            _host.PauseFor(moment - _host.Now);
        }
    }

    public void Dispose() => _host.Dispose();

    /// <summary>Does the most pressing thing; false when there is nothing to do.</summary>
    private bool Act() =>
        IsLearning ? FollowLesson()
        : CloseMenu() || CatchSeed() || Deliver() || MeetChallenge() || Harvest() || Feed() || Craft()
            || Build() || Decorate() || BuyLand() || Plant() || Merge();

    private void Spend(double seconds) => _host.Run(seconds * _pace);

    /// <summary>Reads a lesson and does what its hand shows.</summary>
    private bool FollowLesson()
    {
        var lessons = Main.tutorialController!;
        if (SceneObject.Find("TutorialPanel") == null)
        {
            // It may wait until a menu is closed.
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

    /// <summary>Looks at what has come up over the farm, and closes it.</summary>
    private bool CloseMenu()
    {
        if (Menus.activeMenu is not { type: not MenuType.InGame } menu)
        {
            return false;
        }

        Spend(1.5);
        if (menu is WindowMenu { CloseButton: { IsActive: true } cross })
        {
            // The last button of some costs money.
            _host.Tap(cross.Object);
        }
        else if (menu.Object.GetAllInChildren<Button>() is [.., var close])
        {
            _host.Tap(close.Object);
        }

        return true;
    }
}
