using Outside.Phone;

namespace Outside.Advertising;

/// <summary>Simulates the Java class that programs use to pass data about themselves and their player to the ad plug-in.</summary>
internal sealed class AdContextClass : JavaClass
{
    public override JavaObject CreateObject(params ReadOnlySpan<object?> arguments) => new AdContext();
}

/// <summary>Stores data that a program passes to the ad plug-in, such as the player's ID.</summary>
internal sealed class AdContext : JavaObject
{
    private readonly Dictionary<string, object?> _values = new(StringComparer.Ordinal);

    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
    {
        switch (method)
        {
            case "setUserAuthInfo" when arguments is [var network, var player, var token]:
                _values["network"] = network;
                _values["player"] = player;
                _values["token"] = token;
                return JavaValue.None;
            case "addAttribute" when arguments is [string key, _]:
                _values[key] = arguments[1];
                return JavaValue.None;
            case "removeAttribute" or "removeCustomTargetingParameter" when arguments is [string key]:
                _values.Remove(key);
                return JavaValue.None;

            // The parameters remain, because they are stored together with values that must not be removed.
            case "removeAllCustomTargetingParameters" when arguments.IsEmpty:
                return JavaValue.None;
            case "keyExists" when arguments is [string key]:
                return _values.ContainsKey(key);

            // For example, "setPlayerId" sets the value "PlayerId".
            case ['s', 'e', 't', .. var name] when arguments.Length == 1:
                _values[name] = arguments[0];
                return JavaValue.None;
            default:
                return base.Invoke(method, arguments);
        }
    }

    public void SetValue(string key, object? value) => _values[key] = value;
}

/// <summary>The simulated Java class with general information about screens.</summary>
internal sealed class DisplayMetricsClass : JavaClass
{
    private const int DefaultDensity = 160;

    public override JavaValue ReadField(string field) => field == "DENSITY_DEFAULT" ? DefaultDensity : base.ReadField(field);
}
