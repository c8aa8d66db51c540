namespace Outside.Apple;

/// <summary>The device's "Sign in with Apple" feature. Results are delivered by <see cref="Update"/>.</summary>
public interface IAppleSignInPlatform
{
    /// <summary>Whether the device supports "Sign in with Apple". If not, the other members must not be used.</summary>
    bool IsSupported { get; }

    /// <param name="onRevoked">Called when the player has revoked their sign-in.</param>
    void SetRevokedCallback(Action<string> onRevoked);

    /// <summary>Signs in a player who has signed in before, if possible without displaying anything.</summary>
    void QuickLogin(string nonce, string state, Action<AppleCredential> onSuccess, Action<AppleError> onError);

    void Login(AppleLoginOptions options, string nonce, string state, Action<AppleCredential> onSuccess, Action<AppleError> onError);

    void GetCredentialState(string userId, Action<CredentialState> onSuccess, Action<AppleError> onError);

    /// <summary>Calls the callbacks of completed requests. Must be called in every frame.</summary>
    void Update();
}

/// <summary>The information that the player is asked to share.</summary>
[Flags]
public enum AppleLoginOptions
{
    None = 0,
    IncludeFullName = 1,
    IncludeEmail = 2,
}

/// <summary>Describes whether a player's earlier sign-in is still valid.</summary>
public enum CredentialState
{
    Revoked = 0,
    Authorized = 1,
    NotFound = 2,
    Transferred = 3,
}
