namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;

/// <summary>The registered claims of a JSON Web Token. Times are in Unix seconds.</summary>
public class JwtPayload
{
    public string? sub { get; set; }

    public string? iss { get; set; }

    public string[]? aud { get; set; }

    public long iat { get; set; }

    public long exp { get; set; }
}
