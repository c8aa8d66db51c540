namespace Outside.Phone;

/// <summary>The Java class that returns the preferred locale of the device's owner.</summary>
internal sealed class LocaleClass : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "getDefault" when arguments.IsEmpty => new JavaLocale(PlatformServices.Phone.Locales[0]),
        _ => base.Invoke(method, arguments),
    };
}

/// <summary>The Java class that returns all locales of the device's owner, most preferred first.</summary>
internal sealed class LocaleListClass : JavaClass
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "getDefault" when arguments.IsEmpty => new JavaLocaleList(PlatformServices.Phone.Locales),
        _ => base.Invoke(method, arguments),
    };
}

/// <summary>Simulates a java.util.Locale object, which contains a language and a country.</summary>
/// <param name="code">The locale code, such as "de_AT".</param>
internal sealed class JavaLocale(string code) : JavaObject
{
    private readonly string[] _parts = code.Split('_');

    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "getLanguage" when arguments.IsEmpty => _parts[0],
        "getCountry" when arguments.IsEmpty => _parts.Length > 1 ? _parts[^1] : "",
        _ => base.Invoke(method, arguments),
    };

    public override string ToString() => code;
}

internal sealed class JavaLocaleList(IReadOnlyList<string> codes) : JavaObject
{
    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "size" when arguments.IsEmpty => codes.Count,
        "get" when arguments is [int index] && (uint)index < codes.Count => new JavaLocale(codes[index]),
        _ => base.Invoke(method, arguments),
    };
}
