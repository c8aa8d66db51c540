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
    private bool _hasWarned;

    /// <summary>Reads the key before anything needs it. One that its rights protect from us stays closed, and all secrets with it.</summary>
    /// <exception cref="IOException">Another program has it open.</exception>
    public void Open()
    {
        try
        {
            StoredKey();
        }
        catch (Exception e) when (PreferencesFile.IsRefusal(e) && !LockedFile.IsInUse(e))
        {
            Warn(e);
        }
    }

    /// <summary>Nonce, tag and encrypted text; bound to its name, so that it cannot be moved to another one.</summary>
    public byte[] Hide(string name, string text)
    {
        var plain = MemoryMarshal.AsBytes(text.AsSpan());
        var hidden = new byte[NonceLength + TagLength + plain.Length];
        var nonce = hidden.AsSpan(0, NonceLength);
        RandomNumberGenerator.Fill(nonce);
        using var cipher = new AesGcm(KeyToHide(), TagLength);
        cipher.Encrypt(nonce, plain, hidden.AsSpan(NonceLength + TagLength), hidden.AsSpan(NonceLength, TagLength), Encoding.UTF8.GetBytes(name));
        return hidden;
    }

    /// <summary>The secret, or none when it was changed or belongs to another key. While the key cannot be read, it stays closed.</summary>
    public object? Reveal(string name, ReadOnlySpan<byte> hidden)
    {
        if (hidden.Length < NonceLength + TagLength)
        {
            return null;
        }

        var plain = new byte[hidden.Length - NonceLength - TagLength];
        try
        {
            using var cipher = new AesGcm(StoredKey() ?? throw new CryptographicException(), TagLength);
            cipher.Decrypt(
                hidden[..NonceLength], hidden[(NonceLength + TagLength)..], hidden.Slice(NonceLength, TagLength), plain, Encoding.UTF8.GetBytes(name));
            return new Secret(new string(MemoryMarshal.Cast<byte, char>(plain)));
        }
        catch (CryptographicException)
        {
            EngineConsole.LogWarning($"The protected preference '{name}' cannot be read with the key of this installation.");
            return null;
        }
        catch (Exception e) when (PreferencesFile.IsRefusal(e))
        {
            Warn(e);
            return new ClosedSecret(hidden.ToArray());
        }
    }

    /// <summary>
    /// The key, or one that nobody will have again while it is out of reach: everything else that is saved is worth more than the secrets.
    /// The next time that all is written anew, they are hidden anew as well.
    /// </summary>
    private byte[] KeyToHide()
    {
        lock (_gate)
        {
            byte[]? stored;
            try
            {
                stored = StoredKey();
            }
            catch (Exception e) when (PreferencesFile.IsRefusal(e))
            {
                Warn(e);
                return RandomNumberGenerator.GetBytes(KeyLength);
            }

            return stored ?? (_key = CreateKey());
        }
    }

    private byte[]? StoredKey()
    {
        lock (_gate)
        {
            return _key ??= Path.Exists(keyPath) && AtomicFile.ReadBytesNow(keyPath) is { Length: KeyLength } stored ? stored : null;
        }
    }

    private void Warn(Exception reason)
    {
        if (!_hasWarned)
        {
            _hasWarned = true;
            EngineConsole.LogWarning($"The key of the protected preferences cannot be used: {reason.Message}");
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
