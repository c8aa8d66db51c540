namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Connects the player to the social network and their friends there. Must be called on the main thread.</summary>
public interface IFacebook
{
    /// <summary>Raised when the player has signed in, or is still signed in from an earlier run.</summary>
    event EventHandler<FacebookLoginEventArgs>? OnLoggedIn;

    event EventHandler<FacebookLoginErrorEventArgs>? OnLoginFailed;

    /// <summary>Raised when the player's profile has been loaded, so that <see cref="GetMe"/> returns it.</summary>
    event EventHandler? OnSelfLoad;

    event EventHandler<FacebookErrorEventArgs>? OnSelfLoadFailed;

    /// <summary>Raised when the player's friends have been loaded, so that <see cref="GetFriends"/> returns them.</summary>
    event EventHandler? OnFriendsLoad;

    event EventHandler<FacebookErrorEventArgs>? OnFriendsLoadFailed;

    event EventHandler? OnLoggedOut;

    event EventHandler? OnScoreUpdate;

    event EventHandler? OnInitComplete;

    /// <summary>Initialises the connection to the social network. A player who was signed in before is signed in again.</summary>
    void Initialize();

    /// <summary>
    /// Lets the player sign in. If the social network has not been initialised yet, only initialises it and calls neither callback.
    /// </summary>
    void Login(Action? success, Action<LoginFailureReason>? failure);

    void Login();

    void Logout(Action? success, Action? failure);

    void Logout();

    bool IsLoggedIn();

    /// <summary>Returns whether the player uses the limited login, which does not track them.</summary>
    bool IsLimitedLoginActive();

    /// <summary>Returns whether the player has signed in, in this run or an earlier one, and has not signed out since.</summary>
    bool IsBound();

    /// <summary>Returns the player's profile, or null if it has not been loaded yet. The profile stays available after a logout.</summary>
    FBUser? GetMe();

    FBUser? GetFriend(string facebookUserId);

    /// <summary>Returns the player's friends, or null if they have not been loaded yet.</summary>
    FBUser[]? GetFriends();

    /// <summary>Notifies listeners of <see cref="OnScoreUpdate"/> that the player's score has changed.</summary>
    void UpdateFBScore();

    string? GetCurrentAccessToken();

    IFacebookToken? GetCurrentToken();

    string? GetUserId();

    /// <summary>Reloads the player's profile and friends.</summary>
    void RefreshFriends();

    /// <summary>Lets the player send an app request with a message to friends on the social network.</summary>
    /// <param name="payload">Additional data for the recipients, which is sent as JSON.</param>
    /// <param name="onComplete">Called with the user IDs of the recipients.</param>
    void SendAppRequest(
        string message,
        string[]? friendIds,
        object? payload,
        object[]? filters,
        string[]? excludeIds,
        Action<string[]>? onComplete,
        Action? onFail);
}
