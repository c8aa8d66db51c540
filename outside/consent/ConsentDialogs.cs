using Kit;
using Nexo;
using Outside.Simulation;

namespace Outside.Consent;

/// <summary>
/// The consent platform's two dialogs over the running game: a question about all companies, and a switch for each company.
/// </summary>
/// <param name="onUnchanged">Called when the player closes the dialog without deciding. If null, they must decide.</param>
internal sealed class ConsentDialogs(
    ConsentRecord record, Action<ConsentInteraction, Func<ConsentCompany, bool>> onDecided, Action? onUnchanged)
{
    private const float MaximumHeight = 910;

    /// <summary>The space for the frame around a switch that has the keyboard focus, in canvas units.</summary>
    private const float SwitchMargin = 26;

    private readonly ConsentTexts _texts = ConsentTexts.Load();
    private readonly Dictionary<ConsentCompany, Toggle> _switches = [];

    public void ShowFirstLayer()
    {
        var dialog = CreateDialog(_texts.QuestionTitle);
        dialog.Show(
            Ui.Badge(_texts.Practice),
            Ui.ScrollableText(_texts.Question, MaximumHeight).FontSizeInWideWindow(Styles.Body.Size),
            Ui.DialogButtons(CreateDenyAllButton(dialog), CreateAcceptAllButton(dialog)),
            Ui.Button(_texts.Choose, Styles.Cream).FillWidth().OnClick(() => dialog.Close(ShowSecondLayer)));
    }

    public void ShowSecondLayer()
    {
        var dialog = CreateDialog(_texts.ChoiceTitle);
        dialog.Show(
            Ui.Badge(_texts.Practice),
            CreateCompanyList(),
            Ui.DialogButtons(CreateDenyAllButton(dialog), CreateAcceptAllButton(dialog)),
            Ui.Button(_texts.Save, Styles.Green).FillWidth()
                .OnClick(() => dialog.Close(() => onDecided(ConsentInteraction.Granular, IsSwitchedOn))));
    }

    private UiBuilder CreateCompanyList()
    {
        var companiesByPurpose = ConsentCompanies.All.GroupBy(static company => company.Purpose);
        return Ui.Scroll("companies").FillWidth(-SwitchMargin).Padding(new Insets(SwitchMargin, 0)).FitHeight(MaximumHeight)
            .Column(gap: 6).With<ListEdgeFade>().Children([.. companiesByPurpose.SelectMany(CreateGroup)]);
    }

    private bool IsSwitchedOn(ConsentCompany company) => _switches.TryGetValue(company, out var toggle) && toggle.IsOn;

    private Dialog CreateDialog(string title) => new(title) { OnCancel = onUnchanged };

    private UiBuilder CreateDenyAllButton(Dialog dialog) => Ui.Button(_texts.DenyAll, Styles.Orange)
        .OnClick(() => dialog.Close(() => onDecided(ConsentInteraction.DenyAll, static _ => false)));

    // Both buttons have the same colour, so that the design does not favour either choice.
    private UiBuilder CreateAcceptAllButton(Dialog dialog) => Ui.Button(_texts.AcceptAll, Styles.Orange)
        .OnClick(() => dialog.Close(() => onDecided(ConsentInteraction.AcceptAll, static _ => true)));

    private IEnumerable<SceneObject?> CreateGroup(IGrouping<ConsentPurpose, ConsentCompany> companies)
    {
        var isEssential = companies.Key == ConsentPurpose.Essential;
        yield return Ui.Box("purpose").FillWidth().Padding(new Insets(0, 0, 0, isEssential ? 0 : 30)).Column().Children(
            Ui.Paragraph(_texts.GetPurposeName(companies.Key), Styles.Headline with { Size = 44 }));
        foreach (var company in companies)
        {
            yield return isEssential ? Ui.Paragraph(company.Name, Styles.Body) : CreateSwitch(company);
        }
    }

    private UiBuilder CreateSwitch(ConsentCompany company)
    {
        var companySwitch = Ui.Switch(company.Name, out var toggle);
        toggle.IsOn = record.IsAllowed(company);
        _switches[company] = toggle;
        return companySwitch;
    }
}
