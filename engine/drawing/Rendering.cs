namespace Nexo;

/// <summary>Creates the draw list of the current frame from the scene.</summary>
public static class Rendering
{
    private static readonly Rect WholeScreen = new(0, 0, Screen.Width, Screen.Height);
    private static readonly DrawList CurrentList = new();
    private static bool _isOutdated = true;

    /// <summary>The overlay for which the draw list already contains everything below it, or null.</summary>
    /// <remarks>The game and the overlays below the topmost one are paused, so this part of the list can be reused.</remarks>
    private static Stage? _stageWithSavedBackground;

    static Rendering() => StaticState.OnReset(() =>
    {
        FrameNumber = 0;
        ApplyWindow(WholeScreen, 1);
        CurrentList.Reset(System.Numerics.Matrix3x2.Identity, WholeScreen, 1);
    });

    /// <summary>The number of the latest frame. It also increases when an overlay closes.</summary>
    public static int FrameNumber { get; private set; }

    /// <summary>The area of the whole window in screen units, which includes the margins around the game area.</summary>
    public static Rect Window { get; private set; } = WholeScreen;

    /// <summary>The number of physical pixels per screen unit.</summary>
    internal static float PixelScale { get; private set; } = 1;

    /// <summary>The draw list that the host draws, with the content of the latest frame.</summary>
    /// <remarks>The list is built when it is first read, so frames that are not drawn cost nothing.</remarks>
    public static DrawList DrawList
    {
        get
        {
            if (_isOutdated)
            {
                _isOutdated = false;
                Draw(Stage.Current);
            }

            return CurrentList;
        }
    }

    /// <summary>Sets the size and scale of the window. Called by the host when the window has changed.</summary>
    /// <param name="window">The area of the whole window in screen units, including the margins around the game area.</param>
    /// <param name="pixelScale">The number of physical pixels per screen unit.</param>
    public static void SetWindow(Rect window, float pixelScale)
    {
        var hasChanged = window != Window;
        ApplyWindow(window, pixelScale);
        if (hasChanged)
        {
            Layout.AdaptToWindow();
        }
    }

    /// <summary>Scales the game area to fit into a window of the given size in pixels, and centres it on whole pixels.</summary>
    public static void SetWindow(int width, int height)
    {
        var scale = MathF.Min(width / (float)Screen.Width, height / (float)Screen.Height);
        var horizontalMargin = GetMargin(width - (Screen.Width * scale)) / scale;
        var verticalMargin = GetMargin(height - (Screen.Height * scale)) / scale;
        SetWindow(new Rect(-horizontalMargin, -verticalMargin, width / scale, height / scale), scale);
    }

    /// <summary>Starts a new frame. The draw list is built again when <see cref="DrawList"/> is read next.</summary>
    internal static void Invalidate()
    {
        _isOutdated = true;
        FrameNumber++;
    }

    private static void ApplyWindow(Rect window, float pixelScale)
    {
        Window = window;
        PixelScale = pixelScale;
        _stageWithSavedBackground = null;
        _isOutdated = true;
    }

    private static void Draw(Stage stage)
    {
        if (stage.Below is not { } below)
        {
            _stageWithSavedBackground = null;
            Camera.Main.Draw(CurrentList, Window, PixelScale);
            return;
        }

        if (_stageWithSavedBackground == stage)
        {
            // The list already contains everything below this stage, so only the previous content of the stage itself is removed.
            CurrentList.TruncateToMark();
        }
        else
        {
            below.RunAsCurrent(static () => Draw(Stage.Current));
            CurrentList.MarkEnd();
            _stageWithSavedBackground = stage;
        }

        Camera.Main.DrawWithoutClearing(CurrentList);
    }

    /// <summary>Returns the margin on each side of the game area, rounded down to whole pixels.</summary>
    private static float GetMargin(float freePixels) => MathF.Floor(MathF.Max(0, freePixels) / 2);
}
