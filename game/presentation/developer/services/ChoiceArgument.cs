using Nexo;

namespace Vrelworks.Orchado;

/// <summary>An argument that the developer selects from a list.</summary>
internal sealed class ChoiceArgument(string name, (string Name, object? Value)[] choices, int selectedIndex) : Argument(name)
{
    private int _selectedIndex = selectedIndex;

    /// <summary>Always true, because one entry of the list is always selected, even if the developer has not chosen it.</summary>
    public override bool IsEmpty => true;

    public override object? Read() => choices[_selectedIndex].Value;

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Setting(Name, [.. choices.Select(static choice => choice.Name)], _selectedIndex, index => _selectedIndex = index);
    }
}
