/*
 * Adds access to an ad's offer image, as a URL, a texture or a sprite, to the loading and showing
 * logic. A request gets its slot through TryGetSlot, and the subclass turns the slot into a URL.
 * The sprite path wraps the texture path, so both end in the DownloadImage coroutine, which
 * reports through callbacks.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Nexo;
using Vrelworks.Framework.Core.Scene;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>
/// Base class of the APIs for ads that provide an offer image, which the game shows to invite the player to watch the ad.
/// </summary>
public abstract class AdTypeApiOfferImageAbstract<TAdapter>(AdvertisingService service, TAdapter internalAdapter, IAdSlotManager adSlotManager)
    : AdTypeApiCacheableAbstract<TAdapter>(service, internalAdapter, adSlotManager), IAdTypeApiOfferImage
    where TAdapter : class
{
    /// <summary>
    /// Assigned to the request's timeout, which limits how long a caller may wait for a callback.
    /// </summary>
    private const int DownloadTimeoutSeconds = 10;

    public string? GetOfferImageUrl() => TryGetSlot("Getting Offer Image URL Ad", out var slot) ? GetOfferImageUrlFromAdSlot(slot) : null;

    /// <summary>
    /// If no slot is granted, neither callback runs, so a caller must not wait for one of them to
    /// end its own loading state.
    /// </summary>
    public void GetOfferImageTexture2D(Action<Texture>? onSuccess, Action<string>? onFail)
    {
        if (TryGetSlot("Getting Offer Image as Texture2D Ad", out var slot))
        {
            GetOfferImageTexture2DFromAdSlot(slot, onSuccess, onFail);
        }
    }

    /// <summary>
    /// Also stays silent when the slot is refused. If onSuccess is null, the image is still
    /// downloaded but no sprite is built.
    /// </summary>
    public void GetOfferImageSprite(Action<Sprite>? onSuccess, Action<string>? onFail)
    {
        if (TryGetSlot("Getting Offer Image Sprite Ad", out var slot))
        {
            GetOfferImageSpriteFromAdSlot(slot, onSuccess, onFail);
        }
    }

    protected abstract string? GetOfferImageUrlFromAdSlot(string adSlot);

    /// <summary>Downloads the offer image of an ad, then calls one of the two callbacks.</summary>
    protected virtual void GetOfferImageTexture2DFromAdSlot(string adSlot, Action<Texture>? onSuccess, Action<string>? onFail) =>
        SceneAttachment.AttachCoroutine(DownloadImage(GetOfferImageUrlFromAdSlot(adSlot), onSuccess, onFail));

    /// <inheritdoc cref="GetOfferImageTexture2DFromAdSlot"/>
    protected virtual void GetOfferImageSpriteFromAdSlot(string adSlot, Action<Sprite>? onSuccess, Action<string>? onFail) => GetOfferImageTexture2DFromAdSlot(
        adSlot, texture => onSuccess?.Invoke(new Sprite(texture, new Rect(0, 0, 1, 1), Vector2.Zero)), onFail);

    /// <summary>
    /// The attribute tells the compiler that the slot is not null after a true result, so callers
    /// need no null check of their own.
    /// </summary>
    private bool TryGetSlot(string actionName, [NotNullWhen(true)] out string? slot)
    {
        if (!CanApiExecutableFromAdType(out slot))
        {
            return false;
        }

        Log.Debug("[{0}] {1} '{2}' with Standard API.", Type, actionName, slot);
        return true;
    }

    /// <summary>
    /// Receives a URL that was looked up before the coroutine started, so changing the active slot
    /// during the download does not change the image.
    /// </summary>
    private IEnumerator DownloadImage(string? url, Action<Texture>? onSuccess, Action<string>? onFail)
    {
        using var request = new WebRequest("GET", url ?? "") { Timeout = DownloadTimeoutSeconds };
        request.Send();
        // Hands control back until the request has finished; the image may only be read after
        // that.
        yield return request;
        var texture = request.ReadImage(out var error);
        // A missing texture is the only test for failure, so download and decoding problems both
        // take the else branch.
        if (texture != null)
        {
            onSuccess?.Invoke(texture);
        }
        else
        {
            var problem = $"Retrieve Image URL '{url}'. Error: '{error}'";
            Log.Error(problem);
            onFail?.Invoke(problem);
        }
    }
}
