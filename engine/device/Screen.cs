namespace Nexo;

/// <summary>
/// The screen as the game sees it: always a portrait view of 1080 by 1920, whatever shape the window has. Hosts scale it.
/// Screen points count from the lower left corner.
/// </summary>
public static partial class Screen
{
    public const int Width = 1080;
    public const int Height = 1920;

    static Screen() => ProcessState.OnReset(static () =>
    {
        Dpi = 240;
        SafeArea = new Rect(0, 0, Width, Height);
        ForgetRotation();
    });

    /// <summary>Dots per inch of the view as it is shown now; hosts set it. Never 0, or every click would count as a drag.</summary>
    public static float Dpi
    {
        get;
        set => field = value > 0 ? value : throw new ArgumentOutOfRangeException(nameof(value), value, "A screen has dots.");
    } = 240;

    /// <summary>The part that nothing of the device hides, such as a notch or a rounded corner; hosts set it.</summary>
    public static Rect SafeArea { get; set; } = new(0, 0, Width, Height);
}
