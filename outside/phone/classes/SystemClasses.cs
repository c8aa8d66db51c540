using Nexo;

namespace Outside.Phone;

/// <summary>Simulates the engine's Java class. On a phone, programs use it to access the running Android activity.</summary>
internal sealed class PlayerClass : JavaClass
{
    private static readonly Activity Current = new();

    public override JavaValue ReadField(string field) => field == "currentActivity" ? Current : base.ReadField(field);

    private sealed class ContentResolver : JavaObject;

    private sealed class Activity : JavaObject
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
        {
            "getFilesDir" when arguments.IsEmpty => new JavaFolder(Path.Combine(Application.DataFolder, "files")),
            "getContentResolver" when arguments.IsEmpty => new ContentResolver(),
            _ => base.Invoke(method, arguments),
        };
    }
}

/// <summary>Simulates <c>java.lang.Class</c>, which finds classes by name.</summary>
internal sealed class JavaLangClass(JavaBridge bridge) : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "forName" when arguments is [string name] => new ClassObject(bridge.GetClass(name)),
        _ => base.Invoke(method, arguments),
    };

    /// <summary>
    /// Simulates a java.lang.Class object, which can cast other objects. An object is an instance of a simulated Java class if its C# type
    /// is nested inside the C# type of that class.
    /// </summary>
    private sealed class ClassObject(JavaClass type) : JavaObject
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
        {
            "cast" when arguments is [null] => JavaValue.None,
            "cast" when arguments is [JavaObject castObject] => castObject.GetType().DeclaringType == type.GetType()
                ? castObject
                : throw new JavaException($"{castObject} is not a {type}."),
            _ => base.Invoke(method, arguments),
        };
    }
}

/// <summary>Simulates a java.io.File for a folder. The folder is created when its path is requested.</summary>
internal sealed class JavaFolder(string path) : JavaObject
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "getAbsolutePath" when arguments.IsEmpty => Directory.CreateDirectory(path).FullName,
        _ => base.Invoke(method, arguments),
    };
}

/// <summary>The Java class that checks whether Google Play services are available.</summary>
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

/// <summary>The Java class of the publisher's plug-in that requests the advertising ID.</summary>
internal sealed class AdvertisingIdFetcherClass : JavaClass
{
    public override JavaObject CreateObject(params ReadOnlySpan<object?> arguments) => new Fetcher();

    private sealed class Fetcher : JavaObject
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
        {
            if (method != "requestAdvertisingId"
                || arguments is not [JavaProxy { JavaInterface: "com.quenza.android.AdvertisingIdCallback" } callback])
            {
                return base.Invoke(method, arguments);
            }

            PlatformServices.AdvertisingId.Request((id, isLimited) => callback.Call("onResult", id, isLimited));
            return JavaValue.None;
        }
    }
}
