using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;

namespace Quenza.Core.Util;

/// <summary>Computes hashes as raw bytes.</summary>
public static class CryptoUtil
{
    public static byte[] ComputeHMACSHA256Hash(byte[] key, byte[] data) => HMACSHA256.HashData(key, data);

    [SuppressMessage("Security", "CA5350", Justification = "Some formats require SHA-1. It does not protect anything here.")]
    public static byte[] ComputeSHA1Hash(byte[] data) => SHA1.HashData(data);
}
