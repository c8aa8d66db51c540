namespace Publisher.Tests.SignIn;

/// <summary>The operations that are tested with failing and interrupted requests.</summary>
public enum SignInOperation
{
    FirstStart,
    FirstStartWithNetworkLogin,
    FirstStartWithCaptcha,
    Restart,
    RestartWithSecurityChallenge,
    RecoverWithInstallCredentials,
    LogInWithNetwork,
    LogInWithEmail,
    AttachNetworkLogin,

    /// <summary>Attaches a network login that belongs to another account, and switches to that account.</summary>
    SwitchToNetworkAccount,
    DetachNetworkLogin,
    AttachEmail,

    /// <summary>Attaches an e-mail address that belongs to another account, and switches to that account.</summary>
    SwitchToEmailAccount,
    VerifyEmail,
    ChangeEmail,
    AttributeNewEmail,
    AttributeExistingEmail,
    FetchAccountDetails,
    SignOutOtherDevices,
}
