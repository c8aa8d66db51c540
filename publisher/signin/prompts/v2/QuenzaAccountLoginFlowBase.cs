using Quenza.Core.Util;

namespace Quenza.Authentication.V2;

/// <summary>Asks the player for the e-mail address or name with which he signs in.</summary>
public abstract class QuenzaAccountLoginFlowBase
{
    public abstract void Cancel();

    public abstract void Fail(ErrorInfo<IdentityErrorInfo>? errorInfo);

    /// <summary>A failure leaves the prompt open.</summary>
    public abstract Task<Result<AccountDetails, IdentityErrorInfo>> SubmitIdentifier(string? identifier);
}
