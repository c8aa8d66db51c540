using System.Buffers.Binary;

namespace Quenza.Qdk.Durezazi.Duvaz;

public static partial class TrackUtils
{
    /// <summary>A new id for a load: odd for a game, even for a server.</summary>
    public static long GenerateAppLoadId(bool forServer)
    {
        var random = BinaryPrimitives.ReadInt64BigEndian(Guid.NewGuid().ToByteArray(bigEndian: true).AsSpan(8));
        return forServer ? ToServerLoadId(random) : random | 1;
    }

    /// <summary>The form of an id that requests carry: its lowest bit is cleared, and the smallest of all numbers is never used.</summary>
    internal static long ToServerLoadId(long appLoadId) => Math.Max(appLoadId & ~1L, long.MinValue + 2);
}
