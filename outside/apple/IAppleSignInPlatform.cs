namespace Outside.Apple;

/// <summary>Sign in with Apple as the device offers it. It answers while it is updated.</summary>
public interface IAppleSignInPlatform
{
    /// <summary>Whether the rest may be used.</summary>
    bool IsSupported { get; }

    /// <param name="onRevoked">Called when the player has taken back his sign-in.</param>
    void SetRevokedCallback(Action<string> onRevoked);

    /// <summary>Signs in a player who has done so before, if possible without a question.</summary>
    void QuickLogin(string nonce, string state, Action<AppleCredential> onSuccess, Action<AppleError> onError);

    void Login(AppleLoginOptions options, string nonce, string state, Action<AppleCredential> onSuccess, Action<AppleError> onError);

    void GetCredentialState(string userId, Action<CredentialState> onSuccess, Action<AppleError> onError);

    /// <summary>Delivers what has been answered. Called in each frame.</summary>
    void Update();
}

/// <summary>What is asked of the player.</summary>
[Flags]
public enum AppleLoginOptions
{
    None = 0,
    IncludeFullName = 1,
    IncludeEmail = 2,
}

/// <summary>Whether Apple still knows a player who has signed in.</summary>
public enum CredentialState
{
    Revoked = 0,
    Authorized = 1,
    NotFound = 2,
    Transferred = 3,
}
