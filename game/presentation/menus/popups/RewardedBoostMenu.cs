using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers a boost for a video, and below it the same boost for good.</summary>
public sealed class RewardedBoostMenu() : TurningMenu(MenuType.RewardedBoost, "boost_seed_menu")
{
    /// <summary>Watches the video.</summary>
    public Button OkButton = null!;

    /// <summary>What the popup offers for good. It closes when the player has got it, however he was told so.</summary>
    public string ProductId { get; set; } = "";

    internal static SceneObject Build()
    {
        var menu = new RewardedBoostMenu();
        return Ui.Window(Ui.BoundText("rewardedboost.rewarded.title", Styles.Title), 900, out menu.CloseButton, ForGood()).OverFields().With(menu).Children(
            Ui.Box("boost").Size(720, 300).Children(
                Ui.Rays(440).Offset(215).StoreIn(out menu.AnimatedImage),
                Ui.BoundImage("rewardedboost.rewarded.from.image").Size(240, 240).Left(20),
                Ui.Image("ui/arrow").Size(110, 110).Rotated(90),
                Ui.BoundImage("rewardedboost.rewarded.to.image").Size(290, 290).Right()),
            Ui.BoundText("rewardedboost.rewarded.description", Styles.Body).Wrap(700),
            Ui.Box("watch", Styles.Green).Row(gap: 20).BindClick("rewardedboost.rewarded.button.listener").StoreIn(out menu.OkButton).Children(
                Ui.Image("ui/video").Size(76, 76),
                Ui.BoundText("rewardedboost.rewarded.button.text", Styles.Strong)),
            Ui.Line("rewardedboost.rewarded.notice", Styles.Small));
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();
        FirstOrder.Remind();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (menuManager.activeMenu == this && StoreManager.Owns(ProductId))
        {
            menuManager.Pop();
        }
    }

    private static UiBuilder ForGood() =>
        Ui.Offer(
            Ui.BoundImage("rewardedboost.iap.image").Size(150, 150),
            Ui.BoundText("rewardedboost.iap.text", Styles.Headline).FontSizeInWideWindow(Styles.Strong.Size),
            Ui.Box("buy", Styles.Green).Row().BindClick("rewardedboost.iap.button.listener").Children(
                Ui.BoundText("rewardedboost.iap.price", Styles.Strong))).ShownIf("rewardedboost.iap.active");
}
