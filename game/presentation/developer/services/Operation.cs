using System.Reflection;

namespace Vrelworks.Orchado;

/// <summary>Something that a service can be asked.</summary>
/// <param name="name">Tells it from others of the same name.</param>
internal sealed class Operation(MethodInfo method, string name)
{
    private const string Getter = "get_";

    public string Name => name;

    /// <summary>All that a service offers, as it is declared.</summary>
    public static Operation[] Of(ServiceRow service) =>
    [
        .. service.Type.GetMethods(BindingFlags.Public | BindingFlags.Instance)
            .Where(method => (AnswersAtOnce(method, service) || typeof(Task).IsAssignableFrom(method.ReturnType) || AnswersInCallbacks(method, service)) && service.Offers(method.Name))
            .GroupBy(static method => method.Name)
            .SelectMany(static forms => forms.Select(form => new Operation(form, NameOf(form, forms.MinBy(static other => other.GetParameters().Length)!)))),
    ];

    /// <summary>Values count as operations without arguments. What ends the service does not, and neither does what every object has.</summary>
    private static bool AnswersAtOnce(MethodInfo method, ServiceRow service) =>
        service.AnswersAtOnce
        && (!method.IsSpecialName || method.Name.StartsWith(Getter, StringComparison.Ordinal))
        && method.DeclaringType != typeof(object)
        && method.Name != nameof(IDisposable.Dispose);

    private static bool AnswersInCallbacks(MethodInfo method, ServiceRow service) =>
        service.AnswersInCallbacks
        && method is { IsGenericMethod: false, IsSpecialName: false }
        && method.GetParameters().Any(static parameter => CallbackArgument.Fits(parameter.ParameterType));

    /// <summary>A longer form is named with what it takes besides, and one that only takes other kinds of values with the first of these.</summary>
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

    public Argument[] AskFor(ArgumentForm form) =>
    [
        .. method.GetParameters().Select(parameter =>
            CallbackArgument.Fits(parameter.ParameterType) ? new CallbackArgument(parameter.Name!, parameter.ParameterType) : form.For(parameter)),
    ];

    /// <summary>Ends with the answer.</summary>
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
