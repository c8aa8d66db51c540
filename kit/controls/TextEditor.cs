using System.Globalization;
using System.Text;

namespace Kit;

/// <summary>The text of a single-line text field while it is edited. The text between the caret and the anchor is selected.</summary>
internal sealed class TextEditor
{
    public string Text { get; private set; } = "";

    public int Caret { get; private set; }

    public int SelectionAnchor { get; private set; }

    public int MaxLength { get; set; } = int.MaxValue;

    /// <summary>Called to decide whether a character can be inserted, or null to allow all characters.</summary>
    public Func<Rune, bool>? CharacterFilter { get; set; }

    public (int Start, int End) Selection => (Math.Min(Caret, SelectionAnchor), Math.Max(Caret, SelectionAnchor));

    public string Selected => Text[Selection.Start..Selection.End];

    public void Set(string text)
    {
        Text = "";
        Caret = 0;
        SelectionAnchor = 0;
        Insert(text);
    }

    /// <summary>Replaces the selected text. Characters that are not allowed or exceed the maximum length are left out.</summary>
    public void Insert(string text)
    {
        var (start, end) = Selection;
        var remainingLength = Text.Length - (end - start);
        var insertedText = FilterText(text, MaxLength - remainingLength);
        Text = string.Concat(Text.AsSpan(0, start), insertedText, Text.AsSpan(end));
        Caret = start + insertedText.Length;
        SelectionAnchor = Caret;
    }

    /// <summary>
    /// Moves the caret to a position. If <paramref name="extendsSelection"/> is true, extends the selection up to this position.
    /// </summary>
    public void MoveCaretTo(int caret, bool extendsSelection)
    {
        Caret = Math.Clamp(caret, 0, Text.Length);
        if (!extendsSelection)
        {
            SelectionAnchor = Caret;
        }
    }

    public void SelectAll()
    {
        SelectionAnchor = 0;
        Caret = Text.Length;
    }

    /// <summary>Selects the word at a position in the text.</summary>
    public void SelectWord(int position)
    {
        SelectionAnchor = position;
        Caret = position;
        while (SelectionAnchor > 0 && IsInWord(Text[SelectionAnchor - 1]))
        {
            SelectionAnchor--;
        }

        while (Caret < Text.Length && IsInWord(Text[Caret]))
        {
            Caret++;
        }
    }

    /// <summary>
    /// Deletes the selected text. If no text is selected, deletes the character or word before (-1) or after (1) the caret.
    /// </summary>
    public void Remove(int direction, bool byWord)
    {
        if (Caret == SelectionAnchor)
        {
            Caret = FindCaretPosition(direction, byWord);
        }

        Insert("");
    }

    /// <summary>
    /// Moves the caret back (-1) or forward (1) by a character or a word. If text is selected, a move by one character without selecting
    /// goes to the edge of the selection instead.
    /// </summary>
    public void Move(int direction, bool byWord, bool extendsSelection)
    {
        var collapsesSelection = !extendsSelection && !byWord && Caret != SelectionAnchor;
        if (collapsesSelection)
        {
            var (start, end) = Selection;
            MoveCaretTo(direction < 0 ? start : end, extendsSelection);
            return;
        }

        MoveCaretTo(FindCaretPosition(direction, byWord), extendsSelection);
    }

    /// <summary>Returns the position that is one character or word before (-1) or after (1) the caret.</summary>
    private int FindCaretPosition(int direction, bool byWord)
    {
        if (direction < 0)
        {
            return byWord ? FindWordStart() : GetCaretPositions().LastOrDefault(position => position < Caret);
        }

        return byWord ? FindWordEnd() : Caret + StringInfo.GetNextTextElementLength(Text, Caret);
    }

    /// <summary>Returns all valid positions of the caret. A character can consist of several <see cref="char"/> values.</summary>
    public IEnumerable<int> GetCaretPositions()
    {
        for (var position = 0; position < Text.Length; position += StringInfo.GetNextTextElementLength(Text, position))
        {
            yield return position;
        }

        yield return Text.Length;
    }

    private int FindWordStart()
    {
        var start = Caret;
        while (start > 0 && !IsInWord(Text[start - 1]))
        {
            start--;
        }

        while (start > 0 && IsInWord(Text[start - 1]))
        {
            start--;
        }

        return start;
    }

    private int FindWordEnd()
    {
        var end = Caret;
        while (end < Text.Length && !IsInWord(Text[end]))
        {
            end++;
        }

        while (end < Text.Length && IsInWord(Text[end]))
        {
            end++;
        }

        return end;
    }

    private static bool IsInWord(char character) => !char.IsWhiteSpace(character) && !char.IsPunctuation(character);

    /// <summary>Returns the part of a string that can be inserted. Line breaks become spaces, and only whole characters are kept.</summary>
    private string FilterText(string text, int maxLength)
    {
        var builder = new StringBuilder();
        foreach (var rune in text.EnumerateRunes())
        {
            var character = Rune.IsWhiteSpace(rune) ? new Rune(' ') : rune;
            var isAllowed = CharacterFilter == null || CharacterFilter(character);
            if (!Rune.IsControl(character) && isAllowed)
            {
                builder.Append(character);
            }
        }

        var allowedText = builder.ToString();
        var acceptedLength = 0;
        while (acceptedLength < allowedText.Length)
        {
            var characterLength = StringInfo.GetNextTextElementLength(allowedText, acceptedLength);
            if (acceptedLength + characterLength > maxLength)
            {
                break;
            }

            acceptedLength += characterLength;
        }

        return allowedText[..acceptedLength];
    }
}
