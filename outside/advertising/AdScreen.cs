using System.Globalization;
using Kit;
using Nexo;

namespace Outside.Advertising;

/// <summary>Shows a house ad over the paused game, with a countdown and a button to close it.</summary>
/// <remarks>
/// The ad never closes by itself, because a tap on it could then reach the farm. If the ad is rewarded, closing it early has to be confirmed.
/// </remarks>
internal sealed class AdScreen(HouseAd house, bool isRewarded) : Component
{
    private const float Length = 8;
    private const float UntilClosing = 3;

    /// <summary>Ads interrupt the game, so the first touches may still be meant for the farm and are ignored.</summary>
    private const float UntilTouched = 1;

    private Overlay _overlay = null!;
    private Button _close = null!;
    private Label _count = null!;
    private Label _words = null!;
    private SceneObject _neighbour = null!;
    private SceneObject _shield = null!;
    private Dialog? _question;
    private float _time;
    private float _greeted = -1;
    private int _shown = -1;
    private bool _isEarned;
    private bool _isClosing;

    public AdViewer Viewer { get; init; }

    /// <summary>Called as soon as the ad has been watched to its end.</summary>
    public required Action Earned { get; init; }

    public required Action Clicked { get; init; }

    /// <summary>Called when the game has resumed or quits, with whether the ad was watched to its end.</summary>
    public required Action<bool> Ended { get; init; }

    public void Show() => Overlay.Show(overlay =>
    {
        _overlay = overlay;
        return Build();
    });

    protected override void OnStart()
    {
        if (Viewer != AdViewer.Player)
        {
            _time = Viewer == AdViewer.Patient ? Length : 0;
            Count();
            Leave();
        }
    }

    protected override void OnUpdate()
    {
        var isConfirming = _question is { IsOpen: true };
        if (!isConfirming)
        {
            _time += Time.DeltaTime;
            Count();
            _shield.SetActive(_time < UntilTouched);
        }

        if (_greeted >= 0)
        {
            SwingNeighbour(_time - _greeted);
        }
    }

    /// <summary>If the player quits the game, an earned reward must still count, because the screen has already promised it.</summary>
    protected override void OnQuit()
    {
        if (isRewarded && _isEarned)
        {
            Ended(true);
        }
    }

    private UiBuilder Build() => Ui.Box("ad", Styles.Blocker with { Spills = true }).Fill().With(this).With<Modal>().With(new DialogKeys(Close)).Children(
        house.Build(),
        BuildCorners(),
        BuildCard(),
        Ui.Box("shield", Styles.Blocker).FillWindow().Out(out _shield));

    private UiBuilder BuildCorners() => Ui.Box("corners").FillWindow().Children(
        Ui.Badge("Practice ad from a neighbour").TopLeft(28, 56).ByWindow(static badge => badge.Scaled(Layout.IsWide ? 1 : 0.8f)),
        Ui.Box("count", Styles.Pill).TopRight(162, 35).Height(104).Row().Pad(new Insets(34, 20, 34, 14)).Children(
            Ui.Text("", Styles.Headline with { Size = 42 }).Out(out _count)),
        Ui.IconButton("ui/close", Styles.Round).TopRight(30, 26).Size(116, 122).With<PopIn>().Hidden().OnClick(Close).Out(out _close));

    private UiBuilder BuildCard() => Ui.Box("card", Styles.Window with { Padding = default }).Bottom(40).Wide(40).Height(330).Children(
        Ui.Image($"customers/{house.Neighbour}").Size(220, 248).Left(36).Out(out _neighbour),
        Ui.Text(house.Title, Styles.Headline).TopLeft(280, 52).Size(640, 66).With<Label>(ToLeft).Shrinks(),
        Ui.Text(house.Slogan, Styles.Body).TopLeft(280, 122).Size(640, 56).With<Label>(ToLeft).Shrinks().Out(out _words),
        Ui.Button("Say hello", Styles.Green).BottomRight(48, 42).OnClick(Greet));

    private static void ToLeft(Label label) => label.Alignment = TextAlignment.Left;

    /// <summary>Swings the greeted neighbour for one second, less and less.</summary>
    private void SwingNeighbour(float secondsSinceGreeting)
    {
        const float MaximumAngle = 10;
        const float Speed = 19;
        var strength = Math.Max(0, 1 - secondsSinceGreeting);
        _neighbour.LocalAngles = new(0, 0, MaximumAngle * strength * MathF.Sin(secondsSinceGreeting * Speed));
    }

    private void Count()
    {
        ShowCountdown();
        if (_time >= UntilClosing && !_close.Object.ActiveSelf)
        {
            _close.Object.SetActive(true);
        }

        if (_time >= Length && !_isEarned)
        {
            _isEarned = true;
            if (isRewarded)
            {
                Sounds.Play("ordercompleted");
                Earned();
            }
        }
    }

    private void ShowCountdown()
    {
        var duration = isRewarded ? Length : UntilClosing;
        var secondsLeft = Math.Max(0, (int)MathF.Ceiling(duration - _time));
        if (secondsLeft == _shown)
        {
            return;
        }

        _shown = secondsLeft;
        if (secondsLeft == 0)
        {
            _count.Text = isRewarded ? "Reward earned!" : "Thank you!";
            return;
        }

        var number = secondsLeft.ToString(CultureInfo.InvariantCulture);
        _count.Text = isRewarded ? $"Reward in {number}" : number;
    }

    private void Greet()
    {
        if (_greeted < 0)
        {
            Clicked();
        }

        _greeted = _time;
        _words.Text = $"“{house.Greeting}”";
        Sounds.Play("fruitcollected");
    }

    /// <summary>Closes the ad if its close button is visible. The phone's back key calls this method too.</summary>
    private void Close()
    {
        if (!_close.Object.ActiveSelf || _question is { IsOpen: true })
        {
            return;
        }

        if (!isRewarded || _isEarned)
        {
            Leave();
            return;
        }

        _question = new Dialog("Leave now?") { Refused = static () => { } };
        _question.Show(
            Ui.Text("The reward comes only\nat the end.", Styles.Body),
            Ui.Answers(
                Ui.Button("Leave", Styles.Wood).OnClick(() => _question.Close(Leave)),
                Ui.Button("Keep watching", Styles.Green).OnClick(_question.Refuse)));
    }

    private void Leave()
    {
        if (_isClosing)
        {
            return;
        }

        _isClosing = true;
        _overlay.Close(() => Ended(_isEarned));
    }
}
