using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Dodarido.Dedididaza;

/// <summary>Gives a player a pin with which he is known on the privacy portal.</summary>
public abstract class ComplianceServiceBase
{
    /// <param name="appAuthPlayerId">Only for requests in the application's name; a player is known by his session.</param>
    public abstract Task<Result<PlayerGeneratePinResponse, ComplianceErrorData>> PlayerGeneratePin(Pid? appAuthPlayerId = null);
}

/// <summary>Keeps a player's pin as long as it is good for.</summary>
public abstract class CompliancePinCacheBase
{
    /// <inheritdoc cref="ComplianceServiceBase.PlayerGeneratePin"/>
    public abstract Task<Result<string, ComplianceErrorData>> Get(Pid? appAuthPlayerId = null);
}
