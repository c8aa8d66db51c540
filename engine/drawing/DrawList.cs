using System.Numerics;
using System.Runtime.InteropServices;

namespace Nexo;

/// <summary>The effect that is applied when a texture is drawn.</summary>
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
    public int ClipIndex;

    public Material Material;
}

/// <summary>The content of a frame as an ordered list of textured quads.</summary>
/// <remarks>The engine fills the list. The window and the headless host draw it in the same way.</remarks>
public sealed class DrawList
{
    /// <summary>The scale above which a texture is assumed to be a stretched colour or gradient instead of an image.</summary>
    private const float MaxImageScale = 4;

    /// <summary>The index of the clip rectangle that contains the whole window.</summary>
    private const int WindowClipIndex = 0;

    private readonly Stack<int> _outerClips = new();
    private Quad[] _quads = new Quad[1024];
    private int _quadCount;
    private int _clipIndex;
    private (int Quads, int Clips) _savedLength;
    private float _alpha = 1;

    public DrawList() => Reset(Matrix3x2.Identity, new Rect(0, 0, Screen.Width, Screen.Height), 1);

    public ReadOnlySpan<Quad> Quads => _quads.AsSpan(0, _quadCount);

    /// <summary>The clip rectangles, in screen units. Each quad is only drawn inside its clip rectangle.</summary>
    public List<Rect> Clips { get; } = [];

    /// <summary>The area of the whole window, in screen units. Nothing is drawn outside this area.</summary>
    public Rect Window => Clips[WindowClipIndex];

    /// <summary>The colour behind all quads.</summary>
    public Color Background { get; set; }

    /// <summary>The transformation from world units to screen units.</summary>
    public Matrix3x2 View { get; internal set; }

    /// <summary>The game area, in screen units. The window may show more of the world around this area.</summary>
    public Rect ViewArea { get; internal set; }

    /// <summary>The number of physical pixels per screen unit, so that text can be as sharp as the display allows.</summary>
    public float PixelScale { get; private set; }

    /// <summary>Removes all quads and clip rectangles, and sets the view of the next frame.</summary>
    public void Reset(Matrix3x2 view, Rect window, float pixelScale)
    {
        RemoveQuads(firstIndex: 0);
        _clipIndex = WindowClipIndex;
        _outerClips.Clear();
        Clips.Clear();
        Clips.Add(window);
        View = view;
        ViewArea = window;
        PixelScale = pixelScale;
    }

    /// <summary>Marks the current end of the list for <see cref="TruncateToMark"/>.</summary>
    internal void MarkEnd() => _savedLength = (_quadCount, Clips.Count);

    /// <summary>Removes everything that was added after the last call of <see cref="MarkEnd"/>.</summary>
    internal void TruncateToMark()
    {
        RemoveQuads(firstIndex: _savedLength.Quads);
        Clips.RemoveRange(_savedLength.Clips, Clips.Count - _savedLength.Clips);
    }

    /// <summary>Adds a textured rectangle.</summary>
    /// <param name="area">The rectangle, in the local units of <paramref name="toWorld"/>.</param>
    /// <param name="toWorld">The transformation from local units to world units.</param>
    public void Add(Texture texture, Rect source, Rect area, in Matrix3x2 toWorld, Color tint, Material material = Material.Default)
    {
        var toScreen = toWorld * View;
        var scale = GetWidthInPixels(area.Width, toScreen) / (source.Width * texture.Width);
        if (scale > MaxImageScale)
        {
            // A texture that is stretched this much is a colour or a gradient, and the version that its neighbours use is good enough.
            scale = PixelScale;
        }

        AddQuad(texture.SelectForScale(scale), source, area, toScreen, tint, material);
    }

    /// <summary>Adds a sprite that fills an area. The borders of a stretched sprite keep their size.</summary>
    /// <param name="pixelSize">The length of one pixel of <see cref="Sprite.Size"/>, in the units of <paramref name="area"/>.</param>
    public void Add(Sprite sprite, Rect area, float pixelSize, in Matrix3x2 toWorld, Color tint, Material material = Material.Default)
    {
        var isStretched = new Vector2(area.Width, area.Height) != sprite.Size * pixelSize;
        if (sprite.Border == Vector4.Zero || !isStretched)
        {
            Add(sprite.Texture, sprite.Source, area, toWorld, tint, material);
            return;
        }

        AddStretched(sprite, area, pixelSize, toWorld * View, tint, material);
    }

    /// <summary>Adds a progress bar that is filled from the left.</summary>
    /// <remarks>
    /// A sprite with borders is stretched so that its ends stay intact, or shrunk if the filled part is too short for both ends. A sprite
    /// without borders is cut off.
    /// </remarks>
    /// <param name="fill">The filled fraction of the area, from 0 to 1.</param>
    /// <param name="pixelSize">The length of one pixel of <see cref="Sprite.Size"/>, in the units of <paramref name="area"/>.</param>
    public void AddBar(
        Sprite sprite, Rect area, float fill, float pixelSize, in Matrix3x2 toWorld, Color tint, Material material = Material.Default)
    {
        var filledArea = area with { Width = area.Width * fill };
        if (sprite.Border == Vector4.Zero)
        {
            var filledSource = sprite.Source with { Width = sprite.Source.Width * fill };
            Add(sprite.Texture, filledSource, filledArea, toWorld, tint, material);
            return;
        }

        var border = sprite.Border * pixelSize;

        // Borders that are higher than the bar are shrunk.
        var widthOfEnds = (border.X + border.Z) * MathF.Min(1, area.Height / (border.Y + border.W));
        if (filledArea.Width >= widthOfEnds)
        {
            Add(sprite, filledArea, pixelSize, toWorld, tint, material);
        }
        else if (filledArea.Width > 0)
        {
            // The height shrinks more slowly than the width, so that the shape always fits into the round end of the bar.
            var horizontalScale = filledArea.Width / widthOfEnds;
            var shrink = Matrix3x2.CreateScale(horizontalScale, MathF.Sqrt(horizontalScale), new Vector2(area.X, area.Center.Y));
            Add(sprite, area with { Width = widthOfEnds }, pixelSize, shrink * toWorld, tint, material);
        }
    }

    /// <summary>
    /// Restricts drawing to the part of a rectangle that is inside the current clip rectangle, until <see cref="PopClip"/> is called.
    /// </summary>
    /// <param name="screenArea">The rectangle, in screen units.</param>
    public void PushClip(Rect screenArea)
    {
        _outerClips.Push(_clipIndex);
        Clips.Add(Clips[_clipIndex].Intersect(screenArea));
        _clipIndex = Clips.Count - 1;
    }

    /// <summary>Fills the parts of the window outside the view area with a colour.</summary>
    public void FillOutsideView(Color tint)
    {
        var window = Window;
        var previousClipIndex = _clipIndex;
        _clipIndex = WindowClipIndex;
        AddRectangle(FromEdges(window.X, window.Y, ViewArea.X, window.Top), tint);
        AddRectangle(FromEdges(ViewArea.Right, window.Y, window.Right, window.Top), tint);
        AddRectangle(FromEdges(ViewArea.X, window.Y, ViewArea.Right, ViewArea.Y), tint);
        AddRectangle(FromEdges(ViewArea.X, ViewArea.Top, ViewArea.Right, window.Top), tint);
        _clipIndex = previousClipIndex;
    }

    public void PopClip() => _clipIndex = _outerClips.Pop();

    /// <summary>Draws a renderer. Exceptions are logged, and the clip rectangle and view area are restored afterwards.</summary>
    internal void Draw(Renderer renderer)
    {
        var previousClipCount = _outerClips.Count;
        var previousClipIndex = _clipIndex;
        var previousViewArea = ViewArea;
        _alpha = renderer.Alpha;
        try
        {
            renderer.Draw(this);
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
        }

        // A renderer that failed may not have removed all of its clip rectangles.
        while (_outerClips.Count > previousClipCount)
        {
            _outerClips.Pop();
        }

        _clipIndex = previousClipIndex;
        ViewArea = previousViewArea;
        _alpha = 1;
    }

    /// <summary>
    /// Extends the view area of the current renderer to the whole window, so that <see cref="FillOutsideView"/> has no effect.
    /// </summary>
    internal void ExtendToWindow() => ViewArea = Window;

    /// <summary>Removes all quads from an index on. They are cleared, because they would otherwise keep their textures in memory.</summary>
    private void RemoveQuads(int firstIndex)
    {
        Array.Clear(_quads, firstIndex, _quadCount - firstIndex);
        _quadCount = firstIndex;
    }

    /// <summary>Converts a width from local units to physical pixels.</summary>
    private float GetWidthInPixels(float width, in Matrix3x2 toScreen)
    {
        var horizontalScale = new Vector2(toScreen.M11, toScreen.M12).Length();
        return MathF.Abs(width) * horizontalScale * PixelScale;
    }

    /// <summary>Adds a sprite in nine parts. The corners keep their size, and the other parts are stretched.</summary>
    private void AddStretched(Sprite sprite, Rect area, float pixelSize, in Matrix3x2 toScreen, Color tint, Material material)
    {
        // All parts use the same version of the texture, so that no seams are visible between them.
        var scale = GetWidthInPixels(sprite.Size.X * pixelSize, toScreen) / (sprite.Source.Width * sprite.Texture.Width);
        var texture = sprite.Texture.SelectForScale(scale);

        // Borders that do not fit into the area are shrunk.
        var border = sprite.Border * pixelSize;
        border *= MathF.Min(1, MathF.Min(area.Width / (border.X + border.Z), area.Height / (border.Y + border.W)));

        Span<float> columns = [area.X, area.X + border.X, area.Right - border.Z, area.Right];
        Span<float> rows = [area.Top, area.Top - border.W, area.Y + border.Y, area.Y];
        for (var i = 0; i < 3; i++)
        {
            // This looks redundant, but rounds each edge exactly like Rect, which adds its size to its position. Otherwise, rounding errors
            // would leave gaps between the parts.
            columns[i + 1] = columns[i] + (columns[i + 1] - columns[i]);
            rows[2 - i] = rows[3 - i] + (rows[2 - i] - rows[3 - i]);
        }

        var source = sprite.Source;
        var horizontalScale = source.Width / sprite.Size.X;
        var verticalScale = source.Height / sprite.Size.Y;
        var sourceBorder = sprite.Border * new Vector4(horizontalScale, verticalScale, horizontalScale, verticalScale);
        Span<float> sourceColumns = [source.X, source.X + sourceBorder.X, source.Right - sourceBorder.Z, source.Right];
        Span<float> sourceRows = [source.Y, source.Y + sourceBorder.W, source.Top - sourceBorder.Y, source.Top];

        for (var row = 0; row < 3; row++)
        {
            for (var column = 0; column < 3; column++)
            {
                var part = FromEdges(columns[column], rows[row + 1], columns[column + 1], rows[row]);
                if (part.Width > 0 && part.Height > 0)
                {
                    var sourcePart = FromEdges(sourceColumns[column], sourceRows[row], sourceColumns[column + 1], sourceRows[row + 1]);
                    AddQuad(texture, sourcePart, part, toScreen, tint, material);
                }
            }
        }
    }

    private void AddQuad(Texture texture, Rect source, Rect area, in Matrix3x2 toScreen, Color tint, Material material)
    {
        var alpha = tint.A * _alpha;
        var lowerLeft = Vector2.Transform(new Vector2(area.X, area.Y), toScreen);
        var right = Vector2.TransformNormal(new Vector2(area.Width, 0), toScreen);
        var up = Vector2.TransformNormal(new Vector2(0, area.Height), toScreen);

        // The negated comparison also skips quads with an invalid opacity (NaN).
        if (!(alpha > 0) || !IsVisible(lowerLeft, right, up))
        {
            return;
        }

        if (_quadCount == _quads.Length)
        {
            Array.Resize(ref _quads, _quadCount * 2);
        }

        ref var quad = ref _quads[_quadCount++];
        quad.Texture = texture;
        quad.LowerLeft = lowerLeft;
        quad.UpperLeft = Vector2.Transform(new Vector2(area.X, area.Top), toScreen);
        quad.UpperRight = Vector2.Transform(new Vector2(area.Right, area.Top), toScreen);
        quad.LowerRight = Vector2.Transform(new Vector2(area.Right, area.Y), toScreen);
        quad.Source = source;
        quad.Tint = tint.WithAlpha(alpha);
        quad.ClipIndex = _clipIndex;
        quad.Material = material;
    }

    private void AddRectangle(Rect area, Color tint)
    {
        if (area.Width > 0 && area.Height > 0)
        {
            AddQuad(Image.WhiteSprite.Texture, Image.WhiteSprite.Source, area, Matrix3x2.Identity, tint, Material.Default);
        }
    }

    private static Rect FromEdges(float x, float y, float right, float top) => new(x, y, right - x, top - y);

    private bool IsVisible(Vector2 lowerLeft, Vector2 right, Vector2 up)
    {
        var clip = CollectionsMarshal.AsSpan(Clips)[_clipIndex];
        var center = lowerLeft + ((right + up) / 2);
        var halfSize = (Vector2.Abs(right) + Vector2.Abs(up)) / 2;
        var min = center - halfSize;
        var max = center + halfSize;
        return max.X > clip.X && min.X < clip.Right && max.Y > clip.Y && min.Y < clip.Top;
    }
}
