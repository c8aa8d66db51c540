using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Dodarido.Dedididaza;

/// <summary>Creates PINs that players use to sign in to the privacy portal.</summary>
public abstract class ComplianceServiceBase
{
    /// <param name="appAuthPlayerId">The player if the application is authenticated. Must be null if a player is signed in.</param>
    public abstract Task<Result<PlayerGeneratePinResponse, ComplianceErrorData>> PlayerGeneratePin(Pid? appAuthPlayerId = null);
}

/// <summary>Caches a player's PIN for as long as it is valid.</summary>
public abstract class CompliancePinCacheBase
{
    /// <inheritdoc cref="ComplianceServiceBase.PlayerGeneratePin"/>
    public abstract Task<Result<string, ComplianceErrorData>> Get(Pid? appAuthPlayerId = null);
}
