using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>Lets a player show that he is himself, with the older error type.</summary>
public interface ISecurityChallengeResolver
{
    Task<Result<SecurityLoginCredentials, LoginErrorInfo>> ResolveSecurityChallenge(
        SecurityChallengeInfo? securityChallengeInfo, LoginCredentials? loginCredentials);
}
