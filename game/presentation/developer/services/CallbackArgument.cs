using System.Linq.Expressions;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A callback through which an operation returns its result. The first callback that is called completes the operation.</summary>
internal sealed class CallbackArgument(string name, Type type) : Argument(name)
{
    public override bool IsEmpty => true;

    public static bool IsCallback(Type type) => typeof(Delegate).IsAssignableFrom(type);

    public override object? Read() => null;

    public override IEnumerable<SceneObject?> Build() => [];

    /// <summary>Creates a callback of the required type that passes its arguments on as the result.</summary>
    public Delegate CreateCallback(TaskCompletionSource<object?> end)
    {
        var values = type.GetMethod("Invoke")!.GetParameters().Select(static value => Expression.Parameter(value.ParameterType, value.Name)).ToArray();
        var answer = (object?[] given) => end.TrySetResult(Name.StartsWith("error", StringComparison.OrdinalIgnoreCase)
            ? $"Error {string.Join(", ", given)}"
            : given.Length == 1 ? given[0] : given);
        var call = Expression.Invoke(
            Expression.Constant(answer), Expression.NewArrayInit(typeof(object), values.Select(static value => Expression.Convert(value, typeof(object)))));
        return Expression.Lambda(type, Expression.Block(typeof(void), call), values).Compile();
    }
}
