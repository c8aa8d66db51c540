/*
 * Shows samples for one language at a time: a button stores its code and rebuilds the page, and
 * Build then reads the samples for that code.
 */
using Nexo;
using Quenza.Content.QLocalization;

namespace Vrelworks.Orchado;

/// <summary>Shows how each language formats numbers, currencies, dates and durations.</summary>
internal sealed class LanguagesPage : DeveloperPage
{
    private string _languageCode = LocaleSamples.LocaleCodes[0];

    public override string Name => "Languages";

    public override IEnumerable<SceneObject?> Build()
    {
        yield return Ui.Buttons(columnCount: 5, [.. LocaleSamples.LocaleCodes.Select(code => (code, (Action)(() => ShowLanguage(code))))]);
        yield return Ui.Heading(_languageCode);
        foreach (var line in LocaleSamples.GetSamples(_languageCode))
        {
            yield return Ui.PlainText(line);
        }
    }

    private void ShowLanguage(string code)
    {
        _languageCode = code;
        // The heading and the samples are plain values taken while Build runs, so changing the
        // field alone would not update them.
        Rebuild();
    }
}
