using System.Globalization;
using Outside.Phone;

namespace Outside.Advertising;

/// <summary>An object of the ad plug-in. Messages identify it by a unique code, which can be negative.</summary>
internal abstract class AdObject : JavaObject
{
    private static int _createdCount;

    private readonly int _hashCode = CreateCode();

    /// <summary>The number that identifies this object in messages between the plug-in and the program, as text.</summary>
    protected string ObjectHashCode => _hashCode.ToString(CultureInfo.InvariantCulture);

    public override int GetHashCode() => _hashCode;

    public override bool Equals(object? obj) => ReferenceEquals(this, obj);

    /// <summary>Creates a short message: the number of this object, followed by the given fields.</summary>
    protected string JoinFields(char separator, params ReadOnlySpan<string> fields) =>
        $"{ObjectHashCode}{separator}{string.Join(separator, fields)}";

    private static int CreateCode()
    {
        _createdCount++;
        return _createdCount % 2 == 0 ? _createdCount : -_createdCount;
    }
}
