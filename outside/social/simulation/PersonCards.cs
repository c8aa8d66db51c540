using Kit;
using Nexo;

namespace Outside.Social;

/// <summary>Creates the cards that represent people in the dialogs of the simulated social network.</summary>
internal static class PersonCards
{
    public static UiBuilder Create(SimulatedPerson person)
    {
        var style = Styles.Cream with { Padding = new Insets(40, 8, 30, 32) };
        return Ui.Box(person.Name, style).FillWidth().Row(gap: 34).AlignChildren(Anchor.Left).Children(
            Ui.Image(GetPortrait(person)).Size(134, 146),
            Ui.Text(person.Name, Styles.Headline).Grow().With<Label>(static label => label.Alignment = TextAlignment.Left).ShrinkToFit());
    }

    /// <summary>Returns the name of a person's portrait, or of a placeholder if there is no portrait yet.</summary>
    private static string GetPortrait(SimulatedPerson person) =>
        Resources.FindSprite($"people/{person.Id}") == null ? "people/somebody" : $"people/{person.Id}";
}
