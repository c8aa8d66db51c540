using System.Collections;
using System.Globalization;
using System.Runtime.CompilerServices;
using Nexo;

namespace Vrelworks.DataBinding.Core;

/// <summary>A node in the tree of a <see cref="Context"/>, with a value and child nodes.</summary>
public sealed class DataNode(string nodeId, DataNode? parent)
{
    public const char pathSeparator = '.';

    private readonly List<DataNode> _children = [];
    private object? _value;

    /// <summary>
    /// Raised with each new value of this node, but not of its children. Listeners are called in the order they were added.
    /// </summary>
    public event Action<object?>? OnValueChanged;

    /// <summary>The last segment of the node's path.</summary>
    public string NodeId => nodeId;

    public DataNode? Parent => parent;

    /// <summary>The type of the value, or null if there is no value.</summary>
    public Type? typeInfo => _value?.GetType();

    /// <summary>Sets the value and notifies the listeners. Does nothing if the value has not changed.</summary>
    public void SetValue<T>(T value)
    {
        if (IsCurrentValue(value))
        {
            return;
        }

        _value = value;
        SafeInvoker.Raise(OnValueChanged, _value);
    }

    /// <summary>Sets the value of a node below this one.</summary>
    public void SetValue<T>(string path, T value) => FindDataNode(path).SetValue(value);

    /// <summary>Sets a string value. A new string is created only if the text has changed.</summary>
    public void SetText(ref DefaultInterpolatedStringHandler text)
    {
        if (_value is string current && text.Text.SequenceEqual(current))
        {
            text.Clear();
        }
        else
        {
            SetValue(text.ToStringAndClear());
        }
    }

    public object? GetValue() => _value;

    /// <summary>Returns the value, converted to another type. Only numbers, booleans and strings can be converted.</summary>
    /// <exception cref="InvalidCastException">The value cannot be converted to the type.</exception>
    /// <exception cref="FormatException">The text is not a valid number or boolean.</exception>
    public T? GetValue<T>() => ConvertValue<T>(_value, NodeId);

    /// <summary>Returns the element at an index if the value is a collection, or null if there is no such element.</summary>
    public object? GetValue(int index) => (_value as IEnumerable)?.Cast<object?>().ElementAtOrDefault(index);

    /// <summary>Returns the node at a path relative to this one. Missing nodes are created.</summary>
    public DataNode FindDataNode(string path)
    {
        var node = this;
        var remainingPath = path.AsSpan();
        do
        {
            var separatorIndex = remainingPath.IndexOf(pathSeparator);
            var isLastSegment = separatorIndex < 0;
            var segment = isLastSegment ? remainingPath : remainingPath[..separatorIndex];
            node = node.GetChildNode(segment);
            remainingPath = isLastSegment ? default : remainingPath[(separatorIndex + 1)..];
        }
        while (remainingPath.Length > 0);

        return node;
    }

    /// <summary>Returns the child node with a number as its ID, such as an item of a list. The node is created if necessary.</summary>
    public DataNode GetChildNode(int number)
    {
        Span<char> digits = stackalloc char[11];
        number.TryFormat(digits, out var length, default, CultureInfo.InvariantCulture);
        return GetChildNode(digits[..length]);
    }

    public DataNode GetChildNode(ReadOnlySpan<char> childId)
    {
        foreach (var child in _children)
        {
            if (childId.SequenceEqual(child.NodeId))
            {
                return child;
            }
        }

        return CreateChild(childId.ToString());
    }

    public DataNode CreateChild(string childId)
    {
        var child = new DataNode(childId, this);
        _children.Add(child);
        return child;
    }

    /// <inheritdoc cref="GetValue{T}"/>
    /// <param name="name">The name of the value for error messages.</param>
    internal static T? ConvertValue<T>(object? value, string name) => value switch
    {
        T typedValue => typedValue,
        null => default,
        _ => (T)ConvertSimpleValue(value, typeof(T), name),
    };

    /// <inheritdoc cref="ConvertValue{T}"/>
    internal static object? ConvertValue(object? value, Type type, string name) => value switch
    {
        null => GetDefaultValue(type),
        _ when type.IsInstanceOfType(value) => value,
        _ => ConvertSimpleValue(value, type, name),
    };

    internal static object? GetDefaultValue(Type type) => type.IsValueType ? RuntimeHelpers.GetUninitializedObject(type) : null;

    private static object ConvertSimpleValue(object value, Type targetType, string nodeName)
    {
        var areTypesSimple = IsSimple(value.GetType()) && IsSimple(targetType);
        if (!areTypesSimple)
        {
            throw CreateCastException();
        }

        if (value is float number && targetType == typeof(string))
        {
            return number.ToString("G7", CultureInfo.InvariantCulture);
        }

        try
        {
            return System.Convert.ChangeType(value, targetType, CultureInfo.InvariantCulture);
        }
        catch (InvalidCastException)
        {
            // Unlike the original exception, this one contains the name of the value.
            throw CreateCastException();
        }

        InvalidCastException CreateCastException() => new($"Can't cast value '{value}' of node '{nodeName}' to type '{targetType.Name}'");
    }

    // This must be a single expression: an if statement would allocate memory for each value in debug builds.
    private bool IsCurrentValue<T>(T value) =>
        value == null ? _value == null : _value is T currentValue && EqualityComparer<T>.Default.Equals(currentValue, value);

    private static bool IsSimple(Type type) => type.IsPrimitive || type == typeof(string);
}
