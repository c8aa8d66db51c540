using Nexo;

namespace Vrelworks.Orchado;

/// <summary>An argument that the developer enters as text.</summary>
/// <param name="path">The path under which the value is stored in <see cref="ValueHistory"/>.</param>
/// <param name="defaultText">The initial text if no value is stored.</param>
internal sealed class TextArgument(string name, Type type, string path, ValueHistory valueHistory, string defaultText) : Argument(name)
{
    private string _text = valueHistory.Find(path) ?? defaultText;

    public override bool IsEmpty => _text.Length == 0;

    public override object? Read()
    {
        valueHistory.Store(path, _text);
        return ValueParser.Parse(_text, type);
    }

    public override IEnumerable<SceneObject?> Build()
    {
        var setting = Ui.Setting(Name, _text, text => _text = text, ValueParser.GetHint(type));
        var field = setting.Object.GetInChildren<TextField>(true)!;
        field.IsPassword = ValueHistory.IsSecret(path);
        yield return setting;
    }
}
