using System.Collections;
using Nexo;
using Outside;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Compliance;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Downloads the profile picture of a user. The constructor starts the download.</summary>
/// <remarks>The URL contains the player's access token and must not be logged.</remarks>
public class GetPicture
{
    public const int PicSize = 200;

    private const int TimeoutSeconds = 15;

    /// <summary>The width and height, in pixels, of the placeholder that some servers return if there is no picture.</summary>
    private const int PlaceholderSize = 8;

    private static readonly Logger Logger = Logger.Factory.Create<GetPicture>();

    /// <summary>Starts downloading the profile picture of a user.</summary>
    public GetPicture(bool limitedLogin, string facebookId, Action<Texture>? successCallback, Action? failureCallback)
    {
        if (SunsetActivation.IsPhase2)
        {
            failureCallback?.Invoke();
            return;
        }

        var url = limitedLogin ? FindOwnPictureUrl(facebookId) : CreatePictureUrl(facebookId);
        if (string.IsNullOrEmpty(url))
        {
            Logger.Error("An error occurred while fetching picture: {0}", FacebookServiceConsts.LimitedLoginApiRestrictionError);
            failureCallback?.Invoke();
            return;
        }

        SceneAttachment.AttachCoroutine(Download(url, successCallback, failureCallback));
    }

    /// <summary>
    /// Returns the URL of the player's own picture. Returns null for all other users, whose pictures are not available with a limited
    /// login.
    /// </summary>
    private static string? FindOwnPictureUrl(string facebookId)
    {
        var ownProfile = PlatformServices.SocialNetwork.CurrentProfile;
        return ownProfile?.UserId == facebookId ? ownProfile.ImageUrl : null;
    }

    private static string CreatePictureUrl(string facebookId)
    {
        var network = PlatformServices.SocialNetwork;
        var token = network.IsLoggedIn ? network.CurrentAccessToken?.Text : null;
        var url = $"{FacebookServiceConsts.GraphUrl}{Uri.EscapeDataString(facebookId)}/picture";
        return $"{url}?width={PicSize}&height={PicSize}&access_token={Uri.EscapeDataString(token ?? "")}";
    }

    private static IEnumerator Download(string url, Action<Texture>? success, Action? failure)
    {
        using var request = new WebRequest("GET", url) { Timeout = TimeoutSeconds };
        request.Send();
        yield return request;

        var picture = request.Error == null ? DecodePicture(request.Bytes) : null;
        if (picture != null)
        {
            success?.Invoke(picture);
        }
        else
        {
            failure?.Invoke();
        }
    }

    /// <summary>Returns the picture, or null if the data is invalid or a placeholder.</summary>
    private static Texture? DecodePicture(byte[] bytes)
    {
        try
        {
            var picture = Texture.FromPng(bytes);
            var isPlaceholder = picture.Width == PlaceholderSize && picture.Height == PlaceholderSize;
            return isPlaceholder ? null : picture;
        }
        catch (InvalidDataException)
        {
            return null;
        }
    }
}
