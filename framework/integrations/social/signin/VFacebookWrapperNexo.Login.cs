using Nexo;
using Quenza.Authentication.Facebook;
using Quenza.Core.QLogger;

namespace Vrelworks.Framework.Services.Facebook;

/// <content>Runs a login and reports its result.</content>
public partial class VFacebookWrapperNexo
{
    private async Task RunLogin(IEnumerable<string>? permissions, TaskCompletionSource<FacebookLoginResult> completion)
    {
        FacebookLoginResult result;
        try
        {
            result = await _inner.Login(permissions);
        }
        catch (Exception e)
        {
            Log<VFacebookWrapperNexo>.Error(e, "The Facebook login failed with an exception.");
            result = new FacebookLoginResult(accessToken: null, e.Message, resultDictionary: null, rawResult: null, cancelled: false);
        }

        LoginInfo = result;
        if (result.AccessToken != null)
        {
            RemoveOtherUser(result.AccessToken.UserId);
            Log<VFacebookWrapperNexo>.Debug("Login success. Requesting /me profile from Facebook.");
            FacebookSdk.CallApi(HttpMethod.Get, "/me", form: null, response =>
            {
                UpdateCurrentUser(response.Raw);
                CompleteLogin(completion, result, response.Error);
            });
        }
        else if (result.AuthenticationToken != null)
        {
            Log<VFacebookWrapperNexo>.Debug("Login success. Building profile via Authentication token due to limited login.");
            if (FacebookSdk.CurrentProfile is { } profile)
            {
                CurrentUser = FBUser.FromProfile(profile);
            }

            // This method is not awaited, so exceptions in listeners must be logged here.
            SafeInvoker.Run(() => CompleteLogin(completion, result, error: null));
        }
        else
        {
            SafeInvoker.Run(() => FailLogin(completion, result));
        }
    }

    /// <summary>
    /// Removes the profile and the stored ID if they belong to another user than the given one, because the request for the new profile may
    /// fail.
    /// </summary>
    private void RemoveOtherUser(string? userId)
    {
        if (CurrentUser?.Id != userId)
        {
            CurrentUser = null;
        }

        if (GetPersistentUserId() != userId)
        {
            _persistencyService?.SetString(FacebookServiceConsts.UserIdKey, null, flush: true);
        }
    }

    /// <summary>Updates the current user from a response. If the response is invalid, the current user remains unchanged.</summary>
    private void UpdateCurrentUser(string? json)
    {
        var user = GraphRequests.ReadRecord<GraphPerson, FBUser>(
            json ?? "", static (person, rawData) => new FBUser { Id = person.Id, Name = person.Name, RawData = rawData });
        if (user == null)
        {
            Log<VFacebookWrapperNexo>.Error("An error occurred while deserializing Facebook /me graph API: The response is not a valid user.");
            return;
        }

        CurrentUser = user;
    }

    private void CompleteLogin(TaskCompletionSource<FacebookLoginResult> completion, FacebookLoginResult result, string? error)
    {
        completion.SetResult(result);
        if (CurrentUser != null)
        {
            Log<VFacebookWrapperNexo>.Debug("{0} {1} {2}", CurrentUser.Id, CurrentUser.Name, CurrentUser.RawData);
            _persistencyService?.SetString(FacebookServiceConsts.UserIdKey, CurrentUser.Id, flush: true);
        }

        _persistencyService?.SetBool(FacebookServiceConsts.BoundKey, true, flush: true);
        OnLoggedIn?.Invoke(this, new FacebookLoginEventArgs(currentToken: null));
        if (CurrentUser != null)
        {
            OnSelfLoad?.Invoke(this, EventArgs.Empty);
        }
        else
        {
            OnSelfLoadFailed?.Invoke(this, new FacebookErrorEventArgs(error));
        }
    }

    private void FailLogin(TaskCompletionSource<FacebookLoginResult> completion, FacebookLoginResult result)
    {
        Log<VFacebookWrapperNexo>.Debug("Login failed: " + result.Error);
        _persistencyService?.SetBool(FacebookServiceConsts.BoundKey, false, flush: true);
        completion.SetResult(result);
        OnLoginFailed?.Invoke(this, new FacebookLoginErrorEventArgs(LoginFailureReason.RequestError, result.Error));
        OnSelfLoadFailed?.Invoke(this, new FacebookErrorEventArgs(result.Error));
    }
}
