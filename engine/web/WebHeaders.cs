namespace Nexo;

/// <summary>
/// Adds headers to requests for <see cref="SharedHttp.Client"/>. Headers that describe the content, such as its type, are stored with the
/// content.
/// </summary>
public static class WebHeaders
{
    /// <summary>Adds a header to the request, or to its content if the header describes the content. The value is sent unchanged.</summary>
    /// <exception cref="FormatException">The name or the value of the header is invalid.</exception>
    public static void AddHeader(this HttpRequestMessage message, string name, string value)
    {
        // A line break in the value would start another header.
        var isValid = !value.AsSpan().ContainsAny('\r', '\n', '\0');
        if (!isValid || !TryAddHeader(message, name, value))
        {
            throw new FormatException($"The header '{name}' is invalid.");
        }
    }

    private static bool TryAddHeader(HttpRequestMessage message, string name, string value)
    {
        if (message.Headers.TryAddWithoutValidation(name, value))
        {
            return true;
        }

        // Some headers describe the content, so empty content is added if there is none.
        message.Content ??= new ByteArrayContent([]);
        return message.Content.Headers.TryAddWithoutValidation(name, value);
    }
}
