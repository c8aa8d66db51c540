using Nexo;

namespace Kit;

/// <summary>The styles of all text, boxes and buttons in the user interface.</summary>
public static class Styles
{
    private static readonly Color Brown = Color.Parse("#6b4423");
    private static readonly Color Outline = Color.Parse("#5b3617");

    /// <summary>
    /// The minimum font size in wide windows. It is larger than in portrait windows, because wide windows display everything at a smaller
    /// scale.
    /// </summary>
    public const float MinFontSizeInWideWindow = 29;

    /// <summary>The background colour of selected text.</summary>
    public static Color SelectionColor { get; } = Color.Parse("#ffd98a");

    public static Color CaretColor { get; } = Color.Parse("#d9580f");

    /// <summary>The tint of items that cannot be bought yet.</summary>
    public static Color LockedTint { get; } = new(0.93f, 0.9f, 0.86f, 0.85f);

    /// <summary>The style of a menu's title on its ribbon.</summary>
    public static TextStyle Title { get; } = new(64, Color.White) { OutlineColor = Color.Parse("#7a1d1a"), OutlineWidth = 7, IsBold = true };

    /// <summary>The style of the most important text in a dialog or menu.</summary>
    public static TextStyle Headline { get; } = new(54, Brown) { IsBold = true };

    public static TextStyle Body { get; } = new(40, Brown);

    public static TextStyle Small { get; } = new(32, Brown);

    /// <summary>The style of long text, such as the terms of use.</summary>
    public static TextStyle LongText { get; } = new(34, Brown);

    /// <summary>The style of the placeholder in an empty text field.</summary>
    public static TextStyle Placeholder { get; } = Body with { Color = Color.Parse("#b79a78") };

    public static TextStyle Number { get; } = new(56, Brown) { IsBold = true };

    /// <summary>The style of text on buttons and images.</summary>
    public static TextStyle Strong { get; } = new(46, Color.White) { OutlineColor = Outline, OutlineWidth = 6, IsBold = true };

    public static TextStyle Tag { get; } = Strong with { Size = 32, OutlineWidth = 5 };

    /// <summary>The style of the overlay that darkens the farm and its surroundings while a menu is open.</summary>
    public static BoxStyle Backdrop { get; } = new("") { Color = Color.Parse("#1d2f18").WithAlpha(0.45f), CoversWindow = true };

    /// <summary>The style of an invisible box that receives touches.</summary>
    public static BoxStyle Blocker { get; } = new("") { Color = Color.White.WithAlpha(0) };

    /// <summary>A plain water background for the whole window.</summary>
    public static BoxStyle WaterBackground { get; } = new("") { Color = Color.Parse("#6abcdf"), CoversWindow = true };

    /// <summary>The background of a menu, with space at the top for the ribbon that shows the title.</summary>
    public static BoxStyle Window { get; } = new("ui/window") { Padding = new Insets(60, 68, 60, 112) };

    /// <summary>The background of a menu without a ribbon.</summary>
    public static BoxStyle UntitledWindow { get; } = Window with { Padding = new Insets(60, 72, 60, 80) };

    public static BoxStyle Card { get; } = new("ui/panel") { Padding = new Insets(16, 30, 16, 20) };

    public static BoxStyle GreenCard { get; } = Card with { Sprite = "ui/panel-green" };

    /// <summary>The style of cards with special, temporary offers.</summary>
    public static BoxStyle PurpleCard { get; } = Card with { Sprite = "ui/panel-purple" };

    public static BoxStyle ChosenCard { get; } = Card with { Color = Color.Parse("#ffe3a6") };

    /// <summary>The background of the selected entry in a list.</summary>
    public static BoxStyle HighlightedRow { get; } = new("ui/white") { Color = Color.Parse("#ffe3a6") };

    /// <summary>A panel that looks lower than its surroundings.</summary>
    public static BoxStyle RecessedPanel { get; } = new("ui/panel-dent") { Padding = 24 };

    /// <summary>The background of a text field.</summary>
    public static BoxStyle Field { get; } = new("ui/paper");

    public static BoxStyle FocusedField { get; } = new("ui/paper-lit");

    public static BoxStyle InvalidField { get; } = new("ui/paper-wrong");

    /// <summary>The background behind a large image of an object.</summary>
    public static BoxStyle Stage { get; } = new("ui/stage") { Padding = 24 };

    /// <summary>A light background for small images, which makes them visible on cards of any colour.</summary>
    public static BoxStyle PalePanel { get; } = new("ui/white") { Color = Color.Parse("#fff8ea") };

    public static BoxStyle WoodPanel { get; } = new("ui/panel-wood");

    public static BoxStyle Offer { get; } = Card with { Padding = new Insets(36, 36, 36, 26) };

    public static BoxStyle Pill { get; } = new("ui/pill") { Padding = new Insets(16, 20, 30, 10) };

    public static BoxStyle RedBadge { get; } = new("ui/badge-red") { Padding = new Insets(24, 14) };

    public static BoxStyle GreenBadge { get; } = new("ui/badge-green") { Padding = new Insets(22, 8) };

    public static BoxStyle Bubble { get; } = new("ui/bubble") { Padding = new Insets(40, 48, 40, 36) };

    public static BoxStyle GreenBubble { get; } = Bubble with { Sprite = "ui/bubble-green" };

    public static BoxStyle Bar { get; } = new("ui/bar");

    public static BoxStyle GreenBar { get; } = new("ui/bar-green");

    public static BoxStyle OrangeBar { get; } = new("ui/bar-orange");

    public static BoxStyle Green { get; } = new("ui/button-green") { Padding = new Insets(40, 32, 40, 22), Text = Strong };

    public static BoxStyle Orange { get; } = Green with { Sprite = "ui/button-orange" };

    public static BoxStyle Wood { get; } = Green with { Sprite = "ui/button-wood" };

    /// <summary>The style of buttons that permanently delete something.</summary>
    public static BoxStyle Red { get; } = Green with { Sprite = "ui/button-red" };

    /// <summary>The style of buttons that play a video.</summary>
    public static BoxStyle Video { get; } = Green with { Sprite = "ui/button-orange" };

    /// <summary>The style of small buttons in the heads-up display around the farm.</summary>
    public static BoxStyle Tool { get; } = Wood with { Padding = new Insets(16, 22, 16, 14) };

    public static BoxStyle Grey { get; } = Green with { Sprite = "ui/button-grey" };

    public static BoxStyle Cream { get; } = Green with { Sprite = "ui/button-cream", Text = Body };

    public static BoxStyle Round { get; } = new("ui/round-orange") { Padding = new Insets(26, 32, 26, 24) };

    public static BoxStyle RoundGreen { get; } = Round with { Sprite = "ui/round-green" };
}
