/*
 * Encrypts text with AES in CBC mode under one stored key, which the first call creates.
 */
using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// <summary>Encrypts text that must not be readable in the database file.</summary>
internal sealed class TextEncryption(BackendState state)
{
    private const int KeyLength = 32;

    private readonly Records<byte[]> _keys = state.Records<byte[]>("keys");

    public string Encrypt(string text)
    {
        using var aes = Aes.Create();
        aes.Key = _keys.GetOrAdd("safe", static () => RandomNumberGenerator.GetBytes(KeyLength));
        var encrypted = aes.EncryptCbc(Encoding.UTF8.GetBytes(text), aes.IV);
        // The random IV goes first because decryption needs it: 5 bytes of text become 16 + 16
        // bytes, or 44 characters.
        return Convert.ToBase64String([.. aes.IV, .. encrypted]);
    }
}
