namespace Nexo;

/// <summary>
/// Begins the parts of an interface. A menu is written as it looks: each part says where it is and what it looks like, and
/// holds the parts that are in it. Games add their own kinds of parts as extensions of this class.
/// </summary>
public static class Ui
{
    /// <summary>The root of an interface, over the whole view.</summary>
    public static UiBuilder Canvas(string name) => new UiBuilder(name).With<Canvas>();

    /// <summary>An area without a look of its own, or with one.</summary>
    public static UiBuilder Box(string name, BoxStyle? look = null) => look == null ? new UiBuilder(name) : new UiBuilder(name).Style(look);

    /// <summary>Parts from left to right.</summary>
    public static UiBuilder Row(float gap = 0) => new UiBuilder("row").Row(gap);

    /// <summary>Parts from top to bottom.</summary>
    public static UiBuilder Column(float gap = 0) => new UiBuilder("column").Column(gap);

    /// <summary>A picture, by the path of its sprite.</summary>
    public static UiBuilder Image(string path) => Image(Picture(path)).Named(path);

    public static UiBuilder Image(Sprite sprite) =>
        new UiBuilder(sprite.Name).With<Image>(image => (image.Sprite, image.KeepsAspect) = (sprite, sprite.Border == default));

    public static UiBuilder Text(string text, TextStyle look) => new UiBuilder(text).Style(look).With<Label>(label => label.Text = text);

    /// <summary>A box with a text that can be clicked.</summary>
    public static UiBuilder Button(string text, BoxStyle look) =>
        Box(text, look).Row().With<Button>().Children(Text(text, look.Text));

    /// <summary>A box with a picture that can be clicked.</summary>
    public static UiBuilder IconButton(string icon, BoxStyle look) =>
        Box(icon, look).Row().With<Button>().Children(Image(icon));

    /// <summary>A window onto a longer row, column or grid; say which one next.</summary>
    public static UiBuilder Scroll(string name) => Scroll<ScrollView>(name);

    /// <summary>A window onto a longer row, column or grid, with a behaviour of its own.</summary>
    public static UiBuilder Scroll<T>(string name)
        where T : ScrollView, new()
    {
        var content = new UiBuilder("content").TopLeft();
        return new UiBuilder(name).With<T>(scroll => scroll.Content = content.Rectangle).Children(content).Into(content);
    }

    /// <summary>The sprite of that path; a plain one for an empty path, and with an error for one that is missing.</summary>
    public static Sprite Picture(string path)
    {
        if (path.Length == 0)
        {
            return Nexo.Image.Plain;
        }

        if (Resources.Sprite(path) is { } sprite)
        {
            return sprite;
        }

        EngineConsole.LogError($"There is no picture '{path}'.");
        return Nexo.Image.Plain;
    }
}
