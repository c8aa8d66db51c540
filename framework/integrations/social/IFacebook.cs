namespace Vrelworks.Framework.Services.Facebook;

/// <summary>The social network of the player's friends. Main thread only.</summary>
public interface IFacebook
{
    /// <summary>Raised when the player has signed in, now or in an earlier run.</summary>
    event EventHandler<FacebookLoginEventArgs>? OnLoggedIn;

    event EventHandler<FacebookLoginErrorEventArgs>? OnLoginFailed;

    /// <summary>Raised when <see cref="GetMe"/> is new.</summary>
    event EventHandler? OnSelfLoad;

    event EventHandler<FacebookErrorEventArgs>? OnSelfLoadFailed;

    /// <summary>Raised when <see cref="GetFriends"/> is new.</summary>
    event EventHandler? OnFriendsLoad;

    event EventHandler<FacebookErrorEventArgs>? OnFriendsLoadFailed;

    event EventHandler? OnLoggedOut;

    event EventHandler? OnScoreUpdate;

    event EventHandler? OnInitComplete;

    /// <summary>Makes the network ready. Whoever was signed in before is signed in again.</summary>
    void Initialize();

    /// <summary>Lets the player sign in. Before the network is ready the wish is dropped, and neither callback runs.</summary>
    void Login(Action? success, Action<LoginFailureReason>? failure);

    void Login();

    void Logout(Action? success, Action? failure);

    void Logout();

    bool IsLoggedIn();

    /// <summary>Whether the player signs in without being followed.</summary>
    bool IsLimitedLoginActive();

    /// <summary>Whether the player has signed in and not out since, in whatever run.</summary>
    bool IsBound();

    /// <summary>The player himself, once he is loaded; kept after a logout.</summary>
    FBUser? GetMe();

    FBUser? GetFriend(string facebookUserId);

    /// <summary>None until they are loaded.</summary>
    FBUser[]? GetFriends();

    /// <summary>Tells everybody that a score has changed.</summary>
    void UpdateFBScore();

    string? GetCurrentAccessToken();

    IFacebookToken? GetCurrentToken();

    string? GetUserId();

    /// <summary>Loads the player and his friends anew.</summary>
    void RefreshFriends();

    /// <summary>Lets the player send a request to friends.</summary>
    /// <param name="payload">Sent along as JSON.</param>
    /// <param name="onComplete">Gets the ids of those who got it.</param>
    void SendAppRequest(
        string message,
        string[]? friendIds,
        object? payload,
        object[]? filters,
        string[]? excludeIds,
        Action<string[]>? onComplete,
        Action? onFail);
}
