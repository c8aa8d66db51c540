using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A value that the game has and nobody needs to write.</summary>
internal sealed class GivenArgument(string name, Func<object?> read) : Argument(name)
{
    public override bool IsEmpty => true;

    public override object? Read() => read();

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Plain($"{Name}: the present one");
    }
}
