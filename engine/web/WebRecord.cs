using System.IO.Compression;
using System.Text;

namespace Nexo;

/// <summary>A request in the journal with its response. All texts have their credentials hidden.</summary>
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
        Method = method;
        _address = address;
        _headers = [.. headers];
        _body = new Body(body ?? []);
    }

    public DateTime Sent { get; } = Clock.Now;

    public string Method { get; }

    public string Address => SecretMask.Address(_address);

    /// <summary>The HTTP status, or 0 if there is no response yet.</summary>
    public int StatusCode => _answer?.StatusCode ?? 0;

    /// <summary>The error message, or null if the request has succeeded or is still running.</summary>
    public string? Error => _answer?.Error;

    /// <summary>The headers and the body of the request.</summary>
    public string Request => Write(_headers, _body);

    /// <summary>The headers and the body of the response, or an empty string if there is no response yet.</summary>
    public string Answer
    {
        get
        {
            var answer = _answer;
            return answer == null ? "" : Write(answer.Headers, _answerBody);
        }
    }

    /// <summary>Stores the response. Only the start of its body is kept.</summary>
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

        /// <summary>Returns the body as JSON. For other content, such as form fields, returns only its length.</summary>
        public override string ToString()
        {
            // Text that is not JSON is reduced to a single character.
            var json = SecretMask.Json(Unpack(_start));
            if (json.Length > 1)
            {
                return json;
            }

            return _length > 0 ? $"({_length} bytes)" : "";
        }

        /// <summary>Decompresses the start of a body that is compressed with gzip. Other bodies are returned unchanged.</summary>
        private static byte[] Unpack(byte[] body)
        {
            if (!body.AsSpan().StartsWith(PackedStart))
            {
                return body;
            }

            var unpacked = new byte[LongestBody];
            var length = 0;
            try
            {
                using var stream = new GZipStream(new MemoryStream(body), CompressionMode.Decompress);
                int count;
                do
                {
                    count = stream.Read(unpacked.AsSpan(length));
                    length += count;
                }
                while (count > 0);
            }
            catch (InvalidDataException)
            {
                // The end of the compressed data is missing, because only the start of a body is stored.
            }

            return unpacked[..length];
        }
    }
}
