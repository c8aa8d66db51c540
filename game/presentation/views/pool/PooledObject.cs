using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <content>A single pool.</content>
public sealed partial class ObjectPool
{
    /// <summary>The unused objects of one template. The object that was returned last is reused first.</summary>
    /// <param name="extendWhenExhaust">Has no effect, because every pool creates new objects when it is empty.</param>
    /// <param name="poolSize">The number of objects that <see cref="Init"/> creates, or 0 for the default.</param>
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

        /// <summary>The number of unused objects in the pool.</summary>
        public int Count => sceneObjectList?.Count ?? 0;

        /// <summary>Fills the pool. A pool without a name or a template stays empty.</summary>
        public void Init()
        {
            prefab = Templates.Find(prefabPath);
            sceneObjectList = new Stack<SceneObject>(poolSize);
            if (key.Length > 0 && prefabPath.Length > 0)
            {
                AddNewObjects(sceneObjectList, poolSize);
            }
        }

        /// <summary>
        /// Returns an inactive object in its initial state, or null if the pool is not initialised or its template cannot be built.
        /// </summary>
        public SceneObject? GetObject()
        {
            if (sceneObjectList == null)
            {
                return null;
            }

            if (sceneObjectList.Count == 0)
            {
                AddNewObjects(sceneObjectList, OBJECT_POOL__DEFAUL_EXTEND_SIZE);
            }

            if (!sceneObjectList.TryPop(out var sceneObject))
            {
                return null;
            }

            sceneObject.Get<PooledObjectMonoExtension>()!.isInPool = false;
            return sceneObject;
        }

        /// <summary>Resets an object and returns it to the pool. Does nothing if the object is already in a pool.</summary>
        public void ReturnObject(SceneObject? sceneObject)
        {
            if (!sceneObject.Exists() || sceneObject.Get<PooledObjectMonoExtension>() is { isInPool: true })
            {
                return;
            }

            AssignToPool(sceneObject);
            if (sceneObject.Parent != parent)
            {
                sceneObject.SetParent(parent);
            }

            sceneObject.SetActive(false);
            sceneObject.Position = Vector3.Zero;
            sceneObject.LocalScale = Vector3.One;
            sceneObject.LocalAngles = Vector3.Zero;
            sceneObjectList ??= [];
            sceneObjectList.Push(sceneObject);
        }

        /// <summary>Marks an object as unused and assigns it to this pool, even if it was created elsewhere.</summary>
        private void AssignToPool(SceneObject sceneObject)
        {
            var marker = sceneObject.GetOrAdd<PooledObjectMonoExtension>();
            marker.SetKey(key);
            marker.isInPool = true;
        }

        private void AddNewObjects(Stack<SceneObject> objects, int count)
        {
            for (var i = 0; i < count; i++)
            {
                var sceneObject = CreateObject();
                if (sceneObject != null)
                {
                    objects.Push(sceneObject);
                }
            }
        }

        /// <summary>
        /// Creates an object for the pool. If the template is missing or throws an exception, logs an error and returns null.
        /// </summary>
        private SceneObject? CreateObject()
        {
            if (prefab == null)
            {
                EngineConsole.LogError($"There is no template '{prefabPath}'.");
                return null;
            }

            try
            {
                var sceneObject = prefab();
                sceneObject.SetActive(false);
                AssignToPool(sceneObject);
                sceneObject.SetParent(parent);
                return sceneObject;
            }
            catch (Exception e)
            {
                EngineConsole.LogError(e.Message);
                return null;
            }
        }
    }
}

/// <summary>Stores which pool an object belongs to.</summary>
public sealed class PooledObjectMonoExtension : Component
{
    public string objectKey { get; private set; } = "";

    /// <summary>Whether the object is currently unused and in its pool.</summary>
    internal bool isInPool { get; set; }

    public void SetKey(string key) => objectKey = key;

    public string GetKey() => objectKey;
}
