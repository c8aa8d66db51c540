using System.Numerics;

namespace Nexo;

/// <summary>The position of a sprite on an atlas page.</summary>
/// <param name="UpperLeft">The upper left corner, in pixels of the full-size page.</param>
/// <param name="Pivot">The pivot point, from (0, 0) at the lower left to (1, 1) at the upper right.</param>
internal readonly record struct AtlasSprite(string Name, int Page, Vector2 UpperLeft, Vector2 Size, Vector2 Pivot, Vector4 Border);

/// <summary>A page of an atlas, with the positions of its compressed pixels in the file for the full and the half size.</summary>
internal readonly record struct AtlasPage(
    int Width, int Height, (long Start, int Length) FullSizePixels, (long Start, int Length) HalfSizePixels);

/// <summary>A file with all sprites of a folder: a short index, followed by the pixels of each page.</summary>
/// <remarks>The asset baker writes the file. The engine reads the index at startup, and each page when it is first drawn.</remarks>
internal sealed class AtlasFile(string key, AtlasPage[] pages, AtlasSprite[] sprites)
{
    private const string Magic = "Nexo atlas 1";

    /// <summary>A key that identifies the source files, so that the asset baker can detect whether the atlas is up to date.</summary>
    public string Key => key;

    public AtlasPage[] Pages => pages;

    public AtlasSprite[] Sprites => sprites;

    public static AtlasFile Read(string path)
    {
        using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete, bufferSize: 1 << 16);
        using var reader = new BinaryReader(file);
        if (reader.ReadString() != Magic)
        {
            throw new InvalidDataException($"'{path}' is not an atlas file of this version. Rebuild the program.");
        }

        var key = reader.ReadString();
        var pages = new AtlasPage[reader.ReadInt32()];
        for (var i = 0; i < pages.Length; i++)
        {
            var width = reader.ReadInt32();
            var height = reader.ReadInt32();
            pages[i] = new AtlasPage(width, height, ReadBlock(reader), ReadBlock(reader));
        }

        var sprites = new AtlasSprite[reader.ReadInt32()];
        for (var i = 0; i < sprites.Length; i++)
        {
            var name = reader.ReadString();
            var page = reader.ReadInt32();
            sprites[i] = new AtlasSprite(name, page, ReadPoint(reader), ReadPoint(reader), ReadPoint(reader), ReadBorder(reader));
        }

        return new AtlasFile(key, pages, sprites);
    }

    /// <summary>Reads and decompresses the pixels of one atlas page.</summary>
    /// <param name="block">The position and length of the compressed pixels in the file.</param>
    public static byte[] ReadPixels(string path, (long Start, int Length) block, int width, int height)
    {
        var compressed = GC.AllocateUninitializedArray<byte>(block.Length);
        using (var file = File.OpenHandle(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete))
        {
            var readLength = 0;
            while (readLength < compressed.Length)
            {
                var chunkLength = RandomAccess.Read(file, compressed.AsSpan(readLength), block.Start + readLength);
                if (chunkLength == 0)
                {
                    throw new InvalidDataException($"The atlas file '{path}' is incomplete. Rebuild the program.");
                }

                readLength += chunkLength;
            }
        }

        return PixelCodec.Unpack(compressed, width * height);
    }

    /// <summary>Writes an atlas file with the given pages and sprites.</summary>
    public static void Write(
        Stream stream,
        string key,
        IReadOnlyList<(int Width, int Height, byte[] Full, byte[] Half)> pages,
        IReadOnlyList<AtlasSprite> sprites)
    {
        // The positions of the pages depend on the length of the index, so the index is written twice.
        var index = new MemoryStream();
        WriteIndex(index, firstPagePosition: 0);
        var indexLength = index.Length;
        index.SetLength(0);
        WriteIndex(index, firstPagePosition: indexLength);

        index.WriteTo(stream);
        foreach (var page in pages)
        {
            stream.Write(page.Full);
            stream.Write(page.Half);
        }

        void WriteIndex(MemoryStream target, long firstPagePosition)
        {
            using var writer = new BinaryWriter(target, System.Text.Encoding.UTF8, leaveOpen: true);
            writer.Write(Magic);
            writer.Write(key);
            writer.Write(pages.Count);
            var position = firstPagePosition;
            foreach (var page in pages)
            {
                writer.Write(page.Width);
                writer.Write(page.Height);
                byte[][] blocks = [page.Full, page.Half];
                foreach (var block in blocks)
                {
                    writer.Write(position);
                    writer.Write(block.Length);
                    position += block.Length;
                }
            }

            writer.Write(sprites.Count);
            foreach (var sprite in sprites)
            {
                writer.Write(sprite.Name);
                writer.Write(sprite.Page);
                float[] numbers =
                [
                    sprite.UpperLeft.X, sprite.UpperLeft.Y, sprite.Size.X, sprite.Size.Y, sprite.Pivot.X, sprite.Pivot.Y,
                    sprite.Border.X, sprite.Border.Y, sprite.Border.Z, sprite.Border.W,
                ];
                Array.ForEach(numbers, writer.Write);
            }
        }
    }

    private static (long Start, int Length) ReadBlock(BinaryReader reader) => (reader.ReadInt64(), reader.ReadInt32());

    private static Vector2 ReadPoint(BinaryReader reader) => new(reader.ReadSingle(), reader.ReadSingle());

    private static Vector4 ReadBorder(BinaryReader reader) =>
        new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
}
