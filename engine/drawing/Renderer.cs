namespace Nexo;

/// <summary>A component that draws. Renderers are drawn by layer, then by order, then as they stand in the scene.</summary>
public abstract class Renderer : Component, IFadable
{
    private string _sortingLayer = SortingLayers.Default;
    private int _sortingOrder;

    /// <summary>The layer's name; "Background" lies below "Default", then come "Foreground" and "UI".</summary>
    public string SortingLayer
    {
        get => _sortingLayer;
        set
        {
            _sortingLayer = value;
            LayerNumber = SortingLayers.NumberOf(value);
            Scene.Changed();
        }
    }

    public int LayerNumber { get; private set; } = SortingLayers.NumberOf(SortingLayers.Default);

    public int SortingOrder
    {
        get => _sortingOrder;
        set
        {
            if (_sortingOrder != value)
            {
                _sortingOrder = value;
                Scene.Changed();
            }
        }
    }

    /// <summary>From 0 for unseen to 1, on top of the colours that are drawn; animations fade with it.</summary>
    public float Alpha { get; set; } = 1;

    /// <summary>The touch area that this picture belongs to.</summary>
    internal Collider? Collider { get; set; }

    /// <summary>Adds what this component shows to the list, in the object's world place.</summary>
    public abstract void Draw(DrawList list);
}

/// <summary>The named layers in drawing order.</summary>
public static class SortingLayers
{
    public const string Background = "Background";
    public const string Default = "Default";
    public const string Foreground = "Foreground";
    public const string Interface = "UI";

    private static readonly string[] Names = [Background, Default, Foreground, Interface];

    public static int NumberOf(string name)
    {
        var number = Array.IndexOf(Names, name);
        return number >= 0 ? number : throw new ArgumentException($"There is no sorting layer '{name}'.", nameof(name));
    }
}
