using Quenza.Core.Util;

namespace Quenza.Core.Tasks;

/// <summary>
/// Keeps the most recently used values of an asynchronous source. Any thread may call it; nothing is fetched while the lock is
/// held, and two callers that miss the same key at once both fetch it.
/// </summary>
public abstract class AsyncCacheBase<TKey, TValue>
    where TKey : notnull
{
    public const int DefaultMax = 1024;

    private readonly Lock _gate = new();
    private readonly int _max;
    private readonly Dictionary<TKey, LinkedListNode<Entry>> _cache;

    /// <summary>Most recently used first.</summary>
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

    /// <summary>The cached or else the fetched value; empty when the source has none.</summary>
    public virtual Task<Option<TValue>> Get(TKey key)
    {
        var cached = Use(key);
        return cached.IsSet
            ? Task.FromResult(cached)
            : Fetch(key).CallbackOrForwardErrors((Task<Option<TValue>> fetched) => Keep(key, fetched.Result));
    }

    /// <summary>The cached and the fetched values of the keys; those that nobody knows are absent.</summary>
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

    /// <summary>The cached value, or empty; never fetches.</summary>
    public virtual Option<TValue> GetDirect(TKey key) => Use(key);

    /// <summary>The cached values of the keys; never fetches.</summary>
    public virtual IReadOnlyDictionary<TKey, TValue> GetDirect(IReadOnlySet<TKey> keys) => UseAll(keys).AsReadOnly();

    /// <summary>Stores a value unless the cached one is newer; tells whether it was stored.</summary>
    public virtual bool Update(TKey key, TValue updated)
    {
        lock (_gate)
        {
            return Insert(key, updated);
        }
    }

    /// <summary>Stores all values that are newer than the cached ones; gives their keys.</summary>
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

    /// <summary>Asks the source for one value; empty when it has none.</summary>
    protected abstract Task<Option<TValue>> Fetch(TKey key);

    /// <summary>Asks the source for several values; keys without a value are absent.</summary>
    protected abstract Task<IReadOnlyDictionary<TKey, TValue>?> Fetch(IReadOnlySet<TKey> keys);

    /// <summary>Whether the candidate is to replace the cached value.</summary>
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
            EvictDownTo(_max - 1, 1);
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

        EvictDownTo(_max - updates.Count, int.MaxValue);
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

    private void EvictDownTo(int count, int atMost)
    {
        while (atMost-- > 0 && _entries.Count > Math.Max(0, count))
        {
            _cache.Remove(_entries.Last!.Value.Key);
            _entries.RemoveLast();
        }
    }

    private readonly record struct Entry(TKey Key, TValue Value);
}
