namespace Nexo;

/// <summary>A layer above the game that pauses it, such as a full-screen advertisement or a browser page.</summary>
/// <remarks>An overlay has its own objects, time, input and sounds. The last frame of the game stays visible below it.</remarks>
public sealed class Overlay
{
    private static readonly Queue<Overlay> Requested = new();
    private static readonly Stack<Overlay> OpenOverlays = new();
    private readonly Func<Overlay, SceneObject> _buildContent;
    private readonly Stage _openerStage = Stage.Current;
    private readonly int _requestedInFrame = Time.Frame;
    private bool _isClosed;

    static Overlay() => StaticState.OnReset(DiscardAll);

    private Overlay(Func<Overlay, SceneObject> buildContent) => _buildContent = buildContent;

    /// <summary>The number of open overlays.</summary>
    public static int Count => OpenOverlays.Count;

    /// <summary>
    /// Shows an overlay after the next frame of the game. That frame still runs all work that was posted before this call.
    /// </summary>
    /// <param name="buildContent">Builds the content on a canvas of its own. May close the overlay.</param>
    public static Overlay Show(Func<Overlay, SceneObject> buildContent)
    {
        MainThread.VerifyAccess("Overlay.Show");
        var overlay = new Overlay(buildContent);
        Requested.Enqueue(overlay);
        return overlay;
    }

    /// <summary>Closes the overlay after the current frame. Further calls have no effect.</summary>
    /// <param name="onClosed">Called after the game, or the overlay below, has resumed.</param>
    public void Close(Action? onClosed = null)
    {
        MainThread.VerifyAccess("Overlay.Close");
        if (_isClosed)
        {
            return;
        }

        _isClosed = true;
        if (onClosed != null)
        {
            // The stage below is paused while the overlay is open, so the callback waits until the overlay has been removed.
            _openerStage.SyncContext.Post(static state => ((Action)state!)(), onClosed);
        }

        GameLoop.RunBetweenFrames(RemoveClosed);
    }

    /// <summary>Opens all overlays that were requested in an earlier frame.</summary>
    internal static void OpenRequested()
    {
        while (Requested.TryPeek(out var nextOverlay) && nextOverlay._requestedInFrame < Time.Frame)
        {
            Requested.Dequeue();
            if (!nextOverlay._isClosed)
            {
                OpenOverlays.Push(nextOverlay);
                GameLoop.PushStage(nextOverlay.Build);
            }
        }
    }

    /// <summary>Removes all overlays without running their <c>onClosed</c> callbacks. Closing one of them later has no effect.</summary>
    internal static void DiscardAll()
    {
        foreach (var overlay in OpenOverlays.Concat(Requested))
        {
            overlay._isClosed = true;
        }

        OpenOverlays.Clear();
        Requested.Clear();
    }

    /// <summary>Removes closed overlays from the top. A closed overlay below an open one is removed later.</summary>
    private static void RemoveClosed()
    {
        while (OpenOverlays.TryPeek(out var top) && top._isClosed)
        {
            OpenOverlays.Pop();
            GameLoop.PopStage();
        }
    }

    private void Build()
    {
        try
        {
            Templates.Instantiate(() => _buildContent(this), Ui.Canvas("overlay").AddToScene());
        }
        catch (Exception e)
        {
            // An empty overlay would block the game permanently.
            EngineConsole.LogException(e);
            Close();
        }
    }
}
