using System.Numerics;
using Nexo;

/// <summary>Converts between positions in the world and positions on a canvas, which are relative to its centre.</summary>
public static class CanvasExtensions
{
    /// <param name="camera">The camera that shows the world, or null for the main camera.</param>
    public static Vector2 WorldToCanvas(this Canvas canvas, Vector3 worldPosition, Camera? camera = null)
    {
        var viewportPosition = (camera ?? Camera.Main).WorldToViewport(new Vector2(worldPosition.X, worldPosition.Y));
        return (viewportPosition - new Vector2(0.5f)) * canvas.Size;
    }

    /// <param name="camera">The camera that shows the world, or null for the main camera.</param>
    public static Vector2 CanvasToWorld(this Canvas canvas, Vector2 canvasPosition, Camera? camera = null) =>
        (camera ?? Camera.Main).ViewportToWorld((canvasPosition / canvas.Size) + new Vector2(0.5f));
}
