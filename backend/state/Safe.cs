using System.Security.Cryptography;
using System.Text;

namespace Backend;

/// <summary>Encrypts what is not to be read in the file that keeps a world's memory.</summary>
internal sealed class Safe(World world)
{
    private readonly Records<byte[]> _keys = world.Records<byte[]>("keys");

    public string Lock(string text)
    {
        if (_keys.Find("safe") is not { } key)
        {
            _keys.Set("safe", key = RandomNumberGenerator.GetBytes(32));
        }

        using var aes = Aes.Create();
        aes.Key = key;
        return Convert.ToBase64String([.. aes.IV, .. aes.EncryptCbc(Encoding.UTF8.GetBytes(text), aes.IV)]);
    }
}
