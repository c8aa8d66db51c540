using Nexo;

namespace Kit;

/// <summary>The styles of all texts, boxes and buttons in the user interface.</summary>
public static class Looks
{
    private static readonly Color Brown = Color.Parse("#6b4423");
    private static readonly Color Outline = Color.Parse("#5b3617");

    /// <summary>The minimum font size in wide windows, which show text smaller than portrait windows.</summary>
    public const float SmallestInWide = 29;

    /// <summary>The background colour of selected text.</summary>
    public static Color Selection { get; } = Color.Parse("#ffd98a");

    public static Color Caret { get; } = Color.Parse("#d9580f");

    /// <summary>The tint of items that cannot be bought yet.</summary>
    public static Color Locked { get; } = new(0.93f, 0.9f, 0.86f, 0.85f);

    /// <summary>The title of a menu on its ribbon.</summary>
    public static TextLook Title { get; } = new(64, Color.White) { OutlineColor = Color.Parse("#7a1d1a"), OutlineWidth = 7, IsBold = true };

    /// <summary>The most important text of a dialog or menu.</summary>
    public static TextLook Headline { get; } = new(54, Brown) { IsBold = true };

    public static TextLook Body { get; } = new(40, Brown);

    public static TextLook Small { get; } = new(32, Brown);

    /// <summary>Long texts.</summary>
    public static TextLook Reading { get; } = new(34, Brown);

    /// <summary>The placeholder in an empty text field.</summary>
    public static TextLook Hint { get; } = Body with { Color = Color.Parse("#b79a78") };

    public static TextLook Number { get; } = new(56, Brown) { IsBold = true };

    /// <summary>Text on buttons and images.</summary>
    public static TextLook Strong { get; } = new(46, Color.White) { OutlineColor = Outline, OutlineWidth = 6, IsBold = true };

    public static TextLook Tag { get; } = Strong with { Size = 32, OutlineWidth = 5 };

    /// <summary>The overlay that darkens the farm and its surroundings while a menu is open.</summary>
    public static BoxLook Shade { get; } = new("") { Color = Color.Parse("#1d2f18").WithAlpha(0.45f), Spills = true };

    /// <summary>An invisible area that receives touches.</summary>
    public static BoxLook Blocker { get; } = new("") { Color = Color.White.WithAlpha(0) };

    /// <summary>A plain water background for the whole window.</summary>
    public static BoxLook Sea { get; } = new("") { Color = Color.Parse("#6abcdf"), Spills = true };

    /// <summary>The background of a menu, with space for its ribbon.</summary>
    public static BoxLook Window { get; } = new("ui/window") { Padding = new Insets(60, 68, 60, 112) };

    /// <summary>The background of a menu without a ribbon.</summary>
    public static BoxLook Sheet { get; } = Window with { Padding = new Insets(60, 72, 60, 80) };

    public static BoxLook Card { get; } = new("ui/panel") { Padding = new Insets(16, 30, 16, 20) };

    public static BoxLook GreenCard { get; } = Card with { Sprite = "ui/panel-green" };

    /// <summary>A card for special, temporary offers.</summary>
    public static BoxLook PurpleCard { get; } = Card with { Sprite = "ui/panel-purple" };

    public static BoxLook ChosenCard { get; } = Card with { Color = Color.Parse("#ffe3a6") };

    /// <summary>The selected entry of a list.</summary>
    public static BoxLook ChosenLine { get; } = new("ui/white") { Color = Color.Parse("#ffe3a6") };

    /// <summary>A recessed area.</summary>
    public static BoxLook Dent { get; } = new("ui/panel-dent") { Padding = 24 };

    /// <summary>The background of a text field.</summary>
    public static BoxLook Field { get; } = new("ui/paper");

    public static BoxLook LitField { get; } = new("ui/paper-lit");

    public static BoxLook WrongField { get; } = new("ui/paper-wrong");

    /// <summary>The background for a large image of an object.</summary>
    public static BoxLook Stage { get; } = new("ui/stage") { Padding = 24 };

    /// <summary>A light background that makes small images visible on cards of any colour.</summary>
    public static BoxLook Chip { get; } = new("ui/white") { Color = Color.Parse("#fff8ea") };

    public static BoxLook Shelf { get; } = new("ui/panel-wood");

    public static BoxLook Offer { get; } = Card with { Padding = new Insets(36, 36, 36, 26) };

    public static BoxLook Pill { get; } = new("ui/pill") { Padding = new Insets(16, 20, 30, 10) };

    public static BoxLook RedBadge { get; } = new("ui/badge-red") { Padding = new Insets(24, 14) };

    public static BoxLook GreenBadge { get; } = new("ui/badge-green") { Padding = new Insets(22, 8) };

    public static BoxLook Bubble { get; } = new("ui/bubble") { Padding = new Insets(40, 48, 40, 36) };

    public static BoxLook GreenBubble { get; } = Bubble with { Sprite = "ui/bubble-green" };

    public static BoxLook Bar { get; } = new("ui/bar");

    public static BoxLook GreenBar { get; } = new("ui/bar-green");

    public static BoxLook OrangeBar { get; } = new("ui/bar-orange");

    public static BoxLook Green { get; } = new("ui/button-green") { Padding = new Insets(40, 32, 40, 22), Text = Strong };

    public static BoxLook Orange { get; } = Green with { Sprite = "ui/button-orange" };

    public static BoxLook Wood { get; } = Green with { Sprite = "ui/button-wood" };

    /// <summary>A button for permanently deleting something.</summary>
    public static BoxLook Red { get; } = Green with { Sprite = "ui/button-red" };

    /// <summary>A button for watching a video.</summary>
    public static BoxLook Video { get; } = Green with { Sprite = "ui/button-orange" };

    /// <summary>A small button in the display around the farm.</summary>
    public static BoxLook Tool { get; } = Wood with { Padding = new Insets(16, 22, 16, 14) };

    public static BoxLook Grey { get; } = Green with { Sprite = "ui/button-grey" };

    public static BoxLook Cream { get; } = Green with { Sprite = "ui/button-cream", Text = Body };

    public static BoxLook Round { get; } = new("ui/round-orange") { Padding = new Insets(26, 32, 26, 24) };

    public static BoxLook RoundGreen { get; } = Round with { Sprite = "ui/round-green" };
}
