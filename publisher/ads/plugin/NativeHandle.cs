using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Outside.Phone;

namespace Quenza.Ads;

/// <summary>A reference to an object of the ad plug-in.</summary>
/// <remarks>
/// The plug-in's messages contain only the hash code of an object. <see cref="Equals(NativeHandle)"/> therefore compares hash codes, so
/// that a handle created from a message equals the handle of its ad. The operators compare the objects themselves.
/// </remarks>
[SuppressMessage("Usage", "CA2231:Overload operator equals on overriding value type Equals", Justification = "The operators compare objects.")]
public readonly struct NativeHandle : IEquatable<NativeHandle>
{
    /// <summary>A handle that does not refer to an object.</summary>
    public static readonly NativeHandle Zero;

    private readonly int _hash;

    public NativeHandle(JavaObject? nativeObject)
    {
        NativeObject = nativeObject;
        _hash = nativeObject?.Call<int>("hashCode") ?? 0;
    }

    private NativeHandle(int hash) => _hash = hash;

    public JavaObject? NativeObject { get; }

    public static bool operator ==(NativeHandle left, NativeHandle right) => ReferenceEquals(left.NativeObject, right.NativeObject);

    public static bool operator !=(NativeHandle left, NativeHandle right) => !(left == right);

    /// <summary>
    /// Creates a handle from the hash code in a plug-in message. If the text is not a hash code, the handle does not match any ad.
    /// </summary>
    public static NativeHandle CreateWithNativeMessage(string? text) =>
        new(int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var hash) ? hash : 0);

    public bool Equals(NativeHandle other) => _hash == other._hash;

    public override bool Equals(object? obj) => obj is NativeHandle other && Equals(other);

    public override int GetHashCode() => _hash;
}
