/*
 * Pairs a platform number with a display name in a small value type. Equality, ordering and
 * hashing all go through the number, so two values with the same number are interchangeable even
 * if their names differ. The predefined constants and the public constructor create values the
 * same way, so callers can also represent numbers that have no constant.
 */
using System.Globalization;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.Util;

/// <summary>Identifies the platform of a client. Only the number is compared; the name is for logs.</summary>
public readonly struct ClientId : IEquatable<ClientId>, IComparable<ClientId>
{
    /// <summary>
    /// The number is -1, so this sorts before the other constants. It is not equal to
    /// default(ClientId), whose number is 0.
    /// </summary>
    public static readonly ClientId Unknown = new(-1, "Unknown");
    public static readonly ClientId Web = new(1, "Web");
    public static readonly ClientId iPhone = new(2, "iPhone");
    public static readonly ClientId AndroidPhone = new(3, "AndroidPhone");
    public static readonly ClientId AndroidTablet = new(13, "AndroidTablet");
    public static readonly ClientId Kindle = new(24, "Kindle");
    public static readonly ClientId iPad = new(25, "iPad");
    public static readonly ClientId PC = new(273, "PC");
    public static readonly ClientId MAC = new(274, "MAC");
    public static readonly ClientId ArmMAC = new(275, "ArmMAC");

    /// <summary>The client ID of desktop and server programs.</summary>
    public static readonly ClientId CoreRuntime = new(348, "CoreRuntime");
    public static readonly ClientId WebGLFacebook = new(438, "WebGLFacebook");
    public static readonly ClientId QuenzaConnectAndroidTablet = new(514, "QuenzaConnectAndroidTablet");
    public static readonly ClientId QuenzaConnectAndroidPhone = new(515, "QuenzaConnectAndroidPhone");

    private readonly int _value;
    /// <summary>
    /// Null only in default(ClientId), because a struct's default value bypasses the constructor.
    /// </summary>
    private readonly string? _name;

    public ClientId(int value, string? name)
    {
        _value = value;
        // A name that fails the check is replaced by one built from the number, so new ClientId(7,
        // null) prints as "Unknown (7)" but still equals any other value with number 7.
        _name = Preconditions.NotNullOrEmpty(name, "name") ? name : string.Create(CultureInfo.InvariantCulture, $"Unknown ({value})");
    }

    public static implicit operator int(ClientId clientId) => clientId._value;

    public static bool operator ==(ClientId left, ClientId right) => left._value == right._value;

    public static bool operator !=(ClientId left, ClientId right) => left._value != right._value;

    public static bool operator <(ClientId left, ClientId right) => left._value < right._value;

    public static bool operator >(ClientId left, ClientId right) => left._value > right._value;

    public static bool operator <=(ClientId left, ClientId right) => left._value <= right._value;

    public static bool operator >=(ClientId left, ClientId right) => left._value >= right._value;

    public bool Equals(ClientId other) => _value == other._value;

    public override bool Equals(object? obj) => obj is ClientId other && Equals(other);

    public int CompareTo(ClientId other) => _value.CompareTo(other._value);

    /// <summary>
    /// Must depend on the number alone, because equal values may have different names and still
    /// need equal hash codes.
    /// </summary>
    public override int GetHashCode() => _value;

    public override string ToString() => _name ?? "";
}
