using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Limits the number of items within a period of time. Can be called from any thread.</summary>
internal sealed class FloodLimiter
{
    private readonly Lock _lock = new();
    private readonly Queue<(int Count, DateTime Timestamp)> _items = new();
    private int _totalCount;

    /// <summary>
    /// Adds new items to the number of items in the last <paramref name="floodTime"/>, up to the limit. Returns how many items were not
    /// added.
    /// </summary>
    /// <param name="limit">The maximum number of items within <paramref name="floodTime"/>, or less than 1 for no limit.</param>
    public int AddAndGetExcess(int count, int limit, TimeSpan floodTime)
    {
        if (floodTime <= TimeSpan.Zero || limit < 1)
        {
            return 0;
        }

        lock (_lock)
        {
            var now = TimeUtil.CurrentDateTime();
            RemoveExpiredItems(now, floodTime);
            var acceptedCount = Math.Clamp(limit - _totalCount, 0, count);
            if (acceptedCount > 0)
            {
                _items.Enqueue((acceptedCount, now));
                _totalCount += acceptedCount;
            }

            return count - acceptedCount;
        }
    }

    /// <summary>Removes expired items. Also removes items with a future time, which exist if the clock has been set back.</summary>
    private void RemoveExpiredItems(DateTime now, TimeSpan floodTime)
    {
        while (_items.TryPeek(out var oldest) && (oldest.Timestamp < now - floodTime || oldest.Timestamp > now))
        {
            _totalCount -= _items.Dequeue().Count;
        }
    }
}
