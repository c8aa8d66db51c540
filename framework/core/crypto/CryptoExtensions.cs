using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;

namespace Vrelworks.Framework.Core.Crypto;

/// <summary>Digests in the forms that the studio's files and backends use. None of them protects a secret.</summary>
[SuppressMessage("Security", "CA5350:Do Not Use Weak Cryptographic Algorithms", Justification = "Fixed by stored files and backends.")]
[SuppressMessage("Security", "CA5351:Do Not Use Broken Cryptographic Algorithms", Justification = "Fixed by stored files and backends.")]
[SuppressMessage("Globalization", "CA1308:Normalize strings to uppercase", Justification = "The digests are written in lower case.")]
public static class CryptoExtensions
{
    /// <summary>MD5 of the UTF-8 text in 32 lower-case digits.</summary>
    public static string ToMD5(this string text) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));

    /// <summary>HMAC-SHA1 of the text in Base64.</summary>
    public static string ToHMACSHA1(this string text, string secretKey) =>
        Convert.ToBase64String(HMACSHA1.HashData(Encoding.UTF8.GetBytes(secretKey), Encoding.UTF8.GetBytes(text)));
}

/// <summary>The digest by which encrypted files are signed.</summary>
[SuppressMessage("Security", "CA5351:Do Not Use Broken Cryptographic Algorithms", Justification = "Fixed by stored files.")]
public static class MD5Tool
{
    /// <summary>MD5 of the text in ASCII, each other character as one "?", in 32 upper-case digits.</summary>
    public static string CalculateMD5Hash(string input)
    {
        var bytes = new byte[input.Length];
        var length = 0;

        // The platform's own encoding would write two for a character outside the basic plane.
        foreach (var character in input.EnumerateRunes())
        {
            bytes[length++] = character.IsAscii ? (byte)character.Value : (byte)'?';
        }

        return Convert.ToHexString(MD5.HashData(bytes.AsSpan(0, length)));
    }
}
