using System.Globalization;
using System.Text;

namespace Kit;

/// <summary>The text of a single-line text field while it is edited. The text between the caret and the anchor is selected.</summary>
internal sealed class EditedText
{
    public string Text { get; private set; } = "";

    public int Caret { get; private set; }

    public int Anchor { get; private set; }

    public int Longest { get; set; } = int.MaxValue;

    /// <summary>Returns whether a character is allowed, or null to allow all characters.</summary>
    public Func<Rune, bool>? Allows { get; set; }

    public (int Start, int End) Selection => (Math.Min(Caret, Anchor), Math.Max(Caret, Anchor));

    public string Selected => Text[Selection.Start..Selection.End];

    public void Set(string text)
    {
        Text = "";
        Caret = Anchor = 0;
        Write(text);
    }

    /// <summary>Replaces the selected text. Characters that are not allowed or exceed the maximum length are left out.</summary>
    public void Write(string text)
    {
        var (start, end) = Selection;
        var written = Fit(text, Longest - (Text.Length - (end - start)));
        Text = string.Concat(Text.AsSpan(0, start), written, Text.AsSpan(end));
        Caret = Anchor = start + written.Length;
    }

    public void Place(int caret, bool selects)
    {
        Caret = Math.Clamp(caret, 0, Text.Length);
        Anchor = selects ? Anchor : Caret;
    }

    public void SelectAll() => (Anchor, Caret) = (0, Text.Length);

    /// <summary>Selects the word around a position.</summary>
    public void SelectWord(int place)
    {
        (Anchor, Caret) = (place, place);
        while (Anchor > 0 && IsInWord(Text[Anchor - 1]))
        {
            Anchor--;
        }

        while (Caret < Text.Length && IsInWord(Text[Caret]))
        {
            Caret++;
        }
    }

    /// <summary>Deletes the selected text. If there is none, deletes the character or word before (-1) or after (1) the caret.</summary>
    public void Remove(int direction, bool byWord)
    {
        if (Caret == Anchor)
        {
            Caret = Next(direction, byWord);
        }

        Write("");
    }

    /// <summary>Moves the caret by a character or a word. If text is selected, the caret first moves to the end of the selection.</summary>
    public void Move(int direction, bool byWord, bool selects)
    {
        var leaves = !selects && !byWord && Caret != Anchor;
        Place(leaves ? (direction < 0 ? Selection.Start : Selection.End) : Next(direction, byWord), selects);
    }

    private int Next(int direction, bool byWord) => (direction, byWord) switch
    {
        (< 0, true) => StartOfWord(),
        (< 0, _) => Boundaries().LastOrDefault(place => place < Caret),
        (_, true) => EndOfWord(),
        _ => Caret + StringInfo.GetNextTextElementLength(Text, Caret),
    };

    /// <summary>Returns all valid positions of the caret. A character can consist of several <see cref="char"/> values.</summary>
    public IEnumerable<int> Boundaries()
    {
        for (var place = 0; place < Text.Length; place += StringInfo.GetNextTextElementLength(Text, place))
        {
            yield return place;
        }

        yield return Text.Length;
    }

    private int StartOfWord()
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

    private int EndOfWord()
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

    /// <summary>Returns the part of a text that can be inserted. Line breaks become spaces, and only whole characters are kept.</summary>
    private string Fit(string text, int room)
    {
        var fitting = new StringBuilder();
        foreach (var rune in text.EnumerateRunes())
        {
            var written = Rune.IsWhiteSpace(rune) ? new Rune(' ') : rune;
            if (!Rune.IsControl(written) && Allows?.Invoke(written) != false)
            {
                fitting.Append(written);
            }
        }

        var end = 0;
        var whole = fitting.ToString();
        while (end < whole.Length && end + StringInfo.GetNextTextElementLength(whole, end) <= room)
        {
            end += StringInfo.GetNextTextElementLength(whole, end);
        }

        return whole[..end];
    }
}
