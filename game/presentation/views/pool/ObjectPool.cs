using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Manages pools of reusable scene objects by name.</summary>
public sealed partial class ObjectPool
{
    private static ObjectPool? instance;
    private readonly Dictionary<string, PooledObject> objectMap = new(StringComparer.Ordinal);
    private SceneObject? parent;

    static ObjectPool() => StaticState.OnReset(static () => instance = null);

    public static ObjectPool GetInstance() => instance ??= new ObjectPool();

    /// <summary>Removes all pools. The unused objects of future pools become children of <paramref name="parent"/>.</summary>
    /// <param name="parent">The parent of unused objects.</param>
    public void Init(SceneObject parent)
    {
        this.parent = parent;
        objectMap.Clear();
    }

    /// <summary>Creates a pool for a template and fills it. Does nothing if the pool exists.</summary>
    /// <param name="numberOfInstances">The initial number of objects, or 0 for the default.</param>
    public void RegisterObject(string prefabPath, string key, int numberOfInstances)
    {
        if (!objectMap.ContainsKey(key))
        {
            var pool = new PooledObject(key, prefabPath, extendWhenExhaust: true, parent, numberOfInstances);
            pool.Init();
            objectMap.Add(key, pool);
        }
    }

    public void UnregisterObject(string key) => objectMap.Remove(key);

    /// <summary>Returns an inactive object in its initial state, or null if its template cannot be built.</summary>
    public SceneObject? GetObject(string key) =>
        objectMap.TryGetValue(key, out var pool) ? pool.GetObject() : throw new ArgumentException($"There is no pool '{key}'.", nameof(key));

    public void ReturnObject(SceneObject? sceneObject, string key) => objectMap[key].ReturnObject(sceneObject);

    /// <summary>Returns an object to its pool. Does nothing if the object does not come from a pool.</summary>
    public void ReturnObject(SceneObject? sceneObject)
    {
        if (sceneObject.Exists() && sceneObject.Get<PooledObjectMonoExtension>() is { } marker)
        {
            ReturnObject(sceneObject, marker.objectKey);
        }
    }
}
