namespace Nexo;

/// <summary>Sorts all renderers into drawing order, and all colliders from top to bottom.</summary>
/// <remarks>The order is only computed again after the scene has changed.</remarks>
internal static class DrawingOrder
{
    private const int IndexBits = 24;
    private static readonly SortedItems<Renderer> SortedRenderers = new();
    private static readonly SortedItems<Collider> SortedColliders = new();
    private static int _version;
    private static bool _areCollidersSorted;

    static DrawingOrder() => StaticState.OnReset(() =>
    {
        SortedRenderers.Clear();
        SortedColliders.Clear();
        _version = -1;
    });

    public static ReadOnlySpan<Renderer> ActiveRenderers
    {
        get
        {
            UpdateIfChanged();
            return SortedRenderers.Items;
        }
    }

    /// <summary>All colliders, the topmost first. Colliders without a renderer are last.</summary>
    /// <remarks>A collider is ranked by its topmost renderer.</remarks>
    public static ReadOnlySpan<Collider> Colliders
    {
        get
        {
            UpdateIfChanged();
            if (!_areCollidersSorted)
            {
                _areCollidersSorted = true;
                SortColliders();
            }

            return SortedColliders.Items;
        }
    }

    private static void UpdateIfChanged()
    {
        if (_version == Scene.Version)
        {
            return;
        }

        _version = Scene.Version;
        _areCollidersSorted = false;
        SortedRenderers.Clear();
        SortedColliders.Clear();
        CollectComponents(Scene.Roots, collider: null);
        SortedRenderers.Sort();
    }

    private static void CollectComponents(IReadOnlyList<SceneObject> objects, Collider? collider)
    {
        for (var i = 0; i < objects.Count; i++)
        {
            var sceneObject = objects[i];
            if (sceneObject.ActiveInHierarchy)
            {
                var innermostCollider = AddComponents(sceneObject.Components, collider);
                CollectComponents(sceneObject.Children, innermostCollider);
            }
        }
    }

    /// <summary>
    /// Adds the renderers and colliders of one object to the sorted lists. Returns the collider that the renderers of its child objects
    /// belong to.
    /// </summary>
    private static Collider? AddComponents(IReadOnlyList<Component> components, Collider? outerCollider)
    {
        var innermostCollider = outerCollider;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is Collider collider)
            {
                innermostCollider = collider;
                collider.DrawingIndex = 0;
                SortedColliders.Add(collider, 0);
            }
        }

        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is Renderer renderer)
            {
                renderer.Collider = innermostCollider;
                AddRenderer(renderer);
            }
        }

        return innermostCollider;
    }

    /// <summary>Adds a renderer with a key that sorts by layer, sorting order and position in the scene.</summary>
    private static void AddRenderer(Renderer renderer)
    {
        // The lowest bits are the position in the scene, which decides between renderers with the same layer and order.
        var layer = (ulong)renderer.SortingLayerIndex << (32 + IndexBits);
        var order = (ulong)((long)renderer.SortingOrder - int.MinValue) << IndexBits;
        SortedRenderers.Add(renderer, layer | order | (uint)SortedRenderers.Count);
    }

    private static void SortColliders()
    {
        var renderers = SortedRenderers.Items;
        for (var i = 0; i < renderers.Length; i++)
        {
            renderers[i].Collider?.DrawingIndex = i + 1;
        }

        // Inverted keys sort the topmost collider first. The index makes them unique, so that the order is always the same.
        var colliders = SortedColliders.Items;
        for (var i = 0; i < colliders.Length; i++)
        {
            var key = ((ulong)colliders[i].DrawingIndex << IndexBits) | (uint)i;
            SortedColliders.SetKey(i, ~key);
        }

        SortedColliders.Sort();
    }

    /// <summary>A reusable list of items that are sorted by their keys.</summary>
    private sealed class SortedItems<T>
        where T : class
    {
        private T[] _items = new T[256];
        private ulong[] _keys = new ulong[256];

        public int Count { get; private set; }

        public ReadOnlySpan<T> Items => _items.AsSpan(0, Count);

        public void Add(T item, ulong key)
        {
            if (Count == _items.Length)
            {
                Array.Resize(ref _items, Count * 2);
                Array.Resize(ref _keys, Count * 2);
            }

            _items[Count] = item;
            _keys[Count] = key;
            Count++;
        }

        public void SetKey(int index, ulong key) => _keys[index] = key;

        public void Sort() => Array.Sort(_keys, _items, 0, Count);

        public void Clear()
        {
            Array.Clear(_items, 0, Count);
            Count = 0;
        }
    }
}
