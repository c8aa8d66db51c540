using Quenza.Core.Util;

namespace Quenza.Core.Tasks;

/// <summary>Caches the most recently used values of an asynchronous source. Can be used from any thread.</summary>
/// <remarks>
/// Values are fetched without holding the lock. If two callers request the same missing key at the same time, both fetch its value.
/// </remarks>
public abstract class AsyncCacheBase<TKey, TValue>
    where TKey : notnull
{
    public const int DefaultMax = 1024;

    private readonly Lock _lock = new();
    private readonly int _maxCount;
    private readonly Dictionary<TKey, LinkedListNode<Entry>> _cache;

    /// <summary>The cached entries, with the most recently used entry first.</summary>
    private readonly LinkedList<Entry> _entries = [];

    protected AsyncCacheBase(int max = DefaultMax)
    {
        _maxCount = max;
        _cache = new Dictionary<TKey, LinkedListNode<Entry>>(max);
    }

    public virtual int Count
    {
        get
        {
            lock (_lock)
            {
                return _cache.Count;
            }
        }
    }

    /// <summary>Returns the cached value, or fetches the value from the source. The result is empty if the source has no value.</summary>
    public virtual Task<Option<TValue>> Get(TKey key)
    {
        var cached = FindCached(key);
        if (cached.IsSet)
        {
            return Task.FromResult(cached);
        }

        return Fetch(key).CallbackOrForwardErrors((Task<Option<TValue>> fetchTask) => CacheFetched(key, fetchTask.Result));
    }

    /// <summary>Returns the values for the given keys, fetching those that are not cached. Keys without a value are omitted.</summary>
    public virtual Task<IReadOnlyDictionary<TKey, TValue>> Get(IReadOnlySet<TKey> keys)
    {
        var values = FindAllCached(keys);
        if (values.Count == keys.Count)
        {
            return Task.FromResult<IReadOnlyDictionary<TKey, TValue>>(values.AsReadOnly());
        }

        var missingKeys = keys.Where(key => !values.ContainsKey(key)).ToHashSet();
        return Fetch(missingKeys).CallbackOrForwardErrors(IReadOnlyDictionary<TKey, TValue> (fetchTask) =>
        {
            CacheFetchedAndAddMissing(values, missingKeys, fetchTask.Result);
            return values.AsReadOnly();
        });
    }

    /// <summary>Returns the cached value, or an empty result. Never fetches a value.</summary>
    public virtual Option<TValue> GetDirect(TKey key) => FindCached(key);

    /// <summary>Returns the cached values of the given keys. Never fetches a value.</summary>
    public virtual IReadOnlyDictionary<TKey, TValue> GetDirect(IReadOnlySet<TKey> keys) => FindAllCached(keys).AsReadOnly();

    /// <summary>Stores a value unless the cached value is newer. Returns whether the value was stored.</summary>
    public virtual bool Update(TKey key, TValue updated)
    {
        lock (_lock)
        {
            return CacheIfNewer(key, updated);
        }
    }

    /// <summary>Stores all values that are newer than the cached ones. Returns the keys of the stored values.</summary>
    public virtual ISet<TKey> Update(IReadOnlyDictionary<TKey, TValue>? updates)
    {
        lock (_lock)
        {
            return CacheAllIfNewer(updates);
        }
    }

    public virtual void Evict(TKey key)
    {
        lock (_lock)
        {
            if (_cache.Remove(key, out var node))
            {
                _entries.Remove(node);
            }
        }
    }

    public virtual void EvictAll()
    {
        lock (_lock)
        {
            _cache.Clear();
            _entries.Clear();
        }
    }

    /// <summary>Fetches a value from the source. The result is empty if the source has no value.</summary>
    protected abstract Task<Option<TValue>> Fetch(TKey key);

    /// <summary>Fetches several values from the source. Keys without a value are omitted from the result.</summary>
    protected abstract Task<IReadOnlyDictionary<TKey, TValue>?> Fetch(IReadOnlySet<TKey> keys);

    /// <summary>Returns whether the candidate should replace the cached value.</summary>
    protected abstract bool IsNewer(TValue cached, TValue candidate);

    private Option<TValue> FindCached(TKey key)
    {
        lock (_lock)
        {
            return TryGetCached(key, out var value) ? Option<TValue>.Some(value) : Option<TValue>.None();
        }
    }

    private Dictionary<TKey, TValue> FindAllCached(IReadOnlySet<TKey> keys)
    {
        var cachedValues = new Dictionary<TKey, TValue>();
        lock (_lock)
        {
            foreach (var key in keys)
            {
                if (TryGetCached(key, out var value))
                {
                    cachedValues.Add(key, value);
                }
            }
        }

        return cachedValues;
    }

    private Option<TValue> CacheFetched(TKey key, Option<TValue> fetched)
    {
        if (!fetched.IsSet)
        {
            return fetched;
        }

        lock (_lock)
        {
            CacheIfNewer(key, fetched.Value);

            // A value that was cached while the request was running can be newer than the fetched value.
            return Option<TValue>.Some(_cache[key].Value.Value);
        }
    }

    /// <summary>
    /// Caches the fetched values, and then copies the values of <paramref name="missingKeys"/> from the cache to
    /// <paramref name="results"/>.
    /// </summary>
    private void CacheFetchedAndAddMissing(
        Dictionary<TKey, TValue> results, HashSet<TKey> missingKeys, IReadOnlyDictionary<TKey, TValue>? fetched)
    {
        lock (_lock)
        {
            CacheAllIfNewer(fetched);

            // A value that was cached while the request was running can be newer than the fetched value.
            foreach (var key in missingKeys)
            {
                if (_cache.TryGetValue(key, out var node))
                {
                    results[key] = node.Value.Value;
                }
            }
        }
    }

    private bool TryGetCached(TKey key, out TValue value)
    {
        if (!_cache.TryGetValue(key, out var node))
        {
            value = default!;
            return false;
        }

        MoveToFront(node);
        value = node.Value.Value;
        return true;
    }

    private bool CacheIfNewer(TKey key, TValue value)
    {
        if (!_cache.ContainsKey(key))
        {
            EvictOldest(_maxCount - 1, maxEvictions: 1);
        }

        return StoreIfNewer(key, value);
    }

    private HashSet<TKey> CacheAllIfNewer(IReadOnlyDictionary<TKey, TValue>? updates)
    {
        var storedKeys = new HashSet<TKey>();
        if (updates == null || updates.Count == 0)
        {
            return storedKeys;
        }

        EvictOldest(targetCount: _maxCount - updates.Count, maxEvictions: int.MaxValue);
        foreach (var (key, value) in updates)
        {
            if (StoreIfNewer(key, value))
            {
                storedKeys.Add(key);
            }
        }

        return storedKeys;
    }

    private bool StoreIfNewer(TKey key, TValue value)
    {
        if (!_cache.TryGetValue(key, out var node))
        {
            _cache.Add(key, _entries.AddFirst(new Entry(key, value)));
            return true;
        }

        MoveToFront(node);
        if (!IsNewer(node.Value.Value, value))
        {
            return false;
        }

        node.Value = new Entry(key, value);
        return true;
    }

    private void MoveToFront(LinkedListNode<Entry> node)
    {
        if (node != _entries.First)
        {
            _entries.Remove(node);
            _entries.AddFirst(node);
        }
    }

    private void EvictOldest(int targetCount, int maxEvictions)
    {
        for (var evicted = 0; evicted < maxEvictions && _entries.Count > Math.Max(0, targetCount); evicted++)
        {
            _cache.Remove(_entries.Last!.Value.Key);
            _entries.RemoveLast();
        }
    }

    private readonly record struct Entry(TKey Key, TValue Value);
}
