using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Nexo;

/// <summary>Encrypts strings with a key that was created for this installation. Only the current user can read the key file.</summary>
internal sealed class SecretBox(string keyPath)
{
    private const int KeyLength = 32;
    private const int NonceLength = 12;
    private const int TagLength = 16;
    private readonly Lock _gate = new();
    private byte[]? _key;
    private bool _hasWarned;

    /// <summary>Reads the key file at startup. If access is denied, the encrypted strings remain inaccessible.</summary>
    /// <exception cref="IOException">Another program has the key file open.</exception>
    public void Open()
    {
        try
        {
            LoadKey();
        }
        catch (Exception e) when (PreferencesFile.IsDiskError(e) && !LockedFile.IsInUse(e))
        {
            WarnOnce(e);
        }
    }

    /// <summary>Encrypts a string. The result consists of a nonce, an authentication tag and the encrypted string.</summary>
    /// <remarks>The string can only be decrypted under the same name, so it cannot be copied to another key.</remarks>
    public byte[] Encrypt(string name, string text)
    {
        var plaintext = MemoryMarshal.AsBytes(text.AsSpan());
        var encryptedData = new byte[NonceLength + TagLength + plaintext.Length];
        var nonce = encryptedData.AsSpan(0, NonceLength);
        var tag = encryptedData.AsSpan(NonceLength, TagLength);
        var ciphertext = encryptedData.AsSpan(NonceLength + TagLength);
        RandomNumberGenerator.Fill(nonce);
        using var cipher = new AesGcm(GetEncryptionKey(), TagLength);
        cipher.Encrypt(nonce, plaintext, ciphertext, tag, associatedData: Encoding.UTF8.GetBytes(name));
        return encryptedData;
    }

    /// <summary>
    /// Decrypts a string. Returns null if the string was changed or encrypted with another key, and an <see cref="InaccessibleSecret"/> if
    /// the key cannot be read.
    /// </summary>
    public object? Decrypt(string name, ReadOnlySpan<byte> encryptedData)
    {
        if (encryptedData.Length < NonceLength + TagLength)
        {
            return null;
        }

        var nonce = encryptedData[..NonceLength];
        var tag = encryptedData.Slice(NonceLength, TagLength);
        var ciphertext = encryptedData[(NonceLength + TagLength)..];
        var plaintext = new byte[ciphertext.Length];
        try
        {
            var key = LoadKey();
            if (key != null)
            {
                // Fails if the string was encrypted under another name.
                using var cipher = new AesGcm(key, TagLength);
                cipher.Decrypt(nonce, ciphertext, tag, plaintext, associatedData: Encoding.UTF8.GetBytes(name));
                return new Secret(new string(MemoryMarshal.Cast<byte, char>(plaintext)));
            }
        }
        catch (CryptographicException)
        {
            // Logged below, like a missing key.
        }
        catch (Exception e) when (PreferencesFile.IsDiskError(e))
        {
            WarnOnce(e);
            return new InaccessibleSecret(encryptedData.ToArray());
        }

        EngineConsole.LogWarning($"Cannot decrypt the preference '{name}' with the key of this installation.");
        return null;
    }

    /// <summary>Returns the key for encryption. If the key file cannot be read, returns a temporary key that is never stored.</summary>
    /// <remarks>
    /// Strings that are encrypted with the temporary key are lost after a restart, unless the key file becomes readable and the preferences
    /// are rewritten first. This is accepted, so that all other values can still be saved.
    /// </remarks>
    private byte[] GetEncryptionKey()
    {
        lock (_gate)
        {
            byte[]? storedKey;
            try
            {
                storedKey = LoadKey();
            }
            catch (Exception e) when (PreferencesFile.IsDiskError(e))
            {
                WarnOnce(e);
                return RandomNumberGenerator.GetBytes(KeyLength);
            }

            _key = storedKey ?? CreateKey();
            return _key;
        }
    }

    /// <summary>Reads the key file. Returns null if there is no valid key.</summary>
    private byte[]? LoadKey()
    {
        lock (_gate)
        {
            if (_key == null && Path.Exists(keyPath))
            {
                var key = AtomicFile.ReadBytesWithoutRetry(keyPath);
                _key = key.Length == KeyLength ? key : null;
            }

            return _key;
        }
    }

    private void WarnOnce(Exception reason)
    {
        if (!_hasWarned)
        {
            _hasWarned = true;
            EngineConsole.LogWarning($"Cannot use the key of the encrypted preferences: {reason.Message}");
        }
    }

    private byte[] CreateKey()
    {
        var key = RandomNumberGenerator.GetBytes(KeyLength);
        using var file = PrivateFile.Create(keyPath);
        file.Write(key);
        file.Flush(flushToDisk: true);
        return key;
    }
}
