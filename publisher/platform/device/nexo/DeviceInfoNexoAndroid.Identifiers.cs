using Nexo;
using Outside;
using Outside.Identifiers;
using Outside.Phone;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Platform;

public partial class DeviceInfoNexoAndroid
{
    private const int PlayServicesSuccess = 0;

    private static readonly TimeSpan AppSetIdTimeout = TimeSpan.FromSeconds(3);

    private volatile bool _isAdTrackingEnabled;
    private volatile string? _googleAdvertisingId;

    /// <summary>Whether the device's owner allows ad tracking. False until the phone has reported the setting.</summary>
    public override TriState IsAdTrackingEnabled => ToTriState(
        ClientId == ClientId.Kindle ? GetJavaValue<bool>("Quenza_Core_Platform_IsAmazonAdTrackingEnabled") : _isAdTrackingEnabled);

    public override string AndroidId => GetJavaValue<string>("Quenza_Core_Platform_AndroidId")!;

    public override string AmazonAdvertisingId => ClientId == ClientId.Kindle
        ? GetTextOrUnknown(GetJavaValue<string>("Quenza_Core_Platform_AmazonAdvertisingId"))
        : DeviceInfoConstants.UnknownValue;

    public override string GoogleAdvertisingId =>
        ClientId == ClientId.Kindle ? DeviceInfoConstants.UnknownValue : GetTextOrUnknown(_googleAdvertisingId);

    /// <summary>The app set ID. The phone delivers it on the main thread, some time after startup.</summary>
    /// <remarks>
    /// The main thread receives <see cref="DeviceInfoConstants.UnknownValue"/> until the ID has arrived. Other threads wait up to 3 seconds
    /// for the ID.
    /// </remarks>
    public override string GoogleAppSetId
    {
        get
        {
            if (ClientId == ClientId.Kindle)
            {
                return DeviceInfoConstants.UnknownValue;
            }

            if (!ArePlayServicesAvailable())
            {
                Log<DeviceInfoNexoAndroid>.Info("GoogleAppSetId called while Google Play Services are not available.");
                return DeviceInfoConstants.UnknownValue;
            }

            try
            {
                return WaitForAppSetId();
            }
            catch (Exception e)
            {
                Log<DeviceInfoNexoAndroid>.Warn(e, "Exception while getting the App Set Id. Defaulting to UnknownValue");
                return DeviceInfoConstants.UnknownValue;
            }
        }
    }

    /// <summary>Requests the app set ID and the advertising ID, which the phone delivers later.</summary>
    public override void Initialize()
    {
        base.Initialize();
        if (ClientId == ClientId.Kindle)
        {
            // Kindle devices provide Amazon's advertising ID instead.
            return;
        }

        PlatformServices.AppSetId.Load();
        AndroidGoogleDataFetcher.RequestAdvertisingId((id, isLimited) =>
        {
            Log<DeviceInfoNexoAndroid>.Info("DeviceInfoNexoAndroid AdvertisingID: {0}; LAT: {1}", id, isLimited);

            // If the owner limits ad tracking, this ID must not be used to identify them.
            _googleAdvertisingId = isLimited ? null : id;
            _isAdTrackingEnabled = !isLimited;
        });
    }

    private static bool ArePlayServicesAvailable() =>
        PlatformServices.Java.GetClass("com.google.android.gms.common.GoogleApiAvailability").CallStatic<JavaObject>("getInstance")!
            .Call<int>("isGooglePlayServicesAvailable", GetCurrentActivity()) == PlayServicesSuccess;

    private static JavaObject GetCurrentActivity() =>
        PlatformServices.Java.GetClass("com.nexo.player.NexoPlayer").GetStatic<JavaObject>("currentActivity")!;

    private static string WaitForAppSetId()
    {
        var appSetId = PlatformServices.AppSetId;
        var startTimestamp = Clock.Source.GetTimestamp();
        while (appSetId.State == AppSetIdState.Loading)
        {
            // The ID arrives on the main thread, so the main thread cannot wait for it.
            if (MainThread.IsCurrent)
            {
                return DeviceInfoConstants.UnknownValue;
            }

            if (Clock.Source.GetElapsedTime(startTimestamp) >= AppSetIdTimeout)
            {
                throw new TimeoutException($"The phone has not returned an app set ID within {AppSetIdTimeout.TotalSeconds} seconds.");
            }

            Thread.Sleep(10);
        }

        if (appSetId.State != AppSetIdState.Loaded)
        {
            throw new InvalidOperationException("The phone has no app set ID.");
        }

        return appSetId.Value!;
    }
}
