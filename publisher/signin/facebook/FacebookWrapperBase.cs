namespace Quenza.Authentication.Facebook;

/// <summary>The interface to the Facebook SDK. Applications can replace or wrap the implementation.</summary>
public abstract class FacebookWrapperBase
{
    public abstract bool IsInitialized { get; }

    public abstract bool IsLoggedIn { get; }

    public abstract FacebookAccessToken? CurrentAccessToken { get; }

    public abstract FacebookAuthenticationToken? CurrentAuthenticationToken { get; }

    /// <summary>Initialises Facebook. The task fails if Facebook is unavailable.</summary>
    public abstract Task Init(string? appId, string? clientToken);

    /// <summary>Signs in the player. Shows the sign-in page only if they are not signed in yet.</summary>
    public abstract Task<FacebookLoginResult> Login(IEnumerable<string>? permissions);

    /// <summary>Signs in the player. Always shows the sign-in page.</summary>
    public virtual Task<FacebookLoginResult> RefreshLogin(IEnumerable<string>? permissions) =>
        Task.FromResult(new FacebookLoginResult(null, "Not Implemented", null, "", true));

    /// <summary>Signs out the player. <see cref="IsLoggedIn"/> may change after a delay.</summary>
    public abstract void Logout();
}
