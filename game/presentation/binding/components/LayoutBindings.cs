using System.Collections;
using System.Numerics;
using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

public sealed class AnchoredPositionBinding : ComponentBinding<UiTransform, Vector2>
{
    protected override void OnValueChanged(Vector2 newValue) => component.AnchoredPosition = newValue;
}

/// <summary>Sets the aspect ratio of a UI element, as width divided by height.</summary>
public sealed class AspectRatioBinding : ComponentBinding<UiTransform, float>
{
    protected override void OnValueChanged(float newValue) => component.AspectRatio = newValue;
}

public sealed class RectFrameSizeBinding : ComponentBinding<UiTransform, Vector2>
{
    protected override void OnValueChanged(Vector2 newValue)
    {
        component.FitsContentWidth = false;
        component.FitsContentHeight = false;
        component.SizeDelta = newValue;
    }
}

/// <summary>
/// Sets the height of a dialog, which grows if its content needs more space. A value of 0 fits the dialog to its content, up to a maximum
/// height.
/// </summary>
public sealed class CustomBuildingMenuSizeBinding : ComponentBinding<UiTransform, float>
{
    private const float FrameHeight = 150;
    private const float MaxFittedHeight = 1000;

    /// <summary>
    /// The graphics of the dialog, which stay invisible while the dialog is being resized. If null, the graphics remain visible.
    /// </summary>
    public GraphicGroup? popupGroup;

    /// <summary>The content of the dialog.</summary>
    public UiTransform? content;

    protected override void OnValueChanged(float newValue)
    {
        popupGroup?.Alpha = 0;
        StopCoroutines();
        StartCoroutine(Resize(newValue));
    }

    /// <summary>Resizes the dialog in the next frame, because the height of changed content is not known earlier.</summary>
    /// <param name="requestedHeight">The minimum height, or 0 to fit the dialog to its content.</param>
    private IEnumerator Resize(float requestedHeight)
    {
        yield return null;
        var neededHeight = (content?.Size.Y ?? 0) + FrameHeight;
        var fitsContent = requestedHeight <= 0;
        var newHeight = fitsContent ? Math.Clamp(neededHeight, 0, MaxFittedHeight) : MathF.Max(requestedHeight, neededHeight);
        component.FitsContentHeight = false;
        component.Size = component.Size with { Y = newHeight };
        // The dialog was hidden until its new height was known.
        popupGroup?.Alpha = 1;
    }
}

public sealed class ScaleBinding : ComponentBinding<SceneObject, Vector3>
{
    protected override void OnValueChanged(Vector3 newValue) => component.LocalScale = newValue;
}

/// <summary>Displays progress as the width of a bar, by scaling it.</summary>
public sealed class ScaleProgressBinding : ComponentBinding<SceneObject, float>
{
    /// <summary>The minimum (X) and maximum (Y) of the horizontal scale.</summary>
    public Vector2 minMaxValues = new(0, 1);

    protected override void OnValueChanged(float newValue) =>
        component.LocalScale = component.LocalScale with { X = Math.Clamp(newValue, minMaxValues.X, minMaxValues.Y) };
}

/// <summary>Sets the position to which a scroll view returns after a drag.</summary>
public sealed class ScrollRectSnapBackPositionBinding : ComponentBinding<ScrollRectSnapBack, Vector2>
{
    protected override void OnValueChanged(Vector2 newValue) => component.SetContentPosition(newValue);
}
