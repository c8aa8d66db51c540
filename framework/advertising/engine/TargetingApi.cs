/*
 * Gives callers a targeting interface and a thin class that hands each call, with its arguments
 * unchanged, to an internal adapter. No value is kept or validated here, and neither
 * initialization nor the disabled state is checked, unlike in the ad APIs built on
 * AdTypeApiAbstract. What happens to a call made too early therefore depends on the adapter.
 */
namespace Vrelworks.Framework.Services.Advertising;

/// <summary>Passes data about the player to advertisers. Passing null removes the data.</summary>
public interface ITargetingApi
{
    void SetUserAuthInfo(string? SNId, string? SNQidId, string? SNAuthToken);

    void SetAppNetworkUserId(string? appNetworkUserId);

    void SetFacebookInfo(string? facebookId, string? tokenString);

    void SetJvqInfo(string? jvqId, string? tokenString);

    void SetQLiveInfo(string? qLiveId, string? tokenString);

    /// <summary>
    /// The key cannot be null by its annotation, but the value can.
    /// </summary>
    void AddCustomTargetingParameter(string key, string? value);

    void RemoveCustomTargetingParameter(string key);

    void RemoveAllCustomTargetingParameters();
}

public class TargetingApi : ITargetingApi
{
    private readonly ITargetingApi _internalAdapter;

    /// <summary>
    /// Both arguments must be non-null. Failing at construction means the forwarding methods can
    /// use the adapter without a null check.
    /// </summary>
    public TargetingApi(AdvertisingService service, ITargetingApi internalAdapter)
    {
        ArgumentNullException.ThrowIfNull(service);
        _internalAdapter = internalAdapter ?? throw new ArgumentNullException(nameof(internalAdapter));
    }

    public void SetUserAuthInfo(string? SNId, string? SNQidId, string? SNAuthToken) =>
        _internalAdapter.SetUserAuthInfo(SNId, SNQidId, SNAuthToken);

    public void SetAppNetworkUserId(string? appNetworkUserId) => _internalAdapter.SetAppNetworkUserId(appNetworkUserId);

    public void SetFacebookInfo(string? facebookId, string? tokenString) => _internalAdapter.SetFacebookInfo(facebookId, tokenString);

    public void SetJvqInfo(string? jvqId, string? tokenString) => _internalAdapter.SetJvqInfo(jvqId, tokenString);

    public void SetQLiveInfo(string? qLiveId, string? tokenString) => _internalAdapter.SetQLiveInfo(qLiveId, tokenString);

    /// <summary>
    /// An empty key or null value passes through as it is.
    /// </summary>
    public void AddCustomTargetingParameter(string key, string? value) => _internalAdapter.AddCustomTargetingParameter(key, value);

    public void RemoveCustomTargetingParameter(string key) => _internalAdapter.RemoveCustomTargetingParameter(key);

    public void RemoveAllCustomTargetingParameters() => _internalAdapter.RemoveAllCustomTargetingParameters();
}
