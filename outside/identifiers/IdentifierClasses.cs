/*
 * Answers calls to Java classes from the services in PlatformServices. Each class picks a method
 * by its name and the shape of its arguments, and hands a call that it does not know to its base
 * class. The Android ID and the advertising ID are returned directly, whereas the app set ID must
 * first be loaded with preLoad and then polled.
 */
using Outside.Phone;

namespace Outside.Identifiers;

/// <summary>The Java class of the studio's plug-in that reads the Android ID.</summary>
internal sealed class UtilitiesClass : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "GetAndroidID" when arguments is [JavaObject] => PlatformServices.Phone.AndroidId,
        _ => base.Invoke(method, arguments),
    };
}

/// <summary>The Java class of the secure system settings, which programs can read but not change.</summary>
internal sealed class SecureSettingsClass : JavaClass
{
    /// <summary>
    /// The case for "android_id" must stay before the general one, which also matches that name and
    /// would return no value.
    /// </summary>
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "getString" when arguments is [JavaObject, "android_id"] => PlatformServices.Phone.AndroidId,
        "getString" when arguments is [JavaObject, string] => JavaValue.None,
        _ => base.Invoke(method, arguments),
    };
}

/// <summary>The Java class that returns the advertising ID and may block until it is available.</summary>
internal sealed class AdvertisingIdClientClass : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "getAdvertisingIdInfo" when arguments is [JavaObject] => CreateInfo(),
        _ => base.Invoke(method, arguments),
    };

    /// <summary>
    /// Both failures reach the caller as Java exceptions, so an info object exists only if the ID
    /// can be read.
    /// </summary>
    private static AdvertisingIdInfo CreateInfo()
    {
        if (!PlatformServices.Phone.HasPlayServices)
        {
            throw new JavaException("Google Play services are not installed.");
        }

        if (!PlatformServices.AdvertisingId.IsResponding)
        {
            throw new JavaException("The phone does not provide its advertising ID.");
        }

        return new AdvertisingIdInfo();
    }

    private sealed class AdvertisingIdInfo : JavaObject
    {
        /// <summary>
        /// Read once at creation, so an info object keeps its ID even if the owner resets it
        /// afterwards. If no ID exists yet, this read creates one.
        /// </summary>
        private readonly string _id = PlatformServices.AdvertisingId.Value;
        private readonly bool _isLimited = PlatformServices.AdvertisingId.IsTrackingLimited;

        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
        {
            "getId" when arguments.IsEmpty => _id,
            "isLimitAdTrackingEnabled" when arguments.IsEmpty => _isLimited,
            _ => base.Invoke(method, arguments),
        };
    }
}

/// <summary>The Java class of the studio's plug-in that requests the app set ID.</summary>
internal sealed class AppSetIdPluginClass : JavaClass
{
    /// <summary>
    /// While the ID is loading, isLoaded and isFailed are both false, so a caller has to poll both
    /// to notice the end. Until loading succeeds, getId returns null.
    /// </summary>
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
    {
        var id = PlatformServices.AppSetId;
        switch (method)
        {
            case "preLoad" when arguments.IsEmpty:
                id.Load();
                return JavaValue.None;
            case "isLoaded" when arguments.IsEmpty:
                return id.State == AppSetIdState.Loaded;
            case "isFailed" when arguments.IsEmpty:
                return id.State == AppSetIdState.Failed;
            case "getScope" when arguments.IsEmpty:
                // Passed as the enum's number: 1 for the app alone, 2 for all apps of the
                // developer.
                return (int)id.Scope;
            case "getId" when arguments.IsEmpty:
                return id.Value;
            default:
                return base.Invoke(method, arguments);
        }
    }
}
