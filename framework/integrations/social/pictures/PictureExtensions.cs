/*
 * Forwards picture requests to the service's Picture helper, which does the caching. If Picture is
 * null, neither callback is called.
 */
using Nexo;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Extension methods for loading profile pictures.</summary>
public static class PictureExtensions
{
    public static void GetPicture(this IFacebookService service, string facebookId, Action<Texture>? success, Action? failure) =>
        service.Picture?.GetPicture(facebookId, success, failure);

    /// <summary>
    /// Without a user ID, the helper calls the failure callback and downloads nothing.
    /// </summary>
    public static void GetMyPicture(this IFacebookService service, Action<Texture>? success, Action? failure) =>
        service.Picture?.GetPicture(service.GetUserId(), success, failure);
}
