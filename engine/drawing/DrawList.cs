using System.Numerics;
using System.Runtime.InteropServices;

namespace Nexo;

/// <summary>The effect with which a texture is drawn.</summary>
public enum Material : byte
{
    Default,
    Greyscale,
}

/// <summary>A textured quadrilateral. Its corners are in screen coordinates, clockwise from the lower left.</summary>
public struct Quad
{
    public Texture Texture;
    public Vector2 LowerLeft;
    public Vector2 UpperLeft;
    public Vector2 UpperRight;
    public Vector2 LowerRight;

    /// <summary>The part of the texture to draw, in texture coordinates from 0 to 1 with y pointing down.</summary>
    public Rect Source;

    /// <summary>The colour that the texture is multiplied by, with straight alpha.</summary>
    public Color Tint;

    /// <summary>The index of the clip rectangle in <see cref="DrawList.Clips"/>.</summary>
    public int Clip;

    public Material Material;
}

/// <summary>The content of a frame as an ordered list of textured quads.</summary>
/// <remarks>The engine fills the list. The window and the headless host draw it in the same way.</remarks>
public sealed class DrawList
{
    private const float Stretched = 4;
    private readonly Stack<int> _outer = new();
    private Quad[] _quads = new Quad[1024];
    private int _count;
    private int _clip;
    private (int Quads, int Clips) _kept;
    private float _alpha = 1;

    public DrawList() => Clear(Matrix3x2.Identity, new Rect(0, 0, Screen.Width, Screen.Height), 1);

    public ReadOnlySpan<Quad> Quads => _quads.AsSpan(0, _count);

    /// <summary>The clip rectangles, in screen units. Each quad is only drawn inside its clip rectangle.</summary>
    public List<Rect> Clips { get; } = [];

    /// <summary>The colour behind all quads.</summary>
    public Color Background { get; set; }

    /// <summary>The transformation from world units to screen units.</summary>
    public Matrix3x2 View { get; internal set; }

    /// <summary>The area of the screen in its own units. The window may show more of the world around this area.</summary>
    public Rect ViewArea { get; internal set; }

    /// <summary>The number of physical pixels per screen unit, so that text can be as sharp as the display allows.</summary>
    public float PixelScale { get; private set; }

    public void Clear(Matrix3x2 view, Rect visible, float pixelScale)
    {
        _count = 0;
        _clip = 0;
        _outer.Clear();
        Clips.Clear();
        Clips.Add(visible);
        View = view;
        ViewArea = visible;
        PixelScale = pixelScale;
    }

    /// <summary>Saves the current length of the list for <see cref="GoBack"/>.</summary>
    internal void Keep() => _kept = (_count, Clips.Count);

    /// <summary>Removes everything that was added after the last call of <see cref="Keep"/>.</summary>
    internal void GoBack()
    {
        _count = _kept.Quads;
        Clips.RemoveRange(_kept.Clips, Clips.Count - _kept.Clips);
    }

    /// <summary>Adds a textured rectangle.</summary>
    /// <param name="area">The rectangle, in the local units of <paramref name="world"/>.</param>
    /// <param name="world">The transformation from local units to world units.</param>
    public void Add(Texture texture, Rect source, Rect area, in Matrix3x2 world, Color tint, Material material = Material.Default)
    {
        var toScreen = world * View;
        var shrink = PixelsOf(area.Width, toScreen) / (source.Width * texture.Width);

        // Stretched many times over, it is a colour or a gradient, for which the version will do that its neighbours show.
        AddQuad(texture.ForScale(shrink > Stretched ? PixelScale : shrink), source, area, toScreen, tint, material);
    }

    /// <summary>Adds a sprite that fills an area. The borders of a stretched sprite keep their size.</summary>
    /// <param name="pixel">The size of a design pixel, in the units of <paramref name="area"/>.</param>
    public void Add(Sprite sprite, Rect area, float pixel, in Matrix3x2 world, Color tint, Material material = Material.Default)
    {
        if (sprite.Border == Vector4.Zero || new Vector2(area.Width, area.Height) == sprite.Size * pixel)
        {
            Add(sprite.Texture, sprite.Source, area, world, tint, material);
            return;
        }

        // All parts show one version of the texture, however far they are stretched, so that no seam is seen between them.
        var toScreen = world * View;
        var texture = sprite.Texture.ForScale(PixelsOf(sprite.Size.X * pixel, toScreen) / (sprite.Source.Width * sprite.Texture.Width));
        var border = sprite.Border * pixel;
        var fitting = MathF.Min(1, MathF.Min(area.Width / (border.X + border.Z), area.Height / (border.Y + border.W)));
        Span<float> columns = [area.X, area.X + (border.X * fitting), area.Right - (border.Z * fitting), area.Right];
        Span<float> rows = [area.Top, area.Top - (border.W * fitting), area.Y + (border.Y * fitting), area.Y];
        for (var i = 0; i < 3; i++)
        {
            // Each part begins exactly where its neighbour ends; the smallest difference can leave a line of pixels to neither.
            columns[i + 1] = columns[i] + (columns[i + 1] - columns[i]);
            rows[2 - i] = rows[3 - i] + (rows[2 - i] - rows[3 - i]);
        }

        var source = sprite.Source;
        var (across, down) = (source.Width / sprite.Size.X, source.Height / sprite.Size.Y);
        Span<float> sourceColumns = [source.X, source.X + (sprite.Border.X * across), source.Right - (sprite.Border.Z * across), source.Right];
        Span<float> sourceRows = [source.Y, source.Y + (sprite.Border.W * down), source.Top - (sprite.Border.Y * down), source.Top];
        for (var row = 0; row < 3; row++)
        {
            for (var column = 0; column < 3; column++)
            {
                var part = Between(columns[column], rows[row + 1], columns[column + 1], rows[row]);
                if (part.Width > 0 && part.Height > 0)
                {
                    AddQuad(texture, Between(sourceColumns[column], sourceRows[row], sourceColumns[column + 1], sourceRows[row + 1]), part, toScreen, tint, material);
                }
            }
        }
    }

    /// <summary>Adds a progress bar that is filled from the left.</summary>
    /// <remarks>
    /// A sprite with borders is stretched so that its ends stay intact, or shrunk if the filled part is too short for both ends. A sprite without borders
    /// is cut off.
    /// </remarks>
    /// <param name="fill">The filled share of the area, from 0 to 1.</param>
    /// <param name="pixel">The size of a design pixel, in the units of <paramref name="area"/>.</param>
    public void AddBar(Sprite sprite, Rect area, float fill, float pixel, in Matrix3x2 world, Color tint, Material material = Material.Default)
    {
        var filled = area with { Width = area.Width * fill };
        var border = sprite.Border * pixel;
        var ends = (border.X + border.Z) * MathF.Min(1, area.Height / (border.Y + border.W));
        if (sprite.Border == Vector4.Zero)
        {
            Add(sprite.Texture, sprite.Source with { Width = sprite.Source.Width * fill }, filled, world, tint, material);
        }
        else if (filled.Width >= ends)
        {
            Add(sprite, filled, pixel, world, tint, material);
        }
        else if (filled.Width > 0)
        {
            // Lower by the root of what it is narrower, a drop never leaves the round end in which it grows.
            var part = filled.Width / ends;
            var drop = Matrix3x2.CreateScale(part, MathF.Sqrt(part), new Vector2(area.X, area.Center.Y));
            Add(sprite, area with { Width = ends }, pixel, drop * world, tint, material);
        }
    }

    /// <summary>Restricts drawing to a rectangle and to the current clip rectangle until <see cref="PopClip"/> is called.</summary>
    /// <param name="screenArea">The rectangle, in screen units.</param>
    public void PushClip(Rect screenArea)
    {
        _outer.Push(_clip);
        Clips.Add(Clips[_clip].Intersect(screenArea));
        _clip = Clips.Count - 1;
    }

    /// <summary>Fills the parts of the window outside the view area with a colour.</summary>
    public void AddBeside(Color tint)
    {
        var (clip, window) = (_clip, Clips[0]);
        _clip = 0;
        AddPlain(Between(window.X, window.Y, ViewArea.X, window.Top), tint);
        AddPlain(Between(ViewArea.Right, window.Y, window.Right, window.Top), tint);
        AddPlain(Between(ViewArea.X, window.Y, ViewArea.Right, ViewArea.Y), tint);
        AddPlain(Between(ViewArea.X, ViewArea.Top, ViewArea.Right, window.Top), tint);
        _clip = clip;
    }

    public void PopClip() => _clip = _outer.Pop();

    /// <summary>Draws a renderer. Exceptions are logged, and the clip rectangle and view area are restored afterwards.</summary>
    internal void Draw(Renderer renderer)
    {
        var (depth, clip, view) = (_outer.Count, _clip, ViewArea);
        _alpha = renderer.Alpha;
        try
        {
            renderer.Draw(this);
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
        }

        while (_outer.Count > depth)
        {
            _outer.Pop();
        }

        (_clip, ViewArea) = (clip, view);
        _alpha = 1;
    }

    /// <summary>Lets the current renderer draw on the whole window instead of only the screen.</summary>
    internal void LeaveView() => (_clip, ViewArea) = (0, Clips[0]);

    /// <summary>Returns the width in physical pixels of a horizontal line.</summary>
    private float PixelsOf(float width, in Matrix3x2 toScreen) => MathF.Abs(width) * new Vector2(toScreen.M11, toScreen.M12).Length() * PixelScale;

    private void AddQuad(Texture texture, Rect source, Rect area, in Matrix3x2 toScreen, Color tint, Material material)
    {
        var alpha = tint.A * _alpha;
        var origin = Vector2.Transform(new Vector2(area.X, area.Y), toScreen);
        var right = Vector2.TransformNormal(new Vector2(area.Width, 0), toScreen);
        var up = Vector2.TransformNormal(new Vector2(0, area.Height), toScreen);
        if (!(alpha > 0) || !IsVisible(origin, right, up))
        {
            return;
        }

        if (_count == _quads.Length)
        {
            Array.Resize(ref _quads, _count * 2);
        }

        ref var quad = ref _quads[_count++];
        quad.Texture = texture;
        quad.LowerLeft = origin;
        quad.UpperLeft = Vector2.Transform(new Vector2(area.X, area.Top), toScreen);
        quad.UpperRight = Vector2.Transform(new Vector2(area.Right, area.Top), toScreen);
        quad.LowerRight = Vector2.Transform(new Vector2(area.Right, area.Y), toScreen);
        quad.Source = source;
        quad.Tint = tint.WithAlpha(alpha);
        quad.Clip = _clip;
        quad.Material = material;
    }

    private void AddPlain(Rect area, Color tint)
    {
        if (area.Width > 0 && area.Height > 0)
        {
            AddQuad(Image.Plain.Texture, Image.Plain.Source, area, Matrix3x2.Identity, tint, Material.Default);
        }
    }

    private static Rect Between(float x, float y, float right, float top) => new(x, y, right - x, top - y);

    private bool IsVisible(Vector2 origin, Vector2 right, Vector2 up)
    {
        var clip = CollectionsMarshal.AsSpan(Clips)[_clip];
        var middle = origin + ((right + up) / 2);
        var half = (Vector2.Abs(right) + Vector2.Abs(up)) / 2;
        return middle.X + half.X > clip.X && middle.X - half.X < clip.Right && middle.Y + half.Y > clip.Y && middle.Y - half.Y < clip.Top;
    }
}
