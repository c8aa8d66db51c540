/*
 * Creates the scene objects of a lesson panel and hands their references to the component that
 * drives them later. Build attaches a new TutorialPanel to the root box, and StoreIn fills its
 * fields while the tree is put together, so the rest of the class uses them without null checks.
 * Parts that only some lessons need start hidden until setters such as SetArrow or SetButtonState
 * switch them on. The helpers fix the anchors, pivots and text fitting on which later placement
 * relies.
 */
using Nexo;

namespace Vrelworks.Orchado;

/// <content>Builds the panel: the dimming overlay, the speech bubble with the character Hazel, the button and the animated hand.</content>
public sealed partial class TutorialPanel
{
    private static readonly TextStyle SpeechStyle = Styles.Body with { Size = 46 };
    /// <summary>
    /// The alpha of 0.4 is the starting value of _overlayColor, which OnUpdate multiplies by the
    /// fade progress, so halfway through the fade it is 0.2. CreateMask and HideOverlay replace
    /// this colour with a clear one.
    /// </summary>
    private static readonly BoxStyle OverlayStyle = new("") { Color = Color.Black.WithAlpha(0.4f), CoversWindow = true };
    private static readonly BoxStyle BubbleStyle = new("ui/bubble");

    private Image image = null!;
    private Image _dimmingImage = null!;
    private UiTransform popupTransform = null!;
    private UiTransform popupBody = null!;
    private Image _bubbleImage = null!;
    private Label PopupText = null!;
    /// <summary>
    /// Parent of both hand images, so switching it off hides whichever one is active.
    /// </summary>
    private UiTransform animationTransform = null!;
    private SceneObject handObject = null!;
    private SceneObject pressingHandObject = null!;
    private Button button = null!;
    private UiTransform buttonTransform = null!;
    private Label buttonText = null!;
    private Image popupArrow = null!;
    private Image characterImage = null!;

    /// <summary>Creates the scene objects of an empty panel for a lesson.</summary>
    public static SceneObject Build()
    {
        var panel = new TutorialPanel();
        return Ui.Box("TutorialPanel", OverlayStyle).Fill().StoreIn(out panel.image).With(panel).Children(
            AnchorToFrame(Ui.Image(Image.WhiteSprite))
                .Named("holes")
                .Size(0, 0)
                .With<Image>(ConfigureDimmingImage)
                .Hidden()
                .StoreIn(out panel._dimmingImage),
            AnchorToFrame(UseSpritePivot(Ui.Image("ui/guide"))).StoreIn(out panel.characterImage).With<PopIn>().Hidden(),
            AnchorToFrame(Ui.Box("popup")).StoreIn(out panel.popupTransform).With<PopIn>().Children(
                Ui.Box("bubble", BubbleStyle)
                    .Size(800, 250)
                    .With<Image>(static bubble => bubble.IsTouchable = false)
                    .StoreIn(out panel.popupBody)
                    .StoreIn(out panel._bubbleImage)
                    .Children(Ui.Text("", SpeechStyle)
                        .Fill(sides: 44, top: 28, bottom: 38)
                        .With<Label>(ConfigureSpeechLabel)
                        .StoreIn(out panel.PopupText))),
            AnchorToFrame(UseSpritePivot(Ui.Image("ui/arrow"))).StoreIn(out panel.popupArrow).Hidden(),
            AnchorToFrame(Ui.Button("", Styles.Cream))
                .StoreIn(out panel.button)
                .StoreIn(out panel.buttonTransform)
                .StoreIn(out panel.buttonText)
                .Hidden(),
            Ui.Box("finger").Size(0, 0).StoreIn(out panel.animationTransform).With(CreatePointingAnimator()).Hidden().Children(
                UseSpritePivot(Ui.Image("ui/hand")).Named("hand").StoreIn(out panel.handObject),
                UseSpritePivot(Ui.Image("ui/hand-pressing")).Named("pressing").Hidden().StoreIn(out panel.pressingHandObject)));
    }

    /// <summary>Anchors the element to the lower left corner of the 1080 × 1920 design frame.</summary>
    private static UiBuilder AnchorToFrame(UiBuilder element) => element.With<UiTransform>(static transform =>
    {
        // PlaceInFrame adds half the difference between canvas and design frame to a position
        // counted from this corner: on a canvas 1200 units wide, x moves by (1200 - 1080) / 2 =
        // 60.
        transform.AnchorMin = Anchor.BottomLeft;
        transform.AnchorMax = Anchor.BottomLeft;
    });

    private static void ConfigureDimmingImage(Image image)
    {
        // A touchable mask would be an extra raycast hit, and CanTouchFarmAt accepts a point only
        // if the panel is the single hit.
        image.IsTouchable = false;
        // CreateMask stretches the image to the window's width and height, whatever their ratio.
        image.KeepsAspectRatio = false;
    }

    /// <summary>Sets the pivot of the element to the pivot of its sprite.</summary>
    private static UiBuilder UseSpritePivot(UiBuilder element) =>
        element.With<Image>(static image => image.UiTransform.Pivot = image.Sprite!.Pivot);

    private static void ConfigureSpeechLabel(Label label)
    {
        label.Wraps = true;
        label.BalancesLines = true;
        label.AdaptsFontSize = true;
        label.MinFontSize = 30;
        // Long text shrinks from the style's 46 down to 30, so a larger style also raises this
        // limit.
        label.MaxFontSize = SpeechStyle.Size;
    }

    /// <summary>Creates the animation of a hand that taps repeatedly.</summary>
    private static Animator CreatePointingAnimator() => new Animator().Add("pointing", new Animation(1)
        .Move("hand", (0, 16, -35), (0.15f, 14, -31), (0.3f, 0, 0), (0.42f, 0, 0), (0.75f, 15, -33), (1, 16, -35))
        .Scale("hand", (0.3f, 1, 1), (0.36f, 1.05f, 0.92f), (0.46f, 1, 1)));
}
