using System.Buffers;
using System.Globalization;
using System.Text;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.JsonUtil;

/// <summary>Writes JSON to a <see cref="TextWriter"/>. Calls in an invalid order throw, and leave the text written before them.</summary>
public class JsonWriter : IJsonWriter
{
    private static readonly SearchValues<char> Escaped = SearchValues.Create(
        [.. Enumerable.Range(0, 0xA0).Select(static c => (char)c).Where(static c => char.IsControl(c) || c is '"' or '\\')]);

    private readonly TextWriter? _writer;
    private readonly Stack<GroupType> _groups = new();
    private bool _comma;
    private bool _objectKeyWritten;

    public JsonWriter(TextWriter writer, bool prettyPrint = false)
    {
        Preconditions.NotNull(writer);
        _writer = writer;
        PrettyPrint = prettyPrint;
    }

    public bool PrettyPrint { get; set; }

    /// <summary>The text for one level of indentation.</summary>
    public string TabString { get; set; } = "\t";

    private TextWriter Sink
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

        BeforeValue();
        WriteQuoted(str);
        AfterValue();
    }

    public void WriteSerialized(string str)
    {
        Demand(str, nameof(str));
        if (!str.AsSpan().ContainsAnyExcept(" \t\r\n"))
        {
            WriteNothing();
            return;
        }

        _objectKeyWritten = true;
        BeforeValue();
        new SerializedJson(this, str).Copy();
        AfterValue();
    }

    public void WriteSerialized(StringBuilder sb, bool validate = true)
    {
        Demand(sb, nameof(sb));
        if (validate)
        {
            WriteSerialized(sb.ToString());
        }
        else
        {
            WriteTrusted(sb.ToString());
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
        BeforeValue();
        Open(GroupType.Array, '[');
    }

    public void ArrayEnd() =>
        End(
            GroupType.Array,
            ']',
            "Attempted to end an array while not in an array.",
            "Attempted to end an array while inside an object.");

    public void ObjectBegin(int length = 0)
    {
        BeforeValue();
        Open(GroupType.Object, '{');
    }

    public void ObjectEnd() =>
        End(
            GroupType.Object,
            '}',
            "Attempted to end an object while not in an object.",
            "Attempted to end an object while inside an array.");

    public void ObjectKey(string str)
    {
        Demand(str, nameof(str));
        _objectKeyWritten = true;
        BeforeValue();
        WriteQuoted(str);
        Sink.Write(':');
    }

    /// <summary>Resets the state for a new text.</summary>
    internal void Restart()
    {
        _groups.Clear();
        _comma = false;
        _objectKeyWritten = false;
    }

    /// <summary>Copies JSON from another writer without validating it.</summary>
    internal void WriteTrusted(string text)
    {
        if (text.Length == 0)
        {
            WriteNothing();
            return;
        }

        _objectKeyWritten = true;
        BeforeValue();
        Sink.Write(text);
        AfterValue();
    }

    /// <summary>Whether a member name is allowed at this position: inside an object or at the top level.</summary>
    internal bool TakesKeys() => !_groups.TryPeek(out var group) || group == GroupType.Object;

    internal void Open(GroupType group, char bracket)
    {
        Sink.Write(bracket);
        _groups.Push(group);
        _objectKeyWritten = false;
        BreakLine();
    }

    /// <summary>Leaves the innermost container. Returns false if there is none or if its type is different.</summary>
    internal bool TryLeave(GroupType group) => _groups.TryPop(out var innermost) && innermost == group;

    internal void Close(char bracket)
    {
        BreakLine();
        Sink.Write(bracket);
    }

    internal void Copy(ReadOnlySpan<char> text) => Sink.Write(text);

    internal void Separate()
    {
        Sink.Write(',');
        BreakLine();
    }

    /// <summary>Writes the escape sequence of a character.</summary>
    protected virtual void WriteEscaped(TextWriter sink, char c)
    {
        if (ShortEscapeOf(c) is { } letter)
        {
            sink.Write('\\');
            sink.Write(letter);
        }
        else
        {
            sink.Write(string.Create(CultureInfo.InvariantCulture, $"\\u{(int)c:X4}"));
        }
    }

    /// <summary>Returns the index of the first character that must be escaped, or -1.</summary>
    protected virtual int FindEscaped(ReadOnlySpan<char> text) => text.IndexOfAny(Escaped);

    /// <summary>Returns the letter of a two-character escape sequence such as <c>\n</c>, or null if the character has none.</summary>
    protected static char? ShortEscapeOf(char c) => c switch
    {
        '\b' => 'b',
        '\t' => 't',
        '\n' => 'n',
        '\f' => 'f',
        '\r' => 'r',
        '"' or '\\' => c,
        _ => null,
    };

    private static void Demand<T>(T? value, string name)
        where T : class
    {
        if (!Preconditions.NotNull(value, name))
        {
            throw new ArgumentNullException(name);
        }
    }

    /// <summary>Handles an empty text, which adds nothing. After a key it writes null, because a key needs a value.</summary>
    private void WriteNothing()
    {
        if (_objectKeyWritten)
        {
            WriteNull();
        }
    }

    private void WriteToken(ReadOnlySpan<char> token)
    {
        BeforeValue();
        Sink.Write(token);
        AfterValue();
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
        var sink = Sink;
        sink.Write('"');
        var next = FindEscaped(text);
        while (next >= 0)
        {
            sink.Write(text[..next]);
            WriteEscaped(sink, text[next]);
            text = text[(next + 1)..];
            next = FindEscaped(text);
        }

        sink.Write(text);
        sink.Write('"');
    }

    private void End(GroupType group, char bracket, string outside, string inOther)
    {
        if (_groups.Count == 0)
        {
            throw new InvalidOperationException(outside);
        }

        if (!TryLeave(group))
        {
            throw new InvalidOperationException(inOther);
        }

        Close(bracket);
        AfterValue();
    }

    private void BeforeValue()
    {
        if (!_objectKeyWritten && _groups.TryPeek(out var group) && group == GroupType.Object)
        {
            throw new InvalidOperationException("Attempted to write a value when an object key was expected.");
        }

        if (_comma)
        {
            Separate();
            _comma = false;
        }
    }

    private void AfterValue()
    {
        _comma = true;
        _objectKeyWritten = false;
    }

    private void BreakLine()
    {
        if (!PrettyPrint)
        {
            return;
        }

        Sink.Write('\n');
        for (var i = 0; i < _groups.Count; i++)
        {
            Sink.Write(TabString);
        }
    }
}
