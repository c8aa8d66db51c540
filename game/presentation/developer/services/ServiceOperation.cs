using System.Reflection;

namespace Vrelworks.Orchado;

/// <summary>A service method that developers can call in the console.</summary>
/// <param name="name">The name in the list of operations. It distinguishes overloads.</param>
internal sealed class ServiceOperation(MethodInfo method, string name)
{
    private const string GetterPrefix = "get_";
    private const string AsyncSuffix = "Async";

    public string Name => name;

    /// <summary>Returns the operations of a service, in the order of their declaration.</summary>
    public static ServiceOperation[] FindAll(ServiceEntry service) =>
    [
        .. service.Type.GetMethods(BindingFlags.Public | BindingFlags.Instance)
            .Where(method => IsOperation(method, service))
            .GroupBy(static method => method.Name)
            .SelectMany(CreateOverloads),
    ];

    /// <summary>Creates the input fields for the parameters.</summary>
    public Argument[] CreateArguments(ArgumentFactory factory)
    {
        return [.. method.GetParameters().Select(CreateArgument)];

        Argument CreateArgument(ParameterInfo parameter) => CallbackArgument.IsCallback(parameter.ParameterType)
            ? new CallbackArgument(parameter.Name!, parameter.ParameterType)
            : factory.Create(parameter);
    }

    /// <summary>
    /// Calls the method and waits for its result, which can be a returned value, the result of a task or an argument of a callback.
    /// </summary>
    public async Task<object?> Call(object service, IEnumerable<Argument> arguments)
    {
        var callbackResult = new TaskCompletionSource<object?>();
        object?[] values = [.. arguments.Select(GetValue)];
        var result = method.Invoke(service, BindingFlags.DoNotWrapExceptions, null, values, null);

        var hasCallback = values.OfType<Delegate>().Any();
        if (hasCallback)
        {
            return await callbackResult.Task;
        }

        if (result is Task task)
        {
            await task;
            return task.GetType().GetProperty("Result")?.GetValue(task);
        }

        return method.ReturnType == typeof(void) ? "Done" : result;

        object? GetValue(Argument argument) => argument is CallbackArgument callback ? callback.CreateCallback(callbackResult) : argument.Read();
    }

    private static bool IsOperation(MethodInfo method, ServiceEntry service)
    {
        var isAsynchronous = typeof(Task).IsAssignableFrom(method.ReturnType);
        var isListedKind = isAsynchronous || IsListedSynchronousMethod(method, service) || IsListedCallbackMethod(method, service);
        return isListedKind && service.Lists(method.Name);
    }

    /// <summary>
    /// Returns whether a synchronous method is listed as an operation. Includes property getters, but excludes the methods of
    /// <see cref="object"/>, and <see cref="IDisposable.Dispose"/>, which would end the service.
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

    private static IEnumerable<ServiceOperation> CreateOverloads(IGrouping<string, MethodInfo> overloads)
    {
        var shortest = overloads.MinBy(static method => method.GetParameters().Length)!;
        return overloads.Select(method => new ServiceOperation(method, GetUniqueName(method, shortest)));
    }

    /// <summary>
    /// Returns a unique name for an overloaded method. The name lists the parameters that the shortest overload does not have, or the first
    /// parameter type that differs.
    /// </summary>
    private static string GetUniqueName(MethodInfo method, MethodInfo shortestOverload)
    {
        var shortName = GetShortName(method.Name);
        var parameters = method.GetParameters();
        var shortestParameters = shortestOverload.GetParameters();

        var additionalParameterNames = parameters.Select(static parameter => parameter.Name)
            .Except(shortestParameters.Select(static parameter => parameter.Name))
            .ToArray();
        if (additionalParameterNames.Length > 0)
        {
            return $"{shortName} + {string.Join(", ", additionalParameterNames)}";
        }

        var differentParameter = parameters.Zip(shortestParameters)
            .FirstOrDefault(static pair => pair.First.ParameterType != pair.Second.ParameterType)
            .First;
        return differentParameter == null ? shortName : $"{shortName} ({GetTypeName(differentParameter.ParameterType)})";
    }

    private static string GetShortName(string methodName)
    {
        if (methodName.EndsWith(AsyncSuffix, StringComparison.Ordinal))
        {
            return methodName[..^AsyncSuffix.Length];
        }

        var isGetter = methodName.StartsWith(GetterPrefix, StringComparison.Ordinal);
        return isGetter ? methodName[GetterPrefix.Length..] : methodName;
    }

    /// <summary>Returns the name of a type, or of the element type for a collection.</summary>
    private static string GetTypeName(Type type) => (ValueParser.GetElementTypes(type)?[0] ?? type).Name;
}
