namespace Outside.Phone;

/// <summary>
/// The members of a simulated Java class or object, which are accessed by name. Subclasses override <see cref="Invoke"/> and
/// <see cref="ReadField"/>, and pass unknown names to the base class.
/// </summary>
public abstract class JavaMembers
{
    /// <summary>Calls a method. Numbers keep their type, so an <c>int</c> argument does not match a <c>long</c> parameter.</summary>
    public virtual JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) =>
        throw new JavaException($"{this} has no method '{method}' for {arguments.Length} arguments of these types.");

    public virtual JavaValue ReadField(string field) => throw new JavaException($"{this} has no field '{field}'.");
}

/// <summary>A simulated Java class, with its static members and its constructor.</summary>
public abstract class JavaClass : JavaMembers
{
    public T? CallStatic<T>(string method, params ReadOnlySpan<object?> arguments) => Invoke(method, arguments).As<T>();

    public void CallStatic(string method, params ReadOnlySpan<object?> arguments) => Invoke(method, arguments);

    public T? GetStatic<T>(string field) => ReadField(field).As<T>();

    /// <summary>
    /// Creates an object of this Java class. Throws a <see cref="JavaException"/> if no constructor matches the arguments.
    /// </summary>
    public virtual JavaObject CreateObject(params ReadOnlySpan<object?> arguments) =>
        throw new JavaException($"{this} has no constructor for {arguments.Length} arguments of these types.");
}

/// <summary>A simulated Java object.</summary>
public abstract class JavaObject : JavaMembers
{
    public T? Call<T>(string method, params ReadOnlySpan<object?> arguments) => Invoke(method, arguments).As<T>();

    public void Call(string method, params ReadOnlySpan<object?> arguments) => Invoke(method, arguments);

    public T? Get<T>(string field) => ReadField(field).As<T>();

    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => method switch
    {
        "hashCode" when arguments.IsEmpty => GetHashCode(),
        "toString" when arguments.IsEmpty => ToString(),
        _ => base.Invoke(method, arguments),
    };
}

/// <summary>Base class of objects that implement a Java interface in C#, so that simulated Java code can call the program.</summary>
public abstract class JavaProxy(string javaInterface) : JavaObject
{
    public string JavaInterface => javaInterface;
}
