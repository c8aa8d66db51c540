using System.Linq.Expressions;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A callback that receives the result of an operation. The first callback that is called completes the operation.</summary>
internal sealed class CallbackArgument(string name, Type type) : Argument(name)
{
    public override bool IsEmpty => true;

    private bool IsErrorCallback => Name.StartsWith("error", StringComparison.OrdinalIgnoreCase);

    public static bool IsCallback(Type type) => typeof(Delegate).IsAssignableFrom(type);

    public override object? Read() => null;

    public override IEnumerable<SceneObject?> Build() => [];

    /// <summary>
    /// Creates a callback of the required type. When it is called, the operation is complete, and the callback's arguments are the result.
    /// </summary>
    public Delegate CreateCallback(TaskCompletionSource<object?> completion)
    {
        var parameters = type.GetMethod("Invoke")!.GetParameters()
            .Select(static parameter => Expression.Parameter(parameter.ParameterType, parameter.Name))
            .ToArray();
        var arguments = Expression.NewArrayInit(
            typeof(object), parameters.Select(static parameter => Expression.Convert(parameter, typeof(object))));
        var call = Expression.Invoke(Expression.Constant((Action<object?[]>)Complete), arguments);
        return Expression.Lambda(type, call, parameters).Compile();

        void Complete(object?[] values)
        {
            if (IsErrorCallback)
            {
                completion.TrySetResult($"Error {string.Join(", ", values)}");
            }
            else
            {
                completion.TrySetResult(values.Length == 1 ? values[0] : values);
            }
        }
    }
}
