using System.Globalization;
using System.Text;
using Nexo;

namespace Quenza.Core.Net;

/// <summary>A web response whose body is in memory.</summary>
public class BasicWebResponse : IWebResponse
{
    private const string ContentType = "Content-Type";
    private const int MaxLoggedBytes = 512;

    private readonly Dictionary<string, string> _headersByLowerCaseName = [];
    private byte[]? _bytes;

    public BasicWebResponse(int status, string? text, byte[]? bytes, IReadOnlyDictionary<string, string>? headers)
    {
        Status = status;
        Text = text;
        _bytes = bytes;
        Headers = headers;
        foreach (var (name, value) in headers ?? new Dictionary<string, string>())
        {
            _headersByLowerCaseName[name.ToLowerInvariant()] = value;
        }
    }

    public string? Text { get; }

    /// <summary>The response body. If no bytes were given, it is encoded from <see cref="Text"/>.</summary>
    public byte[]? Bytes => _bytes ??= Text == null ? null : Encoding.UTF8.GetBytes(Text);

    public int Status { get; }

    public IReadOnlyDictionary<string, string>? Headers { get; }

    public HtmlStatus HtmlStatus => HtmlStatusUtils.ToHtmlStatus(Status);

    public HtmlStatusCategory HtmlStatusCategory => HtmlStatusUtils.ToHtmlStatusCategory(Status);

    public string? GetHeader(string headerName) => _headersByLowerCaseName.GetValueOrDefault(headerName.ToLowerInvariant());

    /// <summary>Returns a description for the log. Secrets are masked, and only the first bytes of images are included.</summary>
    public override string ToString()
    {
        var text = new StringBuilder();
        foreach (var (name, value) in Headers ?? new Dictionary<string, string>())
        {
            text.Append(CultureInfo.InvariantCulture, $"response.header: {name} = {SecretMask.MaskValue(name, value)}\n");
        }

        text.Append(CultureInfo.InvariantCulture, $"response.Status = {Status}\n");
        var isImage = Headers?.GetValueOrDefault(ContentType)?.StartsWith("image", StringComparison.OrdinalIgnoreCase) == true;
        if (isImage)
        {
            AppendImageBytes(text);
        }
        else
        {
            text.Append(CultureInfo.InvariantCulture, $"response.Text = {BodyMasker.MaskSecrets(Text)}\n");
        }

        return text.ToString();
    }

    private void AppendImageBytes(StringBuilder text)
    {
        if (_bytes == null)
        {
            text.Append("response.BytesCount = 0\n");
            return;
        }

        var loggedBytes = BitConverter.ToString(_bytes, 0, Math.Min(MaxLoggedBytes, _bytes.Length));
        var suffix = _bytes.Length > MaxLoggedBytes ? " . . . ]" : "]";
        text.Append(CultureInfo.InvariantCulture, $"response.BytesCount = {_bytes.Length}\nresponse.Bytes = [{loggedBytes}{suffix}\n");
    }
}
