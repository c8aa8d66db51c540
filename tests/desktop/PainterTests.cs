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
    private readonly ViewFit _fit = new(Width, Height);
    private readonly DrawList _list = new();

    public PainterTests()
    {
        _renderer = SDL_CreateSoftwareRenderer(_surface);
        _painter = new Painter(_renderer);
        _list.Reset(Matrix3x2.Identity, _fit.VisibleArea, _fit.Scale);
        _list.Background = Color.Parse("#6abcdf");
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
        texture.Half = new Texture(32, 32);
        texture.Half.Fill(Color.Parse("#4080c0"));
        var middle = Matrix3x2.CreateTranslation(540, 960);
        var whole = new Rect(0, 0, 1, 1);
        var area = new Rect(-160, -160, 320, 320);
        switch (variant)
        {
            case "rotated":
                _list.Add(texture, whole, area, Matrix3x2.CreateRotation(0.5f) * middle, Color.White);
                break;
            case "mirrored":
                var leftHalf = new Rect(0, 0, 0.5f, 1);
                _list.Add(texture, leftHalf, new Rect(-40, -160, 160, 320), Matrix3x2.CreateScale(-1, 1) * middle, Color.White);
                break;
            case "tinted and translucent":
                _list.Add(texture, whole, area, middle, new Color(1, 0.5f, 0.2f, 0.5f));
                _list.Add(texture, whole, new Rect(0, 0, 320, 320), middle, new Color(0.2f, 1, 1, 0.7f));
                break;
            case "greyscale":
                _list.Add(texture, whole, area, middle, Color.White, Material.Greyscale);
                break;
            case "clipped":
                _list.PushClip(new Rect(400, 900, 200, 100));
                _list.Add(texture, whole, area, middle, Color.White);
                _list.PopClip();
                _list.Add(texture, whole, new Rect(0, 0, 320, 320), Matrix3x2.Identity, Color.White);
                break;
            case "clipped to nothing":
                _list.PushClip(new Rect(500, 900, 0.5f, 0.5f));
                _list.Add(texture, whole, area, middle, Color.White);
                _list.PopClip();
                break;
            case "scaled down":
                _list.Add(texture, whole, new Rect(-80, -80, 160, 160), middle, Color.White);
                break;
            default:
                _list.Add(texture, whole, area, middle, Color.White);
                break;
        }

        AssertSameImage();
    }

    [Fact]
    public void ChangedRowsOfATextureAreUpdated()
    {
        var texture = CreateCheckerboard();
        _list.Add(texture, new Rect(0, 0, 1, 1), new Rect(200, 600, 320, 320), Matrix3x2.Identity, Color.White);
        AssertSameImage();

        texture.Fill(0, 16, 64, 8, Color.Black);
        texture.Upload(40, 8);
        AssertSameImage();
    }

    [Fact]
    public void ATextureThatWasNotUsedForLongIsDrawnAgain()
    {
        var texture = CreateCheckerboard();
        DrawAndCompare();
        _list.Reset(Matrix3x2.Identity, _fit.VisibleArea, _fit.Scale);
        const int framesInTwoMinutes = 2 * 60 * 60;
        for (var frame = 0; frame < framesInTwoMinutes; frame++)
        {
            _painter.Paint(_list, _fit);
        }

        DrawAndCompare();

        void DrawAndCompare()
        {
            _list.Add(texture, new Rect(0, 0, 1, 1), new Rect(200, 600, 320, 320), Matrix3x2.Identity, Color.White);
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

    private void AssertSameImage()
    {
        var expected = new Texture(Width, Height);
        SkiaPainter.Paint(_list, expected);
        _painter.Paint(_list, _fit);

        var pixels = new ReadOnlySpan<byte>((void*)_surface->pixels, Width * Height * 4);
        var differences = 0;
        for (var i = 0; i < pixels.Length; i++)
        {
            if (Math.Abs(pixels[i] - expected.Pixels[i]) > 6)
            {
                differences++;
            }
        }

        // The edges of rotated textures may differ by one pixel.
        Assert.InRange(differences / (float)pixels.Length, 0, 0.005f);
    }
}
