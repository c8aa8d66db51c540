using System.Globalization;
using System.Text;

namespace Nexo;

/// <summary>A glyph with its style. Lengths are relative to the font size of the text.</summary>
internal struct TextItem
{
    /// <summary>The glyph, or null for a line break.</summary>
    public Glyph? Glyph;
    public float RelativeSize;

    /// <summary>The distance between the origins of the previous glyph and this one.</summary>
    public float DistanceFromPrevious;
    public Color Color;
    public bool HasColor;
    public bool IsBold;
    public bool IsSpace;
    public bool CanStartLine;

    /// <summary>The index of the character in the text.</summary>
    public int TextIndex;

    /// <summary>The number of the link that the glyph belongs to, starting at 1, or 0 for none.</summary>
    public int LinkNumber;

    public readonly bool IsLineBreak => Glyph == null;

    public readonly float Left => Glyph!.Left * RelativeSize;

    public readonly float Right => Glyph!.Right * RelativeSize;

    /// <summary>
    /// Returns the distance from the origin of the previous glyph. For the first glyph in a line, returns the offset that moves its left
    /// edge to the start of the line.
    /// </summary>
    public readonly float GetAdvanceFromPrevious(bool isFirstInLine) => isFirstInLine ? -Left : DistanceFromPrevious;
}

/// <summary>Converts rich text to a list of glyphs. The list is reused, so that frequent changes of the text allocate no memory.</summary>
internal sealed class TextContent
{
    private const char SpriteCharacter = '\ufffc';
    private const char IdeographicSpace = '\u3000';
    private const float BoldGap = 0.03f;

    /// <summary>The maximum number of nested tags. If there are more, the end tags of the outermost tags are ignored.</summary>
    private const int MaxNesting = 32;

    // Shared by all instances, because only one text is read at a time.
    private static readonly OpenTag[] OpenTags = new OpenTag[MaxNesting];
    private static int _openTagCount;

    private readonly List<string> _links = [];
    private TextItem[] _items = new TextItem[16];
    private int _boldDepth;
    private int _previousCharacter;
    private TextItem _currentStyle;

    public int Count { get; private set; }

    public int LinkCount => _links.Count;

    public ref readonly TextItem this[int index] => ref _items[index];

    public string GetLinkId(int number) => _links[number - 1];

    /// <summary>Replaces the content with the glyphs of a string.</summary>
    /// <param name="textSize">The font size of the text, which converts the sizes in tags to relative sizes.</param>
    /// <param name="hasTags">Whether tags are interpreted. Otherwise they are displayed literally.</param>
    public void Read(string text, Font font, float textSize, bool isBold, bool hasTags)
    {
        Count = 0;
        _openTagCount = 0;
        _links.Clear();
        _boldDepth = isBold ? 1 : 0;
        _currentStyle = new TextItem { RelativeSize = 1, IsBold = isBold };
        _previousCharacter = 0;
        var index = 0;
        while (index < text.Length)
        {
            _currentStyle.TextIndex = index;
            if (hasTags && text[index] == '<' && Tag.TryRead(text, index, out var tag))
            {
                ApplyTag(tag, text.AsSpan()[tag.Value], font, textSize);
                index += tag.Length;
            }
            else
            {
                index += AddCharacter(text, index, font);
            }
        }
    }

    /// <summary>Adds the character at a position and returns its length in the text.</summary>
    private int AddCharacter(string text, int index, Font font)
    {
        if (char.IsAsciiDigit(text[index]) && IsPartOfTime(text, index))
        {
            AddGlyph(font.FindFixedWidthDigit(text[index] - '0'), text[index]);
            return 1;
        }

        Rune.DecodeFromUtf16(text.AsSpan(index), out var character, out var length);
        AddRune(character, font);
        return length;
    }

    /// <summary>Returns whether a digit belongs to a time such as 0:42 or 1:05:30.</summary>
    private static bool IsPartOfTime(string text, int index)
    {
        // A longer number is not a part of a time, so it is enough to look at two digits on each side.
        var first = index;
        while (first > 0 && index - first < 2 && char.IsAsciiDigit(text[first - 1]))
        {
            first--;
        }

        var last = index;
        while (last + 1 < text.Length && last - index < 2 && char.IsAsciiDigit(text[last + 1]))
        {
            last++;
        }

        var hasAtMostTwoDigits = last - first < 2;
        var followsColon = first > 0 && text[first - 1] == ':';
        var precedesColon = last + 1 < text.Length && text[last + 1] == ':';
        return hasAtMostTwoDigits && (followsColon || precedesColon);
    }

    private void ApplyTag(in Tag tag, ReadOnlySpan<char> value, Font font, float textSize)
    {
        switch (tag.Kind)
        {
            case TagKind.Color or TagKind.Size when tag.IsEnd:
                PopTag(tag.Kind);
                break;
            case TagKind.Color:
                PushTag(tag.Kind);
                _currentStyle.HasColor = true;
                _currentStyle.Color = tag.Color;
                break;
            case TagKind.Size:
                PushTag(tag.Kind);
                _currentStyle.RelativeSize = tag.Number / textSize;
                break;
            case TagKind.Bold:
                _boldDepth += tag.IsEnd ? -1 : 1;
                _currentStyle.IsBold = _boldDepth > 0;
                break;
            case TagKind.Link:
                SetLink(tag.IsEnd ? [] : value);
                break;
            case TagKind.Sprite:
                AddGlyph(TextSprites.Find(value) ?? font.Find('\ufffd'), SpriteCharacter);
                break;
            case TagKind.LineBreak:
                AddGlyph(glyph: null, '\n');
                break;
        }
    }

    private void PushTag(TagKind kind)
    {
        if (_openTagCount == MaxNesting)
        {
            // Removes the outermost tag.
            _openTagCount--;
            Array.Copy(OpenTags, 1, OpenTags, 0, _openTagCount);
        }

        OpenTags[_openTagCount] = new OpenTag { Kind = kind, PreviousStyle = _currentStyle };
        _openTagCount++;
    }

    /// <summary>Closes the last open tag of a kind, and restores the style from before this tag. Tags can be closed in any order.</summary>
    private void PopTag(TagKind kind)
    {
        var index = _openTagCount - 1;
        while (index >= 0 && OpenTags[index].Kind != kind)
        {
            index--;
        }

        if (index < 0)
        {
            return;
        }

        ref readonly var previousStyle = ref OpenTags[index].PreviousStyle;
        if (kind == TagKind.Size)
        {
            _currentStyle.RelativeSize = previousStyle.RelativeSize;
        }
        else
        {
            _currentStyle.HasColor = previousStyle.HasColor;
            _currentStyle.Color = previousStyle.Color;
        }

        _openTagCount--;
        Array.Copy(OpenTags, index + 1, OpenTags, index, _openTagCount - index);
    }

    private void SetLink(ReadOnlySpan<char> id)
    {
        _currentStyle.LinkNumber = 0;
        if (!id.IsEmpty)
        {
            _links.Add(id.ToString());
            _currentStyle.LinkNumber = _links.Count;
        }
    }

    /// <summary>Adds the glyph of a character, if the character is visible.</summary>
    private void AddRune(Rune character, Font font)
    {
        if (character.Value == '\n')
        {
            AddGlyph(glyph: null, '\n');
        }
        else if (character.Value is '\t' or IdeographicSpace)
        {
            // Wide spaces are displayed as normal ones.
            AddGlyph(font.Find(' '), ' ');
        }
        else if (IsInvisible(character))
        {
            _previousCharacter = character.Value;
        }
        else
        {
            AddGlyph(font.Find(character.Value), character.Value);
        }
    }

    /// <summary>
    /// Returns whether a character is a control or format character. A zero-width space is invisible but still allows a line break.
    /// </summary>
    private static bool IsInvisible(Rune character)
    {
        if (character.Value < ' ')
        {
            return true;
        }

        var isVariationSelector = character.Value is >= 0xfe00 and <= 0xfe0f;
        return isVariationSelector || (character.Value > 0x7f && Rune.GetUnicodeCategory(character) == UnicodeCategory.Format);
    }

    /// <summary>Adds a glyph in the current style, or a line break if the glyph is null.</summary>
    private void AddGlyph(Glyph? glyph, int character)
    {
        if (Count == _items.Length)
        {
            Array.Resize(ref _items, Count * 2);
        }

        ref var item = ref _items[Count];
        item = _currentStyle;
        item.Glyph = glyph;
        item.IsSpace = character is ' ' or '\n';
        item.CanStartLine = LineBreaking.CanBreakBetween(_previousCharacter, character) && !EndsWithSingleLetterAndHyphen();
        if (glyph != null && Count > 0 && _items[Count - 1] is { Glyph: { } previousGlyph } previous)
        {
            var gap = previousGlyph.GetGapTo(glyph);
            if (previous.IsBold && item.IsBold)
            {
                gap += BoldGap;
            }

            // Glyphs of different sizes are as far apart as two glyphs of the smaller size.
            item.DistanceFromPrevious = previous.Right + (gap * Math.Min(previous.RelativeSize, item.RelativeSize)) - item.Left;
        }

        _previousCharacter = character;
        Count++;
    }

    /// <summary>Returns whether the content ends with a word such as "e-", which must not be separated from the rest of "e-mail".</summary>
    private bool EndsWithSingleLetterAndHyphen() => _previousCharacter == '-' && Count >= 2 && (Count == 2 || _items[Count - 3].IsSpace);

    private struct OpenTag
    {
        public TagKind Kind;
        public TextItem PreviousStyle;
    }
}
