using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2;

/// <summary>Asks the player for a code that was e-mailed to him.</summary>
public abstract class QuenzaAccountAuthCodeFlowBase
{
    /// <summary>The e-mail address.</summary>
    public abstract string Identifier { get; }

    /// <summary>Whether the player may go on without.</summary>
    public abstract bool VerificationOptional { get; }

    public abstract AuthContext AuthContext { get; }

    public abstract AuthenticationMethod AuthMethod { get; }

    public abstract void Cancel();

    /// <summary>A failure leaves the prompt open.</summary>
    public abstract Task<Result<IdentityErrorInfo>> SubmitCode(string? code);

    public abstract Task<Result<IdentityErrorInfo>> ResendCode();
}
