using System.Numerics;
using Nexo;

namespace Orchado;

/// <summary>The position and scale of the portrait view in a window. The view is centred and as large as possible.</summary>
/// <param name="Density">The number of pixels per unit of the window system, in which mouse positions are reported.</param>
internal readonly record struct Viewport(int Width, int Height, float Density = 1)
{
    /// <summary>The number of pixels per screen unit.</summary>
    public float Scale { get; } = Math.Max(0.01f, MathF.Min(Width / (float)Screen.Width, Height / (float)Screen.Height));

    /// <summary>
    /// The area of the whole window, in screen units. If the window and the view have different aspect ratios, the area extends beyond the
    /// view on two sides.
    /// </summary>
    public Rect VisibleArea => new(-Left / Scale, (Bottom - Height) / Scale, Width / Scale, Height / Scale);

    // Images would blur if the view did not start at a whole pixel.
    private float Left => MathF.Floor(MathF.Max(0, Width - (Screen.Width * Scale)) / 2);

    private float Bottom => Height - MathF.Floor(MathF.Max(0, Height - (Screen.Height * Scale)) / 2);

    public Vector2 ToPixels(Vector2 point) => new(Left + (point.X * Scale), Bottom - (point.Y * Scale));

    public Vector2 MouseToScreen(float x, float y) => ToScreen(new Vector2(x, y) * Density);

    public Vector2 ToScreen(Vector2 pixel) => new((pixel.X - Left) / Scale, (Bottom - pixel.Y) / Scale);
}
