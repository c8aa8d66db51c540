using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Nexo;

/// <summary>Encrypts texts with a key of this installation, which lies in a file that only its owner can read.</summary>
internal sealed class SecretBox(string keyPath)
{
    private const int KeyLength = 32;
    private const int NonceLength = 12;
    private const int TagLength = 16;
    private readonly Lock _gate = new();
    private byte[]? _key;

    /// <summary>Nonce, tag and encrypted text; bound to its name, so that it cannot be moved to another one.</summary>
    public byte[] Hide(string name, string text)
    {
        var plain = MemoryMarshal.AsBytes(text.AsSpan());
        var hidden = new byte[NonceLength + TagLength + plain.Length];
        var nonce = hidden.AsSpan(0, NonceLength);
        RandomNumberGenerator.Fill(nonce);
        using var cipher = new AesGcm(Key(), TagLength);
        cipher.Encrypt(nonce, plain, hidden.AsSpan(NonceLength + TagLength), hidden.AsSpan(NonceLength, TagLength), Encoding.UTF8.GetBytes(name));
        return hidden;
    }

    /// <summary>The text, or none when it was changed or belongs to another key.</summary>
    public string? Reveal(string name, ReadOnlySpan<byte> hidden)
    {
        if (hidden.Length < NonceLength + TagLength)
        {
            return null;
        }

        var plain = new byte[hidden.Length - NonceLength - TagLength];
        try
        {
            using var cipher = new AesGcm(Key(), TagLength);
            cipher.Decrypt(
                hidden[..NonceLength], hidden[(NonceLength + TagLength)..], hidden.Slice(NonceLength, TagLength), plain, Encoding.UTF8.GetBytes(name));
            return new string(MemoryMarshal.Cast<byte, char>(plain));
        }
        catch (CryptographicException)
        {
            EngineConsole.LogWarning($"The protected preference '{name}' cannot be read with the key of this installation.");
            return null;
        }
    }

    private byte[] Key()
    {
        lock (_gate)
        {
            return _key ??= File.Exists(keyPath) && File.ReadAllBytes(keyPath) is { Length: KeyLength } stored ? stored : CreateKey();
        }
    }

    private byte[] CreateKey()
    {
        var key = RandomNumberGenerator.GetBytes(KeyLength);
        using var file = OwnerFile.Create(keyPath);
        file.Write(key);
        file.Flush(true);
        return key;
    }
}
