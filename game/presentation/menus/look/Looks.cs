/*
 * Holds the text and box styles that menus share, each built once when the class is initialised.
 * Static initialisers run from top to bottom, so a style must stand below the colours and styles
 * it uses: Cream reads Body, Orange copies Cream, and Green copies Orange.
 */
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>How everything in the menus looks: the few texts, boxes and buttons of which they are made.</summary>
internal static class Looks
{
    private static readonly Color Brown = Color.Parse("#6b4423");
    private static readonly Color Outline = Color.Parse("#5b3617");

    public static TextLook Title { get; } = new(84, Color.White) { OutlineColor = Outline, OutlineWidth = 8, IsBold = true };

    public static TextLook Body { get; } = new(42, Brown);

    public static TextLook Small { get; } = new(34, Brown);

    public static TextLook Number { get; } = new(60, Brown) { IsBold = true };

    public static TextLook Strong { get; } = new(46, Color.White) { OutlineColor = Outline, OutlineWidth = 5, IsBold = true };

    public static BoxLook Shade { get; } = new("") { Color = Color.Black.WithAlpha(0.4f) };

    /// <summary>Takes touches without being seen.</summary>
    public static BoxLook Blocker { get; } = new("") { Color = Color.White.WithAlpha(0) };

    public static BoxLook Paper { get; } = new("ui/panel") { Padding = new Insets(50, 60, 50, 100) };

    public static BoxLook Cream { get; } = new("ui/button-cream") { Padding = new Insets(40, 28), Text = Body };

    /// <summary>
    /// The copy keeps Cream's padding of 40 and 28, so a change to that padding also reaches Orange
    /// and Green.
    /// </summary>
    public static BoxLook Orange { get; } = Cream with { Sprite = "ui/button-orange", Text = Strong };

    public static BoxLook Green { get; } = Orange with { Sprite = "ui/button-green" };

    public static BoxLook Round { get; } = new("ui/round-orange") { Padding = 28 };
}
