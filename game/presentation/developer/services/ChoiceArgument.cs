using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A value that is one of a few.</summary>
internal sealed class ChoiceArgument(string name, (string Name, object? Value)[] choices, int chosen) : Argument(name)
{
    private int _chosen = chosen;

    /// <summary>Always true: something is always chosen, which does not say that anything is wanted.</summary>
    public override bool IsEmpty => true;

    public override object? Read() => choices[_chosen].Value;

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Setting(Name, [.. choices.Select(static choice => choice.Name)], _chosen, number => _chosen = number);
    }
}
