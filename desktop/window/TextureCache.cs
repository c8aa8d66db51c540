using Nexo;
using SDL;
using static SDL.SDL3;

namespace Orchado;

/// <summary>
/// Caches the renderer's copies of textures. Changed rows are uploaded again, and copies that have not been used for a while are deleted.
/// </summary>
/// <param name="renderer">The renderer that owns the copies.</param>
/// <param name="usesStraightAlpha">Whether the copies use straight alpha instead of premultiplied alpha.</param>
internal sealed unsafe class TextureCache(SDL_Renderer* renderer, bool usesStraightAlpha)
{
    private const int BytesPerPixel = 4;
    private const int MaxUnusedFrames = 3600;

    private readonly Dictionary<Texture, CachedTexture> _coloredTextures = [];
    private readonly Dictionary<Texture, CachedTexture> _greyscaleTextures = [];
    private int _frameNumber;

    public void BeginFrame()
    {
        _frameNumber++;
        if (_frameNumber % MaxUnusedFrames == 0)
        {
            DeleteUnused(_coloredTextures);
            DeleteUnused(_greyscaleTextures);
        }
    }

    /// <summary>
    /// Returns the renderer's copy of a texture. Creates the copy if it does not exist, and updates it if it is outdated.
    /// </summary>
    public SDL_Texture* Get(Texture texture, Material material)
    {
        var cachedTextures = material == Material.Greyscale ? _greyscaleTextures : _coloredTextures;
        if (!cachedTextures.TryGetValue(texture, out var cachedTexture))
        {
            cachedTexture = new CachedTexture { Handle = CreateHandle(texture) };
            cachedTextures.Add(texture, cachedTexture);
        }

        cachedTexture.LastUsedFrame = _frameNumber;
        if (cachedTexture.Version != texture.Version)
        {
            Upload(cachedTexture.Handle, texture, material, texture.GetChangedRows(cachedTexture.Version));
            cachedTexture.Version = texture.Version;
        }

        return cachedTexture.Handle;
    }

    private SDL_Texture* CreateHandle(Texture texture)
    {
        var handle = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TextureAccess.SDL_TEXTUREACCESS_STATIC, texture.Width, texture.Height);
        if (handle == null)
        {
            throw new InvalidOperationException(
                $"The texture '{texture.Name}' ({texture.Width} x {texture.Height}) could not be created: {SDL_GetError()}");
        }

        if (usesStraightAlpha)
        {
            SDL_SetTextureBlendMode(handle, SDL_BlendMode.SDL_BLENDMODE_BLEND);

            // Linear scaling would blend in the colour of transparent pixels and leave a dark edge.
            SDL_SetTextureScaleMode(handle, SDL_ScaleMode.SDL_SCALEMODE_NEAREST);
        }
        else
        {
            SDL_SetTextureBlendMode(handle, SDL_BlendMode.SDL_BLENDMODE_BLEND_PREMULTIPLIED);
            SDL_SetTextureScaleMode(handle, SDL_ScaleMode.SDL_SCALEMODE_LINEAR);
        }

        return handle;
    }

    private void Upload(SDL_Texture* handle, Texture texture, Material material, (int First, int Count) changedRows)
    {
        var pitch = texture.Width * BytesPerPixel;
        ReadOnlySpan<byte> pixels = texture.Pixels.AsSpan(changedRows.First * pitch, changedRows.Count * pitch);
        if (material == Material.Greyscale)
        {
            pixels = PixelColors.ToGreyscale(pixels);
        }

        if (usesStraightAlpha)
        {
            pixels = PixelColors.ToStraightAlpha(pixels);
        }

        var area = new SDL_Rect { y = changedRows.First, w = texture.Width, h = changedRows.Count };
        fixed (byte* firstPixel = pixels)
        {
            SDL_UpdateTexture(handle, &area, (nint)firstPixel, pitch);
        }

        // The renderer has its own copy now. If the pixels are needed again, the texture reloads them.
        texture.ReleasePixels();
    }

    private void DeleteUnused(Dictionary<Texture, CachedTexture> cachedTextures)
    {
        foreach (var (texture, cachedTexture) in cachedTextures)
        {
            if (cachedTexture.LastUsedFrame < _frameNumber - MaxUnusedFrames)
            {
                SDL_DestroyTexture(cachedTexture.Handle);

                // Removing an entry does not disturb the enumeration of a dictionary.
                cachedTextures.Remove(texture);
            }
        }
    }

    private sealed class CachedTexture
    {
        public SDL_Texture* Handle;
        public int Version;
        public int LastUsedFrame;
    }
}
