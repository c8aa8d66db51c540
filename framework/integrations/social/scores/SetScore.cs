using System.Globalization;
using Outside;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Sends the player's score. It begins when it is created; before the network is ready nothing happens at all.</summary>
public class SetScore
{
    public SetScore(long score, Action? successCallback, Action? failureCallback)
    {
        if (SunsetActivation.IsPhase2)
        {
            failureCallback?.Invoke();
            return;
        }

        if (!PlatformServices.SocialNetwork.IsInitialized)
        {
            return;
        }

        var form = new Dictionary<string, string> { ["score"] = score.ToString(CultureInfo.InvariantCulture) };
        PlatformServices.SocialNetwork.CallApi(
            HttpMethod.Post, "/me/scores", form, answer => (string.IsNullOrEmpty(answer.Error) ? successCallback : failureCallback)?.Invoke());
    }
}
