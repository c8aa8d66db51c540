using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Backend;

/// <summary>Creates and verifies signed tokens in the JWT format.</summary>
/// <remarks>
/// Each backend and each purpose has its own key, so tokens from other backends or for other purposes are rejected.
/// </remarks>
internal sealed class TokenSigner(BackendState state, string purpose)
{
    private const int KeyLength = 32;
    private static readonly string EncodedHeader = Base64Url.EncodeToString("""{"alg":"HS256","typ":"JWT"}"""u8);

    private readonly Records<byte[]> _keys = state.Records<byte[]>("keys");

    public string CreateToken<T>(T claims)
    {
        var unsignedToken = $"{EncodedHeader}.{Encode(claims)}";
        return $"{unsignedToken}.{Sign(unsignedToken)}";
    }

    /// <summary>Returns the claims of a token, or null if it is malformed or its signature is wrong.</summary>
    public T? ReadToken<T>(string? token)
        where T : class
    {
        if (token?.Split('.') is not [var header, var encodedClaims, var signature])
        {
            return null;
        }

        var expectedSignature = Sign($"{header}.{encodedClaims}");
        var isSigned = CryptographicOperations.FixedTimeEquals(
            Encoding.UTF8.GetBytes(signature), Encoding.UTF8.GetBytes(expectedSignature));
        return isSigned ? JsonSerializer.Deserialize<T>(Base64Url.DecodeFromChars(encodedClaims)) : null;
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

    private string Sign(string text) => Base64Url.EncodeToString(HMACSHA256.HashData(GetOrCreateKey(), Encoding.UTF8.GetBytes(text)));

    private byte[] GetOrCreateKey() => _keys.GetOrAdd(purpose, static () => RandomNumberGenerator.GetBytes(KeyLength));
}
