using Quenza.Core.Util;

namespace Quenza.Authentication;

/// <summary>Prompts for the e-mail address or user name that the player uses to sign in. Part of the legacy API.</summary>
public abstract class QuenzaAccountLoginFlowBase
{
    public abstract void Cancel();

    public abstract void Fail(ErrorInfo<Either<AttachConflict, LoginErrorInfo>>? errorInfo);

    /// <summary>Submits an e-mail address or user name. The prompt stays open if the input is rejected.</summary>
    public abstract Task<Result<AccountDetails, Either<AttachConflict, LoginErrorInfo>>> SubmitIdentifier(string? identifier);
}
