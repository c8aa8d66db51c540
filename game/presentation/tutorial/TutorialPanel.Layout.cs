using Nexo;

namespace Vrelworks.Orchado;

/// <content>Builds the panel: the dimming overlay, the speech bubble with the character Hazel, the button and the animated hand.</content>
public sealed partial class TutorialPanel
{
    private static readonly TextStyle SpeechStyle = Styles.Body with { Size = 46 };
    private static readonly BoxStyle OverlayStyle = new("") { Color = Color.Black.WithAlpha(0.4f), Spills = true };
    private static readonly BoxStyle BubbleStyle = new("ui/bubble");

    private Image image = null!;
    private Image _maskImage = null!;
    private Rectangle popupTransform = null!;
    private Rectangle popupBody = null!;
    private Image _bubbleImage = null!;
    private Label PopupText = null!;
    private Rectangle animationTransform = null!;
    private SceneObject handObject = null!;
    private SceneObject pressingHandObject = null!;
    private Button button = null!;
    private Rectangle buttonTransform = null!;
    private Label buttonText = null!;
    private Image popupArrow = null!;
    private Image characterImage = null!;

    /// <summary>Creates the scene objects of an empty panel.</summary>
    public static SceneObject Build()
    {
        var panel = new TutorialPanel();
        return Ui.Box("TutorialPanel", OverlayStyle).Fill().Out(out panel.image).With(panel).Children(
            AnchorToFrame(Ui.Image(Image.Plain))
                .Named("holes")
                .Size(0, 0)
                .With<Image>(ConfigureMaskImage)
                .Hidden()
                .Out(out panel._maskImage),
            AnchorToFrame(UseSpritePivot(Ui.Image("ui/guide"))).Out(out panel.characterImage).With<PopIn>().Hidden(),
            AnchorToFrame(Ui.Box("popup")).Out(out panel.popupTransform).With<PopIn>().Children(
                Ui.Box("bubble", BubbleStyle)
                    .Size(800, 250)
                    .With<Image>(static bubble => bubble.IsTouchable = false)
                    .Out(out panel.popupBody)
                    .Out(out panel._bubbleImage)
                    .Children(Ui.Text("", SpeechStyle)
                        .Fill(sides: 44, top: 28, bottom: 38)
                        .With<Label>(ConfigureSpeechLabel)
                        .Out(out panel.PopupText))),
            AnchorToFrame(UseSpritePivot(Ui.Image("ui/arrow"))).Out(out panel.popupArrow).Hidden(),
            AnchorToFrame(Ui.Button("", Styles.Cream))
                .Out(out panel.button)
                .Out(out panel.buttonTransform)
                .Out(out panel.buttonText)
                .Hidden(),
            Ui.Box("finger").Size(0, 0).Out(out panel.animationTransform).With(CreatePointingAnimator()).Hidden().Children(
                UseSpritePivot(Ui.Image("ui/hand")).Named("hand").Out(out panel.handObject),
                UseSpritePivot(Ui.Image("ui/hand-pressing")).Named("pressing").Hidden().Out(out panel.pressingHandObject)));
    }

    /// <summary>Anchors the element to the lower left corner of the design frame.</summary>
    private static UiBuilder AnchorToFrame(UiBuilder element) => element.With<Rectangle>(static rectangle =>
    {
        rectangle.AnchorMin = Anchor.BottomLeft;
        rectangle.AnchorMax = Anchor.BottomLeft;
    });

    private static void ConfigureMaskImage(Image image)
    {
        image.IsTouchable = false;
        image.KeepsAspect = false;
    }

    /// <summary>Sets the pivot of the element to the pivot of its sprite.</summary>
    private static UiBuilder UseSpritePivot(UiBuilder element) =>
        element.With<Image>(static image => image.Rectangle.Pivot = image.Sprite!.Pivot);

    private static void ConfigureSpeechLabel(Label label)
    {
        label.Wraps = true;
        label.HasEvenLines = true;
        label.BestFit = true;
        label.SmallestSize = 30;
        label.LargestSize = SpeechStyle.Size;
    }

    /// <summary>Creates the animation in which the hand taps repeatedly.</summary>
    private static Animator CreatePointingAnimator() => new Animator().Add("pointing", new Animation(1)
        .Move("hand", (0, 16, -35), (0.15f, 14, -31), (0.3f, 0, 0), (0.42f, 0, 0), (0.75f, 15, -33), (1, 16, -35))
        .Scale("hand", (0.3f, 1, 1), (0.36f, 1.05f, 0.92f), (0.46f, 1, 1)));
}
