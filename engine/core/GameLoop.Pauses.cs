namespace Nexo;

/// <remarks>The game is paused while the window is minimised or an overlay is open. It resumes when neither is the case.</remarks>
public static partial class GameLoop
{
    /// <summary>Whether the game is paused, because the window is minimised or an overlay is open.</summary>
    public static bool IsPaused => Stage.Game.IsPaused;

    /// <summary>Whether the game's window has the focus.</summary>
    public static bool HasFocus { get; private set; }

    /// <summary>Whether the window is minimised or otherwise invisible. Can be read from any thread.</summary>
    public static bool IsWindowHidden { get; private set; }

    /// <summary>Pauses the game when the window is minimised. The game loses the focus before it is paused.</summary>
    /// <remarks>
    /// If called during a frame, takes effect at the end of the frame. <see cref="Resume"/> and <see cref="SetFocus"/> also wait for the
    /// end of the frame.
    /// </remarks>
    public static void Pause() => RunBetweenFrames(static () =>
    {
        IsWindowHidden = true;
        PauseNow();
    });

    /// <summary>
    /// Resumes the game when the window is visible again. A game under an overlay stays paused until the overlay is closed.
    /// </summary>
    public static void Resume() => RunBetweenFrames(static () =>
    {
        IsWindowHidden = false;
        ResumeNow();
    });

    /// <summary>Pauses and resumes the game to make up for a pause that was not reported, for example while the machine slept.</summary>
    /// <param name="pauseStart">The time at which the pause began. The game treats the current time as its end.</param>
    public static void ApplyMissedPause(DateTimeOffset pauseStart)
    {
        if (!Stage.Current.IsPaused)
        {
            Clock.RunAt(pauseStart, PauseNow);
            ResumeNow();
        }
    }

    /// <summary>Moves the wall clock forward or back, for testing. The game treats the skipped time as a pause.</summary>
    public static void SkipTime(TimeSpan time) => RunBetweenFrames(() =>
    {
        var now = Clock.Source.GetUtcNow();
        Clock.Source = ShiftedClock.Create(Clock.Source, time);
        ApplyMissedPause(now);
    });

    /// <summary>
    /// Notifies the game that its window has gained or lost the focus. If the game is paused, it is notified when it resumes.
    /// </summary>
    public static void SetFocus(bool hasFocus)
    {
        // Called each frame. A lambda that captured the parameter would be allocated each time.
        RunBetweenFrames(hasFocus ? static () => ChangeFocus(true) : static () => ChangeFocus(false));
    }

    /// <summary>Pauses the game or overlay that is running, and starts a new overlay above it.</summary>
    internal static void PushStage(Action buildScene)
    {
        PauseNow();
        Stage.Push();
        buildScene();
    }

    /// <summary>Ends the topmost overlay, and resumes the game or overlay below it unless the window is minimised.</summary>
    internal static void PopStage()
    {
        HostInput.ReleaseAll();
        Scene.DestroyAll();
        Stage.Pop();
        Rendering.Invalidate();
        if (!IsWindowHidden)
        {
            ResumeNow();
        }
    }

    /// <summary>Runs an action at the end of the current frame, or immediately if no frame is running.</summary>
    internal static void RunBetweenFrames(Action action)
    {
        if (_isInFrame)
        {
            DeferredActions.Add(action);
        }
        else
        {
            action();
        }
    }

    private static void PauseNow()
    {
        if (!IsPlaying || Stage.Current.IsPaused)
        {
            return;
        }

        HostInput.ReleaseAll();

        // A paused game does not have the focus, even if its window still has it.
        if (HasFocus)
        {
            Scene.NotifyFocus(hasFocus: false);
        }

        Stage.Current.IsPaused = true;
        Scene.NotifyPause(isPaused: true);
        Preferences.Save();
    }

    private static void ResumeNow()
    {
        if (!IsPlaying || !Stage.Current.IsPaused)
        {
            return;
        }

        Stage.Current.IsPaused = false;
        Scene.NotifyPause(isPaused: false);

        // Some listeners assume that a resumed game has the focus, so they are notified even if it has not changed.
        Scene.NotifyFocus(HasFocus);
    }

    private static void ChangeFocus(bool hasFocus)
    {
        if (HasFocus == hasFocus)
        {
            return;
        }

        HasFocus = hasFocus;
        if (!IsPlaying || Stage.Current.IsPaused)
        {
            return;
        }

        if (!hasFocus)
        {
            HostInput.ReleaseAll();
        }

        Scene.NotifyFocus(hasFocus);
    }
}
