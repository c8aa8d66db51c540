using Nexo;

namespace Outside.Phone;

/// <summary>The engine's player on a phone, whose one activity is the running program.</summary>
internal sealed class PlayerClass : JavaClass
{
    private static readonly Activity Current = new();

    public override JavaValue Read(string field) => field == "currentActivity" ? Current : base.Read(field);

    private sealed class ContentResolver : JavaObject;

    private sealed class Activity : JavaObject
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
        {
            "getFilesDir" when arguments.IsEmpty => new JavaFile(Path.Combine(Application.DataFolder, "files")),
            "getContentResolver" when arguments.IsEmpty => new ContentResolver(),
            _ => base.Invoke(method, arguments),
        };
    }
}

/// <summary>Finds classes by their names.</summary>
internal sealed class ClassClass(JavaBridge bridge) : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "forName" when arguments is [string name] => new Found(bridge.Bind(name)),
        _ => base.Invoke(method, arguments),
    };

    /// <summary>An object is of a class when it belongs to it: each stand-in keeps the objects of its class within it.</summary>
    private sealed class Found(JavaClass type) : JavaObject
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
        {
            "cast" when arguments is [null] => JavaValue.None,
            "cast" when arguments is [JavaObject source] => source.GetType().DeclaringType == type.GetType()
                ? source
                : throw new JavaException($"{source} is no {type}."),
            _ => base.Invoke(method, arguments),
        };
    }
}

/// <summary>A folder that exists from the moment that a program asks for it.</summary>
internal sealed class JavaFile(string path) : JavaObject
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "getAbsolutePath" when arguments.IsEmpty => Directory.CreateDirectory(path).FullName,
        _ => base.Invoke(method, arguments),
    };
}

/// <summary>Tells whether Google's services can be used, and what is in the way.</summary>
internal sealed class PlayServicesClass : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "getInstance" when arguments.IsEmpty => new Availability(),
        _ => base.Invoke(method, arguments),
    };

    private sealed class Availability : JavaObject
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
        {
            "isGooglePlayServicesAvailable" when arguments is [JavaObject] => PlatformServices.Push.Availability,
            _ => base.Invoke(method, arguments),
        };
    }
}

/// <summary>The publisher's plug-in that fetches the advertising id.</summary>
internal sealed class AdvertisingIdFetcherClass : JavaClass
{
    public override JavaObject New(params ReadOnlySpan<object?> arguments) => new Fetcher();

    private sealed class Fetcher : JavaObject
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
        {
            if (method != "requestAdvertisingId" || arguments is not [JavaProxy { JavaInterface: "com.quenza.android.AdvertisingIdCallback" } callback])
            {
                return base.Invoke(method, arguments);
            }

            PlatformServices.AdvertisingId.Request((id, isLimited) => callback.Call("onResult", id, isLimited));
            return JavaValue.None;
        }
    }
}
