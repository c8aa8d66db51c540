namespace Nexo;

/// <summary>Keeps the canvases where their cameras look. Rectangles need no turn: they are computed when they are read.</summary>
public static class Layout
{
    internal static void Refresh()
    {
        var canvases = Canvas.Active;
        for (var i = 0; i < canvases.Count; i++)
        {
            canvases[i].Follow();
        }
    }
}
