using System.Numerics;
using Nexo;

namespace Orchado;

/// <summary>Where the portrait view lies in a window of that many pixels: as large as it can be, in the middle.</summary>
/// <param name="Density">Pixels for each unit in which the window system tells where the mouse is.</param>
internal readonly record struct ViewFit(int Width, int Height, float Density = 1)
{
    /// <summary>Pixels for each screen unit.</summary>
    public float Scale { get; } = Math.Max(0.01f, MathF.Min(Width / (float)Screen.Width, Height / (float)Screen.Height));

    /// <summary>The whole window in screen units; it reaches over the view on two sides.</summary>
    public Rect Visible => new(-Left / Scale, (Bottom - Height) / Scale, Width / Scale, Height / Scale);

    // Whole pixels, so that pictures do not blur when the view is a pixel off the middle.
    private float Left => MathF.Floor(MathF.Max(0, Width - (Screen.Width * Scale)) / 2);

    private float Bottom => Height - MathF.Floor(MathF.Max(0, Height - (Screen.Height * Scale)) / 2);

    public Vector2 ToPixels(Vector2 point) => new(Left + (point.X * Scale), Bottom - (point.Y * Scale));

    public Vector2 MouseToScreen(float x, float y) => ToScreen(new Vector2(x, y) * Density);

    public Vector2 ToScreen(Vector2 pixel) => new((pixel.X - Left) / Scale, (Bottom - pixel.Y) / Scale);
}
