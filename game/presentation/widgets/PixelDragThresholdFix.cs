using Nexo;

/// <summary>Adapts the distance at which a press becomes a drag to the display's pixel density.</summary>
public sealed class PixelDragThresholdFix : Component
{
    /// <summary>The dots per inch of the display for which <see cref="referencePixelDrag"/> is specified.</summary>
    public int referenceDPI = 100;
    public float referencePixelDrag = 8;

    protected override void OnCreated() => EventSystem.DragThreshold = (int)MathF.Round(referencePixelDrag * (Screen.Dpi / referenceDPI));
}
