using System.Text;

namespace Nexo;

/// <summary>
/// Ensures that every response can be decoded as text. Many servers send the character set "utf8", which the class library does not know.
/// </summary>
internal sealed class CharsetHandler(HttpMessageHandler inner) : DelegatingHandler(inner)
{
    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        var response = await base.SendAsync(request, cancellationToken).ConfigureAwait(false);
        var contentType = response.Content.Headers.ContentType;
        if (contentType?.CharSet == null || IsSupportedCharset(contentType.CharSet))
        {
            return response;
        }

        // The provider of older character sets is only registered when it is needed, because it would delay each startup by a few
        // milliseconds.
        Encoding.RegisterProvider(CodePagesEncodingProvider.Instance);
        if (!IsSupportedCharset(contentType.CharSet))
        {
            // Responses without a character set are decoded as UTF-8.
            contentType.CharSet = null;
        }

        return response;
    }

    private static bool IsSupportedCharset(string charset)
    {
        try
        {
            _ = Encoding.GetEncoding(charset.Trim('"'));
            return true;
        }
        catch (Exception e) when (e is ArgumentException or NotSupportedException)
        {
            return false;
        }
    }
}
