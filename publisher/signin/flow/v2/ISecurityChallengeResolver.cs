using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2;

/// <summary>Lets a player show that he is himself.</summary>
public interface ISecurityChallengeResolver
{
    Task<Result<SecurityLoginCredentials, IdentityErrorInfo>> ResolveSecurityChallenge(
        SecurityChallengeInfo? securityChallengeInfo, LoginCredentials? loginCredentials);
}
