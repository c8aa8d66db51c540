using Nexo;

namespace Quenza.Ads;

/// <summary>Finds elements of the interface on the screen.</summary>
internal static class ElementPlace
{
    /// <summary>Counted from the lower left corner. An element that no canvas shows takes no room.</summary>
    public static Rect Of(Rectangle element)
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
