using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Backend;

/// <summary>
/// Creates and verifies signed tokens with three parts. Each backend and each purpose has its own key, so tokens from other backends or for
/// other purposes are rejected.
/// </summary>
internal sealed class SignedClaims(BackendState state, string purpose)
{
    private static readonly string EncodedHeader = Base64Url.EncodeToString("""{"alg":"HS256","typ":"JWT"}"""u8);

    private readonly Records<byte[]> _keys = state.Records<byte[]>("keys");

    public string CreateToken<T>(T claims)
    {
        var text = $"{EncodedHeader}.{Encode(claims)}";
        return $"{text}.{Sign(text)}";
    }

    /// <summary>Returns the claims of a token, or null if it is malformed or its signature is wrong.</summary>
    public T? ReadToken<T>(string? token)
        where T : class
    {
        if (token?.Split('.') is not [var header, var claims, var signature])
        {
            return null;
        }

        var expectedSignature = Sign($"{header}.{claims}");
        var isValid = CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(signature), Encoding.UTF8.GetBytes(expectedSignature));
        return isValid ? JsonSerializer.Deserialize<T>(Base64Url.DecodeFromChars(claims)) : null;
    }

    /// <summary>
    /// Encodes claims as Base64. Appends spaces to the JSON so that no padding is needed, because some clients require padding and others
    /// reject it.
    /// </summary>
    private static string Encode<T>(T claims)
    {
        var json = JsonSerializer.Serialize(claims);
        return Base64Url.EncodeToString(Encoding.ASCII.GetBytes(json.PadRight((json.Length + 2) / 3 * 3)));
    }

    private string Sign(string text) => Base64Url.EncodeToString(HMACSHA256.HashData(GetKey(), Encoding.UTF8.GetBytes(text)));

    private byte[] GetKey()
    {
        if (_keys.Find(purpose) is { } existing)
        {
            return existing;
        }

        var key = RandomNumberGenerator.GetBytes(32);
        _keys.Set(purpose, key);
        return key;
    }
}
