using System.Collections;
using System.Globalization;
using System.Runtime.CompilerServices;
using Nexo;

namespace Vrelworks.DataBinding.Core;

/// <summary>A value of the tree, and the values below it.</summary>
public sealed class DataNode(string nodeId, DataNode? parent)
{
    public const char pathSeparator = '.';

    private readonly List<DataNode> _children = [];
    private object? _value;

    /// <summary>Told of each new value of this very node, in the order in which the listeners were added.</summary>
    public event Action<object?>? OnValueChanged;

    /// <summary>The last piece of the node's path.</summary>
    public string NodeId => nodeId;

    public DataNode? Parent => parent;

    /// <summary>The kind of the stored value, or none without a value.</summary>
    public Type? typeInfo => _value?.GetType();

    /// <summary>Stores a value and tells the listeners; a value that is already there does nothing at all.</summary>
    public void SetValue<T>(T value)
    {
        var isSame = value == null ? _value == null : _value is T held && EqualityComparer<T>.Default.Equals(held, value);
        if (!isSame)
        {
            _value = value;
            Guard.Raise(OnValueChanged, _value);
        }
    }

    /// <summary>Stores a value below this node, by the rest of its path.</summary>
    public void SetValue<T>(string path, T value) => FindDataNode(path).SetValue(value);

    /// <summary>Stores a text that is only put together when it differs from the present one.</summary>
    public void SetText(ref DefaultInterpolatedStringHandler text)
    {
        if (_value is string held && text.Text.SequenceEqual(held))
        {
            text.Clear();
        }
        else
        {
            SetValue(text.ToStringAndClear());
        }
    }

    public object? GetValue() => _value;

    /// <summary>The value as another kind: numbers, flags and texts turn into each other, all else stays what it is.</summary>
    /// <exception cref="InvalidCastException">The value cannot become what is asked for.</exception>
    /// <exception cref="FormatException">The text is no such number or flag.</exception>
    public T? GetValue<T>() => Read<T>(_value, NodeId);

    /// <summary>An element of a stored list, or none.</summary>
    public object? GetValue(int index) => (_value as IEnumerable)?.Cast<object?>().ElementAtOrDefault(index);

    /// <summary>The node of a path that begins below this one. Nodes that are missing come into being.</summary>
    public DataNode FindDataNode(string path)
    {
        var node = this;
        var rest = path.AsSpan();
        do
        {
            var end = rest.IndexOf(pathSeparator);
            node = node.GetChildNode(end < 0 ? rest : rest[..end]);
            rest = end < 0 ? default : rest[(end + 1)..];
        }
        while (rest.Length > 0);

        return node;
    }

    /// <summary>The item of that number.</summary>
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
    /// <param name="name">Stands for the value in an error.</param>
    internal static T? Read<T>(object? value, string name) => value switch
    {
        T held => held,
        null => default,
        _ => (T)Convert(value, typeof(T), name),
    };

    /// <inheritdoc cref="Read{T}"/>
    internal static object? Read(object? value, Type type, string name) => value switch
    {
        null => EmptyValue(type),
        _ when type.IsInstanceOfType(value) => value,
        _ => Convert(value, type, name),
    };

    /// <summary>What stands for "no value" in a kind: zeros, or no object.</summary>
    internal static object? EmptyValue(Type type) => type.IsValueType ? RuntimeHelpers.GetUninitializedObject(type) : null;

    private static object Convert(object value, Type type, string name)
    {
        try
        {
            if (IsSimple(value.GetType()) && IsSimple(type))
            {
                return value is float number && type == typeof(string)
                    ? number.ToString("G7", CultureInfo.InvariantCulture)
                    : System.Convert.ChangeType(value, type, CultureInfo.InvariantCulture);
            }
        }
        catch (InvalidCastException)
        {
        }

        throw new InvalidCastException($"Can't cast value '{value}' of node '{name}' to type '{type.Name}'");
    }

    private static bool IsSimple(Type type) => type.IsPrimitive || type == typeof(string);
}
