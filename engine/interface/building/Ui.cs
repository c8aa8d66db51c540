namespace Nexo;

/// <summary>Creates builders for UI elements.</summary>
/// <remarks>
/// The code of a menu has the same structure as the menu on the screen. Games can add their own elements as extension methods.
/// </remarks>
public static class Ui
{
    /// <summary>Creates the root of a user interface, which covers the whole screen.</summary>
    public static UiBuilder Canvas(string name) => new UiBuilder(name).With<Canvas>();

    /// <summary>Creates a container. Without a style, the container is invisible.</summary>
    public static UiBuilder Box(string name, BoxStyle? style = null) =>
        style == null ? new UiBuilder(name) : new UiBuilder(name).Style(style);

    /// <summary>Creates a container that arranges its children from left to right.</summary>
    public static UiBuilder Row(float gap = 0) => new UiBuilder("row").Row(gap);

    /// <summary>Creates a container that arranges its children from top to bottom.</summary>
    public static UiBuilder Column(float gap = 0) => new UiBuilder("column").Column(gap);

    /// <summary>Creates an image from the path of a sprite.</summary>
    public static UiBuilder Image(string path) => Image(GetSprite(path)).Named(path);

    public static UiBuilder Image(Sprite sprite) => new UiBuilder(sprite.Name).With<Image>(image =>
    {
        image.Sprite = sprite;
        image.KeepsAspectRatio = sprite.Border == default;
    });

    public static UiBuilder Text(string text, TextStyle style) => new UiBuilder(text).Style(style).With<Label>(label => label.Text = text);

    /// <summary>Creates a button with a text label.</summary>
    public static UiBuilder Button(string text, BoxStyle style) =>
        Box(text, style).Row().With<Button>().Children(Text(text, style.Text));

    /// <summary>Creates a button with an icon, from the path of the icon's sprite.</summary>
    public static UiBuilder IconButton(string icon, BoxStyle style) =>
        Box(icon, style).Row().With<Button>().Children(Image(icon));

    /// <summary>Creates a scroll view. Call <c>Row</c>, <c>Column</c> or <c>Grid</c> next to arrange its content.</summary>
    public static UiBuilder Scroll(string name) => Scroll<ScrollView>(name);

    /// <summary>
    /// Creates a scroll view of the given type. Call <c>Row</c>, <c>Column</c> or <c>Grid</c> next to arrange its content.
    /// </summary>
    public static UiBuilder Scroll<T>(string name)
        where T : ScrollView, new()
    {
        var content = new UiBuilder("content").TopLeft();
        return new UiBuilder(name)
            .With<T>(scrollView => scrollView.Content = content.UiTransform)
            .Children(content)
            .WithChildContainer(content);
    }

    /// <summary>
    /// Returns the sprite with the given path, or a plain white sprite for an empty path. If the sprite is missing, logs an error and
    /// returns the white sprite.
    /// </summary>
    public static Sprite GetSprite(string path)
    {
        if (path.Length == 0)
        {
            return Nexo.Image.WhiteSprite;
        }

        var sprite = Resources.FindSprite(path);
        if (sprite == null)
        {
            EngineConsole.LogError($"Cannot find the sprite '{path}'.");
            return Nexo.Image.WhiteSprite;
        }

        return sprite;
    }
}
