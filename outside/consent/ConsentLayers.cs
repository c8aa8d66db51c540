using Kit;
using Nexo;

namespace Outside.Consent;

/// <summary>The consent platform's two dialogs over the running game: a question about all companies, and a switch for each company.</summary>
/// <param name="onUnchanged">Called when the player closes the dialog without deciding. If null, they have to decide.</param>
internal sealed class ConsentLayers(ConsentRecord record, Action<ConsentInteraction, Func<ConsentCompany, bool>> onAnswer, Action? onUnchanged)
{
    private const float Highest = 910;

    /// <summary>Leaves space for the focus mark around a selected switch.</summary>
    private const float Margin = 26;

    private readonly ConsentTexts _texts = ConsentTexts.Read();
    private readonly Dictionary<ConsentCompany, Toggle> _switches = [];

    public void Ask()
    {
        var dialog = Open(_texts.QuestionTitle);
        dialog.Show(
            Ui.Badge(_texts.Practice),
            Ui.Reading(_texts.Question, Highest).InWide(Styles.Body.Size),
            Ui.Answers(DenyAll(dialog), AcceptAll(dialog)),
            Ui.Button(_texts.Choose, Styles.Cream).Wide().OnClick(() => dialog.Close(Choose)));
    }

    public void Choose()
    {
        var dialog = Open(_texts.ChoiceTitle);
        dialog.Show(
            Ui.Badge(_texts.Practice),
            Ui.Scroll("companies").Wide(-Margin).Pad(new Insets(Margin, 0)).GrowTo(Highest).Column(gap: 6).With<ListEdges>().Children(
                [.. ConsentCompanies.All.GroupBy(static company => company.Purpose).SelectMany(Group)]),
            Ui.Answers(DenyAll(dialog), AcceptAll(dialog)),
                    Ui.Button(_texts.Save, Styles.Green).Wide().OnClick(() => dialog.Close(() => onAnswer(ConsentInteraction.Granular, IsSwitchedOn))));
    }

    private bool IsSwitchedOn(ConsentCompany company) => _switches.TryGetValue(company, out var toggle) && toggle.IsOn;

    private Dialog Open(string title) => new(title) { Refused = onUnchanged };

    private UiBuilder DenyAll(Dialog dialog) =>
        Ui.Button(_texts.DenyAll, Styles.Orange).OnClick(() => dialog.Close(() => onAnswer(ConsentInteraction.DenyAll, static _ => false)));

    // Both buttons have the same colour, so that the design does not favour either choice.
    private UiBuilder AcceptAll(Dialog dialog) =>
        Ui.Button(_texts.AcceptAll, Styles.Orange).OnClick(() => dialog.Close(() => onAnswer(ConsentInteraction.AcceptAll, static _ => true)));

    private IEnumerable<SceneObject?> Group(IGrouping<ConsentPurpose, ConsentCompany> companies)
    {
        var isEssential = companies.Key == ConsentPurpose.Essential;
        yield return Ui.Box("purpose").Wide().Pad(new Insets(0, 0, 0, isEssential ? 0 : 30)).Column().Children(
            Line(_texts.Of(companies.Key), Styles.Headline with { Size = 44 }));
        foreach (var company in companies)
        {
            yield return isEssential ? Line(company.Name, Styles.Body) : Switch(company);
        }
    }

    private static UiBuilder Line(string text, TextStyle look) => Ui.Text(text, look).Wide().With<Label>(static label =>
    {
        label.Wraps = true;
        label.Alignment = TextAlignment.Left;
    });

    private UiBuilder Switch(ConsentCompany company)
    {
        var line = Ui.Switch(company.Name, out var isAllowed);
        isAllowed.IsOn = record.Allows(company);
        _switches[company] = isAllowed;
        return line;
    }
}
