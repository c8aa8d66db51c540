using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Counts what passed within the last while, and says what is too much. Any thread.</summary>
internal sealed class FloodWindow
{
    private readonly Lock _gate = new();
    private readonly Queue<(int Count, DateTime Timestamp)> _items = new();
    private int _count;

    /// <summary>Lets as many pass as there is room for, and gives the number of those that are too many.</summary>
    /// <param name="limit">Most within the time; below 1 for any number.</param>
    public int Pass(int count, int limit, TimeSpan floodTime)
    {
        if (floodTime <= TimeSpan.Zero || limit < 1)
        {
            return 0;
        }

        lock (_gate)
        {
            var now = TimeUtil.CurrentDateTime();
            Trim(now, floodTime);
            var passing = Math.Clamp(limit - _count, 0, count);
            if (passing > 0)
            {
                _items.Enqueue((passing, now));
                _count += passing;
            }

            return count - passing;
        }
    }

    /// <summary>Forgets what is too old, and after the clock was set back also what seems to come from the future.</summary>
    private void Trim(DateTime now, TimeSpan floodTime)
    {
        while (_items.TryPeek(out var oldest) && (oldest.Timestamp < now - floodTime || oldest.Timestamp > now))
        {
            _count -= _items.Dequeue().Count;
        }
    }
}
