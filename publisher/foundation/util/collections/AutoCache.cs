namespace Quenza.Core.Util;

/// <summary>
/// Remembers the answers of a function, the first <paramref name="capacity"/> of them. Any thread may ask; the function runs for one
/// caller at a time, so a slow answer keeps the others waiting.
/// </summary>
public class AutoCache<T1, T2>(Func<T1, T2> lazyLoadFunc, int capacity)
    where T1 : notnull
{
    private readonly Dictionary<T1, T2> _cache = [];
    private readonly Lock _lockObj = new();
    private int _cacheCount;

    public int Capacity { get; } = capacity;

    /// <summary>A copy of the keys.</summary>
    public T1[] Keys
    {
        get
        {
            lock (_lockObj)
            {
                return [.. _cache.Keys];
            }
        }
    }

    /// <summary>A copy of the answers.</summary>
    public T2[] Values
    {
        get
        {
            lock (_lockObj)
            {
                return [.. _cache.Values];
            }
        }
    }

    public T2 this[T1 key]
    {
        get
        {
            lock (_lockObj)
            {
                return GetOrCache(key);
            }
        }
    }

    /// <summary>Forgets everything.</summary>
    public void Flush()
    {
        lock (_lockObj)
        {
            _cacheCount = 0;
            _cache.Clear();
        }
    }

    private T2 GetOrCache(T1 key)
    {
        if (_cache.TryGetValue(key, out var known))
        {
            return known;
        }

        if (_cacheCount >= Capacity)
        {
            return lazyLoadFunc(key);
        }

        _cacheCount++;
        return _cache[key] = lazyLoadFunc(key);
    }
}
