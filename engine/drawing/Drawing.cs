namespace Nexo;

/// <summary>Turns the scene into the drawing list of the frame.</summary>
public static class Drawing
{
    private static readonly Rect WholeScreen = new(0, 0, Screen.Width, Screen.Height);
    private static readonly DrawList List = new();
    private static bool _isOutdated = true;

    /// <summary>The stage below which everything is drawn and kept: it stands still.</summary>
    private static Stage? _keptBelow;

    static Drawing() => ProcessState.OnReset(() =>
    {
        Number = 0;
        TakeWindow(WholeScreen, 1);
        List.Clear(System.Numerics.Matrix3x2.Identity, WholeScreen, 1);
    });

    /// <summary>How many pictures the engine has made so far; the number of the last one.</summary>
    public static int Number { get; private set; }

    /// <summary>The whole window in screen units: the screen itself and what lies beside it.</summary>
    public static Rect Window { get; private set; } = WholeScreen;

    /// <summary>Real pixels for each screen unit.</summary>
    internal static float PixelScale { get; private set; } = 1;

    /// <summary>The finished list of the last frame; hosts paint it. It is built when it is first read, so frames that nobody sees cost nothing.</summary>
    public static DrawList Frame
    {
        get
        {
            if (_isOutdated)
            {
                _isOutdated = false;
                Draw(Stage.Current);
            }

            return List;
        }
    }

    /// <summary>Tells how the window shows the screen; hosts call it when the window has changed.</summary>
    /// <param name="visible">The whole window in screen units: the screen itself and what lies beside it.</param>
    /// <param name="pixelScale">Real pixels for each screen unit.</param>
    public static void SetWindow(Rect visible, float pixelScale)
    {
        var isNew = visible != Window;
        TakeWindow(visible, pixelScale);
        if (isNew)
        {
            Layout.Fit();
        }
    }

    /// <summary>Shows the whole screen as large as it fits, to the pixel in the middle of a window of that many pixels.</summary>
    public static void SetWindow(int width, int height)
    {
        var scale = MathF.Min(width / (float)Screen.Width, height / (float)Screen.Height);
        var beside = WholePixels(width - (Screen.Width * scale)) / scale;
        var below = WholePixels(height - (Screen.Height * scale)) / scale;
        SetWindow(new Rect(-beside, -below, width / scale, height / scale), scale);
    }

    /// <summary>Whoever reads <see cref="Frame"/> next gets the picture of now.</summary>
    internal static void Refresh()
    {
        _isOutdated = true;
        Number++;
    }

    private static void TakeWindow(Rect visible, float pixelScale)
    {
        Window = visible;
        PixelScale = pixelScale;
        _keptBelow = null;
        _isOutdated = true;
    }

    private static void Draw(Stage stage)
    {
        if (stage.Below is not { } below)
        {
            _keptBelow = null;
            Camera.Main.DrawInto(List, Window, PixelScale);
            return;
        }

        if (_keptBelow == stage)
        {
            List.GoBack();
        }
        else
        {
            below.RunAsCurrent(() => Draw(below));
            List.Keep();
            _keptBelow = stage;
        }

        Camera.Main.DrawOnto(List);
    }

    private static float WholePixels(float room) => MathF.Floor(MathF.Max(0, room) / 2);
}
