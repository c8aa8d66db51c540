using System.Buffers.Binary;

namespace Backend;

/// <summary>Draws simple faces as bitmap files.</summary>
internal static class Portrait
{
    private const int HeadLength = 54;

    // Blue, green, red, from the last picture line to the first, as such files have them.
    private static readonly byte[] Skin = [172, 205, 246];
    private static readonly byte[] Hair = [38, 74, 120];
    private static readonly byte[][] Clothes = [[92, 197, 124], [192, 127, 74], [96, 112, 224]];
    private static readonly byte[][] Grounds = [[180, 236, 255], [214, 240, 206], [236, 222, 250]];

    public static byte[] Draw(int person, int width, int height)
    {
        var line = ((width * 3) + 3) / 4 * 4;
        var file = new byte[HeadLength + (line * height)];
        WriteHead(file, width, height);
        for (var y = 0; y < height; y++)
        {
            for (var x = 0; x < width; x++)
            {
                ColorAt(person, (x + 0.5) / width, 1 - ((y + 0.5) / height)).CopyTo(file, HeadLength + (y * line) + (x * 3));
            }
        }

        return file;
    }

    private static byte[] ColorAt(int person, double x, double y) =>
        IsIn(x, y, 0.5, 0.47, 0.2, 0.23) ? Skin
        : IsIn(x, y, 0.5, 0.4, 0.26, 0.27) ? Hair
        : IsIn(x, y, 0.5, 1.02, 0.38, 0.32) ? Clothes[person % Clothes.Length]
        : Grounds[person % Grounds.Length];

    private static bool IsIn(double x, double y, double centerX, double centerY, double halfWidth, double halfHeight) =>
        Math.Pow((x - centerX) / halfWidth, 2) + Math.Pow((y - centerY) / halfHeight, 2) <= 1;

    private static void WriteHead(Span<byte> file, int width, int height)
    {
        "BM"u8.CopyTo(file);
        Write(file, 2, file.Length);
        Write(file, 10, HeadLength);
        Write(file, 14, HeadLength - 14);
        Write(file, 18, width);
        Write(file, 22, height);
        Write(file, 26, 1 | (24 << 16));
    }

    private static void Write(Span<byte> file, int at, int number) => BinaryPrimitives.WriteInt32LittleEndian(file[at..], number);
}
