using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Scrolls the credits over the screen, and closes after the last line.</summary>
public sealed class CreditsMenu() : Menu(MenuType.Credits, isOverlay: false)
{
    private const float StartDelay = 0.3f;
    private const float Duration = 20;

    /// <summary>The initial vertical position of the credits, in world units.</summary>
    private const float StartY = -12;

    /// <summary>The final vertical position of the credits, in world units.</summary>
    private const float EndY = 60;

    /// <summary>
    /// The initial position of the first line of the credits in a wide window, in canvas units from the lower edge of the screen. At this
    /// position, the line is already visible.
    /// </summary>
    private const float FirstLineY = 100;
    private const float ButtonMargin = 30;

    /// <summary>
    /// The distance from the lower edge of the farm image to the centre of the island, in canvas units. The part of the image above the
    /// island shows only water.
    /// </summary>
    private const float IslandCenterY = 315;

    /// <summary>How far the waves extend beyond the game area, in canvas units, so that they fill a window of any shape.</summary>
    private const float WaveOverhang = 2000;

    public Button BackButton = null!;
    public Label Credits = null!;

    private UiTransform _creditsRectangle = null!;

    internal static SceneObject Build()
    {
        var menu = new CreditsMenu();
        return Ui.Box("credits", Styles.WaterBackground).Fill().With(menu).Children(
            Ui.Box("waves").Fill(-WaveOverhang, -WaveOverhang, -WaveOverhang).With(new PatternGraphic(Sea.LargeWaves())),
            Ui.Box("small waves").Fill(-WaveOverhang, -WaveOverhang, -WaveOverhang).With(new PatternGraphic(Sea.SmallWaves())),
            Ui.Text("", Styles.Strong with { Size = 48 }).Wrap(980).Top().StoreIn(out menu.Credits),
            Ui.Box("water", Styles.WaterBackground with { CoversWindow = false }).FillWidth().Bottom()
                .AdaptToWindow(static water => water.Height(Layout.IsWide ? 0 : 200)),
            Ui.Image("title/farm").AdaptToWindow(PlaceFarm),
            Ui.IconButton("ui/back", Styles.Round).Size(130, 136).TopLeft(ButtonMargin, ButtonMargin).StoreIn(out menu.BackButton)
                .AdaptToWindow(_ => menu.PlaceBackButton()));
    }

    public override void Present(Action onComplete) => onComplete();

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        Pools.sharedInstance.game?.ReplaceInputStatus(InputStatus.NONE);
        PlaceBackButton();
    }

    protected override void OnCreated()
    {
        _creditsRectangle = Credits.UiTransform;
        Credits.Text = Resources.ReadText("Data/credits") ?? "";
    }

    protected override void OnStart() => BackButton.Clicked += OnBackButtonClicked;

    protected override void OnEnabled()
    {
        ScrollText(0);
        Credits.Object.SetActive(false);
        Tweens.CallAfter(StartDelay, LoadCredits, Credits.Object);
    }

    protected override void OnDisabled() => Tweens.Cancel(Credits.Object);

    /// <summary>
    /// Places the farm image at the bottom, so that the text appears from behind the image. In a wide window, the image is in the left half
    /// and the text in the right half, where the start screen shows its dialogs.
    /// </summary>
    private static void PlaceFarm(UiBuilder farm)
    {
        if (!Layout.IsWide)
        {
            farm.FillWidth().Bottom(-60).Scaled(StartScreen.PictureScale);
            return;
        }

        var bottom = (Screen.Height / 2f) - (StartScreen.PictureScale * IslandCenterY);
        farm.FillWidth().Bottom(bottom).Scaled(StartScreen.PictureScale).Offset(-LeftSideImage.OffsetToHalfCenter);
    }

    /// <summary>
    /// Places the back button in the upper left corner, below the ad banner. In a wide window, the banner does not cover this corner, so
    /// the button is at the top.
    /// </summary>
    private void PlaceBackButton()
    {
        if (!IsActive)
        {
            return;
        }

        var left = ButtonMargin - Layout.SideMargin;
        var top = -ButtonMargin - InGameLayout.BannerHeight;
        BackButton.Object.Get<UiTransform>()!.AnchoredPosition = new Vector2(left, top);
    }

    private void LoadCredits()
    {
        Credits.Object.SetActive(true);
        Tweens.Value(0, 1, Duration, ScrollText, Credits.Object).OnComplete(OnBackButtonClicked);
    }

    /// <summary>
    /// Moves the credits upwards through the window. Works in any window size, which may change while the credits are moving.
    /// </summary>
    /// <param name="progress">The progress, from 0 to 1.</param>
    private void ScrollText(float progress)
    {
        if (Layout.IsWide)
        {
            var textTop = float.Lerp(FirstLineY - Screen.Height, _creditsRectangle.Size.Y, progress);
            _creditsRectangle.AnchoredPosition = new Vector2(LeftSideImage.OffsetToHalfCenter, textTop);
        }
        else
        {
            var y = float.Lerp(StartY, EndY, progress);
            _creditsRectangle.AnchoredPosition = Vector2.Zero;
            Credits.Object.Position = Credits.Object.Position with { Y = y };
        }
    }

    private void OnBackButtonClicked()
    {
        Tweens.Cancel(Credits.Object);
        GameServices.PlayEffect("uitap");
        menuManager.Pop();
    }
}
