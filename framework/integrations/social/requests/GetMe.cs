using Outside;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Loads the player's own profile. The constructor starts the request.</summary>
public class GetMe
{
    private const string DetailedPath =
        "/me?fields=id,cover,name,first_name,middle_name,last_name,age_range,link,gender,locale,picture,timezone,updated_time,verified,currency,installed,install_type,email";

    private static readonly Logger Logger = Logger.Factory.Create<GetMe>();

    /// <summary>Starts a request for the player's own profile.</summary>
    /// <param name="detailed">
    /// Whether to request more than the basic fields, for example the player's e-mail address. Has no effect with a limited login.
    /// </param>
    public GetMe(bool limitedLogin, Action<FBUser>? success, Action<string>? failure, bool detailed)
    {
        if (limitedLogin)
        {
            LoadProfileOfLimitedLogin(success, failure);
            return;
        }

        var path = detailed ? DetailedPath : "/me";
        GraphRequests.Get<GraphPerson, FBUser>(path, static (person, json) => person.ToUser(json), success, error =>
        {
            Logger.Error("An error occurred while fetching user info: {0}", error);
            failure?.Invoke(error);
        });
    }

    private static void LoadProfileOfLimitedLogin(Action<FBUser>? success, Action<string>? failure)
    {
        Logger.Debug("Getting user profile with limited login.");
        var network = PlatformServices.SocialNetwork;
        if (network.CurrentProfile is { } profile)
        {
            success?.Invoke(FBUser.FromProfile(profile));
            return;
        }

        var reason = network.IsLoggedIn ? "request error" : "user is not logged in";
        Logger.Error("An error occurred while fetching user info in limited login: {0}", reason);
        failure?.Invoke(reason);
    }
}
