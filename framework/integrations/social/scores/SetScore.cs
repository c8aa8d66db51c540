using System.Globalization;
using Outside;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Saves the player's score on the social network. The constructor starts the request.</summary>
/// <remarks>If the network is not initialised yet, nothing is sent and no callback is called.</remarks>
public class SetScore
{
    /// <summary>Starts a request that saves the player's score on the social network.</summary>
    public SetScore(long score, Action? successCallback, Action? failureCallback)
    {
        if (SunsetActivation.IsPhase2)
        {
            failureCallback?.Invoke();
            return;
        }

        if (!PlatformServices.SocialNetwork.IsInitialized)
        {
            // Neither callback is called before the network is initialized.
            return;
        }

        var form = new Dictionary<string, string> { ["score"] = score.ToString(CultureInfo.InvariantCulture) };
        PlatformServices.SocialNetwork.CallApi(HttpMethod.Post, "/me/scores", form, response =>
        {
            if (string.IsNullOrEmpty(response.Error))
            {
                successCallback?.Invoke();
            }
            else
            {
                failureCallback?.Invoke();
            }
        });
    }
}
