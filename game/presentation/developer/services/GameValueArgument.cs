using Nexo;

namespace Vrelworks.Orchado;

/// <summary>An argument whose value is read from the running game, so that the developer need not enter it.</summary>
internal sealed class GameValueArgument(string name, Func<object?> read) : Argument(name)
{
    public override bool IsEmpty => true;

    public override object? Read() => read();

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.PlainText($"{Name}: taken from the running game");
    }
}
