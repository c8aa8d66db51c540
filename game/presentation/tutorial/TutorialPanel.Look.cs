/*
 * Assembles the object tree of a lesson: a veil over the window, the character, a speech bubble,
 * an arrow, a button and a tapping hand. Build nests the parts in one expression and stores each
 * reference in the panel that sits on the root. Small helpers adjust a part and return it, which
 * lets them wrap a part inside that expression. Apart from the bubble, the parts wait hidden until
 * a lesson asks for them.
 */
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>How a lesson looks: Hazel stands on the edge of what she says.</summary>
public sealed partial class TutorialPanel
{
    private static readonly TextStyle Speech = Styles.Body with { Size = 46 };
    private static readonly BoxStyle Veil = new("") { Color = Color.Black.WithAlpha(0.4f), CoversWindow = true };
    private static readonly BoxStyle Bubble = new("ui/bubble");

    private Image image = null!;
    private Image _holes = null!;
    /// <summary>
    /// SetPopupPosition moves this outer box but resizes only popupBody inside it, and then derives
    /// the button's place from both the box position and the bubble size.
    /// </summary>
    private Rectangle popupTransform = null!;
    private Rectangle popupBody = null!;
    private Image _speech = null!;
    private Label PopupText = null!;
    private Rectangle animationTransform = null!;
    /// <summary>
    /// The animation finds this object by the name "hand" under the finger box, so the name given
    /// in Build and the one in Pointing must stay equal.
    /// </summary>
    private SceneObject hand = null!;
    private SceneObject pressing = null!;
    private Button button = null!;
    private Rectangle buttonTransform = null!;
    private Label buttonText = null!;
    private Image popupArrow = null!;
    private Image characterImage = null!;

    /// <summary>A panel that says nothing yet.</summary>
    public static SceneObject Build()
    {
        // The instance must exist before the tree, because each StoreIn writes into its fields and
        // With attaches this same object to the root.
        var panel = new TutorialPanel();
        return Ui.Box("TutorialPanel", Veil).Fill().StoreIn(out panel.image).With(panel).Children(
            InFrame(Ui.Image(Image.WhiteSprite)).Named("holes").Size(0, 0).With<Image>(static holes => holes.IsTouchable = holes.KeepsAspectRatio = false).Hidden().StoreIn(out panel._holes),
            InFrame(Held(Ui.Image("ui/guide"))).StoreIn(out panel.characterImage).With<PopIn>().Hidden(),
            InFrame(Ui.Box("popup")).StoreIn(out panel.popupTransform).With<PopIn>().Children(
                Ui.Box("bubble", Bubble).Size(800, 250).With<Image>(static bubble => bubble.IsTouchable = false).StoreIn(out panel.popupBody).StoreIn(out panel._speech).Children(
                    Ui.Text("", Speech).Fill(sides: 44, top: 28, bottom: 38).With<Label>(Fit).StoreIn(out panel.PopupText))),
            InFrame(Held(Ui.Image("ui/arrow"))).StoreIn(out panel.popupArrow).Hidden(),
            InFrame(Ui.Button("", Styles.Cream)).StoreIn(out panel.button).StoreIn(out panel.buttonTransform).StoreIn(out panel.buttonText).Hidden(),
            Ui.Box("finger").Size(0, 0).StoreIn(out panel.animationTransform).With(Pointing()).Hidden().Children(
                Held(Ui.Image("ui/hand")).Named("hand").StoreIn(out panel.hand),
                Held(Ui.Image("ui/hand-pressing")).Named("pressing").Hidden().StoreIn(out panel.pressing)));
    }

    /// <summary>Places a part in the design frame, counted from its lower left corner.</summary>
    private static UiBuilder InFrame(UiBuilder part) =>
        part.With<Rectangle>(static place => place.AnchorMin = place.AnchorMax = Anchor.BottomLeft);

    /// <summary>Places a picture by the point by which it was drawn.</summary>
    private static UiBuilder Held(UiBuilder part) => part.With<Image>(static shown => shown.Rectangle.Pivot = shown.Sprite!.Pivot);

    /// <summary>
    /// The bubble starts at 800 × 250, and the margins leave the text 800 - 2 × 44 = 712 by 250 -
    /// 28 - 38 = 184 units. Within that area the font size may vary between 30 and the 46 of
    /// Speech.
    /// </summary>
    private static void Fit(Label text) =>
        (text.Wraps, text.HasEvenLines, text.FitsArea, text.MinFontSize, text.MaxFontSize) = (true, true, true, 30, Speech.Size);

    /// <summary>The hand pokes at what it stands beside.</summary>
    private static Animator Pointing() => new Animator().Add("pointing", new Animation(1)
        .Move("hand", (0, 16, -35), (0.15f, 14, -31), (0.3f, 0, 0), (0.42f, 0, 0), (0.75f, 15, -33), (1, 16, -35))
        .Scale("hand", (0.3f, 1, 1), (0.36f, 1.05f, 0.92f), (0.46f, 1, 1)));
}
