using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;

namespace Quenza.Core.Util;

/// <summary>Computes hashes as raw bytes.</summary>
public static class CryptoUtil
{
    public static byte[] ComputeHMACSHA256Hash(byte[] key, byte[] data) => HMACSHA256.HashData(key, data);

    [SuppressMessage("Security", "CA5350", Justification = "For formats that prescribe it; it protects nothing.")]
    public static byte[] ComputeSHA1Hash(byte[] data) => SHA1.HashData(data);
}
