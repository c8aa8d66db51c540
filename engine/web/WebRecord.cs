using System.IO.Compression;
using System.Text;

namespace Nexo;

/// <summary>One request and its answer as the journal keeps them. Whatever it tells has its secrets hidden.</summary>
public sealed class WebRecord
{
    private const int LongestBody = 16 << 10;
    private static readonly byte[] PackedStart = [0x1f, 0x8b];

    private readonly string _address;
    private readonly KeyValuePair<string, string>[] _headers;
    private readonly Body _body;
    private volatile WebAnswer? _answer;
    private Body _answerBody;

    internal WebRecord(string method, string address, IEnumerable<KeyValuePair<string, string>> headers, byte[]? body)
    {
        (Method, _address, _headers, _body) = (method, address, [.. headers], new Body(body ?? []));
    }

    public DateTime Sent { get; } = Clock.Now;

    public string Method { get; }

    public string Address => SecretMask.Address(_address);

    /// <summary>The HTTP status; 0 as long as there is no answer.</summary>
    public int StatusCode => _answer?.StatusCode ?? 0;

    /// <summary>What went wrong; null after success and while it runs.</summary>
    public string? Error => _answer?.Error;

    /// <summary>Headers and body of the request.</summary>
    public string Request => Write(_headers, _body);

    /// <summary>Headers and body of the answer; empty as long as there is none.</summary>
    public string Answer => _answer is { } answer ? Write(answer.Headers, _answerBody) : "";

    /// <summary>Takes the answer without its body, of which only the beginning is kept.</summary>
    internal void Finish(WebAnswer answer)
    {
        _answerBody = new Body(answer.Bytes);
        _answer = answer with { Bytes = [] };
    }

    private static string Write(IEnumerable<KeyValuePair<string, string>> headers, Body body)
    {
        var text = new StringBuilder();
        foreach (var (name, value) in headers)
        {
            text.Append(name).Append(": ").Append(SecretMask.Value(name, value)).Append('\n');
        }

        return text.Append(body.ToString()).ToString();
    }

    private readonly struct Body(byte[] bytes)
    {
        private readonly byte[] _start = bytes.Length > LongestBody ? bytes[..LongestBody] : bytes;
        private readonly int _length = bytes.Length;

        /// <summary>What is no JSON, such as the fields of a form, is told by its length alone.</summary>
        public override string ToString() => SecretMask.Json(Unpack(_start)) is { Length: > 1 } json ? json : _length > 0 ? $"({_length} bytes)" : "";

        private static byte[] Unpack(byte[] body)
        {
            if (!body.AsSpan().StartsWith(PackedStart))
            {
                return body;
            }

            var (unpacked, length) = (new byte[LongestBody], 0);
            try
            {
                using var packed = new GZipStream(new MemoryStream(body), CompressionMode.Decompress);
                while (packed.Read(unpacked.AsSpan(length)) is > 0 and var read)
                {
                    length += read;
                }
            }
            catch (InvalidDataException)
            {
                // Its end is missing.
            }

            return unpacked[..length];
        }
    }
}
