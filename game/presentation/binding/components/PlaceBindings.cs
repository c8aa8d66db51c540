using System.Collections;
using System.Numerics;
using Nexo;

namespace Vrelworks.DataBinding.NexoComponents;

public sealed class AnchoredPositionBinding : ComponentBinding<Rectangle, Vector2>
{
    protected override void OnValueChanged(Vector2 newValue) => component.AnchoredPosition = newValue;
}

/// <summary>Gives a rectangle its width divided by its height.</summary>
public sealed class AspectRatioBinding : ComponentBinding<Rectangle, float>
{
    protected override void OnValueChanged(float newValue) => component.AspectRatio = newValue;
}

public sealed class RectFrameSizeBinding : ComponentBinding<Rectangle, Vector2>
{
    protected override void OnValueChanged(Vector2 newValue)
    {
        component.FitsWidth = component.FitsHeight = false;
        component.SizeDelta = newValue;
    }
}

/// <summary>Gives a popup its height, or more when what is in it needs more; without one it is as high as that, up to a limit.</summary>
public sealed class CustomBuildingMenuSizeBinding : ComponentBinding<Rectangle, float>
{
    private const float Frame = 150;
    private const float HighestByContent = 1000;

    /// <summary>Hides the popup until it has its new height.</summary>
    public GraphicGroup? popupGroup;

    /// <summary>What is in the popup.</summary>
    public Rectangle? content;

    protected override void OnValueChanged(float newValue)
    {
        popupGroup?.Alpha = 0;
        StopRoutines();
        StartRoutine(Resize(newValue));
    }

    /// <summary>What is in the popup changes together with the value, and has its own height only a frame later.</summary>
    private IEnumerator Resize(float height)
    {
        yield return null;
        var needed = (content?.Size.Y ?? 0) + Frame;
        component.FitsHeight = false;
        component.Size = component.Size with { Y = height > 0 ? MathF.Max(height, needed) : Math.Clamp(needed, 0, HighestByContent) };
        popupGroup?.Alpha = 1;
    }
}

public sealed class ScaleBinding : ComponentBinding<SceneObject, Vector3>
{
    protected override void OnValueChanged(Vector3 newValue) => component.LocalScale = newValue;
}

/// <summary>Shows a share as the width of a bar.</summary>
public sealed class ScaleProgressBinding : ComponentBinding<SceneObject, float>
{
    /// <summary>The narrowest and the widest scale.</summary>
    public Vector2 minMaxValues = new(0, 1);

    protected override void OnValueChanged(float newValue) =>
        component.LocalScale = component.LocalScale with { X = Math.Clamp(newValue, minMaxValues.X, minMaxValues.Y) };
}

/// <summary>Moves a list to its place of rest.</summary>
public sealed class ScrollRectSnapBackPositionBinding : ComponentBinding<ScrollRectSnapBack, Vector2>
{
    protected override void OnValueChanged(Vector2 newValue) => component.SetContentPosition(newValue);
}
