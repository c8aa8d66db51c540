using System.Globalization;
using Outside.Phone;

namespace Outside.Advertising;

/// <summary>An object of the plug-in, which its messages name by a code. The code can be below 0, and no two objects share one.</summary>
internal abstract class AdObject : JavaObject
{
    private static int _count;

    private readonly int _code = NextCode();

    /// <summary>The code as messages write it.</summary>
    protected string Code => _code.ToString(CultureInfo.InvariantCulture);

    public override int GetHashCode() => _code;

    public override bool Equals(object? obj) => ReferenceEquals(this, obj);

    /// <summary>The code with fields behind it, as the plug-in writes short messages.</summary>
    protected string Fields(char separator, params ReadOnlySpan<string> fields) => $"{Code}{separator}{string.Join(separator, fields)}";

    private static int NextCode()
    {
        _count++;
        return _count % 2 == 0 ? _count : -_count;
    }
}
