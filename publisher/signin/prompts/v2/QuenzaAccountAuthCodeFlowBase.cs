using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.V2;

/// <summary>Prompts for a code sent to the player by e-mail.</summary>
public abstract class QuenzaAccountAuthCodeFlowBase
{
    /// <summary>The e-mail address that the code was sent to.</summary>
    public abstract string Identifier { get; }

    /// <summary>Whether the player may skip entering the code.</summary>
    public abstract bool VerificationOptional { get; }

    public abstract AuthContext AuthContext { get; }

    public abstract AuthenticationMethod AuthMethod { get; }

    public abstract void Cancel();

    /// <summary>Submits a code. The prompt stays open if the code is rejected.</summary>
    public abstract Task<Result<IdentityErrorInfo>> SubmitCode(string? code);

    public abstract Task<Result<IdentityErrorInfo>> ResendCode();
}
