namespace Quenza.Authentication.Facebook;

/// <summary>Facebook as signing in needs it. A host may put its own around the one that it finds.</summary>
public abstract class FacebookWrapperBase
{
    public abstract bool IsInitialized { get; }

    public abstract bool IsLoggedIn { get; }

    public abstract FacebookAccessToken? CurrentAccessToken { get; }

    public abstract FacebookAuthenticationToken? CurrentAuthenticationToken { get; }

    /// <summary>Ends when Facebook can be used, and fails when it cannot.</summary>
    public abstract Task Init(string? appId, string? clientToken);

    /// <summary>Asks the player only when he is not signed in already.</summary>
    public abstract Task<FacebookLoginResult> Login(IEnumerable<string>? permissions);

    /// <summary>Asks the player in any case.</summary>
    public virtual Task<FacebookLoginResult> RefreshLogin(IEnumerable<string>? permissions) =>
        Task.FromResult(new FacebookLoginResult(null, "Not Implemented", null, "", true));

    /// <summary>May take effect a little later.</summary>
    public abstract void Logout();
}
