using Nexo;

/// <summary>A progress bar that changes its width by scaling.</summary>
public sealed class SpriteProgress : Component
{
    private float? _maxScale;

    public void SetValue(float newValue)
    {
        _maxScale ??= Object.LocalScale.X;
        var scale = Math.Clamp(_maxScale.Value * newValue, 0, _maxScale.Value);
        Object.LocalScale = Object.LocalScale with { X = scale };
    }
}
