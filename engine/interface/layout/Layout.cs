namespace Nexo;

/// <summary>
/// Knows the shape of the window, from which everything on it takes its places and sizes, and keeps the canvases where their cameras look.
/// Rectangles need no turn: they are computed when they are read.
/// </summary>
public static class Layout
{
    /// <summary>
    /// Whether the window is 4:3 or wider. There things stand side by side which share the column of an upright screen in all others.
    /// </summary>
    public static bool IsWide => (Drawing.Window.Width * 3) - (Drawing.Window.Height * 4) > -1;

    /// <summary>
    /// What a wide window shows at either side of the screen, in its units: at the wider one, since whole pixels keep the screen off the middle.
    /// No other window has room there to put things in.
    /// </summary>
    public static float Beside => IsWide ? MathF.Max(-Drawing.Window.X, Drawing.Window.Right - Screen.Width) : 0;

    /// <summary>Places what is below an object for a window that has just changed, before its turn, for somebody who needs its size.</summary>
    public static void Fit(SceneObject whole)
    {
        foreach (var fit in whole.GetAllInChildren<WindowFit>())
        {
            fit.Follow();
        }
    }

    internal static void Refresh()
    {
        var canvases = Canvas.Active;
        for (var i = 0; i < canvases.Count; i++)
        {
            canvases[i].Follow();
        }
    }

    /// <summary>Places everything for a window that has changed, also below an overlay, where no frame comes by.</summary>
    internal static void Fit()
    {
        FitPresentStage();
        for (var stage = Stage.Current.Below; stage != null; stage = stage.Below)
        {
            stage.RunAsCurrent(FitPresentStage);
        }
    }

    private static void FitPresentStage()
    {
        Refresh();
        var fits = Stage.Current.WindowFits;
        for (var i = 0; i < fits.Count; i++)
        {
            fits[i].Follow();
        }
    }
}
