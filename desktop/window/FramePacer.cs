using System.Diagnostics;
using Nexo;
using static SDL.SDL3;

namespace Orchado;

/// <summary>
/// Keeps a steady frame rate. Vertical sync sets the pace if it is available, otherwise the program sleeps between frames.
/// </summary>
internal sealed class FramePacer
{
    public const double TargetFrameRate = 60;

    /// <summary>If more time than this passes between two frames, the machine has been asleep.</summary>
    private static readonly TimeSpan SleepThreshold = TimeSpan.FromSeconds(10);

    private long _lastTimestamp = Stopwatch.GetTimestamp();

    // The wall clock is used as well, because the stopwatch may stop while the machine sleeps.
    private DateTimeOffset _lastRealTime = RealTime;

    /// <summary>The time from one frame to the next, in seconds. It depends on the refresh rate of the display.</summary>
    public double FrameDuration { get; set; } = 1 / TargetFrameRate;

    /// <summary>The time when the machine went to sleep, or null if it has not slept since the last frame.</summary>
    public DateTimeOffset? SleepStart
    {
        get
        {
            var timeSinceLastFrame = RealTime - _lastRealTime;
            return timeSinceLastFrame > SleepThreshold ? _lastRealTime + Clock.SkippedTime : null;
        }
    }

    /// <summary>
    /// The current time as if no developer had ever moved the clock forward. A skip would otherwise look as if the machine had been asleep.
    /// </summary>
    private static DateTimeOffset RealTime => Clock.Source.GetUtcNow() - Clock.SkippedTime;

    /// <summary>Waits until the next frame is due.</summary>
    public void WaitForNextFrame()
    {
        const double NanosecondsPerSecond = 1e9;
        var remainingSeconds = FrameDuration - Stopwatch.GetElapsedTime(_lastTimestamp).TotalSeconds;

        // With vertical sync, there is hardly any time left to wait. Even a short sleep could miss the next refresh.
        if (remainingSeconds > FrameDuration / 4)
        {
            SDL_DelayNS((ulong)(remainingSeconds * NanosecondsPerSecond));
        }
    }

    /// <summary>Starts the next frame. Returns the time since the last frame, in seconds.</summary>
    public double StartFrame()
    {
        var previousTimestamp = _lastTimestamp;
        Restart();
        return Stopwatch.GetElapsedTime(previousTimestamp, _lastTimestamp).TotalSeconds;
    }

    /// <summary>Restarts the timing, so that a pause does not count towards the next frame.</summary>
    public void Restart()
    {
        _lastTimestamp = Stopwatch.GetTimestamp();
        _lastRealTime = RealTime;
    }
}
