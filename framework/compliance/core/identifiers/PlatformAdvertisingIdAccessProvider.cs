using Outside.Phone;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Reads the ID by which advertisers recognise the device. Blocks until the phone responds.</summary>
public sealed class PlatformAdvertisingIdAccessProvider : IPersonalDataAccessProvider
{
    private readonly Logger _logger = Logger.Factory.Create<PlatformAdvertisingIdAccessProvider>();

    public string Key => DataAccessLinks.PlatformAdvertisingIdKey;

    public bool HasInitializer() => false;

    public void Initialize(Action<bool, string?> completeCallback) => completeCallback(true, null);

    public AccessAuthorizationResult IsAccessAuthorized() => new(true);

    /// <summary>Returns the advertising ID, or an empty string if the player limits ad tracking.</summary>
    public object? Data()
    {
        if (!IsAccessAuthorized().Authorized)
        {
            return "";
        }

        try
        {
            var advertisingIdInfo = JavaInterop.GetClass("com.google.android.gms.ads.identifier.AdvertisingIdClient")
                .CallStatic<JavaObject>("getAdvertisingIdInfo", JavaInterop.CurrentActivity)!;
            var id = advertisingIdInfo.Call<string>("getId");
            return advertisingIdInfo.Call<bool>("isLimitAdTrackingEnabled") ? "" : id;
        }
        catch (Exception e)
        {
            _logger.Fatal("Error getting Android Platform Advertising Id.", e);
            return "";
        }
    }
}
