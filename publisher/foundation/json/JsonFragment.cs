using System.Globalization;
using System.Text;
using Quenza.Core.ErrorHandling;

namespace Quenza.Core.JsonUtil;

/// <summary>Builds a piece of JSON that can be inserted into other JSON. Not thread-safe.</summary>
public sealed class JsonFragment : IJsonWriter, IEquatable<JsonFragment>
{
    // The buffer of the last fragment that this thread finished. The next fragment reuses it.
    [ThreadStatic]
    private static WriteBuffer? _reusableBuffer;

    private readonly bool _prettyPrint;

    // The JSON text if there is no write buffer.
    private string _text = "";
    private WriteBuffer? _buffer;

    public JsonFragment(bool prettyPrint = false) => _prettyPrint = prettyPrint;

    /// <summary>Creates a fragment from existing JSON, which is checked and copied by <see cref="WriteSerialized(string)"/>.</summary>
    /// <param name="prettyPrint">Whether to add new line breaks and indentation.</param>
    public JsonFragment(string? json, bool prettyPrint = false)
        : this(prettyPrint) => WriteSerialized(json ?? "");

    internal int Length => _buffer?.Text.Length ?? _text.Length;

    /// <summary>The writer that appends to this fragment. On first use, the current text is copied into a write buffer.</summary>
    private JsonWriter Writer
    {
        get
        {
            if (_buffer == null)
            {
                _buffer = _reusableBuffer ?? new WriteBuffer();
                _reusableBuffer = null;
                _buffer.Writer.PrettyPrint = _prettyPrint;
                _buffer.Writer.WriteUnchecked(_text);
            }

            return _buffer.Writer;
        }
    }

    public void WriteNull() => Writer.WriteNull();

    public void Write(bool b) => Writer.Write(b);

    public void Write(int i) => Writer.Write(i);

    public void Write(long l) => Writer.Write(l);

    public void Write(float f) => Writer.Write(f);

    public void Write(double d) => Writer.Write(d);

    public void Write(string? str) => Writer.Write(str);

    /// <summary>Inserts the text of another fragment as the next value. An empty fragment adds nothing, or null after a key.</summary>
    public void Write(JsonFragment json)
    {
        ArgumentNullException.ThrowIfNull(json);
        Writer.WriteUnchecked(json.ToString());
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

    public override string ToString() => _buffer?.Text.ToString() ?? _text;

    public bool Equals(JsonFragment? other) => other != null && ToString() == other.ToString();

    public override bool Equals(object? obj) => Equals(obj as JsonFragment);

    public override int GetHashCode() => ToString().GetHashCode(StringComparison.Ordinal);

    /// <summary>
    /// Releases the write buffer and stores only the text. Call this for long-lived fragments, when all objects and arrays are closed.
    /// </summary>
    internal void ReleaseBuffer()
    {
        if (_buffer is not { } buffer)
        {
            return;
        }

        _text = ToString();
        _buffer = null;
        _reusableBuffer = buffer.TryReset() ? buffer : null;
    }

    /// <summary>Returns whether the fragment's JSON text contains the given text.</summary>
    internal bool Contains(string searchText)
    {
        if (_buffer == null)
        {
            return _text.Contains(searchText, StringComparison.Ordinal);
        }

        // Most fragments are a single chunk, which can be searched without creating a string.
        var text = _buffer.Text;
        var chunks = text.GetChunks();
        var isSingleChunk = chunks.MoveNext() && chunks.Current.Length == text.Length;
        return isSingleChunk
            ? chunks.Current.Span.Contains(searchText, StringComparison.Ordinal)
            : text.ToString().Contains(searchText, StringComparison.Ordinal);
    }

    /// <summary>A reusable text buffer with its writer.</summary>
    private sealed class WriteBuffer
    {
        private const int MaxReusableCapacity = 1024;

        public WriteBuffer() => Writer = new JsonWriter(new StringWriter(Text, CultureInfo.InvariantCulture));

        // Large enough for most events.
        public StringBuilder Text { get; } = new(128);

        public JsonWriter Writer { get; }

        /// <summary>Clears the buffer for reuse. Returns false if the buffer is too large to keep.</summary>
        public bool TryReset()
        {
            if (Text.Capacity > MaxReusableCapacity)
            {
                return false;
            }

            Text.Clear();
            Writer.Reset();
            return true;
        }
    }
}
