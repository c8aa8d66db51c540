using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Handles a press or a click on the panel of a lesson.</summary>
public delegate void ClickHandler();

/// <summary>
/// Shows one lesson on top of the game: a dark overlay with holes where the player should touch, a speech bubble, and an animated hand.
/// </summary>
/// <remarks>
/// The panel receives all touches of the UI, and forwards those in a hole to the button below. If the lesson does not block the game, the
/// panel receives only touches of the speech bubble.
/// </remarks>
public sealed partial class TutorialPanel : Component, IPointerDown, IFocusable
{
    private const float FingerSpeed = 400;
    private const float FadeSeconds = 0.25f;

    /// <summary>How long the animated hand stays hidden after a touch, in seconds.</summary>
    private const float HandDelay = 0.8f;

    /// <summary>The position of the button relative to the lower right corner of the speech bubble.</summary>
    private static readonly Vector2 ButtonOffset = new(-130, -40);

    /// <summary>The holes in the overlay, in canvas units, relative to the lower left corner of the panel.</summary>
    private readonly List<Rect> highlightRectLocal = [];

    /// <summary>The holes in the overlay, in canvas units, relative to the pivot of the panel.</summary>
    private readonly List<Rect> highlightRectWorld = [];
    private DimmingMask? _mask;

    /// <summary>
    /// The last frame in which a touch pressed a button that is visible through a hole in the overlay. This touch must not reach the farm,
    /// even if the button has disappeared since.
    /// </summary>
    private int _buttonPressFrame = -1;
    private Color _overlayColor = OverlayStyle.Color;
    private float _fadeProgress;
    private bool _hasHand;
    private float _secondsUntilHand;
    private Action _startHandAnimation = static () => { };

    /// <summary>Raised when the player presses a button that is visible through a hole in the overlay.</summary>
    public event ClickHandler? OnClickHighlight;

    /// <summary>Raised when the player clicks the lesson's own button.</summary>
    public event ClickHandler? OnButtonClick;

    /// <summary>Raised when the player presses the dark part of the overlay.</summary>
    public event ClickHandler? OnClickOther;

    /// <summary>
    /// Raised when the player presses a point in a hole of the overlay, or any point during a lesson that does not block the game.
    /// </summary>
    public event ClickHandler? OnFingerDown;

    public TutorialData? tutorialData { get; private set; }

    /// <summary>The number of highlighted buttons that the player can press with the keyboard.</summary>
    int IFocusable.FocusStopCount => tutorialData?.dismissWhen == "tap_highlight" ? highlightRectWorld.Count : 0;

    /// <summary>How dark the overlay is, from 0 (invisible) to 1 (black).</summary>
    public float instanceTransparency { get; private set; }

    /// <summary>The dark overlay with a hole for each highlighted area, or null if nothing is highlighted.</summary>
    public Sprite? highlightSprite => _mask?.Sprite;

    /// <summary>Creates an empty panel for a lesson, above all menus.</summary>
    public static TutorialPanel Show()
    {
        var panel = Templates.Instantiate("Prefab/TutorialPanel", Main.GetInstance().menuManager.Object);
        return panel.Get<TutorialPanel>()!;
    }

    /// <summary>Sets the lesson. If it does not block the game, the panel receives only touches of the speech bubble.</summary>
    public void SetTutorialData(TutorialData activeTutorialData)
    {
        tutorialData = activeTutorialData;
        if (TutorialMilestones.IsBlocking(activeTutorialData))
        {
            return;
        }

        image.IsTouchable = false;
        _bubbleImage.IsTouchable = true;
        // Touches outside the speech bubble also dismiss the lesson, but the panel does not receive them.
        Touch.FingerDown += HandleFingerDown;
    }

    public void SetPopupText(string? text) => PopupText.Text = text ?? "";

    public void SetButtonText(string? text) => buttonText.Text = text ?? "";

    /// <summary>Moves and resizes the speech bubble, and moves the button to the lower right corner of the bubble.</summary>
    /// <param name="rect">The centre of the bubble in the 1080 × 1920 design frame, and its size.</param>
    public void SetPopupPosition(Rect rect, Rect canvasRect)
    {
        PlaceInFrame(popupTransform, new Vector2(rect.X, rect.Y), canvasRect);
        popupBody.Size = new Vector2(rect.Width, rect.Height);

        var bubbleCorner = new Vector2(rect.Width, -rect.Height) / 2;
        buttonTransform.AnchoredPosition = popupTransform.AnchoredPosition + bubbleCorner + ButtonOffset;
    }

    /// <summary>Highlights an area by cutting a hole in the dark overlay.</summary>
    /// <param name="rect">The position of the hole relative to the centre of the canvas, and its size.</param>
    /// <param name="canvasRect">The area of the canvas that contains the panel.</param>
    /// <param name="transparency">
    /// How dark the overlay is, from 0 (invisible) to 1 (black). Only the value for the first hole has an effect.
    /// </param>
    /// <param name="cornerRadius">The radius of the corners, in canvas units.</param>
    public void SetHighlight(Rect rect, Rect canvasRect, float transparency, float cornerRadius = 12)
    {
        instanceTransparency = transparency;
        if (_mask == null)
        {
            CreateMask();
        }

        var hole = rect with { X = rect.X + (canvasRect.Width / 2), Y = rect.Y + (canvasRect.Height / 2) };
        var panelArea = image.UiTransform.Area;
        highlightRectLocal.Add(hole);
        highlightRectWorld.Add(hole with { X = hole.X + panelArea.X, Y = hole.Y + panelArea.Y });
        _mask!.CutHole(hole, cornerRadius);
    }

    /// <summary>Removes all holes from the dark overlay, so that new holes can be added elsewhere.</summary>
    public void RemoveHoles()
    {
        if (_mask == null)
        {
            return;
        }

        highlightRectLocal.Clear();
        highlightRectWorld.Clear();
        _mask = null;
        _dimmingImage.Object.SetActive(false);

        // Without holes, the panel itself is the dark overlay.
        _overlayColor = Color.Black.WithAlpha(instanceTransparency);
        image.Color = _overlayColor.WithAlpha(_overlayColor.A * _fadeProgress);
    }

    /// <summary>Does nothing. Each lesson has a new panel, so there are no earlier highlights to remove.</summary>
    public void ClearHighlights()
    {
    }

    public void HideOverlay()
    {
        _overlayColor = Color.Clear;
        image.Color = Color.Clear;
    }

    public void SetAnimationActive(bool isActive)
    {
        _hasHand = isActive;
        animationTransform.Object.SetActive(isActive);
    }

    /// <param name="position">The position relative to the centre of the canvas.</param>
    public void SetAnimationPosition(Vector2 position, Rect canvasRect) => animationTransform.AnchoredPosition = position;

    /// <param name="rotation">The rotation in degrees. A negative value also mirrors the hand, for a hand that comes from the left.</param>
    public void SetAnimationRotation(float rotation)
    {
        animationTransform.Object.LocalAngles = new Vector3(0, 0, rotation);
        animationTransform.Object.LocalScale = new Vector3(rotation < 0 ? -1 : 1, 1, 1);
    }

    /// <summary>Repeats a drag animation until the panel is closed.</summary>
    public void SetFingerAnimation(Vector2 startPosition, Vector2 endPosition, Rect canvasRect)
    {
        animationTransform.Object.Get<Animator>()!.Stop();
        handObject.SetActive(false);
        pressingHandObject.SetActive(true);
        _startHandAnimation = () =>
        {
            Tweens.Cancel(animationTransform.Object);
            FingerAnimation(startPosition, endPosition);
        };
        _startHandAnimation();
    }

    public void SetArrow(Vector2 position, Vector2 scale, Rect canvasRect) => ShowImage(popupArrow, position, scale, canvasRect);

    public void SetCharacter(Vector2 position, Vector2 scale, Rect canvasRect) => ShowImage(characterImage, position, scale, canvasRect);

    public void SetButtonSizeAndPosition(Rect rect, Rect canvasRect)
    {
        PlaceInFrame(buttonTransform, new Vector2(rect.X, rect.Y), canvasRect);
        buttonTransform.Size = new Vector2(rect.Width, rect.Height);
    }

    public void SetButtonState(bool state) => button.Object.SetActive(state);

    /// <summary>
    /// Returns whether a point is in a highlighted area, where the dark overlay has a hole. The point is in canvas units from the lower
    /// left corner of the panel.
    /// </summary>
    public bool IsHighlighted(int x, int y) =>
        highlightRectLocal.Exists(hole => x > hole.X && x < hole.Right && y > hole.Y && y < hole.Top);

    /// <summary>
    /// Returns whether the player can touch the farm at a screen point, because the dark overlay has a hole there and no UI element is in
    /// between.
    /// </summary>
    public static bool CanTouchFarmAt(Vector2 screenPoint)
    {
        // Any other hit would be a UI element between the finger and the farm.
        var hits = EventSystem.RaycastAll(screenPoint);
        if (hits.Count != 1 || hits[0].Object.Get<TutorialPanel>() is not { } panel)
        {
            return false;
        }

        var hasPressedButton = panel._buttonPressFrame == Time.Frame;
        return !hasPressedButton && panel.image.UiTransform.TryGetLocalPoint(screenPoint, out var point) && panel.IsInHole(point);
    }

    /// <summary>
    /// Returns whether the lesson's character hides the farm at a screen point. UI elements behind her can still be touched.
    /// </summary>
    public static bool IsFarmHiddenAt(Vector2 screenPoint)
    {
        var panel = Main.GetInstance().menuManager.Object.GetInChildren<TutorialPanel>();
        if (panel is not { characterImage.IsActive: true })
        {
            return false;
        }

        var character = panel.characterImage.UiTransform;
        return character.TryGetLocalPoint(screenPoint, out var point) && character.Area.Contains(point);
    }

    public void ButtonClick() => OnButtonClick?.Invoke();

    public void Destroy() => Object.Destroy();

    /// <summary>Handles a press on the panel. A press inside a hole in the dark overlay also presses the button behind the hole.</summary>
    public void OnPointerDown(PointerEvent pointer)
    {
        if (!image.UiTransform.TryGetLocalPoint(pointer.Position, out var point, pointer.Camera))
        {
            return;
        }

        if (!IsInHole(point))
        {
            OnClickOther?.Invoke();
            return;
        }

        PressButtonBelow(pointer.Position);
        OnFingerDown?.Invoke();
    }

    Rect IFocusable.GetFocusArea(int stopIndex) => highlightRectWorld[stopIndex];

    /// <summary>Presses the highlighted button if the key is Enter or Space.</summary>
    bool IFocusable.OnKey(KeyPress press, int stopIndex)
    {
        if (press.Key is not (Key.Enter or Key.Space))
        {
            return false;
        }

        PressButtonBelow(image.UiTransform.ToScreen(highlightRectWorld[stopIndex]).Center);
        OnFingerDown?.Invoke();
        return true;
    }

    protected override void OnCreated()
    {
        button.Clicked += ButtonClick;
        image.Color = Color.Clear;
    }

    protected override void OnDestroyed() => Touch.FingerDown -= HandleFingerDown;

    /// <summary>Fades in the dark overlay, even if the game is paused, and updates the animated hand.</summary>
    protected override void OnUpdate()
    {
        if (_fadeProgress < 1)
        {
            _fadeProgress = MathF.Min(1, _fadeProgress + (Time.UnscaledDeltaTime / FadeSeconds));
            image.Color = _overlayColor.WithAlpha(_overlayColor.A * _fadeProgress);
            _dimmingImage.Color = Color.Black.WithAlpha(_fadeProgress);
        }

        if (_hasHand)
        {
            UpdateHand();
        }
    }

    /// <summary>Moves an element to a point of the 1080 × 1920 design frame, which is centred on the canvas.</summary>
    private static void PlaceInFrame(UiTransform element, Vector2 position, Rect canvasRect) =>
        element.AnchoredPosition = position + ((new Vector2(canvasRect.Width, canvasRect.Height) - Canvas.ReferenceSize) / 2);

    private static void ShowImage(Image shownImage, Vector2 position, Vector2 scale, Rect canvasRect)
    {
        shownImage.Object.SetActive(true);
        shownImage.Object.LocalScale = new Vector3(scale, 0);
        PlaceInFrame(shownImage.UiTransform, position, canvasRect);
    }

    /// <summary>
    /// Creates a dimming mask that covers the whole window. The panel itself is then transparent and only receives touches.
    /// </summary>
    private void CreateMask()
    {
        var window = Rendering.Window;
        _mask = new DimmingMask(window, instanceTransparency);
        _dimmingImage.Sprite = _mask.Sprite;
        _dimmingImage.UiTransform.AnchoredPosition = window.Center;
        _dimmingImage.UiTransform.Size = new Vector2(window.Width, window.Height);
        _dimmingImage.Color = Color.Black.WithAlpha(_fadeProgress);
        _dimmingImage.Object.SetActive(true);
        _overlayColor = Color.Clear;
        image.Color = Color.Clear;
    }

    /// <summary>Hides the animated hand while the player touches the screen, and restarts its animation shortly afterwards.</summary>
    private void UpdateHand()
    {
        _secondsUntilHand = Touch.IsTouched ? HandDelay : _secondsUntilHand - Time.UnscaledDeltaTime;

        var isVisible = _secondsUntilHand <= 0;
        if (animationTransform.Object.ActiveSelf == isVisible)
        {
            return;
        }

        animationTransform.Object.SetActive(isVisible);
        if (isVisible)
        {
            _startHandAnimation();
        }
    }

    private bool IsInHole(Vector2 point) => highlightRectWorld.Exists(hole => hole.Contains(point));

    private void HandleFingerDown(Finger finger)
    {
        if (Object.ActiveInHierarchy)
        {
            OnFingerDown?.Invoke();
        }
    }

    /// <summary>Presses the button below the overlay at a screen point, if there is one.</summary>
    private void PressButtonBelow(Vector2 screenPoint)
    {
        var hitBelow = EventSystem.RaycastAll(screenPoint).Find(hit => hit.Object != Object);
        var pressable = hitBelow?.Object.Get<Pressable>();
        if (pressable == null)
        {
            return;
        }

        _buttonPressFrame = Time.Frame;
        OnClickHighlight?.Invoke();
        pressable.Click();
    }

    private void FingerAnimation(Vector2 startPosition, Vector2 endPosition)
    {
        animationTransform.AnchoredPosition = startPosition;
        Tweens.MoveAnchored(animationTransform, endPosition, Vector2.Distance(startPosition, endPosition) / FingerSpeed)
            .WithEase(Ease.OutQuad)
            .OnComplete(() => FingerAnimation(startPosition, endPosition));
    }
}
