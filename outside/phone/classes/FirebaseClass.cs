namespace Outside.Phone;

/// <summary>The Java class that provides the push token of this installation.</summary>
internal sealed class FirebaseClass : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "getInstance" when arguments.IsEmpty => new Installation(),
        _ => base.Invoke(method, arguments),
    };

    private sealed class Installation : JavaObject
    {
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
        {
            "getToken" when arguments.IsEmpty => PlatformServices.Push.GetToken(),
            _ => base.Invoke(method, arguments),
        };
    }
}
