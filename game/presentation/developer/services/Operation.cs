using System.Reflection;

namespace Vrelworks.Orchado;

/// <summary>A method of a service that developers can call.</summary>
/// <param name="name">The name in the list of operations. It distinguishes overloads.</param>
internal sealed class Operation(MethodInfo method, string name)
{
    private const string GetterPrefix = "get_";

    public string Name => name;

    /// <summary>Returns the operations of a service, in the order of their declaration.</summary>
    public static Operation[] FindAll(ServiceEntry service) =>
    [
        .. service.Type.GetMethods(BindingFlags.Public | BindingFlags.Instance)
            .Where(method => (IsListedSynchronousMethod(method, service) || typeof(Task).IsAssignableFrom(method.ReturnType) || IsListedCallbackMethod(method, service)) && service.Lists(method.Name))
            .GroupBy(static method => method.Name)
            .SelectMany(static forms => forms.Select(form => new Operation(form, GetUniqueName(form, forms.MinBy(static other => other.GetParameters().Length)!)))),
    ];

    /// <summary>
    /// Returns whether a synchronous method is an operation. Property getters are included. <see cref="IDisposable.Dispose"/>, which would
    /// end the service, and the methods of <see cref="object"/> are not.
    /// </summary>
    private static bool IsListedSynchronousMethod(MethodInfo method, ServiceEntry service) =>
        service.ListsSynchronousMethods
        && (!method.IsSpecialName || method.Name.StartsWith(GetterPrefix, StringComparison.Ordinal))
        && method.DeclaringType != typeof(object)
        && method.Name != nameof(IDisposable.Dispose);

    private static bool IsListedCallbackMethod(MethodInfo method, ServiceEntry service) =>
        service.ListsCallbackMethods
        && method is { IsGenericMethod: false, IsSpecialName: false }
        && method.GetParameters().Any(static parameter => CallbackArgument.IsCallback(parameter.ParameterType));

    /// <summary>
    /// Returns a unique name for an overload. It lists the parameters that the shortest overload lacks, or the first parameter type that
    /// differs.
    /// </summary>
    private static string GetUniqueName(MethodInfo method, MethodInfo shortest)
    {
        var (given, usual) = (method.GetParameters(), shortest.GetParameters());
        var more = given.Select(static parameter => parameter.Name).Except(usual.Select(static parameter => parameter.Name)).ToArray();
        var name = method.Name.EndsWith("Async", StringComparison.Ordinal) ? method.Name[..^"Async".Length]
            : method.Name.StartsWith(GetterPrefix, StringComparison.Ordinal) ? method.Name[GetterPrefix.Length..]
            : method.Name;
        return more.Length > 0 ? $"{name} + {string.Join(", ", more)}"
            : given.Zip(usual).FirstOrDefault(static pair => pair.First.ParameterType != pair.Second.ParameterType).First?.ParameterType is { } other ? $"{name} ({GetTypeName(other)})"
            : name;
    }

    private static string GetTypeName(Type type) => (TextParser.GetElementTypes(type)?[0] ?? type).Name;

    /// <summary>Creates the input fields for the parameters.</summary>
    public Argument[] CreateArguments(ArgumentFactory form) =>
    [
        .. method.GetParameters().Select(parameter =>
            CallbackArgument.IsCallback(parameter.ParameterType) ? new CallbackArgument(parameter.Name!, parameter.ParameterType) : form.Create(parameter)),
    ];

    /// <summary>Calls the method and returns its result, whether it comes directly, from a task or in a callback.</summary>
    public async Task<object?> Call(object service, IEnumerable<Argument> arguments)
    {
        var end = new TaskCompletionSource<object?>();
        object?[] given = [.. arguments.Select(argument => argument is CallbackArgument callback ? callback.CreateCallback(end) : argument.Read())];
        var answer = method.Invoke(service, BindingFlags.DoNotWrapExceptions, null, given, null);
        if (given.OfType<Delegate>().Any())
        {
            return await end.Task;
        }

        if (answer is not Task task)
        {
            return method.ReturnType == typeof(void) ? "Done" : answer;
        }

        await task;
        return task.GetType().GetProperty("Result")?.GetValue(task);
    }
}
