using Outside;
using Outside.Phone;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Platform;

/// <summary>
/// Describes an Android phone. Nearly every fact comes from the publisher's plug-in on the phone, asked anew each time; a failure of the
/// phone reaches the caller, who is the cache before this provider.
/// </summary>
public partial class DeviceInfoNexoAndroid : DeviceInfoNexoCommon
{
    private const string AmazonName = "amazon";

    public override TriState AreRemoteNotificationsEnabled =>
        StateOf(GetJavaValue<bool>("Quenza_Core_Platform_AreRemoteNotificationsEnabled"));

    public override TriState AreNotificationsDisplayed =>
        bool.TryParse(GetJavaValue<string>("Quenza_Core_Platform_AreNotificationsDisplayed"), out var areDisplayed)
            ? StateOf(areDisplayed)
            : TriState.Unknown;

    public override string CarrierName => GetJavaValue<string>("Quenza_Core_Platform_CarrierName")!;

    public override string ConnectionType => GetJavaValue<string>("Quenza_Core_Platform_ConnectionType")!;

    public override string LocaleCode => GetJavaValueNoException("Quenza_Core_Platform_LocaleCode")!;

    public override string PreferredLanguage => LocaleCode;

    public override string TimeZone => OrUnknown(GetJavaValueNoException("Quenza_Core_Platform_TimeZone"));

    public override FormFactor FormFactor => GetJavaValue<bool>("Quenza_Core_Platform_IsTablet") ? FormFactor.Tablet : FormFactor.Phone;

    public override ClientId ClientId =>
        IsAmazon ? ClientId.Kindle : FormFactor == FormFactor.Tablet ? ClientId.AndroidTablet : ClientId.AndroidPhone;

    public override string OperatingSystem => GetJavaValueNoException("Quenza_Core_Platform_OperatingSystem")!;

    public override Version? OperatingSystemVersion
    {
        get
        {
            const string Family = "Android OS ";
            var system = OperatingSystem;
            if (system.Length > Family.Length && system.StartsWith(Family, StringComparison.Ordinal))
            {
                var number = system[Family.Length..].Replace(',', '.');
                if (Version.TryParse(StringUtil.TryParseInvariant(number, out int _) ? number + ".0" : number, out var version))
                {
                    return version;
                }
            }

            Log<DeviceInfoNexoAndroid>.Error("Failed to parse Android version: " + system);
            return null;
        }
    }

    public override Platform Platform => IsAmazon ? Platform.Amazon : Platform.Android;

    public override string Manufacturer => GetJavaValueNoException("Quenza_Core_Platform_Manufacturer")!;

    public override string DeviceModel => GetJavaValueNoException("Quenza_Core_Platform_DeviceModel")!;

    public override string DeviceName => DeviceModel;

    private bool IsAmazon => Manufacturer.Contains(AmazonName, StringComparison.OrdinalIgnoreCase);

    private static TriState StateOf(bool value) => value ? TriState.True : TriState.False;

    private static string OrUnknown(string? text) => string.IsNullOrEmpty(text) ? DeviceInfoConstants.UnknownValue : text;

    /// <summary>Asks for a fact that comes in a result object. A reported exception is logged, and the value still counts.</summary>
    private static T? GetJavaValue<T>(string method)
    {
        var result = Plugin.CallStatic<JavaObject>(method) ?? throw new JavaException($"The phone answered nothing to {method}.");
        if (result.Get<string>("exceptionString") is { Length: > 0 } reason)
        {
            Log<DeviceInfoNexoAndroid>.Error("Exception in Java method {0}\n{1}", method, reason);
        }

        return result.Get<T>(typeof(T) == typeof(bool) ? "boolResult" : typeof(T) == typeof(double) ? "doubleResult" : "stringResult");
    }

    private static string? GetJavaValueNoException(string method) => Plugin.CallStatic<string>(method);

    private static JavaClass Plugin => PlatformServices.Java.GetClass("com.quenza.core.platform.DeviceInfo");
}
