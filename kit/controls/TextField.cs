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

    private readonly TextEditor _editor = new();
    private readonly TextFieldView _view;
    private string _composedText = "";
    private int _composedCaret;
    private bool _hasFocus;
    private float _pressedAt = float.MinValue;

    internal TextField(TextFieldView view) => _view = view;

    /// <summary>Raised with the new text when the player has changed it.</summary>
    public event Action<string>? Changed;

    /// <summary>
    /// Raised with the text when the player presses Enter. Without event handlers, Enter clicks the recommended button of the dialog if the
    /// field is not empty.
    /// </summary>
    public event Action<string>? Submitted;

    public string Text
    {
        get => _editor.Text;
        set
        {
            _editor.Set(value);
            UpdateText();
        }
    }

    /// <summary>The maximum length, in <see cref="char"/> values. An emoji can count as several.</summary>
    public int MaxLength
    {
        get => _editor.MaxLength;
        set => _editor.MaxLength = value;
    }

    /// <summary>Called to decide whether a character can be inserted, or null to allow all characters.</summary>
    public Func<Rune, bool>? CharacterFilter
    {
        get => _editor.CharacterFilter;
        set => _editor.CharacterFilter = value;
    }

    /// <summary>Whether the field is for a password. Its text is displayed as dots and cannot be copied.</summary>
    public bool IsPassword
    {
        get;
        set
        {
            field = value;
            _view.FontSize = Styles.Body.Size * (value ? DotGrowth : 1);
            UpdateText();
        }
    }

    /// <summary>Whether the text can be edited. Otherwise the field is faded and read-only.</summary>
    public bool IsInteractable
    {
        get;
        set
        {
            field = value;
            UpdateState();
        }
    } = true;

    /// <summary>Whether the text is marked as invalid. Reset when the player changes the text.</summary>
    public bool IsInvalid
    {
        get;
        set
        {
            field = value;
            UpdateState();
        }
    }

    Rect ITextReceiver.CaretArea => _view.CaretArea;

    int IFocusable.FocusStopCount => IsInteractable ? 1 : 0;

    Rect IFocusable.GetFocusArea(int stop) => Object.Get<UiTransform>()!.Area;

    bool IFocusable.OnKey(KeyPress press, int stop)
    {
        // While an input method is composing text, the keys are meant for the input method.
        if (_composedText.Length > 0)
        {
            return true;
        }

        if (press.Key == Key.Enter)
        {
            SafeInvoker.Raise(Submitted, Text);
            return Submitted != null;
        }

        var previousText = Text;
        var isHandled = HandleEditingKey(press);
        UpdateText();
        RaiseChanged(previousText);
        return isHandled;
    }

    void ITextReceiver.OnText(string text)
    {
        _composedText = "";
        Insert(text);
    }

    void ITextReceiver.OnComposition(string text, int caret)
    {
        // Some input methods also report an empty composition when the field receives the focus. It must not replace the selected text.
        if (text.Length == 0 && _composedText.Length == 0)
        {
            return;
        }

        _composedText = text;
        _composedCaret = Math.Clamp(caret, 0, text.Length);
        Insert("");
    }

    /// <summary>Selects the whole text on the first press. Later presses move the caret, and a double click selects a word.</summary>
    void IPointerDown.OnPointerDown(PointerEvent pointer)
    {
        var isDoubleClick = Time.RealTime - _pressedAt < DoubleClickSeconds;
        // A press on a field without the focus only moves the focus to the field, which then selects the whole text.
        if (isDoubleClick && !IsPassword)
        {
            _editor.SelectWord(FindCaretPosition(pointer.Position, pointer));
        }
        else if (_hasFocus)
        {
            _editor.MoveCaretTo(FindCaretPosition(pointer.Position, pointer), extendsSelection: false);
        }

        _pressedAt = Time.RealTime;
        UpdateText();
    }

    /// <summary>Does nothing, but prevents the click from reaching the elements below the field.</summary>
    void IPointerClick.OnPointerClick(PointerEvent pointer)
    {
    }

    void IPointerDrag.OnDragReady(PointerEvent pointer)
    {
    }

    void IPointerDrag.OnDragBegin(PointerEvent pointer) =>
        _editor.MoveCaretTo(FindCaretPosition(pointer.PressPosition, pointer), extendsSelection: false);

    void IPointerDrag.OnDrag(PointerEvent pointer)
    {
        _editor.MoveCaretTo(FindCaretPosition(pointer.Position, pointer), extendsSelection: true);
        UpdateText();
    }

    void IPointerDrag.OnDragEnd(PointerEvent pointer)
    {
    }

    protected override void OnCreated()
    {
        UpdateText();
        _view.Blink();
    }

    protected override void OnUpdate()
    {
        var hasFocus = Focus.Owner == this;
        if (_hasFocus != hasFocus)
        {
            _hasFocus = hasFocus;
            HandleFocusChange();
        }

        if (_hasFocus)
        {
            _view.Blink();
        }
    }

    /// <summary>
    /// Ends the composition when the window loses the focus, because not every input method reports its end in this case.
    /// </summary>
    protected override void OnFocus(bool focused)
    {
        if (!focused)
        {
            AcceptComposedText();
        }
    }

    protected override void OnDisabled()
    {
        _hasFocus = false;
        HandleFocusChange();
    }

    /// <summary>
    /// Prepares the text for editing when the field receives the focus. When the field loses the focus, keeps the text that an input method
    /// was still composing.
    /// </summary>
    private void HandleFocusChange()
    {
        if (_hasFocus && IsInvalid)
        {
            // The player probably wants to correct invalid text, so it is not selected.
            _editor.MoveCaretTo(Text.Length, extendsSelection: false);
        }
        else if (_hasFocus)
        {
            _editor.SelectAll();
        }
        else
        {
            _editor.MoveCaretTo(_editor.Caret, extendsSelection: false);
            AcceptComposedText();
        }

        UpdateState();
        UpdateText();
        _view.Blink();
    }

    /// <summary>Adds the composed text to the text, because the player has already seen it in the field.</summary>
    private void AcceptComposedText()
    {
        var composedText = _composedText;
        _composedText = "";
        if (composedText.Length > 0)
        {
            Insert(composedText);
        }
    }

    /// <summary>Handles an editing key. Returns false for keys that the field does not use, so that they can move the focus.</summary>
    private bool HandleEditingKey(KeyPress press)
    {
        switch (press.Key)
        {
            case Key.Left or Key.Right:
                _editor.Move(press.Key == Key.Left ? -1 : 1, press.ByWord && !IsPassword, press.WithShift);
                return true;
            case Key.Home or Key.End:
                _editor.MoveCaretTo(press.Key == Key.Home ? 0 : Text.Length, press.WithShift);
                return true;
            case Key.Backspace or Key.Delete:
                _editor.Remove(press.Key == Key.Backspace ? -1 : 1, press.ByWord && !IsPassword);
                return true;
            case Key.SelectAll:
                _editor.SelectAll();
                return true;
            case Key.Copy or Key.Cut when _editor.Selected.Length > 0 && !IsPassword:
                Clipboard.Text = _editor.Selected;
                if (press.Key == Key.Cut)
                {
                    // Replaces the selected text with an empty string.
                    _editor.Insert("");
                }

                return true;
            case Key.Paste:
                _editor.Insert(Clipboard.Text);
                return true;
            default:
                // The space itself arrives as text, but its key must not reach other elements.
                return press.Key == Key.Space;
        }
    }

    private void Insert(string text)
    {
        var previousText = Text;
        _editor.Insert(text);
        UpdateText();
        RaiseChanged(previousText);
    }

    /// <summary>
    /// Raises <see cref="Changed"/> if the text differs from the previous text. The text then no longer counts as invalid.
    /// </summary>
    private void RaiseChanged(string previousText)
    {
        if (Text != previousText)
        {
            IsInvalid = false;
            SafeInvoker.Raise(Changed, Text);
        }
    }

    private int FindCaretPosition(Vector2 point, PointerEvent pointer) =>
        _view.FindCaretPosition(point, pointer.Camera, _editor.GetCaretPositions());

    private void UpdateText()
    {
        // The composed text is displayed at the caret but does not belong to the text yet.
        var caret = _editor.Caret;
        var displayedText = Text.Insert(caret, _composedText);
        if (IsPassword)
        {
            displayedText = new string(Dot, displayedText.Length);
        }

        var displayedCaret = _composedText.Length > 0 ? caret + _composedCaret : caret;
        var composedRange = (caret, caret + _composedText.Length);
        _view.Show(displayedText, displayedCaret, _editor.Selection, composedRange);
    }

    private void UpdateState() => _view.ShowState(_hasFocus, IsInvalid, IsInteractable);
}
