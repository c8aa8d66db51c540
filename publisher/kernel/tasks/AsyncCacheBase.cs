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

    private readonly Lock _gate = new();
    private readonly int _max;
    private readonly Dictionary<TKey, LinkedListNode<Entry>> _cache;

    /// <summary>The cached entries, with the most recently used entry first.</summary>
    private readonly LinkedList<Entry> _entries = [];

    protected AsyncCacheBase(int max = DefaultMax)
    {
        _max = max;
        _cache = new Dictionary<TKey, LinkedListNode<Entry>>(max);
    }

    public virtual int Count
    {
        get
        {
            lock (_gate)
            {
                return _cache.Count;
            }
        }
    }

    /// <summary>Returns the cached value, or fetches the value from the source. The result is empty if the source has no value.</summary>
    public virtual Task<Option<TValue>> Get(TKey key)
    {
        var cached = Use(key);
        if (cached.IsSet)
        {
            return Task.FromResult(cached);
        }

        return Fetch(key).CallbackOrForwardErrors((Task<Option<TValue>> fetchTask) => Keep(key, fetchTask.Result));
    }

    /// <summary>Returns the values of the given keys, and fetches those that are not cached. Keys without a value are left out.</summary>
    public virtual Task<IReadOnlyDictionary<TKey, TValue>> Get(IReadOnlySet<TKey> keys)
    {
        var found = UseAll(keys);
        if (found.Count == keys.Count)
        {
            return Task.FromResult<IReadOnlyDictionary<TKey, TValue>>(found.AsReadOnly());
        }

        var missing = keys.Where(key => !found.ContainsKey(key)).ToHashSet();
        return Fetch(missing).CallbackOrForwardErrors(IReadOnlyDictionary<TKey, TValue> (fetched) =>
        {
            KeepAll(fetched.Result, missing, found);
            return found.AsReadOnly();
        });
    }

    /// <summary>Returns the cached value, or an empty result. Never fetches a value.</summary>
    public virtual Option<TValue> GetDirect(TKey key) => Use(key);

    /// <summary>Returns the cached values of the given keys. Never fetches a value.</summary>
    public virtual IReadOnlyDictionary<TKey, TValue> GetDirect(IReadOnlySet<TKey> keys) => UseAll(keys).AsReadOnly();

    /// <summary>Stores a value unless the cached value is newer. Returns whether the value was stored.</summary>
    public virtual bool Update(TKey key, TValue updated)
    {
        lock (_gate)
        {
            return Insert(key, updated);
        }
    }

    /// <summary>Stores all values that are newer than the cached ones. Returns the keys of the stored values.</summary>
    public virtual ISet<TKey> Update(IReadOnlyDictionary<TKey, TValue>? updates)
    {
        lock (_gate)
        {
            return InsertAll(updates);
        }
    }

    public virtual void Evict(TKey key)
    {
        lock (_gate)
        {
            if (_cache.Remove(key, out var node))
            {
                _entries.Remove(node);
            }
        }
    }

    public virtual void EvictAll()
    {
        lock (_gate)
        {
            _cache.Clear();
            _entries.Clear();
        }
    }

    /// <summary>Fetches a value from the source. The result is empty if the source has no value.</summary>
    protected abstract Task<Option<TValue>> Fetch(TKey key);

    /// <summary>Fetches several values from the source. Keys without a value are left out of the result.</summary>
    protected abstract Task<IReadOnlyDictionary<TKey, TValue>?> Fetch(IReadOnlySet<TKey> keys);

    /// <summary>Whether the candidate should replace the cached value.</summary>
    protected abstract bool IsNewer(TValue cached, TValue candidate);

    private Option<TValue> Use(TKey key)
    {
        lock (_gate)
        {
            return TryUse(key, out var value) ? Option<TValue>.Some(value) : Option<TValue>.None();
        }
    }

    private Dictionary<TKey, TValue> UseAll(IReadOnlySet<TKey> keys)
    {
        var found = new Dictionary<TKey, TValue>();
        lock (_gate)
        {
            foreach (var key in keys)
            {
                if (TryUse(key, out var value))
                {
                    found.Add(key, value);
                }
            }
        }

        return found;
    }

    private Option<TValue> Keep(TKey key, Option<TValue> fetched)
    {
        if (!fetched.IsSet)
        {
            return fetched;
        }

        lock (_gate)
        {
            Insert(key, fetched.Value);
            return Option<TValue>.Some(_cache[key].Value.Value);
        }
    }

    private void KeepAll(IReadOnlyDictionary<TKey, TValue>? fetched, HashSet<TKey> missing, Dictionary<TKey, TValue> found)
    {
        lock (_gate)
        {
            InsertAll(fetched);
            foreach (var key in missing)
            {
                if (_cache.TryGetValue(key, out var node))
                {
                    found[key] = node.Value.Value;
                }
            }
        }
    }

    private bool TryUse(TKey key, out TValue value)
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

    private bool Insert(TKey key, TValue value)
    {
        if (!_cache.ContainsKey(key))
        {
            EvictDownTo(_max - 1, maxEvictions: 1);
        }

        return Store(key, value);
    }

    private HashSet<TKey> InsertAll(IReadOnlyDictionary<TKey, TValue>? updates)
    {
        var stored = new HashSet<TKey>();
        if (updates == null || updates.Count == 0)
        {
            return stored;
        }

        EvictDownTo(_max - updates.Count, maxEvictions: int.MaxValue);
        foreach (var (key, value) in updates)
        {
            if (Store(key, value))
            {
                stored.Add(key);
            }
        }

        return stored;
    }

    private bool Store(TKey key, TValue value)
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

    private void EvictDownTo(int targetCount, int maxEvictions)
    {
        for (var evicted = 0; evicted < maxEvictions && _entries.Count > Math.Max(0, targetCount); evicted++)
        {
            _cache.Remove(_entries.Last!.Value.Key);
            _entries.RemoveLast();
        }
    }

    private readonly record struct Entry(TKey Key, TValue Value);
}
