using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;

namespace Vrelworks.Framework.Core.Crypto;

/// <summary>Computes hashes in the formats that the studio's files and backends use. They are too weak to protect secrets.</summary>
[SuppressMessage("Security", "CA5350:Do Not Use Weak Cryptographic Algorithms", Justification = "Stored files and backends use it.")]
[SuppressMessage("Security", "CA5351:Do Not Use Broken Cryptographic Algorithms", Justification = "Stored files and backends use it.")]
[SuppressMessage("Globalization", "CA1308:Normalize strings to uppercase", Justification = "The digests are written in lower case.")]
public static class CryptoExtensions
{
    /// <summary>Returns the MD5 hash of the UTF-8 text as 32 lower-case hexadecimal digits.</summary>
    public static string ToMD5(this string text) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));

    /// <summary>Returns the HMAC-SHA1 of the text as Base64.</summary>
    public static string ToHMACSHA1(this string text, string secretKey) =>
        Convert.ToBase64String(HMACSHA1.HashData(Encoding.UTF8.GetBytes(secretKey), Encoding.UTF8.GetBytes(text)));
}

/// <summary>Computes the hash that is used to sign encrypted files.</summary>
[SuppressMessage("Security", "CA5351:Do Not Use Broken Cryptographic Algorithms", Justification = "Stored files use it.")]
public static class MD5Tool
{
    /// <summary>
    /// Returns the MD5 hash of the text as 32 upper-case hexadecimal digits. Characters outside ASCII are replaced with "?".
    /// </summary>
    public static string CalculateMD5Hash(string input)
    {
        var bytes = new byte[input.Length];
        var length = 0;

        // Encoding.ASCII would write two question marks for a character outside the basic multilingual plane.
        foreach (var character in input.EnumerateRunes())
        {
            bytes[length] = character.IsAscii ? (byte)character.Value : (byte)'?';
            length++;
        }

        return Convert.ToHexString(MD5.HashData(bytes.AsSpan(0, length)));
    }
}
