using Nexo;
using Quenza.Authentication.Facebook;
using Quenza.Core.QLogger;

namespace Vrelworks.Framework.Services.Facebook;

/// <content>Runs a login and reports its result.</content>
public partial class VFacebookWrapperNexo
{
    private async Task RunLogin(IEnumerable<string>? permissions, TaskCompletionSource<FacebookLoginResult> end)
    {
        FacebookLoginResult result;
        try
        {
            result = await _inner.Login(permissions);
        }
        catch (Exception e)
        {
            Log<VFacebookWrapperNexo>.Error(e, "Facebook login has failed.");
            result = new FacebookLoginResult(null, e.Message, null, null, false);
        }

        LoginInfo = result;
        if (result.AccessToken != null)
        {
            Log<VFacebookWrapperNexo>.Debug("Login success. Requesting /me profile from Facebook.");
            Network.Ask(HttpMethod.Get, "/me", null, answer =>
            {
                UpdateCurrentUser(answer.Raw);
                CompleteLogin(end, result, answer.Error);
            });
        }
        else if (result.AuthenticationToken != null)
        {
            Log<VFacebookWrapperNexo>.Debug("Login success. Building profile via Authentication token due to limited login.");
            CurrentUser = Network.CurrentProfile is { } profile ? FBUser.FromProfile(profile) : CurrentUser;
            Guard.Run(() => CompleteLogin(end, result, null));
        }
        else
        {
            Guard.Run(() => FailLogin(end, result));
        }
    }

    /// <summary>Updates the current user from a response. If the response is invalid, the previous user is kept.</summary>
    private void UpdateCurrentUser(string? raw)
    {
        if (GraphRequests.ReadRecord<GraphPerson, FBUser>(raw ?? "", static (person, raw) => new FBUser { Id = person.Id, Name = person.Name, RawData = raw }) is { } user)
        {
            CurrentUser = user;
        }
        else
        {
            Log<VFacebookWrapperNexo>.Error("An error occurred while deserializing Facebook /me graph API: it is no record of a person.");
        }
    }

    private void CompleteLogin(TaskCompletionSource<FacebookLoginResult> end, FacebookLoginResult result, string? error)
    {
        end.SetResult(result);
        if (CurrentUser != null)
        {
            Log<VFacebookWrapperNexo>.Debug("{0} {1} {2}", CurrentUser.Id, CurrentUser.Name, CurrentUser.RawData);
            _persistencyService?.SetString(FacebookServiceConsts.UserIdKey, CurrentUser.Id, true);
        }

        _persistencyService?.SetBool(FacebookServiceConsts.BoundKey, true, true);
        OnLoggedIn?.Invoke(this, new FacebookLoginEventArgs(null));
        if (CurrentUser != null)
        {
            OnSelfLoad?.Invoke(this, EventArgs.Empty);
        }
        else
        {
            OnSelfLoadFailed?.Invoke(this, new FacebookErrorEventArgs(error));
        }
    }

    private void FailLogin(TaskCompletionSource<FacebookLoginResult> end, FacebookLoginResult result)
    {
        Log<VFacebookWrapperNexo>.Debug("Login failed: " + result.Error);
        _persistencyService?.SetBool(FacebookServiceConsts.BoundKey, false, true);
        end.SetResult(result);
        OnLoginFailed?.Invoke(this, new FacebookLoginErrorEventArgs(LoginFailureReason.RequestError, result.Error));
        OnSelfLoadFailed?.Invoke(this, new FacebookErrorEventArgs(result.Error));
    }
}
