using Kit;
using Nexo;

namespace Outside.Social;

/// <summary>How people of the practice network look in its windows.</summary>
internal static class SimulatedNetworkCards
{
    public static UiBuilder Of(SimulatedPerson person) =>
        Ui.Box(person.Name, Styles.Cream with { Padding = new Insets(40, 8, 30, 32) }).FillWidth().Row(gap: 34).AlignChildren(Anchor.Left).Children(
            Ui.Image(Face(person)).Size(134, 146),
            Ui.Text(person.Name, Styles.Headline).Grow().With<Label>(static label => label.Alignment = TextAlignment.Left).ShrinkToFit());

    /// <summary>Whoever is new there has no picture yet.</summary>
    private static string Face(SimulatedPerson person) =>
        Resources.FindSprite($"people/{person.Id}") == null ? "people/somebody" : $"people/{person.Id}";
}
