using Nexo;
using Outside;
using Outside.Identifiers;
using Outside.Phone;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Platform;

public partial class DeviceInfoNexoAndroid
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(3);

    private volatile bool _isAdTrackingEnabled;
    private volatile string? _googleAdvertisingId;

    /// <summary>False until the phone has answered.</summary>
    public override TriState IsAdTrackingEnabled => StateOf(
        ClientId == ClientId.Kindle ? GetJavaValue<bool>("Quenza_Core_Platform_IsAmazonAdTrackingEnabled") : _isAdTrackingEnabled);

    public override string AndroidId => GetJavaValue<string>("Quenza_Core_Platform_AndroidId")!;

    public override string AmazonAdvertisingId => ClientId == ClientId.Kindle
        ? OrUnknown(GetJavaValue<string>("Quenza_Core_Platform_AmazonAdvertisingId"))
        : DeviceInfoConstants.UnknownValue;

    public override string GoogleAdvertisingId =>
        ClientId == ClientId.Kindle ? DeviceInfoConstants.UnknownValue : OrUnknown(_googleAdvertisingId);

    /// <summary>
    /// The main thread gets the id only once it has come, because it comes with a later frame; other threads wait for it for a moment.
    /// </summary>
    public override string GoogleAppSetId
    {
        get
        {
            if (ClientId == ClientId.Kindle)
            {
                return DeviceInfoConstants.UnknownValue;
            }

            if (!HasPlayServices())
            {
                Log<DeviceInfoNexoAndroid>.Info("GoogleAppSetId called while Google Play Services are not available.");
                return DeviceInfoConstants.UnknownValue;
            }

            try
            {
                return ReadAppSetId();
            }
            catch (Exception e)
            {
                Log<DeviceInfoNexoAndroid>.Warn(e, "Exception while getting the App Set Id. Defaulting to UnknownValue");
                return DeviceInfoConstants.UnknownValue;
            }
        }
    }

    /// <summary>Asks for the ids that come later.</summary>
    public override void Initialize()
    {
        base.Initialize();
        if (ClientId == ClientId.Kindle)
        {
            return;
        }

        PlatformServices.AppSetId.Load();
        AndroidGoogleDataFetcher.RequestAdvertisingId((id, isLimited) =>
        {
            Log<DeviceInfoNexoAndroid>.Info("DeviceInfoNexoAndroid AdvertisingID: {0}; LAT: {1}", id, isLimited);

            // Whoever limits its use is known by it to nobody.
            _googleAdvertisingId = isLimited ? null : id;
            _isAdTrackingEnabled = !isLimited;
        });
    }

    private static bool HasPlayServices() =>
        PlatformServices.Java.GetClass("com.google.android.gms.common.GoogleApiAvailability").CallStatic<JavaObject>("getInstance")!
            .Call<int>("isGooglePlayServicesAvailable", CurrentActivity()) == 0;

    private static JavaObject CurrentActivity() =>
        PlatformServices.Java.GetClass("com.nexo.player.NexoPlayer").GetStatic<JavaObject>("currentActivity")!;

    private static string ReadAppSetId()
    {
        var appSetId = PlatformServices.AppSetId;
        var start = Clock.Source.GetTimestamp();
        while (appSetId.State == AppSetIdState.Loading)
        {
            if (MainThread.IsCurrent)
            {
                return DeviceInfoConstants.UnknownValue;
            }

            if (Clock.Source.GetElapsedTime(start) >= Patience)
            {
                throw new TimeoutException($"No app-set id within {Patience.TotalSeconds} seconds.");
            }

            Thread.Sleep(10);
        }

        return appSetId.State == AppSetIdState.Loaded ? appSetId.Value! : throw new InvalidOperationException("The phone has no app-set id.");
    }
}
