using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A value that is written as a text. A secret that is known already is used without being shown.</summary>
/// <param name="place">Where it belongs, for what is remembered.</param>
internal sealed class TextArgument(string name, Type type, string place, Recollection recollection) : Argument(name)
{
    private string _text = recollection.Find(place, out var isSecret) is var known && isSecret ? SecretMask.Mask : known;

    public override bool IsEmpty => _text.Length == 0;

    public override object? Read()
    {
        if (_text == SecretMask.Mask)
        {
            return TextValue.Read(recollection.Find(place, out _), type);
        }

        recollection.Keep(place, _text);
        return TextValue.Read(_text, type);
    }

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Setting(Name, _text, written => _text = written, TextValue.HintOf(type));
    }
}
