using Nexo;
using Xunit;

namespace Kit.Tests;

/// <summary>Looks at every part of the house in each of its states, and leaves a picture of all for the eye.</summary>
public sealed class SamplerTests
{
    private const int Width = 540;
    private const int Height = 960;

    /// <summary>What is shown: a page, in which window, after which keys.</summary>
    private static readonly (int Page, int Width, KeyPress[] Keys)[] Views =
    [
        (0, Width, []), (0, Width, [Key.Tab, Key.SelectAll]), (0, Width, [.. Enumerable.Repeat<KeyPress>(Key.Tab, 4), Key.Enter]), (1, Width, [Key.Tab, Key.Tab]),
        (2, Width, []), (2, Width, [Key.Tab, Key.End, Key.Tab, Key.Tab]), (3, Width, []), (4, Width, []),
        (2, Width * 2 / 3, []), (3, Width * 10 / 3, []),
    ];

    [Fact]
    public void EveryTextKeepsToItsPlace()
    {
        var sheet = new Texture(4 * Width, 3 * Height);
        var (left, row) = (0, 0);
        foreach (var (page, width, keys) in Views)
        {
            using var host = new HeadlessHost();
            var complaints = new List<string>();
            EngineConsole.MessageLogged += (message, _, kind) => complaints.AddRange(kind == MessageKind.Log ? [] : [message]);
            Ui.Canvas("sea").Children(Ui.Box("water", Styles.WaterBackground).Fill()).AddToScene();
            Sampler.Open(page);
            host.Run(0.7);
            host.PressKeys(keys);
            host.Run(0.7);
            Copy(host.RenderImage(width, Height), sheet, left, row * Height);
            (left, row) = left + width < sheet.Width ? (left + width, row) : (0, row + 1);

            Assert.Empty(complaints);
            Assert.Empty(Scene.FindAll<Label>().Where(static label => !IsWithin(label)).Select(static label => label.Text));
        }

        File.WriteAllBytes(Path.Combine(AppContext.BaseDirectory, "sampler.png"), sheet.ToPng());
    }

    /// <summary>Whether a text is seen whole on the box around it; what scrolls has room enough.</summary>
    private static bool IsWithin(Label label)
    {
        if (label.Object.GetInParents<ScrollView>() != null || label.Object.GetInParents<TextField>() != null)
        {
            return true;
        }

        var box = label.Object.Parent!.GetInParents<Image>()!.Rectangle;
        var (inner, outer) = (label.Rectangle.ToScreen(label.Rectangle.Area), box.ToScreen(box.Area));
        return inner.X >= outer.X && inner.Right <= outer.Right && inner.Y >= outer.Y && inner.Top <= outer.Top;
    }

    private static void Copy(Texture from, Texture to, int left, int top)
    {
        for (var row = 0; row < from.Height; row++)
        {
            from.Pixels.AsSpan(row * from.Width * 4, from.Width * 4).CopyTo(to.Pixels.AsSpan((((top + row) * to.Width) + left) * 4));
        }
    }
}
