using System.IO.Compression;
using System.Text;

namespace Nexo;

/// <summary>An entry in the journal of web requests: a request with its response. All credentials are masked.</summary>
public sealed class WebJournalEntry
{
    private const int MaxBodyLength = 16 << 10;
    private static readonly byte[] GzipHeader = [0x1f, 0x8b];

    private readonly string _address;
    private readonly KeyValuePair<string, string>[] _headers;
    private readonly Body _body;
    private volatile WebResponse? _response;
    private Body _responseBody;

    internal WebJournalEntry(string method, string address, IEnumerable<KeyValuePair<string, string>> headers, byte[]? body)
    {
        Method = method;
        _address = address;
        _headers = [.. headers];
        _body = new Body(body ?? []);
    }

    public DateTime SentAt { get; } = Clock.Now;

    public string Method { get; }

    public string Address => SecretMask.MaskUrl(_address);

    /// <summary>The HTTP status, or 0 if there is no response yet.</summary>
    public int StatusCode => _response?.StatusCode ?? 0;

    /// <summary>The error message, or null if the request has succeeded or is still running.</summary>
    public string? Error => _response?.Error;

    /// <summary>The headers and the body of the request.</summary>
    public string Request => Write(_headers, _body);

    /// <summary>The headers and the body of the response, or an empty string if there is no response yet.</summary>
    public string Response
    {
        get
        {
            var response = _response;
            return response == null ? "" : Write(response.Headers, _responseBody);
        }
    }

    /// <summary>Stores the response. Only the start of its body is kept.</summary>
    internal void SetResponse(WebResponse response)
    {
        _responseBody = new Body(response.Bytes);
        _response = response with { Bytes = [] };
    }

    private static string Write(IEnumerable<KeyValuePair<string, string>> headers, Body body)
    {
        var text = new StringBuilder();
        foreach (var (name, value) in headers)
        {
            text.Append(name).Append(": ").Append(SecretMask.MaskValue(name, value)).Append('\n');
        }

        return text.Append(body.ToString()).ToString();
    }

    private readonly struct Body(byte[] bytes)
    {
        private readonly byte[] _start = bytes.Length > MaxBodyLength ? bytes[..MaxBodyLength] : bytes;
        private readonly int _length = bytes.Length;

        /// <summary>Returns the body if it is JSON. For other content, such as form fields, returns only the length.</summary>
        public override string ToString()
        {
            // If the text is not JSON, the result is a single character.
            var json = SecretMask.MaskJson(Decompress(_start));
            if (json.Length > 1)
            {
                return json;
            }

            return _length > 0 ? $"({_length} bytes)" : "";
        }

        /// <summary>Decompresses the start of a body that is compressed with gzip. Other bodies are returned unchanged.</summary>
        private static byte[] Decompress(byte[] body)
        {
            if (!body.AsSpan().StartsWith(GzipHeader))
            {
                return body;
            }

            var decompressed = new byte[MaxBodyLength];
            var decompressedLength = 0;
            try
            {
                using var stream = new GZipStream(new MemoryStream(body), CompressionMode.Decompress);
                int readLength;
                do
                {
                    readLength = stream.Read(decompressed.AsSpan(decompressedLength));
                    decompressedLength += readLength;
                }
                while (readLength > 0);
            }
            catch (InvalidDataException)
            {
                // The end of the compressed data is missing, because only the start of a body is stored.
            }

            return decompressed[..decompressedLength];
        }
    }
}
