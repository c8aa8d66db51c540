using Nexo;
using Xunit;

namespace Kit.Tests;

/// <summary>Checks all pages of the style sampler, and saves them as one image that designers can look at.</summary>
public sealed class SamplerTests
{
    private const int Width = 540;
    private const int Height = 960;

    /// <summary>The views to check: the page of the sampler, the width of the window and the keys to press.</summary>
    private static readonly (int Page, int Width, KeyPress[] Keys)[] Views =
    [
        (0, Width, []),
        (0, Width, [Key.Tab, Key.SelectAll]),
        (0, Width, [.. Enumerable.Repeat<KeyPress>(Key.Tab, 4), Key.Enter]),
        (1, Width, [Key.Tab, Key.Tab]),
        (2, Width, []),
        (2, Width, [Key.Tab, Key.End, Key.Tab, Key.Tab]),
        (3, Width, []),
        (4, Width, []),
        // A narrow and a wide window, which together fill one row of the saved image.
        (2, Width * 2 / 3, []),
        (3, Width * 10 / 3, []),
    ];

    [Fact]
    public void EveryTextFitsIntoItsBox()
    {
        var allViews = new Texture(4 * Width, 3 * Height);
        var left = 0;
        var top = 0;
        foreach (var (page, width, keys) in Views)
        {
            var image = RenderView(page, width, keys);
            CopyPixels(image, allViews, left, top);
            left += width;
            if (left >= allViews.Width)
            {
                left = 0;
                top += Height;
            }
        }

        File.WriteAllBytes(Path.Combine(AppContext.BaseDirectory, "sampler.png"), allViews.ToPng());
    }

    /// <summary>Opens a page of the sampler, presses keys, checks the result and returns its image.</summary>
    private static Texture RenderView(int page, int width, KeyPress[] keys)
    {
        using var host = new HeadlessHost();
        var warnings = new List<string>();
        EngineConsole.MessageLogged += (message, _, kind) =>
        {
            if (kind != MessageKind.Log)
            {
                warnings.Add(message);
            }
        };
        Ui.Canvas("sea").Children(Ui.Box("water", Styles.WaterBackground).Fill()).AddToScene();
        Sampler.Open(page);
        host.Run(0.7);
        host.PressKeys(keys);
        host.Run(0.7);

        var image = host.RenderImage(width, Height);
        Assert.Empty(warnings);
        var labels = Scene.FindAll<Label>();
        Assert.NotEmpty(labels);
        Assert.Empty(labels.Where(static label => !IsInsideBox(label)).Select(static label => label.Text));
        return image;
    }

    /// <summary>Returns whether the text of a label is completely inside the box around it. Text that can scroll always fits.</summary>
    private static bool IsInsideBox(Label label)
    {
        if (label.Object.GetInParents<ScrollView>() != null || label.Object.GetInParents<TextField>() != null)
        {
            return true;
        }

        var box = label.Object.Parent!.GetInParents<Image>()!.UiTransform;
        var textArea = label.UiTransform.ToScreen(label.UiTransform.Area);
        var boxArea = box.ToScreen(box.Area);
        return textArea.X >= boxArea.X && textArea.Right <= boxArea.Right && textArea.Y >= boxArea.Y && textArea.Top <= boxArea.Top;
    }

    private static void CopyPixels(Texture source, Texture target, int targetLeft, int targetTop)
    {
        const int BytesPerPixel = 4;
        var sourceStride = source.Width * BytesPerPixel;
        for (var row = 0; row < source.Height; row++)
        {
            var targetStart = (((targetTop + row) * target.Width) + targetLeft) * BytesPerPixel;
            source.Pixels.AsSpan(row * sourceStride, sourceStride).CopyTo(target.Pixels.AsSpan(targetStart));
        }
    }
}
