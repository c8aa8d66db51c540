using Nexo;

namespace Vrelworks.Orchado;

/// <summary>
/// An argument that the developer enters in several fields: the members of an object, or the only entry of a list or dictionary. Its value
/// is null if all fields are empty.
/// </summary>
internal sealed class CompositeArgument(string name, IReadOnlyList<Argument> parts, Func<object?[], object?> create) : Argument(name)
{
    public override bool IsEmpty => parts.All(static part => part.IsEmpty);

    public override object? Read() => IsEmpty ? null : create([.. parts.Select(static part => part.Read())]);

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Box(Name, Styles.PalePanel).FillWidth().Padding(new Insets(20, 12, 12, 16)).Column(gap: 10).Children(
            [Ui.PlainText(Name), .. parts.SelectMany(static part => part.Build())]);
    }
}
