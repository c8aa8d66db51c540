using System.Reflection;

namespace Vrelworks.Orchado;

/// <summary>A method of a service that developers can call.</summary>
/// <param name="name">The name in the list of operations. It distinguishes overloads.</param>
internal sealed class Operation(MethodInfo method, string name)
{
    private const string Getter = "get_";

    public string Name => name;

    /// <summary>Returns the operations of a service, in the order of their declaration.</summary>
    public static Operation[] Of(ServiceRow service) =>
    [
        .. service.Type.GetMethods(BindingFlags.Public | BindingFlags.Instance)
            .Where(method => (AnswersAtOnce(method, service) || typeof(Task).IsAssignableFrom(method.ReturnType) || AnswersInCallbacks(method, service)) && service.Offers(method.Name))
            .GroupBy(static method => method.Name)
            .SelectMany(static forms => forms.Select(form => new Operation(form, NameOf(form, forms.MinBy(static other => other.GetParameters().Length)!)))),
    ];

    /// <summary>
    /// Returns whether a synchronous method is an operation. Property getters are included. <see cref="IDisposable.Dispose"/>, which would
    /// end the service, and the methods of <see cref="object"/> are not.
    /// </summary>
    private static bool AnswersAtOnce(MethodInfo method, ServiceRow service) =>
        service.AnswersAtOnce
        && (!method.IsSpecialName || method.Name.StartsWith(Getter, StringComparison.Ordinal))
        && method.DeclaringType != typeof(object)
        && method.Name != nameof(IDisposable.Dispose);

    private static bool AnswersInCallbacks(MethodInfo method, ServiceRow service) =>
        service.AnswersInCallbacks
        && method is { IsGenericMethod: false, IsSpecialName: false }
        && method.GetParameters().Any(static parameter => CallbackArgument.Fits(parameter.ParameterType));

    /// <summary>
    /// Returns a unique name for an overload. It lists the parameters that the shortest overload lacks, or the first parameter type that
    /// differs.
    /// </summary>
    private static string NameOf(MethodInfo method, MethodInfo shortest)
    {
        var (given, usual) = (method.GetParameters(), shortest.GetParameters());
        var more = given.Select(static parameter => parameter.Name).Except(usual.Select(static parameter => parameter.Name)).ToArray();
        var name = method.Name.EndsWith("Async", StringComparison.Ordinal) ? method.Name[..^"Async".Length]
            : method.Name.StartsWith(Getter, StringComparison.Ordinal) ? method.Name[Getter.Length..]
            : method.Name;
        return more.Length > 0 ? $"{name} + {string.Join(", ", more)}"
            : given.Zip(usual).FirstOrDefault(static pair => pair.First.ParameterType != pair.Second.ParameterType).First?.ParameterType is { } other ? $"{name} ({KindOf(other)})"
            : name;
    }

    private static string KindOf(Type type) => (TextValue.ElementsOf(type)?[0] ?? type).Name;

    /// <summary>Creates the input fields for the parameters.</summary>
    public Argument[] AskFor(ArgumentForm form) =>
    [
        .. method.GetParameters().Select(parameter =>
            CallbackArgument.Fits(parameter.ParameterType) ? new CallbackArgument(parameter.Name!, parameter.ParameterType) : form.For(parameter)),
    ];

    /// <summary>Calls the method and returns its result, whether it comes directly, from a task or in a callback.</summary>
    public async Task<object?> Call(object service, IEnumerable<Argument> arguments)
    {
        var end = new TaskCompletionSource<object?>();
        object?[] given = [.. arguments.Select(argument => argument is CallbackArgument callback ? callback.Answering(end) : argument.Read())];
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
