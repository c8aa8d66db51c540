using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Backend;

/// <summary>Writes claims as a signed text of three parts. Each world and each use has its own key, so that all other tokens are foreign.</summary>
internal sealed class SignedClaims(BackendState world, string use)
{
    private static readonly string Head = Base64Url.EncodeToString("""{"alg":"HS256","typ":"JWT"}"""u8);

    private readonly Records<byte[]> _keys = world.Records<byte[]>("keys");

    public string Write<T>(T claims)
    {
        var text = $"{Head}.{Encode(claims)}";
        return $"{text}.{Sign(text)}";
    }

    /// <summary>What was signed here, or null when it was not.</summary>
    public T? Read<T>(string head, string claims, string signature)
        where T : class =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(signature), Encoding.UTF8.GetBytes(Sign($"{head}.{claims}")))
            ? JsonSerializer.Deserialize<T>(Base64Url.DecodeFromChars(claims))
            : null;

    /// <summary>Blanks at the end spare the padding, on which some readers insist.</summary>
    private static string Encode<T>(T claims)
    {
        var json = JsonSerializer.Serialize(claims);
        return Base64Url.EncodeToString(Encoding.ASCII.GetBytes(json.PadRight((json.Length + 2) / 3 * 3)));
    }

    private string Sign(string text) => Base64Url.EncodeToString(HMACSHA256.HashData(Key(), Encoding.UTF8.GetBytes(text)));

    private byte[] Key()
    {
        if (_keys.Find(use) is not { } key)
        {
            _keys.Set(use, key = RandomNumberGenerator.GetBytes(32));
        }

        return key;
    }
}
