using Vrelworks.Framework.Core.Collections;

namespace Vrelworks.Framework.Core.Factory;

/// <summary>Stores objects by key. It must be initialized with <see cref="Init"/> before objects can be added.</summary>
public abstract class AbstractFactory<K, V> : IFactory
    where K : notnull
{
    private KeyValueContainer<K, V>? _factoryDataMap;
    private bool _preventValueOverride;

    protected AbstractFactory()
    {
    }

    public virtual bool Destroy() => true;

    public virtual bool IsInitialized() => _factoryDataMap != null;

    /// <summary>Initializes the factory and deletes all of its objects.</summary>
    /// <param name="preventValueOverride">Whether adding an object under an existing key keeps the old object.</param>
    public virtual void Init(bool preventValueOverride = false)
    {
        _factoryDataMap = new KeyValueContainer<K, V>();
        _preventValueOverride = preventValueOverride;
    }

    public void Add(K? objectKey, V objectValue) => _factoryDataMap?.Put(objectKey, objectValue, !_preventValueOverride);

    public V? Get(K? objectKey) => _factoryDataMap == null ? default : _factoryDataMap.Get(objectKey);

    public void Remove(K? objectKey) => _factoryDataMap?.Remove(objectKey);

    public bool Contains(K? objectKey) => _factoryDataMap?.Contains(objectKey) == true;

    public int Count() => _factoryDataMap?.Count() ?? 0;
}
