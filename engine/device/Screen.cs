namespace Nexo;

/// <summary>The portrait game area, which is 1080 units wide and 1920 units high.</summary>
/// <remarks>The host scales this area to the window. The origin of screen coordinates is its lower left corner.</remarks>
public static partial class Screen
{
    public const int Width = 1080;
    public const int Height = 1920;

    static Screen() => StaticState.OnReset(static () =>
    {
        Dpi = 240;
        SafeArea = new Rect(0, 0, Width, Height);
        ResetRotation();
    });

    /// <summary>The number of screen units per inch, which depends on the display and the size of the window. Set by the host.</summary>
    /// <remarks>Must be greater than 0, because otherwise every click would count as a drag.</remarks>
    public static float Dpi
    {
        get;
        set
        {
            // This condition also rejects NaN.
            if (!(value > 0))
            {
                throw new ArgumentOutOfRangeException(nameof(value), value, "The resolution must be greater than 0.");
            }

            field = value;
        }
    } = 240;

    /// <summary>The part of the screen that is not covered by notches or rounded corners. Set by the host.</summary>
    public static Rect SafeArea { get; set; } = new(0, 0, Width, Height);
}
