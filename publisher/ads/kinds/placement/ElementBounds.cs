using Nexo;

namespace Quenza.Ads;

/// <summary>Calculates the screen areas of UI elements.</summary>
internal static class ElementBounds
{
    /// <summary>
    /// Returns the screen area of a UI element, in pixels from the lower-left corner. If the element has no canvas, the area is empty.
    /// </summary>
    public static Rect GetScreenArea(UiTransform element)
    {
        var canvas = element.Canvas;
        if (canvas is { Mode: CanvasMode.Camera } && !canvas.Camera.Exists() && !Camera.Main.Exists())
        {
            AdLogger.Error("No camera found. Fall back to ScreenSpaceOverlay mode.");
        }

        var area = element.ToScreen(element.Area);
        return canvas == null ? new Rect(area.X, area.Top, 0, 0) : area;
    }
}
