using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows the plants that are wanted today, and pays for them once all stand on the farm.</summary>
public sealed class DailyChallengeMenu() : TurningMenu(MenuType.DailyChallenge, "daily_challenge_menu")
{
    public Label timer = null!;
    public Button sellButton = null!;

    /// <summary>The reward on the button that pays it.</summary>
    public Label priceText = null!;

    /// <summary>The reward on the button as long as plants are missing.</summary>
    public Label priceTextDisabled = null!;

    private DailyChallenge? _currentDailyChallenge;
    private SecondsLeft _left;

    private static DailyChallengeProvider Challenges => GameServices.GetDailyChallenge();

    internal static SceneObject Build()
    {
        var menu = new DailyChallengeMenu();
        return Ui.Window("Daily challenge", 900, out menu.CloseButton).Beside(StandsBeside.Fields()).With(menu).Children(
            Ui.Box("trophy").Size(300, 220).Children(
                Ui.Rays(460).StoreIn(out menu.AnimatedImage),
                Ui.Image("ui/trophy").Size(220, 220)),
            Ui.Text("Can you grow this today?\nThe fair collects it, and pays well.", Styles.Body).Wrap(740),
            Ui.Row(gap: 16).List("dailychallenge.list", Plant),
            Ui.Row(gap: 14).Children(
                Ui.Image("ui/clock").Size(60, 60),
                Ui.Text("", Styles.Number).StoreIn(out menu.timer)),
            Ui.Box("collect").Size(520, 130).With<Button>().StoreIn(out menu.sellButton).Children(
                Reward(Styles.Green, out menu.priceText).ShownIf("dailychallenge.button.sellTextEnabled"),
                Reward(Styles.Grey, out menu.priceTextDisabled).ShownIf("dailychallenge.button.sellTextDisabled")));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        _currentDailyChallenge = Challenges.GetActiveChallenge();
        sellButton.Object.SetActive(_currentDailyChallenge != null);
        if (_currentDailyChallenge != null)
        {
            UiUtils.UpdateDailyChallengeMenu(_currentDailyChallenge);
            priceText.Text = priceTextDisabled.Text = $"{DailyChallengeUtils.GetCoinReward(_currentDailyChallenge)}";
        }
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();
        _currentDailyChallenge = null;
    }

    protected override void OnCreated() => Challenges.OnDailyChallengeExpired += Expire;

    protected override void OnDestroyed() => Challenges.OnDailyChallengeExpired -= Expire;

    protected override void OnStart()
    {
        base.OnStart();
        sellButton.Clicked += Collect;
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (_currentDailyChallenge?.GetRemainingTime() is { } left && left > TimeSpan.Zero)
        {
            _left.Show(timer, left);
        }
    }

    private static UiBuilder Reward(BoxStyle look, out Label price) =>
        Ui.Box("reward", look).Fill().Row(gap: 14).Children(
            Ui.Text("Collect", Styles.Strong),
            Ui.Image("ui/coin").Size(56, 56),
            Ui.Text("", Styles.Strong).ShrinkToFit(210).StoreIn(out price));

    private static UiBuilder Plant() =>
        Ui.Box("plant", Styles.Card).Size(246, 320).Children(
            Ui.BoundImage("image").BindMaterial("product.material").Size(166, 166).Top(18),
            Ui.NumberBadge("level").Top(170),
            Ui.Text("", Styles.Small).BindText("name", "“{0}”").FillWidth(18).Height(80).Bottom(24).With<Label>(static label => label.Wraps = label.HasEvenLines = true).ShrinkToFit(),
            Ui.Image("ui/check").Size(90, 90).TopRight(-12, -16).ShownIf("checkmark.enabled"));

    private void Collect()
    {
        if (_currentDailyChallenge != null && Challenges.CanCompleteChallenge())
        {
            AnimationUtils.CreateCoinCollectionAnimation(DailyChallengeUtils.GetCoinReward(_currentDailyChallenge), sellButton.Object.Position);
            menuManager.Pop();
            Challenges.CompleteChallenge();
            AnimationUtils.Celebrate();
            FloatingTextManager.Announce("A new challenge comes tomorrow!");
        }
    }

    private void Expire()
    {
        EngineConsole.Log("Daily Challenge Expired");
        timer.Text = "EXPIRED";
        _currentDailyChallenge = null;
        sellButton.Object.SetActive(false);
    }
}
