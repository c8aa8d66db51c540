namespace Quenza.Core.Util;

/// <summary>A list of key-value pairs in insertion order. Keys may repeat.</summary>
public class KeyValueList<TKey, TValue> : List<KeyValuePair<TKey, TValue>>
{
    public void Add(TKey key, TValue value) => Add(KeyValuePair.Create(key, value));
}
