/*
 * Forwards player identity and custom parameters to the current ad engine, and keeps the Facebook
 * part in step with the login state. StartFacebookTargeting waits for the Facebook service, sends
 * the player if already logged in, then follows login and logout events. StopFacebookTargeting
 * detaches those handlers, and Dispose calls it before setting _disposed.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Facebook;

namespace Vrelworks.Framework.Services.Advertising;

/// <content>Passes the player's account IDs and tokens to the ad engine for targeting.</content>
internal sealed partial class QADEInternal
{
    /// <summary>
    /// True only while both handlers are attached, so a repeated start adds no second pair and a
    /// repeated stop returns early.
    /// </summary>
    private bool _subscribedToFacebook;

    /// <summary>
    /// With no engine, or in sunset phase 2, the call is dropped and nothing is stored for later.
    /// The other setters behave alike.
    /// </summary>
    public void SetUserAuthInfo(string? SNId, string? SNQidId, string? SNAuthToken) =>
        ActiveAdEngine?.SetUserAuthInfo(SNId, SNQidId, SNAuthToken);

    public void SetAppNetworkUserId(string? appNetworkUserId) => ActiveAdEngine?.SetAppNetworkUserId(appNetworkUserId);

    public void SetFacebookInfo(string? facebookId, string? tokenString) => ActiveAdEngine?.SetUserFacebook(facebookId, tokenString);

    public void SetJvqInfo(string? jvqId, string? tokenString) => ActiveAdEngine?.SetUserKbx(jvqId, tokenString);

    public void SetQLiveInfo(string? qLiveId, string? tokenString) => ActiveAdEngine?.SetUserQLive(qLiveId, tokenString);

    public void AddCustomTargetingParameter(string key, string? value) => ActiveAdEngine?.AddCustomTargetingParameter(key, value);

    public void RemoveCustomTargetingParameter(string key) => ActiveAdEngine?.RemoveCustomTargetingParameter(key);

    public void RemoveAllCustomTargetingParameters() => ActiveAdEngine?.RemoveAllCustomTargetingParameters();

    private void StartFacebookTargeting()
    {
        _logger.Debug("Subscribing to FacebookService for Advertising Targeting");
        ServiceLocator.Instance.GetServiceAsync<IFacebookService>(facebook =>
        {
            // The service may arrive after Dispose, and subscribing then would leave handlers
            // attached to a disposed object.
            if (_disposed || _subscribedToFacebook)
            {
                return;
            }

            // A login that happened before the subscription raises no event here, so the current
            // player is sent directly.
            if (facebook.IsLoggedIn())
            {
                SetFacebookPlayer(facebook);
            }

            facebook.OnLoggedIn += HandleLoggedIn;
            facebook.OnLoggedOut += HandleLoggedOut;
            _subscribedToFacebook = true;
            _logger.Debug("Subscribing SUCCESS to FacebookService for Advertising Targeting");
        });
    }

    private void StopFacebookTargeting()
    {
        _logger.Debug("Unsubscribing from FacebookService for Advertising Targeting");
        if (!_subscribedToFacebook)
        {
            return;
        }

        var facebook = ServiceLocator.Instance.GetService<IFacebookService>();
        facebook.OnLoggedIn -= HandleLoggedIn;
        facebook.OnLoggedOut -= HandleLoggedOut;
        _subscribedToFacebook = false;
        _logger.Debug("Unsubscribing SUCCESS from FacebookService for Advertising Targeting");
    }

    /// <summary>
    /// Without a current token, the user ID is still sent, with a null token.
    /// </summary>
    private void SetFacebookPlayer(IFacebookService facebook) =>
        SetFacebookInfo(facebook.GetUserId(), facebook.GetCurrentToken()?.GetTokenString());

    private void HandleLoggedIn(object? sender, FacebookLoginEventArgs args) =>
        SetFacebookPlayer(ServiceLocator.Instance.GetService<IFacebookService>());

    /// <summary>
    /// Nulls replace the ID and token sent at login.
    /// </summary>
    private void HandleLoggedOut(object? sender, EventArgs args) => SetFacebookInfo(facebookId: null, tokenString: null);
}
