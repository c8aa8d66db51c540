namespace Vrelworks.Framework.Core.Collections;

/// <summary>A dictionary that ignores null keys. <see cref="ContainerKey"/> identifies the dictionary itself.</summary>
public class KeyValueContainer<TKey, TValue>
    where TKey : notnull
{
    private readonly Dictionary<TKey, DataObject> _dataMap = [];

    public KeyValueContainer()
    {
    }

    public KeyValueContainer(TKey containerKey) => ContainerKey = containerKey;

    public TKey? ContainerKey { get; set; }

    public TValue? Get(TKey? key) => key != null && _dataMap.TryGetValue(key, out var entry) ? entry.Value : default;

    public void Put(TKey? key, TValue value, bool updateIfExists)
    {
        if (key == null)
        {
            return;
        }

        if (!_dataMap.TryGetValue(key, out var entry))
        {
            _dataMap.Add(key, new DataObject { Key = key, Value = value });
        }
        else if (updateIfExists)
        {
            entry.Value = value;
        }
    }

    public void Remove(TKey? key)
    {
        if (key != null)
        {
            _dataMap.Remove(key);
        }
    }

    public bool Contains(TKey? key) => key != null && _dataMap.ContainsKey(key);

    public void Clear() => _dataMap.Clear();

    public int Count() => _dataMap.Count;

    public class DataObject
    {
        public required TKey Key { get; init; }

        public required TValue Value { get; set; }
    }
}
