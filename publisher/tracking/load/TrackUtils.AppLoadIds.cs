using System.Buffers.Binary;

namespace Quenza.Qdk.Durezazi.Duvaz;

public static partial class TrackUtils
{
    /// <summary>Generates a random app load ID, which identifies a run of the program. Game IDs are odd, and server IDs are even.</summary>
    public static long GenerateAppLoadId(bool forServer)
    {
        var random = BinaryPrimitives.ReadInt64BigEndian(Guid.NewGuid().ToByteArray(bigEndian: true).AsSpan(8));
        return forServer ? ToServerLoadId(random) : random | 1;
    }

    /// <summary>
    /// Converts an app load ID to the form sent in request headers. The result is always even, and never <see cref="long.MinValue"/>.
    /// </summary>
    internal static long ToServerLoadId(long appLoadId) => Math.Max(appLoadId & ~1L, long.MinValue + 2);
}
