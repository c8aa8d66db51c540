/*
 * Builds a complete HUD from nested builders, as a realistic layout for tests. Build creates the
 * component first, attaches it to the root and lets StoreIn fill its fields while the children are
 * described, so the fields are set by the time the builder is finished. CreateOrder and CreateSeed
 * supply the cards of the two scrolling rows.
 */
namespace Nexo.Tests.Samples;

/// <summary>A sample HUD that shows gold, level, orders and seeds.</summary>
internal sealed class FarmDisplay : Component
{
    public Label Gold = null!;
    public Image Progress = null!;
    public Button StorageButton = null!;
    /// <summary>
    /// Five cards of 206 units and four gaps of 14 take 1086 units, more than the reference width
    /// of 1080, so the row can scroll.
    /// </summary>
    public ScrollView Orders = null!;
    /// <summary>
    /// The shelf is 1080 + 2 * 20 = 1120 units wide, and the list leaves out 215 on each side, so
    /// 690 remain. Five seeds need 5 * 160 + 4 * 14 = 856, which leaves 166 units to scroll.
    /// </summary>
    public ScrollView Seeds = null!;

    public static SceneObject Build()
    {
        var display = new FarmDisplay();
        // The root fills the screen but has no style, and touches between the orders and the shelf
        // must pass through it to the farm. The shelf is placed 40 units below the lower edge and
        // 20 beyond each side, so its borders are cut off there.
        return Ui.Box("farm display").Fill().With(display).Children(
            Ui.Box("gold", SampleStyles.Pill).TopLeft(20, 20).Row(gap: 12).Children(
                Ui.Image("ui/coin").Size(66, 66),
                Ui.Text("1.2k", SampleStyles.Number).StoreIn(out display.Gold)),
            Ui.Box("level", SampleStyles.Pill).Size(430, 100).TopLeft(290, 20).Children(
                Ui.Box("progress", SampleStyles.Bar).Fill(sides: 40, top: 28, bottom: 34).Children(
                    Ui.Box("done", SampleStyles.GreenBar).Fill().StoreIn(out display.Progress)),
                Ui.Image("ui/star").Size(116, 116).Left(-30).Children(
                    Ui.Text("12", SampleStyles.Strong))),
            Ui.Row(gap: 16).TopRight(24, 20).Children(
                Ui.IconButton("ui/camera", SampleStyles.Wood),
                Ui.IconButton("ui/settings", SampleStyles.Wood)),
            Ui.Scroll("orders").Top(136).FillWidth().Height(190).Row(gap: 14).Padding(new Insets(20, 4)).StoreIn(out display.Orders).Children(
                CreateOrder("customers/1", 45, isReady: true, "tomato", "carrot"),
                CreateOrder("customers/2", 120, isReady: false, "tomato"),
                CreateOrder("customers/3", 80, isReady: false, "tomato", "tomato"),
                CreateOrder("customers/4", 1100, isReady: false, "pumpkin"),
                CreateOrder("customers/1", 60, isReady: false, "corn", "grape")),
            Ui.Box("shelf", SampleStyles.WoodPanel).Bottom(-40).FillWidth(-20).Height(310).Children(
                Ui.IconButton("ui/basket", SampleStyles.Round).Size(164, 174).Left(40).Offset(0, 20).StoreIn(out display.StorageButton),
                Ui.Scroll("seeds").FillWidth(215).FillHeight(top: 30, bottom: 60).Row(gap: 14).StoreIn(out display.Seeds).Children(
                    CreateSeed("tomato", 10),
                    CreateSeed("wheat", 25),
                    CreateSeed("carrot", 60),
                    CreateSeed("corn", 90),
                    CreateSeed("pumpkin", 140)),
                Ui.IconButton("ui/harvester", SampleStyles.Round with { Sprite = "ui/round-green" }).Size(164, 174).Right(40).Offset(0, 20)));
    }

    /// <summary>
    /// Adds one icon per entry in fruits, so an order for two tomatoes names the fruit twice. Being
    /// ready changes only the style of the card. The coin is a sprite tag within the text and
    /// therefore moves along with the number.
    /// </summary>
    private static UiBuilder CreateOrder(string customer, int reward, bool isReady, params string[] fruits) =>
        Ui.Box("order", isReady ? SampleStyles.ReadyCard : SampleStyles.Card).Size(206, 180).With<Button>().Children(
            Ui.Image(customer).Size(100, 100).TopLeft(14, 18),
            Ui.Column(gap: 4).TopRight(16, 16).Children([.. fruits.Select(fruit => Ui.Image($"fruits/{fruit}").Size(50, 50))]),
            Ui.Text($"<sprite name=\"coin\"> {reward}", SampleStyles.Small).BottomLeft(20, 20));

    /// <summary>
    /// The fruit serves as the object's name and as part of its sprite path. Tests find a seed by
    /// that name, so it has to stay unique among the seeds.
    /// </summary>
    private static UiBuilder CreateSeed(string fruit, int price) =>
        Ui.Box(fruit, SampleStyles.Card).Size(160, 196).With<Button>().Children(
            Ui.Image($"fruits/{fruit}").Size(104, 104).Top(20),
            Ui.Text($"<sprite name=\"coin\"> {price}", SampleStyles.Small).Bottom(20));
}
