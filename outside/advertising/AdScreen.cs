using System.Globalization;
using Kit;
using Nexo;

namespace Outside.Advertising;

/// <summary>
/// Covers the game with a house ad. It counts down, and stays until it is closed: if it went by itself, a tap on it might reach the farm. Who
/// wants a reward is told how long it takes, and asked before he loses it.
/// </summary>
internal sealed class AdScreen(HouseAd house, bool isRewarded) : Component
{
    private const float Length = 8;
    private const float UntilClosing = 3;

    /// <summary>An ad comes in the middle of a game: the first touch may still have been meant for the farm.</summary>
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

    public AdViewer Viewer { get; init; }

    /// <summary>Runs as soon as it was watched to its end.</summary>
    public required Action Earned { get; init; }

    public required Action Clicked { get; init; }

    /// <summary>Told whether it was watched to its end, once the game runs again or ends.</summary>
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
        if (_question is not { IsOpen: true })
        {
            _time += Time.DeltaTime;
            Count();
            _shield.SetActive(_time < UntilTouched);
        }

        if (_greeted >= 0)
        {
            var since = _time - _greeted;
            _neighbour.LocalAngles = new(0, 0, since < 1 ? 10 * MathF.Sin(since * 19) * (1 - since) : 0);
        }
    }

    /// <summary>Who closes the whole game instead has read that the reward is earned.</summary>
    protected override void OnQuit()
    {
        if (isRewarded && _isEarned)
        {
            Ended(true);
        }
    }

    private UiBuilder Build() => Ui.Box("ad", Styles.Blocker with { CoversWindow = true }).Fill().With(this).With<Modal>().With(new DialogKeys(Close)).Children(
        house.Build(),
        Ui.Box("corners").FillWindow().Children(
            Ui.Badge("Practice ad from a neighbour").TopLeft(28, 56).AdaptToWindow(static badge => badge.Scaled(Layout.IsWide ? 1 : 0.8f)),
            Ui.Box("count", Styles.Pill).TopRight(162, 35).Height(104).Row().Padding(new Insets(34, 20, 34, 14)).Children(
                Ui.Text("", Styles.Headline with { Size = 42 }).StoreIn(out _count)),
            Ui.IconButton("ui/close", Styles.Round).TopRight(30, 26).Size(116, 122).With<PopIn>().Hidden().OnClick(Close).StoreIn(out _close)),
        Ui.Box("card", Styles.Window with { Padding = default }).Bottom(40).FillWidth(40).Height(330).Children(
            Ui.Image($"customers/{house.Neighbour}").Size(220, 248).Left(36).StoreIn(out _neighbour),
            Ui.Text(house.Title, Styles.Headline).TopLeft(280, 52).Size(640, 66).With<Label>(ToLeft).ShrinkToFit(),
            Ui.Text(house.Slogan, Styles.Body).TopLeft(280, 122).Size(640, 56).With<Label>(ToLeft).ShrinkToFit().StoreIn(out _words),
            Ui.Button("Say hello", Styles.Green).BottomRight(48, 42).OnClick(Greet)),
        Ui.Box("shield", Styles.Blocker).FillWindow().StoreIn(out _shield));

    private static void ToLeft(Label label) => label.Alignment = TextAlignment.Left;

    private void Count()
    {
        var left = Math.Max(0, (int)MathF.Ceiling((isRewarded ? Length : UntilClosing) - _time));
        if (left != _shown)
        {
            _shown = left;
            _count.Text = (isRewarded, left) switch
            {
                (true, > 0) => string.Create(CultureInfo.InvariantCulture, $"Reward in {left}"),
                (true, _) => "Reward earned!",
                (_, > 0) => left.ToString(CultureInfo.InvariantCulture),
                _ => "Thank you!",
            };
        }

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

    /// <summary>Does what the button promises, once it is there; the key of the phone does no more.</summary>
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

        _question = new Dialog("Leave now?") { OnCancel = static () => { } };
        _question.Show(
            Ui.Text("The reward comes only\nat the end.", Styles.Body),
            Ui.DialogButtons(
                Ui.Button("Leave", Styles.Wood).OnClick(() => _question.Close(Leave)),
                Ui.Button("Keep watching", Styles.Green).OnClick(_question.Cancel)));
    }

    private void Leave()
    {
        if (_shown != int.MaxValue)
        {
            _shown = int.MaxValue;
            _overlay.Close(() => Ended(_isEarned));
        }
    }
}
