using Nexo;

/// <summary>A progress bar that changes its width by scaling.</summary>
public sealed class SpriteProgress : Component
{
    private float? _maxScale;

    public void SetValue(float newValue)
    {
        var widest = _maxScale ??= Object.LocalScale.X;
        Object.LocalScale = Object.LocalScale with { X = Math.Clamp(widest * newValue, 0, widest) };
    }
}
