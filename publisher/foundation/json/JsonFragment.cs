using System.Globalization;
using System.Text;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.JsonUtil;

/// <summary>A piece of JSON in the making, which can be put into other JSON. Used by one thread at a time.</summary>
public sealed class JsonFragment : IJsonWriter, IEquatable<JsonFragment>
{
    private readonly bool _prettyPrint;

    // The text, while nothing is being written.
    private string _finished = "";
    private StringBuilder? _text;
    private JsonWriter? _writer;

    public JsonFragment(bool prettyPrint = false) => _prettyPrint = prettyPrint;

    /// <summary>Starts with JSON that was made elsewhere; it is checked, and its white space dropped.</summary>
    public JsonFragment(string? json, bool prettyPrint = false)
        : this(prettyPrint) => WriteSerialized(json ?? "");

    private JsonWriter Writer
    {
        get
        {
            if (_writer == null)
            {
                // Room for most events.
                _text = new StringBuilder(128);
                _writer = new JsonWriter(new StringWriter(_text, CultureInfo.InvariantCulture), _prettyPrint);
                _writer.WriteTrusted(_finished);
            }

            return _writer;
        }
    }

    public void WriteNull() => Writer.WriteNull();

    public void Write(bool b) => Writer.Write(b);

    public void Write(int i) => Writer.Write(i);

    public void Write(long l) => Writer.Write(l);

    public void Write(float f) => Writer.Write(f);

    public void Write(double d) => Writer.Write(d);

    public void Write(string? str) => Writer.Write(str);

    /// <summary>Copies another fragment as the next value; an empty one adds nothing.</summary>
    public void Write(JsonFragment json)
    {
        ArgumentNullException.ThrowIfNull(json);
        Writer.WriteTrusted(json.ToString());
    }

    public void WriteSerialized(string str) => Writer.WriteSerialized(str);

    public void WriteSerialized(StringBuilder sb, bool validate = true) => Writer.WriteSerialized(sb, validate);

    public void PutNull(string key) => Writer.PutNull(key);

    public void Put(string key, bool b) => Writer.Put(key, b);

    public void Put(string key, int i) => Writer.Put(key, i);

    public void Put(string key, long l) => Writer.Put(key, l);

    public void Put(string key, float f) => Writer.Put(key, f);

    public void Put(string key, double d) => Writer.Put(key, d);

    public void Put(string key, string? str) => Writer.Put(key, str);

    public void Put(string key, JsonFragment json)
    {
        ObjectKey(key);
        Write(json);
    }

    public void PutSerialized(string key, string str) => Writer.PutSerialized(key, str);

    public void ArrayBegin(int length = 0) => Writer.ArrayBegin(length);

    public void ArrayEnd() => Writer.ArrayEnd();

    public void ObjectBegin(int length = 0) => Writer.ObjectBegin(length);

    public void ObjectEnd() => Writer.ObjectEnd();

    public void ObjectKey(string str) => Writer.ObjectKey(str);

    public void WriteTo(StringBuilder sb)
    {
        Preconditions.NotNull(sb);
        ArgumentNullException.ThrowIfNull(sb);
        sb.Append(ToString());
    }

    public override string ToString() => _text?.ToString() ?? _finished;

    public bool Equals(JsonFragment? other) => other != null && ToString() == other.ToString();

    public override bool Equals(object? obj) => Equals(obj as JsonFragment);

    public override int GetHashCode() => ToString().GetHashCode(StringComparison.Ordinal);

    /// <summary>Lets go of all but the text, for a fragment that is kept for long. Nothing may be open in it.</summary>
    internal void Finish() => (_finished, _text, _writer) = (ToString(), null, null);

    /// <summary>Whether a text is anywhere in it.</summary>
    internal bool Contains(string part)
    {
        if (_text == null)
        {
            return _finished.Contains(part, StringComparison.Ordinal);
        }

        var chunks = _text.GetChunks();
        return chunks.MoveNext() && chunks.Current.Length == _text.Length
            ? chunks.Current.Span.Contains(part, StringComparison.Ordinal)
            : ToString().Contains(part, StringComparison.Ordinal);
    }
}
