using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>How a lesson looks.</summary>
public sealed partial class TutorialPanel
{
    private static readonly TextLook Speech = Looks.Body with { Size = 46 };
    private static readonly BoxLook Bubble = new("ui/panel");

    private Image image = null!;
    private Rectangle popupTransform = null!;
    private Rectangle popupBody = null!;
    private Label PopupText = null!;
    private Rectangle animationTransform = null!;
    private Button button = null!;
    private Rectangle buttonTransform = null!;
    private Label buttonText = null!;
    private Image popupArrow = null!;
    private Image characterImage = null!;

    /// <summary>A panel that says nothing yet.</summary>
    public static SceneObject Build()
    {
        var panel = new TutorialPanel();
        return Ui.Box("TutorialPanel", Looks.Shade).Fill().Out(out panel.image).With(panel).Children(
            InFrame(Ui.Image("tutorial/guide")).Out(out panel.characterImage).With<PopIn>().Hidden(),
            InFrame(Ui.Box("popup")).Out(out panel.popupTransform).With<PopIn>().Children(
                Untouchable(Ui.Box("bubble", Bubble)).Out(out panel.popupBody).Children(
                    Ui.Text("", Speech).Fill(sides: 44, top: 30, bottom: 40).With<Label>(static text =>
                        (text.Wraps, text.BestFit, text.SmallestSize, text.LargestSize) = (true, true, 30, 46)).Out(out panel.PopupText))),
            InFrame(Ui.Image("tutorial/tail")).Out(out panel.popupArrow).Hidden(),
            InFrame(Ui.Button("", Looks.Cream)).Out(out panel.button).Out(out panel.buttonTransform).Out(out panel.buttonText).Hidden(),
            Ui.Box("finger").Size(0, 0).Out(out panel.animationTransform).With(Pointing()).Hidden().Children(
                Ui.Image("tutorial/finger").Named("hand").With<Rectangle>(static hand => hand.Pivot = new Vector2(0.33f, 0.96f))));
    }

    /// <summary>Places a part by its middle, counted from the lower left corner.</summary>
    private static UiPart InFrame(UiPart part) =>
        part.With<Rectangle>(static place => place.AnchorMin = place.AnchorMax = Vector2.Zero);

    private static UiPart Untouchable(UiPart part) => part.With<Image>(static shown => shown.IsTouchable = false);

    private static Animator Pointing() => new Animator().Add("pointing", new Animation(1)
        .Move("hand", (0, 26, -38), (0.35f, 0, 0), (0.5f, 0, 0), (1, 26, -38))
        .Scale("hand", (0.3f, 1, 1), (0.42f, 0.94f, 0.94f), (0.56f, 1, 1)));

    protected override void OnCreated() => button.Clicked += ButtonClick;
}
