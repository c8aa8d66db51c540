using Outside.Phone;

namespace Outside.Identifiers;

/// <summary>The studio's plug-in that reads the id which the system gives a program.</summary>
internal sealed class UtilitiesClass : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "GetAndroidID" when arguments is [JavaObject] => PlatformServices.Phone.AndroidId,
        _ => base.Invoke(method, arguments),
    };
}

/// <summary>The settings of the system that programs can read but not change.</summary>
internal sealed class SecureSettingsClass : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "getString" when arguments is [JavaObject, "android_id"] => PlatformServices.Phone.AndroidId,
        "getString" when arguments is [JavaObject, string] => JavaValue.None,
        _ => base.Invoke(method, arguments),
    };
}

/// <summary>Tells the advertising id to whoever is ready to wait for it.</summary>
internal sealed class AdvertisingIdClientClass : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "getAdvertisingIdInfo" when arguments is [JavaObject] => !PlatformServices.Phone.HasPlayServices ? throw new JavaException("Google's services are not installed.")
            : !PlatformServices.AdvertisingId.IsAnswering ? throw new JavaException("The phone does not tell its advertising id.")
            : new Info(),
        _ => base.Invoke(method, arguments),
    };

    private sealed class Info : JavaObject
    {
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

/// <summary>The studio's plug-in that asks for the app set id.</summary>
internal sealed class AppSetIdPluginClass : JavaClass
{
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
                return (int)id.Scope;
            case "getId" when arguments.IsEmpty:
                return id.Value;
            default:
                return base.Invoke(method, arguments);
        }
    }
}
