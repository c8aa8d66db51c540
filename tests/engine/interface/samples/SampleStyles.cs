/*
 * Defines the text and box styles that the sample menus pass to their builders. Each property is
 * set once by its initializer, and these run in the order of the source, so colours and base
 * styles must come before the styles that use them. Variants made with a "with" expression copy
 * their base and replace only the listed properties.
 */
namespace Nexo.Tests.Samples;

/// <summary>The styles of all sample menus.</summary>
internal static class SampleStyles
{
    private static readonly Color Brown = Color.Parse("#6b4423");
    private static readonly Color Outline = Color.Parse("#5b3617");

    public static TextStyle Title { get; } = new(84, Color.White) { OutlineColor = Outline, OutlineWidth = 8, IsBold = true };

    public static TextStyle Body { get; } = new(42, Brown);

    public static TextStyle Small { get; } = new(34, Brown);

    public static TextStyle Strong { get; } = new(46, Color.White) { OutlineColor = Outline, OutlineWidth = 5, IsBold = true };

    /// <summary>
    /// Black at an opacity of 0.4, so that the farm stays visible behind a window.
    /// </summary>
    public static BoxStyle Backdrop { get; } = new("") { Color = Color.Black.WithAlpha(0.4f) };

    public static BoxStyle Paper { get; } = new("ui/panel") { Padding = new Insets(50, 60, 50, 100) };

    public static BoxStyle Card { get; } = new("ui/panel") { Padding = new Insets(16, 20) };

    public static BoxStyle Dent { get; } = new("ui/panel-dent") { Padding = 24 };

    public static BoxStyle Cream { get; } = new("ui/button-cream") { Padding = new Insets(40, 28), Text = Body };

    /// <summary>
    /// Inherits the padding of Cream, so both kinds of button leave the same space around their
    /// text.
    /// </summary>
    public static BoxStyle Orange { get; } = Cream with { Sprite = "ui/button-orange", Text = Strong };

    public static BoxStyle Green { get; } = Orange with { Sprite = "ui/button-green" };

    public static BoxStyle Round { get; } = new("ui/round-orange") { Padding = 28 };

    /// <summary>
    /// Differs from Card only in its sprite, so an order keeps its layout when it becomes ready.
    /// </summary>
    public static BoxStyle ReadyCard { get; } = Card with { Sprite = "ui/panel-green" };

    public static BoxStyle WoodPanel { get; } = new("ui/panel-wood");

    public static BoxStyle Wood { get; } = new("ui/button-wood") { Padding = new Insets(8, 16, 8, 8) };

    public static BoxStyle Pill { get; } = new("ui/pill") { Padding = new Insets(16, 20, 30, 14) };

    public static BoxStyle Bar { get; } = new("ui/bar");

    public static BoxStyle GreenBar { get; } = new("ui/bar-green");

    /// <summary>
    /// Stands after Body because it copies it. Only the size and the weight differ.
    /// </summary>
    public static TextStyle Number { get; } = Body with { Size = 60, IsBold = true };
}
