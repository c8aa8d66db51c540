using System.Diagnostics;
using Nexo;
using static SDL.SDL3;

namespace Orchado;

/// <summary>Keeps the frames at their rate. The display's own beat leads; where there is none, the program sleeps between frames.</summary>
internal sealed class FramePace
{
    public const double Rate = 60;

    /// <summary>No frame takes so long; when as much time has passed since the last one, the machine was asleep.</summary>
    private static readonly TimeSpan Sleep = TimeSpan.FromSeconds(10);

    private double _period = 1 / Rate;
    private long _last = Stopwatch.GetTimestamp();

    // The stopwatch may stand still while the machine sleeps.
    private DateTimeOffset _lastMoment = Moment;

    /// <summary>Seconds from one frame to the next; a display that is faster than <see cref="Rate"/> has a rate of its own.</summary>
    public double Period
    {
        set => _period = value;
    }

    /// <summary>When the machine fell asleep, if it did after the last frame.</summary>
    public DateTimeOffset? AsleepSince => Moment - _lastMoment > Sleep ? _lastMoment + Clock.Ahead : null;

    /// <summary>A clock that a developer sets is no machine that slept.</summary>
    private static DateTimeOffset Moment => Clock.Source.GetUtcNow() - Clock.Ahead;

    /// <summary>Waits until the next frame is due and answers the seconds since the last one.</summary>
    public double Next()
    {
        var early = _period - Stopwatch.GetElapsedTime(_last).TotalSeconds;

        // A display that sets the beat leaves next to nothing to wait for, and sleeping then would miss its next one.
        if (early > _period / 4)
        {
            SDL_DelayNS((ulong)(early * 1e9));
        }

        var now = Stopwatch.GetTimestamp();
        var seconds = Stopwatch.GetElapsedTime(_last, now).TotalSeconds;
        _last = now;
        _lastMoment = Moment;
        return seconds;
    }

    /// <summary>Forgets the time that has passed, as after a pause.</summary>
    public void Restart() => (_last, _lastMoment) = (Stopwatch.GetTimestamp(), Moment);
}
