using System.Text;

namespace Nexo;

/// <summary>Has every answer be readable as text. Many servers call UTF-8 "utf8", a name at which the class library gives up.</summary>
internal sealed class CharsetHandler(HttpMessageHandler inner) : DelegatingHandler(inner)
{
    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        var answer = await base.SendAsync(request, cancellationToken).ConfigureAwait(false);
        if (answer.Content.Headers.ContentType is { CharSet: { } charset } type && !IsKnown(charset))
        {
            // The library also has those of old systems, but looking for them would cost each start some milliseconds.
            Encoding.RegisterProvider(CodePagesEncodingProvider.Instance);
            if (!IsKnown(charset))
            {
                // An answer that names none is read as UTF-8.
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
