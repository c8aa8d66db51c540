namespace Nexo;

/// <summary>All renderers of the scene in the order in which they are drawn; computed anew only when the scene has changed.</summary>
internal static class DrawingOrder
{
    private const int IndexBits = 24;
    private static Renderer[] _renderers = new Renderer[256];
    private static ulong[] _keys = new ulong[256];
    private static int _count;
    private static int _surroundCount;
    private static int _version = -1;

    static DrawingOrder() => ProcessState.OnReset(() =>
    {
        Array.Clear(_renderers);
        _version = -1;
    });

    /// <summary>What is drawn over the whole window, below the view.</summary>
    public static ReadOnlySpan<Renderer> Surround
    {
        get
        {
            Refresh();
            return _renderers.AsSpan(0, _surroundCount);
        }
    }

    public static ReadOnlySpan<Renderer> View
    {
        get
        {
            Refresh();
            return _renderers.AsSpan(_surroundCount, _count - _surroundCount);
        }
    }

    private static void Refresh()
    {
        if (_version == Scene.Version)
        {
            return;
        }

        _version = Scene.Version;
        var before = _count;
        _count = _surroundCount = 0;
        Collect(Scene.Roots);
        Array.Sort(_keys, _renderers, 0, _count);
        if (before > _count)
        {
            Array.Clear(_renderers, _count, before - _count);
        }
    }

    private static void Collect(IReadOnlyList<SceneObject> objects)
    {
        for (var i = 0; i < objects.Count; i++)
        {
            var found = objects[i];
            if (!found.ActiveInHierarchy)
            {
                continue;
            }

            for (var c = 0; c < found.Components.Count; c++)
            {
                if (found.Components[c] is Renderer renderer)
                {
                    Add(renderer);
                }
            }

            Collect(found.Children);
        }
    }

    private static void Add(Renderer renderer)
    {
        if (_count == _renderers.Length)
        {
            Array.Resize(ref _renderers, _count * 2);
            Array.Resize(ref _keys, _count * 2);
        }

        var isSurround = renderer.Object.Layer == Drawing.SurroundLayer;
        _surroundCount += isSurround ? 1 : 0;
        _renderers[_count] = renderer;
        _keys[_count] = KeyOf(renderer, isSurround, _count);
        _count++;
    }

    /// <summary>Surroundings first, then by layer, by order, and as they stand in the scene.</summary>
    private static ulong KeyOf(Renderer renderer, bool isSurround, int index)
    {
        var place = isSurround ? 0UL : 1UL;
        var order = (ulong)((long)renderer.SortingOrder - int.MinValue);
        return (place << 63) | ((ulong)renderer.LayerNumber << (32 + IndexBits)) | (order << IndexBits) | (uint)index;
    }
}
