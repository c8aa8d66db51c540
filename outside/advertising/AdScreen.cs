using System.Globalization;
using Kit;
using Nexo;

namespace Outside.Advertising;

/// <summary>Shows a house ad over the paused game, with a countdown and a button to close it.</summary>
/// <remarks>
/// The ad never closes by itself, because a tap on it could then reach the farm. If the ad is rewarded, closing it early must be
/// confirmed.
/// </remarks>
internal sealed class AdScreen(HouseAd houseAd, bool isRewarded) : Component
{
    private const float Duration = 8;
    private const float CloseButtonDelay = 3;

    /// <summary>
    /// How long touches are ignored after the ad has appeared, in seconds. The player may still be tapping in the game that the ad
    /// interrupts.
    /// </summary>
    private const float TouchDelay = 1;

    private Overlay _overlay = null!;
    private Button _closeButton = null!;
    private Label _countdown = null!;
    private Label _slogan = null!;
    private SceneObject _advertiserImage = null!;
    private SceneObject _touchBlocker = null!;
    private Dialog? _leaveDialog;
    private float _elapsedSeconds;
    private float? _greetingTime;
    private int _shownSeconds = -1;
    private bool _isFullyWatched;
    private bool _isClosing;

    public AdViewerBehavior Viewer { get; init; }

    /// <summary>Called as soon as the ad has been watched to its end.</summary>
    public required Action OnEarned { get; init; }

    public required Action OnClicked { get; init; }

    /// <summary>
    /// Called after the ad has closed and the game has resumed, or if the player quits the game after earning a reward. The argument is
    /// true if the ad was watched to its end.
    /// </summary>
    public required Action<bool> OnEnded { get; init; }

    public void Show() => Overlay.Show(overlay =>
    {
        _overlay = overlay;
        return Build();
    });

    /// <summary>If the ad is watched by a simulated viewer instead of the player, ends the ad immediately.</summary>
    protected override void OnStart()
    {
        if (Viewer != AdViewerBehavior.Player)
        {
            _elapsedSeconds = Viewer == AdViewerBehavior.WatchesToEnd ? Duration : 0;
            UpdateProgress();
            Finish();
        }
    }

    protected override void OnUpdate()
    {
        var isConfirming = _leaveDialog is { IsOpen: true };
        if (!isConfirming)
        {
            _elapsedSeconds += Time.DeltaTime;
            UpdateProgress();
            _touchBlocker.SetActive(_elapsedSeconds < TouchDelay);
        }

        if (_greetingTime is { } greetingTime)
        {
            SwingAdvertiser(_elapsedSeconds - greetingTime);
        }
    }

    /// <summary>Grants the reward if the player quits the game after earning it but before closing the ad.</summary>
    protected override void OnQuit()
    {
        if (isRewarded && _isFullyWatched)
        {
            OnEnded(_isFullyWatched);
        }
    }

    private UiBuilder Build() => Ui.Box("ad", Styles.Blocker with { CoversWindow = true })
        .Fill()
        .With(this)
        .With<Modal>()
        .With(new DialogKeyHandler(TryClose))
        .Children(
            houseAd.Build(),
            BuildCorners(),
            BuildCard(),
            Ui.Box("shield", Styles.Blocker).FillWindow().StoreIn(out _touchBlocker));

    private UiBuilder BuildCorners() => Ui.Box("corners").FillWindow().Children(
        Ui.Badge("Simulated ad from a neighbour").TopLeft(28, 56).AdaptToWindow(static badge => badge.Scaled(Layout.IsWide ? 1 : 0.8f)),
        Ui.Box("count", Styles.Pill).TopRight(162, 35).Height(104).Row().Padding(new Insets(34, 20, 34, 14)).Children(
            Ui.Text("", Styles.Headline with { Size = 42 }).StoreIn(out _countdown)),
        Ui.IconButton("ui/close", Styles.Round).TopRight(30, 26).Size(116, 122).With<PopIn>().Hidden().OnClick(TryClose)
            .StoreIn(out _closeButton));

    private UiBuilder BuildCard() => Ui.Box("card", Styles.Window with { Padding = default }).Bottom(40).FillWidth(40).Height(330).Children(
        Ui.Image($"customers/{houseAd.AdvertiserId}").Size(220, 248).Left(36).StoreIn(out _advertiserImage),
        Ui.Text(houseAd.Title, Styles.Headline).TopLeft(280, 52).Size(640, 66).With<Label>(AlignLeft).ShrinkToFit(),
        Ui.Text(houseAd.Slogan, Styles.Body).TopLeft(280, 122).Size(640, 56).With<Label>(AlignLeft).ShrinkToFit().StoreIn(out _slogan),
        Ui.Button("Say hello", Styles.Green).BottomRight(48, 42).OnClick(GreetAdvertiser));

    private static void AlignLeft(Label label) => label.Alignment = TextAlignment.Left;

    /// <summary>Makes the neighbour swing for one second after the player has greeted them, with decreasing amplitude.</summary>
    private void SwingAdvertiser(float secondsSinceGreeting)
    {
        const float MaximumAngle = 10;
        const float Speed = 19;
        var strength = Math.Max(0, 1 - secondsSinceGreeting);
        _advertiserImage.LocalAngles = new(0, 0, MaximumAngle * strength * MathF.Sin(secondsSinceGreeting * Speed));
    }

    private void UpdateProgress()
    {
        ShowCountdown();
        if (_elapsedSeconds >= CloseButtonDelay && !_closeButton.Object.ActiveSelf)
        {
            _closeButton.Object.SetActive(true);
        }

        if (_elapsedSeconds >= Duration && !_isFullyWatched)
        {
            _isFullyWatched = true;
            if (isRewarded)
            {
                Sounds.Play("ordercompleted");
                OnEarned();
            }
        }
    }

    private void ShowCountdown()
    {
        var duration = isRewarded ? Duration : CloseButtonDelay;
        var secondsLeft = Math.Max(0, (int)MathF.Ceiling(duration - _elapsedSeconds));
        if (secondsLeft == _shownSeconds)
        {
            return;
        }

        _shownSeconds = secondsLeft;
        if (secondsLeft == 0)
        {
            _countdown.Text = isRewarded ? "Reward earned!" : "Thank you!";
            return;
        }

        var number = secondsLeft.ToString(CultureInfo.InvariantCulture);
        _countdown.Text = isRewarded ? $"Reward in {number}" : number;
    }

    private void GreetAdvertiser()
    {
        // Only the first greeting counts as a click on the ad.
        if (_greetingTime == null)
        {
            OnClicked();
        }

        _greetingTime = _elapsedSeconds;
        _slogan.Text = $"“{houseAd.Greeting}”";
        Sounds.Play("fruitcollected");
    }

    /// <summary>Closes the ad if its close button is visible. The phone's back key calls this method too.</summary>
    private void TryClose()
    {
        if (!_closeButton.Object.ActiveSelf || _leaveDialog is { IsOpen: true })
        {
            return;
        }

        if (!isRewarded || _isFullyWatched)
        {
            Finish();
            return;
        }

        // The action does nothing, but the dialog can only be cancelled if there is one.
        _leaveDialog = new Dialog("Leave now?") { OnCancel = static () => { } };
        _leaveDialog.Show(
            Ui.Text("You get the reward\nonly at the end.", Styles.Body),
            Ui.DialogButtons(
                Ui.Button("Leave", Styles.Wood).OnClick(() => _leaveDialog.Close(Finish)),
                Ui.Button("Keep watching", Styles.Green).OnClick(_leaveDialog.Cancel)));
    }

    private void Finish()
    {
        if (_isClosing)
        {
            return;
        }

        _isClosing = true;
        _overlay.Close(() => OnEnded(_isFullyWatched));
    }
}
