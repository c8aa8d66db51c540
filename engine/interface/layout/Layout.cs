namespace Nexo;

/// <summary>Adapts the user interface to the shape of the window.</summary>
/// <remarks>Canvases follow their cameras. UI transforms are not updated here, because they are computed when they are read.</remarks>
public static class Layout
{
    private const float RoundingTolerance = 1;

    /// <summary>
    /// Whether the window has an aspect ratio of at least 4:3. Wide windows show elements next to each other instead of in one column.
    /// </summary>
    public static bool IsWide => (Rendering.Window.Width * 3) - (Rendering.Window.Height * 4) > -RoundingTolerance;

    /// <summary>
    /// The width of the free space on each side of the game area in a wide window, in screen units, or 0 in other windows.
    /// </summary>
    /// <remarks>If the sides differ because the game area is aligned to whole pixels, this is the larger width.</remarks>
    public static float SideMargin => IsWide ? MathF.Max(-Rendering.Window.X, Rendering.Window.Right - Screen.Width) : 0;

    /// <summary>
    /// Adapts an object and its children to a changed window immediately, for code that needs their new size in the same frame.
    /// </summary>
    public static void AdaptToWindow(SceneObject root)
    {
        foreach (var handler in root.GetAllInChildren<WindowSizeHandler>())
        {
            handler.AdaptIfChanged();
        }
    }

    internal static void UpdateCanvases()
    {
        var canvases = Canvas.Active;
        for (var i = 0; i < canvases.Count; i++)
        {
            canvases[i].AdaptToView();
        }
    }

    /// <summary>Adapts the game and all overlays to a changed window. Paused ones run no frames, so they cannot adapt themselves.</summary>
    internal static void AdaptToWindow()
    {
        AdaptCurrentStage();
        for (var stage = Stage.Current.Below; stage != null; stage = stage.Below)
        {
            stage.RunAsCurrent(AdaptCurrentStage);
        }
    }

    private static void AdaptCurrentStage()
    {
        UpdateCanvases();
        var handlers = Stage.Current.WindowSizeHandlers;
        for (var i = 0; i < handlers.Count; i++)
        {
            handlers[i].AdaptIfChanged();
        }
    }
}
