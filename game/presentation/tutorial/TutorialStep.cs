using System.Numerics;
using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Shows one lesson and detects when the player dismisses it.</summary>
internal sealed class TutorialStep
{
    /// <summary>The time in seconds after which the player can skip the lesson, so that nobody gets stuck.</summary>
    private const float SkipButtonDelay = 40;

    /// <summary>How long the player must have seen the lesson before a tap dismisses it, in seconds.</summary>
    private const float MinimumViewTime = 0.7f;

    /// <summary>The time in seconds until the layout is stable after the window or the scroll position has changed.</summary>
    private const float LayoutDelay = 0.5f;

    /// <summary>The default corner radius of holes, in canvas units. Used if the lesson does not specify a radius.</summary>
    private const float DefaultCornerRadius = 12;

    private readonly TutorialData _tutorial;
    private readonly TutorialPanel _panel;
    private readonly List<SceneObject> _hiddenObjects = [];
    private readonly Menu? _initialMenu = MenuManager.activeMenu;

    /// <summary>The time in seconds since the lesson started, including any time during which a menu has hidden the lesson.</summary>
    private float _secondsSinceStart;

    /// <summary>The time in seconds since the lesson became visible, or became visible again after another menu was closed.</summary>
    private float _secondsVisible;

    /// <summary>The scrollable content that contains the lesson's UI element, or null if there is none.</summary>
    private readonly UiTransform? _scrollContent;
    private Vector2? _lastScrollPosition;
    private ViewState _lastView = CurrentView;
    private float _lastCameraX;

    /// <summary>Whether the lesson's targets must be found again, because the player may have changed them.</summary>
    private bool _areTargetsOutdated;
    private float _secondsUntilStable;

    private TutorialStep(TutorialData tutorial)
    {
        _tutorial = tutorial;
        _panel = TutorialPanel.Show();
        _panel.SetTutorialData(tutorial);
        if (tutorial.pointAt != null)
        {
            _scrollContent = LessonHighlighter.FindScrollView(LessonHighlighter.FindElement(tutorial.pointAt))?.Content;
        }

        _lastScrollPosition = _scrollContent?.AnchoredPosition;
        _lastCameraX = RelevantCameraX;
    }

    public bool IsDismissed { get; private set; }

    private static MenuManager MenuManager => Main.GetInstance().menuManager;

    /// <summary>Everything that determines the positions of the farm and the UI on the screen.</summary>
    private static ViewState CurrentView => new(Rendering.Window, InGameLayout.BannerHeight, FarmCamera.CurrentView);

    /// <summary>The horizontal position of the camera if the lesson points at the farm, otherwise 0.</summary>
    private float RelevantCameraX => LessonPreparation.HasComputedTargets(_tutorial) ? Camera.Main.Object.Position.X : 0;

    private static Rect CanvasArea => MenuManager.Object.Get<UiTransform>()!.Area;

    public static TutorialStep Show(TutorialData tutorial)
    {
        var step = new TutorialStep(tutorial);
        step.ShowContents();
        step.HideObjects();
        step.SubscribeToDismissal();
        GameServices.PlayEffect("uiwindowopen");
        return step;
    }

    /// <summary>
    /// Hides the lesson while another menu is open, keeps the lesson next to its targets, and after a while shows a button that skips it.
    /// </summary>
    public void Update()
    {
        var isVisible = MenuManager.activeMenu == _initialMenu;
        _panel.Object.SetActive(isVisible);
        _secondsVisible = isVisible ? _secondsVisible + Time.UnscaledDeltaTime : 0;

        var canPlayerChangeTargets = !TutorialMilestones.IsBlocking(_tutorial) && (Touch.IsTouched || !isVisible);
        if (canPlayerChangeTargets)
        {
            _areTargetsOutdated = true;
        }
        else if (isVisible)
        {
            FollowTargets();
        }

        var wasButtonDue = _secondsSinceStart >= SkipButtonDelay;
        _secondsSinceStart += Time.UnscaledDeltaTime;
        var isButtonDue = _secondsSinceStart >= SkipButtonDelay;
        if (isButtonDue && !wasButtonDue && _tutorial.dismissWhen != "button_click")
        {
            ShowButton("Skip");
        }
    }

    /// <summary>Restores the visibility of the objects that were hidden for the lesson.</summary>
    public void ShowHiddenObjects()
    {
        foreach (var hidden in _hiddenObjects)
        {
            hidden.SetActive(true);
        }
    }

    public void Close()
    {
        MergeSystem.OnMerge -= Dismiss;
        HarvestSystem.OnHarvest -= Dismiss;
        HostInput.KeyPressed -= OnKeyPressed;
        _panel.Destroy();
    }

    private void ShowContents()
    {
        _panel.SetPopupText(_tutorial.popupText);
        PointAtTargets();
        if (_tutorial.showArrow)
        {
            _panel.SetArrow(_tutorial.arrowPosition, _tutorial.arrowScale, CanvasArea);
        }
    }

    /// <summary>Highlights what the lesson explains, and places the speech bubble and the animated hand next to it.</summary>
    private void PointAtTargets()
    {
        PlaceSpeech();
        ShowHighlights();
        if (_tutorial.showsOnlyText)
        {
            _panel.HideOverlay();
        }

        _panel.SetAnimationActive(_tutorial.showAnimation);
        if (_tutorial.showAnimation)
        {
            ShowHand();
        }
    }

    private void PlaceSpeech()
    {
        if (Layout.IsWide)
        {
            PlaceSpeechInWideWindow();
            return;
        }

        _panel.SetPopupPosition(_tutorial.popupRect, CanvasArea);
        if (_tutorial is { dismissWhen: "button_click", buttonRect.Width: > 0 })
        {
            _panel.SetButtonSizeAndPosition(_tutorial.buttonRect, CanvasArea);
        }

        if (_tutorial.showCharacter)
        {
            _panel.SetCharacter(_tutorial.characterPosition, _tutorial.characterScale, CanvasArea);
        }
    }

    private void PlaceSpeechInWideWindow()
    {
        var placement = SpeechPlacement.FindBest(_tutorial);
        _panel.SetPopupPosition(placement.Bubble, CanvasArea);
        if (_tutorial.showCharacter)
        {
            var characterScale = _tutorial.characterScale.Y;
            var horizontalScale = placement.IsFacingLeft ? -characterScale : characterScale;
            _panel.SetCharacter(placement.CharacterPosition, new Vector2(horizontalScale, characterScale), CanvasArea);
        }
    }

    private void ShowHighlights()
    {
        if (!_tutorial.showHighlight)
        {
            return;
        }

        var holes = _tutorial.highlightRects ?? [];
        var cornerRadii = _tutorial.highlightCornerRadii ?? [];
        for (var i = 0; i < holes.Length; i++)
        {
            var cornerRadius = i < cornerRadii.Length ? cornerRadii[i] : DefaultCornerRadius;
            _panel.SetHighlight(holes[i], CanvasArea, _tutorial.highlightTransparency, cornerRadius);
        }
    }

    /// <summary>
    /// Finds the lesson's targets again when the window, the camera, the scroll position or the farm has changed. Waits until the layout is
    /// stable.
    /// </summary>
    private void FollowTargets()
    {
        var hasViewChanged = _lastView != CurrentView;
        var hasScrolled = _lastCameraX != RelevantCameraX || _lastScrollPosition != _scrollContent?.AnchoredPosition;
        if (hasViewChanged || hasScrolled || _areTargetsOutdated)
        {
            // In a new view, the camera may have to move to the targets again.
            _tutorial.hasShownTargets &= !hasViewChanged;
            _areTargetsOutdated = false;
            _lastView = CurrentView;
            _lastCameraX = RelevantCameraX;
            _lastScrollPosition = _scrollContent?.AnchoredPosition;
            _secondsUntilStable = LayoutDelay;
            _panel.RemoveHoles();
            return;
        }

        if (_secondsUntilStable <= 0)
        {
            return;
        }

        _secondsUntilStable -= Time.UnscaledDeltaTime;
        if (_secondsUntilStable > 0)
        {
            return;
        }

        LessonPreparation.UpdateTargets(_tutorial);
        // The update may have moved the camera or scrolled a list. This must not count as a new change.
        _lastCameraX = RelevantCameraX;
        _lastScrollPosition = _scrollContent?.AnchoredPosition;
        PointAtTargets();
    }

    private void ShowHand()
    {
        _panel.SetAnimationRotation(_tutorial.animationRotation);
        if (_tutorial.animation == LessonHighlighter.PointingFinger)
        {
            _panel.SetAnimationPosition(_tutorial.animationPosition, CanvasArea);
        }
        else if (_tutorial.animation == LessonHighlighter.DraggingFinger)
        {
            _panel.SetFingerAnimation(_tutorial.animationPosition, _tutorial.endAnimationPosition, CanvasArea);
        }
    }

    private void HideObjects()
    {
        foreach (var name in _tutorial.hideUI ?? [])
        {
            var objectToHide = SceneObject.Find(name);
            if (objectToHide != null)
            {
                objectToHide.SetActive(false);
                _hiddenObjects.Add(objectToHide);
            }
        }
    }

    private void SubscribeToDismissal()
    {
        switch (_tutorial.dismissWhen)
        {
            case "tap_anywhere":
                _panel.OnClickOther += DismissIfSeen;
                _panel.OnFingerDown += DismissIfSeen;
                HostInput.KeyPressed += OnKeyPressed;
                break;
            case "tap_highlight":
                _panel.OnClickHighlight += Dismiss;
                break;
            case "finger_down":
                _panel.OnFingerDown += Dismiss;
                break;
            case "button_click":
                ShowButton(_tutorial.buttonText);
                break;
            case "merge":
                MergeSystem.OnMerge += Dismiss;
                break;
            case "harvest":
                HarvestSystem.OnHarvest += Dismiss;
                break;
            default:
                // LessonCheck reports other values.
                break;
        }
    }

    private void ShowButton(string? text)
    {
        _panel.SetButtonText(text);
        _panel.SetButtonState(true);
        _panel.OnButtonClick += Dismiss;
    }

    /// <summary>
    /// Dismisses the lesson unless it has only just appeared while the player was tapping something else. The click or double-click that
    /// dismisses it does not buy land, because the player may only want to close the lesson.
    /// </summary>
    private void DismissIfSeen()
    {
        var isSeen = _secondsVisible >= MinimumViewTime || TutorialMilestones.IsBlocking(_tutorial);
        if (!isSeen || IsDismissed)
        {
            return;
        }

        Dismiss();
        Main.GetInstance().game?.Get<InputController>()?.tileInputController.OnLessonClosed();
    }

    private void OnKeyPressed(Key key)
    {
        if (key == Key.Escape && _secondsVisible >= MinimumViewTime)
        {
            Dismiss();
        }
    }

    private void Dismiss() => IsDismissed = true;

    private readonly record struct ViewState(Rect Window, float BannerHeight, (float Size, float CenterY) Farm);
}
