using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers a temporary boost in return for watching a video, and below it the permanent boost for real money.</summary>
public sealed class RewardedBoostMenu() : RotatingImageMenu(MenuType.RewardedBoost, "boost_seed_menu")
{
    /// <summary>The button that starts the video.</summary>
    public Button OkButton = null!;

    /// <summary>
    /// The product ID of the permanent boost. The menu closes as soon as the player owns it, even if a purchase was approved elsewhere.
    /// </summary>
    public string ProductId { get; set; } = "";

    internal static SceneObject Build()
    {
        var menu = new RewardedBoostMenu();
        var title = Ui.BoundText("rewardedboost.rewarded.title", Styles.Title);
        return Ui.Window(title, 900, out menu.CloseButton, BuildPermanentOffer()).BetweenOrdersAndShelf().With(menu).Children(
            Ui.Box("boost").Size(720, 300).Children(
                Ui.Rays(440).Offset(215).StoreIn(out menu.AnimatedImage),
                Ui.BoundImage("rewardedboost.rewarded.from.image").Size(240, 240).Left(20),
                Ui.Image("ui/arrow").Size(110, 110).Rotated(90),
                Ui.BoundImage("rewardedboost.rewarded.to.image").Size(290, 290).Right()),
            Ui.BoundText("rewardedboost.rewarded.description", Styles.Body).Wrap(700),
            Ui.Box("watch", Styles.Green).Row(gap: 20).BindClick("rewardedboost.rewarded.button.listener").StoreIn(out menu.OkButton).Children(
                Ui.Image("ui/video").Size(76, 76),
                Ui.BoundText("rewardedboost.rewarded.button.text", Styles.Strong)),
            Ui.BoundOptionalText("rewardedboost.rewarded.notice", Styles.Small));
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();
        FirstOrderLesson.Trigger();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        // A player who has just bought the permanent boost no longer needs the offer of a temporary one.
        if (menuManager.activeMenu == this && StoreManager.OwnsPermanently(ProductId))
        {
            menuManager.Pop();
        }
    }

    private static UiBuilder BuildPermanentOffer() =>
        Ui.OfferCard(
            Ui.BoundImage("rewardedboost.iap.image").Size(150, 150),
            Ui.BoundText("rewardedboost.iap.text", Styles.Headline).FontSizeInWideWindow(Styles.Strong.Size),
            Ui.Box("buy", Styles.Green).Row().BindClick("rewardedboost.iap.button.listener").Children(
                Ui.BoundText("rewardedboost.iap.price", Styles.Strong))).ShownIf("rewardedboost.iap.active");
}
