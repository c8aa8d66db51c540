using System.Numerics;
using System.Text;
using Nexo;

namespace Kit;

/// <summary>A single-line text field that supports keyboards and input methods.</summary>
public sealed class TextField : Component, ITextReceiver, IPointerDown, IPointerClick, IPointerDrag
{
    private const char Dot = '•';
    private const float DotGrowth = 1.7f;
    private const float DoubleClickSeconds = 0.4f;

    private readonly EditedText _edited = new();
    private readonly FieldView _view;
    private string _composed = "";
    private int _composedCaret;
    private bool _isWriting;
    private float _pressedAt = float.MinValue;

    internal TextField(FieldView view) => _view = view;

    /// <summary>Raised with the new text when the player has changed it.</summary>
    public event Action<string>? Changed;

    /// <summary>
    /// Raised with the text when the player presses Enter. Without event handlers, Enter clicks the last button of the dialog.
    /// </summary>
    public event Action<string>? Submitted;

    public string Text
    {
        get => _edited.Text;
        set
        {
            _edited.Set(value);
            Show();
        }
    }

    /// <summary>The maximum length, in <see cref="char"/> values. An emoji can count as several.</summary>
    public int Longest
    {
        get => _edited.Longest;
        set => _edited.Longest = value;
    }

    /// <summary>Returns whether a character is allowed, or null to allow all characters.</summary>
    public Func<Rune, bool>? Allows
    {
        get => _edited.Allows;
        set => _edited.Allows = value;
    }

    /// <summary>Whether the field is for a password. Its text is displayed as dots and cannot be copied.</summary>
    public bool IsSecret
    {
        get;
        set
        {
            field = value;
            _view.LetterSize = Styles.Body.Size * (value ? DotGrowth : 1);
            Show();
        }
    }

    /// <summary>Whether the text can be edited. Otherwise the field is faded and read-only.</summary>
    public bool IsInteractable
    {
        get;
        set
        {
            field = value;
            ShowState();
        }
    } = true;

    /// <summary>Whether the text is marked as invalid. Reset when the player changes the text.</summary>
    public bool IsWrong
    {
        get;
        set
        {
            field = value;
            ShowState();
        }
    }

    Rect ITextReceiver.CaretArea => _view.CaretArea;

    int IFocusable.FocusStops => IsInteractable ? 1 : 0;

    Rect IFocusable.FocusArea(int stop) => Object.Get<Rectangle>()!.Area;

    bool IFocusable.OnKey(KeyPress press, int stop)
    {
        // While an input method is composing text, the keys are meant for the input method.
        if (_composed.Length > 0)
        {
            return true;
        }

        if (press.Key == Key.Enter)
        {
            Guard.Raise(Submitted, Text);
            return Submitted != null;
        }

        var previousText = Text;
        var isHandled = Edit(press);
        Show();
        Tell(previousText);
        return isHandled;
    }

    void ITextReceiver.OnText(string text)
    {
        _composed = "";
        Write(text);
    }

    void ITextReceiver.OnComposition(string text, int caret)
    {
        _composed = text;
        _composedCaret = Math.Clamp(caret, 0, text.Length);
        Write("");
    }

    /// <summary>
    /// Handles a press. The first one selects the whole text, the next one moves the caret, and a double click selects a word.
    /// </summary>
    void IPointerDown.OnPointerDown(PointerEvent pointer)
    {
        var isDoubleClick = Time.RealTime - _pressedAt < DoubleClickSeconds;
        if (isDoubleClick && !IsSecret)
        {
            _edited.SelectWord(PlaceAt(pointer.Position, pointer));
        }
        else if (_isWriting)
        {
            _edited.Place(PlaceAt(pointer.Position, pointer), selects: false);
        }

        _pressedAt = Time.RealTime;
        Show();
    }

    /// <summary>Does nothing, but prevents the click from reaching the elements below the field.</summary>
    void IPointerClick.OnPointerClick(PointerEvent pointer)
    {
    }

    void IPointerDrag.OnDragReady(PointerEvent pointer)
    {
    }

    void IPointerDrag.OnDragBegin(PointerEvent pointer) => _edited.Place(PlaceAt(pointer.PressPosition, pointer), selects: false);

    void IPointerDrag.OnDrag(PointerEvent pointer)
    {
        _edited.Place(PlaceAt(pointer.Position, pointer), selects: true);
        Show();
    }

    void IPointerDrag.OnDragEnd(PointerEvent pointer)
    {
    }

    protected override void OnCreated()
    {
        Show();
        _view.Blink();
    }

    protected override void OnUpdate()
    {
        var hasFocus = Focus.Owner == this;
        if (_isWriting != hasFocus)
        {
            _isWriting = hasFocus;
            BeginOrEnd();
        }

        if (_isWriting)
        {
            _view.Blink();
        }
    }

    protected override void OnDisabled()
    {
        _isWriting = false;
        BeginOrEnd();
    }

    /// <summary>
    /// Prepares the text for editing when the field receives the focus, and accepts the composed text when it loses the focus.
    /// </summary>
    private void BeginOrEnd()
    {
        if (_isWriting && IsWrong)
        {
            // The player probably wants to correct an invalid text, so it is not selected.
            _edited.Place(Text.Length, selects: false);
        }
        else if (_isWriting)
        {
            _edited.SelectAll();
        }
        else
        {
            // The composed text is kept, because the player has already seen it in the field.
            var composed = _composed;
            _composed = "";
            _edited.Place(_edited.Caret, selects: false);
            Write(composed);
        }

        ShowState();
        Show();
        _view.Blink();
    }

    /// <summary>Handles an editing key. Returns false for keys that the field does not use, so that they can move the focus.</summary>
    private bool Edit(KeyPress press)
    {
        switch (press.Key)
        {
            case Key.Left or Key.Right:
                _edited.Move(press.Key == Key.Left ? -1 : 1, press.ByWord && !IsSecret, press.WithShift);
                return true;
            case Key.Home or Key.End:
                _edited.Place(press.Key == Key.Home ? 0 : Text.Length, press.WithShift);
                return true;
            case Key.Backspace or Key.Delete:
                _edited.Remove(press.Key == Key.Backspace ? -1 : 1, press.ByWord && !IsSecret);
                return true;
            case Key.SelectAll:
                _edited.SelectAll();
                return true;
            case Key.Copy or Key.Cut when _edited.Selected.Length > 0 && !IsSecret:
                Clipboard.Text = _edited.Selected;
                if (press.Key == Key.Cut)
                {
                    _edited.Write("");
                }

                return true;
            case Key.Paste:
                _edited.Write(Clipboard.Text);
                return true;
            default:
                // The space itself arrives as text, but its key must not reach other elements.
                return press.Key == Key.Space;
        }
    }

    private void Write(string text)
    {
        var previousText = Text;
        _edited.Write(text);
        Show();
        Tell(previousText);
    }

    /// <summary>Raises <see cref="Changed"/> if the text has changed.</summary>
    private void Tell(string previousText)
    {
        if (Text != previousText)
        {
            IsWrong = false;
            Guard.Raise(Changed, Text);
        }
    }

    private int PlaceAt(Vector2 point, PointerEvent pointer) => _view.PlaceAt(point, pointer.Camera, _edited.Boundaries());

    private void Show()
    {
        // The composed text is displayed at the caret but does not belong to the text yet.
        var caret = _edited.Caret;
        var displayedText = Text.Insert(caret, _composed);
        if (IsSecret)
        {
            displayedText = new string(Dot, displayedText.Length);
        }

        var displayedCaret = _composed.Length > 0 ? caret + _composedCaret : caret;
        var composedPart = (caret, caret + _composed.Length);
        _view.Show(displayedText, displayedCaret, _edited.Selection, composedPart);
    }

    private void ShowState() => _view.ShowState(_isWriting, IsWrong, IsInteractable);
}
