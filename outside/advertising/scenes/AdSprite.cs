/*
 * Keeps a UI image together with its builder, so that a scene can list it once and then animate it
 * by changing the same object. The constructor sets size, anchor and pivot, and the setters that
 * return the sprite can be chained.
 */
using System.Numerics;
using Nexo;

namespace Outside.Advertising;

/// <summary>An image in the animated scene of a house ad. Its position is measured from the middle of the scene's lower edge.</summary>
internal sealed class AdSprite
{
    private readonly UiBuilder _builder;
    private readonly Image _image;

    public AdSprite(string imageName, float x = 0, float y = 0, float scale = 1)
    {
        var sprite = Ui.GetSprite(imageName);
        _builder = Ui.Image(sprite).Size(sprite.Size.X, sprite.Size.Y).StoreIn(out _image);
        var transform = _builder.UiTransform;
        // With both anchors at one point, SizeDelta is the image's whole size instead of an
        // addition to its parent's.
        transform.AnchorMin = Anchor.Bottom;
        transform.AnchorMax = Anchor.Bottom;
        // This is the point that SetPosition places and about which the image scales and rotates.
        transform.Pivot = sprite.Pivot;
        SetPosition(x, y).SetScale(scale);
    }

    public static implicit operator SceneObject?(AdSprite sprite) => sprite._builder;

    public static SceneObject?[] GetObjects(IEnumerable<AdSprite> sprites) => [.. sprites.Select(static sprite => (SceneObject?)sprite)];

    public AdSprite SetPosition(float x, float y)
    {
        _builder.UiTransform.AnchoredPosition = new Vector2(x, y);
        return this;
    }

    public AdSprite SetScale(float scale) => SetScale(scale, scale);

    /// <summary>Sets the scale. A negative width mirrors the image.</summary>
    public AdSprite SetScale(float width, float height)
    {
        _builder.Object.LocalScale = new Vector3(width, height, 1);
        return this;
    }

    /// <summary>Sets the rotation, in degrees counterclockwise.</summary>
    public AdSprite SetRotation(float degrees)
    {
        _builder.Object.LocalAngles = new Vector3(0, 0, degrees);
        return this;
    }

    public AdSprite SetColor(Color color)
    {
        _image.Color = color;
        return this;
    }

    /// <summary>
    /// Clamping lets a fade start above 1: 1.4 * (1 - progress) stays opaque until progress passes
    /// about 0.29.
    /// </summary>
    public void SetAlpha(float alpha) => _image.Color = _image.Color.WithAlpha(Math.Clamp(alpha, 0, 1));

    public void SetSprite(Sprite sprite)
    {
        if (_image.Sprite == sprite)
        {
            return;
        }

        _image.Sprite = sprite;
        // Size and pivot must follow the new image, or it would be stretched and shifted. Position
        // and scale stay.
        _builder.UiTransform.SizeDelta = sprite.Size;
        _builder.UiTransform.Pivot = sprite.Pivot;
    }
}
