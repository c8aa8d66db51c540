namespace Outside.Phone;

/// <summary>
/// Methods and fields that are found by their names. A stand-in overrides these with one switch over the names; the rest goes to the base.
/// </summary>
public abstract class JavaMembers
{
    /// <summary>Calls a method; the caller's typed forms come here. Numbers keep their type: an int is no long.</summary>
    public virtual JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) =>
        throw new JavaException($"{this} has no method '{method}' for {arguments.Length} arguments of that kind.");

    public virtual JavaValue Read(string field) => throw new JavaException($"{this} has no field '{field}'.");
}

/// <summary>A class of the phone: its static members, and its constructor.</summary>
public abstract class JavaClass : JavaMembers
{
    public T? CallStatic<T>(string method, params ReadOnlySpan<object?> arguments) => Invoke(method, arguments).As<T>();

    public void CallStatic(string method, params ReadOnlySpan<object?> arguments) => Invoke(method, arguments);

    public T? GetStatic<T>(string field) => Read(field).As<T>();

    /// <summary>Makes an object of this class.</summary>
    public virtual JavaObject New(params ReadOnlySpan<object?> arguments) =>
        throw new JavaException($"{this} cannot be made from {arguments.Length} arguments of that kind.");
}

/// <summary>An object of the phone, or one that stands for something there.</summary>
public abstract class JavaObject : JavaMembers
{
    public T? Call<T>(string method, params ReadOnlySpan<object?> arguments) => Invoke(method, arguments).As<T>();

    public void Call(string method, params ReadOnlySpan<object?> arguments) => Invoke(method, arguments);

    public T? Get<T>(string field) => Read(field).As<T>();

    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "hashCode" when arguments.IsEmpty => GetHashCode(),
        "toString" when arguments.IsEmpty => ToString(),
        _ => base.Invoke(method, arguments),
    };
}

/// <summary>An object that the program hands over to the phone as an implementation of one of its interfaces.</summary>
public abstract class JavaProxy(string javaInterface) : JavaObject
{
    public string JavaInterface => javaInterface;
}
