using System.Reflection;

namespace Vrelworks.Orchado;

/// <summary>Something that a service can be asked.</summary>
/// <param name="name">Tells it from others of the same name.</param>
internal sealed class Operation(MethodInfo method, string name)
{
    public string Name => name;

    /// <summary>All that a service offers, as it is declared.</summary>
    public static Operation[] Of(ServiceRow service) =>
    [
        .. service.Type.GetMethods(BindingFlags.Public | BindingFlags.Instance)
            .Where(method => (service.AnswersAtOnce || typeof(Task).IsAssignableFrom(method.ReturnType)) && service.Offers(method.Name))
            .GroupBy(static method => method.Name)
            .SelectMany(static forms => forms.Select(form => new Operation(form, NameOf(form, forms.MinBy(static other => other.GetParameters().Length)!)))),
    ];

    /// <summary>A longer form is named with what it takes besides.</summary>
    private static string NameOf(MethodInfo method, MethodInfo shortest)
    {
        var more = method.GetParameters().Select(static parameter => parameter.Name).Except(shortest.GetParameters().Select(static parameter => parameter.Name)).ToArray();
        var name = method.Name.EndsWith("Async", StringComparison.Ordinal) ? method.Name[..^"Async".Length] : method.Name;
        return more.Length == 0 ? name : $"{name} + {string.Join(", ", more)}";
    }

    public Argument[] AskFor(ArgumentForm form) => [.. method.GetParameters().Select(form.For)];

    /// <summary>Ends with the answer.</summary>
    public async Task<object?> Call(object service, IEnumerable<Argument> arguments)
    {
        var answer = method.Invoke(service, BindingFlags.DoNotWrapExceptions, null, [.. arguments.Select(static argument => argument.Read())], null);
        if (answer is not Task task)
        {
            return answer;
        }

        await task;
        return task.GetType().GetProperty("Result")?.GetValue(task);
    }
}
