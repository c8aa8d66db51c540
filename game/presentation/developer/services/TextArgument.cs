using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A value that is written as a text.</summary>
/// <param name="place">Where it belongs, for what is remembered.</param>
/// <param name="usual">Stands there when nothing is known.</param>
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
