/*
 * Wraps one UI image so that it can be moved, scaled, turned and tinted by chained calls. The
 * constructor builds the image once and anchors it to the middle of the lower edge; the other
 * methods write straight to that same object, so the last call for a property wins.
 */
using System.Numerics;
using Nexo;

namespace Outside.Advertising;

/// <summary>A picture on a stage that can be moved. Places count from the middle of the lower edge, and from the picture's own pivot.</summary>
internal sealed class Prop
{
    private readonly UiBuilder _part;
    private readonly Image _image;

    public Prop(string picture, float x = 0, float y = 0, float scale = 1)
    {
        var sprite = Ui.GetSprite(picture);
        _part = Ui.Image(sprite).Size(sprite.Size.X, sprite.Size.Y).StoreIn(out _image);
        var place = _part.Rectangle;
        (place.AnchorMin, place.AnchorMax, place.Pivot) = (Anchor.Bottom, Anchor.Bottom, sprite.Pivot);
        At(x, y).Scaled(scale);
    }

    public static implicit operator SceneObject?(Prop prop) => prop._part;

    public static SceneObject?[] Objects(IEnumerable<Prop> props) => [.. props.Select(static prop => (SceneObject?)prop)];

    public Prop At(float x, float y)
    {
        _part.Rectangle.AnchoredPosition = new Vector2(x, y);
        return this;
    }

    public Prop Scaled(float scale) => Scaled(scale, scale);

    /// <summary>A negative width mirrors it.</summary>
    public Prop Scaled(float width, float height)
    {
        _part.Object.LocalScale = new Vector3(width, height, 1);
        return this;
    }

    /// <summary>By degrees against the clock.</summary>
    public Prop Turned(float degrees)
    {
        _part.Object.LocalAngles = new Vector3(0, 0, degrees);
        return this;
    }

    /// <summary>
    /// This replaces the alpha too, so it undoes an earlier Fade.
    /// </summary>
    public Prop Tinted(Color color)
    {
        _image.Color = color;
        return this;
    }

    /// <summary>
    /// The tint is kept, and the alpha is clamped, so 1.5 counts as 1.
    /// </summary>
    public void Fade(float alpha) => _image.Color = _image.Color.WithAlpha(Math.Clamp(alpha, 0, 1));

    public void Show(Sprite picture)
    {
        // Size and pivot change together with the picture, because otherwise the new one would
        // keep the dimensions and pivot of the old.
        if (_image.Sprite != picture)
        {
            _image.Sprite = picture;
            (_part.Rectangle.SizeDelta, _part.Rectangle.Pivot) = (picture.Size, picture.Pivot);
        }
    }
}
