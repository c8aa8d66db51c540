using Nexo;
using Vrelworks.Framework.Core.Chrono;

namespace Vrelworks.Framework.Services.Facebook;

public interface IFacebookPictures
{
    PictureImplementation? Picture { get; set; }
}

/// <summary>Loads the profile pictures of the player and their friends. Each picture is cached for an hour.</summary>
public class PictureImplementation(IFacebookService service) : IFacebookApiPlugin
{
    public const long PictureCacheExpirationDuration = 3600;

    private readonly Dictionary<string, TextureCache> _pictureCache = [];

    public IFacebookService Service => service;

    public void GetPicture(string? facebookUserId, Action<Texture>? success, Action? failure)
    {
        if (facebookUserId == null)
        {
            failure?.Invoke();
            return;
        }

        if (_pictureCache.TryGetValue(facebookUserId, out var cachedPicture)
            && DateTimeUtils.GetCurrentEpochSeconds() - cachedPicture.Timestamp < PictureCacheExpirationDuration)
        {
            success?.Invoke(cachedPicture.Texture);
            return;
        }

        // The constructor starts the download.
        _ = new GetPicture(service.IsLimitedLoginActive(), facebookUserId, HandlePicture, failure);

        void HandlePicture(Texture picture)
        {
            _pictureCache[facebookUserId] = new TextureCache(picture, DateTimeUtils.GetCurrentEpochSeconds());
            success?.Invoke(picture);
        }
    }

    public void WarmupCache(IEnumerable<string> facebookUserIds)
    {
        foreach (var id in facebookUserIds)
        {
            GetPicture(id, null, null);
        }
    }
}

/// <summary>A cached picture, with the time when it was loaded, in Unix seconds.</summary>
public sealed record TextureCache(Texture Texture, long Timestamp);
