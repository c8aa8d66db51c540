using System.Globalization;
using System.Text;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.JsonUtil;

/// <summary>A piece of JSON in the making, which can be put into other JSON. Used by one thread at a time.</summary>
public sealed class JsonFragment : IJsonWriter, IEquatable<JsonFragment>
{
    private readonly StringBuilder _text = new(64);
    private readonly JsonWriter _writer;

    public JsonFragment(bool prettyPrint = false) =>
        _writer = new JsonWriter(new StringWriter(_text, CultureInfo.InvariantCulture), prettyPrint);

    /// <summary>Starts with JSON that was made elsewhere; it is checked, and its white space dropped.</summary>
    public JsonFragment(string? json, bool prettyPrint = false)
        : this(prettyPrint) => WriteSerialized(json ?? "");

    public void WriteNull() => _writer.WriteNull();

    public void Write(bool b) => _writer.Write(b);

    public void Write(int i) => _writer.Write(i);

    public void Write(long l) => _writer.Write(l);

    public void Write(float f) => _writer.Write(f);

    public void Write(double d) => _writer.Write(d);

    public void Write(string? str) => _writer.Write(str);

    /// <summary>Copies another fragment as the next value; an empty one adds nothing.</summary>
    public void Write(JsonFragment json)
    {
        ArgumentNullException.ThrowIfNull(json);
        _writer.WriteSerialized(json._text, false);
    }

    public void WriteSerialized(string str) => _writer.WriteSerialized(str);

    public void WriteSerialized(StringBuilder sb, bool validate = true) => _writer.WriteSerialized(sb, validate);

    public void PutNull(string key) => _writer.PutNull(key);

    public void Put(string key, bool b) => _writer.Put(key, b);

    public void Put(string key, int i) => _writer.Put(key, i);

    public void Put(string key, long l) => _writer.Put(key, l);

    public void Put(string key, float f) => _writer.Put(key, f);

    public void Put(string key, double d) => _writer.Put(key, d);

    public void Put(string key, string? str) => _writer.Put(key, str);

    public void Put(string key, JsonFragment json)
    {
        ObjectKey(key);
        Write(json);
    }

    public void PutSerialized(string key, string str) => _writer.PutSerialized(key, str);

    public void ArrayBegin(int length = 0) => _writer.ArrayBegin(length);

    public void ArrayEnd() => _writer.ArrayEnd();

    public void ObjectBegin(int length = 0) => _writer.ObjectBegin(length);

    public void ObjectEnd() => _writer.ObjectEnd();

    public void ObjectKey(string str) => _writer.ObjectKey(str);

    public void WriteTo(StringBuilder sb)
    {
        Preconditions.NotNull(sb);
        ArgumentNullException.ThrowIfNull(sb);
        sb.Append(_text);
    }

    public override string ToString() => _text.ToString();

    public bool Equals(JsonFragment? other) => other != null && _text.Equals(other._text);

    public override bool Equals(object? obj) => Equals(obj as JsonFragment);

    public override int GetHashCode() => ToString().GetHashCode(StringComparison.Ordinal);
}
