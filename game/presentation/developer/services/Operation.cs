using System.Reflection;

namespace Vrelworks.Orchado;

/// <summary>Something that a service can be asked.</summary>
internal sealed class Operation(MethodInfo method, bool isOverloaded)
{
    /// <summary>With its parameters where others have the same name.</summary>
    public string Name { get; } = isOverloaded ? $"{method.Name} ({string.Join(", ", method.GetParameters().Select(static parameter => parameter.Name))})" : method.Name;

    /// <summary>All that a service offers, as it is declared.</summary>
    public static Operation[] Of(ServiceRow service)
    {
        var methods = service.Type.GetMethods(BindingFlags.Public | BindingFlags.Instance)
            .Where(method => typeof(Task).IsAssignableFrom(method.ReturnType)
                && (service.Beginnings.Length == 0 || service.Beginnings.Any(beginning => method.Name.StartsWith(beginning, StringComparison.Ordinal))))
            .ToArray();
        return [.. methods.Select(method => new Operation(method, methods.Count(other => other.Name == method.Name) > 1))];
    }

    public Argument[] AskFor(ArgumentForm form) => [.. method.GetParameters().Select(form.For)];

    /// <summary>Ends with the answer.</summary>
    public async Task<object?> Call(object service, IEnumerable<Argument> arguments)
    {
        var task = (Task)method.Invoke(service, BindingFlags.DoNotWrapExceptions, null, [.. arguments.Select(static argument => argument.Read())], null)!;
        await task;
        return task.GetType().GetProperty("Result")?.GetValue(task);
    }
}
