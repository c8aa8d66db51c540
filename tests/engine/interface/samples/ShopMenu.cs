/*
 * Builds a shop window with a scrolling grid of items and reports clicks on them by name. Build
 * creates the component first, so that the click handlers of the items can capture it and raise
 * its Bought event. The event carries only the item's name, so a subscriber has to find the price
 * elsewhere.
 */
namespace Nexo.Tests.Samples;

/// <summary>A sample shop with a scrollable grid of items.</summary>
internal sealed class ShopMenu : Component
{
    public Button CloseButton = null!;
    public Button RemoveAdsButton = null!;
    public ScrollView Items = null!;

    public event Action<string>? Bought;

    public static SceneObject Build()
    {
        var menu = new ShopMenu();
        // Bought is read at the time of the click, so subscribers added after Build are reached
        // too, and without any the click does nothing.
        UiBuilder CreateItem(string name, string sprite, int price) =>
            Ui.Box(name, SampleStyles.Card).Column(gap: 10).OnClick(() => menu.Bought?.Invoke(name)).Children(
                Ui.Text(name, SampleStyles.Small),
                Ui.Image(sprite).Size(170, 170),
                Ui.Text($"<sprite name=\"coin\"> {price}", SampleStyles.Body));

        // Ten items in three columns need four rows: 4 * 330 + 3 * 24 = 1392, more than the height
        // of 1050, so the grid has to scroll.
        return Ui.Window("Shop", 960, out menu.CloseButton).With(menu).Children(
            Ui.Scroll("items").FillWidth().Height(1050).Grid(columns: 3, rowHeight: 330, gap: 24).StoreIn(out menu.Items).Children(
                CreateItem("Bakery", "buildings/bakery-2", 500),
                CreateItem("Tomato", "fruits/tomato", 10),
                CreateItem("Wheat", "fruits/wheat", 25),
                CreateItem("Carrot", "fruits/carrot", 60),
                CreateItem("Star", "ui/star", 900),
                CreateItem("Basket", "ui/basket", 40),
                CreateItem("Camera", "ui/camera", 300),
                CreateItem("Lock", "ui/lock", 70),
                CreateItem("Coin", "ui/coin", 1),
                CreateItem("Harvester", "ui/harvester", 2500)),
            Ui.Button("Remove ads", SampleStyles.Green).StoreIn(out menu.RemoveAdsButton));
    }

    protected override void OnStart() => CloseButton.Clicked += () => Object.SetActive(false);
}
