namespace Nexo;

/// <summary>
/// What pauses the game: the window is away, or something covers the game. The game is resumed when none of both is left.
/// </summary>
public static partial class GameLoop
{
    private static bool _isAway;

    /// <summary>Whether the game stands still, because the window is away or because something covers the game.</summary>
    public static bool IsPaused => Stage.Game.IsPaused;

    /// <summary>Whether the player uses the game's window, and not that of another program.</summary>
    public static bool HasFocus { get; private set; }

    /// <summary>Whether nobody sees the window, as when it is minimised. Any thread.</summary>
    public static bool IsAway => _isAway;

    /// <summary>
    /// The window goes away, as when it is minimised: what runs is paused between frames, and loses the focus first. Asked for within
    /// a frame, it waits for the end of that frame, and so do <see cref="Resume"/> and <see cref="SetFocus"/>.
    /// </summary>
    public static void Pause() => BetweenFrames(static () =>
    {
        _isAway = true;
        PauseNow();
    });

    /// <summary>The window is back. A game that is covered stays paused until the cover goes.</summary>
    public static void Resume() => BetweenFrames(static () =>
    {
        _isAway = false;
        ResumeNow();
    });

    /// <summary>Makes up for a pause that nobody announced, as when the machine slept: what runs is paused as of that moment, then resumed.</summary>
    public static void MakeUpPause(DateTimeOffset since)
    {
        if (!Stage.Current.IsPaused)
        {
            Clock.RunAt(since, PauseNow);
            ResumeNow();
        }
    }

    /// <summary>Sets the wall clock forward or back, for trials. To the game, time that is skipped is a pause.</summary>
    public static void SkipTime(TimeSpan time) => BetweenFrames(() =>
    {
        var now = Clock.Source.GetUtcNow();
        Clock.Source = ShiftedClock.Over(Clock.Source, time);
        MakeUpPause(now);
    });

    /// <summary>The window is now used, or another one is. What is paused hears of it when it resumes.</summary>
    public static void SetFocus(bool focused) => BetweenFrames(focused ? static () => FollowFocus(true) : static () => FollowFocus(false));

    /// <summary>Pauses what runs, and goes on with something else above it.</summary>
    internal static void RaiseStage(Action firstScene)
    {
        PauseNow();
        Stage.Raise();
        firstScene();
    }

    /// <summary>Ends what runs, and resumes what lies below it unless the window is away.</summary>
    internal static void DropStage()
    {
        HostInput.ReleaseAll();
        Scene.DestroyAll();
        Stage.Drop();
        Drawing.Refresh();
        if (!_isAway)
        {
            ResumeNow();
        }
    }

    internal static void BetweenFrames(Action change)
    {
        if (_isInFrame)
        {
            AfterFrame.Add(change);
        }
        else
        {
            change();
        }
    }

    private static void PauseNow()
    {
        if (IsPlaying && !Stage.Current.IsPaused)
        {
            HostInput.ReleaseAll();
            if (HasFocus)
            {
                Scene.Focus(false);
            }

            Stage.Current.IsPaused = true;
            Scene.Pause(true);
            Preferences.Save();
        }
    }

    private static void ResumeNow()
    {
        if (IsPlaying && Stage.Current.IsPaused)
        {
            Stage.Current.IsPaused = false;
            Scene.Pause(false);

            // To some listeners a game that resumes is used, unless they hear that it is not.
            Scene.Focus(HasFocus);
        }
    }

    private static void FollowFocus(bool focused)
    {
        if (HasFocus == focused)
        {
            return;
        }

        HasFocus = focused;
        if (IsPlaying && !Stage.Current.IsPaused)
        {
            if (!focused)
            {
                HostInput.ReleaseAll();
            }

            Scene.Focus(focused);
        }
    }
}
