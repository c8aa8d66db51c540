using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>Limits the number of items within a period of time. Can be called from any thread.</summary>
internal sealed class FloodLimiter
{
    private readonly Lock _lock = new();
    private readonly Queue<(int Count, DateTime Timestamp)> _items = new();
    private int _totalCount;

    /// <summary>
    /// Counts new items until the limit for the given period is reached. Returns how many of the new items exceed the limit.
    /// </summary>
    /// <param name="limit">The maximum number of items within <paramref name="period"/>, or less than 1 for no limit.</param>
    public int AddAndGetExcess(int count, int limit, TimeSpan period)
    {
        if (period <= TimeSpan.Zero || limit < 1)
        {
            return 0;
        }

        lock (_lock)
        {
            var now = TimeUtil.CurrentDateTime();
            RemoveExpiredItems(now, period);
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
    private void RemoveExpiredItems(DateTime now, TimeSpan period)
    {
        while (_items.TryPeek(out var oldest) && (oldest.Timestamp < now - period || oldest.Timestamp > now))
        {
            _totalCount -= _items.Dequeue().Count;
        }
    }
}
