using Nexo;
using Quenza.Content.QLocalization;

namespace Vrelworks.Orchado;

/// <summary>Shows how each language formats numbers, currencies, dates and durations.</summary>
internal sealed class LanguagesPage : DeveloperPage
{
    private string _code = LocaleSamples.Codes[0];

    public override string Name => "Languages";

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Actions(5, [.. LocaleSamples.Codes.Select(code => (code, (Action)(() => Show(code))))]);
        yield return Ui.Heading(_code);
        foreach (var line in LocaleSamples.For(_code))
        {
            yield return Ui.Plain(line);
        }
    }

    private void Show(string code)
    {
        _code = code;
        Renew();
    }
}
