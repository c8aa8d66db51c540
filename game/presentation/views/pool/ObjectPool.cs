using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Scene objects that are used again and again instead of being built anew, by the names of their pools.</summary>
public sealed partial class ObjectPool
{
    private static ObjectPool? instance;
    private readonly Dictionary<string, PooledObject> objectMap = new(StringComparer.Ordinal);
    private SceneObject? parent;

    static ObjectPool() => ProcessState.OnReset(static () => instance = null);

    public static ObjectPool GetInstance() => instance ??= new ObjectPool();

    /// <summary>Begins anew, without pools; objects at rest hang under the parent.</summary>
    public void Init(SceneObject parent)
    {
        this.parent = parent;
        objectMap.Clear();
    }

    /// <summary>Fills a pool from a template; does nothing when there is one of that name.</summary>
    /// <param name="numberOfInstances">How many to build now; 0 for the usual number.</param>
    public void RegisterObject(string prefabPath, string key, int numberOfInstances)
    {
        if (!objectMap.ContainsKey(key))
        {
            var pool = new PooledObject(key, prefabPath, true, parent, numberOfInstances);
            pool.Init();
            objectMap.Add(key, pool);
        }
    }

    public void UnregisterObject(string key) => objectMap.Remove(key);

    /// <summary>An object of a pool, inactive and as new; none when its template cannot be built.</summary>
    public SceneObject? GetObject(string key) =>
        objectMap.TryGetValue(key, out var pool) ? pool.GetObject() : throw new ArgumentException($"There is no pool '{key}'.", nameof(key));

    public void ReturnObject(SceneObject? sceneObject, string key) => objectMap[key].ReturnObject(sceneObject);

    /// <summary>Gives an object back to the pool it came from; leaves any other object alone.</summary>
    public void ReturnObject(SceneObject? sceneObject)
    {
        if (sceneObject.Exists() && sceneObject.Get<PooledObjectMonoExtension>() is { } marker)
        {
            ReturnObject(sceneObject, marker.objectKey);
        }
    }
}
