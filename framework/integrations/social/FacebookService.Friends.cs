/*
 * Loads the player's profile and then their friends, and sends requests to friends.
 * LoadSelfAndFriends runs after a login or through RefreshFriends, and continues with LoadFriends
 * only once the profile has arrived and the friends permission is present. The results are kept in
 * fields shared with the login code, and events announce them. Both loads remember the user ID at
 * the start, because another user may sign in before the response arrives.
 */
using Nexo;
using Outside.Social;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Facebook;

/// <content>Loads the player's profile and friends, and sends requests to friends.</content>
public partial class FacebookService
{
    public void RefreshFriends()
    {
        if (!IsLoggedIn())
        {
            logger.Warn("RefreshFriends() cannot be call before Login().");
            return;
        }

        if (!HasPermissions(FacebookServiceConsts.PublicProfilePermission))
        {
            logger.Error(
                "To get self information, Login() method must be initialized with '{0}' permission.", FacebookServiceConsts.PublicProfilePermission);
            return;
        }

        LoadSelfAndFriends();
    }

    public void SendAppRequest(
        string message,
        string[]? friendIds,
        object? payload,
        object[]? filters,
        string[]? excludeIds,
        Action<string[]>? onComplete,
        Action? onFail)
    {
        // Here onFail is called directly, so its exceptions reach the caller, unlike those of the
        // callbacks below.
        if (SunsetActivation.IsPhase2)
        {
            onFail?.Invoke();
            return;
        }

        // Without a payload the request gets null, not the JSON text "null".
        var payloadJson = payload == null ? null : RecordJson.Write(payload);
        var request = new SocialRequest(message, friendIds, filters, excludeIds, MaximumRecipients: null, payloadJson);
        FacebookSdk.SendRequest(request, result =>
        {
            // Success needs all three: not cancelled, at least one recipient and no error. If the
            // player confirms without choosing anyone, onFail is called.
            if (result is { IsCancelled: false, To: { Count: > 0 } recipients } && string.IsNullOrEmpty(result.Error))
            {
                RunAndLogErrors("AppRequest completed but callback got exception: {0}", () => onComplete?.Invoke([.. recipients]));
            }
            else
            {
                RunAndLogErrors("AppRequest failed and callback also got exception: {0}", () => onFail?.Invoke());
            }
        });
    }

    private void RunAndLogErrors(string errorMessage, Action callback)
    {
        try
        {
            callback();
        }
        catch (Exception e)
        {
            // Stops here, so that an exception in the game's callback does not reach the SDK that
            // delivered the result.
            logger.Debug(errorMessage, e.Message);
        }
    }

    private void LoadSelfAndFriends()
    {
        var userId = GetUserId();
        _ = new GetMe(
            IsLimitedLoginActive(),
            self =>
            {
                // Without this check, the previous user's profile would be stored for the new one.
                // If nobody is signed in any more and the ID is null, the result is still
                // accepted.
                if (HasOtherUserSignedIn(userId))
                {
                    return;
                }

                // Stored before the event is raised, so handlers can already read the new profile.
                _self = self;
                OnSelfLoad?.Invoke(this, EventArgs.Empty);
                if (HasPermissions(FacebookServiceConsts.UserFriendsPermission))
                {
                    LoadFriends();
                }
            },
            error =>
            {
                logger.Warn("An error occurred while loading FB 'me' info: {0}", error);
                // The friends are not requested in this case, since that step follows a loaded
                // profile.
                OnSelfLoadFailed?.Invoke(this, new FacebookErrorEventArgs(error));
            },
            _loadsDetailedProfile);
    }

    private void LoadFriends()
    {
        var userId = GetUserId();
        _ = new GetFriends(
            IsLimitedLoginActive(),
            friends =>
            {
                if (HasOtherUserSignedIn(userId))
                {
                    return;
                }

                _friends = friends;
                OnFriendsLoad?.Invoke(this, EventArgs.Empty);
            },
            error =>
            {
                logger.Warn("An error occurred while fetching user friends info: {0}", error);
                OnFriendsLoadFailed?.Invoke(this, new FacebookErrorEventArgs(error));
            });
    }

    /// <summary>Returns whether another user has signed in since a request was sent on behalf of the given user.</summary>
    private bool HasOtherUserSignedIn(string? userId) => GetUserId() is { } currentUserId && currentUserId != userId;
}
