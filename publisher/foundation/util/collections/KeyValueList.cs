namespace Quenza.Core.Util;

/// <summary>Pairs in the order in which they were added; keys may repeat.</summary>
public class KeyValueList<TKey, TValue> : List<KeyValuePair<TKey, TValue>>
{
    public void Add(TKey key, TValue value) => Add(KeyValuePair.Create(key, value));
}
