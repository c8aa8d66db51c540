using System.Runtime.InteropServices;
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>The graphics card's copies of the textures: made when first drawn, renewed where rows changed, dropped when long unused.</summary>
internal sealed unsafe class TextureStore(SDL_Renderer* renderer)
{
    private const int FramesKept = 3600;

    private readonly Dictionary<(Texture, Material), Copy> _copies = [];
    private int _frame;

    public void BeginFrame()
    {
        if (++_frame % FramesKept == 0)
        {
            DropUnused();
        }
    }

    public SDL_Texture* Get(Texture texture, Material material)
    {
        ref var copy = ref CollectionsMarshal.GetValueRefOrAddDefault(_copies, (texture, material), out var isKnown);
        if (!isKnown)
        {
            copy.Handle = Create(texture);
        }

        copy.LastUsed = _frame;
        if (copy.Version != texture.Version)
        {
            Upload(copy.Handle, texture, material, texture.ChangedSince(copy.Version));
            copy.Version = texture.Version;
        }

        return copy.Handle;
    }

    /// <summary>Makes everything anew at its next use, as after a reset of the graphics card.</summary>
    public void Clear()
    {
        foreach (var copy in _copies.Values)
        {
            SDL_DestroyTexture(copy.Handle);
        }

        _copies.Clear();
    }

    private SDL_Texture* Create(Texture texture)
    {
        var handle = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TextureAccess.SDL_TEXTUREACCESS_STATIC, texture.Width, texture.Height);
        if (handle == null)
        {
            throw new InvalidOperationException($"No texture for '{texture.Name}' ({texture.Width} x {texture.Height}): {SDL_GetError()}");
        }

        SDL_SetTextureBlendMode(handle, SDL_BlendMode.SDL_BLENDMODE_BLEND_PREMULTIPLIED);
        SDL_SetTextureScaleMode(handle, SDL_ScaleMode.SDL_SCALEMODE_LINEAR);
        return handle;
    }

    private static void Upload(SDL_Texture* handle, Texture texture, Material material, (int First, int Count) rows)
    {
        var pitch = texture.Width * 4;
        ReadOnlySpan<byte> pixels = texture.Pixels.AsSpan(rows.First * pitch, rows.Count * pitch);
        if (material == Material.Greyscale)
        {
            pixels = InGrey(pixels);
        }

        var area = new SDL_Rect { y = rows.First, w = texture.Width, h = rows.Count };
        fixed (byte* start = pixels)
        {
            SDL_UpdateTexture(handle, &area, (nint)start, pitch);
        }
    }

    private static byte[] InGrey(ReadOnlySpan<byte> colours)
    {
        var weights = Color.GreyWeights * 256;
        var (red, green, blue) = ((int)weights.X, (int)MathF.Ceiling(weights.Y), (int)weights.Z);
        var grey = new byte[colours.Length];
        for (var i = 0; i < grey.Length; i += 4)
        {
            grey[i] = grey[i + 1] = grey[i + 2] = (byte)(((colours[i] * red) + (colours[i + 1] * green) + (colours[i + 2] * blue)) >> 8);
            grey[i + 3] = colours[i + 3];
        }

        return grey;
    }

    private void DropUnused()
    {
        foreach (var (key, copy) in _copies)
        {
            if (copy.LastUsed < _frame - FramesKept)
            {
                SDL_DestroyTexture(copy.Handle);
                _copies.Remove(key);
            }
        }
    }

    private struct Copy
    {
        public SDL_Texture* Handle;
        public int Version;
        public int LastUsed;
    }
}
