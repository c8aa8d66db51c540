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

    /// <summary>The width and height of the placeholder that some servers return if there is no picture.</summary>
    private const int PlaceholderSize = 8;

    private static readonly Logger Logger = Logger.Factory.Create<GetPicture>();

    public GetPicture(bool limitedLogin, string facebookId, Action<Texture>? successCallback, Action? failureCallback)
    {
        if (SunsetActivation.IsPhase2)
        {
            failureCallback?.Invoke();
            return;
        }

        var address = limitedLogin ? FindOwnPictureUrl(facebookId) : CreatePictureUrl(facebookId);
        if (string.IsNullOrEmpty(address))
        {
            Logger.Error("An error occurred while fetching picture: {0}", FacebookServiceConsts.LimitedLoginApiRestrictionError);
            failureCallback?.Invoke();
            return;
        }

        SceneAttachment.AttachCoroutine(Download(address, successCallback, failureCallback));
    }

    /// <summary>Returns the URL of the player's own picture. Returns null for all other users, whose pictures are not available with a limited login.</summary>
    private static string? FindOwnPictureUrl(string facebookId) =>
        PlatformServices.SocialNetwork.CurrentProfile is { } self && self.UserId == facebookId ? self.ImageUrl : null;

    private static string CreatePictureUrl(string facebookId)
    {
        var network = PlatformServices.SocialNetwork;
        var token = network.IsLoggedIn ? network.CurrentAccessToken?.Text : null;
        return $"{FacebookServiceConsts.GraphUrl}{Uri.EscapeDataString(facebookId)}/picture?width={PicSize}&height={PicSize}"
            + $"&access_token={Uri.EscapeDataString(token ?? "")}";
    }

    private static IEnumerator Download(string address, Action<Texture>? success, Action? failure)
    {
        using var request = new WebRequest("GET", address) { Timeout = TimeoutSeconds };
        request.Send();
        yield return request;
        if (request.Error == null && DecodePicture(request.Bytes) is { } picture)
        {
            success?.Invoke(picture);
        }
        else
        {
            failure?.Invoke();
        }
    }

    private static Texture? DecodePicture(byte[] bytes)
    {
        try
        {
            var picture = Texture.FromPng(bytes);
            return (picture.Name, picture.Width, picture.Height) == ("", PlaceholderSize, PlaceholderSize) ? null : picture;
        }
        catch (InvalidDataException)
        {
            return null;
        }
    }
}
