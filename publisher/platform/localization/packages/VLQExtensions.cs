namespace Quenza.Content.QLocalization;

/// <summary>Reads and writes integers in as few bytes as possible, lowest bits first.</summary>
/// <remarks>
/// The first byte of signed integers contains a sign bit. Unsigned integers have none, so the two formats are not compatible.
/// </remarks>
public static class VLQExtensions
{
    private const int ContinuationBit = 0x80;
    private const int SignBit = 0x40;
    private const int FirstByteMask = 0x3F;
    private const int ValueMask = 0x7F;

    public static void WriteVLQ(this BinaryWriter writer, short value) => writer.WriteVLQ((long)value);

    public static void WriteVLQ(this BinaryWriter writer, int value) => writer.WriteVLQ((long)value);

    public static void WriteVLQ(this BinaryWriter writer, long value)
    {
        var magnitude = (ulong)(value < 0 ? ~value : value);
        var first = (byte)((value < 0 ? SignBit : 0) | (int)(magnitude & FirstByteMask));
        if (magnitude <= FirstByteMask)
        {
            writer.Write(first);
            return;
        }

        writer.Write((byte)(first | ContinuationBit));
        writer.WriteVLQ(magnitude >> 6);
    }

    public static void WriteVLQ(this BinaryWriter writer, ushort value) => writer.WriteVLQ((ulong)value);

    public static void WriteVLQ(this BinaryWriter writer, uint value) => writer.WriteVLQ((ulong)value);

    public static void WriteVLQ(this BinaryWriter writer, ulong value)
    {
        for (; value > ValueMask; value >>= 7)
        {
            writer.Write((byte)((value & ValueMask) | ContinuationBit));
        }

        writer.Write((byte)value);
    }

    public static short ReadVLQInt16(this BinaryReader reader) => checked((short)reader.ReadVLQInt64());

    public static int ReadVLQInt32(this BinaryReader reader) => checked((int)reader.ReadVLQInt64());

    public static long ReadVLQInt64(this BinaryReader reader)
    {
        var first = reader.ReadByte();
        var magnitude = (long)ReadRemainingBytes(reader, first, (ulong)(first & FirstByteMask), 6);
        return (first & SignBit) == 0 ? magnitude : ~magnitude;
    }

    public static ushort ReadVLQUInt16(this BinaryReader reader) => checked((ushort)reader.ReadVLQUInt64());

    public static uint ReadVLQUInt32(this BinaryReader reader) => checked((uint)reader.ReadVLQUInt64());

    public static ulong ReadVLQUInt64(this BinaryReader reader)
    {
        var first = reader.ReadByte();
        return ReadRemainingBytes(reader, first, (ulong)(first & ValueMask), 7);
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

    /// <summary>Reads the remaining bytes of an integer. Bits beyond the 64th are ignored.</summary>
    private static ulong ReadRemainingBytes(BinaryReader reader, byte last, ulong value, int shift)
    {
        for (; (last & ContinuationBit) != 0; shift += 7)
        {
            last = reader.ReadByte();
            value |= shift < 64 ? (ulong)(last & ValueMask) << shift : 0;
        }

        return value;
    }
}
