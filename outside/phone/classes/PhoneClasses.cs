using Outside.Advertising;
using Outside.Cards;
using Outside.Identifiers;

namespace Outside.Phone;

/// <summary>Registers the simulated Java classes of the phone.</summary>
internal static class PhoneClasses
{
    public static JavaBridge Create()
    {
        var bridge = new JavaBridge();
        bridge.Register("com.quenza.core.platform.DeviceInfo", new DeviceInfoClass());
        bridge.Register("com.quenza.android.AdvertisingIdFetcher", new AdvertisingIdFetcherClass());
        bridge.Register("com.vrelworks.plugin.StoreCurrencyCodePlugin", new StoreCurrencyClass());
        bridge.Register("com.google.android.gms.common.GoogleApiAvailability", new PlayServicesClass());
        bridge.Register("com.google.firebase.iid.FirebaseInstanceId", new FirebaseClass());
        bridge.Register("com.nexo.player.NexoPlayer", new PlayerClass());
        bridge.Register("java.lang.Class", new JavaLangClass(bridge));
        bridge.Register("java.util.Locale", new LocaleClass());
        bridge.Register("android.os.LocaleList", new LocaleListClass());
        bridge.Register("com.vrelworks.utilitylibrary.Utilities", new UtilitiesClass());
        bridge.Register("com.vrelworks.compliance.appset.AppSetIDPlugin", new AppSetIdPluginClass());
        bridge.Register("com.google.android.gms.ads.identifier.AdvertisingIdClient", new AdvertisingIdClientClass());
        bridge.Register("android.provider.Settings$Secure", new SecureSettingsClass());
        bridge.Register(PaymentBridgeClass.Name, new PaymentBridgeClass());
        AdPlugin.Register(bridge);
        return bridge;
    }
}
