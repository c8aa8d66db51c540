using System.Numerics;
using Nexo;
using SDL;
using Xunit;
using static SDL.SDL3;

namespace Orchado.Tests;

/// <summary>Compares the output of the window's painter with that of the headless host's painter.</summary>
public sealed unsafe class PainterTests : IDisposable
{
    private const int Width = 216;
    private const int Height = 384;

    private readonly SDL_Surface* _surface = SDL_CreateSurface(Width, Height, SDL_PIXELFORMAT_RGBA32);
    private readonly SDL_Renderer* _renderer;
    private readonly Painter _painter;
    private readonly Viewport _viewport = new(Width, Height);
    private readonly DrawList _drawList = new();

    public PainterTests()
    {
        _renderer = SDL_CreateSoftwareRenderer(_surface);
        _painter = new Painter(_renderer);
        _drawList.Reset(Matrix3x2.Identity, _viewport.VisibleArea, _viewport.Scale);
        _drawList.Background = Color.Parse("#6abcdf");
    }

    public void Dispose()
    {
        SDL_DestroyRenderer(_renderer);
        SDL_DestroySurface(_surface);
    }

    [Theory]
    [InlineData("plain")]
    [InlineData("rotated")]
    [InlineData("mirrored")]
    [InlineData("tinted and translucent")]
    [InlineData("greyscale")]
    [InlineData("clipped")]
    [InlineData("clipped to nothing")]
    [InlineData("scaled down")]
    public void TheWindowShowsTheSameImageAsTheHeadlessHost(string variant)
    {
        var texture = CreateCheckerboard();

        // The version for small images has another colour, which reveals if only one of the painters uses it.
        texture.HalfSizeVersion = new Texture(32, 32);
        texture.HalfSizeVersion.Fill(Color.Parse("#4080c0"));
        var middle = Matrix3x2.CreateTranslation(540, 960);
        var wholeTexture = new Rect(0, 0, 1, 1);
        var centeredArea = new Rect(-160, -160, 320, 320);
        var shiftedArea = new Rect(0, 0, 320, 320);
        switch (variant)
        {
            case "rotated":
                _drawList.Add(texture, wholeTexture, centeredArea, Matrix3x2.CreateRotation(0.5f) * middle, Color.White);
                break;
            case "mirrored":
                var leftHalf = new Rect(0, 0, 0.5f, 1);
                _drawList.Add(texture, leftHalf, new Rect(-40, -160, 160, 320), Matrix3x2.CreateScale(-1, 1) * middle, Color.White);
                break;
            case "tinted and translucent":
                _drawList.Add(texture, wholeTexture, centeredArea, middle, new Color(1, 0.5f, 0.2f, 0.5f));
                _drawList.Add(texture, wholeTexture, shiftedArea, middle, new Color(0.2f, 1, 1, 0.7f));
                break;
            case "greyscale":
                _drawList.Add(texture, wholeTexture, centeredArea, middle, Color.White, Material.Greyscale);
                break;
            case "clipped":
                _drawList.PushClip(new Rect(400, 900, 200, 100));
                _drawList.Add(texture, wholeTexture, centeredArea, middle, Color.White);
                _drawList.PopClip();
                _drawList.Add(texture, wholeTexture, shiftedArea, Matrix3x2.Identity, Color.White);
                break;
            case "clipped to nothing":
                // A pixel of the image is five units wide, so this area contains none.
                _drawList.PushClip(new Rect(500, 900, 0.5f, 0.5f));
                _drawList.Add(texture, wholeTexture, centeredArea, middle, Color.White);
                _drawList.PopClip();
                break;
            case "scaled down":
                _drawList.Add(texture, wholeTexture, new Rect(-80, -80, 160, 160), middle, Color.White);
                break;
            default:
                _drawList.Add(texture, wholeTexture, centeredArea, middle, Color.White);
                break;
        }

        AssertSameImage();
    }

    [Fact]
    public void ChangedRowsOfATextureAreUpdated()
    {
        var texture = CreateCheckerboard();
        _drawList.Add(texture, new Rect(0, 0, 1, 1), new Rect(200, 600, 320, 320), Matrix3x2.Identity, Color.White);
        AssertSameImage();

        // The rows to fill are counted from the bottom of the texture, those to upload from its top.
        texture.Fill(x: 0, y: 16, width: 64, height: 8, Color.Black);
        texture.Upload(firstRow: 40, rowCount: 8);
        AssertSameImage();
    }

    /// <summary>The painter removes textures that it has not drawn for a while from the GPU.</summary>
    [Fact]
    public void ATextureThatWasNotUsedForLongIsDrawnAgain()
    {
        var texture = CreateCheckerboard();
        DrawAndCompare();
        _drawList.Reset(Matrix3x2.Identity, _viewport.VisibleArea, _viewport.Scale);
        const int FramesInTwoMinutes = 2 * 60 * 60;
        for (var frame = 0; frame < FramesInTwoMinutes; frame++)
        {
            _painter.Paint(_drawList, _viewport);
        }

        DrawAndCompare();

        void DrawAndCompare()
        {
            _drawList.Add(texture, new Rect(0, 0, 1, 1), new Rect(200, 600, 320, 320), Matrix3x2.Identity, Color.White);
            AssertSameImage();
        }
    }

    /// <summary>Creates a texture with squares of four colours, one of which is transparent.</summary>
    private static Texture CreateCheckerboard()
    {
        Color[] colours = [Color.Parse("#e0403080"), Color.Parse("#40c060"), Color.Parse("#f0e020"), Color.Clear];
        var texture = new Texture(64, 64);
        for (var row = 0; row < 4; row++)
        {
            for (var column = 0; column < 4; column++)
            {
                texture.Fill(column * 16, row * 16, 16, 16, colours[(column + row) % 4]);
            }
        }

        return texture;
    }

    /// <summary>
    /// Checks that the painter of the window and that of the headless host draw the same image, apart from rounding errors.
    /// </summary>
    private void AssertSameImage()
    {
        const int MaxColorDifference = 6;
        var expected = new Texture(Width, Height);
        SkiaPainter.Paint(_drawList, expected);
        _painter.Paint(_drawList, _viewport);

        var colorValues = new ReadOnlySpan<byte>((void*)_surface->pixels, Width * Height * 4);
        var differenceCount = 0;
        for (var i = 0; i < colorValues.Length; i++)
        {
            if (Math.Abs(colorValues[i] - expected.Pixels[i]) > MaxColorDifference)
            {
                differenceCount++;
            }
        }

        // The edges of rotated textures may differ by one pixel.
        Assert.InRange(differenceCount / (float)colorValues.Length, 0, 0.005f);
    }
}
