/*
 * Builds the daily challenge window and runs it from opening to payout or expiry. Build creates
 * the scene and fills the control fields, and OnStart connects the collect button. Each opening
 * takes the active challenge from the provider into _currentDailyChallenge, which the countdown
 * and CollectReward then work from. While that field is null, nothing can be collected and the
 * countdown stands still.
 */
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows the plants that the daily challenge requires, and pays the reward when all of them are on the farm.</summary>
public sealed class DailyChallengeMenu() : RotatingImageMenu(MenuType.DailyChallenge, "daily_challenge_menu")
{
    public Label timer = null!;
    public Button sellButton = null!;

    /// <summary>The label that shows the reward while the button is enabled.</summary>
    public Label priceText = null!;

    /// <summary>The label that shows the reward while the button is disabled, because plants are missing.</summary>
    public Label priceTextDisabled = null!;

    /// <summary>
    /// Set when the menu is about to appear, and cleared when it has disappeared or the challenge
    /// expires. Code that uses it must expect null.
    /// </summary>
    private DailyChallenge? _currentDailyChallenge;
    private CountdownText _countdown;

    /// <summary>The plants that the challenge requires, with the text above them.</summary>
    private SceneObject _task = null!;

    private static DailyChallengeProvider Challenges => GameServices.GetDailyChallenge();

    internal static SceneObject Build()
    {
        var menu = new DailyChallengeMenu();
        return Ui.Window("Daily challenge", 900, out menu.CloseButton).PositionedBy(SheetPositioner.BesideLand()).With(menu).Children(
            Ui.Box("trophy").Size(300, 220).Children(
                Ui.Rays(460).StoreIn(out menu.AnimatedImage),
                Ui.Image("ui/trophy").Size(220, 220)),
            Ui.Column(gap: 30).StoreIn(out menu._task).Children(
                Ui.Text("Can you grow this today?\nThe fair collects it, and pays well.", Styles.Body).Wrap(740),
                Ui.Row(gap: 16).List("dailychallenge.list", BuildPlant)),
            Ui.Row(gap: 14).Children(
                Ui.Image("ui/clock").Size(60, 60),
                Ui.Text("", Styles.Number).StoreIn(out menu.timer)),
            Ui.Box("collect").Size(520, 130).With<Button>().StoreIn(out menu.sellButton).Children(
                BuildReward(Styles.Green, out menu.priceText).ShownIf("dailychallenge.button.sellTextEnabled"),
                BuildReward(Styles.Grey, out menu.priceTextDisabled).ShownIf("dailychallenge.button.sellTextDisabled")));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        _currentDailyChallenge = Challenges.GetActiveChallenge();
        // Also undoes the hiding done by OnChallengeExpired, so a reopened menu shows the next
        // challenge if there is one.
        _task.SetActive(_currentDailyChallenge != null);
        sellButton.Object.SetActive(_currentDailyChallenge != null);
        if (_currentDailyChallenge != null)
        {
            UiUtils.UpdateDailyChallengeMenu(_currentDailyChallenge);
            // Both labels get the same amount, because bindings decide which of the two is
            // visible.
            var reward = $"{DailyChallengeUtils.GetCoinReward(_currentDailyChallenge)}";
            priceText.Text = reward;
            priceTextDisabled.Text = reward;
        }
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();
        _currentDailyChallenge = null;
    }

    /// <summary>
    /// The subscription lasts as long as the object and not only while the menu is open, so the
    /// handler can also run when the challenge is already null.
    /// </summary>
    protected override void OnCreated() => Challenges.OnDailyChallengeExpired += OnChallengeExpired;

    protected override void OnDestroyed() => Challenges.OnDailyChallengeExpired -= OnChallengeExpired;

    protected override void OnStart()
    {
        base.OnStart();
        sellButton.Clicked += CollectReward;
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        // The pattern fails on null, so the text stays unchanged without a challenge. It also
        // stays at zero or less, so a negative time is never shown; OnChallengeExpired writes the
        // final text.
        if (_currentDailyChallenge?.GetRemainingTime() is { } timeLeft && timeLeft > TimeSpan.Zero)
        {
            _countdown.Show(timer, timeLeft);
        }
    }

    private static UiBuilder BuildReward(BoxStyle style, out Label price) =>
        Ui.Box("reward", style).Fill().Row(gap: 14).Children(
            Ui.Text("Collect", Styles.Strong),
            Ui.Image("ui/coin").Size(56, 56),
            Ui.Text("", Styles.Strong).ShrinkToFit(210).StoreIn(out price));

    private static UiBuilder BuildPlant() =>
        Ui.Box("plant", Styles.Card).Size(246, 320).Children(
            Ui.BoundImage("image").BindMaterial("product.material").Size(166, 166).Top(18),
            Ui.NumberBadge("level").Top(170),
            Ui.Text("", Styles.Small).BindText("name", "“{0}”").FillWidth(18).Height(80).Bottom(24).With<Label>(static label =>
            {
                label.Wraps = true;
                label.BalancesLines = true;
            }).ShrinkToFit(),
            Ui.Image("ui/check").Size(90, 90).TopRight(-12, -16).ShownIf("checkmark.enabled"));

    private void CollectReward()
    {
        // The click does nothing if the challenge has expired or the provider says that it cannot
        // be completed, whatever the button looks like.
        if (_currentDailyChallenge == null || !Challenges.CanCompleteChallenge())
        {
            return;
        }

        // The reward is read before Pop, since the disappearing menu clears the challenge field.
        var reward = DailyChallengeUtils.GetCoinReward(_currentDailyChallenge);
        AnimationUtils.CreateCoinCollectionAnimation(reward, sellButton.Object.Position);
        menuManager.Pop();
        Challenges.CompleteChallenge();
        AnimationUtils.Celebrate();
        FloatingTextManager.ShowAnnouncement("A new challenge comes tomorrow!");
    }

    private void OnChallengeExpired()
    {
        EngineConsole.Log("Daily Challenge Expired");
        timer.Text = "EXPIRED";
        // Stops the countdown, so that OnUpdate does not overwrite the text just set, and makes
        // CollectReward return early.
        _currentDailyChallenge = null;

        // The list of plants is about to show the next challenge, which the player cannot collect until they reopen the menu.
        _task.SetActive(false);
        sellButton.Object.SetActive(false);
    }
}
