namespace Quenza.Core.Util;

/// <summary>Caches the results of a function until the capacity is reached. Can be called from any thread.</summary>
/// <remarks>The function runs under a lock, so a slow call blocks all other callers. Entries are never evicted.</remarks>
public class AutoCache<T1, T2>(Func<T1, T2> lazyLoadFunc, int capacity)
    where T1 : notnull
{
    private readonly Dictionary<T1, T2> _cache = [];
    private readonly Lock _lock = new();
    private int _cacheCount;

    public int Capacity { get; } = capacity;

    /// <summary>A copy of the keys in the cache.</summary>
    public T1[] Keys
    {
        get
        {
            lock (_lock)
            {
                return [.. _cache.Keys];
            }
        }
    }

    /// <summary>A copy of the results in the cache.</summary>
    public T2[] Values
    {
        get
        {
            lock (_lock)
            {
                return [.. _cache.Values];
            }
        }
    }

    public T2 this[T1 key]
    {
        get
        {
            lock (_lock)
            {
                return GetOrCache(key);
            }
        }
    }

    /// <summary>Clears the cache.</summary>
    public void Flush()
    {
        lock (_lock)
        {
            _cacheCount = 0;
            _cache.Clear();
        }
    }

    private T2 GetOrCache(T1 key)
    {
        if (_cache.TryGetValue(key, out var cachedValue))
        {
            return cachedValue;
        }

        if (_cacheCount >= Capacity)
        {
            return lazyLoadFunc(key);
        }

        // Counted before the call, because the function may use this cache recursively.
        _cacheCount++;
        var value = lazyLoadFunc(key);
        _cache[key] = value;
        return value;
    }
}
