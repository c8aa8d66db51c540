using Quenza.Core.Util;

namespace Quenza.Authentication;

/// <summary>Asks the player for the e-mail address or name with which he signs in, with the older error types.</summary>
public abstract class QuenzaAccountLoginFlowBase
{
    public abstract void Cancel();

    public abstract void Fail(ErrorInfo<Either<AttachConflict, LoginErrorInfo>>? errorInfo);

    /// <summary>A failure leaves the prompt open.</summary>
    public abstract Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> SubmitIdentifier(string? identifier);
}
