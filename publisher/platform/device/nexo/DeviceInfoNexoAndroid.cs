using Outside;
using Outside.Phone;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Platform;

/// <summary>Provides information about an Android phone. Most of it comes from the publisher's plug-in on the phone.</summary>
/// <remarks>
/// Values are requested from the phone on each call. Exceptions are passed to the caller, which is <see cref="DeviceInfoCacheDecorator"/>.
/// </remarks>
public partial class DeviceInfoNexoAndroid : DeviceInfoNexoCommon
{
    private const string AmazonManufacturer = "amazon";

    public override TriState AreRemoteNotificationsEnabled =>
        ToTriState(GetJavaValue<bool>("Quenza_Core_Platform_AreRemoteNotificationsEnabled"));

    public override TriState AreNotificationsDisplayed =>
        bool.TryParse(GetJavaValue<string>("Quenza_Core_Platform_AreNotificationsDisplayed"), out var areDisplayed)
            ? ToTriState(areDisplayed)
            : TriState.Unknown;

    public override string CarrierName => GetJavaValue<string>("Quenza_Core_Platform_CarrierName")!;

    public override string ConnectionType => GetJavaValue<string>("Quenza_Core_Platform_ConnectionType")!;

    public override string LocaleCode => GetJavaValueNoException("Quenza_Core_Platform_LocaleCode")!;

    public override string PreferredLanguage => LocaleCode;

    public override string TimeZone => GetTextOrUnknown(GetJavaValueNoException("Quenza_Core_Platform_TimeZone"));

    public override FormFactor FormFactor => GetJavaValue<bool>("Quenza_Core_Platform_IsTablet") ? FormFactor.Tablet : FormFactor.Phone;

    public override ClientId ClientId
    {
        get
        {
            if (IsAmazon)
            {
                return ClientId.Kindle;
            }

            return FormFactor == FormFactor.Tablet ? ClientId.AndroidTablet : ClientId.AndroidPhone;
        }
    }

    public override string OperatingSystem => GetJavaValueNoException("Quenza_Core_Platform_OperatingSystem")!;

    public override Version? OperatingSystemVersion
    {
        get
        {
            const string Prefix = "Android OS ";
            var operatingSystem = OperatingSystem;
            if (operatingSystem.Length > Prefix.Length && operatingSystem.StartsWith(Prefix, StringComparison.Ordinal))
            {
                var versionText = operatingSystem[Prefix.Length..].Replace(',', '.');

                // Version needs at least two components.
                var isSingleComponent = StringUtil.TryParseInvariant(versionText, out int _);
                if (Version.TryParse(isSingleComponent ? versionText + ".0" : versionText, out var version))
                {
                    return version;
                }
            }

            Log<DeviceInfoNexoAndroid>.Error("Failed to parse Android version: " + operatingSystem);
            return null;
        }
    }

    public override Platform Platform => IsAmazon ? Platform.Amazon : Platform.Android;

    public override string Manufacturer => GetJavaValueNoException("Quenza_Core_Platform_Manufacturer")!;

    public override string DeviceModel => GetJavaValueNoException("Quenza_Core_Platform_DeviceModel")!;

    public override string DeviceName => DeviceModel;

    private bool IsAmazon => Manufacturer.Contains(AmazonManufacturer, StringComparison.OrdinalIgnoreCase);

    private static TriState ToTriState(bool value) => value ? TriState.True : TriState.False;

    private static string GetTextOrUnknown(string? text) => string.IsNullOrEmpty(text) ? DeviceInfoConstants.UnknownValue : text;

    /// <summary>Calls a plug-in method that returns a result object, and returns the value in this object.</summary>
    /// <remarks>If the object contains an exception, the exception is logged, but the value is still returned.</remarks>
    private static T? GetJavaValue<T>(string method)
    {
        var result = Plugin.CallStatic<JavaObject>(method) ?? throw new JavaException($"The phone returned no result for {method}.");
        if (result.Get<string>("exceptionString") is { Length: > 0 } exceptionText)
        {
            Log<DeviceInfoNexoAndroid>.Error("Exception in Java method {0}\n{1}", method, exceptionText);
        }

        var fieldName = Type.GetTypeCode(typeof(T)) switch
        {
            TypeCode.Boolean => "boolResult",
            TypeCode.Double => "doubleResult",
            _ => "stringResult",
        };
        return result.Get<T>(fieldName);
    }

    private static string? GetJavaValueNoException(string method) => Plugin.CallStatic<string>(method);

    private static JavaClass Plugin => PlatformServices.Java.GetClass("com.quenza.core.platform.DeviceInfo");
}
