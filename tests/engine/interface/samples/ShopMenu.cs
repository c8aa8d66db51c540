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
        UiBuilder Item(string name, string sprite, int price) =>
            Ui.Box(name, Looks.Card).Column(gap: 10).OnClick(() => menu.Bought?.Invoke(name)).Children(
                Ui.Text(name, Looks.Small),
                Ui.Image(sprite).Size(170, 170),
                Ui.Text($"<sprite name=\"coin\"> {price}", Looks.Body));

        return Ui.Window("Shop", 960, out menu.CloseButton).With(menu).Children(
            Ui.Scroll("items").FillWidth().Height(1050).Grid(columns: 3, rowHeight: 330, gap: 24).StoreIn(out menu.Items).Children(
                Item("Bakery", "buildings/bakery-2", 500),
                Item("Tomato", "fruits/tomato", 10),
                Item("Wheat", "fruits/wheat", 25),
                Item("Carrot", "fruits/carrot", 60),
                Item("Star", "ui/star", 900),
                Item("Basket", "ui/basket", 40),
                Item("Camera", "ui/camera", 300),
                Item("Lock", "ui/lock", 70),
                Item("Coin", "ui/coin", 1),
                Item("Harvester", "ui/harvester", 2500)),
            Ui.Button("Remove ads", Looks.Green).StoreIn(out menu.RemoveAdsButton));
    }

    protected override void OnStart() => CloseButton.Clicked += () => Object.SetActive(false);
}
