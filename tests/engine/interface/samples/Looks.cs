/*
 * Holds shared text and box looks that are created once, when the class is first used. Static
 * initializers run from top to bottom, so a look must stand below the colours and looks it refers
 * to. Several looks are copies of another one with a few properties replaced, so a change to the
 * base reaches them too.
 */
namespace Nexo.Tests.Samples;

/// <summary>The looks of the sample menus, all in one place.</summary>
internal static class Looks
{
    private static readonly Color Brown = Color.Parse("#6b4423");
    private static readonly Color Outline = Color.Parse("#5b3617");

    public static TextLook Title { get; } = new(84, Color.White) { OutlineColor = Outline, OutlineWidth = 8, IsBold = true };

    public static TextLook Body { get; } = new(42, Brown);

    public static TextLook Small { get; } = new(34, Brown);

    public static TextLook Strong { get; } = new(46, Color.White) { OutlineColor = Outline, OutlineWidth = 5, IsBold = true };

    public static BoxLook Shade { get; } = new("") { Color = Color.Black.WithAlpha(0.4f) };

    public static BoxLook Paper { get; } = new("ui/panel") { Padding = new Insets(50, 60, 50, 100) };

    public static BoxLook Card { get; } = new("ui/panel") { Padding = new Insets(16, 20) };

    public static BoxLook Dent { get; } = new("ui/panel-dent") { Padding = 24 };

    /// <summary>
    /// Has to stay below Body, which would still be null if it were read earlier.
    /// </summary>
    public static BoxLook Cream { get; } = new("ui/button-cream") { Padding = new Insets(40, 28), Text = Body };

    /// <summary>
    /// Keeps the padding of Cream, but replaces its brown text with the white, outlined one.
    /// </summary>
    public static BoxLook Orange { get; } = Cream with { Sprite = "ui/button-orange", Text = Strong };

    /// <summary>
    /// Takes its padding from Cream and its text from Strong, both by way of Orange.
    /// </summary>
    public static BoxLook Green { get; } = Orange with { Sprite = "ui/button-green" };

    public static BoxLook Round { get; } = new("ui/round-orange") { Padding = 28 };

    public static BoxLook ReadyCard { get; } = Card with { Sprite = "ui/panel-green" };

    public static BoxLook Shelf { get; } = new("ui/panel-wood");

    public static BoxLook Wood { get; } = new("ui/button-wood") { Padding = new Insets(8, 16, 8, 8) };

    public static BoxLook Pill { get; } = new("ui/pill") { Padding = new Insets(16, 20, 30, 14) };

    public static BoxLook Bar { get; } = new("ui/bar");

    public static BoxLook GreenBar { get; } = new("ui/bar-green");

    /// <summary>
    /// Keeps the brown of Body and changes only its size, from 42 to 60, and its weight.
    /// </summary>
    public static TextLook Number { get; } = Body with { Size = 60, IsBold = true };
}
