using Vrelworks.Framework.Core.Collections;

namespace Vrelworks.Framework.Core.Factory;

/// <summary>Objects of one kind under their keys. Before <see cref="Init"/> it holds nothing and takes nothing.</summary>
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

    /// <summary>Begins anew, without any object.</summary>
    /// <param name="preventValueOverride">Lets the first object of a key stay instead of the last.</param>
    public virtual void Init(bool preventValueOverride = false) => (_factoryDataMap, _preventValueOverride) = (new(), preventValueOverride);

    public void Add(K? objectKey, V objectValue) => _factoryDataMap?.Put(objectKey, objectValue, !_preventValueOverride);

    public V? Get(K? objectKey) => _factoryDataMap == null ? default : _factoryDataMap.Get(objectKey);

    public void Remove(K? objectKey) => _factoryDataMap?.Remove(objectKey);

    public bool Contains(K? objectKey) => _factoryDataMap?.Contains(objectKey) == true;

    public int Count() => _factoryDataMap?.Count() ?? 0;
}
