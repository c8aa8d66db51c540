/*
 * Get finds or creates a copy for each texture, in one of two tables chosen by material, and
 * uploads the rows changed since the copy's version before it hands out the handle. BeginFrame
 * counts the frames that Get stamps on copies, and at intervals sweeps both tables. It belongs
 * before the drawing of each frame, since a sweep destroys handles that Get returned earlier.
 */
using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>The painter's own copies of the textures: made when first drawn, renewed where rows changed, dropped when long unused.</summary>
/// <param name="renderer">Holds the copies.</param>
/// <param name="isStraight">Whether colours are to stand for themselves, not multiplied by alpha.</param>
internal sealed unsafe class TextureStore(SDL_Renderer* renderer, bool isStraight)
{
    private const int FramesKept = 3600;

    /// <summary>
    /// A texture drawn both ways has a copy in each table, with its own version, as grey is worked
    /// into the uploaded pixels.
    /// </summary>
    private readonly Dictionary<Texture, Copy> _coloured = [];
    private readonly Dictionary<Texture, Copy> _grey = [];
    private int _frame;

    public void BeginFrame()
    {
        if (++_frame % FramesKept == 0)
        {
            DropUnused(_coloured);
            DropUnused(_grey);
        }
    }

    public SDL_Texture* Get(Texture texture, Material material)
    {
        var copies = material == Material.Greyscale ? _grey : _coloured;
        if (!copies.TryGetValue(texture, out var copy))
        {
            copy = new Copy { Handle = Create(texture) };
            copies.Add(texture, copy);
        }

        copy.LastUsed = _frame;
        // The version is taken over only after the upload, so if that throws, the next call tries
        // again.
        if (copy.Version != texture.Version)
        {
            Upload(copy.Handle, texture, material, texture.ChangedSince(copy.Version));
            copy.Version = texture.Version;
        }

        return copy.Handle;
    }

    private SDL_Texture* Create(Texture texture)
    {
        var handle = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TextureAccess.SDL_TEXTUREACCESS_STATIC, texture.Width, texture.Height);
        if (handle == null)
        {
            throw new InvalidOperationException($"No texture for '{texture.Name}' ({texture.Width} x {texture.Height}): {SDL_GetError()}");
        }

        SDL_SetTextureBlendMode(handle, isStraight ? SDL_BlendMode.SDL_BLENDMODE_BLEND : SDL_BlendMode.SDL_BLENDMODE_BLEND_PREMULTIPLIED);

        // Between straight colours a smooth scale would mix in those of clear pixels, as a dark rim.
        SDL_SetTextureScaleMode(handle, isStraight ? SDL_ScaleMode.SDL_SCALEMODE_NEAREST : SDL_ScaleMode.SDL_SCALEMODE_LINEAR);
        return handle;
    }

    private void Upload(SDL_Texture* handle, Texture texture, Material material, (int First, int Count) rows)
    {
        // Four bytes a pixel, without padding: at width 100, rows (10, 5) are the 2000 bytes from
        // 4000 on.
        var pitch = texture.Width * 4;
        ReadOnlySpan<byte> pixels = texture.Pixels.AsSpan(rows.First * pitch, rows.Count * pitch);
        if (material == Material.Greyscale)
        {
            pixels = PixelColours.InGrey(pixels);
        }

        if (isStraight)
        {
            pixels = PixelColours.Straight(pixels);
        }

        var area = new SDL_Rect { y = rows.First, w = texture.Width, h = rows.Count };
        fixed (byte* start = pixels)
        {
            SDL_UpdateTexture(handle, &area, (nint)start, pitch);
        }

        // Comes last, since the span may still point into the texture's own array until SDL has
        // copied it.
        texture.Release();
    }

    private void DropUnused(Dictionary<Texture, Copy> copies)
    {
        foreach (var (texture, copy) in copies)
        {
            // Sweeps are 3600 frames apart, so a copy goes after 3601 to 7200 unused frames: last
            // used in frame 3600, it stays at 7200 and goes at 10800.
            if (copy.LastUsed < _frame - FramesKept)
            {
                SDL_DestroyTexture(copy.Handle);
                copies.Remove(texture);
            }
        }
    }

    private sealed class Copy
    {
        public SDL_Texture* Handle;
        public int Version;
        public int LastUsed;
    }
}
