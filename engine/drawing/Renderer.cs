namespace Nexo;

/// <summary>A component that draws something. Renderers are drawn by sorting layer, then by sorting order, then in scene order.</summary>
public abstract class Renderer : Component, IFadable
{
    private string _sortingLayer = SortingLayers.Default;
    private int _sortingOrder;

    /// <summary>The name of the sorting layer. The layers from bottom to top are "Background", "Default", "Foreground" and "UI".</summary>
    public string SortingLayer
    {
        get => _sortingLayer;
        set
        {
            _sortingLayer = value;
            SortingLayerIndex = SortingLayers.GetIndex(value);
            Scene.MarkChanged();
        }
    }

    public int SortingLayerIndex { get; private set; } = SortingLayers.GetIndex(SortingLayers.Default);

    public int SortingOrder
    {
        get => _sortingOrder;
        set
        {
            if (_sortingOrder != value)
            {
                _sortingOrder = value;
                Scene.MarkChanged();
            }
        }
    }

    /// <summary>The opacity from 0 (invisible) to 1, by which the alpha of all drawn colours is multiplied.</summary>
    public float Alpha { get; set; } = 1;

    /// <summary>The collider that this renderer belongs to, or null.</summary>
    internal Collider? Collider { get; set; }

    /// <summary>Adds the quads of this component to a draw list.</summary>
    public abstract void Draw(DrawList list);
}

/// <summary>The names of the sorting layers.</summary>
public static class SortingLayers
{
    public const string Background = "Background";
    public const string Default = "Default";
    public const string Foreground = "Foreground";
    public const string Ui = "UI";

    private static readonly string[] Names = [Background, Default, Foreground, Ui];

    public static int GetIndex(string name)
    {
        var number = Array.IndexOf(Names, name);
        if (number < 0)
        {
            throw new ArgumentException($"There is no sorting layer '{name}'.", nameof(name));
        }

        return number;
    }
}
