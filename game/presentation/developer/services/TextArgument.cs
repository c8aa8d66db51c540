using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A value that is entered as text.</summary>
/// <param name="place">The path under which the value is stored in <see cref="Recollection"/>.</param>
/// <param name="usual">The initial text if no value is stored.</param>
internal sealed class TextArgument(string name, Type type, string place, Recollection recollection, string usual) : Argument(name)
{
    private string _text = recollection.Find(place) ?? usual;

    public override bool IsEmpty => _text.Length == 0;

    public override object? Read()
    {
        recollection.Keep(place, _text);
        return TextValue.Read(_text, type);
    }

    public override IEnumerable<SceneObject?> Build()
    {
        var line = Ui.Setting(Name, _text, written => _text = written, TextValue.HintOf(type));
        line.Object.GetInChildren<TextField>(true)!.IsPassword = Recollection.IsSecret(place);
        yield return line;
    }
}
