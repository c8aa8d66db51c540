namespace Nexo;

/// <summary>Creates builders for UI elements.</summary>
/// <remarks>
/// The code of a menu has the same structure as the menu on the screen. Games can add their own elements as extension methods.
/// </remarks>
public static class Ui
{
    /// <summary>Creates the root of a user interface, which covers the whole screen.</summary>
    public static UiPart Canvas(string name) => new UiPart(name).With<Canvas>();

    /// <summary>Creates a container, which is invisible if it has no style.</summary>
    public static UiPart Box(string name, BoxLook? look = null) => look == null ? new UiPart(name) : new UiPart(name).Look(look);

    /// <summary>Creates a container that arranges its children from left to right.</summary>
    public static UiPart Row(float gap = 0) => new UiPart("row").Row(gap);

    /// <summary>Creates a container that arranges its children from top to bottom.</summary>
    public static UiPart Column(float gap = 0) => new UiPart("column").Column(gap);

    /// <summary>Creates an image from the path of a sprite.</summary>
    public static UiPart Image(string path) => Image(Picture(path)).Named(path);

    public static UiPart Image(Sprite sprite) => new UiPart(sprite.Name).With<Image>(image =>
    {
        image.Sprite = sprite;
        image.KeepsAspect = sprite.Border == default;
    });

    public static UiPart Text(string text, TextLook look) => new UiPart(text).Look(look).With<Label>(label => label.Text = text);

    /// <summary>Creates a button with a text.</summary>
    public static UiPart Button(string text, BoxLook look) =>
        Box(text, look).Row().With<Button>().Children(Text(text, look.Text));

    /// <summary>Creates a button with an image.</summary>
    public static UiPart IconButton(string icon, BoxLook look) =>
        Box(icon, look).Row().With<Button>().Children(Image(icon));

    /// <summary>Creates a scroll view. Call <c>Row</c>, <c>Column</c> or <c>Grid</c> next to arrange its content.</summary>
    public static UiPart Scroll(string name) => Scroll<ScrollView>(name);

    /// <summary>
    /// Creates a scroll view of a derived type. Call <c>Row</c>, <c>Column</c> or <c>Grid</c> next to arrange its content.
    /// </summary>
    public static UiPart Scroll<T>(string name)
        where T : ScrollView, new()
    {
        var content = new UiPart("content").TopLeft();
        return new UiPart(name)
            .With<T>(scrollView => scrollView.Content = content.Rectangle)
            .Children(content)
            .Into(content);
    }

    /// <summary>
    /// Returns the sprite with the given path. Returns a plain white sprite for an empty path, or with an error message if the sprite is
    /// missing.
    /// </summary>
    public static Sprite Picture(string path)
    {
        if (path.Length == 0)
        {
            return Nexo.Image.Plain;
        }

        var sprite = Resources.Sprite(path);
        if (sprite == null)
        {
            EngineConsole.LogError($"Cannot find the sprite '{path}'.");
            return Nexo.Image.Plain;
        }

        return sprite;
    }
}
