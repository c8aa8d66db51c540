using System.Runtime.CompilerServices;

namespace Outside.Phone;

/// <summary>A value that is passed from Java to the program. Numbers and booleans are stored without boxing.</summary>
public readonly struct JavaValue
{
    private readonly Type? _primitiveType;
    private readonly object? _reference;
    private readonly long _bits;

    private JavaValue(Type primitive, long bits)
    {
        _primitiveType = primitive;
        _bits = bits;
    }

    private JavaValue(object? reference) => _reference = reference;

    /// <summary>The Java value <c>null</c>, and the result of methods that return nothing.</summary>
    public static JavaValue None => default;

    public static implicit operator JavaValue(bool value) => new(typeof(bool), value ? 1 : 0);

    public static implicit operator JavaValue(int value) => new(typeof(int), value);

    public static implicit operator JavaValue(long value) => new(typeof(long), value);

    public static implicit operator JavaValue(double value) => new(typeof(double), BitConverter.DoubleToInt64Bits(value));

    public static implicit operator JavaValue(string? value) => new(value);

    public static implicit operator JavaValue(string[]? value) => new(value);

    public static implicit operator JavaValue(JavaObject? value) => new(value);

    /// <summary>Returns the value as a T. Throws a <see cref="JavaException"/> if it has another type.</summary>
    internal T? As<T>()
    {
        if (_primitiveType == typeof(T))
        {
            var bits = _bits;
            return Unsafe.As<long, T>(ref bits);
        }

        var isReference = _primitiveType == null && !typeof(T).IsValueType;
        if (isReference && _reference is null or T)
        {
            return (T?)_reference;
        }

        var actualType = _primitiveType?.Name ?? _reference?.GetType().Name ?? "null";
        throw new JavaException($"The Java value has the type {actualType}, not {typeof(T).Name}.");
    }
}
