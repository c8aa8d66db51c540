using System.Text;

namespace Nexo;

/// <summary>Ensures that every response can be decoded as text. Many servers send the character set "utf8", which the class library does not know.</summary>
internal sealed class CharsetHandler(HttpMessageHandler inner) : DelegatingHandler(inner)
{
    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        var answer = await base.SendAsync(request, cancellationToken).ConfigureAwait(false);
        if (answer.Content.Headers.ContentType is { CharSet: { } charset } type && !IsKnown(charset))
        {
            // The provider of older character sets is only registered when it is needed, because this would delay each start by some milliseconds.
            Encoding.RegisterProvider(CodePagesEncodingProvider.Instance);
            if (!IsKnown(charset))
            {
                // Responses without a character set are decoded as UTF-8.
                type.CharSet = null;
            }
        }

        return answer;
    }

    private static bool IsKnown(string charset)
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
