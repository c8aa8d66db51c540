using System.Buffers.Binary;

namespace Backend;

/// <summary>Draws simple portraits as BMP files.</summary>
internal static class Portrait
{
    private const int HeaderLength = 54;

    // BMP files store the colours in the order blue, green, red, and the rows from bottom to top.
    private static readonly byte[] Skin = [172, 205, 246];
    private static readonly byte[] Hair = [38, 74, 120];
    private static readonly byte[][] Clothes = [[92, 197, 124], [192, 127, 74], [96, 112, 224]];
    private static readonly byte[][] Backgrounds = [[180, 236, 255], [214, 240, 206], [236, 222, 250]];

    public static byte[] Draw(int personIndex, int width, int height)
    {
        const int BytesPerPixel = 3;

        // Each row is padded to a multiple of four bytes.
        var rowLength = ((width * BytesPerPixel) + 3) / 4 * 4;
        var file = new byte[HeaderLength + (rowLength * height)];
        WriteHeader(file, width, height);
        for (var row = 0; row < height; row++)
        {
            for (var column = 0; column < width; column++)
            {
                // The first row of the file is the lowest row of the image.
                var x = (column + 0.5) / width;
                var y = 1 - ((row + 0.5) / height);
                var offset = HeaderLength + (row * rowLength) + (column * BytesPerPixel);
                GetColor(personIndex, x, y).CopyTo(file, offset);
            }
        }

        return file;
    }

    /// <summary>
    /// Returns the colour of a person's portrait at a position. (0, 0) is the upper left corner and (1, 1) the lower right corner.
    /// </summary>
    private static byte[] GetColor(int personIndex, double x, double y)
    {
        var isFace = IsInEllipse(x, y, centerX: 0.5, centerY: 0.47, halfWidth: 0.2, halfHeight: 0.23);
        if (isFace)
        {
            return Skin;
        }

        var isHair = IsInEllipse(x, y, centerX: 0.5, centerY: 0.4, halfWidth: 0.26, halfHeight: 0.27);
        if (isHair)
        {
            return Hair;
        }

        var isBody = IsInEllipse(x, y, centerX: 0.5, centerY: 1.02, halfWidth: 0.38, halfHeight: 0.32);
        return isBody ? Clothes[personIndex % Clothes.Length] : Backgrounds[personIndex % Backgrounds.Length];
    }

    private static bool IsInEllipse(double x, double y, double centerX, double centerY, double halfWidth, double halfHeight) =>
        Math.Pow((x - centerX) / halfWidth, 2) + Math.Pow((y - centerY) / halfHeight, 2) <= 1;

    /// <summary>Writes the headers of a BMP file: the file header, and then the image header.</summary>
    private static void WriteHeader(Span<byte> file, int width, int height)
    {
        const int ImageHeaderLength = 40;
        const int ColorPlaneCount = 1;
        const int BitsPerPixel = 24;
        "BM"u8.CopyTo(file);
        WriteNumber(file, offset: 2, file.Length);

        // The pixels begin after both headers.
        WriteNumber(file, offset: 10, HeaderLength);
        WriteNumber(file, offset: 14, ImageHeaderLength);
        WriteNumber(file, offset: 18, width);
        WriteNumber(file, offset: 22, height);

        // The last number consists of two 16-bit numbers.
        WriteNumber(file, offset: 26, ColorPlaneCount | (BitsPerPixel << 16));
    }

    private static void WriteNumber(Span<byte> file, int offset, int number) =>
        BinaryPrimitives.WriteInt32LittleEndian(file[offset..], number);
}
