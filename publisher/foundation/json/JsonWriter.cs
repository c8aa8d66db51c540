using System.Buffers;
using System.Globalization;
using System.Text;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.JsonUtil;

/// <summary>Writes JSON to a <see cref="TextWriter"/>.</summary>
/// <remarks>
/// Throws an exception if a value in an object has no key, or if the object or array to end is not the innermost open one. The text written
/// so far is kept. Other invalid call orders, such as a key without a value, are not detected.
/// </remarks>
public class JsonWriter : IJsonWriter
{
    // All control characters are below U+00A0.
    private static readonly SearchValues<char> CharactersToEscape = SearchValues.Create(
        [.. Enumerable.Range(0, 0xA0).Select(static c => (char)c).Where(static c => char.IsControl(c) || c is '"' or '\\')]);

    private readonly TextWriter? _writer;
    private readonly Stack<GroupType> _openGroups = new();
    private bool _needsComma;
    private bool _isObjectKeyWritten;

    public JsonWriter(TextWriter writer, bool prettyPrint = false)
    {
        Preconditions.NotNull(writer);
        _writer = writer;
        PrettyPrint = prettyPrint;
    }

    public bool PrettyPrint { get; set; }

    /// <summary>The text for one level of indentation.</summary>
    public string TabString { get; set; } = "\t";

    private TextWriter Output
    {
        get
        {
            ArgumentNullException.ThrowIfNull(_writer);
            return _writer;
        }
    }

    public void WriteNull() => WriteToken("null");

    public void Write(bool b) => WriteToken(b ? "true" : "false");

    public void Write(int i) => Write((long)i);

    public void Write(long l) => WriteNumber(l, default);

    public void Write(float f) => WriteNumber(f, "G7");

    public void Write(double d) => WriteNumber(d, "G15");

    public void Write(string? str)
    {
        if (str == null)
        {
            WriteNull();
            return;
        }

        BeginValue();
        WriteQuoted(str);
        EndValue();
    }

    public void WriteSerialized(string str)
    {
        RequireNotNull(str, nameof(str));
        if (!str.AsSpan().ContainsAnyExcept(" \t\r\n"))
        {
            WriteEmptyText();
            return;
        }

        // Skip the check for a key, because the text can consist of complete members, such as "a":1,"b":2.
        _isObjectKeyWritten = true;
        BeginValue();
        new SerializedJsonCopier(this, str).Copy();
        EndValue();
    }

    public void WriteSerialized(StringBuilder sb, bool validate = true)
    {
        RequireNotNull(sb, nameof(sb));
        if (validate)
        {
            WriteSerialized(sb.ToString());
        }
        else
        {
            WriteUnchecked(sb.ToString());
        }
    }

    public void PutNull(string key)
    {
        ObjectKey(key);
        WriteNull();
    }

    public void Put(string key, bool b)
    {
        ObjectKey(key);
        Write(b);
    }

    public void Put(string key, int i)
    {
        ObjectKey(key);
        Write(i);
    }

    public void Put(string key, long l)
    {
        ObjectKey(key);
        Write(l);
    }

    public void Put(string key, float f)
    {
        ObjectKey(key);
        Write(f);
    }

    public void Put(string key, double d)
    {
        ObjectKey(key);
        Write(d);
    }

    public void Put(string key, string? str)
    {
        ObjectKey(key);
        Write(str);
    }

    public void PutSerialized(string key, string str)
    {
        ObjectKey(key);
        WriteSerialized(str);
    }

    public void ArrayBegin(int length = 0)
    {
        BeginValue();
        OpenGroup(GroupType.Array, '[');
    }

    public void ArrayEnd() =>
        EndGroup(
            GroupType.Array,
            ']',
            "Attempted to end an array while not in an array.",
            "Attempted to end an array while inside an object.");

    public void ObjectBegin(int length = 0)
    {
        BeginValue();
        OpenGroup(GroupType.Object, '{');
    }

    public void ObjectEnd() =>
        EndGroup(
            GroupType.Object,
            '}',
            "Attempted to end an object while not in an object.",
            "Attempted to end an object while inside an array.");

    public void ObjectKey(string str)
    {
        RequireNotNull(str, nameof(str));
        _isObjectKeyWritten = true;
        BeginValue();
        WriteQuoted(str);
        Output.Write(':');
    }

    /// <summary>Resets the writer so that it can write a new text.</summary>
    internal void Reset()
    {
        _openGroups.Clear();
        _needsComma = false;
        _isObjectKeyWritten = false;
    }

    /// <summary>Copies JSON from another writer without validating it.</summary>
    internal void WriteUnchecked(string text)
    {
        if (text.Length == 0)
        {
            WriteEmptyText();
            return;
        }

        // Skip the check for a key, because the text can consist of complete members, such as "a":1,"b":2.
        _isObjectKeyWritten = true;
        BeginValue();
        Output.Write(text);
        EndValue();
    }

    /// <summary>Returns whether a member name is allowed at this position: inside an object or at the top level.</summary>
    internal bool CanWriteKey() => !_openGroups.TryPeek(out var group) || group == GroupType.Object;

    internal void OpenGroup(GroupType group, char bracket)
    {
        Output.Write(bracket);
        _openGroups.Push(group);
        _isObjectKeyWritten = false;
        WriteLineBreak();
    }

    /// <summary>Leaves the innermost object or array. Returns false if there is none or if it is not of the given type.</summary>
    internal bool TryPopGroup(GroupType group) => _openGroups.TryPop(out var innermost) && innermost == group;

    internal void WriteClosingBracket(char bracket)
    {
        WriteLineBreak();
        Output.Write(bracket);
    }

    internal void WriteRaw(ReadOnlySpan<char> text) => Output.Write(text);

    internal void WriteComma()
    {
        Output.Write(',');
        WriteLineBreak();
    }

    /// <summary>Writes the escape sequence of a character.</summary>
    protected virtual void WriteEscaped(TextWriter output, char c)
    {
        if (GetShortEscape(c) is { } letter)
        {
            output.Write('\\');
            output.Write(letter);
        }
        else
        {
            output.Write(string.Create(CultureInfo.InvariantCulture, $"\\u{(int)c:X4}"));
        }
    }

    /// <summary>Returns the index of the first character that must be escaped, or -1.</summary>
    protected virtual int IndexOfCharacterToEscape(ReadOnlySpan<char> text) => text.IndexOfAny(CharactersToEscape);

    /// <summary>Returns the letter of a two-character escape sequence such as <c>\n</c>, or null if the character has none.</summary>
    protected static char? GetShortEscape(char c) => c switch
    {
        '\b' => 'b',
        '\t' => 't',
        '\n' => 'n',
        '\f' => 'f',
        '\r' => 'r',
        '"' or '\\' => c,
        _ => null,
    };

    private static void RequireNotNull<T>(T? value, string name)
        where T : class
    {
        if (!Preconditions.NotNull(value, name))
        {
            throw new ArgumentNullException(name);
        }
    }

    /// <summary>Writes null if an empty text follows a key, because a key needs a value. Otherwise, writes nothing.</summary>
    private void WriteEmptyText()
    {
        if (_isObjectKeyWritten)
        {
            WriteNull();
        }
    }

    private void WriteToken(ReadOnlySpan<char> token)
    {
        BeginValue();
        Output.Write(token);
        EndValue();
    }

    private void WriteNumber<T>(T number, ReadOnlySpan<char> format)
        where T : ISpanFormattable
    {
        Span<char> digits = stackalloc char[32];
        number.TryFormat(digits, out var length, format, CultureInfo.InvariantCulture);
        WriteToken(digits[..length]);
    }

    private void WriteQuoted(ReadOnlySpan<char> text)
    {
        var output = Output;
        output.Write('"');
        var remaining = text;
        var escapeIndex = IndexOfCharacterToEscape(remaining);
        while (escapeIndex >= 0)
        {
            output.Write(remaining[..escapeIndex]);
            WriteEscaped(output, remaining[escapeIndex]);
            remaining = remaining[(escapeIndex + 1)..];
            escapeIndex = IndexOfCharacterToEscape(remaining);
        }

        output.Write(remaining);
        output.Write('"');
    }

    private void EndGroup(GroupType group, char bracket, string notInGroupMessage, string wrongGroupMessage)
    {
        if (_openGroups.Count == 0)
        {
            throw new InvalidOperationException(notInGroupMessage);
        }

        if (!TryPopGroup(group))
        {
            throw new InvalidOperationException(wrongGroupMessage);
        }

        WriteClosingBracket(bracket);
        EndValue();
    }

    private void BeginValue()
    {
        if (!_isObjectKeyWritten && _openGroups.TryPeek(out var group) && group == GroupType.Object)
        {
            throw new InvalidOperationException("Attempted to write a value when an object key was expected.");
        }

        if (_needsComma)
        {
            WriteComma();
            _needsComma = false;
        }
    }

    private void EndValue()
    {
        _needsComma = true;
        _isObjectKeyWritten = false;
    }

    private void WriteLineBreak()
    {
        if (!PrettyPrint)
        {
            return;
        }

        Output.Write('\n');
        for (var i = 0; i < _openGroups.Count; i++)
        {
            Output.Write(TabString);
        }
    }
}
