using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Lets the names of those who made the game pass by, and closes itself after the last one.</summary>
public sealed class CreditsMenu() : Menu(MenuType.Credits, isOverlay: false)
{
    private const float Beginning = 0.3f;
    private const float Seconds = 20;
    private const float BelowTheScreen = -12;
    private const float UpperEdge = 9.6f;

    public Button BackButton = null!;
    public Label Credits = null!;

    internal static SceneObject Build()
    {
        var menu = new CreditsMenu();
        return Ui.Box("credits", Looks.Sea).Fill().With(menu).Children(
            Ui.Text(Resources.Text("Data/credits") ?? "", Looks.Strong).Wrap(900).Top().Out(out menu.Credits),
            Ui.Image("title/farm").Wide().Bottom(-60),
            Ui.IconButton("ui/back", Looks.Round).Size(130, 136).TopLeft(30, 30).Out(out menu.BackButton));
    }

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        Pools.sharedInstance.game?.ReplaceInputStatus(InputStatus.NONE);
    }

    protected override void OnStart() => BackButton.Clicked += OnBackButtonClicked;

    protected override void OnEnabled()
    {
        Credits.Object.SetActive(false);
        Tweens.Call(Beginning, LoadCredits, Credits.Object);
    }

    protected override void OnDisabled() => Tweens.Cancel(Credits.Object);

    private void LoadCredits()
    {
        var label = Credits.Object;
        label.SetActive(true);
        label.Position = label.Position with { Y = BelowTheScreen };
        Tweens.MoveY(label, UpperEdge + (Credits.Rectangle.Size.Y * label.World.M22), Seconds).OnComplete(OnBackButtonClicked);
    }

    private void OnBackButtonClicked()
    {
        Tweens.Cancel(Credits.Object);
        GameServices.PlayEffect("uitap");
        menuManager.Pop();
    }
}
