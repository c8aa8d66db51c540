using System.Numerics;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Hears of a press or a click on the panel of a lesson.</summary>
public delegate void ClickHandler();

/// <summary>
/// Shows one lesson over everything else: a dark veil with holes where the player is to touch, what the guide says, and a finger
/// that shows how. It takes all touches of the interface; buttons under a hole get theirs from it. A lesson that stops nobody only takes
/// those of its words, and the guide hides the farm behind her.
/// </summary>
public sealed partial class TutorialPanel : Component, IPointerDown
{
    private const float FingerSpeed = 400;
    private const float FadeSeconds = 0.25f;

    /// <summary>Who has just touched something knows better than the hand for so long.</summary>
    private const float HintPause = 0.8f;

    /// <summary>The holes in pixels from the lower left corner.</summary>
    private readonly List<Rect> highlightRectLocal = [];

    /// <summary>The holes in the panel's own units.</summary>
    private readonly List<Rect> highlightRectWorld = [];
    private DimmingMask? _mask;

    /// <summary>The frame in which a press reached a button, which may have vanished since.</summary>
    private int _answered = -1;
    private Color _veil = Veil.Color;
    private float _visible;
    private bool _hasHint;
    private float _untilHint;
    private Action _startHint = static () => { };

    /// <summary>A button under a hole was pressed.</summary>
    public event ClickHandler? OnClickHighlight;

    /// <summary>The lesson's own button was clicked.</summary>
    public event ClickHandler? OnButtonClick;

    /// <summary>Something outside the holes was pressed.</summary>
    public event ClickHandler? OnClickOther;

    /// <summary>A hole was pressed, whatever is under it.</summary>
    public event ClickHandler? OnFingerDown;

    public TutorialData? tutorialData { get; private set; }

    /// <summary>How dark the lesson wants the veil to be.</summary>
    public float instanceTransparency { get; private set; }

    /// <summary>The veil with its holes; none as long as there are none.</summary>
    public Sprite? highlightSprite => _mask?.Sprite;

    /// <summary>Puts an empty panel over all menus.</summary>
    public static TutorialPanel Show()
    {
        var panel = Templates.Instantiate("Prefab/TutorialPanel", Main.GetInstance().menuManager.Object);
        return panel.Get<TutorialPanel>()!;
    }

    public void SetTutorialData(TutorialData activeTutorialData)
    {
        tutorialData = activeTutorialData;
        if (TutorialMilestones.StopsNobody(activeTutorialData))
        {
            (image.IsTouchable, _speech.IsTouchable) = (false, true);
            Touch.FingerDown += OnTouched;
        }
    }

    public void SetPopupText(string? text) => PopupText.Text = text ?? "";

    public void SetButtonText(string? text) => buttonText.Text = text ?? "";

    /// <summary>Places the speech, and the button at its lower right corner until that gets a place of its own.</summary>
    /// <param name="rect">The middle in the design frame, and the size.</param>
    public void SetPopupPosition(Rect rect, Rect canvasRect)
    {
        Place(popupTransform, new Vector2(rect.X, rect.Y), canvasRect);
        popupBody.Size = new Vector2(rect.Width, rect.Height);
        buttonTransform.AnchoredPosition = popupTransform.AnchoredPosition + (new Vector2(rect.Width - 260, -rect.Height - 80) / 2);
    }

    /// <summary>Cuts a hole into the veil; the first one also decides how dark the veil is.</summary>
    /// <param name="rect">Counted from the middle of the canvas.</param>
    /// <param name="corner">The radius of its corners.</param>
    public void SetHighlight(Rect rect, Rect canvasRect, float transparency, float corner = 12)
    {
        instanceTransparency = transparency;
        if (_mask == null)
        {
            CoverWindow();
        }

        var hole = rect with { X = rect.X + (canvasRect.Width / 2), Y = rect.Y + (canvasRect.Height / 2) };
        var panel = image.Rectangle.Area;
        highlightRectLocal.Add(hole);
        highlightRectWorld.Add(hole with { X = hole.X + panel.X, Y = hole.Y + panel.Y });
        _mask!.Cut(hole, corner);
    }

    /// <summary>Covers everything again, for holes at other places.</summary>
    public void CloseHoles()
    {
        if (_mask == null)
        {
            return;
        }

        highlightRectLocal.Clear();
        highlightRectWorld.Clear();
        _mask = null;
        _holes.Object.SetActive(false);
        _veil = Color.Black.WithAlpha(instanceTransparency);
        image.Color = _veil.WithAlpha(_veil.A * _visible);
    }

    /// <summary>Each lesson has a panel of its own, so there is never anything to clear.</summary>
    public void ClearHighlights()
    {
    }

    public void LiftVeil() => image.Color = _veil = Color.Clear;

    public void SetAnimationActive(bool isActive)
    {
        _hasHint = isActive;
        animationTransform.Object.SetActive(isActive);
    }

    /// <param name="position">Counted from the middle of the canvas, whatever its shape.</param>
    public void SetAnimationPosition(Vector2 position, Rect canvasRect) => animationTransform.AnchoredPosition = position;

    /// <param name="rotation">A hand that comes from the left is turned by less than nothing, and is a left one.</param>
    public void SetAnimationRotation(float rotation)
    {
        animationTransform.Object.LocalAngles = new Vector3(0, 0, rotation);
        animationTransform.Object.LocalScale = new Vector3(rotation < 0 ? -1 : 1, 1, 1);
    }

    /// <summary>Shows a drag again and again until the panel goes.</summary>
    public void SetFingerAnimation(Vector2 startPosition, Vector2 endPosition, Rect canvasRect)
    {
        animationTransform.Object.Get<Animator>()!.Stop();
        hand.SetActive(false);
        pressing.SetActive(true);
        _startHint = () =>
        {
            Tweens.Cancel(animationTransform.Object);
            FingerAnimation(startPosition, endPosition);
        };
        _startHint();
    }

    public void SetArrow(Vector2 position, Vector2 scale, Rect canvasRect) => Show(popupArrow, position, scale, canvasRect);

    public void SetCharacter(Vector2 position, Vector2 scale, Rect canvasRect) => Show(characterImage, position, scale, canvasRect);

    public void SetButtonSizeAndPosition(Rect rect, Rect canvasRect)
    {
        Place(buttonTransform, new Vector2(rect.X, rect.Y), canvasRect);
        buttonTransform.Size = new Vector2(rect.Width, rect.Height);
    }

    public void SetButtonState(bool state) => button.Object.SetActive(state);

    /// <summary>Whether a point, in pixels from the lower left corner, lies inside a hole and not on its border.</summary>
    public bool IsHighlighted(int x, int y) =>
        highlightRectLocal.Exists(hole => x > hole.X && x < hole.Right && y > hole.Y && y < hole.Top);

    /// <summary>Whether a finger at a screen point touches the farm itself: through a hole, under which there is no part of the interface.</summary>
    public static bool ShowsFarmAt(Vector2 screenPoint) =>
        EventSystem.RaycastAll(screenPoint) is [{ } only] && only.Object.Get<TutorialPanel>() is { } panel
        && panel._answered != Time.Frame
        && panel.image.Rectangle.TryGetLocalPoint(screenPoint, out var point)
        && panel.IsInHole(point);

    /// <summary>Whether the guide stands before the farm at a screen point. Customers and buttons behind her are touched all the same.</summary>
    public static bool HidesFarmAt(Vector2 screenPoint) =>
        Main.GetInstance().menuManager.Object.GetInChildren<TutorialPanel>()?.characterImage is { IsActive: true } guide
        && guide.Rectangle.TryGetLocalPoint(screenPoint, out var point)
        && guide.Rectangle.Area.Contains(point);

    public void ButtonClick() => OnButtonClick?.Invoke();

    public void Destroy() => Object.Destroy();

    public void OnPointerDown(PointerEvent pointer)
    {
        if (!image.Rectangle.TryGetLocalPoint(pointer.Position, out var point, pointer.Camera))
        {
            return;
        }

        if (!IsInHole(point))
        {
            OnClickOther?.Invoke();
            return;
        }

        PressButtonBelow(pointer);
        OnFingerDown?.Invoke();
    }

    protected override void OnCreated()
    {
        button.Clicked += ButtonClick;
        image.Color = Color.Clear;
    }

    protected override void OnDestroyed() => Touch.FingerDown -= OnTouched;

    /// <summary>Lets the veil fall softly, also while the time of the game stands still.</summary>
    protected override void OnUpdate()
    {
        if (_visible < 1)
        {
            _visible = MathF.Min(1, _visible + (Time.UnscaledDeltaTime / FadeSeconds));
            image.Color = _veil.WithAlpha(_veil.A * _visible);
            _holes.Color = Color.Black.WithAlpha(_visible);
        }

        if (_hasHint)
        {
            ShowHint();
        }
    }

    /// <summary>Puts a part to a point of the 1080 × 1920 design, which lies in the middle of a canvas of another shape.</summary>
    private static void Place(Rectangle part, Vector2 position, Rect canvasRect) =>
        part.AnchoredPosition = position + ((new Vector2(canvasRect.Width, canvasRect.Height) - Canvas.ReferenceSize) / 2);

    private static void Show(Image picture, Vector2 position, Vector2 scale, Rect canvasRect)
    {
        picture.Object.SetActive(true);
        picture.Object.LocalScale = new Vector3(scale, 0);
        Place(picture.Rectangle, position, canvasRect);
    }

    /// <summary>Puts a veil for holes over all of the window; the panel itself only takes the touches then.</summary>
    private void CoverWindow()
    {
        var window = Drawing.Window;
        _mask = new DimmingMask(window, instanceTransparency);
        _holes.Sprite = _mask.Sprite;
        _holes.Rectangle.AnchoredPosition = window.Center;
        _holes.Rectangle.Size = new Vector2(window.Width, window.Height);
        _holes.Color = Color.Black.WithAlpha(_visible);
        _holes.Object.SetActive(true);
        image.Color = _veil = Color.Clear;
    }

    /// <summary>The hand gives way to the player's own, and begins anew when that rests.</summary>
    private void ShowHint()
    {
        _untilHint = Touch.IsTouched ? HintPause : _untilHint - Time.UnscaledDeltaTime;
        var finger = animationTransform.Object;
        if (finger.ActiveSelf != _untilHint <= 0)
        {
            finger.SetActive(_untilHint <= 0);
            _startHint();
        }
    }

    private bool IsInHole(Vector2 point) => highlightRectWorld.Exists(hole => hole.Contains(point));

    private void OnTouched(Finger finger)
    {
        if (Object.ActiveInHierarchy)
        {
            OnFingerDown?.Invoke();
        }
    }

    private void PressButtonBelow(PointerEvent pointer)
    {
        var below = EventSystem.RaycastAll(pointer.Position).Find(found => found.Object != Object);
        if (below?.Object.Get<Pressable>() is { } pressed)
        {
            _answered = Time.Frame;
            OnClickHighlight?.Invoke();
            pressed.OnPointerClick(pointer);
        }
    }

    private void FingerAnimation(Vector2 startPosition, Vector2 endPosition)
    {
        animationTransform.AnchoredPosition = startPosition;
        Tweens.MoveAnchored(animationTransform, endPosition, Vector2.Distance(startPosition, endPosition) / FingerSpeed)
            .WithEase(Ease.OutQuad)
            .OnComplete(() => FingerAnimation(startPosition, endPosition));
    }
}
