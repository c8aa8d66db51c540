/*
 * Asks the player for consent to the use of their data and passes the answer to onAnswer. Ask
 * offers to deny or accept everything, or leads on to Choose, which can also be opened directly
 * and shows a switch for each company that is not essential. The answer consists of the kind of
 * interaction and a function that tells for a company whether it is allowed. Each button closes
 * its dialog first and acts in the callback of Close.
 */
using Kit;
using Nexo;

namespace Outside.Consent;

/// <summary>The platform's two screens over the running game: one question about all companies, and a switch for each.</summary>
/// <param name="onUnchanged">What it means when the player leaves without an answer; none where he cannot.</param>
internal sealed class ConsentLayers(ConsentRecord record, Action<ConsentInteraction, Func<ConsentCompany, bool>> onAnswer, Action? onUnchanged)
{
    private const float Highest = 910;

    /// <summary>Lets the mark around a chosen switch be seen.</summary>
    private const float Margin = 26;

    private readonly ConsentTexts _texts = ConsentTexts.Read();
    /// <summary>
    /// Filled while Choose builds its list. The save button reads the switches from here.
    /// </summary>
    private readonly Dictionary<ConsentCompany, Toggle> _switches = [];

    public void Ask()
    {
        var dialog = Open(_texts.QuestionTitle);
        dialog.Show(
            Ui.Badge(_texts.Practice),
            Ui.ScrollingText(_texts.Question, Highest).FontSizeInWideWindow(Styles.Body.Size),
            Ui.DialogButtons(DenyAll(dialog), AcceptAll(dialog)),
            Ui.Button(_texts.Choose, Styles.Cream).FillWidth().OnClick(() => dialog.Close(Choose)));
    }

    public void Choose()
    {
        var dialog = Open(_texts.ChoiceTitle);
        // The spread runs Group and Switch for all companies at once, so _switches is complete
        // before the dialog is shown. The function given to onAnswer reads the switches only when
        // it is called, and returns false for a company without a switch, such as an essential
        // one.
        dialog.Show(
            Ui.Badge(_texts.Practice),
            Ui.Scroll("companies").FillWidth(-Margin).Padding(new Insets(Margin, 0)).FitHeight(Highest).Column(gap: 6).With<ListEdgeFade>().Children(
                [.. ConsentCompanies.All.GroupBy(static company => company.Purpose).SelectMany(Group)]),
            Ui.DialogButtons(DenyAll(dialog), AcceptAll(dialog)),
            Ui.Button(_texts.Save, Styles.Green).FillWidth().OnClick(() =>
                dialog.Close(() => onAnswer(ConsentInteraction.Granular, company => _switches.TryGetValue(company, out var isOn) && isOn.IsOn))));
    }

    private Dialog Open(string title) => new(title) { OnCancel = onUnchanged };

    private UiBuilder DenyAll(Dialog dialog) =>
        Ui.Button(_texts.DenyAll, Styles.Orange).OnClick(() => dialog.Close(() => onAnswer(ConsentInteraction.DenyAll, static _ => false)));

    // Neither answer looks more welcome than the other.
    private UiBuilder AcceptAll(Dialog dialog) =>
        Ui.Button(_texts.AcceptAll, Styles.Orange).OnClick(() => dialog.Close(() => onAnswer(ConsentInteraction.AcceptAll, static _ => true)));

    /// <summary>
    /// Yields a heading and then one row per company. Essential companies appear as plain text,
    /// because the player cannot refuse them.
    /// </summary>
    private IEnumerable<SceneObject?> Group(IGrouping<ConsentPurpose, ConsentCompany> companies)
    {
        yield return Ui.Box("purpose").FillWidth().Padding(new Insets(0, 0, 0, companies.Key == ConsentPurpose.Essential ? 0 : 30)).Column().Children(
            Line(_texts.Of(companies.Key), Styles.Headline with { Size = 44 }));
        foreach (var company in companies)
        {
            yield return companies.Key == ConsentPurpose.Essential ? Line(company.Name, Styles.Body) : Switch(company);
        }
    }

    private static UiBuilder Line(string text, TextStyle look) =>
        Ui.Text(text, look).FillWidth().With<Label>(static label => (label.Wraps, label.Alignment) = (true, TextAlignment.Left));

    private UiBuilder Switch(ConsentCompany company)
    {
        var line = Ui.Switch(company.Name, out var isAllowed);
        isAllowed.IsOn = record.Allows(company);
        // Assigning by key replaces the switch of an earlier dialog, where Add would throw if
        // Choose ran twice.
        _switches[company] = isAllowed;
        return line;
    }
}
