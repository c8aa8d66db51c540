using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lets the names of those who made the game pass by, and closes itself after the last one.</summary>
public sealed class CreditsMenu() : Menu(MenuType.Credits, isOverlay: false)
{
    private const float UntilFirstLine = 0.3f;
    private const float Seconds = 20;

    /// <summary>Where the first line is in the beginning, and when the last one has gone.</summary>
    private const float BelowTheFarm = -12;
    private const float FarAbove = 60;

    /// <summary>Units above the lower edge of a wide window where the first line begins, so that it is seen at once.</summary>
    private const float FirstLine = 100;
    private const float Edge = 30;

    /// <summary>Units of its picture from the lower edge to the middle of the island, which has empty water above.</summary>
    private const float MiddleOfIsland = 315;

    /// <summary>How far the waves go on in a window of another shape.</summary>
    private const float Beside = 2000;

    public Button BackButton = null!;
    public Label Credits = null!;

    private Rectangle _creditsRectFrame = null!;

    internal static SceneObject Build()
    {
        var menu = new CreditsMenu();
        return Ui.Box("credits", Styles.WaterBackground).Fill().With(menu).Children(
            Ui.Box("waves").Fill(-Beside, -Beside, -Beside).With(new PatternGraphic(Sea.LargeWaves())),
            Ui.Box("small waves").Fill(-Beside, -Beside, -Beside).With(new PatternGraphic(Sea.SmallWaves())),
            Ui.Text("", Styles.Strong with { Size = 48 }).Wrap(980).Top().StoreIn(out menu.Credits),
            Ui.Box("water", Styles.WaterBackground with { CoversWindow = false }).FillWidth().Bottom().AdaptToWindow(static water => water.Height(Layout.IsWide ? 0 : 200)),
            Ui.Image("title/farm").AdaptToWindow(PlaceFarm),
            Ui.IconButton("ui/back", Styles.Round).Size(130, 136).TopLeft(Edge, Edge).StoreIn(out menu.BackButton)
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
        _creditsRectFrame = Credits.Rectangle;
        Credits.Text = Resources.ReadText("Data/credits") ?? "";
    }

    protected override void OnStart() => BackButton.Clicked += OnBackButtonClicked;

    protected override void OnEnabled()
    {
        Pass(0);
        Credits.Object.SetActive(false);
        Tweens.CallAfter(UntilFirstLine, LoadCredits, Credits.Object);
    }

    protected override void OnDisabled() => Tweens.Cancel(Credits.Object);

    /// <summary>The names come out of the farm. In a wide window it has one half and they have the other, as questions have at the start.</summary>
    private static void PlaceFarm(UiBuilder farm)
    {
        farm.FillWidth().Bottom(-60).Scaled(StartScreen.PictureSize);
        if (Layout.IsWide)
        {
            farm.Bottom((Screen.Height / 2f) - (StartScreen.PictureSize * MiddleOfIsland)).Offset(-LeftHalfImage.HalfOffset);
        }
    }

    /// <summary>The banner lies over everything, but not over the corner of a wide window.</summary>
    private void PlaceBackButton()
    {
        if (IsActive)
        {
            BackButton.Object.Get<Rectangle>()!.AnchoredPosition = new Vector2(Edge - Layout.SideMargin, -Edge - WideDisplay.RoomForBanner);
        }
    }

    private void LoadCredits()
    {
        Credits.Object.SetActive(true);
        Tweens.Value(0, 1, Seconds, Pass, Credits.Object).OnComplete(OnBackButtonClicked);
    }

    /// <summary>Leads the names up and out of the window, which may be pulled meanwhile.</summary>
    /// <param name="way">From 0 to 1.</param>
    private void Pass(float way)
    {
        if (Layout.IsWide)
        {
            _creditsRectFrame.AnchoredPosition = new Vector2(LeftHalfImage.HalfOffset, float.Lerp(FirstLine - Screen.Height, _creditsRectFrame.Size.Y, way));
        }
        else
        {
            _creditsRectFrame.AnchoredPosition = Vector2.Zero;
            Credits.Object.Position = Credits.Object.Position with { Y = float.Lerp(BelowTheFarm, FarAbove, way) };
        }
    }

    private void OnBackButtonClicked()
    {
        Tweens.Cancel(Credits.Object);
        GameServices.PlayEffect("uitap");
        menuManager.Pop();
    }
}
