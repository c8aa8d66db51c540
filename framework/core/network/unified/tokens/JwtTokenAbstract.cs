using Newtonsoft.Json;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;

/// <summary>A bearer token with the time at which it was received. This time, not the token's claims, determines when it expires.</summary>
public abstract class JwtTokenAbstract : SerializableBaseObject
{
    /// <summary>How far in the future a token's creation time may be, in seconds. A token with a later time counts as expired.</summary>
    /// <remarks>Such a time was stored while the device's clock was wrong.</remarks>
    private const float MaxClockErrorInSeconds = 300;

    protected JwtTokenAbstract()
    {
    }

    protected JwtTokenAbstract(string tokenString, VDateTime createdAt)
    {
        TokenString = tokenString;
        CreatedAt = createdAt;
    }

    [JsonProperty("tokenString")]
    public string? TokenString { get; protected set; }

    [JsonProperty("createdAt")]
    public VDateTime CreatedAt { get; protected set; } = new();

    [JsonIgnore]
    public abstract float LifeTimeInSeconds { get; }

    [JsonIgnore]
    public virtual bool IsExpired => WillExpireWithin(0);

    private double Age => VDateTime.UtcNow.Subtract(CreatedAt).TotalSeconds;

    public virtual string GetAuthorizationHeaderValue() => $"Bearer {TokenString}";

    public virtual bool WillExpireWithin(float inSeconds) =>
        Age + inSeconds > LifeTimeInSeconds || Age < -MaxClockErrorInSeconds;
}
