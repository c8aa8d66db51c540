/*
 * Defines two player tokens that differ in where their lifetime comes from and in the
 * authorization header. VJwtToken keeps the header value of the base class, while QJwtToken builds
 * its own. Both hand the token string and its creation time to the base class.
 */
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Jwt;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The studio's authentication token for the player.</summary>
public class VJwtToken : JwtTokenAbstract
{
    public VJwtToken()
    {
    }

    public VJwtToken(string tokenString, VDateTime createdAt)
        : base(tokenString, createdAt)
    {
    }

    /// <summary>
    /// Currently 86,400 seconds, which is 24 hours.
    /// </summary>
    public override float LifeTimeInSeconds => VQH4CommonConsts.VApi.JwtTokenExpireInSeconds;
}

/// <summary>The publisher's authentication token for the player.</summary>
public class QJwtToken : JwtTokenAbstract
{
    public const string Prefix = "JWT.";

    public QJwtToken()
    {
    }

    public QJwtToken(string tokenString, VDateTime createdAt)
        : base(tokenString, createdAt)
    {
    }

    public override float LifeTimeInSeconds => VQH4CommonConsts.QApi.JwtTokenExpireInSeconds;

    /// <summary>
    /// The token string "abc" gives "JWT.abc", with no space after the prefix.
    /// </summary>
    public override string GetAuthorizationHeaderValue() => Prefix + TokenString;
}
