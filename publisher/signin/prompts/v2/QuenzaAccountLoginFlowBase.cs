using Quenza.Core.Util;

namespace Quenza.Authentication.V2;

/// <summary>Prompts for the e-mail address or user name that the player uses to sign in.</summary>
public abstract class QuenzaAccountLoginFlowBase
{
    public abstract void Cancel();

    public abstract void Fail(ErrorInfo<IdentityErrorInfo>? errorInfo);

    /// <summary>Submits an e-mail address or user name. The prompt stays open if the input is rejected.</summary>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> SubmitIdentifier(string? identifier);
}
