using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <content>One of the pools.</content>
public sealed partial class ObjectPool
{
    /// <summary>The objects of one template that are at rest; the one that came back last is taken first.</summary>
    /// <param name="extendWhenExhaust">Every pool grows when it is empty; this only says so.</param>
    /// <param name="poolSize">How many objects <see cref="Init"/> builds; 0 for the usual number.</param>
    public sealed class PooledObject(string key, string prefabPath, bool extendWhenExhaust, SceneObject? parent, int poolSize = 0)
    {
        public const int OBJECT_POOL__DEFAUL_INITIAL_POOL_SIZE = 5;
        public const int OBJECT_POOL__DEFAUL_EXTEND_SIZE = 1;
        private Stack<SceneObject>? sceneObjectList;
        private Func<SceneObject>? prefab;

        public string key { get; } = key;

        public string prefabPath { get; } = prefabPath;

        public bool extendWhenExhaust { get; } = extendWhenExhaust;

        public int poolSize { get; } = poolSize > 0 ? poolSize : OBJECT_POOL__DEFAUL_INITIAL_POOL_SIZE;

        /// <summary>How many objects are at rest.</summary>
        public int Count => sceneObjectList?.Count ?? 0;

        /// <summary>Begins with a full stock; a pool without a name or a template begins empty.</summary>
        public void Init()
        {
            prefab = Templates.Find(prefabPath);
            sceneObjectList = new Stack<SceneObject>(poolSize);
            if (key.Length > 0 && prefabPath.Length > 0)
            {
                Extend(sceneObjectList, poolSize);
            }
        }

        /// <summary>An object, inactive and as new; none from a pool that has not begun, or whose template cannot be built.</summary>
        public SceneObject? GetObject()
        {
            if (sceneObjectList == null)
            {
                return null;
            }

            if (sceneObjectList.Count == 0)
            {
                Extend(sceneObjectList, OBJECT_POOL__DEFAUL_EXTEND_SIZE);
            }

            if (!sceneObjectList.TryPop(out var taken))
            {
                return null;
            }

            taken.Get<PooledObjectMonoExtension>()!.isResting = false;
            return taken;
        }

        /// <summary>Takes an object in, as new; one that is at rest already stays there once.</summary>
        public void ReturnObject(SceneObject? sceneObject)
        {
            if (!sceneObject.Exists() || sceneObject.Get<PooledObjectMonoExtension>() is { isResting: true })
            {
                return;
            }

            Mark(sceneObject);
            if (sceneObject.Parent != parent)
            {
                sceneObject.SetParent(parent);
            }

            sceneObject.SetActive(false);
            sceneObject.Position = Vector3.Zero;
            sceneObject.LocalScale = Vector3.One;
            sceneObject.LocalAngles = Vector3.Zero;
            (sceneObjectList ??= []).Push(sceneObject);
        }

        /// <summary>Also an object from elsewhere belongs to the pool from now on.</summary>
        private void Mark(SceneObject resting)
        {
            var marker = resting.GetOrAdd<PooledObjectMonoExtension>();
            marker.SetKey(key);
            marker.isResting = true;
        }

        private void Extend(Stack<SceneObject> stock, int count)
        {
            for (var i = 0; i < count; i++)
            {
                if (Create() is { } created)
                {
                    stock.Push(created);
                }
            }
        }

        private SceneObject? Create()
        {
            try
            {
                var created = prefab?.Invoke() ?? throw new ArgumentException($"There is no template '{prefabPath}'.");
                created.SetActive(false);
                Mark(created);
                created.SetParent(parent);
                return created;
            }
            catch (Exception e)
            {
                EngineConsole.LogError(e.Message);
                return null;
            }
        }
    }
}

/// <summary>Marks an object with the pool it belongs to.</summary>
public sealed class PooledObjectMonoExtension : Component
{
    public string objectKey { get; private set; } = "";

    /// <summary>Whether the object waits in its pool.</summary>
    internal bool isResting { get; set; }

    public void SetKey(string key) => objectKey = key;

    public string GetKey() => objectKey;
}
