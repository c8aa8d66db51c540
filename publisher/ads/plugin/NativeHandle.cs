using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Outside.Phone;

namespace Quenza.Ads;

/// <summary>
/// An object that lives in the plug-in, known there and here by its hash code. Equal by that code alone, so that the handle made from a
/// message finds the ad; the operators compare the objects themselves.
/// </summary>
[SuppressMessage("Usage", "CA2231:Overload operator equals on overriding value type Equals", Justification = "The operators answer another question.")]
public readonly struct NativeHandle : IEquatable<NativeHandle>
{
    /// <summary>Holds no object.</summary>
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

    /// <summary>The handle that a message names. A text that is no hash code finds no ad.</summary>
    public static NativeHandle CreateWithNativeMessage(string? text) =>
        new(int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var hash) ? hash : 0);

    public bool Equals(NativeHandle other) => _hash == other._hash;

    public override bool Equals(object? obj) => obj is NativeHandle other && Equals(other);

    public override int GetHashCode() => _hash;
}
