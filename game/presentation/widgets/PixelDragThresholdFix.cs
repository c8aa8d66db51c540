using Nexo;

/// <summary>Lets a finger move the same length on every display before a press becomes a drag.</summary>
public sealed class PixelDragThresholdFix : Component
{
    /// <summary>Dots per inch of the display for which <see cref="referencePixelDrag"/> is meant.</summary>
    public int referenceDPI = 100;
    public float referencePixelDrag = 8;

    protected override void OnCreated() => EventSystem.DragThreshold = (int)MathF.Round(referencePixelDrag * (Screen.Dpi / referenceDPI));
}
