using System.Numerics;
using Nexo;

namespace Kit;

/// <summary>Displays a text field with its caret, its selection and the text that an input method is composing.</summary>
internal sealed class TextFieldView
{
    private const float CaretWidth = 5;

    /// <summary>The space before the first character, which leaves room for the caret.</summary>
    private const float Indent = 7;
    private const float BlinkSeconds = 0.5f;
    private static readonly Color Faded = Color.White.WithAlpha(0.55f);

    private Image _frame = null!;
    private UiTransform _visibleArea = null!;
    private Label _textLabel = null!;
    private Label _hintLabel = null!;
    private Image _selection = null!;
    private Image _underline = null!;
    private Image _caret = null!;
    private float _scrollOffset;
    private float _caretMovedAt;
    private bool _hasCaret;

    public float FontSize
    {
        set => _textLabel.FontSize = value;
    }

    public Rect CaretArea
    {
        get
        {
            var caret = _caret.UiTransform;
            var left = _visibleArea.Object.LocalPosition.X + _visibleArea.Area.X + caret.AnchoredPosition.X;
            return new Rect(left, caret.Area.Y, CaretWidth, caret.Size.Y);
        }
    }

    public UiBuilder Build(string hint) =>
        Ui.Box("field", Styles.Field).Height(104).StoreIn(out _frame).Children(
            Ui.Box("writing").Fill(sides: 24).With<ClipArea>().StoreIn(out _visibleArea).Children(
                CreateLine("selection", Styles.SelectionColor).Height(60).StoreIn(out _selection),
                Ui.Text(hint, Styles.Placeholder).Left(Indent).StoreIn(out _hintLabel),
                Ui.Text("", Styles.Body).Left().StoreIn(out _textLabel).With<Label>(label => label.IsPlainText = true),
                CreateLine("composed", Styles.CaretColor).Height(4).Offset(0, -27).StoreIn(out _underline),
                CreateLine("caret", Styles.CaretColor).Height(60).StoreIn(out _caret)));

    /// <summary>Displays the text with its caret and selection.</summary>
    /// <param name="composedRange">The part that an input method is still composing, which is underlined.</param>
    public void Show(string text, int caretIndex, (int Start, int End) selectedRange, (int Start, int End) composedRange)
    {
        _textLabel.Text = text;
        _hintLabel.Color = _hintLabel.Color.WithAlpha(text.Length == 0 ? 1 : 0);
        var caretPosition = _textLabel.GetCaretPosition(caretIndex);

        // Text that is not being edited is displayed from its start.
        ScrollTo(_hasCaret ? caretPosition : 0);
        _textLabel.UiTransform.AnchoredPosition = _textLabel.UiTransform.AnchoredPosition with { X = Indent - _scrollOffset };
        MoveLineToRange(_selection, selectedRange);
        MoveLineToRange(_underline, composedRange);
        MoveLine(_caret, caretPosition - CaretWidth, CaretWidth);
        _caretMovedAt = Time.RealTime;
    }

    public void ShowState(bool hasFocus, bool isInvalid, bool isInteractable)
    {
        _hasCaret = hasFocus;
        _frame.Sprite = Ui.GetSprite(GetFrameStyle(hasFocus, isInvalid).Sprite);
        _frame.Object.GetOrAdd<GraphicGroup>().Tint = isInteractable ? Color.White : Faded;
    }

    /// <summary>Updates the visibility of the caret. The caret is always visible just after it has moved.</summary>
    public void Blink()
    {
        var timeSinceMove = Time.RealTime - _caretMovedAt;
        var isVisible = _hasCaret && timeSinceMove % (2 * BlinkSeconds) < BlinkSeconds;
        _caret.Color = _caret.Color.WithAlpha(isVisible ? 1 : 0);
    }

    /// <summary>Returns the position in the text that is nearest to a point on the screen.</summary>
    public int FindCaretPosition(Vector2 point, Camera? camera, IEnumerable<int> caretPositions)
    {
        _textLabel.UiTransform.TryGetLocalPoint(point, out var localPoint, camera);
        return caretPositions.MinBy(position => MathF.Abs(_textLabel.GetCaretPosition(position) - localPoint.X));
    }

    private static BoxStyle GetFrameStyle(bool hasFocus, bool isInvalid)
    {
        if (isInvalid)
        {
            return Styles.InvalidField;
        }

        return hasFocus ? Styles.FocusedField : Styles.Field;
    }

    private static UiBuilder CreateLine(string name, Color color) => Ui.Box(name, new BoxStyle("") { Color = color }).Left().Width(0);

    /// <summary>Scrolls the text horizontally so that a position is visible.</summary>
    private void ScrollTo(float caretPosition)
    {
        var visibleWidth = _visibleArea.Size.X - Indent;
        if (visibleWidth <= 0)
        {
            // The layout has not been computed yet.
            _scrollOffset = 0;
            return;
        }

        // Scroll only as far as necessary to show the caret, and not beyond the ends of the text.
        var textWidth = _textLabel.GetCaretPosition(_textLabel.Text.Length);
        _scrollOffset = Math.Clamp(_scrollOffset, caretPosition - visibleWidth, caretPosition);
        _scrollOffset = Math.Clamp(_scrollOffset, 0, MathF.Max(0, textWidth - visibleWidth));
    }

    /// <summary>
    /// Aligns the background of the selected text, or the underline of the composed text, with the given part of the text. Hides it if the
    /// part is empty.
    /// </summary>
    private void MoveLineToRange(Image line, (int Start, int End) range)
    {
        var startX = _textLabel.GetCaretPosition(range.Start);
        var width = range.End > range.Start ? _textLabel.GetCaretPosition(range.End) - startX : 0;
        MoveLine(line, startX, width);
    }

    private void MoveLine(Image line, float start, float width)
    {
        var transform = line.UiTransform;
        transform.AnchoredPosition = transform.AnchoredPosition with { X = start + Indent - _scrollOffset };
        transform.SizeDelta = transform.SizeDelta with { X = width };
    }
}
