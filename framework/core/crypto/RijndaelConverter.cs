using System.Security.Cryptography;
using System.Text;

namespace Vrelworks.Framework.Core.Crypto;

/// <summary>Encrypts text with AES and encodes the result as Base64, and decrypts it again. Blank text becomes an empty string.</summary>
public sealed class RijndaelConverter : IDisposable
{
    private readonly Aes _aes;

    /// <param name="key">The key as hexadecimal digits.</param>
    /// <param name="iv">The initialization vector, which has 16 bytes.</param>
    public RijndaelConverter(string? key, byte[] iv)
    {
        _aes = Aes.Create();
        _aes.Mode = CipherMode.CBC;
        _aes.Padding = PaddingMode.ISO10126;
        _aes.Key = string.IsNullOrWhiteSpace(key) ? [] : Convert.FromHexString(key);
        _aes.IV = iv;
    }

    public string Encrypt(string? text)
    {
        if (string.IsNullOrWhiteSpace(text))
        {
            return "";
        }

        using var transform = _aes.CreateEncryptor();
        var bytes = Encoding.UTF8.GetBytes(text);
        return Convert.ToBase64String(transform.TransformFinalBlock(bytes, 0, bytes.Length));
    }

    /// <summary>Decrypts text. With a wrong key, this usually throws, but it can also return meaningless text.</summary>
    public string Decrypt(string? text)
    {
        if (string.IsNullOrWhiteSpace(text))
        {
            return "";
        }

        using var transform = _aes.CreateDecryptor();
        var bytes = Convert.FromBase64String(text);
        return Encoding.UTF8.GetString(transform.TransformFinalBlock(bytes, 0, bytes.Length));
    }

    public void Dispose() => _aes.Dispose();
}
