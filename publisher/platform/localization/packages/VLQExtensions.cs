namespace Quenza.Content.QLocalization;

/// <summary>Reads and writes variable-length integers, lowest bits first.</summary>
/// <remarks>
/// The first byte of signed integers contains a sign bit. Unsigned integers have none, so the two formats are not compatible.
/// </remarks>
public static class VLQExtensions
{
    private const int ContinuationBit = 0x80;
    private const int SignBit = 0x40;
    private const int FirstByteMask = 0x3F;
    private const int FirstByteBits = 6;
    private const int ValueMask = 0x7F;
    private const int ValueBits = 7;

    public static void WriteVLQ(this BinaryWriter writer, short value) => writer.WriteVLQ((long)value);

    public static void WriteVLQ(this BinaryWriter writer, int value) => writer.WriteVLQ((long)value);

    public static void WriteVLQ(this BinaryWriter writer, long value)
    {
        // A negative number is stored as its bitwise complement, which is never negative.
        var isNegative = value < 0;
        var magnitude = (ulong)(isNegative ? ~value : value);
        var sign = isNegative ? SignBit : 0;
        var firstByte = (byte)(sign | (int)(magnitude & FirstByteMask));
        if (magnitude <= FirstByteMask)
        {
            writer.Write(firstByte);
            return;
        }

        writer.Write((byte)(firstByte | ContinuationBit));
        writer.WriteVLQ(magnitude >> FirstByteBits);
    }

    public static void WriteVLQ(this BinaryWriter writer, ushort value) => writer.WriteVLQ((ulong)value);

    public static void WriteVLQ(this BinaryWriter writer, uint value) => writer.WriteVLQ((ulong)value);

    public static void WriteVLQ(this BinaryWriter writer, ulong value)
    {
        while (value > ValueMask)
        {
            writer.Write((byte)((value & ValueMask) | ContinuationBit));
            value >>= ValueBits;
        }

        writer.Write((byte)value);
    }

    public static short ReadVLQInt16(this BinaryReader reader) => checked((short)reader.ReadVLQInt64());

    public static int ReadVLQInt32(this BinaryReader reader) => checked((int)reader.ReadVLQInt64());

    public static long ReadVLQInt64(this BinaryReader reader)
    {
        var firstByte = reader.ReadByte();
        var magnitude = (long)ReadRemainingBytes(reader, firstByte, (ulong)(firstByte & FirstByteMask), FirstByteBits);
        return (firstByte & SignBit) == 0 ? magnitude : ~magnitude;
    }

    public static ushort ReadVLQUInt16(this BinaryReader reader) => checked((ushort)reader.ReadVLQUInt64());

    public static uint ReadVLQUInt32(this BinaryReader reader) => checked((uint)reader.ReadVLQUInt64());

    public static ulong ReadVLQUInt64(this BinaryReader reader)
    {
        var firstByte = reader.ReadByte();
        return ReadRemainingBytes(reader, firstByte, (ulong)(firstByte & ValueMask), ValueBits);
    }

    public static void WriteNullableString(this BinaryWriter writer, string? text)
    {
        writer.Write(text != null);
        if (text != null)
        {
            writer.Write(text);
        }
    }

    public static string? ReadNullableString(this BinaryReader reader) => reader.ReadByte() == 0 ? null : reader.ReadString();

    /// <summary>Reads the bytes of a variable-length integer after its first byte. Bits beyond the 64th are ignored.</summary>
    /// <param name="firstByte">The first byte of the integer.</param>
    /// <param name="value">The value bits of the first byte.</param>
    /// <param name="shift">The position of the next bits.</param>
    private static ulong ReadRemainingBytes(BinaryReader reader, byte firstByte, ulong value, int shift)
    {
        var currentByte = firstByte;
        while ((currentByte & ContinuationBit) != 0)
        {
            currentByte = reader.ReadByte();
            if (shift < 64)
            {
                value |= (ulong)(currentByte & ValueMask) << shift;
            }

            shift += ValueBits;
        }

        return value;
    }
}
