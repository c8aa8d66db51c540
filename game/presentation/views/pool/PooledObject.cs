using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <content>One of the pools.</content>
public sealed partial class ObjectPool
{
    /// <summary>The objects of one template that are at rest; the one that came back last is taken first.</summary>
    public sealed class PooledObject
    {
        public const int OBJECT_POOL__DEFAUL_INITIAL_POOL_SIZE = 5;
        public const int OBJECT_POOL__DEFAUL_EXTEND_SIZE = 1;
        private readonly Stack<SceneObject> sceneObjectList = [];
        private readonly SceneObject? parent;

        /// <param name="poolSize">How many to build now; 0 for the usual number.</param>
        public PooledObject(string key, string prefabPath, bool extendWhenExhaust, SceneObject? parent, int poolSize = 0)
        {
            this.key = key;
            this.prefabPath = prefabPath;
            this.extendWhenExhaust = extendWhenExhaust;
            this.parent = parent;
            this.poolSize = poolSize > 0 ? poolSize : OBJECT_POOL__DEFAUL_INITIAL_POOL_SIZE;
            Extend(this.poolSize);
        }

        public string key { get; }

        public string prefabPath { get; }

        public bool extendWhenExhaust { get; }

        public int poolSize { get; }

        /// <summary>How many objects are at rest.</summary>
        public int Count => sceneObjectList.Count;

        public SceneObject? GetObject()
        {
            if (sceneObjectList.Count == 0)
            {
                Extend(OBJECT_POOL__DEFAUL_EXTEND_SIZE);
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
            if (!sceneObject.Exists() || sceneObject.Get<PooledObjectMonoExtension>() is not { isResting: false } marker)
            {
                return;
            }

            marker.isResting = true;
            if (sceneObject.Parent != parent)
            {
                sceneObject.SetParent(parent);
            }

            sceneObject.SetActive(false);
            sceneObject.Position = Vector3.Zero;
            sceneObject.LocalScale = Vector3.One;
            sceneObject.LocalAngles = Vector3.Zero;
            sceneObjectList.Push(sceneObject);
        }

        private void Extend(int count)
        {
            for (var i = 0; i < count; i++)
            {
                if (Create() is { } created)
                {
                    sceneObjectList.Push(created);
                }
            }
        }

        private SceneObject? Create()
        {
            try
            {
                var created = Templates.Find(prefabPath)?.Invoke() ?? throw new ArgumentException($"There is no template '{prefabPath}'.");
                created.SetActive(false);
                created.Add<PooledObjectMonoExtension>().SetKey(key);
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
    internal bool isResting { get; set; } = true;

    public void SetKey(string key) => objectKey = key;

    public string GetKey() => objectKey;
}
