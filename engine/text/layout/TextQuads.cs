using System.Numerics;

namespace Nexo;

/// <summary>The position and layout of a text block. Its quads can be reused as long as this value does not change.</summary>
/// <param name="Version">A number that increases with each change of the text or its lines.</param>
internal readonly record struct TextPlacement(
    int Version, Rect Area, float FontSize, float OutlineWidth, TextAlignment HorizontalAlignment, VerticalAlignment VerticalAlignment);

/// <summary>Stores the quads of a text block, so that they can be drawn in every frame.</summary>
internal sealed class TextQuads
{
    /// <summary>The maximum font size for rasterising, in pixels. Larger glyphs are enlarged images of this size.</summary>
    private const float MaxRasterSize = 320;

    /// <summary>
    /// The font size in pixels below which glyphs are rasterised at fractions of a pixel. At whole pixels, small text would look unevenly
    /// spaced.
    /// </summary>
    private const float MaxSubpixelSize = 40;

    /// <summary>
    /// The maximum factor by which glyph images are enlarged while the font size is animated. Beyond it, other images are selected.
    /// </summary>
    private const float MaxEnlargement = 1.15f;

    /// <summary>
    /// The maximum factor by which glyph images are shrunk while the font size is animated. Beyond it, other images are selected.
    /// </summary>
    private const float MaxReduction = 2.3f;

    private GlyphQuad[] _quads = new GlyphQuad[16];
    private int _quadCount;
    private TextPlacement _placement;
    private Matrix3x2 _lastTransformation;
    private Matrix3x2 _preparedTransformation;
    private float _rasterScale;
    private int _atlasGeneration = -1;

    private enum Tint : byte
    {
        Text,
        Outline,
        Custom,
        Original,
    }

    /// <summary>Selects the atlas images for all glyphs.</summary>
    /// <remarks>
    /// Text that does not move has sharp images for its exact position. While the text moves or changes its size, the last images are
    /// reused.
    /// </remarks>
    public void Prepare(TextContent content, TextLines lines, in TextPlacement placement, DrawList list, in Matrix3x2 toWorld)
    {
        var transformation = ToPixels(list, toWorld);
        var scale = GetScale(transformation);
        var isFirstCall = _atlasGeneration < 0;
        var isAtRest = isFirstCall || transformation == _lastTransformation;
        var keepsItsSize = isFirstCall || scale == GetScale(_lastTransformation);
        _lastTransformation = transformation;

        var isUpToDate = placement == _placement && _atlasGeneration == GlyphAtlas.Generation;
        var canReuseImages = isAtRest ? transformation == _preparedTransformation : CanReuseImages(scale);
        if (isUpToDate && canReuseImages)
        {
            return;
        }

        _placement = placement;
        _preparedTransformation = transformation;

        // While the size is animated, images are rasterised at powers of two, so that they can be reused for some time.
        _rasterScale = keepsItsSize ? scale : MathF.Pow(2, MathF.Ceiling(MathF.Log2(scale)));
        var styleSelector = new GlyphStyleSelector(transformation, list.PixelScale, _rasterScale);
        AddOutlineAndText(content, lines, styleSelector);
        if (_atlasGeneration != GlyphAtlas.Generation)
        {
            // To make space for new glyphs, the atlas has removed images that may have been selected before.
            AddOutlineAndText(content, lines, styleSelector);
        }
    }

    /// <summary>Draws the outline and the text with the glyph images that <see cref="Prepare"/> has selected.</summary>
    /// <param name="textColor">The colour of the text.</param>
    /// <param name="outlineColor">The colour of the outline.</param>
    public void Draw(DrawList list, in Matrix3x2 toWorld, Color textColor, Color outlineColor, Color tint)
    {
        // The outline and parts with other colours are as transparent as the text itself.
        textColor *= tint;
        outlineColor *= tint.WithAlpha(textColor.A);
        var frame = Time.Frame;
        for (var i = 0; i < _quadCount; i++)
        {
            ref readonly var quad = ref _quads[i];
            quad.Image?.LastUsedFrame = frame;
            var texture = quad.Image == null ? quad.SpriteTexture : quad.Image.Texture;
            if (texture == null)
            {
                // The atlas has already removed the image again. The next frame selects a new one.
                continue;
            }

            var color = quad.Tint switch
            {
                Tint.Text => textColor,
                Tint.Outline => outlineColor,
                Tint.Custom => quad.Color * tint.WithAlpha(textColor.A),
                _ => tint.WithAlpha(textColor.A),
            };
            list.Add(texture, quad.Source, quad.Area, toWorld, color);
        }
    }

    private static float GetScale(in Matrix3x2 transformation) => new Vector2(transformation.M21, transformation.M22).Length();

    /// <summary>
    /// Returns the transformation from text units to physical pixels, relative to the upper left corner of the window with y pointing up.
    /// </summary>
    private static Matrix3x2 ToPixels(DrawList list, in Matrix3x2 toWorld)
    {
        var window = list.Window;
        return toWorld * list.View
            * Matrix3x2.CreateTranslation(-window.X, -window.Top)
            * Matrix3x2.CreateScale(list.PixelScale);
    }

    private bool CanReuseImages(float scale) => scale <= _rasterScale * MaxEnlargement && scale * MaxReduction >= _rasterScale;

    /// <summary>Replaces all quads. The outline is below the text.</summary>
    private void AddOutlineAndText(TextContent content, TextLines lines, in GlyphStyleSelector styleSelector)
    {
        _atlasGeneration = GlyphAtlas.Generation;
        _quadCount = 0;
        if (_placement.OutlineWidth > 0)
        {
            AddLines(content, lines, styleSelector, _placement.OutlineWidth);
        }

        AddLines(content, lines, styleSelector, outlineWidth: 0);
    }

    private void AddLines(TextContent content, TextLines lines, in GlyphStyleSelector styleSelector, float outlineWidth)
    {
        var fontSize = _placement.FontSize;
        for (var i = 0; i < lines.Count; i++)
        {
            var line = lines[i];
            var glyphOrigin = lines.GetOrigin(i, _placement);
            for (var itemIndex = line.FirstIndex; itemIndex < line.FirstIndex + line.Count; itemIndex++)
            {
                ref readonly var item = ref content[itemIndex];
                glyphOrigin.X += item.GetAdvanceFromPrevious(isFirstInLine: itemIndex == line.FirstIndex) * fontSize;
                if (item.Glyph is ShapeGlyph shape)
                {
                    AddShape(shape, item, glyphOrigin, styleSelector, outlineWidth);
                }
                else if (item.Glyph is SpriteGlyph sprite && outlineWidth == 0)
                {
                    // Sprites have no outline, so they are only added together with the text itself.
                    AddSprite(sprite, item.RelativeSize * fontSize, glyphOrigin);
                }
            }
        }
    }

    private void AddShape(ShapeGlyph glyph, in TextItem item, Vector2 origin, in GlyphStyleSelector styleSelector, float outlineWidth)
    {
        var fontSize = item.RelativeSize * _placement.FontSize;
        var style = styleSelector.SelectStyleAndAlign(fontSize, outlineWidth, item.IsBold, ref origin, out var pixelSize);
        var image = GlyphAtlas.GetOrCreate(glyph, style);
        if (image.Texture == null)
        {
            return;
        }

        ref var quad = ref AddQuad();
        quad.Image = image;
        quad.SpriteTexture = null;
        quad.Source = image.Source;
        quad.Area = new Rect(
            origin.X + (image.Box.X * pixelSize),
            origin.Y + (image.Box.Y * pixelSize),
            image.Box.Width * pixelSize,
            image.Box.Height * pixelSize);
        quad.Tint = outlineWidth > 0 ? Tint.Outline : GetTint(glyph, item);
        quad.Color = item.Color;
    }

    private static Tint GetTint(ShapeGlyph glyph, in TextItem item)
    {
        if (glyph.IsColored)
        {
            return Tint.Original;
        }

        return item.HasColor ? Tint.Custom : Tint.Text;
    }

    private void AddSprite(SpriteGlyph glyph, float size, Vector2 origin)
    {
        ref var quad = ref AddQuad();
        quad.Image = null;
        quad.SpriteTexture = glyph.Sprite.Texture;
        quad.Source = glyph.Sprite.Source;
        quad.Area = new Rect(origin.X, origin.Y + (SpriteGlyph.Bottom * size), glyph.Right * size, SpriteGlyph.Height * size);
        quad.Tint = Tint.Original;
    }

    private ref GlyphQuad AddQuad()
    {
        if (_quadCount == _quads.Length)
        {
            Array.Resize(ref _quads, _quadCount * 2);
        }

        return ref _quads[_quadCount++];
    }

    private struct GlyphQuad
    {
        /// <summary>The image of a glyph, or null for a sprite.</summary>
        public GlyphImage? Image;

        /// <summary>The texture of a sprite, or null for a glyph.</summary>
        public Texture? SpriteTexture;
        public Rect Source;
        public Rect Area;
        public Color Color;
        public Tint Tint;
    }

    /// <summary>Selects how glyphs are rasterised, depending on the size and rotation of the text on the screen.</summary>
    /// <param name="rasterScale">The number of image pixels per text unit. Images are sharp if the text is drawn at the same scale.</param>
    private readonly struct GlyphStyleSelector(Matrix3x2 transformation, float pixelScale, float rasterScale)
    {
        /// <summary>The font size up to which strokes are thin, in screen units.</summary>
        private const int MaxThinSize = 22;

        /// <summary>The font size from which strokes have their regular width, in screen units.</summary>
        private const int MinRegularSize = 40;

        /// <summary>The width of thin strokes, in thousandths of the font size.</summary>
        private const int ThinWeight = 130;

        /// <summary>The additional width of bold strokes, in thousandths of the font size.</summary>
        private const int BoldGrowth = 28;

        /// <summary>The difference between two stroke widths. Slightly different sizes have the same width and can share images.</summary>
        private const int WeightStep = 5;

        private readonly float _scale = GetScale(transformation);
        private readonly bool _isUpright =
            transformation is { M12: 0, M21: 0, M11: > 0 } && transformation.M11 == transformation.M22;

        /// <summary>
        /// Returns the style for rasterising a glyph. Also moves <paramref name="origin"/> by less than a pixel if that makes the glyph
        /// sharper.
        /// </summary>
        /// <param name="origin">The position of the glyph.</param>
        /// <param name="pixelSize">The size of an image pixel in text units.</param>
        public GlyphStyle SelectStyleAndAlign(float size, float outline, bool isBold, ref Vector2 origin, out float pixelSize)
        {
            var fontSizePixels = Math.Clamp(size * rasterScale, 1, MaxRasterSize);
            var isExact = fontSizePixels == size * _scale;
            var shift = isExact && _isUpright ? AlignToPixels(ref origin, fontSizePixels) : 0;
            var outlinePixels = outline / size * fontSizePixels;
            var weight = GetWeight(fontSizePixels / pixelScale, isBold);
            var style = new GlyphStyle(ToQuarterPixels(fontSizePixels), ToQuarterPixels(outlinePixels), weight, (byte)shift);
            pixelSize = isExact ? 1 / _scale : size / style.FontSizePixels;
            return style;
        }

        private static ushort ToQuarterPixels(float pixels) => (ushort)MathF.Ceiling((pixels * 4) - 0.5f);

        /// <summary>Returns the stroke width in thousandths of the font size.</summary>
        /// <remarks>Small text has thinner strokes, so that the gaps within letters stay open.</remarks>
        private static byte GetWeight(float size, bool isBold)
        {
            var growth = Math.Clamp((size - MaxThinSize) / (MinRegularSize - MaxThinSize), 0, 1);
            var stepCount = (int)MathF.Round((StrokeGlyph.RegularWeight - ThinWeight) * growth / WeightStep);
            var weight = ThinWeight + (WeightStep * stepCount);
            return (byte)(weight + (isBold ? BoldGrowth : 0));
        }

        /// <summary>Aligns the baseline to whole pixels. Returns the remaining horizontal offset in quarter pixels.</summary>
        private int AlignToPixels(ref Vector2 origin, float fontSizePixels)
        {
            var pixelPosition = Vector2.Transform(origin, transformation);
            origin.Y += (MathF.Round(pixelPosition.Y) - pixelPosition.Y) / _scale;
            if (fontSizePixels >= MaxSubpixelSize)
            {
                return 0;
            }

            var quarterPixels = (int)MathF.Round(pixelPosition.X * 4);
            var wholePixels = quarterPixels >> 2;
            origin.X += (wholePixels - pixelPosition.X) / _scale;
            return quarterPixels & 3;
        }
    }
}
