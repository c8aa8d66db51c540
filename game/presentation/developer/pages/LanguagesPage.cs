using Nexo;
using Quenza.Content.QLocalization;

namespace Vrelworks.Orchado;

/// <summary>How each language writes numbers, amounts, dates and lengths of time.</summary>
internal sealed class LanguagesPage : DeveloperPage
{
    private string _code = LocaleSamples.LocaleCodes[0];

    public override string Name => "Languages";

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Actions(5, [.. LocaleSamples.LocaleCodes.Select(code => (code, (Action)(() => Show(code))))]);
        yield return Ui.Heading(_code);
        foreach (var line in LocaleSamples.GetSamples(_code))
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
